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
    private bool hasJoinedMatch; // he has sat here since the match began, or has bet in it
    private double nextTurnEndTime; // told while the dish was shaken: the time of what comes next

    internal readonly OwnBets bets;
    internal readonly SideBets sideBets;
    internal readonly BalanceDisplay balance = new();

    // Its parts, filled in by the look: they lie at different depths.
    internal readonly Gate[] gates = new Gate[Gate.Count];
    internal FlyingChipLayer chips = null!;
    internal Dish dish = null!;
    internal StatusLine status = null!;
    internal PastResults history = null!;
    internal WeighingScale scale = null!;
    internal Spotlight weighingSpotlight = null!;
    internal Button buy = null!;
    internal Label price = null!;
    internal readonly Button[] sell = new Button[3];

    // By seats: who holds a gate, which one, and what he has won or lost.
    internal readonly Node[] buyerMarks = new Node[XocDiaGame.Info.Seats];
    internal readonly TextTag[] boughtTags = new TextTag[XocDiaGame.Info.Seats];
    internal readonly Label[] resultLabels = new Label[XocDiaGame.Info.Seats];

    public XocDiaControler() : base(new(XocDiaGame.Info) { Deck = null, IsOwnerBanker = true, PlaysGongOnMatchStart = true, HasCountdownInData = true })
    {
        Seating = new(Game.Seats) { OwnerSeat = DealerSeat };
        (bets, sideBets) = (new(this), new(this, Seating));
    }

    float ICardTable.WindowsBottom => 466; // the gates begin there

    /// <summary>The player shakes the bowl and pays the winners.</summary>
    internal bool IsDealer => !Seating.IsWatching && OwnerSlot == MySlot;

    /// <summary>The table's bet, in which chips and stakes are counted; 0 while it is not known.</summary>
    internal long BaseBet => Table.Bet;

    /// <summary>Another one whenever the gates are cleared, for a new match or to be told anew: what was asked for before no longer counts.</summary>
    internal int ClearCount { get; private set; }

    /// <summary>The gates wait for the player.</summary>
    internal bool CanBet => CurrentState?.name == "bet" && !IsDealer && !Seating.IsWatching;

    protected override bool HoldsCards => hasJoinedMatch && !Seating.IsWatching;
    protected override bool CanWinOrLose => !hasResult && (IsDealer || gates.Any(static gate => gate.OwnBet > 0) || sale?.Buyer == MySlot || sideBets.HasBet);

    protected override string OtherPlayerCardMode => IsDealer ? "kick" : "";

    protected override string GetRoomPicture() => "xocdia/background";

    protected override void ListenToGameEvents()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        back.Clicked = ConfirmLeave;
        PreparePictures();
        balance.SetBalance(Session.chipBalance);
        balance.Show(immediately: true);
    }

    // Only to stay after all needs no question.
    private void ConfirmLeave()
    {
        if (regQuit)
        {
            showNoti();
            return;
        }

        bool wasBound = MustFinishMatch;
        string when = wasBound ? "\nBạn sẽ rời bàn khi ván này kết thúc." : "";
        Host.Get<IAppPanels>().showConfirmDialog("Bạn muốn rời bàn?" + when, "Rời bàn", () =>
        {
            if (!regQuit && MustFinishMatch && !wasBound)
            {
                ConfirmLeave(); // a match has begun meanwhile, and he has not read that it keeps him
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
        Host.Pictures.Preload(Node);
        Host.Pictures.Preload(scale.Node);
        foreach (string picture in (string[])["coin-red", "coin-white", .. OwnBets.ChipUnits.Select(static units => $"chip-{units}")])
        {
            Host.Pictures.Preload(("xocdia/" + picture, 80, 80));
        }
    }

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        ApplyOrQueueSeatChange(movesSeats: false, () =>
        {
            if (slot < 0 || slot == MySlot)
            {
                balance.SetBalance(chip, isBetPending: bets.HasPendingRequests, includesAllBets: hasResult);
                Queue.Add(() => balance.Show());
            }
        });
    }

    // ---- the whole table

    private readonly record struct PlayerBets(int Slot, string Bets);

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool immediately)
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
            if (!immediately)
            {
                PlaySound("start_match", SoundChannel.Interface);
                EnterState(Seating.IsWatching ? 1 : FirstStateId); // the server tells only those that follow
            }
            else if (Seating.Players.Count < 2)
            {
                WaitForPlayers();
            }

            if (immediately)
            {
                balance.SetBalance(Seating.FindBySlot(MySlot)?.chips ?? Session.chipBalance);
                balance.Show();
            }

            hasJoinedMatch = immediately ? playing && (hasJoinedMatch || IsDealer) : !Seating.IsWatching;
            sideBets.HasBet &= immediately && playing;
            isPreparing = false;
            history.Show(results);
            foreach (PlayerBets player in board)
            {
                foreach ((long gold, int gate) in ReadBets(player.Bets))
                {
                    int units = UnitsOf(gold);
                    AddBetToGate(player.Slot, gate, gold, [units]);
                    if (player.Slot == MySlot)
                    {
                        hasJoinedMatch = true;
                        bets.OnBetPlaced(gate, units);
                    }
                }
            }
        };
    }

    protected override void ClearMatch()
    {
        ClearCount++;
        StopResult();
        chips.Clear();
        Array.ForEach(gates, static gate => gate.Clear());
        sale = null;
        ShowBuyer();
        bets.ClearBets();
        balance.ClearUnmatched();
        sideBets.HideNotes();
        dish.StopMoving();
        dish.CoverCoins();
    }

    protected override void OnPlayerLeft(int slot)
    {
        hasJoinedMatch &= slot != MySlot;
        ClearSeat(Seating.SeatOfSlot(slot)); // it was his, not that of the next one
    }

    private void ClearSeat(int seat)
    {
        HideResult(seat);
        buyerMarks[seat].Active = false;
        boughtTags[seat].Hide();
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
    protected override void OnSeatsMoved()
    {
        sideBets.HideNotes();
        HideResults();
        ShowBuyer();
        UpdateGates();
        sideBets.Show();
        if (!Seating.IsWatching && !TakesPartInMatch(MySlot))
        {
            base.OnSeatsMoved(); // his bets may have come along with him from another seat
        }
    }

    /// <summary>He has staked something in the match that runs, however late he has come.</summary>
    internal void JoinMatch(int slot)
    {
        AddToMatch(slot);
        hasJoinedMatch |= slot == MySlot;
    }

    private Vector2 PositionOf(int slot) => (SeatOf(slot) ?? Seats[DealerSeat]).Centre;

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
                nextTurnEndTime = Host.Now + next.Seconds;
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
            ShowActions();
        }
    }

    protected override void ShowState(TableState state)
    {
        UpdateGates();
        sideBets.Show();
        UpdateSellButtons();
        ShowWeighing(state.name == "sellGate");
        if (state.name == "shake")
        {
            status.StopClock();
            nextTurnEndTime = 0;
            dish.Shake();
        }
        else if (dish.IsShaking)
        {
            dish.StopMoving();
            status.StartClock((int)Math.Round(nextTurnEndTime - Host.Now));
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

    protected override void OnStateEntered(TableState state)
    {
        if (CanBet)
        {
            UpdateGates();
            status.Show("Hãy chọn cửa để đặt");
            PlaySound("ready", SoundChannel.Interface);
            sideBets.StartRound();
            bets.Show();
        }
    }

    private void UpdateGates() => Array.ForEach(gates, gate => gate.IsOpen = CanBet);

    private void ShowWeighing(bool isVisible)
    {
        if (isVisible)
        {
            PlaySound("ready", SoundChannel.Interface);
            scale.Weigh(MaxPayoutFor(Gate.Even), MaxPayoutFor(Gate.Odd));
            weighingSpotlight.Show(852, 640, 430, 1050, 0.5f);
        }
        else
        {
            scale.Hide();
            weighingSpotlight.Hide();
        }
    }

    // What a side can cost the dealer: of its two small gates only one can win.
    private long MaxPayoutFor(int side)
    {
        int small = Gate.FirstSideGate + 2 * side, odds = side == Gate.Even ? Gate.FourAlikePayout : Gate.ThreeAlikePayout;
        return gates[side].TotalBet + odds * Math.Max(gates[small].TotalBet, gates[small + 1].TotalBet);
    }

    /// <summary>The dealer waits for the next match and may try the bowl.</summary>
    internal bool CanRattleDish => IsDealer && isPreparing;
}
