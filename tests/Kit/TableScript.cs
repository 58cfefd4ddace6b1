using Korval.Engine;
using Korval.Net;

namespace Korval.Kit;

/// <summary>A player at a scripted table.</summary>
public sealed record ScriptedPlayer(int Slot, string Name, long Gold, bool IsTableOwner = false, long Id = 0);

/// <summary>A group of cards in a scripted match. For face-down cards, only <see cref="Count"/> is set.</summary>
/// <param name="Slot">The seat number of the player, or -1 for the table.</param>
/// <param name="Kind">The number of the card group, such as hand or discards. 1 is usually the hand; the other numbers depend on the game.</param>
public sealed record ScriptedCardGroup(int Slot, int Kind, params int[] Cards)
{
    public int Count { get; init; }
}

/// <summary>
/// Replaces the tables of the practice server. Tests can send any event to the client, even one that breaks the rules of the game.
/// The client must be logged in.
/// </summary>
public sealed class TableScript
{
    private readonly TestClient client;

    public TableScript(TestClient client, int mySlot = 0, params ScriptedPlayer[] players)
    {
        (this.client, MySlot, Players) = (client, mySlot, [.. players]);
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", (session, _) => session.Reply("GET_TABLE_DATA_EX", WriteTable));
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", (session, _) => session.Reply("ENTER_PARENT_PLACE"));
        client.Host.Engine.Scenes.Add("TableList", static () => new Node("TableList", Box.FillParent));
        client.Session.table = new(PlaceholderGames.GetCardGame("1")) { ServerPlacesToEnter = 0, Bet = 1_000 };
    }

    public int MySlot { get; set; }
    public List<ScriptedPlayer> Players { get; }
    public (string Name, int SingleCardFlag)[] States { get; set; } = [("turn", 0), ("wait", 0)];
    public (int Slot, int Seconds, int ElapsedSeconds) Turn { get; set; } = (-1, 0, 0);
    public string State { get; set; } = "waitStart";

    /// <summary>The state in which each match begins.</summary>
    public string InitialState { get; init; } = "waitStart";

    /// <summary>The cards on the table when the client opens it, or null if no match is running.</summary>
    public ScriptedCardGroup[]? Board { get; set; }

    /// <summary>Whether the table data reports a running match. Some servers report it only to players who take part in the match.</summary>
    public bool ReportsRunningMatch { get; set; } = true;

    /// <summary>Writes the running match for games that send more than cards, such as bets. If set, <see cref="Board"/> is ignored.</summary>
    public Action<OutgoingRequest>? BoardWriter { get; set; }

    /// <summary>Loads the scene of the table, waits until it is complete, and returns its root node.</summary>
    public Node OpenTable(string scene)
    {
        client.Host.Engine.Scenes.Load(scene);
        client.Host.Advance(0.4);
        return client.Host.Engine.Scenes.Current!;
    }

    private void WriteTable(OutgoingRequest reply)
    {
        reply.WriteList(States, (row, state) => row.WriteByte(GetStateId(state.Name)).WriteAsciiString(state.Name).WriteByte(state.SingleCardFlag).WriteByte(0));
        reply.WriteByte(GetStateId(InitialState)).WriteByte(MySlot).WriteBool(ReportsRunningMatch && (Board, BoardWriter) != (null, null));
        reply.WriteList(Players, (row, player) => row.WriteByte(player.Slot).WriteLong(player.Id).WriteAsciiString(player.Name).WriteShort(0).WriteAsciiString("")
            .WriteByte(0).WriteLong(player.Gold).WriteLong(0).WriteLong(0).WriteByte(0).WriteBool(player.IsTableOwner));
        reply.WriteByte(Turn.Slot).WriteShort(Turn.Seconds).WriteShort(Turn.ElapsedSeconds).WriteByte(GetStateId(State));
        reply.WriteByte(0);
        if (BoardWriter != null)
        {
            BoardWriter(reply);
        }
        else
        {
            WriteBoard(reply, Board ?? []);
        }
    }

    private int GetStateId(string name) => name switch
    {
        "waitStart" => 0,
        "viewTable" => 1,
        _ => 2 + Array.FindIndex(States, state => state.Name == name),
    };

    private static void WriteBoard(OutgoingRequest message, ScriptedCardGroup[] board) => message.WriteList(board, static (row, group) =>
    {
        row.WriteByte(group.Slot).WriteByte(1).WriteByte(group.Kind);
        if (group.Cards.Length > 0)
        {
            row.WriteByte(-1).WriteByteList(group.Cards);
        }
        else
        {
            row.WriteByte(group.Count);
        }
    });

    // ---- events

    public void SendEvent(string command, Action<OutgoingRequest>? write = null)
    {
        client.Connection!.Session!.SendEvent(command, write);
        client.Host.RunFrame();
    }

    public void SeatPlayer(ScriptedPlayer player) => SendEvent("SLOT_IN_TABLE_CHANGED", message => WriteSeat(message, player));

    /// <summary>Writes the player who now has the seat. An empty name means that the seat is free.</summary>
    public static void WriteSeat(OutgoingRequest message, ScriptedPlayer player) => message.WriteAsciiString(player.Name).WriteByte(player.Slot).WriteLong(player.Gold).WriteLong(0)
        .WriteByte(0).WriteShort(0).WriteAsciiString("").WriteByte(0).WriteBool(player.IsTableOwner).WriteLong(player.Id).WriteLong(0);

    public void RemovePlayer(int slot) => SeatPlayer(new(slot, "", 0));

    public void SetTurn(int slot, int seconds, int elapsedSeconds = 0) => SendEvent("SET_TURN", message => message.WriteByte(slot).WriteShort(seconds).WriteShort(elapsedSeconds));

    public void EnterState(string state) => SendEvent("ENTER_STATE", message => message.WriteByte(GetStateId(state)));

    public void StartMatch(params ScriptedCardGroup[] board) => SendEvent("START_MATCH", message =>
    {
        message.WriteByte(0);
        WriteBoard(message, board);
    });

    public void PlayCards(int slot, params int[] cards) => SendEvent("MOVE", message => message.WriteByteList(cards).WriteByte(slot).WriteInt(0));

    /// <summary>Moves cards from one card group to another. Slot -1 is the deck.</summary>
    public void MoveCards(int[] cards, int fromSlot, int fromCardGroup, int toSlot, int toCardGroup, int index = 0) => SendEvent("MOVE", message =>
        message.WriteByteList(cards).WriteByte(fromSlot).WriteByte(fromCardGroup).WriteByte(toSlot).WriteByte(toCardGroup).WriteByte(index));

    public void ShowCards(int slot, params int[] cards) => SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList(cards));

    public void SetAttribute(int slot, string key, int value = 0) =>
        SendEvent("SET_PLAYER_ATTR", message => message.WriteByte(slot).WriteAsciiString(key).WriteAsciiString("").WriteByte(value));

    public void EndMatch(params (int Slot, int Rank, long Money)[] results) => SendEvent("GAMEOVER", message =>
        message.WriteList(results, (row, result) => row.WriteByte(result.Slot).WriteByte(result.Rank).WriteLong(result.Money)).WriteString(""));

    public void RemoveLocalPlayer(int status, string text) => SendEvent("KICK_PLAYER", message => message.WriteByte(status).WriteString(text));
}
