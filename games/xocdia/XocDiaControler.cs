using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>
/// The Xóc Đĩa table, which shows the decisions of the server and sends the player's requests. Chips are stored by slot and not by
/// seat, because players change their seats on the screen when there is a new dealer.
/// </summary>
internal sealed partial class XocDiaControler : TableController, ICardTable
{
    private const int DealerSeat = 3;

    private bool isDealerPreparing;
    private bool hasJoinedMatch; // true if the player was seated when the match began, or has bet since
    private double nextPhaseEndTime; // used if the server announces the next phase while the dish is still being shaken

    internal readonly OwnBets bets;
    internal readonly SideBets sideBets;
    internal readonly BalanceDisplay balance = new();

    // Assigned by XocDiaLook.
    internal readonly Gate[] gates = new Gate[Gate.Count];
    internal FlyingChipLayer flyingChips = null!;
    internal Dish dish = null!;
    internal StatusLine status = null!;
    internal PastResults history = null!;
    internal WeighingScale scale = null!;
    internal Spotlight weighingSpotlight = null!;
    internal Button buyButton = null!;
    internal Label priceLabel = null!;
    internal readonly Button[] sellButtons = new Button[3];

    // Indexed by seat: the mark of a player who has bought a gate, the tag with the name of that gate, and the player's result.
    internal readonly Node[] buyerMarks = new Node[XocDiaGame.Info.Seats];
    internal readonly TextTag[] boughtGateTags = new TextTag[XocDiaGame.Info.Seats];
    internal readonly Label[] resultLabels = new Label[XocDiaGame.Info.Seats];

    public XocDiaControler()
        : base(new(XocDiaGame.Info)
        {
            Deck = null,
            RoomPicture = "xocdia/background",
            FixedOwnerSeat = DealerSeat,
            IsOwnerBanker = true,
            CanOwnerRemovePlayers = true,
            PlaysGongOnMatchStart = true,
            HasCountdownInTableData = true,
        })
    {
        bets = new(this);
        sideBets = new(this, Seating);
    }

    float ICardTable.MaxWindowBottom => 466; // top of the gates, which windows should not cover

    /// <summary>Whether the player is the dealer, who shakes the dish and pays the winners.</summary>
    internal bool IsDealer => Seating.IsOwner;

    /// <summary>The table's bet in Gold, of which all chips and bets are multiples; 0 while it is unknown.</summary>
    internal long BaseBet => Table.Bet;

    /// <summary>
    /// The number of times that the table has been cleared, for a new match or a reload. If the number has changed since a request was
    /// sent, the reply to this request is out of date.
    /// </summary>
    internal int TableClearCount { get; private set; }

    /// <summary>Whether the player can bet now.</summary>
    internal bool CanBet => CurrentState?.name == "bet" && !IsDealer && !Seating.IsWatching;

    protected override bool HasOwnCards => hasJoinedMatch && !Seating.IsWatching;

    protected override bool HasGoldAtStake
    {
        get
        {
            bool hasBet = gates.Any(static gate => gate.OwnBet > 0) || sideBets.HasBet;
            return !hasResult && (IsDealer || hasBet || gateForSale?.BuyerSlot == MySlot);
        }
    }

