using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>
/// The Xóc Đĩa table. The server decides everything: this one shows it, and sends what the player wants. Slots, not seats, say
/// whose a chip is: players change their seats when the dealer changes.
/// </summary>
internal sealed partial class XocDiaControler : TableController, ICardTable
{
    private const int DealerSeat = 3;

    private bool isPreparing;
    private bool hasPart; // he has sat here since the match began, or has bet in it
    private double unseenTurnEnds; // told while the dish was shaken: the time of what comes next

    internal readonly OwnBets bets;
    internal readonly SideBets sideBets;
    internal readonly Purse purse = new();

    // Its parts, filled in by the look: they lie at different depths.
    internal readonly Gate[] gates = new Gate[Gate.Count];
    internal ChipFlights chips = null!;
    internal Dish dish = null!;
    internal StatusLine status = null!;
    internal PastResults history = null!;
    internal GateScale scale = null!;
    internal MomentLight weighing = null!;
    internal Button buy = null!;
    internal Label price = null!;
    internal readonly Button[] sell = new Button[3];

    // By seats: who holds a gate, which one, and what he has won or lost.
    internal readonly Node[] buyers = new Node[XocDiaGame.Info.Seats];
    internal readonly Tag[] bought = new Tag[XocDiaGame.Info.Seats];
    internal readonly Label[] earned = new Label[XocDiaGame.Info.Seats];

    public XocDiaControler() : base(new(XocDiaGame.Info) { Deck = null, OwnerDeals = true, DealsWithGong = true, HasCountdownInData = true })
    {
        Seating = new(Game.Seats) { OwnerSeat = DealerSeat };
        (bets, sideBets) = (new(this), new(this, Seating));
    }

    float ICardTable.WindowsEnd => 466; // the gates begin there

    /// <summary>The player shakes the bowl and pays the winners.</summary>
    internal bool IsDealer => !Seating.Watching && OwnerSlot == MySlot;

    /// <summary>The table's bet, in which chips and stakes are counted; 0 while it is not known.</summary>
    internal long BaseBet => Place.Bet;

    /// <summary>Another one whenever the gates are cleared, for a new match or to be told anew: what was asked for before no longer counts.</summary>
    internal int Match { get; private set; }

    /// <summary>The gates wait for the player.</summary>
    internal bool MayBet => CurrentState?.name == "bet" && !IsDealer && !Seating.Watching;

    protected override bool HoldsCards => hasPart && !Seating.Watching;
    protected override bool IsAtStake => !hasResult && (IsDealer || gates.Any(static gate => gate.Own > 0) || sale?.Buyer == MySlot || sideBets.HasOwn);

    protected override string OtherCardMode => IsDealer ? "kick" : "";

    protected override string ChooseRoom() => "xocdia/background";

