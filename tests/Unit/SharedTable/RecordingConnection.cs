using Korval.Net;

namespace Korval.Tests.SharedTable;

/// <summary>A connection that records all messages from the server, and can replay them to a table that is opened later.</summary>
internal sealed class RecordingConnection : ConnectionWrapper
{
    private readonly TestHost host;
    private readonly List<byte[]> tableFrames = [];
    private readonly List<(long Frame, byte[] Bytes)> recordedFrames = [];
    private bool isRequestingTable, isReplaying;
    private long startFrame;
    private int nextFrameIndex;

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
    public double SecondsSince(string command) => recordedFrames.FindLast(frame => GetCommand(frame.Bytes) == command) is { Bytes: not null } lastFrame ? (FrameNumber - lastFrame.Frame) * TestHost.FrameSeconds : double.PositiveInfinity;

    private static string GetCommand(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

    /// <summary>Starts a recording. It begins with the data that the server would send to a table opened now.</summary>
    public void StartRecording()
    {
        tableFrames.Clear();
        recordedFrames.Clear();
        startFrame = host.Engine.FrameNumber;
        isRequestingTable = true;
        base.Send(new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString("").ToBytes(CommandTable.Standard));
        isRequestingTable = false;
    }

    /// <summary>
    /// Replays the recording to the next table that requests its data. Nothing is exchanged with the server any more.
    /// </summary>
    public void PrepareReplay() => (isReplaying, HasReplayStarted, nextFrameIndex) = (true, false, 0);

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
            tableFrames.ForEach(DeliverToClient);
        }
    }

    protected override void OnFrameReceived(byte[] frame)
    {
        if (isRequestingTable)
        {
            tableFrames.Add(frame);
        }
        else if (!isReplaying)
        {
            recordedFrames.Add((FrameNumber, frame));
            DeliverToClient(frame);
        }
    }

    private void Replay()
    {
        while (HasReplayStarted && nextFrameIndex < recordedFrames.Count && recordedFrames[nextFrameIndex].Frame <= FrameNumber)
        {
            DeliverToClient(recordedFrames[nextFrameIndex++].Bytes);
        }
    }
}
