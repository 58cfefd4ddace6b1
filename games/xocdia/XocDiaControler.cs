using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>
/// The Xóc Đĩa table. The server decides everything: this one shows it, and sends what the player wants. Slots, not seats, say
/// whose a chip is: players change their seats when the dealer changes.
/// </summary>
public sealed partial class XocDiaControler : TableController
{
    private const int DealerSeat = 3;

    private Gate[] gates = [];
    private ChipFlights chips = null!;
    private Dish dish = null!;
    private StatusLine status = null!;
    private PastResults history = null!;
    private GateScale scale = null!;
    private MomentLight weighing = null!;
    private CountUp purse = null!;
    private bool isPreparing;

    public XocDiaControler() : base(new("XocDia", "XÓC ĐĨA", "") { Deck = null }, 7) => Seating = new(7) { OwnerSeat = DealerSeat };

    /// <summary>The player shakes the bowl and pays the winners.</summary>
    internal bool IsDealer => !Seating.Watching && OwnerSlot == MySlot;

    /// <summary>The table's bet, in which chips and stakes are counted; 0 while it is not known.</summary>
    private long baseBet => long.TryParse(Session.tableBet.Replace(",", ""), out long bet) && bet > 0 ? bet : 0;

    // Everybody who sits here is part of the match that runs.
    protected override bool HoldsCards => !Seating.Watching;

    protected override string OtherCardMode => IsDealer ? "kick" : "";

    protected override string ChooseRoom() => "xocdia/background";

    protected override void OnCreated()
    {
        base.OnCreated();
        gates = [.. Enumerable.Range(0, Gate.Count).Select(gate => Node.Get<Gate>("gate" + gate))];
        (chips, dish, status, history) = (Node.Get<ChipFlights>("flying chips"), Node.Get<Dish>("dish layer"), Node.Get<StatusLine>("status"), Node.Get<PastResults>("history"));
        (scale, weighing, purse) = (Node.Get<GateScale>("scale"), Node.Get<MomentLight>("weighing"), Node.Get<CountUp>("purse/amount"));
    }

    protected override void ListenToGame()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("SIDE_BET", onSideBet);
        this.Listen("GAMEOVER", onGameOver);
        PreparePictures();
        purse.Show(Session.chipBalance, atOnce: true);
        SetUpBets();
        SetUpSideBets();
        Press("prepare", dish.Rattle);
    }

    // Nothing may be missing when the bowl is lifted and chips fly.
    private void PreparePictures()
    {
        Host.Pictures.Prepare(Node);
        Host.Pictures.Prepare(scale.Node);
        foreach (string picture in (string[])["coin-red", "coin-white", .. chipMultipliers.Select(static units => $"chip-{units}")])
        {
            Host.Pictures.Prepare(("xocdia/" + picture, 80, 80));
        }
    }

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        if (slot < 0 || slot == MySlot)
        {
            purse.Show(chip);
        }
    }

    // ---- the whole table

    private readonly record struct PlayerBets(int Slot, string Bets);

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        List<PlayerBets> board = message.ReadList(message.ReadByte(), static row =>
        {
            PlayerBets bets = new(row.ReadByte(), row.ReadString());
            row.ReadByte();
            return bets;
        });
        List<int> results = message.ReadList(message.ReadByte(), static row => row.ReadByte());
        return () =>
        {
            if (!atOnce)
            {
                Host.Sounds.Play("start_match", SoundChannel.Interface);
                EnterState(Seating.Watching ? 1 : FirstState); // the server tells only those that follow
            }
            else if (Seating.Players.Count < 2)
            {
                WaitForPlayers();
            }

            isPreparing = false;
            history.Show(results);
            foreach (PlayerBets player in board)
            {
                foreach ((long gold, int gate) in ReadBets(player.Bets))
                {
                    int units = baseBet == 0 ? 1 : (int)Math.Min(int.MaxValue, gold / baseBet);
                    LayBet(player.Slot, gate, gold, [units]);
                    if (player.Slot == MySlot)
                    {
                        betPlaced = true; // before he went away
                        Record(gate, units);
                    }
                }
            }
        };
    }

    protected override void ClearMatch()
    {
        StopResult();
        chips.Clear();
        Array.ForEach(gates, static gate => gate.Clear());
        sale = null;
        ShowBuyer();
        ForgetBets();
        HideNotes();
        dish.Settle();
        dish.Cover();
    }

    protected override void SeatLeft(int slot)
    {
        ClearSeat(Seating.SeatOfSlot(slot)); // it was his, not that of the next one
        if (Seating.Players.Count < 2)
        {
            WaitForPlayers();
        }
    }

    private void ClearSeat(int seat)
    {
        HideResult(seat);
        Node.Find("buyer" + seat)!.Active = false;
        Node.Get<Tag>("bought" + seat).Hide();
        if (seat > 0)
        {
            Node.Find("note" + seat)!.Active = false;
        }

        ShowSideBets();
    }

    private void WaitForPlayers()
    {
        status.StopClock();
        status.Show("Vui lòng chờ...");
    }

    // Chips find their owners wherever these sit by then; only what stands at the seats has to follow.
    protected override void SeatsMoved()
    {
        HideNotes();
        HideResults();
        ShowBuyer();
        ShowSideBets();
    }

    private Vector2 PlaceOf(int slot) => (SeatOf(slot) ?? Seats[DealerSeat]).Middle;

    // ---- what happens now

    protected override void ShowTurn(Turn next)
    {
        if (next.Slot != -2)
        {
            if (next.Seconds < 1)
            {
                status.StopClock();
            }
            else if (!dish.IsShaking)
            {
                status.StartClock(next.Seconds - next.Elapsed);
            }
        }
        else if (next.Seconds >= 1)
        {
            if (regQuit)
            {
                backToTableList();
                return;
            }

            status.StartClock(next.Seconds);
            status.Show("Nhà cái chuẩn bị xóc");
            isPreparing = true;
            ShowActs();
        }
    }

    protected override void ShowState(TableState state)
    {
        bool bets = state.name == "bet" && !IsDealer && !Seating.Watching;
        bool weighs = state.name == "sellGate";
        foreach (Gate gate in gates)
        {
            gate.Node.Get<Button>().Usable = bets;
        }

        ShowSideBets(begins: bets);
        ShowSale();
        Weigh(weighs);
        if (state.name == "shake")
        {
            status.StopClock();
            dish.Shake();
        }
        else if (dish.IsShaking)
        {
            dish.Settle();
        }

        string news = state.name switch
        {
            "shake" => "Nhà cái xóc đĩa",
            "bet" => bets ? "Hãy chọn cửa để đặt" : "Chờ người chơi đặt cửa",
            "sellGate" => IsDealer ? "Nhà cái bắt đầu cân cửa" : "Thời gian cân cửa",
            _ => "",
        };
        if (news.Length > 0)
        {
            status.Show(news);
        }

        if (bets)
        {
            Host.Sounds.Play("ready", SoundChannel.Interface);
            ShowBets();
        }
    }

    private void Weigh(bool on)
    {
        if (on)
        {
            Host.Sounds.Play("ready", SoundChannel.Interface);
            scale.Weigh(gates[Gate.Even].Total, gates[Gate.Odd].Total);
            weighing.Show(852, 640, 430, 1050, 0.5f);
        }
        else
        {
            scale.Sink();
            weighing.Hide();
        }
    }

    /// <summary>The dealer waits for the next match and may try the bowl.</summary>
    internal bool MayPrepare => IsDealer && isPreparing;
}
