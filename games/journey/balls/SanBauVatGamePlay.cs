using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

/// <summary>The screen of the treasure hunt: the monkey king throws balls, which roll into cells, and a list shows their prizes.</summary>
/// <param name="round">The bet and the number of balls.</param>
/// <param name="dropClicked">Called when the player clicks the button that drops a ball.</param>
/// <param name="openAllClicked">Called when the player wants to open all balls at once.</param>
/// <param name="totalClosed">Called when the player closes the total prize.</param>
internal sealed class SanBauVatGamePlay(BonusRound round, Action dropClicked, Action openAllClicked, Action totalClosed) : Component
{
    private const double FadeSeconds = 0.35, RiseSeconds = 0.5, KingTurnSeconds = 0.4, PopInSeconds = 0.22;
    private const int LargePrizeMultiplier = 30;

    /// <summary>The position of the hand in the monkey king's picture, where a thrown ball starts.</summary>
    private static readonly Vector2 handPosition = new(302, 95);

    private readonly TreasureRing ring = new();
    private readonly MonkeyKingFigure king = new();
    private readonly TreasureList treasures = new(round.BonusSize);
    private readonly TreasureTotalView totalView = new(totalClosed);
    private Node prizePlate = null!, balance = null!, clock = null!;
    private Button dropButton = null!, openAllButton = null!;
    private ProgressRing timeoutRing = null!, clockRing = null!;
    private Label statusLabel = null!, timeoutLabel = null!, clockLabel = null!, ballCountLabel = null!;
    private CountUp winAmount = null!;

    // ---- appearance

    public Node MakeNode()
    {
        TextStyle timeoutStyle = new TextStyle(88, FontWeight.ExtraBold, SKColors.White).WithOutline(12, Palette.Navy);
        TextStyle prizeStyle = new TextStyle(52, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Red4);
        return new Node("balls", FillParent, new InputBlocker(), new Pane(), this,
            Ui.Picture("sky", FillParent, "journey/background"),
            new Node("sun", AroundPointOnCanvas(853, 446, 520), new DrawingView(new LightDisc(SKColor.Parse("#8CFFD98A"), 0.6f))),
            king.MakeNode(OnCanvas(44, 148, 400, 480), "journey/king-throws"),
            ring.MakeNode(AroundPointOnCanvas(853, 446, 350)),
            Ui.Text("patience", Centre(853, 477), "", timeoutStyle).AssignTo(out timeoutLabel),
            ring.MakeSkipHint(OnCanvas(755, 407, 196, 78)),
            Ui.Picture("plate", OnCanvas(653, 392, 400, 107), "drop/result-plate", null,
                Ui.Text("prize", Centre(200, 70, 290).InParent, "", prizeStyle))
                .Hidden().AssignTo(out prizePlate),
            ring.MakeThrownBall(),
            treasures.MakeNode(OnCanvas(1302, 128, 306, 608)),
            totalView.MakeNode(),
            MakeTopBar(),
            MakeControlBar());
    }

