using Korval.Engine;

namespace Korval.Net;

/// <summary>Sends requests for a screen. Replies that arrive after the screen has been destroyed are ignored.</summary>
public static class Requests
{
    private const double FirstRetrySeconds = 3;

    /// <summary>Sends a request and continues without waiting for the reply.</summary>
    /// <param name="screen">The screen that needs the reply.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="callback">Reads the reply if the server grants the request. Requests of the same command receive their
    /// replies in the order of sending.</param>
    /// <param name="onFailed">Called if the request is refused or lost, after the message box has appeared.</param>
    /// <param name="waitMode">1: the server has to reply, and the connection counts as lost if the server stays silent for too
    /// long. 0: the server may leave out the reply, unless it refuses the request.</param>
    /// <param name="hidesErrors">Whether no message box appears if the request fails.</param>
    /// <param name="isGranted">Returns whether the screen already knows that the server has granted this request. A refusal that arrives
    /// later then belongs to another request of the same command. If omitted, a request with <paramref name="waitMode"/> 0 counts as
    /// granted when the next request of the command is sent.</param>
    public static void Send(
        this Component screen, OutgoingRequest request, Action<IncomingMessage>? callback = null, Action? onFailed = null, int waitMode = 1,
        bool hidesErrors = false, Func<bool>? isGranted = null)
    {
        Action<IncomingMessage>? onReply = callback == null ? null : message => RunInScene(() => callback(message));
        Action? onFailure = onFailed == null ? null : () => RunInScene(onFailed);
        PendingRequest pendingRequest = new(request, onReply, onFailure, screen.Host.Now, isReplyOptional: waitMode == 0)
        {
            HidesErrors = hidesErrors,
            IsKnownToBeGranted = isGranted,
        };
        screen.Host.Get<RequestSender>().Send(pendingRequest);

        void RunInScene(Action action)
        {
            if (screen.IsInScene)
            {
                action();
            }
        }
    }

    /// <summary>
    /// Sends a request that the player did not start, for example when a screen opens. The player sees only the first refusal of
    /// each command, and no message if the reply is missing.
    /// </summary>
    public static void SendInBackground(
        this Component screen, OutgoingRequest request, Action<IncomingMessage> callback, Action? onFailed = null)
    {
        RequestSender sender = screen.Host.Get<RequestSender>();
        screen.Send(request, callback, hidesErrors: true, onFailed: () =>
        {
            sender.ShowFirstRefusal(request.Command);
            onFailed?.Invoke();
        });
    }

