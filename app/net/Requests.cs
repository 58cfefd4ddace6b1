using Korval.Engine;

namespace Korval.Net;

/// <summary>Requests of a screen: what comes after its end no longer reaches it.</summary>
public static class Requests
{
    private const double FirstRetrySeconds = 3;

    public static void Send(this Component screen, OutgoingRequest request, Action<IncomingMessage>? callback = null, Action? onFailed = null, int waitMode = 1, bool keepCallback = true, bool hidesErrors = false, Func<bool>? isGranted = null) =>
        screen.Host.Get<RequestSender>().Send(
            request,
            callback == null ? null : message =>
            {
                if (screen.IsLive)
                {
                    callback(message);
                }
            },
            keepCallback,
            waitMode,
            onFailed == null ? null : () =>
            {
                if (screen.IsLive)
                {
                    onFailed();
                }
            },
            hidesErrors,
            isGranted);

    /// <summary>
    /// For what a screen asks by itself, whenever it opens: the player is told of a refusal once, not at each visit, and of a
    /// missing answer never.
    /// </summary>
    public static void SendInBackground(this Component screen, OutgoingRequest request, Action<IncomingMessage> callback, Action? onFailed = null)
    {
        RequestSender sender = screen.Host.Get<RequestSender>();
        screen.Send(request, callback, hidesErrors: true, onFailed: () =>
        {
            if (sender.Socket.LastRefusal is { Length: > 0 } reason && sender.ReportedRefusals.Add(request.Command))
            {
                sender.Socket.RequestRefused?.Invoke(request.Command, reason);
            }

            onFailed?.Invoke();
        });
    }

    /// <summary>
    /// Asks for something that the screen waits for. It waits its turn while the same command is under way, and an answer
    /// that comes after the screen has been hidden reaches nobody, even if it has been opened again. The routine ends with
    /// the answer.
    /// </summary>
    /// <param name="screen">It has to be on.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="onReply">Reads the answer of a request that the server has granted.</param>
    /// <param name="onRefused">Called instead, after the message box, when the request is refused or lost.</param>
    /// <param name="pressed">Shows that it waits and cannot be pressed until the answer comes: so it sends once.</param>
    /// <param name="hidesErrors">Without the message box.</param>
    /// <param name="isStillWanted">Whether it still makes sense when its turn comes: a stake meant for one round is none for the next.</param>
    /// <param name="timeoutSeconds">After so many seconds the screen goes on without an answer, as if it were lost; a later one reaches nobody.</param>
    public static Routine SendAndWait(this Component screen, OutgoingRequest request, Action<IncomingMessage>? onReply = null, Action? onRefused = null, Control? pressed = null, bool hidesErrors = false, Func<bool>? isStillWanted = null, double timeoutSeconds = double.PositiveInfinity)
    {
        Lifetime opening = screen.UntilDisabled;
        double end = screen.Host.Now + timeoutSeconds;
        return opening.Run(SendAndWaitForReply());

        IEnumerator<Wait> SendAndWaitForReply()
        {
            RequestSender sender = screen.Host.Get<RequestSender>();
            bool settled = false, waited = false, late = false;
            pressed?.Waiting = true;
            try
            {
                while (sender.IsAwaitingReply(request.Command) && !IsLate())
                {
                    waited = true;
                    yield return Wait.NextFrame;
                }

                if (IsLate() || (waited && (!sender.Socket.IsConnected || isStillWanted?.Invoke() == false)))
                {
                    Complete(onRefused); // a loss has been told
                    yield break;
                }

                sender.Send(request, answer => Complete(() => onReply?.Invoke(answer)), onFailed: () => Complete(onRefused), hidesErrors: hidesErrors);
                while (!settled && !IsLate())
                {
                    yield return Wait.NextFrame;
                }

                if (!settled)
                {
                    sender.Abandon(request.Command);
                    Complete(onRefused);
                    late = true;
                }
            }
            finally
            {
                if (!settled)
                {
                    pressed?.Waiting = false;
                }
            }

            bool IsLate() => screen.Host.Now >= end;

            void Complete(Action? end)
            {
                if (!opening.Ended && !late)
                {
                    if (!settled)
                    {
                        settled = true;
                        pressed?.Waiting = false; // first, as the next step can press it again
                    }

                    end?.Invoke();
                }
            }
        }
    }

    /// <summary>
    /// As <see cref="SendAndWait"/>, for what the screen can do nothing without, such as its stakes: after a refusal, which is told
    /// once, it asks again, each time a little later, as long as the screen is on and the link is there.
    /// </summary>
    /// <param name="screen">It has to be on.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="onReply">Reads the answer.</param>
    /// <param name="onRefused">Called whenever there is none.</param>
    /// <param name="hidesErrors">The first refusal is not told either.</param>
    public static Routine SendWithRetry(this Component screen, OutgoingRequest request, Action<IncomingMessage> onReply, Action? onRefused = null, bool hidesErrors = false)
    {
        return screen.UntilDisabled.Run(RetryUntilReply());

        IEnumerator<Wait> RetryUntilReply()
        {
            GameSocket socket = screen.Host.Get<RequestSender>().Socket;
            bool told = false;
            for (double pause = FirstRetrySeconds; ; pause *= 2)
            {
                yield return screen.SendAndWait(request, answer =>
                {
                    onReply(answer);
                    told = true;
                }, onRefused, hidesErrors: hidesErrors || pause > FirstRetrySeconds);
                if (told || !socket.IsConnected)
                {
                    yield break;
                }

                yield return pause;
            }
        }
    }

    /// <summary>Asks again how things stand after a sleep: the server may have gone on without this client.</summary>
    public static void RefreshAfterResume(this Component screen, Action refresh) => screen.Host.Resumed.Listen(screen.UntilDestroyed, _ =>
    {
        if (screen.Host.Get<RequestSender>().Socket.IsConnected)
        {
            refresh();
        }
    });

    /// <summary>Listens to a server event as long as the screen exists.</summary>
    public static void Listen(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDestroyed, handler);

    /// <summary>Listens to a server event until the screen is hidden.</summary>
    public static void ListenWhileEnabled(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDisabled, handler);
}
