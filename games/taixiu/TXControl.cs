using Korval.Boot.Chat;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>The window of Tài Xỉu: it shows the round that all players share, and sends the player's bets.</summary>
internal sealed partial class TXControl : MiniGame
{
    private static readonly SKColor[] colorTextTime = [SKColors.White, Palette.Gold2, Palette.Red1];

    private SessionData session = null!;
    private TaiXiuRound round = null!;
    private GameWindow window = null!;
    private int secondsShown = -1;

    // Its parts, filled in by the look.
    public readonly SideView[] sides = new SideView[2];
    public SideLighting sideLighting = null!;
    public Node clock = null!, chipButtons = null!, manualRevealOption = null!;
    public ProgressRing clockRing = null!;
    public Label roundNumber = null!, clockSeconds = null!, clockPhase = null!;
    public NoticeBar notice = null!;

    /// <summary>What is being shown of the present phase; the next one takes its place.</summary>
    private Routine? phaseRoutine;

    /// <summary>The dice are out, and he does not know yet what they have brought him.</summary>
    private Routine? balanceDelayRoutine;

    /// <summary>Bets are closed: what is paid before the dice are told waits for them.</summary>
    private Routine? earlyBalanceDelayRoutine;

    public override string Key => TaiXiuGame.Info.ServerKey;

    /// <summary>The player has, in this round.</summary>
    public bool HasBet => round.OwnBetTotal > 0;

    protected override void OnCreated()
    {
        (session, round, window) = (Host.Get<SessionData>(), Host.Get<TaiXiuRound>(), Node.Get<GameWindow>());
        (bowl.FirstDragged, bowl.Opened) = (notice.Hide, OpenBat);
        manualRevealToggle.Checked = round.IsManualReveal;
    }

    protected override void Join()
    {
        Host.Get<DiceRound>().IsWindowOpen = true;
        round.EventOccurred.Listen(UntilDisabled, OnRoundEvent);
        latestBalance = (session.chipBalance, 0, 0);
        lateBalanceChange = null;
        session.BalanceChanged.Listen(UntilDisabled, _ => OnBalanceChanged());
        Host.Get<MoneyManager>().IncreaseStarted.Listen(UntilDisabled, OnBalanceIncreaseStarted);
        shownState = null;
        HideResult();
        ShowRound(immediately: true);
        round.Enter();
    }

    protected override void OnDisable()
    {
        Host.Get<DiceRound>().IsWindowOpen = false;
        round.Leave();
        CloseKeypad();
        Node.StopTweensInSubtree();
    }

    private void OnRoundEvent(RoundEvent step)
    {
        switch (step)
        {
            case RoundEvent.Entered:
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
            case RoundEvent.Paid when round.Phase is RoundPhase.Prepare or RoundPhase.Bet:
                lateBalanceChange = round.NetWin;
                ShowLateBalanceChange();
                break;
            case RoundEvent.Paid:
                ShowBalanceChange();
                break;
            case RoundEvent.RoundOver:
                OnGameOver();
                break;
        }
    }

    // ---- the phases

    /// <summary>The part of a round that is on the screen.</summary>
    private (int RoundNumber, RoundPhase Phase, bool HasDice)? shownState;

    /// <param name="immediately">The player has just come: nothing is on its way.</param>
    private void ShowRound(bool immediately)
    {
        (int, RoundPhase, bool) now = (round.Number, round.Phase, round.Dice != null);
        if (shownState == now)
        {
            clockRing.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds); // after a sleep less is left
            ShowPots(immediately: false);
            if (!IsResultHidden)
            {
                ShowResults();
            }

            return;
        }

        shownState = now;
        phaseRoutine?.Stop();
        balanceDelayRoutine?.Stop();
        secondsShown = -1;
        roundNumber.Text = round.Number > 0 ? $"Phiên {round.Number}" : "";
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

        UpdateBetEntries();
        switch (round.Phase)
        {
            case RoundPhase.Prepare:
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
                balanceDelayRoutine = round.CanWin ? this.DelayBalance() : null;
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
        clockPhase.Text = phase;
    }

    /// <summary>Nothing is left of the round before.</summary>
    private void ResetRound()
    {
        HideResult();
        notice.Hide();
        UpdateBetControls(true);
    }

    private void ShowPots(bool immediately)
    {
        for (int side = 0; side < sides.Length; side++)
        {
            sides[side].Show(round.IsStateKnown ? round.Gates[side] : null, immediately);
        }
    }

    // ---- the seconds

    protected override void OnUpdate(double seconds)
    {
        UpdateLights();
        int left = round.SecondsLeft;
        if (left == secondsShown)
        {
            return;
        }

        secondsShown = left;
        clockSeconds.Text = round.IsStateKnown ? $"{left}" : "";
        clockSeconds.Colour = clockPhase.Colour = colorTextTime[round.Phase != RoundPhase.Bet || left > 20 ? 0 : left > 10 ? 1 : 2];
        waitSeconds.Text = $"{left}";
        if (round.Phase == RoundPhase.BetsClosed)
        {
            signNumber.Text = $"{left}";
        }

        if (round.Phase == RoundPhase.Bet && left is > 0 and <= 5)
        {
            PlayCountdownTick(clockSeconds);
        }
    }

    // ---- the rest of the window

    public void OpenChat() => Host.Get<ChatManager>().OpenChat("chatTX", UntilDisabled, window.Window, window.AssignedPositionChanged);
}
