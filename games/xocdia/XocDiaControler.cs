using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>
/// The Xóc Đĩa table. It receives the decisions of the server and passes them on to the parts of the table. Bets and chips belong to slots
/// and not to seats, because players change their seats on the screen when there is a new dealer.
/// </summary>
internal sealed class XocDiaControler : TableController, ICardTable
{
    /// <summary>Duration of the result animation. Balances change only afterwards, because they would reveal the winners.</summary>
    private const double ResultAnimationSeconds = 5;

    private const int WaitingStateId = 0, WatchingStateId = 1; // the two states that every table has

    // The parts of the table. XocDiaLook arranges them on the screen.
    internal readonly FlyingChipLayer flyingChips;
    internal readonly Board board;
    internal readonly OwnBets bets;
    internal readonly SideBets sideBets;
    internal readonly GateSale gateSale;
    internal readonly Dish dish = new();
    internal readonly WeighingScale scale = new();
    internal readonly StatusLine status = new();
    internal readonly PastResults history = new();
    internal readonly TableSeat[] tableSeats = TableSeat.CreateAll();
    internal readonly BalanceDisplay balance = new();

    private readonly ReportedBalance reportedBalance = new();
    private readonly List<Routine> resultRoutines = [];
    private MatchProgress progress = new();
    private double? nextPhaseEndTime; // set if the server announces the next phase while the dish is still being shaken

    /// <summary>What has happened in a match. Replaced when the next match begins or the table is loaded.</summary>
    /// <param name="HasJoined">Whether the player was seated when the match began, or has bet since.</param>
    /// <param name="HasSideBet">Whether the player has agreed on a side bet.</param>
    /// <param name="HasResult">Whether the server has sent the result.</param>
    /// <param name="IsNextMatchAnnounced">Whether the countdown to the next match has begun.</param>
    private sealed record MatchProgress(
        bool HasJoined = false, bool HasSideBet = false, bool HasResult = false, bool IsNextMatchAnnounced = false);

    public XocDiaControler()
        : base(new(XocDiaGame.Info)
        {
            Deck = null,
            RoomPicture = "xocdia/background",
            FixedOwnerSeat = TableSeat.Dealer,
            CanOwnerRemovePlayers = true,
            PlaysGongOnMatchStart = true,
            HasCountdownInTableData = true,
        })
    {
        flyingChips = new(getPlayerPosition: slot => (SeatOf(slot) ?? Seats[TableSeat.Dealer]).Centre);
        board = new(Seating, flyingChips);
        bets = new(board.Gates, Seating);
        sideBets = new(Seating, tableSeats) { CanBet = () => CanBet, BetAgreed = OnSideBetAgreed };
        gateSale = new(Seating, tableSeats) { IsSellingPhase = () => CurrentState?.name == "sellGate" };
    }

    float ICardTable.MaxWindowBottom => 466; // top of the gates, which windows should not cover

    /// <summary>Whether the player can bet now.</summary>
    internal bool CanBet => CurrentState?.name == "bet" && !Seating.IsOwner && !Seating.IsWatching;

    /// <summary>Whether the player is the dealer and waits for the next match. The dealer can then shake the dish for fun.</summary>
    internal bool CanShakeDishBriefly => Seating.IsOwner && progress.IsNextMatchAnnounced;

    protected override bool HasOwnCards => progress.HasJoined && !Seating.IsWatching;

    public override bool IsInMatch =>
        isPlaying && !progress.HasResult
        && (Seating.IsOwner || board.OwnBet > 0 || progress.HasSideBet || gateSale.Offer?.BuyerSlot == MySlot);

