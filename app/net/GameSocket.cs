using Korval.Engine;

namespace Korval.Net;

/// <summary>
/// The one link to the game server. Frames are routed on the main thread: to the callback that waits for a reply of
/// their command, or else to the handler of that event. A lost link is reported once and never comes back by itself.
/// </summary>
public sealed partial class GameSocket(Func<IConnection> createConnection, CommandTable commands) : Component
{
    /// <summary>How long the client waits for an awaited reply, or after any event for the next one.</summary>
    public const double SilenceTimeoutSeconds = 300;
    public const double ConnectTimeoutSeconds = 15;

    /// <summary>How long a caller waits while the link is alive: then it gets its controls back, and a late answer reaches nobody.</summary>
    public const double ReplyTimeoutSeconds = 60;

    /// <summary>What has waited so long will hardly be answered before what is asked for now.</summary>
    private const double OverdueSeconds = 8;

    /// <summary>A server that sends faster than frames can be handled would fill the memory.</summary>
    private const int MaxQueuedFrames = 20_000;

    /// <summary>What <see cref="RequestRefused"/> is told then.</summary>
    public const string NoReply = "NoAnswer";

    private readonly Dictionary<int, Action<IncomingMessage>> eventHandlers = [];
    private readonly Queue<(IConnection Connection, byte[] Frame)> receivedFrames = [];
    private Action? handleNextFrame;
    private IConnection? connection;
    private bool isConnecting;
    private int awaitedCommand = -1;
    private double lastFrameTime; // when the last frame came

    /// <summary>The link is open.</summary>
    public bool IsConnected { get; private set; }

    /// <summary>Seconds without the awaited reply or an event; below zero nothing is awaited.</summary>
    public double CurrMessTime { get; private set; } = -1;

    /// <summary>Told once when the link is lost or does not open.</summary>
    public Action? ConnectionLost { get; set; }

    /// <summary>Told of each refused request, before its own callback: the command's name and the server's text.</summary>
    public Action<string, string>? RequestRefused { get; set; }

    /// <summary>Why the latest request was refused, for a caller that has to tell reasons apart; empty when it was not.</summary>
    public string LastRefusal { get; private set; } = "";

    /// <summary>Opens the link and ends when it is open, or when it cannot be opened, which is reported as a loss.</summary>
    public IEnumerator<Wait> Connect(Action? onConnected = null)
    {
        if (!IsConnected && !isConnecting)
        {
            CloseConnection();
            Host host = Host; // the link's own thread can speak after this node has ended
            IConnection made = connection = createConnection();
            isConnecting = true;
            made.Opened += () => host.Post(() => OnOpen(made));
            made.Received += frame => Receive(host, made, frame);
            made.Closed += reason => host.Post(() => OnClosed(made, reason));
            made.Open();
        }

        double end = Host.Now + ConnectTimeoutSeconds;
        while (!IsConnected && isConnecting)
        {
            if (connection is { IsServerStarting: true })
            {
                end = Host.Now + ConnectTimeoutSeconds;
            }

            if (Host.Now >= end)
            {
                HandleConnectionLost("it did not open in time");
                yield break;
            }

            yield return Wait.NextFrame;
        }

        if (IsConnected)
        {
            onConnected?.Invoke();
        }
    }

    /// <summary>Ends the link on the player's wish: nothing is shown.</summary>
    public void Close()
    {
        CloseConnection();
        FailPendingRequests();
    }

    protected override void OnDestroyed() => CloseConnection();

    private void CloseConnection()
    {
        IConnection? old = connection;
        connection = null;
        (IsConnected, isConnecting, CurrMessTime, awaitedCommand) = (false, false, -1, -1);
        old?.Dispose();
    }

    private void HandleConnectionLost(string reason)
    {
        Host.Log.Warning($"Link lost: {reason}");
        CloseConnection();
        Host.Panes.OpenWithoutFocus(() =>
        {
            ConnectionLost?.Invoke();
            FailPendingRequests();
        });
    }

