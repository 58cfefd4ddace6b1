using Korval.CardTable;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>A player for tests, who exchanges frames with the practice server directly, without a client.</summary>
internal sealed class TestPlayer
{
    private readonly List<(string Name, byte[] Frame)> receivedFrames = [];
    private readonly List<string> logLines = [];

    /// <param name="gold">The player's balance; null leaves it unchanged.</param>
    public TestPlayer(PracticeServer server, string name, long? gold = Accounts.InitialGold)
    {
        Session = server.Connect(frame => receivedFrames.Add((CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber), frame)), () => { });
        server.Log.LineWritten += line => logLines.Add(line.Text);
        Account = server.Accounts.Find(name) ?? server.Accounts.Create(name, "matkhau1");
        LogIn(name);
        Account.Gold = gold ?? Account.Gold;
    }

    public void LogIn(string name) => Request("LOGIN_EX", request => request.WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0)
        .WriteAsciiString(name).WriteString("matkhau1").WriteString("").WriteString("VN").WriteByte(1));

    public Session Session { get; }
    public Account Account { get; }

    /// <summary>Sends a request that must be granted. Returns the reply, from which the status byte has already been read.</summary>
    public IncomingMessage Request(string command, Action<OutgoingRequest>? write = null)
    {
        IncomingMessage reply = SendRequest(command, write);
        if (reply.ReadByte() != 0)
        {
            Assert.Fail($"{command} was refused: {reply.ReadString()}\n{string.Join('\n', logLines)}");
        }

        return reply;
    }

    /// <summary>Sends a request that must be refused. Returns the text of the refusal.</summary>
    public string GetRefusal(string command, Action<OutgoingRequest>? write = null)
    {
        IncomingMessage reply = SendRequest(command, write);
        Assert.Equal(1, reply.ReadByte());
        return reply.ReadString();
    }

    /// <summary>Sends a request. Returns whether it was granted.</summary>
    public bool TryRequest(string command, Action<OutgoingRequest>? write = null) => SendRequest(command, write).ReadByte() == 0;

    private IncomingMessage SendRequest(string command, Action<OutgoingRequest>? write)
    {
        int previousCount = receivedFrames.Count;
        OutgoingRequest request = new(command);
        write?.Invoke(request);
        Session.Receive(request.ToBytes(CommandTable.Standard));
        return new(receivedFrames.Skip(previousCount).First(received => received.Name == command).Frame);
    }

    /// <summary>Returns all frames of a command that have been received so far, oldest first.</summary>
    public IncomingMessage[] GetReceived(string command) => [.. receivedFrames.Where(received => received.Name == command).Select(static received => new IncomingMessage(received.Frame))];

    /// <summary>The commands of all frames that have been received so far, oldest first.</summary>
    public IEnumerable<string> ReceivedCommands => receivedFrames.Select(static received => received.Name);

    public void ClearReceived() => receivedFrames.Clear();

    // ---- lobby and tables

    public void EnterGameOrRoom(string child) => Request("ENTER_CHILD_PLACE", request => request.WriteAsciiString(child).WriteString("").WriteByte(0));
    public void SwitchRoom(int room) => Request("ENTER_SIBLING_PLACE", request => request.WriteAsciiString($"{room}").WriteString("").WriteByte(0));
    public void LeaveTableOrRoom() => Request("ENTER_PARENT_PLACE", request => request.WriteString("").WriteByte(0));

    /// <summary>Returns the bets of the current game, and whether the player can choose each of them.</summary>
    public (int Amount, bool IsOpen)[] GetBets()
    {
        IncomingMessage reply = Request("LIST_BET_AMT");
        int count = reply.ReadByte();
        List<int> bets = reply.ReadList(count, row => row.ReadInt()), open = reply.ReadList(count, row => row.ReadInt());
        return [.. bets.Zip(open, (bet, isOpen) => (bet, isOpen == 1))];
    }

    /// <summary>Joins a table as clients do after a click on a bet, and returns its path.</summary>
    public string JoinTable(string game, int bet = 0)
    {
        while (Session.LocationPath != "Lobby")
        {
            LeaveTableOrRoom();
        }

        EnterGameOrRoom(game);
        EnterGameOrRoom("0");
        SwitchRoom(bet / 4);
        IncomingMessage reply = Request("LIST_ZONE_TABLE", request => request.WriteByte(1).WriteAsciiString($"{bet / 4}"));
        var tables = reply.ReadList(reply.ReadInt(), row => (Id: row.ReadShort(), Name: row.ReadString(), Type: row.ReadByte(), Bet: row.ReadByte(), Seated: row.ReadByte(), Flag: row.ReadByte(), Excluded: row.ReadByte() == 1));
        int id = Assert.Single(tables, table => table.Bet == bet && !table.Excluded && table.Seated < Session.Server.CardGames.Single(info => info.Code == game).MaxSeats).Id;
        string path = $"Lobby.{game}.{bet / 4}.{id}";
        Request("GET_TABLE_DATA", request => request.WriteAsciiString(path));
        Request("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString("").WriteByte(1));
        return path;
    }

    public TableData GetTable() => new(Request("GET_TABLE_DATA_EX", request => request.WriteAsciiString("")));

    public void PlayCards(params int[] cards) => Request("FIRE_CARD", request => request.WriteByteList(cards));
}

/// <summary>The state of a table, read with the client's own code.</summary>
internal sealed class TableData
{
    private readonly TableSnapshot table;

    public TableData(IncomingMessage reply)
    {
        (table, Board) = (TableSnapshot.Read(reply), CardGroup.ReadBoard(reply));
        Assert.Equal(0, reply.RemainingBytes);
    }

    public int MySlot => table.MySlot;
    public bool IsPlaying => table.IsPlaying;
    public IReadOnlyList<SeatPlayer> Players => table.Players;
    public int TurnSlot => table.Turn.Slot;
    public int StateId => table.CurrentStateId;
    public IReadOnlyList<CardGroup> Board { get; }

    public IReadOnlyList<int> MyCards => Board.FirstOrDefault(group => group.Slot == MySlot && MySlot >= 0)?.Cards ?? [];
}