    protected override void ListenToGameEvents()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        back.Clicked = ConfirmLeave;
        PreloadPictures();
        reportedBalance.SetBalance(Session.chipBalance);
        balance.Show(reportedBalance.Current, immediately: true);
    }

    // Loads all pictures in advance, so that none is missing when the bowl is lifted or chips fly.
    private void PreloadPictures()
    {
        Host.Pictures.Preload(Node);
        Host.Pictures.Preload(scale.Node);
        IEnumerable<string> chips = OwnBets.ChipValuesInUnits.Select(static units => $"chip-{units}");
        foreach (string picture in (string[])["coin-red", "coin-white", .. chips])
        {
            Host.Pictures.Preload(("xocdia/" + picture, 80, 80));
        }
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
                ConfirmLeave(); // a match has begun meanwhile, and the player must know that they have to stay until its end
            }
            else if (!regQuit)
            {
                showNoti();
            }
        }, declineText: "Ở lại");
    }

    // ---- the table's data and players

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        List<(int Slot, string BetsText, int)> players = message.ReadList(static row => (row.ReadByte(), row.ReadString(), row.ReadByte()));
        List<int> pastResults = message.ReadList(static row => row.ReadByte());
        return () =>
        {
            if (immediately)
            {
                ShowLoadedTable(isMatchRunning);
            }
            else
            {
                ShowMatchStart();
            }

            history.Show(pastResults);
            foreach ((int slot, string betsText, _) in players)
            {
                foreach (GateBet bet in GateBet.ReadAll(betsText))
                {
                    AddBet(slot, bet, isNew: false);
                }
            }
        };
    }

    private void ShowMatchStart()
    {
        progress = new(HasJoined: !Seating.IsWatching);
        PlaySound("start_match", SoundChannel.Interface);
        EnterState(Seating.IsWatching ? WatchingStateId : FirstStateId); // the server does not announce the first state of a match
    }

    private void ShowLoadedTable(bool isMatchRunning)
    {
        // If the table is loaded again during a match, the player still takes part in it.
        progress = isMatchRunning ? new(progress.HasJoined || Seating.IsOwner, progress.HasSideBet) : new();
        if (Seating.Players.Count < 2)
        {
            OnPlayerAlone();
        }

        reportedBalance.SetBalance(Seating.FindBySlot(MySlot)?.chips ?? Session.chipBalance);
        ShowBalance();
    }

    protected override void ClearMatch()
    {
        StopResultAnimation();
        board.Clear();
        gateSale.Clear();
        bets.Clear();
        reportedBalance.EndBetting();
        ShowBalance();
        sideBets.OnTableCleared();
        HideMessages();
        dish.StopMoving();
        dish.CoverCoins();
    }

    protected override void OnPlayerLeft(int slot)
    {
        progress = progress with { HasJoined = progress.HasJoined && slot != MySlot };
        TableSeat seat = tableSeats[Seating.SeatOfSlot(slot)]; // another player can take it
        seat.HideResult();
        seat.HideBoughtGate();
        seat.HideMessage();
        sideBets.UpdateOffers();
    }

    protected override void OnPlayerAlone()
    {
        base.OnPlayerAlone();
        status.StopClock();
        status.Show("Vui lòng chờ...");
    }

    // Chips belong to slots, so only the marks at the seats have to be updated.
    protected override void OnSeatsMoved()
    {
        HideMessages();
        HideResults();
        gateSale.MarkBuyer();
        board.IsOpen = CanBet;
        sideBets.UpdateOffers();
        if (!Seating.IsWatching && !TakesPartInMatch(MySlot))
        {
            base.OnSeatsMoved(); // loads the table again: the player may have bet before moving to this seat
        }
    }

    // ---- phases

    // Starts the clock. In this game, the server sends the remaining seconds, so the elapsed seconds are not subtracted.
    protected override void ShowTurn(Turn newTurn)
    {
        if (newTurn.IsCountdown)
        {
            if (newTurn.Seconds >= 1)
            {
                ShowCountdown(newTurn.Seconds);
            }
        }
        else if (dish.IsShaking && newTurn.Seconds >= 1)
        {
            nextPhaseEndTime = Host.Now + newTurn.Seconds;
        }
        else
        {
            status.StartClock(newTurn.Seconds); // without any time, this only stops the clock
        }
    }

    private void ShowCountdown(int seconds)
    {
        if (regQuit)
        {
            Exit.LeaveBeforeMatch();
            return;
        }

        status.StartClock(seconds);
        status.Show("Nhà cái chuẩn bị xóc");
        progress = progress with { IsNextMatchAnnounced = true };
        ShowActions();
    }

    protected override void ShowState(TableState state)
    {
        board.IsOpen = CanBet;
        sideBets.UpdateOffers();
        gateSale.UpdateSellButtons();
        if (state.name != "sellGate")
        {
            scale.Hide();
        }

        if (state.name != "shake" && dish.IsShaking)
        {
            dish.StopMoving();
            status.StartClock((int)Math.Round((nextPhaseEndTime ?? Host.Now) - Host.Now));
        }

        switch (state.name)
        {
            case "shake":
                status.StopClock();
                nextPhaseEndTime = null;
                dish.Shake();
                status.Show("Nhà cái xóc đĩa");
                break;
            case "bet":
                status.Show("Chờ người chơi đặt cửa");
                break;
            case "sellGate":
                PlaySound("ready", SoundChannel.Interface);
                scale.Weigh(board.GetMaxPayout(Gate.Even), board.GetMaxPayout(Gate.Odd));
                status.Show(Seating.IsOwner ? "Nhà cái bắt đầu cân cửa" : "Thời gian cân cửa");
                break;
        }
    }

    protected override void OnStateEntered(TableState state)
    {
        if (CanBet)
        {
            board.IsOpen = true;
            status.Show("Hãy chọn cửa để đặt");
            PlaySound("ready", SoundChannel.Interface);
            sideBets.StartRound();
            bets.UpdateControls();
        }
    }

    // ---- bets

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string attribute = message.ReadAsciiString();
        string content = message.ReadAsciiString();
        message.ReadByte();
        switch (attribute)
        {
            case "bet":
                PlaySound("bet", SoundChannel.Interface);
                if (GateBet.ReadAll(content).FirstOrDefault() is { } bet)
                {
                    AddBet(slot, bet, isNew: true);
                }

                break;
            case "unbet":
                ShowWithdrawal(slot, [.. GateBet.ReadAll(content)]);
                break;
            case "sell_gate" when int.TryParse(content, out int gate) && gate >= 0:
                BeginGateSale(gate == Gate.Even ? Gate.Even : Gate.Odd);
                break;
            case "buy_gate" when gateSale.Offer != null:
                AddParticipant(slot);
                PlaySound("raise", SoundChannel.Interface);
                gateSale.SetBuyer(slot);
                ShowActions();
                break;
        }
    }

    /// <param name="isNew">False if the bet comes with the table's data. The balance already includes such a bet.</param>
    private void AddBet(int slot, GateBet bet, bool isNew)
    {
        int units = Table.Bet == 0 ? 1 : (int)Math.Min(int.MaxValue, bet.Gold / Table.Bet);
        Vector2? clickedPoint = null;
        AddParticipant(slot);
        if (slot == MySlot)
        {
            if (isNew)
            {
                reportedBalance.AddBetOrRefund(-bet.Gold);
                ShowBalance();
            }

            clickedPoint = bets.OnBetPlaced(bet.Gate, units);
        }

        board.AddBet(slot, bet, isNew ? FlyingChipLayer.SplitIntoChips(units) : [units], clickedPoint);
    }

    private void ShowWithdrawal(int slot, GateBet[] withdrawnBets)
    {
        long refund = withdrawnBets.Sum(static bet => bet.Gold);
        board.WithdrawBets(slot, withdrawnBets);
        if (slot == MySlot)
        {
            bets.OnBetsReturned();
            reportedBalance.AddBetOrRefund(refund);
            ShowBalance();
        }

        Players.ExpectStakeReturn(slot, refund);
    }

    // A player who has bet takes part in the running match, even if they sat down after its start.
    private void AddParticipant(int slot)
    {
        AddToMatch(slot);
        progress = progress with { HasJoined = progress.HasJoined || slot == MySlot };
    }

    private void OnSideBetAgreed(int otherPlayerSlot)
    {
        AddParticipant(otherPlayerSlot);
        AddParticipant(MySlot);
        progress = progress with { HasSideBet = true };
    }

    // ---- the sale of a gate

    private void BeginGateSale(int gate)
    {
        status.Show(gate == Gate.Even ? "Nhà cái bán chẵn" : "Nhà cái bán lẻ");
        PlaySound("raise", SoundChannel.Interface);
        scale.EmptyPan(gate);
        long refund = board.ReturnSideGateBets(gate);
        if (refund > 0)
        {
            Players.ExpectStakeReturn(MySlot, refund);
            Host.Get<AppUtil>().ShowMessage($"Bạn được trả lại {AppUtil.FormatThousands(refund)} Gold cược ở cửa nhỏ.");
        }

        gateSale.Begin(gate, otherPlayersBets: board.Gates[gate].TotalBet - board.Gates[gate].OwnBet);
        ShowActions(); // shows the button for buyers: after a reconnect, the server announces the sale later than the state of the table
    }

    /// <summary>Offers even or odd to the other players. If the number is below 0, the dealer sells no gate.</summary>
    public void doSellGate(int gate) => gateSale.Sell(gate < 0 ? null : gate);

    // ---- the player's balance

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        Match.ApplySeatChange(movesSeats: false, () =>
        {
            if (slot < 0 || slot == MySlot)
            {
                if (progress.HasResult)
                {
                    reportedBalance.EndBetting();
                }

                reportedBalance.SetBalance(chip, isBetPending: bets.HasPendingRequests);
                Queue.Add(ShowBalance);
            }
        });
    }

    private void ShowBalance() => balance.Show(reportedBalance.Current);

    // ---- the result: the bowl is lifted, the dealer collects the lost chips, and the winners are paid

    private void onDivideChip(IncomingMessage message)
    {
        int redCoinCount = message.ReadByte();
        int winningLargeGate = message.ReadByte();
        int winningSideGate = message.ReadByte(); // 0 if no side gate has won
        List<MatchResult> results = message.ReadList(static row => new MatchResult(row.ReadByte(), Grade: 0, row.ReadInt()));

        StopResultAnimation();
        progress = progress with { HasResult = true };
        Match.SetUnreadResults([.. results.Where(static result => result.Money != 0)]);
        Queue.Delay(ResultAnimationSeconds);
        ExpectPayout(results);
        EnterState(WaitingStateId); // betting is over
        HideMessages();
        status.StopClock();
        status.Show("Mở bát");
        history.Node.FadeTo(0, 0.2);

        Gate[] winningGates = [.. board.Gates.Where(gate => gate.Id == (gate.IsLarge ? winningLargeGate : winningSideGate))];
        GateOffer? soldGate = gateSale.Offer;
        int dealerSlot = OwnerSlot;
        dish.LiftBowl(redCoinCount, onLifted: () =>
        {
            history.Node.FadeTo(1, 0.3);
            history.AddResult(redCoinCount);
            board.ShowWinningGates(winningGates, soldGate);
            resultRoutines.Add(UntilDestroyed.Run(payoutRoutine(winningGates, soldGate, dealerSlot)));
            resultRoutines.Add(UntilDestroyed.Run(showMatchSummary(results)));
        });
    }

    // Announces the Gold that the player gets: a prize, or the part of the bets that they have not lost.
    private void ExpectPayout(IReadOnlyList<MatchResult> results)
    {
        Players.ExpectPrize(results);
        long ownGoldChange = results.FirstOrDefault(result => result.Slot == MySlot).Money;
        if (ownGoldChange <= 0)
        {
            Players.ExpectStakeReturn(MySlot, board.OwnBet + ownGoldChange);
        }
    }

    private void StopResultAnimation()
    {
        resultRoutines.ForEach(static routine => routine.Stop());
        resultRoutines.Clear();
        HideResults();
        history.Node.FadeTo(1, 0.3);
    }

    private void HideResults() => Array.ForEach(tableSeats, static seat => seat.HideResult());
    private void HideMessages() => Array.ForEach(tableSeats, static seat => seat.HideMessage());

    private IEnumerator<Wait> payoutRoutine(Gate[] winningGates, GateOffer? soldGate, int dealerSlot) =>
        board.PayOut(winningGates, soldGate, dealerSlot, status);

    private IEnumerator<Wait> showMatchSummary(IReadOnlyList<MatchResult> results)
    {
        const double PayoutSeconds = 4, ReadingSeconds = 1.5;
        yield return PayoutSeconds;
        status.Show("Tổng kết");
        if (!progress.IsNextMatchAnnounced)
        {
            status.StopClock();
        }

        foreach (MatchResult result in results)
        {
            if (result.Slot == MySlot)
            {
                PlaySound(result.Money > 0 ? "win" : "lost");
                if (result.Money > 0)
                {
                    SeatOf(MySlot)?.ShowWinEffects();
                }
            }

            if (result.Money != 0 && TakesPartInMatch(result.Slot) && Seating.FindBySlot(result.Slot) != null)
            {
                tableSeats[Seating.SeatOfSlot(result.Slot)].ShowResult(result.Money);
            }
        }

        yield return ReadingSeconds;
        Match.MarkResultsAsRead();
    }

    private void onGameOver(IncomingMessage message)
    {
        Match.End();
        bets.EndMatch();
        EnterState(WaitingStateId);
        Queue.Add(RemoveBets); // after the result animation
    }

    private void RemoveBets()
    {
        dish.LowerBowl();
        board.EndMatch(returnsChips: !progress.HasResult); // without a result, the match was cancelled
        gateSale.End();
        HideMessages();
        reportedBalance.EndBetting();
        ShowBalance();
    }
}
