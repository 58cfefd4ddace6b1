/*
 * Puts a logged-in test client at a table and then plays the server's part by sending it events.
 * The constructor does the whole setup and ends by opening the table, so a test can use the other
 * methods as soon as it returns. They send their events through the shared table script, while the
 * controller taken from the opened scene gives tests access to the client's side. Table data and
 * match starts share one board writer, so both have the same layout.
 */
using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Net;

namespace Korval.Kit;

/// <summary>A scripted Xóc Đĩa table. By default, the local player has seat number 0 and the dealer has seat number 4.</summary>
public sealed class XocDiaScript
{
    /// <summary>
    /// Used only if the constructor gets no players; a passed list replaces all of these.
    /// </summary>
    public static readonly ScriptedPlayer[] SevenPlayers =
    [
        new(0, "maytrang", 12_345_678, Id: 8), new(1, "Tuan Kiet", 96_500_000, Id: 10), new(2, "Hoang Phuong", 7_842_300, Id: 2), new(3, "Ngoc Anh", 4_205_000, Id: 13),
        new(4, "Hai Au", 1_234_567_890, IsTableOwner: true, Id: 4), new(5, "Ha Vy", 88_450_000, Id: 3), new(6, "Cao Do", 15_600_000, Id: 11),
    ];

    private static readonly int[] pastRedCounts = [2, 3, 1, 4, 2, 0, 3, 2, 1, 1, 2, 3, 4, 2, 1, 3, 2, 2, 3];

    public XocDiaScript(TestClient client, int mySlot = 0, int bet = 10_000, string state = "waitStart", string initialState = "start", string[]? placedBets = null, params ScriptedPlayer[] players)
    {
        client.LogIn();
        XocDiaGame.Add(client.Host.Engine);
        Script = new(client, mySlot, players is [] ? SevenPlayers : players)
        {
            States = [("start", 0), ("shake", 0), ("bet", 0), ("sellGate", 0), ("buyGate", 0)],
            State = state,
            InitialState = initialState,
            BoardWriter = message => WriteBoard(message, placedBets ?? []),
        };
        // The session gets its table and balance before OpenTable, so both are in place when the
        // scene is created. The balance is the gold of the player in mySlot, or 0 if that seat is
        // empty.
        client.Session.table = new(XocDiaGame.Info) { Bet = bet };
        client.Session.chipBalance = Script.Players.Find(player => player.Slot == mySlot)?.Gold ?? 0;
        Table = Script.OpenTable("XocDia").Get<TableController>();
    }

    public TableScript Script { get; }
    public TableController Table { get; }

    // Each text contains the bets of one player. "3 50000-0;10000-1" means that player 3 has bet 50,000 on gate 0 and 10,000 on gate 1.
    private static void WriteBoard(OutgoingRequest message, string[] placedBets)
    {
        // The seat is a single digit and the character after it is skipped: "3 50000-0" gives the
        // byte 3 and the text "50000-0".
        message.WriteList(placedBets, static (row, player) => row.WriteByte(int.Parse(player[..1])).WriteString(player[2..]).WriteByte(1));
        message.WriteList(pastRedCounts, static (row, redCount) => row.WriteByte(redCount));
    }

    /// <summary>
    /// A new match starts without bets but repeats the same past results.
    /// </summary>
    public void StartMatch() => Script.SendEvent("START_MATCH", static message => WriteBoard(message.WriteByte(0), []));

    public void EnterState(string state, int seconds = 0)
    {
        Script.EnterState(state);
        Script.SetTurn(0, seconds);
    }

    public void SetTextAttribute(int slot, string key, string value = "") =>
        Script.SendEvent("SET_PLAYER_ATTR", message => message.WriteByte(slot).WriteAsciiString(key).WriteAsciiString(value).WriteByte(0));

    public void PlaceBets(params (int Slot, string Bet)[] bets)
    {
        foreach ((int slot, string bet) in bets)
        {
            SetTextAttribute(slot, "bet", bet);
        }
    }

    /// <summary>Sends an offer of a bet between two players (type 1), or accepts such an offer (type 2).</summary>
    public void SendSideBet(int messageType, int slot, int betUnits, int gate) =>
        Script.SendEvent("SIDE_BET", message => message.WriteByte(messageType).WriteByte(slot).WriteShort(betUnits).WriteByte(gate));

    /// <summary>
    /// The second byte is 1 for an odd count. For example, 3 reds give the bytes 3, 1, 5, and 2
    /// reds give 2, 0, 0 through the default case.
    /// </summary>
    public void SendResult(int redCount, params (int Slot, int Gold)[] goldChanges) => Script.SendEvent("DIVIDE_CHIP", message => message
        .WriteByte(redCount).WriteByte(redCount % 2).WriteByte(redCount switch { 0 => 2, 1 => 4, 3 => 5, 4 => 3, _ => 0 })
        .WriteList(goldChanges, static (row, change) => row.WriteByte(change.Slot).WriteInt(change.Gold)));

    public void EndMatch() => Script.SendEvent("GAMEOVER");
}
