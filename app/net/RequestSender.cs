using Korval.Engine;

namespace Korval.Net;

/// <summary>The door through which every screen reaches the game server.</summary>
public sealed class RequestSender
{
    private readonly Host host;
    private readonly CommandTable commands;

    /// <param name="host">The link lives at its root, over all scenes.</param>
    /// <param name="makeLink">A fresh way to the server for each connection.</param>
    /// <param name="commands">The numbers of the commands.</param>
    public RequestSender(Host host, Func<ILink> makeLink, CommandTable? commands = null)
    {
        this.host = host;
        this.commands = commands ?? CommandTable.Standard;
        Socket = new(makeLink, this.commands);
        Questions = new(this);
        host.Root.Add(new Node("link", Box.In(0, 0, 0, 0), Socket));
    }

    public GameSocket Socket { get; }
    internal Questions Questions { get; }

    /// <summary>Told of a request whose command has no number; nothing is sent.</summary>
    public Action<string>? Unknown { get; set; }

    /// <param name="request">The command with all its fields.</param>
    /// <param name="callback">Reads the reply of a request that the server has granted; the next request of the same command takes its place.</param>
    /// <param name="keepCallback">False: no reply is expected, and one that comes goes to the event handler.</param>
    /// <param name="waitMode">1 counts the seconds until the reply.</param>
    /// <param name="lost">Called instead, after the message box, when the request is refused or lost.</param>
    public void Send(OutgoingRequest request, Action<IncomingMessage>? callback = null, bool keepCallback = true, int waitMode = 1, Action? lost = null)
    {
        if (!commands.Has(request.Command))
        {
            host.Log.Error($"No command '{request.Command}' is known: nothing has been sent.");
            Unknown?.Invoke(request.Command);
            lost?.Invoke();
            return;
        }

        Socket.Send(request, callback, keepCallback, waitMode, lost);
    }

    /// <summary>Listens to an event until its owner ends; a later listener of the same event takes its place.</summary>
    public void AddHandler(string command, Lifetime until, Action<IncomingMessage> handler)
    {
        int number = commands.GetNumber(command);
        Socket.AddHandler(number, handler);
        until.AtEnd(() => Socket.RemoveHandler(number, handler));
    }

    /// <summary>Ends the link and all that belongs to it; a new sender takes its place.</summary>
    public void Dispose() => Socket.Node.Destroy();
}

/// <summary>Requests of a screen: what comes after its end no longer reaches it.</summary>
public static class Requests
{
    public static void Send(this Component screen, OutgoingRequest request, Action<IncomingMessage>? callback = null, Action? lost = null, int waitMode = 1, bool keepCallback = true) =>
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
            });

    /// <summary>
    /// As <see cref="Send"/>, for a command that several screens may use at once, or one screen twice: the request waits for
    /// the answer to the one before it.
    /// </summary>
    public static void Ask(this Component screen, OutgoingRequest request, Action<IncomingMessage> answered, Action? lost = null) =>
        screen.Host.Get<RequestSender>().Questions.Ask(screen, request, answered, lost);

    /// <summary>Listens to a server event as long as the screen exists.</summary>
    public static void Listen(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDestroyed, handler);

    /// <summary>Listens to a server event until the screen is hidden.</summary>
    public static void ListenWhileOn(this Component screen, string command, Action<IncomingMessage> handler) =>
        screen.Host.Get<RequestSender>().AddHandler(command, screen.UntilDisabled, handler);
}
