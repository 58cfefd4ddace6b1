using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>A player who speaks to the practice server in bare frames.</summary>
internal sealed class WirePlayer
{
    private readonly List<byte[]> frames = [];

    public WirePlayer(PracticeServer server, string name, long gold = Accounts.FirstGold)
    {
        Session = server.Connect(frames.Add, () => { });
        Account = server.Accounts.Find(name) ?? server.Accounts.Create(name, "matkhau1");
        Account.Gold = gold;
        Ask("LOGIN_EX", request => request.WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0)
            .WriteAsciiString(name).WriteString("matkhau1").WriteString("").WriteString("VN").WriteByte(1));
    }

    public Session Session { get; }
    public Account Account { get; }

    /// <summary>Sends a request and reads the answer; the status is checked and gone.</summary>
    public IncomingMessage Ask(string command, Action<OutgoingRequest>? write = null)
    {
        IncomingMessage reply = Send(command, write);
        if (reply.ReadByte() != 0)
        {
            Assert.Fail($"{command} was refused: {reply.ReadString()}");
        }

        return reply;
    }

    /// <summary>Sends a request that must be refused, and tells why it was.</summary>
    public string Refused(string command, Action<OutgoingRequest>? write = null)
    {
        IncomingMessage reply = Send(command, write);
        Assert.Equal(1, reply.ReadByte());
        return reply.ReadString();
    }

    private IncomingMessage Send(string command, Action<OutgoingRequest>? write)
    {
        int before = frames.Count;
        OutgoingRequest request = new(command);
        write?.Invoke(request);
        Session.Receive(request.ToBytes(CommandTable.Standard));
        return new(frames.Skip(before).First(frame => NameOf(frame) == command));
    }

    /// <summary>All frames of a command that have come so far, oldest first.</summary>
    public IncomingMessage[] Heard(string command) => [.. frames.Where(frame => NameOf(frame) == command).Select(frame => new IncomingMessage(frame))];

    /// <summary>The names of all frames so far.</summary>
    public IEnumerable<string> Names => frames.Select(NameOf);

    public void Forget() => frames.Clear();

    private static string NameOf(byte[] frame) => CommandTable.Standard.NameOf(new IncomingMessage(frame).CommandNumber);

    // ---- what every client does

    public void Go(string child) => Ask("ENTER_CHILD_PLACE", request => request.WriteAsciiString(child).WriteString("").WriteByte(0));
    public void GoAcross(int room) => Ask("ENTER_SIBLING_PLACE", request => request.WriteAsciiString($"{room}").WriteString("").WriteByte(0));
    public void GoUp() => Ask("ENTER_PARENT_PLACE", request => request.WriteString("").WriteByte(0));
}