    /// <summary>
    /// Sends a request and waits for the reply. The request is sent only after earlier requests of the same command have received
    /// their replies. A reply that arrives after the screen has been hidden is ignored, even if the screen is open again.
    /// </summary>
    /// <param name="screen">The screen that needs the reply. It must be enabled.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="onReply">Reads the reply if the server grants the request.</param>
    /// <param name="onRefused">Called if the request is refused or lost, after the message box has appeared.</param>
    /// <param name="pressedControl">The control that started the request. Until the reply arrives, the control is shown as busy and cannot be
    /// pressed again.</param>
    /// <param name="hidesErrors">Whether no message box appears if the request fails.</param>
    /// <param name="isStillWanted">Called before sending if the request had to wait for an earlier request. If this returns false, the
    /// request is not sent. For example, a bet for one round must not be placed in the next round.</param>
    /// <param name="timeoutSeconds">After this time the request counts as lost, and a later reply is ignored.</param>
    public static Routine SendAndWait(
        this Component screen, OutgoingRequest request, Action<IncomingMessage>? onReply = null, Action? onRefused = null,
        Control? pressedControl = null, bool hidesErrors = false, Func<bool>? isStillWanted = null,
        double timeoutSeconds = double.PositiveInfinity)
    {
        Lifetime enabledLifetime = screen.UntilDisabled;
        double deadline = screen.Host.Now + timeoutSeconds;
        return enabledLifetime.Run(SendAndWaitForReply());

        IEnumerator<Wait> SendAndWaitForReply()
        {
            RequestSender sender = screen.Host.Get<RequestSender>();
            bool isCompleted = false;
            pressedControl?.Waiting = true;
            try
            {
                bool isQueued = sender.IsAwaitingReply(request.Command);
                while (sender.IsAwaitingReply(request.Command) && !HasTimedOut())
                {
                    yield return Wait.NextFrame;
                }

                if (HasTimedOut() || (isQueued && (!sender.Socket.IsConnected || isStillWanted?.Invoke() == false)))
                {
                    Complete(onRefused); // if the connection was lost, the player has already seen a message
                    yield break;
                }

                PendingRequest pendingRequest = new(
                    request, reply => Complete(() => onReply?.Invoke(reply)), () => Complete(onRefused), screen.Host.Now)
                {
                    HidesErrors = hidesErrors,
                };
                sender.Send(pendingRequest);
                while (!isCompleted && !HasTimedOut())
                {
                    yield return Wait.NextFrame;
                }

                if (!isCompleted)
                {
                    sender.Socket.Abandon(pendingRequest);
                    Complete(onRefused);
                }
            }
            finally
            {
                if (!isCompleted)
                {
                    pressedControl?.Waiting = false;
                }
            }

            bool HasTimedOut() => screen.Host.Now >= deadline;

            // If a reply cannot be read, this is called again with onRefused.
            void Complete(Action? callback)
            {
                if (enabledLifetime.Ended)
                {
                    return;
                }

                if (!isCompleted)
                {
                    isCompleted = true;
                    pressedControl?.Waiting = false; // before the callback, which may start a new request with the same control
                }

                callback?.Invoke();
            }
        }
    }

    /// <summary>
    /// Like <see cref="SendAndWait"/>, but repeats the request until the server grants it. After each failed attempt, the pause before the
    /// next attempt doubles. Used for data without which the screen cannot work, such as the possible bets. Stops when the screen is hidden
    /// or the connection is lost.
    /// </summary>
    /// <param name="screen">The screen that needs the reply. It must be enabled.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="onReply">Reads the reply if the server grants the request.</param>
    /// <param name="onRefused">Called after each failed attempt.</param>
    /// <param name="hidesErrors">If true, no refusal shows a message box. If false, only the first attempt can show one.</param>
    public static Routine SendWithRetry(
        this Component screen, OutgoingRequest request, Action<IncomingMessage> onReply, Action? onRefused = null, bool hidesErrors = false)
    {
        return screen.UntilDisabled.Run(RetryUntilReply());

        IEnumerator<Wait> RetryUntilReply()
        {
            GameSocket socket = screen.Host.Get<RequestSender>().Socket;
            bool hasReply = false;
            for (double retrySeconds = FirstRetrySeconds; ; retrySeconds *= 2)
            {
                yield return screen.SendAndWait(request, reply =>
                {
                    onReply(reply);
                    hasReply = true;
                }, onRefused, hidesErrors: hidesErrors || retrySeconds > FirstRetrySeconds);
                if (hasReply || !socket.IsConnected)
                {
                    yield break;
                }

                yield return retrySeconds;
            }
        }
    }

    /// <summary>
    /// Calls <paramref name="refresh"/> each time the computer or the program has been suspended and resumes, because the client may have
    /// missed events of the server.
    /// </summary>
    public static void RefreshAfterResume(this Component screen, Action refresh) => screen.Host.Resumed.Listen(screen.UntilDestroyed, _ =>
    {
        if (screen.Host.Get<RequestSender>().Socket.IsConnected)
        {
            refresh();
        }
    });

    /// <summary>Handles a server event until the screen is destroyed.</summary>
    public static void Listen(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDestroyed, handler);

    /// <summary>Handles a server event until the screen is hidden.</summary>
    public static void ListenWhileEnabled(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDisabled, handler);
}
