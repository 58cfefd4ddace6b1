using Korval.Engine;

namespace Korval.Net;

/// <summary>
/// The connection to the game server. Handles each message on the main thread: a reply goes to the callback of its request, any
/// other message to the event handler of its command. If the connection is lost, <see cref="ConnectionLost"/> is called once. The
/// connection is not restored automatically.
/// </summary>
public sealed partial class GameSocket(Func<IConnection> createConnection, CommandTable commands) : Component
{
    /// <summary>The connection counts as lost if the server sends neither the awaited reply nor an event for this time.</summary>
    public const double SilenceTimeoutSeconds = 300;
    public const double ConnectTimeoutSeconds = 15;

    /// <summary>
    /// If the reply to a request takes longer than this, the request counts as failed, even if the connection still works. A later reply is
    /// ignored.
    /// </summary>
    public const double ReplyTimeoutSeconds = 60;

    /// <summary>If a reply takes longer than this, the next reply is assumed to belong to a newer request of the same command.</summary>
    private const double ReplyOverdueSeconds = 8;

    /// <summary>
    /// The maximum number of received frames that can wait to be handled. If there are more, the connection is
    /// closed, before they fill the memory.
    /// </summary>
    private const int MaxQueuedFrames = 20_000;

    /// <summary>The error text that <see cref="RequestRefused"/> receives if the server does not reply.</summary>
    public const string NoReplyError = "NoAnswer";

    private readonly Dictionary<int, Action<IncomingMessage>> eventHandlers = [];
    private readonly Queue<(IConnection Connection, byte[] Frame)> receivedFrames = [];
    private Action? handleNextFrame;
    private IConnection? connection;
    private bool isConnecting;
    private int awaitedCommand = -1;
    private double lastReceivedFrameTime;

    public bool IsConnected { get; private set; }

    /// <summary>
    /// Seconds since the client sent the last request that needs a reply, or since the last event arrived. Negative while no message is
    /// expected.
    /// </summary>
    public double SilenceSeconds { get; private set; } = -1;

    /// <summary>Called once when the connection is lost or cannot be opened.</summary>
    public Action? ConnectionLost { get; set; }

    /// <summary>
    /// Called when a request is refused, before the failure callback of the request. Receives the command's name and the
    /// server's error text.
    /// </summary>
    public Action<string, string>? RequestRefused { get; set; }

    /// <summary>The server's error text if the request that ended most recently was refused. Otherwise an empty string.</summary>
    public string LastRefusal { get; private set; } = "";

    /// <summary>Opens the connection and waits until it is open or has failed. A failure calls <see cref="ConnectionLost"/>.</summary>
    public IEnumerator<Wait> Connect(Action? onConnected = null)
    {
        if (!IsConnected && !isConnecting)
        {
            CloseConnection();
            Host host = Host; // the events below can be raised after this node has been destroyed, when its Host cannot be used
            IConnection newConnection = createConnection();
            connection = newConnection;
            isConnecting = true;
            newConnection.Opened += () => host.Post(() => OnOpen(newConnection));
            newConnection.Received += frame => EnqueueFrame(host, newConnection, frame);
            newConnection.Closed += reason => host.Post(() => OnClosed(newConnection, reason));
            newConnection.Open();
        }

        double deadline = Host.Now + ConnectTimeoutSeconds;
        while (!IsConnected && isConnecting)
        {
            if (connection is { IsServerStarting: true })
            {
                deadline = Host.Now + ConnectTimeoutSeconds;
            }

            if (Host.Now >= deadline)
            {
                HandleConnectionLost("the server could not be reached in time");
                yield break;
            }

            yield return Wait.NextFrame;
        }

        if (IsConnected)
        {
            onConnected?.Invoke();
        }
    }

    /// <summary>Closes the connection without calling <see cref="ConnectionLost"/>.</summary>
    public void Close()
    {
        CloseConnection();
        FailPendingRequests();
    }

    protected override void OnDestroyed() => CloseConnection();

    private void CloseConnection()
    {
        IConnection? oldConnection = connection;
        connection = null;
        IsConnected = false;
        isConnecting = false;
        SilenceSeconds = -1;
        awaitedCommand = -1;
        oldConnection?.Dispose();
    }

    private void HandleConnectionLost(string reason)
    {
        Host.Log.Warning($"Connection lost: {reason}");
        CloseConnection();
        Host.Panes.OpenWithoutFocus(() =>
        {
            ConnectionLost?.Invoke();
            FailPendingRequests();
        });
    }

