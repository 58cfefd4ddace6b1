using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Net;

namespace Korval.Kit;

/// <summary>A Xóc Đĩa table that does what the script says. The player has slot 0, the dealer slot 4.</summary>
public sealed class XocDiaScript
{
    public static readonly Guest[] Seven =
    [
        new(0, "maytrang", 12_345_678, Id: 8), new(1, "Tuan Kiet", 96_500_000, Id: 10), new(2, "Hoang Phuong", 7_842_300, Id: 2), new(3, "Ngoc Anh", 4_205_000, Id: 13),
        new(4, "Hai Au", 1_234_567_890, Owner: true, Id: 4), new(5, "Ha Vy", 88_450_000, Id: 3), new(6, "Cao Do", 15_600_000, Id: 11),
    ];

    private static readonly int[] history = [2, 3, 1, 4, 2, 0, 3, 2, 1, 1, 2, 3, 4, 2, 1, 3, 2, 2, 3];

    public XocDiaScript(TestClient client, int mySlot = 0, int bet = 10_000, string state = "waitStart", string firstState = "start", string[]? board = null, params Guest[] guests)
    {
        client.LogIn();
        XocDiaGame.Add(client.Host.Engine);
        Script = new(client, mySlot, guests is [] ? Seven : guests)
        {
            States = [("start", 0), ("shake", 0), ("bet", 0), ("sellGate", 0), ("buyGate", 0)],
            State = state,
            FirstState = firstState,
            OwnBoard = message => WriteBoard(message, board ?? []),
        };
        client.Session.table = new(XocDiaGame.Info) { Bet = bet };
        client.Session.chipBalance = Script.Guests.Find(guest => guest.Slot == mySlot)?.Gold ?? 0;
        Table = Script.Open("XocDia").Get<TableController>();
    }

    public TableScript Script { get; }
    public TableController Table { get; }

    // "3 50000-0;10000-1": the bets of a slot.
    private static void WriteBoard(OutgoingRequest message, string[] board)
    {
        message.WriteList(board, static (row, player) => row.WriteByte(int.Parse(player[..1])).WriteString(player[2..]).WriteByte(1));
        message.WriteList(history, static (row, reds) => row.WriteByte(reds));
    }

    public void Start() => Script.Push("START_MATCH", static note => WriteBoard(note.WriteByte(0), []));

    public void Enter(string state, int seconds = 0)
    {
        Script.EnterState(state);
        Script.SetTurn(0, seconds);
    }

    public void Tell(int slot, string what, string content = "") =>
        Script.Push("SET_PLAYER_ATTR", note => note.WriteByte(slot).WriteAsciiString(what).WriteAsciiString(content).WriteByte(0));

    public void Bets(params (int Slot, string Bet)[] bets)
    {
        foreach ((int slot, string bet) in bets)
        {
            Tell(slot, "bet", bet);
        }
    }

    public void SideBet(int type, int slot, int units, int gate) =>
        Script.Push("SIDE_BET", note => note.WriteByte(type).WriteByte(slot).WriteShort(units).WriteByte(gate));

    public void Divide(int reds, params (int Slot, int Gold)[] changes) => Script.Push("DIVIDE_CHIP", note => note
        .WriteByte(reds).WriteByte(reds % 2).WriteByte(reds switch { 0 => 2, 1 => 4, 3 => 5, 4 => 3, _ => 0 })
        .WriteList(changes, static (row, change) => row.WriteByte(change.Slot).WriteInt(change.Gold)));

    public void End() => Script.Push("GAMEOVER");
}
