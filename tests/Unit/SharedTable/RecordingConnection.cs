using Korval.Net;

namespace Korval.Tests.SharedTable;

/// <summary>Messages from the server to a table.</summary>
internal sealed class Recording
{
    /// <summary>The data that the server would have sent to a table opened at the start of the recording.</summary>
    public List<byte[]> TableFrames { get; } = [];

    /// <summary>All later messages, with the number of frames since the start of the recording.</summary>
    public List<(long Frame, byte[] Bytes)> Events { get; } = [];
}

/// <summary>A connection that records all messages from the server, and can replay them to tables that are opened later.</summary>
internal sealed class RecordingConnection : ConnectionWrapper
{
    private readonly TestHost host;
    private Recording recording = new();
    private bool isRequestingTable, isReplaying;
    private long startFrame;
    private int nextEventIndex;

    public RecordingConnection(IConnection inner, TestHost host) : base(inner)
    {
        this.host = host;
        host.FrameStarting += _ => Replay();
    }

    /// <summary>The number of frames since the start of the recording, or since the start of the replay.</summary>
    public long FrameNumber => host.Engine.FrameNumber - startFrame;

    /// <summary>Whether a table has requested its data and now receives the recorded messages.</summary>
    public bool HasReplayStarted { get; private set; }

    /// <summary>Returns how many seconds ago the server last sent this command, or infinity if the server has never sent it.</summary>
    public double SecondsSince(string command) => recording.Events.FindLast(frame => GetCommand(frame.Bytes) == command) is { Bytes: not null } lastFrame ? (FrameNumber - lastFrame.Frame) * TestHost.FrameSeconds : double.PositiveInfinity;

    private static string GetCommand(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

    /// <summary>Starts a recording. It begins with the data that the server would send to a table opened now.</summary>
    public Recording StartRecording()
    {
        recording = new();
        startFrame = host.Engine.FrameNumber;
        isRequestingTable = true;
        base.Send(new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString("").ToBytes(CommandTable.Standard));
        isRequestingTable = false;
        return recording;
    }

    /// <summary>
    /// Replays a recording to the next table that requests its data. Nothing is exchanged with the server any more.
    /// </summary>
    public void PrepareReplay(Recording replayedRecording)
    {
        recording = replayedRecording;
        isReplaying = true;
        HasReplayStarted = false;
        nextEventIndex = 0;
    }

    public override void Send(byte[] frame)
    {
        if (!isReplaying)
        {
            base.Send(frame);
        }
        else if (!HasReplayStarted && GetCommand(frame) == "GET_TABLE_DATA_EX")
        {
            HasReplayStarted = true;
            startFrame = host.Engine.FrameNumber;
            recording.TableFrames.ForEach(DeliverToClient);
        }
    }

    protected override void OnFrameReceived(byte[] frame)
    {
        if (isRequestingTable)
        {
            recording.TableFrames.Add(frame);
        }
        else if (!isReplaying)
        {
            recording.Events.Add((FrameNumber, frame));
            DeliverToClient(frame);
        }
    }

    private void Replay()
    {
        while (HasReplayStarted && nextEventIndex < recording.Events.Count && recording.Events[nextEventIndex].Frame <= FrameNumber)
        {
            DeliverToClient(recording.Events[nextEventIndex].Bytes);
            nextEventIndex++;
        }
    }
}
