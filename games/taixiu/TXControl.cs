using Korval.Boot.Chat;
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The window of Tài Xỉu. It shows the round that all players share, and sends the player's bets.</summary>
internal sealed class TXControl : MiniGame
{
    public const float Width = 1100;

    private readonly BetEntry bet = new();
    private readonly PastRoundDetails pastRoundDetails = new();
    private readonly BettingSides sides;
    private readonly Label roundNumberLabel;
    private readonly RoundClock clock;
    private readonly DiceArea diceArea;
    private readonly ResultStrip resultStrip;
    private readonly ChipRow chips;
    private readonly Node manualRevealOption;
    private readonly Toggle manualRevealToggle;
    private readonly NoticeBar notice;
    private readonly CoinStream balanceCoinStream;
    private readonly Keypad keypad;
    private readonly TrendChartPanel trendChart;

    private TaiXiuRound round = null!;

    // Created whenever the window opens.
    private RoundPayout payout = null!;
    private RefundCheck refundCheck = null!;

    /// <summary>The state of the round that the window shows.</summary>
    private (int RoundNumber, RoundPhase Phase, bool HasDice)? shownState;
    private int? shownSeconds;

    /// <summary>Animates the current phase. It is stopped when the next phase begins.</summary>
    private Routine? phaseRoutine;

    // ---- creation

    /// <summary>Creates the parts of the window. Positions are relative to its top left corner.</summary>
    private TXControl(out WindowParts parts)
    {
        bet.Changed = ShowBetInput;
        sides = new(OpenVirtualKeyBoard);
        manualRevealOption = Ui.Group("lifting", FillParent,
            Ui.Text("label", TextPosition.Centre(982, 522).InParent, "Tự nặn", new(17, FontWeight.SemiBold, Palette.Rose)),
            Ui.Switch("molding", InParent(940, 537, 84, 40), changed: Molding).AssignTo(out manualRevealToggle));
        Node chipButtons = ChipRow.MakeNode(bet.ClickChip).AssignTo(out chips);
        Node noticeNode = NoticeBar.MakeNode(chipButtons, manualRevealOption).AssignTo(out notice);
        Node clockNode = RoundClock.MakeNode().AssignTo(out clock);
        parts = new()
        {
            Title = "Tài Xỉu",
            Box = OnCanvas(303, 170, Width, 620),
            Picture = "taixiu/window",
            DragHandleDotsX = 306,
            CornerButtons = [("chat", OpenChat)],
            Panels =
            [
                TaiXiuPanels.Guide(),
                TaiXiuPanels.History(IsResultHiddenInRound, () => round.OwnBetTotal > 0),
                pastRoundDetails.Panel,
            ],
            Content =
            [
                .. sides.Nodes,
                Ui.Text("session", TextPosition.Left(152, 45, 144).InParent, "", new(18, FontWeight.SemiBold, Palette.Rose))
                    .With(new HiddenInSmallWindow()).AssignTo(out roundNumberLabel),
                Ui.Balance("balance", InParent(726, 18, 214, 38), coinRadius: 19, style: TextStyles.Money)
                    .ShowOwnBalance(zoomFactor: 1.2f).With(new HiddenInSmallWindow()),
                clockNode,
                DiceArea.MakeNode(clock, notice, OpenBat).AssignTo(out diceArea),
                ResultStrip.MakeNode(ClickPostion, () => OpenTrack(true)).AssignTo(out resultStrip),
                chipButtons,
                manualRevealOption,
                noticeNode,
                new Node("purse", FillParent, new CoinStream().AssignTo(out balanceCoinStream)),
                Keypad.MakeNode(bet, ConfirmBet, CloseKeypad).AssignTo(out keypad),
                TrendChartPanel.MakeNode().AssignTo(out trendChart),
            ],
        };
    }

    public override string Key => TaiXiuGame.Info.ServerKey;

    private GameWindow Window => Node.Get<GameWindow>();

    public static Node MakeNode()
    {
        TXControl game = new(out WindowParts parts);
        return GameWindow.MakeNode(game, parts);
    }

    protected override void OnCreated()
    {
        round = Host.Get<TaiXiuRound>();
        manualRevealToggle.Checked = round.IsManualReveal;
    }

    protected override void JoinGame()
    {
        Host.Get<DiceRound>().IsWindowOpen = true;
        round.EventOccurred.Listen(UntilDisabled, OnRoundEvent);
        SessionData session = Host.Get<SessionData>();
        refundCheck = new(session);
        session.BalanceChanged.Listen(UntilDisabled, _ => refundCheck.OnBalanceChanged(Host.Now));
        Host.Get<MoneyManager>().BalanceIncreaseStarted.Listen(UntilDisabled, OnBalanceIncreaseStarted);
        payout = new(this, round, diceArea, notice);
        shownState = null;
        ClearResult();
        ShowRound(immediately: true);
        round.Enter();
    }

