using Korval.Engine;

namespace Korval.Net;

/// <summary>Sends the requests of all screens to the game server and registers handlers for the server's events.</summary>
public sealed class RequestSender
{
    private readonly Host host;
    private readonly CommandTable commands;

    /// <summary>The commands of background requests for which the player has already been shown a refusal.</summary>
    private readonly HashSet<string> commandsWithShownRefusal = [];

    /// <param name="host">Its root node contains the connection, so that the connection stays open when the scene changes.</param>
    /// <param name="createConnection">Creates a new connection for each attempt to connect.</param>
    /// <param name="commands">The command numbers. If omitted, the standard numbers are used.</param>
    public RequestSender(Host host, Func<IConnection> createConnection, CommandTable? commands = null)
    {
        this.host = host;
        this.commands = commands ?? CommandTable.Standard;
        Socket = new(createConnection, this.commands);
        host.Root.Add(new Node("link", Box.InParent(0, 0, 0, 0), Socket));
    }

    public GameSocket Socket { get; }

    /// <summary>Called if a request cannot be sent because its command has no number. Receives the command's name.</summary>
    public Action<string>? UnknownCommandRejected { get; init; }

    /// <summary>Sends a request that belongs to no screen. The parameters are those of <see cref="Requests.Send"/>.</summary>
    /// <param name="keepCallback">False if the event handler receives the reply, and not the callback.</param>
    public void Send(
        OutgoingRequest request, Action<IncomingMessage>? callback = null, bool keepCallback = true, int waitMode = 1,
        Action? onFailed = null) =>
        Send(new(request, callback, onFailed, host.Now, isReplyOptional: waitMode == 0), keepCallback);

    internal void Send(PendingRequest request, bool canReceiveReply = true)
    {
        if (!commands.Has(request.Command))
        {
            host.Log.Error($"The request '{request.Command}' has not been sent, because there is no such command.");
            UnknownCommandRejected?.Invoke(request.Command);
            request.FailureCallback?.Invoke();
            return;
        }

        Socket.Send(request, canReceiveReply);
    }

    /// <summary>Shows why the server has refused a background request, if it has. Each command shows only its first refusal.</summary>
    internal void ShowFirstRefusal(string command)
    {
        if (Socket.LastRefusal.Length > 0 && commandsWithShownRefusal.Add(command))
        {
            Socket.RequestRefused?.Invoke(command, Socket.LastRefusal);
        }
    }

    /// <summary>Whether a request of this command is pending and the server has to reply to it.</summary>
    public bool IsAwaitingReply(string command) =>
        commands.Has(command) && Socket.PendingRequests.IsAwaitingReply(commands.GetNumber(command));

    /// <summary>
    /// Marks the pending requests of a command as granted, because the game has already continued. A later message of this command
    /// is treated as an event, unless it is a refusal.
    /// </summary>
    public void PresumeGranted(string command) => Socket.PendingRequests.PresumeGranted(commands.GetNumber(command));

    /// <summary>
    /// Registers the handler of an event until the lifetime ends. Each event has only one handler: a second call replaces the first
    /// handler.
    /// </summary>
    public void AddHandler(string command, Lifetime lifetime, Action<IncomingMessage> handler) =>
        Socket.AddHandler(commands.GetNumber(command), lifetime, handler);

    /// <summary>Closes the connection and removes it from the scene. A new sender is needed to connect again.</summary>
    public void Dispose() => Socket.Node.Destroy();
}