    protected override void ListenToGame()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        back.Clicked = AskToLeave;
        PreparePictures();
        purse.Tell(Session.chipBalance);
        purse.Show(atOnce: true);
    }

    // Only to stay after all needs no question.
    private void AskToLeave()
    {
        if (regQuit)
        {
            showNoti();
            return;
        }

        bool wasBound = IsBound;
        string when = wasBound ? "\nBạn sẽ rời bàn khi ván này kết thúc." : "";
        Host.Get<IAppPanels>().showConfirmDialog("Bạn muốn rời bàn?" + when, "Rời bàn", () =>
        {
            if (!regQuit && IsBound && !wasBound)
            {
                AskToLeave(); // a match has begun meanwhile, and he has not read that it keeps him
            }
            else if (!regQuit)
            {
                showNoti();
            }
        }, back: "Ở lại");
    }

    // Nothing may be missing when the bowl is lifted and chips fly.
    private void PreparePictures()
    {
        Host.Pictures.Prepare(Node);
        Host.Pictures.Prepare(scale.Node);
        foreach (string picture in (string[])["coin-red", "coin-white", .. OwnBets.Chips.Select(static units => $"chip-{units}")])
        {
            Host.Pictures.Prepare(("xocdia/" + picture, 80, 80));
        }
    }

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        HearOfSeats(turnsThem: false, () =>
        {
            if (slot < 0 || slot == MySlot)
            {
                purse.Tell(chip, isAwaited: bets.AreUnderWay, isWhole: hasResult);
                Queue.Add(() => purse.Show());
            }
        });
    }

    // ---- the whole table

    private readonly record struct PlayerBets(int Slot, string Bets);

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        List<PlayerBets> board = message.ReadList(static row =>
        {
            PlayerBets bets = new(row.ReadByte(), row.ReadString());
            row.ReadByte();
            return bets;
        });
        List<int> results = message.ReadList(static row => row.ReadByte());
        return () =>
        {
            if (!atOnce)
            {
                PlaySound("start_match", SoundChannel.Interface);
                EnterState(Seating.Watching ? 1 : FirstState); // the server tells only those that follow
            }
            else if (Seating.Players.Count < 2)
            {
                WaitForPlayers();
            }

            if (atOnce)
            {
                purse.Tell(Seating.InSlot(MySlot)?.chips ?? Session.chipBalance);
                purse.Show();
            }

            hasPart = atOnce ? playing && (hasPart || IsDealer) : !Seating.Watching;
            sideBets.HasOwn &= atOnce && playing;
            isPreparing = false;
            history.Show(results);
            foreach (PlayerBets player in board)
            {
                foreach ((long gold, int gate) in ReadBets(player.Bets))
                {
                    int units = UnitsOf(gold);
                    LayBet(player.Slot, gate, gold, [units]);
                    if (player.Slot == MySlot)
                    {
                        hasPart = true;
                        bets.Lies(gate, units);
                    }
                }
            }
        };
    }

    protected override void ClearMatch()
    {
        Match++;
        StopResult();
        chips.Clear();
        Array.ForEach(gates, static gate => gate.Clear());
        sale = null;
        ShowBuyer();
        bets.Forget();
        purse.Settle();
        sideBets.HideNotes();
        dish.Settle();
        dish.Cover();
    }

    protected override void SeatLeft(int slot)
    {
        hasPart &= slot != MySlot;
        ClearSeat(Seating.SeatOfSlot(slot)); // it was his, not that of the next one
    }

    private void ClearSeat(int seat)
    {
        HideResult(seat);
        buyers[seat].Active = false;
        bought[seat].Hide();
        sideBets.HideNote(seat);
        sideBets.Show();
    }

    protected override void WaitForPlayers()
    {
        base.WaitForPlayers();
        status.StopClock();
        status.Show("Vui lòng chờ...");
    }

    // Chips find their owners wherever these sit by then; only what stands at the seats has to follow.
    protected override void SeatsMoved()
    {
        sideBets.HideNotes();
        HideResults();
        ShowBuyer();
        OpenGates();
        sideBets.Show();
        if (!Seating.Watching && !HasBegun(MySlot))
        {
            base.SeatsMoved(); // his bets may have come along with him from another seat
        }
    }

    /// <summary>He has staked something in the match that runs, however late he has come.</summary>
    internal void TakePart(int slot)
    {
        LetIn(slot);
        hasPart |= slot == MySlot;
    }

    private Vector2 PlaceOf(int slot) => (SeatOf(slot) ?? Seats[DealerSeat]).Middle;

    // ---- what happens now

    // What else a turn brings means nothing here: its seconds are those that are left.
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
                status.StartClock(next.Seconds);
            }
            else
            {
                unseenTurnEnds = Host.Now + next.Seconds;
            }
        }
        else if (next.Seconds >= 1)
        {
            if (regQuit)
            {
                LeaveBeforeMatch();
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
        OpenGates();
        sideBets.Show();
        ShowSale();
        Weigh(state.name == "sellGate");
        if (state.name == "shake")
        {
            status.StopClock();
            unseenTurnEnds = 0;
            dish.Shake();
        }
        else if (dish.IsShaking)
        {
            dish.Settle();
            status.StartClock((int)Math.Round(unseenTurnEnds - Host.Now));
        }

        string news = state.name switch
        {
            "shake" => "Nhà cái xóc đĩa",
            "bet" => "Chờ người chơi đặt cửa",
            "sellGate" => IsDealer ? "Nhà cái bắt đầu cân cửa" : "Thời gian cân cửa",
            _ => "",
        };
        if (news.Length > 0)
        {
            status.Show(news);
        }
    }

    protected override void StateEntered(TableState state)
    {
        if (MayBet)
        {
            OpenGates();
            status.Show("Hãy chọn cửa để đặt");
            PlaySound("ready", SoundChannel.Interface);
            sideBets.Begin();
            bets.Show();
        }
    }

    private void OpenGates() => Array.ForEach(gates, gate => gate.IsOpen = MayBet);

    private void Weigh(bool on)
    {
        if (on)
        {
            PlaySound("ready", SoundChannel.Interface);
            scale.Weigh(WeightOf(Gate.Even), WeightOf(Gate.Odd));
            weighing.Show(852, 640, 430, 1050, 0.5f);
        }
        else
        {
            scale.Sink();
            weighing.Hide();
        }
    }

    // What a side can cost the dealer: of its two small gates only one can win.
    private long WeightOf(int side)
    {
        int small = Gate.FirstSide + 2 * side, odds = side == Gate.Even ? Gate.FourPays : Gate.ThreePays;
        return gates[side].Total + odds * Math.Max(gates[small].Total, gates[small + 1].Total);
    }

    /// <summary>The dealer waits for the next match and may try the bowl.</summary>
    internal bool MayPrepare => IsDealer && isPreparing;
}