    protected override void OnDisable()
    {
        Host.Get<DiceRound>().IsWindowOpen = false;
        round.LeaveAndReenter();
        CloseKeypad();
        sides.ClearResult();
    }

    // ---- round

    private void OnRoundEvent(RoundEvent roundEvent)
    {
        switch (roundEvent)
        {
            case RoundEvent.StateReceived:
                Node.FadeInContent(() => ShowRound(immediately: true));
                break;
            case RoundEvent.PotsChanged:
                sides.ShowPots(round, immediately: false);
                break;
            case RoundEvent.PhaseBegan:
                ShowRound(immediately: false);
                payout.ShowNetWinOfPreviousRound();
                break;
            case RoundEvent.Refunded:
                OnRefund();
                break;
            case RoundEvent.NetWinReceived:
                payout.OnNetWinReceived();
                break;
            case RoundEvent.RoundOver:
                OnGameOver();
                break;
        }
    }

    /// <param name="immediately">True to skip the animations, for example when the player has just opened the window.</param>
    private void ShowRound(bool immediately)
    {
        (int, RoundPhase, bool) newState = (round.Number, round.Phase, round.Dice != null);
        if (shownState == newState)
        {
            clock.UpdateRing(round);
            sides.ShowPots(round, immediately: false);
            if (!IsResultHidden)
            {
                resultStrip.Show(round.RecentWinningSides);
            }

            return;
        }

        shownState = newState;
        ShowNewPhase(immediately);
    }

    private void ShowNewPhase(bool immediately)
    {
        shownSeconds = null;
        phaseRoutine?.Stop();
        payout.OnPhaseBegan();
        refundCheck.OnPhaseBegan(round.Phase, Host.Now);
        roundNumberLabel.Text = round.Number > 0 ? $"Phiên {round.Number}" : "";
        sides.ShowPots(round, immediately);
        resultStrip.Show(round.RecentWinningSides);
        if (round.Phase != RoundPhase.Bet)
        {
            CancelBet();
        }

        ShowBetInput();
        LockBetControls();
        if (round.HasResult)
        {
            phaseRoutine = UntilDisabled.Run(diceArea.RevealDice(immediately));
            return;
        }

        ClearResult();
        if (round.Phase == RoundPhase.BetsClosed)
        {
            phaseRoutine = UntilDisabled.Run(diceArea.ShakeBowl(immediately));
        }
        else
        {
            notice.Hide();
            clock.Show(round);
        }
    }

    private void ClearResult()
    {
        diceArea.Clear();
        sides.ClearResult();
    }

    protected override void OnUpdate(double seconds)
    {
        if (diceArea.BowlLight is { } light)
        {
            sides.LightFromBowl(light.Strength, light.OpenFraction);
        }

        int remainingSeconds = round.RemainingSeconds;
        if (remainingSeconds == shownSeconds)
        {
            return;
        }

        shownSeconds = remainingSeconds;
        clock.ShowSeconds(round);
        diceArea.ShowSeconds(remainingSeconds);
        if (round.Phase == RoundPhase.Bet && remainingSeconds is > 0 and <= 5)
        {
            PlayCountdownTick(clock.SecondsLabel);
        }
    }

    // ---- bets

    /// <summary>Called when the player selects a side. Opens the keypad, on which they enter the amount of the bet.</summary>
    public void OpenVirtualKeyBoard(int side)
    {
        if (round.Phase != RoundPhase.Bet)
        {
            return;
        }

        bet.SelectSide(side);
        if (Window.IsSmall || !keypad.IsActive) // an open keypad next to the window keeps its position
        {
            keypad.SetPositionForSide(side, Window.IsSmall);
        }

        Window.ShowSidePanel(keypad.Node);
        keypad.TakeFocus();
    }

    private void ShowBetInput()
    {
        bool isResultShown = round.Phase == RoundPhase.ShowResult && diceArea.AreDiceVisible;
        sides.ShowBetInput(bet, isBettingOpen: round.Phase == RoundPhase.Bet, isResultShown);
        chips.ShowSelection(bet.Chip);
        if (bet.Side is { } side)
        {
            keypad.Show(side, bet.Amount);
        }
    }

    private void ConfirmBet()
    {
        if (bet.Side is { } side)
        {
            long amount = bet.Amount;
            CloseKeypad();
            round.Bet(amount, side);
        }
    }

    private void CancelBet()
    {
        if (bet is { Side: not null, Amount: > 0 })
        {
            ShowToast("Hết giờ. Cược chưa xác nhận không được tính.");
        }

        CloseKeypad();
    }

    private void CloseKeypad()
    {
        if (bet.Side != null)
        {
            bet.End();
            Window.HideSidePanel();
        }
    }

