using Korval.Engine;
using Korval.Net;

namespace Korval.Kit;

/// <summary>Someone at a scripted table.</summary>
public sealed record Guest(int Slot, string Name, long Gold, bool Owner = false, long Id = 0);

/// <summary>Cards in a scripted match: those of a slot, or only how many it holds.</summary>
public sealed record Held(int Slot, int Kind, params int[] Cards)
{
    public int Count { get; init; }
}

/// <summary>
/// Stands in for the server's tables: it says what the script wants, whether it makes sense or not. For a client that is
/// logged in.
/// </summary>
public sealed class TableScript
{
    private readonly TestClient client;

    public TableScript(TestClient client, int mySlot = 0, params Guest[] guests)
    {
        (this.client, MySlot, Guests) = (client, mySlot, [.. guests]);
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", (session, _) => session.Reply("GET_TABLE_DATA_EX", WriteTable));
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", (session, _) => session.Reply("ENTER_PARENT_PLACE"));
        client.Host.Engine.Scenes.Add("TableList", static () => new Node("TableList", Box.FillParent));
        client.Session.table = new(BlankGames.Of("1")) { PlacesToEnter = 0, Bet = 1_000 };
    }

    public int MySlot { get; set; }
    public List<Guest> Guests { get; }
    public (string Name, int Flag)[] States { get; set; } = [("turn", 0), ("wait", 0)];
    public (int Slot, int Seconds, int Elapsed) Turn { get; set; } = (-1, 0, 0);
    public string State { get; set; } = "waitStart";

    /// <summary>In which each match begins.</summary>
    public string FirstState { get; set; } = "waitStart";

    /// <summary>Cards that lie there when the client comes; none while no match runs.</summary>
    public Held[]? Board { get; set; }

    /// <summary>Some servers say of a match whether this player takes part in it, not whether it runs.</summary>
    public bool TakesPart { get; set; } = true;

    /// <summary>The same for games that write more than cards.</summary>
    public Action<OutgoingRequest>? OwnBoard { get; set; }

    /// <summary>Opens the table's scene and waits until all of it is there.</summary>
    public Node Open(string scene)
    {
        client.Host.Engine.Scenes.Load(scene);
        client.Host.Advance(0.4);
        return client.Host.Engine.Scenes.Current!;
    }

    private void WriteTable(OutgoingRequest reply)
    {
        reply.WriteList(States, (row, state) => row.WriteByte(StateId(state.Name)).WriteAsciiString(state.Name).WriteByte(state.Flag).WriteByte(0));
        reply.WriteByte(StateId(FirstState)).WriteByte(MySlot).WriteBool(TakesPart && (Board, OwnBoard) != (null, null));
        reply.WriteList(Guests, (row, guest) => row.WriteByte(guest.Slot).WriteLong(guest.Id).WriteAsciiString(guest.Name).WriteShort(0).WriteAsciiString("")
            .WriteByte(0).WriteLong(guest.Gold).WriteLong(0).WriteLong(0).WriteByte(0).WriteBool(guest.Owner));
        reply.WriteByte(Turn.Slot).WriteShort(Turn.Seconds).WriteShort(Turn.Elapsed).WriteByte(StateId(State));
        reply.WriteByte(0);
        if (OwnBoard != null)
        {
            OwnBoard(reply);
        }
        else
        {
            WriteBoard(reply, Board ?? []);
        }
    }

    private int StateId(string name) => name switch
    {
        "waitStart" => 0,
        "viewTable" => 1,
        _ => 2 + Array.FindIndex(States, state => state.Name == name),
    };

    private static void WriteBoard(OutgoingRequest message, Held[] board) => message.WriteList(board, static (row, held) =>
    {
        row.WriteByte(held.Slot).WriteByte(1).WriteByte(held.Kind);
        if (held.Cards.Length > 0)
        {
            row.WriteByte(-1).WriteByteList(held.Cards);
        }
        else
        {
            row.WriteByte(held.Count);
        }
    });

    // ---- events

    public void Push(string command, Action<OutgoingRequest>? write = null)
    {
        client.Link!.Session!.Push(command, write);
        client.Host.Frame();
    }

    public void SitDown(Guest guest) => Push("SLOT_IN_TABLE_CHANGED", note => WriteSeat(note, guest));

    /// <summary>Who sits there now; without a name the seat is free.</summary>
    public static void WriteSeat(OutgoingRequest note, Guest guest) => note.WriteAsciiString(guest.Name).WriteByte(guest.Slot).WriteLong(guest.Gold).WriteLong(0)
        .WriteByte(0).WriteShort(0).WriteAsciiString("").WriteByte(0).WriteBool(guest.Owner).WriteLong(guest.Id).WriteLong(0);

    public void Leave(int slot) => SitDown(new(slot, "", 0));

    public void SetTurn(int slot, int seconds, int elapsed = 0) => Push("SET_TURN", note => note.WriteByte(slot).WriteShort(seconds).WriteShort(elapsed));

    public void EnterState(string state) => Push("ENTER_STATE", note => note.WriteByte(StateId(state)));

    public void Start(params Held[] board) => Push("START_MATCH", note =>
    {
        note.WriteByte(0);
        WriteBoard(note, board);
    });

    public void Move(int slot, params int[] cards) => Push("MOVE", note => note.WriteByteList(cards).WriteByte(slot).WriteInt(0));

    /// <summary>The same where cards lie in several places: -1 is the deck.</summary>
    public void Move(int[] cards, int from, int fromLine, int to, int toLine, int index = 0) => Push("MOVE", note =>
        note.WriteByteList(cards).WriteByte(from).WriteByte(fromLine).WriteByte(to).WriteByte(toLine).WriteByte(index));

    public void Show(int slot, params int[] cards) => Push("SHOW_PLAYER_CARD", note => note.WriteByte(slot).WriteByteList(cards));

    public void Attribute(int slot, string key, int kind = 0) =>
        Push("SET_PLAYER_ATTR", note => note.WriteByte(slot).WriteAsciiString(key).WriteAsciiString("").WriteByte(kind));

    public void GameOver(params (int Slot, int Rank, long Money)[] results) => Push("GAMEOVER", note =>
        note.WriteList(results, (row, result) => row.WriteByte(result.Slot).WriteByte(result.Rank).WriteLong(result.Money)).WriteString(""));

    public void Kick(int status, string text) => Push("KICK_PLAYER", note => note.WriteByte(status).WriteString(text));
}
