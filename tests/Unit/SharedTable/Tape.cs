using Korval.Net;

namespace Korval.Tests.SharedTable;

/// <summary>A link that remembers what has come through it since some moment, and can say all of it once more to a table that opens then.</summary>
internal sealed class Tape : TappedLink
{
    private readonly TestHost host;
    private readonly List<byte[]> table = [];
    private readonly List<(long Frame, byte[] Bytes)> told = [];
    private bool looks, replays;
    private long begun;
    private int next;

    public Tape(IConnection inner, TestHost host) : base(inner)
    {
        this.host = host;
        host.FrameBegins += _ => Replay();
    }

    /// <summary>Frames since it has begun, or since a table has opened to hear it once more.</summary>
    public long Frame => host.Engine.FrameNumber - begun;

    /// <summary>A table has opened that hears it once more.</summary>
    public bool IsHeard { get; private set; }

    /// <summary>How many seconds ago the server has said this for the last time; infinitely many if it has not.</summary>
    public double Since(string command) => told.FindLast(frame => Name(frame.Bytes) == command) is { Bytes: not null } last ? (Frame - last.Frame) * TestHost.FrameTime : double.PositiveInfinity;

    private static string Name(byte[] frame) => CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);

    /// <summary>From now on it remembers, beginning with what the server would show to somebody who comes in now.</summary>
    public void Begin()
    {
        table.Clear();
        told.Clear();
        begun = host.Engine.FrameNumber;
        looks = true;
        base.Send(new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString("").ToBytes(CommandTable.Standard));
        looks = false;
    }

    /// <summary>Whoever asks for the table next hears all of it again. The server itself is not heard any more.</summary>
    public void Rewind() => (replays, IsHeard, next) = (true, false, 0);

    public override void Send(byte[] frame)
    {
        if (!replays)
        {
            base.Send(frame);
        }
        else if (!IsHeard && Name(frame) == "GET_TABLE_DATA_EX")
        {
            IsHeard = true;
            begun = host.Engine.FrameNumber;
            table.ForEach(Deliver);
        }
    }

    protected override void Arrive(byte[] frame)
    {
        if (looks)
        {
            table.Add(frame);
        }
        else if (!replays)
        {
            told.Add((Frame, frame));
            Deliver(frame);
        }
    }

    private void Replay()
    {
        while (IsHeard && next < told.Count && told[next].Frame <= Frame)
        {
            Deliver(told[next++].Bytes);
        }
    }
}
