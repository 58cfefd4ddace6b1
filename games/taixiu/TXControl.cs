using Korval.Boot.Chat;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>The window of Tài Xỉu: it shows the round that all players share, and sends the player's bets.</summary>
internal sealed partial class TXControl : MiniGame
{
    private static readonly SKColor[] colorTextTime = [SKColors.White, SKColor.Parse("#FFE900"), SKColor.Parse("#FF0012")];

    private SessionData session = null!;
    private Round round = null!;
    private GameWindow window = null!;
    private Halves halves = null!;
    private Node[] sides = [];
    private Node clock = null!, middle = null!, stakes = null!;
    private int secondsShown = -1;

    /// <summary>What is being shown of the present phase; the next one takes its place.</summary>
    private Routine? scene;

    /// <summary>The dice are out, and he does not know yet what they have brought him.</summary>
    private Routine? untold;

    public override string Key => MiniGameKeys.TaiXiu;

    protected override void OnCreated()
    {
        (session, round, window) = (Host.Get<SessionData>(), Host.Get<Round>(), Node.Get<GameWindow>());
        halves = Node.Get<Halves>("halves");
        sides = [Node.Find("tai")!, Node.Find("xiu")!];
        (clock, middle, stakes) = (Node.Find("clock")!, Node.Find("middle")!, Node.Find("stakes")!);
        PrepareBets();
        PrepareResult();
        PreparePast();
    }

    protected override void Join()
    {
        Host.Get<HouseRound>().InSight = true;
        round.News.Listen(UntilDisabled, Hear);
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
                break;
            case Step.Refunded:
                OnRefund();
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
    private (int Session, Phase Phase)? shown;

    /// <param name="atOnce">The player has just come: nothing is on its way.</param>
    private void ShowRound(bool atOnce)
    {
        if (atOnce && shown == (round.Session, round.Phase))
        {
            ShowPots(atOnce: false);
            ShowResults();
            return;
        }

        shown = (round.Session, round.Phase);
        scene?.Stop();
        untold?.Stop();
        secondsShown = -1;
        Node.Get<Label>("session").Text = $"Phiên {round.Session}";
        ShowPots(atOnce);
        ShowResults();
        if (round.Phase != Phase.Bet)
        {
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
                untold = round.OwnTotal > 0 ? this.HoldGold() : null;
                OnShowResult(atOnce);
                break;
            default:
                ResetRound();
                ShowClock(round.Phase == Phase.ShowResult ? "" : "VUI LÒNG CHỜ");
                break;
        }
    }

    private void ShowClock(string phase)
    {
        clock.Active = true;
        clock.Get<Ring>("ring").Start(round.Ends - Host.Now, round.Length);
        clock.Get<Label>("phase").Text = phase;
    }

    /// <summary>Nothing is left of the round before.</summary>
    private void ResetRound()
    {
        HideResult();
        HideNotice();
        ShowStakes(true);
    }

    private void ShowPots(bool atOnce)
    {
        for (int side = 0; side < sides.Length; side++)
        {
            Gate gate = round.Gates[side];
            sides[side].Get<Label>("players").Text = AppUtil.FormatThousands(gate.Players);
            sides[side].Get<CountUp>("pot/gold").Show(gate.Pot, atOnce);
            sides[side].Get<CountUp>("own/gold").Show(gate.Own, atOnce);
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
        clock.Get<Label>("seconds").Text = $"{left}";
        clock.Get<Label>("seconds").Colour = colorTextTime[round.Phase != Phase.Bet || left > 20 ? 0 : left > 10 ? 1 : 2];
        middle.Get<Label>("wait/seconds").Text = $"{left}";
        if (round.Phase == Phase.SellGate)
        {
            middle.Get<Label>("sign/number").Text = $"{left}";
        }

        if (round.Phase == Phase.Bet && left is > 0 and <= 5)
        {
            Host.Sounds.Play("sl7_click", SoundChannel.Interface);
            clock.Find("seconds")!.ZoomTo(1.12f, 0.12).Then(() => clock.Find("seconds")!.ZoomTo(1, 0.12));
        }
    }

    // ---- the line at the bottom, in the place of the stakes

    private Routine? noticeTimer;

    /// <param name="text">Sums in gold.</param>
    /// <param name="picture">Before the text; none leaves it out.</param>
    /// <param name="seconds">0 lets it stand until the next one.</param>
    private void ShowNotice(string text, string picture = "effects/coin-1", double seconds = 0)
    {
        HideNotice();
        Node note = Node.Find("told/note")!;
        note.Get<Label>("text").Text = text;
        note.Find("picture")!.Active = picture.Length > 0;
        note.Get<Picture>("picture").Name = picture;
        note.Active = true;
        note.Alpha = 0;
        note.FadeTo(1, 0.12).With(delay: stakes.Active ? Sinks : 0);
        noticeTimer = seconds > 0 ? UntilDisabled.After(seconds, HideNotice) : null;
    }

    private void HideNotice()
    {
        noticeTimer?.Stop();
        Node.Find("told/note")!.Active = Node.Find("told/won")!.Active = false;
    }

    // ---- the rest of the window

    public void OpenChat() => Host.Get<ChatManager>().OpenChat(Key, UntilDisabled, window.Window);
}