    private Node MakeTopBar() => Ui.Group("top", FillParent,
        Ui.Surface("plaque", OnCanvas(688, 14, 330, 64), new TitlePlaque(),
            new Node("title", FillParent, new Label("Săn báu vật", TextStyles.WindowTitle))),
        MakeDisabled(Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back")), // only shown to keep the usual look of the bar
        Ui.Balance("gold", OnCanvas(92, 20, 250, 52)).ShowOwnBalance().AssignTo(out balance),
        new Node("settings place", FillParent).With(
            Ui.RoundButton("settings", AroundPointOnCanvas(1658, 46, 30), "gear",
                clicked: () => Host.Get<ScreenOpener>().Open(Door.Settings))));

    private Node MakeControlBar()
    {
        Surface winAmountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 2.5f };
        Surface clockBackground = new("#2A3A9C #10174A", 99) { Line = Palette.GoldLeaf, LineWidth = 3, Shadow = (5, 5, 0.42f) };
        timeoutRing = new() { HasTrack = false };
        return Ui.Surface("strip", OnCanvas(0, 812, 1706, 148), new ScreenBar(IsAtBottom: true),
            Ui.SunkenArea("status", OnCanvas(60, 870, 552, 56), 99, 0.62f,
                Ui.Icon("clock", AroundPointInParent(34, 28, 14.5f), Palette.Jade1),
                Ui.Text("text", Left(66, 36, 470).InParent, "", new(23, FontWeight.Bold, Palette.Cream)).AssignTo(out statusLabel)),
            Ui.Text("label", Centre(842, 862), "Đã thắng", TextStyles.Label),
            Ui.Surface("won", OnCanvas(644, 870, 396, 56), winAmountBackground,
                Ui.Text("amount", Centre(198, 41, 350).InParent, "0", new(36, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp().AssignTo(out winAmount))),
            MakeDisabled(Ui.Button("open all", OnCanvas(1074, 861, 200, 66), "Mở tất cả", ButtonColour.Blue, openAllClicked, fontSize: 25))
                .AssignTo(out openAllButton),
            new Node("patience ring", AroundPointOnCanvas(1440, 866, 92), timeoutRing) { AcceptsPointer = false },
            MakeDisabled(SpinButton.MakeNode("drop", AroundPointOnCanvas(1440, 866, 78), "Thả", dropClicked)).AssignTo(out dropButton),
            Ui.Surface("clock", AroundPointOnCanvas(1440, 866, 78), clockBackground,
                new Node("ring", AroundPointInParent(78, 78, 71.5f), new ProgressRing().AssignTo(out clockRing)),
                Ui.Text("seconds", Centre(78, 100).InParent, "", new(60, FontWeight.ExtraBold, SKColors.White)).AssignTo(out clockLabel))
                .Hidden().AssignTo(out clock),
            Ui.Text("label", Centre(1612, 874), "Còn lại", TextStyles.Label),
            Ui.Text("balls", Centre(1612, 907, 150), "", new(26, FontWeight.ExtraBold, Palette.Gold2)).AssignTo(out ballCountLabel));
    }

    private static Node MakeDisabled(Node button)
    {
        button.Get<Button>().Usable = false;
        return button;
    }

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        Node.Transparency = 1;
        Node.AnimateTransparency(0, FadeSeconds);
        foreach (Node part in (Node[])[ring.Node, timeoutLabel.Node])
        {
            part.DrawOffset = new(0, -400);
            part.AnimateDrawOffset(default, RiseSeconds).With(Ease.BackOut);
        }
    }

    /// <summary>Fades out this screen, so that the slot machine is visible again.</summary>
    public Tween FadeOut() => Node.AnimateTransparency(1, FadeSeconds);

    // ---- control bar

    public void DisableButton()
    {
        dropButton.LooksDisabled = true; // the button only looks disabled: a click lets the rolling ball fall immediately
        openAllButton.Usable = false;
        timeoutLabel.Text = "";
        timeoutRing.Stop();
    }

    public void AllowSpin(bool canOpenAll)
    {
        ShowDropButton("Mời bạn thả bóng tiếp theo");
        dropButton.Usable = true;
        dropButton.LooksDisabled = false;
        openAllButton.Usable = canOpenAll;
    }

    /// <summary>Shows how long the player has before the balls are dropped automatically.</summary>
    public void ShowTimeout(int remainingSeconds, int totalSeconds)
    {
        statusLabel.Text = $"Hệ thống tự động mở sau: {remainingSeconds} giây";
        timeoutLabel.Text = $"{remainingSeconds}";
        timeoutRing.Start(remainingSeconds, totalSeconds);
        if (remainingSeconds < 5)
        {
            timeoutLabel.Node.Zoom = 1.25f;
            timeoutLabel.Node.ZoomTo(1, 0.3);
        }
    }

    /// <summary>Shows a clock in place of the drop button while the game continues by itself.</summary>
    public void ShowClock(string status, int remainingSeconds, int totalSeconds)
    {
        dropButton.Node.Active = false;
        clock.Active = true;
        statusLabel.Text = status;
        clockLabel.Text = $"{remainingSeconds}";
        clockRing.Start(remainingSeconds, totalSeconds);
    }

