using Korval.Boot.Chat;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>The window of Tài Xỉu. It shows the round that all players share, and sends the player's bets.</summary>
internal sealed partial class TXControl : MiniGame
{
    private static readonly SKColor[] colorTextTime = [SKColors.White, Palette.Gold2, Palette.Red1];

    private SessionData session = null!;
    private TaiXiuRound round = null!;
    private GameWindow window = null!;
    private int displayedSeconds = -1;

    // Parts of the window, assigned in TaiXiuLook.
    public readonly BettingSideView[] sideViews = new BettingSideView[2];
    public BettingSideLighting sideLighting = null!;
    public Node clock = null!, chipButtons = null!, manualRevealOption = null!;
    public ProgressRing clockRing = null!;
    public Label roundNumberLabel = null!, clockLabel = null!, phaseLabel = null!;
    public NoticeBar notice = null!;

    /// <summary>Animates the current phase. It is stopped when the next phase begins.</summary>
    private Routine? phaseRoutine;

    /// <summary>Hides a win in the balance on screen until the player has seen the result.</summary>
    private Routine? balanceDelayRoutine;

    /// <summary>
    /// Delays the balance on screen after betting has closed. The server can pay before it sends the dice, and the balance would
    /// reveal them.
    /// </summary>
    private Routine? earlyBalanceDelayRoutine;

    public override string Key => TaiXiuGame.Info.ServerKey;

    /// <summary>Whether the player has a confirmed bet in this round.</summary>
    public bool HasBet => round.OwnBetTotal > 0;

    protected override void OnCreated()
    {
        session = Host.Get<SessionData>();
        round = Host.Get<TaiXiuRound>();
        window = Node.Get<GameWindow>();
        bowl.FirstDragStarted = notice.Hide;
        bowl.Opened = OpenBat;
        manualRevealToggle.Checked = round.IsManualReveal;
    }

    protected override void JoinGame()
    {
        Host.Get<DiceRound>().IsWindowOpen = true;
        round.EventOccurred.Listen(UntilDisabled, OnRoundEvent);
        latestBalance = (session.chipBalance, 0, 0);
        lateBalanceChange = null;
        session.BalanceChanged.Listen(UntilDisabled, _ => OnBalanceChanged());
        Host.Get<MoneyManager>().BalanceIncreaseStarted.Listen(UntilDisabled, OnBalanceIncreaseStarted);
        shownState = null;
        HideResult();
        ShowRound(immediately: true);
        round.Enter();
    }

    protected override void OnDisable()
    {
        Host.Get<DiceRound>().IsWindowOpen = false;
        round.LeaveAndReenter();
        CloseKeypad();
        Node.StopTweensInSubtree();
    }

    private void OnRoundEvent(RoundEvent roundEvent)
    {
        switch (roundEvent)
        {
            case RoundEvent.StateReceived:
                ShowRound(immediately: true);
                break;
            case RoundEvent.PotsChanged:
                ShowPots(immediately: false);
                break;
            case RoundEvent.PhaseBegan:
                ShowRound(immediately: false);
                ShowLateBalanceChange();
                break;
            case RoundEvent.Refunded:
                OnRefund();
                break;
            case RoundEvent.NetWinReceived when round.Phase is RoundPhase.Preparation or RoundPhase.Bet:
                lateBalanceChange = round.NetWin;
                ShowLateBalanceChange();
                break;
            case RoundEvent.NetWinReceived:
                ShowBalanceChange();
                break;
            case RoundEvent.RoundOver:
                OnGameOver();
                break;
        }
    }

    // ---- phases

    /// <summary>The state of the round that the window shows.</summary>
    private (int RoundNumber, RoundPhase Phase, bool HasDice)? shownState;

    /// <param name="immediately">True to skip the animations, for example when the player has just opened the window.</param>
    private void ShowRound(bool immediately)
    {
        (int, RoundPhase, bool) newState = (round.Number, round.Phase, round.Dice != null);
        if (shownState == newState)
        {
            clockRing.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds); // less time is left if the computer was suspended
            ShowPots(immediately: false);
            if (!IsResultHidden)
            {
                ShowResults();
            }

            return;
        }

        shownState = newState;
        phaseRoutine?.Stop();
        balanceDelayRoutine?.Stop();
        displayedSeconds = -1;
        roundNumberLabel.Text = round.Number > 0 ? $"Phiên {round.Number}" : "";
        ShowPots(immediately);
        ShowResults();
        if (round.Phase != RoundPhase.Bet)
        {
            if (side != null && amount > 0)
            {
                ShowToast("Hết giờ. Cược chưa xác nhận không được tính.");
            }

            CloseKeypad();
        }

        UpdateBetInputs();
        switch (round.Phase)
        {
            case RoundPhase.Preparation:
                ResetRound();
                ShowClock("CHUẨN BỊ");
                break;
            case RoundPhase.Bet:
                ResetRound();
                ShowClock("ĐẶT CỬA");
                break;
            case RoundPhase.BetsClosed:
                OnSellGate(immediately);
                break;
            case RoundPhase.ShowResult when round.Dice != null:
                balanceDelayRoutine = round.HasConfirmedOrPendingBets ? this.DelayBalance() : null;
                OnShowResult(immediately);
                break;
            default:
                ResetRound();
                ShowClock("VUI LÒNG CHỜ");
                break;
        }
    }

    private void ShowClock(string phase)
    {
        clock.Active = true;
        clock.FadeTo(1, 0);
        clockRing.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds);
        phaseLabel.Text = phase;
    }

    /// <summary>Removes everything that belongs to the previous round.</summary>
    private void ResetRound()
    {
        HideResult();
        notice.Hide();
        UpdateBetControls(true);
    }

    private void ShowPots(bool immediately)
    {
        for (int side = 0; side < sideViews.Length; side++)
        {
            sideViews[side].Show(round.IsStateKnown ? round.Sides[side] : null, immediately);
        }
    }

    // ---- countdown

    protected override void OnUpdate(double seconds)
    {
        UpdateLights();
        int secondsLeft = round.RemainingSeconds;
        if (secondsLeft == displayedSeconds)
        {
            return;
        }

        displayedSeconds = secondsLeft;
        clockLabel.Text = round.IsStateKnown ? $"{secondsLeft}" : "";
        int colourIndex = secondsLeft switch
        {
            _ when round.Phase != RoundPhase.Bet => 0,
            > 20 => 0,
            > 10 => 1,
            _ => 2,
        };
        clockLabel.Colour = phaseLabel.Colour = colorTextTime[colourIndex];
        waitSeconds.Text = $"{secondsLeft}";
        if (round.Phase == RoundPhase.BetsClosed)
        {
            statusSignNumber.Text = $"{secondsLeft}";
        }

        if (round.Phase == RoundPhase.Bet && secondsLeft is > 0 and <= 5)
        {
            PlayCountdownTick(clockLabel);
        }
    }

    // ---- chat

    public void OpenChat() => Host.Get<ChatManager>().OpenChat("chatTX", UntilDisabled, window.Window, window.AssignedPositionChanged);
}