    protected override void ListenToGameEvents()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        back.Clicked = ConfirmLeave;
        PreloadPictures();
        balance.SetBalance(Session.chipBalance);
        balance.Show(immediately: true);
    }

    // Asks for a confirmation before the player registers to leave. The player can cancel the registration without a confirmation.
    private void ConfirmLeave()
    {
        if (regQuit)
        {
            showNoti();
            return;
        }

        bool hadToFinishMatch = MustFinishMatch;
        string leavingTimeText = hadToFinishMatch ? "\nBạn sẽ rời bàn khi ván này kết thúc." : "";
        Host.Get<IAppPanels>().showConfirmDialog("Bạn muốn rời bàn?" + leavingTimeText, "Rời bàn", () =>
        {
            if (!regQuit && MustFinishMatch && !hadToFinishMatch)
            {
                // A match has begun meanwhile, so the player must be asked again and told that they have to stay until its end.
                ConfirmLeave();
            }
            else if (!regQuit)
            {
                showNoti();
            }
        }, declineText: "Ở lại");
    }

    // Loads all pictures in advance, so that none is missing when the bowl is lifted or chips fly.
    private void PreloadPictures()
    {
        Host.Pictures.Preload(Node);
        Host.Pictures.Preload(scale.Node);
        string[] pictures = ["coin-red", "coin-white", .. OwnBets.ChipValuesInUnits.Select(static units => $"chip-{units}")];
        foreach (string picture in pictures)
        {
            Host.Pictures.Preload(("xocdia/" + picture, 80, 80));
        }
    }

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        Match.ApplySeatChange(movesSeats: false, () =>
        {
            if (slot < 0 || slot == MySlot)
            {
                balance.SetBalance(chip, isBetPending: bets.HasPendingRequests, includesAllBets: hasResult);
                Queue.Add(() => balance.Show());
            }
        });
    }

    // ---- state of the table

    private readonly record struct PlayerBets(int Slot, string BetsText);

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        List<PlayerBets> board = message.ReadList(static row =>
        {
            PlayerBets playerBets = new(row.ReadByte(), row.ReadString());
            row.ReadByte();
            return playerBets;
        });
        List<int> results = message.ReadList(static row => row.ReadByte());
        return () =>
        {
            if (!immediately)
            {
                PlaySound("start_match", SoundChannel.Interface);
                EnterState(Seating.IsWatching ? 1 : FirstStateId); // the server does not announce the first state of a match
            }
            else if (Seating.Players.Count < 2)
            {
                OnPlayerAlone();
            }

            if (immediately)
            {
                balance.SetBalance(Seating.FindBySlot(MySlot)?.chips ?? Session.chipBalance);
                balance.Show();
            }

            hasJoinedMatch = immediately ? isMatchRunning && (hasJoinedMatch || IsDealer) : !Seating.IsWatching;
            sideBets.HasBet &= immediately && isMatchRunning;
            isDealerPreparing = false;
            history.Show(results);
            foreach (PlayerBets player in board)
            {
                foreach ((long gold, int gate) in ReadBets(player.BetsText))
                {
                    int units = ToUnits(gold);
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
        TableClearCount++;
        StopResultAnimation();
        flyingChips.Clear();
        Array.ForEach(gates, static gate => gate.Clear());
        gateForSale = null;
        ShowBuyer();
        bets.ClearBets();
        balance.ClearUnmatchedChanges();
        sideBets.HideSeatMessages();
        dish.StopMoving();
        dish.CoverCoins();
    }

    protected override void OnPlayerLeft(int slot)
    {
        hasJoinedMatch &= slot != MySlot;
        ClearSeat(Seating.SeatOfSlot(slot)); // a new player in this seat must not get the marks of the previous one
    }

    private void ClearSeat(int seat)
    {
        HideResult(seat);
        buyerMarks[seat].Active = false;
        boughtGateTags[seat].Hide();
        sideBets.HideSeatMessage(seat);
        sideBets.UpdateOffers();
    }

    protected override void OnPlayerAlone()
    {
        base.OnPlayerAlone();
        status.StopClock();
        status.Show("Vui lòng chờ...");
    }

    // Chips are stored by slot, so only the marks at the seats have to be updated.
    protected override void OnSeatsMoved()
    {
        sideBets.HideSeatMessages();
        HideResults();
        ShowBuyer();
        UpdateGates();
        sideBets.UpdateOffers();
        if (!Seating.IsWatching && !TakesPartInMatch(MySlot))
        {
            base.OnSeatsMoved(); // loads the table again: the player may have bet before moving to this seat
        }
    }

    /// <summary>
    /// Called when a player has bet. The player then takes part in the running match, even if they sat down after its start.
    /// </summary>
    internal void AddParticipant(int slot)
    {
        AddToMatch(slot);
        hasJoinedMatch |= slot == MySlot;
    }

    private Vector2 GetPlayerPosition(int slot) => (SeatOf(slot) ?? Seats[DealerSeat]).Centre;

    // ---- turns and states

    // Starts the clock. Slot -2 stands for the countdown to the next match. In this game, the server sends the remaining seconds, so the
    // elapsed seconds are not subtracted.
    protected override void ShowTurn(Turn newTurn)
    {
        if (newTurn.Slot != Turn.CountdownSlot)
        {
            if (newTurn.Seconds < 1)
            {
                status.StopClock();
            }
            else if (!dish.IsShaking)
            {
                status.StartClock(newTurn.Seconds);
            }
            else
            {
                nextPhaseEndTime = Host.Now + newTurn.Seconds;
            }
        }
        else if (newTurn.Seconds >= 1)
        {
            if (regQuit)
            {
                Exit.LeaveBeforeMatch();
                return;
            }

            status.StartClock(newTurn.Seconds);
            status.Show("Nhà cái chuẩn bị xóc");
            isDealerPreparing = true;
            ShowActions();
        }
    }

    protected override void ShowState(TableState state)
    {
        UpdateGates();
        sideBets.UpdateOffers();
        UpdateSellButtons();
        ShowOrHideWeighingScale(state.name == "sellGate");
        if (state.name == "shake")
        {
            status.StopClock();
            nextPhaseEndTime = 0;
            dish.Shake();
        }
        else if (dish.IsShaking)
        {
            dish.StopMoving();
            status.StartClock((int)Math.Round(nextPhaseEndTime - Host.Now));
        }

        string statusText = state.name switch
        {
            "shake" => "Nhà cái xóc đĩa",
            "bet" => "Chờ người chơi đặt cửa",
            "sellGate" => IsDealer ? "Nhà cái bắt đầu cân cửa" : "Thời gian cân cửa",
            _ => "",
        };
        if (statusText.Length > 0)
        {
            status.Show(statusText);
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
            bets.UpdateControls();
        }
    }

    private void UpdateGates() => Array.ForEach(gates, gate => gate.IsOpen = CanBet);

    private void ShowOrHideWeighingScale(bool isVisible)
    {
        if (isVisible)
        {
            PlaySound("ready", SoundChannel.Interface);
            scale.Weigh(GetMaxPayout(Gate.Even), GetMaxPayout(Gate.Odd));
            weighingSpotlight.Show(852, 640, 430, 1050, 0.5f);
        }
        else
        {
            scale.Hide();
            weighingSpotlight.Hide();
        }
    }

    // Returns the maximum Gold that the dealer has to pay if even or odd wins. Only one of the two side gates on each side can win.
    private long GetMaxPayout(int gate)
    {
        int firstSideGate = Gate.FirstSideGate + 2 * gate;
        int sideGateMultiplier = gate == Gate.Even ? Gate.FourSameColourMultiplier : Gate.ThreeSameColourMultiplier;
        return gates[gate].TotalBet + sideGateMultiplier * Math.Max(gates[firstSideGate].TotalBet, gates[firstSideGate + 1].TotalBet);
    }

    /// <summary>Whether the player is the dealer and waits for the next match. The dealer can then shake the dish for fun.</summary>
    internal bool CanShakeDishBriefly => IsDealer && isDealerPreparing;
}