    private void LockBetControls()
    {
        chips.Node.InputLocked = round.Phase != RoundPhase.Bet;
        manualRevealOption.InputLocked = round.Phase == RoundPhase.BetsClosed || round.HasResult;
        notice.UpdateReplacedControls();
    }

    private void OnRefund()
    {
        sides.ShowPots(round, immediately: false);
        if (round.Refund is not ( > 0 and var gold, var side))
        {
            return;
        }

        if (!refundCheck.IsIncluded(gold, Host.Now))
        {
            SessionData session = Host.Get<SessionData>();
            session.UpdateBalance("chip", session.chipBalance + gold);
            Host.Get<GameRegistry>().Table?.balanceChanged(-1, session.chipBalance, session.manBalance);
        }

        payout.OnRefund();
        string sideName = side == TaiXiuRound.TaiSide ? "TÀI" : "XỈU";
        notice.Show($"Trả lại <color=gold>{AppUtil.FormatGrouped(gold)} Gold</color> cửa {sideName}", "effects/coin-1", seconds: 4);
    }

    // ---- result

    /// <summary>Called when the player switches manual revealing on or off. If it is on, they lift the bowl themselves.</summary>
    public void Molding(bool isOn) => round.IsManualReveal = isOn;

    /// <summary>Whether the server has sent the dice but the player has not seen them yet.</summary>
    private bool IsResultHidden => round.HasResult && !diceArea.AreDiceVisible;

    /// <param name="roundNumber">The number of a round, which can be written as "#128405".</param>
    private bool IsResultHiddenInRound(string roundNumber) => IsResultHidden && roundNumber.Trim('#') == $"{round.Number}";

    /// <summary>Counts the dice and shows the winning side. Called when the bowl ("bát") has left the plate or the round is over.</summary>
    public void OpenBat()
    {
        if (round.Dice != null && !diceArea.AreDiceVisible)
        {
            notice.Hide();
            phaseRoutine?.Stop();
            phaseRoutine = UntilDisabled.Run(ShowWinningSide(round.Dice, round.WinningSide));
            ShowBetInput();
        }
    }

    private IEnumerator<Wait> ShowWinningSide(int[] dice, int winningSide)
    {
        const double DieIntervalSeconds = 0.12;
        diceArea.RemoveBowl();
        for (int i = 0; i < dice.Length; i++)
        {
            diceArea.CountDie(i, sum: dice.Take(i + 1).Sum(), winningSide);
            yield return DieIntervalSeconds;
        }

        yield return 0.09;
        resultStrip.Show(round.RecentWinningSides);
        sides.ShowWinner(winningSide);
        if (round.OwnBetTotal > 0)
        {
            PlaySound((round.NetWin ?? round.Sides[winningSide].OwnBet - round.Sides[1 - winningSide].OwnBet) > 0 ? "win" : "lost");
        }

        yield return 0.15;
        diceArea.StreamCoinsToWinner(winningSide);
        yield return 0.3;
        diceArea.FinishReveal();
        payout.OnResultShown();
    }

    private void OnGameOver()
    {
        if (IsResultHidden && !diceArea.HasDice)
        {
            return; // the event has arrived early and must not reveal the result before the dice do
        }

        resultStrip.Show(round.RecentWinningSides);
        payout.OnRoundOver();
        if (round.Phase == RoundPhase.ShowResult)
        {
            OpenBat(); // the bowl opens even if the player is still dragging it
        }
    }

    /// <summary>Called when the balance on screen begins to increase. Lets coins fly there if the player has won in this round.</summary>
    private void OnBalanceIncreaseStarted(long gold)
    {
        // A payment for the win includes the bet, so it is larger than the net win.
        if (diceArea.AreDiceVisible && round.NetWin is > 0 and var winAmount && gold > winAmount)
        {
            balanceCoinStream.FlyCoins(8, new(550, 553), new(745, 37));
            Voice countUpSound = PlaySound("CountDown");
            UntilDisabled.After(MoneyManager.CountUpSeconds, () => countUpSound.Stop(0.03));
        }
    }

    // ---- past rounds and chat

    /// <summary>Called when the player clicks a result in the strip. Requests and shows the dice of that round.</summary>
    public void ClickPostion(int cell) =>
        pastRoundDetails.RequestResult(this, round.RecentWinningSides, cell, pressed: resultStrip.GetButton(cell));

    /// <summary>Opens or closes the trend chart.</summary>
    public void OpenTrack(bool open)
    {
        if (open)
        {
            trendChart.Open(this, isRoundSecret: round => IsResultHiddenInRound($"{round.Number}"));
        }
        else
        {
            trendChart.Close();
        }
    }

    public void OpenChat() => Host.Get<ChatManager>().OpenChat("chatTX", UntilDisabled, Window.Window, Window.AssignedPositionChanged);
}
