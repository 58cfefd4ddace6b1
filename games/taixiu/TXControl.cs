using Korval.Boot.Chat;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>The window of Tài Xỉu: it shows the round that all players share, and sends the player's bets.</summary>
internal sealed partial class TXControl : MiniGame
{
    private static readonly SKColor[] colorTextTime = [SKColors.White, Palette.Gold2, Palette.Red1];

    private SessionData session = null!;
    private Round round = null!;
    private GameWindow window = null!;
    private int secondsShown = -1;

    // Its parts, filled in by the look.
    public readonly Side[] sides = new Side[2];
    public Halves halves = null!;
    public Node clock = null!, stakes = null!, lifting = null!;
    public Ring clockRing = null!;
    public Label roundNumber = null!, clockSeconds = null!, clockPhase = null!;
    public Notice notice = null!;

    /// <summary>What is being shown of the present phase; the next one takes its place.</summary>
    private Routine? scene;

    /// <summary>The dice are out, and he does not know yet what they have brought him.</summary>
    private Routine? untold;

    /// <summary>Bets are closed: what is paid before the dice are told waits for them.</summary>
    private Routine? early;

    public override string Key => TaiXiuGame.Info.Key;

    /// <summary>The player has, in this round.</summary>
    public bool HasBet => round.OwnTotal > 0;

    protected override void OnCreated()
    {
        (session, round, window) = (Host.Get<SessionData>(), Host.Get<Round>(), Node.Get<GameWindow>());
        (bowl.Pulled, bowl.Opened) = (notice.Hide, OpenBat);
        molding.Checked = round.IsMolding;
    }

    protected override void Join()
    {
        Host.Get<HouseRound>().InSight = true;
        round.News.Listen(UntilDisabled, Hear);
        latest = (session.chipBalance, 0, 0);
        lateChange = null;
        session.BalanceChanged.Listen(UntilDisabled, _ => OnBalance());
        Host.Get<MoneyManager>().Rises.Listen(UntilDisabled, OnGoldRises);
        shown = null;
        HideResult();
        ShowRound(atOnce: true);
        round.Enter();
    }

    protected override void OnDisable()
    {
        Host.Get<HouseRound>().InSight = false;
        round.Leave();
        CloseKeypad();
        Node.StopTweensBelow();
    }

    private void Hear(Step step)
    {
        switch (step)
        {
            case Step.Entered:
                ShowRound(atOnce: true);
                break;
            case Step.PotsChanged:
                ShowPots(atOnce: false);
                break;
            case Step.PhaseBegan:
                ShowRound(atOnce: false);
                TellLateChange();
                break;
            case Step.Refunded:
                OnRefund();
                break;
            case Step.Paid when round.Phase is Phase.Prepare or Phase.Bet:
                lateChange = round.Change;
                TellLateChange();
                break;
            case Step.Paid:
                ShowChange();
                break;
            case Step.Over:
                OnGameOver();
                break;
        }
    }

    // ---- the phases

    /// <summary>The part of a round that is on the screen.</summary>
    private (int Session, Phase Phase, bool HasDice)? shown;

    /// <param name="atOnce">The player has just come: nothing is on its way.</param>
    private void ShowRound(bool atOnce)
    {
        (int, Phase, bool) now = (round.Session, round.Phase, round.Dice != null);
        if (shown == now)
        {
            clockRing.Start(round.Ends - Host.Now, round.Length); // after a sleep less is left
            ShowPots(atOnce: false);
            if (!IsSecret)
            {
                ShowResults();
            }

            return;
        }

        shown = now;
        scene?.Stop();
        untold?.Stop();
        secondsShown = -1;
        roundNumber.Text = round.Session > 0 ? $"Phiên {round.Session}" : "";
        ShowPots(atOnce);
        ShowResults();
        if (round.Phase != Phase.Bet)
        {
            if (side != null && amount > 0)
            {
                Say("Hết giờ. Cược chưa xác nhận không được tính.");
            }

            CloseKeypad();
        }

        ShowEntries();
        switch (round.Phase)
        {
            case Phase.Prepare:
                ResetRound();
                ShowClock("CHUẨN BỊ");
                break;
            case Phase.Bet:
                ResetRound();
                ShowClock("ĐẶT CỬA");
                break;
            case Phase.SellGate:
                OnSellGate(atOnce);
                break;
            case Phase.ShowResult when round.Dice != null:
                untold = round.CanWin ? this.HoldGold() : null;
                OnShowResult(atOnce);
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
        clockRing.Start(round.Ends - Host.Now, round.Length);
        clockPhase.Text = phase;
    }

    /// <summary>Nothing is left of the round before.</summary>
    private void ResetRound()
    {
        HideResult();
        notice.Hide();
        OpenStakes(true);
    }

    private void ShowPots(bool atOnce)
    {
        for (int side = 0; side < sides.Length; side++)
        {
            sides[side].Show(round.IsKnown ? round.Gates[side] : null, atOnce);
        }
    }

    // ---- the seconds

    protected override void OnUpdate(double seconds)
    {
        LightUp();
        int left = round.SecondsLeft;
        if (left == secondsShown)
        {
            return;
        }

        secondsShown = left;
        clockSeconds.Text = round.IsKnown ? $"{left}" : "";
        clockSeconds.Colour = clockPhase.Colour = colorTextTime[round.Phase != Phase.Bet || left > 20 ? 0 : left > 10 ? 1 : 2];
        waitSeconds.Text = $"{left}";
        if (round.Phase == Phase.SellGate)
        {
            signNumber.Text = $"{left}";
        }

        if (round.Phase == Phase.Bet && left is > 0 and <= 5)
        {
            Tick(clockSeconds);
        }
    }

    // ---- the rest of the window

    public void OpenChat() => Host.Get<ChatManager>().OpenChat("chatTX", UntilDisabled, window.Window, window.Moves);
}