    protected override void OnUpdate(double seconds)
    {
        if (SilenceSeconds >= 0)
        {
            SilenceSeconds += seconds;
            if (SilenceSeconds > SilenceTimeoutSeconds)
            {
                HandleConnectionLost("the server has sent nothing for too long");
            }
        }

        TimeOutRequests();
    }

    // ---- sending

    internal void Send(
        OutgoingRequest request, Action<IncomingMessage>? callback, bool keepCallback, int waitMode, Action? onFailed, bool hidesErrors,
        Func<bool>? isGranted)
    {
        if (!IsConnected)
        {
            onFailed?.Invoke();
            HandleConnectionLost($"the request '{request.Command}' cannot be sent without a connection");
            return;
        }

        byte[] frame = request.ToBytes(commands);
        int commandNumber = commands.GetNumber(request.Command);
        if (keepCallback)
        {
            AddPendingRequest(commandNumber, new(callback, onFailed, Host.Now)
            {
                IsReplyOptional = waitMode == 0,
                HidesErrors = hidesErrors,
                IsKnownToBeGranted = isGranted,
            });
        }

        connection!.Send(frame);
        if (Host.Log.IsVerbose)
        {
            Host.Log.Debug($"[SEND] {request.Command}");
        }

        if (waitMode == 1)
        {
            SilenceSeconds = 0;
            awaitedCommand = commandNumber;
        }
    }

    internal void AddHandler(int commandNumber, Action<IncomingMessage> handler) => eventHandlers[commandNumber] = handler;

    // Another screen may have replaced the handler meanwhile. The new handler stays.
    internal void RemoveHandler(int commandNumber, Action<IncomingMessage> handler)
    {
        if (eventHandlers.GetValueOrDefault(commandNumber) == handler)
        {
            eventHandlers.Remove(commandNumber);
        }
    }

    // ---- receiving

    // The delegate is stored and reused, because allocating one for each frame would be slow at a busy table.
    private void EnqueueFrame(Host host, IConnection source, byte[] frame)
    {
        lock (receivedFrames)
        {
            if (receivedFrames.Count == MaxQueuedFrames)
            {
                throw new IOException("the server sends messages faster than the client can handle them");
            }

            receivedFrames.Enqueue((source, frame));
        }

        handleNextFrame ??= HandleNextFrame;
        host.Post(handleNextFrame);
    }

    private void HandleNextFrame()
    {
        (IConnection Connection, byte[] Frame) next;
        lock (receivedFrames)
        {
            next = receivedFrames.Dequeue();
        }

        OnBinary(next.Connection, next.Frame);
    }

    private void OnOpen(IConnection source)
    {
        if (source == connection)
        {
            IsConnected = true;
            isConnecting = false;
        }
    }

    private void OnClosed(IConnection source, string reason)
    {
        if (source == connection)
        {
            HandleConnectionLost(reason);
        }
    }

    private void OnBinary(IConnection source, byte[] frame)
    {
        if (source != connection)
        {
            return;
        }

        lastReceivedFrameTime = Host.Now;
        string command = "?";
        try
        {
            IncomingMessage message = new(frame);
            command = commands.GetName(message.CommandNumber);
            if (Host.Log.IsVerbose)
            {
                Host.Log.Debug($"[RECV] {command}");
            }

            RouteMessage(message, command);
        }
        catch (InvalidFrameException fault)
        {
            // Handlers read the whole message before they change anything, so an invalid frame has no effect.
            Host.Log.Warning($"An invalid frame of '{command}' with {frame.Length} bytes has been ignored. {fault.Message}", fault);
        }
        catch (Exception fault)
        {
            InvalidOperationException explainedFault = new($"The message '{command}' could not be handled: {fault.Message}", fault);
            Host.RunSafely(Node, () => throw explainedFault);
        }
        finally
        {
            Host.Panes.OpensWithoutFocus = false;
        }
    }

    private void RouteMessage(IncomingMessage message, string command)
    {
        int commandNumber = message.CommandNumber;
        Action<IncomingMessage>? handler = eventHandlers.GetValueOrDefault(commandNumber);
        if (FindNextPendingRequest(commandNumber) is { } request)
        {
            if (handler == null || IsReply(message, command, request))
            {
                pendingRequests[commandNumber].Remove(request);
                StopReplyTimer(commandNumber);
                if (!request.IsAbandoned)
                {
                    HandleReply(message, command, request);
                }

                return;
            }
        }
        else
        {
            StopReplyTimer(commandNumber); // the reply has arrived, although no callback reads it
        }

        if (handler == null)
        {
            Host.Log.Debug($"There is no handler for the event '{command}'.");
            return;
        }

        SilenceSeconds = 0;
        Host.Panes.OpensWithoutFocus = true;
        handler(message);
    }
}