    private void ShowDropButton(string status)
    {
        dropButton.Node.Active = true;
        clock.Active = false;
        statusLabel.Text = status;
    }

    public void ShowBallCount(int remainingBalls) => ballCountLabel.Text = $"{remainingBalls} bóng";

    public void ShowWinAmount(long totalWin) => winAmount.Show(totalWin);

    // ---- a ball

    /// <summary>Shows the prize of each cell.</summary>
    public void HandleJoinGame(IReadOnlyList<long> values) => ring.ShowPrizes(values);

    public bool HasPrize(long prize) => ring.HasPrize(prize);

    /// <summary>Lets the monkey king throw a ball into the bowl.</summary>
    public void ThrowBall()
    {
        DisableButton();
        ring.Clear();
        ShowDropButton("Bóng đang lăn...");
        prizePlate.Active = false;
        PlaySound("raise");
        king.StopCheering();
        king.Node.Rotation = 7;
        king.Node.RotateTo(0, KingTurnSeconds).With(Ease.BackOut);
        ring.ThrowBall(from: king.Node.ToCanvasPoint(handPosition));
    }

    /// <summary>Removes the thrown ball, because the server has refused the request.</summary>
    public void CancelThrow() => ring.CancelThrow();

    /// <summary>Lets the rolling ball fall into its cell immediately.</summary>
    public void SkipRoll() => ring.SkipRoll();

    /// <summary>Lets the ball roll to the cell with its prize. Ends when the ball lies in that cell.</summary>
    public IEnumerator<Wait> ShowResultEffect(long prize) => ring.RollToPrize(prize);

    /// <param name="prize">The prize of this ball.</param>
    /// <param name="ballIndex">The index of this ball, from 0.</param>
    /// <param name="totalWin">The total prize of all balls so far.</param>
    public void ShowPrize(long prize, int ballIndex, long totalWin)
    {
        king.StartCheering();
        prizePlate.Active = true;
        prizePlate.SetText($"+{prize:N0}");
        prizePlate.ZoomFrom(0.3f, PopInSeconds);
        PlaySound(prize >= (long)LargePrizeMultiplier * round.Bet ? "win_3" : "win_1");
        treasures.ShowPrize(ballIndex, prize);
        ShowWinAmount(totalWin);
    }

    // ---- end of the hunt

    /// <summary>Shows the total prize of all balls.</summary>
    public void ShowTotal(long totalWin)
    {
        DisableButton();
        ring.Clear();
        king.StartCheering();
        treasures.ShowEnd();
        prizePlate.Active = false;
        totalView.Show(totalWin);
        PlaySound("big_win_1");
        if (!round.IsTrial)
        {
            AnimateCoins(totalView.TreasureCentre, balance.ToCanvasPoint(balance.Size / 2));
        }
    }

    /// <summary>Lets coins fly from the treasure to the player's balance. They get smaller on the way.</summary>
    private void AnimateCoins(Vector2 from, Vector2 to)
    {
        const int CoinCount = 7;
        const double IntervalSeconds = 0.04;
        const float EndScale = 36 / 78f;
        for (int i = 0; i < CoinCount; i++)
        {
            Node coin = Ui.Picture("coin", AroundPointOnCanvas(0, 0, 39), $"effects/coin-{i % 4 + 1}");
            coin.Alpha = 0;
            coin.AcceptsPointer = false;
            Node.Add(coin);
            coin.Animate("flies", 0, 1, 0.5, fraction =>
            {
                coin.Alpha = 1;
                coin.Zoom = 1 + (EndScale - 1) * fraction;
                coin.CanvasPosition = Vector2.Lerp(from, to, fraction) + new Vector2(0, 160 * fraction * (1 - fraction));
            }).With(Ease.QuadInOut, delay: PopInSeconds + i * IntervalSeconds).Then(coin.Destroy);
        }
    }
}