    protected override void OnUpdate(double seconds)
    {
        if (CurrMessTime >= 0)
        {
            CurrMessTime += seconds;
            if (CurrMessTime > SilenceTimeoutSeconds)
            {
                HandleConnectionLost("the server has been silent for too long");
            }
        }

        TimeOutRequests();
    }

    // ---- out

    internal void Send(OutgoingRequest request, Action<IncomingMessage>? callback, bool keepCallback, int waitMode, Action? onFailed, bool hidesErrors, Func<bool>? isGranted)
    {
        if (!IsConnected)
        {
            onFailed?.Invoke();
            HandleConnectionLost($"'{request.Command}' was to be sent without one");
            return;
        }

        byte[] frame = request.ToBytes(commands);
        int command = commands.GetNumber(request.Command);
        if (keepCallback)
        {
            AddPendingRequest(command, new(callback, onFailed, Host.Now) { IsReplyOptional = waitMode == 0, HidesErrors = hidesErrors, CheckGranted = isGranted });
        }

        connection!.Send(frame);
        if (Host.Log.IsVerbose)
        {
            Host.Log.Debug($"[SEND] {request.Command}");
        }

        if (waitMode == 1)
        {
            CurrMessTime = 0;
            awaitedCommand = command;
        }
    }

    internal void AddHandler(int command, Action<IncomingMessage> handler) => eventHandlers[command] = handler;

    // A screen that closes late must not take the handler of the one that came after it.
    internal void RemoveHandler(int command, Action<IncomingMessage> handler)
    {
        if (eventHandlers.GetValueOrDefault(command) == handler)
        {
            eventHandlers.Remove(command);
        }
    }

    // ---- in

    // One stored call serves all frames: a busy table makes no garbage beyond its messages.
    private void Receive(Host host, IConnection from, byte[] frame)
    {
        lock (receivedFrames)
        {
            if (receivedFrames.Count == MaxQueuedFrames)
            {
                throw new IOException("the server sends too much");
            }

            receivedFrames.Enqueue((from, frame));
        }

        host.Post(handleNextFrame ??= HandleNextFrame);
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

    private void OnOpen(IConnection from)
    {
        if (from == connection)
        {
            (IsConnected, isConnecting) = (true, false);
        }
    }

    private void OnClosed(IConnection from, string reason)
    {
        if (from == connection)
        {
            HandleConnectionLost(reason);
        }
    }

    private void OnBinary(IConnection from, byte[] frame)
    {
        if (from != connection)
        {
            return;
        }

        lastFrameTime = Host.Now;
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
            // Dropped whole: its reader changes nothing before it has read all.
            Host.Log.Warning($"A frame of '{command}' with {frame.Length} bytes has been dropped. {fault.Message}", fault);
        }
        catch (Exception fault)
        {
            Host.RunSafely(Node, () => throw new InvalidOperationException($"'{command}' could not be handled: {fault.Message}", fault));
        }
        finally
        {
            Host.Panes.OpensWithoutFocus = false;
        }
    }

    private void RouteMessage(IncomingMessage message, string command)
    {
        int number = message.CommandNumber;
        Action<IncomingMessage>? handler = eventHandlers.GetValueOrDefault(number);
        if (FindNextPending(number) is { } reply)
        {
            if (handler == null || IsReply(message, command, reply))
            {
                pendingRequests[number].Remove(reply);
                StopReplyTimer(number);
                if (!reply.IsAbandoned)
                {
                    HandleReply(message, command, reply);
                }

                return;
            }
        }
        else
        {
            StopReplyTimer(number); // an answer that nobody wants to read is one, too
        }

        if (handler == null)
        {
            Host.Log.Debug($"Nobody listens to '{command}'.");
            return;
        }

        CurrMessTime = 0;
        Host.Panes.OpensWithoutFocus = true;
        handler(message);
    }
}
