using Korval.Engine;

namespace Korval.Net;

/// <summary>Requests of a screen: what comes after its end no longer reaches it.</summary>
public static class Requests
{
    private const double FirstPause = 3;

    public static void Send(this Component screen, OutgoingRequest request, Action<IncomingMessage>? callback = null, Action? lost = null, int waitMode = 1, bool keepCallback = true, bool quiet = false, Func<bool>? settled = null) =>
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
            lost == null ? null : () =>
            {
                if (screen.IsLive)
                {
                    lost();
                }
            },
            quiet,
            settled);

    /// <summary>
    /// For what a screen asks by itself, whenever it opens: the player is told of a refusal once, not at each visit, and of a
    /// missing answer never.
    /// </summary>
    public static void SendAside(this Component screen, OutgoingRequest request, Action<IncomingMessage> callback, Action? lost = null)
    {
        RequestSender sender = screen.Host.Get<RequestSender>();
        screen.Send(request, callback, quiet: true, lost: () =>
        {
            if (sender.Socket.LastRefusal is { Length: > 0 } reason && sender.Told.Add(request.Command))
            {
                sender.Socket.Refused?.Invoke(request.Command, reason);
            }

            lost?.Invoke();
        });
    }

    /// <summary>
    /// Asks for something that the screen waits for. It waits its turn while the same command is under way, and an answer
    /// that comes after the screen has been hidden reaches nobody, even if it has been opened again. The routine ends with
    /// the answer.
    /// </summary>
    /// <param name="screen">It has to be on.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="read">Reads the answer of a request that the server has granted.</param>
    /// <param name="refused">Called instead, after the message box, when the request is refused or lost.</param>
    /// <param name="pressed">Shows that it waits and cannot be pressed until the answer comes: so it sends once.</param>
    /// <param name="quiet">Without the message box.</param>
    /// <param name="wanted">Whether it still makes sense when its turn comes: a stake meant for one round is none for the next.</param>
    /// <param name="within">After so many seconds the screen goes on without an answer, as if it were lost; a later one reaches nobody.</param>
    public static Routine Ask(this Component screen, OutgoingRequest request, Action<IncomingMessage>? read = null, Action? refused = null, Control? pressed = null, bool quiet = false, Func<bool>? wanted = null, double within = double.PositiveInfinity)
    {
        Lifetime opening = screen.UntilDisabled;
        double end = screen.Host.Now + within;
        return opening.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            RequestSender sender = screen.Host.Get<RequestSender>();
            bool settled = false, waited = false, late = false;
            pressed?.Waiting = true;
            try
            {
                while (sender.Awaits(request.Command) && !IsLate())
                {
                    waited = true;
                    yield return Wait.NextFrame;
                }

                if (IsLate() || (waited && (!sender.Socket.IsConnected || wanted?.Invoke() == false)))
                {
                    Settle(refused); // a loss has been told
                    yield break;
                }

                sender.Send(request, answer => Settle(() => read?.Invoke(answer)), lost: () => Settle(refused), quiet: quiet);
                while (!settled && !IsLate())
                {
                    yield return Wait.NextFrame;
                }

                if (!settled)
                {
                    sender.StopAwaiting(request.Command);
                    Settle(refused);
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

            void Settle(Action? end)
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
    /// As <see cref="Ask"/>, for what the screen can do nothing without, such as its stakes: after a refusal, which is told
    /// once, it asks again, each time a little later, as long as the screen is on and the link is there.
    /// </summary>
    /// <param name="screen">It has to be on.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="read">Reads the answer.</param>
    /// <param name="refused">Called whenever there is none.</param>
    /// <param name="quiet">The first refusal is not told either.</param>
    public static Routine AskUntilTold(this Component screen, OutgoingRequest request, Action<IncomingMessage> read, Action? refused = null, bool quiet = false)
    {
        return screen.UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            GameSocket socket = screen.Host.Get<RequestSender>().Socket;
            bool told = false;
            for (double pause = FirstPause; ; pause *= 2)
            {
                yield return screen.Ask(request, answer =>
                {
                    read(answer);
                    told = true;
                }, refused, quiet: quiet || pause > FirstPause);
                if (told || !socket.IsConnected)
                {
                    yield break;
                }

                yield return pause;
            }
        }
    }

    /// <summary>Asks again how things stand after a sleep: the server may have gone on without this client.</summary>
    public static void AskWhenAwake(this Component screen, Action ask) => screen.Host.Woke.Listen(screen.UntilDestroyed, _ =>
    {
        if (screen.Host.Get<RequestSender>().Socket.IsConnected)
        {
            ask();
        }
    });

    /// <summary>Listens to a server event as long as the screen exists.</summary>
    public static void Listen(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDestroyed, handler);

    /// <summary>Listens to a server event until the screen is hidden.</summary>
    public static void ListenWhileOn(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDisabled, handler);
}
