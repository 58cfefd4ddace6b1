using Korval.Engine;

namespace Korval.Net;

/// <summary>The door through which every screen reaches the game server.</summary>
public sealed class RequestSender
{
    private readonly Host host;
    private readonly CommandTable commands;

    /// <param name="host">The link lives at its root, over all scenes.</param>
    /// <param name="createConnection">A fresh way to the server for each connection.</param>
    /// <param name="commands">The numbers of the commands.</param>
    public RequestSender(Host host, Func<IConnection> createConnection, CommandTable? commands = null)
    {
        this.host = host;
        this.commands = commands ?? CommandTable.Standard;
        Socket = new(createConnection, this.commands);
        host.Root.Add(new Node("link", Box.InParent(0, 0, 0, 0), Socket));
    }

    public GameSocket Socket { get; }

    /// <summary>Told of a request whose command has no number; nothing is sent.</summary>
    public Action<string>? UnknownCommandRejected { get; set; }

    /// <param name="request">The command with all its fields.</param>
    /// <param name="callback">Reads the reply of a request that the server has granted. Several requests of one command are answered in their order.</param>
    /// <param name="keepCallback">False: no reply is expected, and one that comes goes to the event handler.</param>
    /// <param name="waitMode">1 counts the seconds until the reply; 0 where the server may leave it out, as long as it does not refuse. Without a callback only a refusal counts then.</param>
    /// <param name="onFailed">Called instead, after the message box, when the request is refused or lost.</param>
    /// <param name="hidesErrors">Without the message box.</param>
    /// <param name="isGranted">With a <paramref name="waitMode"/> of 0 and several of them under way: whether this one has been seen to be granted, so that a refusal is another's. Without it the next request of the same command takes its place.</param>
    public void Send(OutgoingRequest request, Action<IncomingMessage>? callback = null, bool keepCallback = true, int waitMode = 1, Action? onFailed = null, bool hidesErrors = false, Func<bool>? isGranted = null)
    {
        if (!commands.Has(request.Command))
        {
            host.Log.Error($"No command '{request.Command}' is known: nothing has been sent.");
            UnknownCommandRejected?.Invoke(request.Command);
            onFailed?.Invoke();
            return;
        }

        Socket.Send(request, callback, keepCallback, waitMode, onFailed, hidesErrors, isGranted);
    }

    /// <summary>Commands of the background whose refusal the player has read.</summary>
    internal HashSet<string> ReportedRefusals { get; } = [];

    /// <summary>A request of this command is under way, and its answer has to come.</summary>
    public bool IsAwaitingReply(string command) => commands.Has(command) && Socket.IsAwaitingReply(commands.GetNumber(command));

    /// <summary>Whoever has asked goes on without an answer, and the next request of this command does not wait for it.</summary>
    internal void Abandon(string command) => Socket.Abandon(commands.GetNumber(command));

    /// <summary>The game has gone on: what reads like a granted answer to this command is an event from now on.</summary>
    public void PresumeGranted(string command) => Socket.MarkGranted(commands.GetNumber(command));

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
