using Korval.Engine;

namespace Korval.Net;

/// <summary>
/// The one link to the game server. Frames are routed on the main thread: to the callback that waits for a reply of
/// their command, or else to the handler of that event. A lost link is reported once and never comes back by itself.
/// </summary>
public sealed partial class GameSocket(Func<ILink> makeLink, CommandTable commands) : Component
{
    /// <summary>How long the client waits for an awaited reply, or after any event for the next one.</summary>
    public const double LongestSilence = 300;
    public const double LongestConnect = 15;

    /// <summary>How long a caller waits while the link is alive: then it gets its controls back, and a late answer reaches nobody.</summary>
    public const double LongestAnswer = 60;

    /// <summary>What has waited so long will hardly be answered before what is asked for now.</summary>
    private const double Overdue = 8;

    /// <summary>A server that sends faster than frames can be handled would fill the memory.</summary>
    private const int MostArrived = 20_000;

    /// <summary>What <see cref="Refused"/> is told then.</summary>
    public const string NoAnswer = "NoAnswer";

    private readonly Dictionary<int, Action<IncomingMessage>> eventHandlers = [];
    private readonly Queue<(ILink From, byte[] Frame)> arrived = [];
    private Action? handleNext;
    private ILink? link;
    private bool opening;
    private int awaitedCommand = -1;
    private double heard; // when the last frame came

    /// <summary>The link is open.</summary>
    public bool IsConnected { get; private set; }

    /// <summary>Seconds without the awaited reply or an event; below zero nothing is awaited.</summary>
    public double CurrMessTime { get; private set; } = -1;

    /// <summary>Told once when the link is lost or does not open.</summary>
    public Action? Lost { get; set; }

    /// <summary>Told of each refused request, before its own callback: the command's name and the server's text.</summary>
    public Action<string, string>? Refused { get; set; }

    /// <summary>Why the latest request was refused, for a caller that has to tell reasons apart; empty when it was not.</summary>
    public string LastRefusal { get; private set; } = "";

    /// <summary>Opens the link and ends when it is open, or when it cannot be opened, which is reported as a loss.</summary>
    public IEnumerator<Wait> Connect(Action? onConnected = null)
    {
        if (!IsConnected && !opening)
        {
            Drop();
            Host host = Host; // the link's own thread can speak after this node has ended
            ILink made = link = makeLink();
            opening = true;
            made.Opened += () => host.Post(() => OnOpen(made));
            made.Received += frame => Receive(host, made, frame);
            made.Closed += reason => host.Post(() => OnClosed(made, reason));
            made.Open();
        }

        double end = Host.Now + LongestConnect;
        while (!IsConnected && opening)
        {
            if (link is { AwaitsServer: true })
            {
                end = Host.Now + LongestConnect;
            }

            if (Host.Now >= end)
            {
                Lose("it did not open in time");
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
        Drop();
        ForgetCallers();
    }

    protected override void OnDestroyed() => Drop();

    private void Drop()
    {
        ILink? old = link;
        link = null;
        (IsConnected, opening, CurrMessTime, awaitedCommand) = (false, false, -1, -1);
        old?.Dispose();
    }

    private void Lose(string reason)
    {
        Host.Log.Warning($"Link lost: {reason}");
        Drop();
        Host.Panes.OpenUnasked(() =>
        {
            Lost?.Invoke();
            ForgetCallers();
        });
    }

    protected override void OnUpdate(double seconds)
    {
        if (CurrMessTime >= 0)
        {
            CurrMessTime += seconds;
            if (CurrMessTime > LongestSilence)
            {
                Lose("the server has been silent for too long");
            }
        }

        GiveUp();
    }

    // ---- out

    internal void Send(OutgoingRequest request, Action<IncomingMessage>? callback, bool keepCallback, int waitMode, Action? lost, bool quiet, Func<bool>? settled)
    {
        if (!IsConnected)
        {
            lost?.Invoke();
            Lose($"'{request.Command}' was to be sent without one");
            return;
        }

        byte[] frame = request.ToBytes(commands);
        int command = commands.GetNumber(request.Command);
        if (keepCallback)
        {
            Await(command, new(callback, lost, Host.Now) { Optional = waitMode == 0, Quiet = quiet, Settled = settled });
        }

        link!.Send(frame);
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
    private void Receive(Host host, ILink from, byte[] frame)
    {
        lock (arrived)
        {
            if (arrived.Count == MostArrived)
            {
                throw new IOException("the server sends too much");
            }

            arrived.Enqueue((from, frame));
        }

        host.Post(handleNext ??= HandleNext);
    }

    private void HandleNext()
    {
        (ILink From, byte[] Frame) next;
        lock (arrived)
        {
            next = arrived.Dequeue();
        }

        OnBinary(next.From, next.Frame);
    }

    private void OnOpen(ILink from)
    {
        if (from == link)
        {
            (IsConnected, opening) = (true, false);
        }
    }

    private void OnClosed(ILink from, string reason)
    {
        if (from == link)
        {
            Lose(reason);
        }
    }

    private void OnBinary(ILink from, byte[] frame)
    {
        if (from != link)
        {
            return;
        }

        heard = Host.Now;
        string command = "?";
        try
        {
            IncomingMessage message = new(frame);
            command = commands.NameOf(message.CommandNumber);
            if (Host.Log.IsVerbose)
            {
                Host.Log.Debug($"[RECV] {command}");
            }

            Route(message, command);
        }
        catch (ShortFrameException fault)
        {
            // Dropped whole: its reader changes nothing before it has read all.
            Host.Log.Warning($"A frame of '{command}' with {frame.Length} bytes has been dropped. {fault.Message}", fault);
        }
        catch (Exception fault)
        {
            Host.Guard(Node, () => throw new InvalidOperationException($"'{command}' could not be handled: {fault.Message}", fault));
        }
        finally
        {
            Host.Panes.IsUnasked = false;
        }
    }

    private void Route(IncomingMessage message, string command)
    {
        int number = message.CommandNumber;
        Action<IncomingMessage>? handler = eventHandlers.GetValueOrDefault(number);
        if (Next(number) is { } reply)
        {
            if (handler == null || IsReply(message, command, reply))
            {
                awaited[number].Remove(reply);
                StopWaiting(number);
                if (!reply.GivenUp)
                {
                    Answer(message, command, reply);
                }

                return;
            }
        }
        else
        {
            StopWaiting(number); // an answer that nobody wants to read is one, too
        }

        if (handler == null)
        {
            Host.Log.Debug($"Nobody listens to '{command}'.");
            return;
        }

        CurrMessTime = 0;
        Host.Panes.IsUnasked = true;
        handler(message);
    }
}
