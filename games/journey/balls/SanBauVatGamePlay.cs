using System.Numerics;
using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The screen of the treasure hunt: the monkey king throws balls, which roll into cells, and a list shows their prizes.</summary>
internal sealed class SanBauVatGamePlay(BonusRound round) : Component
{
    private const double FadeSeconds = 0.35, RiseSeconds = 0.5, ThrowSeconds = 0.4, PopInSeconds = 0.22;
    private const int LargePrizeMultiplier = 30;

    public TreasureRing treasureRing = null!;
    public Node king = null!, thrownBall = null!, prizePlate = null!, totalView = null!, clock = null!, skipHint = null!;
    public Node treasurePanel = null!, prizeRows = null!, balanceNode = null!, treasurePicture = null!;
    public CountUp totalCounter = null!;
    public Button dropBallButton = null!, openAllBallsButton = null!;
    public ProgressRing timeoutRing = null!, clockRing = null!;
    public Label statusLabel = null!, timeoutLabel = null!, clockLabel = null!, ballCountLabel = null!;
    public CountUp winAmountCounter = null!;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        treasureRing.RollSkipped = HideSkipHint;
        Node.Transparency = 1;
        Node.AnimateTransparency(0, FadeSeconds);
        treasureRing.Node.DrawOffset = new(0, -400);
        treasureRing.Node.AnimateDrawOffset(default, RiseSeconds).With(Ease.BackOut);
    }

    /// <summary>Fades out this screen, so that the slot machine is visible again.</summary>
    public Tween FadeOut() => Node.AnimateTransparency(1, FadeSeconds);

    // ---- controls

    public void DisableButton()
    {
        dropBallButton.LooksDisabled = true; // the button only looks disabled: a click lets the rolling ball fall immediately
        openAllBallsButton.Usable = false;
        timeoutLabel.Text = "";
        timeoutRing.Stop();
    }

    public void AllowSpin(bool canOpenAll)
    {
        dropBallButton.Node.Active = true;
        clock.Active = false;
        dropBallButton.Usable = true;
        dropBallButton.LooksDisabled = false;
        openAllBallsButton.Usable = canOpenAll;
        statusLabel.Text = "Mời bạn thả bóng tiếp theo";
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
    public void ShowClock(string text, int remainingSeconds, int totalSeconds)
    {
        dropBallButton.Node.Active = false;
        clock.Active = true;
        statusLabel.Text = text;
        clockLabel.Text = $"{remainingSeconds}";
        clockRing.Start(remainingSeconds, totalSeconds);
    }

    public void ShowBallCount(int remainingBalls) => ballCountLabel.Text = $"{remainingBalls} bóng";

    /// <summary>Shows the prize of each cell.</summary>
    public void HandleJoinGame(IReadOnlyList<long> values) => treasureRing.Show(values);

    // ---- a ball

    /// <summary>Lets the monkey king throw a ball into the bowl.</summary>
    public void ThrowBall()
    {
        DisableButton();
        treasureRing.Clear();
        dropBallButton.Node.Active = true;
        clock.Active = false;
        prizePlate.Active = false;
        statusLabel.Text = "Bóng đang lăn...";
        PlaySound("raise");
        king.StopTweens();
        king.Get<Picture>().Name = "journey/king-looks";
        king.DrawOffset = default;
        king.Rotation = 7;
        king.RotateTo(0, ThrowSeconds).With(Ease.BackOut);
        Vector2 from = king.ToCanvasPoint(TreasureHuntLook.HandPosition);
        Vector2 to = treasureRing.BallEntryPoint;
        thrownBall.Active = true;
        thrownBall.Animate("flies", 0, 1, ThrowSeconds, fraction =>
        {
            float height = 480 * fraction * (1 - fraction);
            thrownBall.CanvasPosition = Vector2.Lerp(from, to, fraction) + new Vector2(0, height);
        }).With(Ease.Linear).Then(() =>
        {
            thrownBall.Active = false;
            treasureRing.PlaceBall();
            skipHint.ShowImmediately();
            skipHint.ZoomFrom(0.3f, PopInSeconds);
        });
    }

    /// <summary>Removes the thrown ball, because the server has refused the request.</summary>
    public void CancelThrow()
    {
        thrownBall.StopTweens();
        thrownBall.Active = skipHint.Active = false;
        treasureRing.Clear();
    }

    public bool HasPrize(long prize) => treasureRing.HasPrize(prize);

    /// <summary>Lets the ball roll to the cell with its prize. Ends when the ball lies in that cell.</summary>
    public IEnumerator<Wait> ShowResultEffect(long prize)
    {
        yield return Wait.Until(() => !thrownBall.Active);
        yield return UntilDisabled.Run(treasureRing.RollToPrize(prize));
        HideSkipHint();
    }

    private void HideSkipHint() => skipHint.FadeOut(0.12);

    /// <param name="prize">The prize of this ball.</param>
    /// <param name="ballIndex">The index of this ball, from 0.</param>
    /// <param name="totalWin">The total prize of all balls so far.</param>
    public void ShowPrize(long prize, int ballIndex, long totalWin)
    {
        MakeKingCheer();
        prizePlate.Active = true;
        prizePlate.SetText($"+{prize:N0}");
        PopIn(prizePlate);
        PlaySound(prize >= (long)LargePrizeMultiplier * round.Bet ? "win_3" : "win_1");
        for (int i = 0; i < prizeRows.Children.Count; i++)
        {
            TreasureHuntLook.SetRowHighlight(prizeRows.Children[i], i == ballIndex);
        }

        TreasureHuntLook.ShowPrize(prizeRows.Children[ballIndex], prize);
        prizeRows.Parent!.Get<ScrollView>().Offset = Math.Max(0, ballIndex - 7) * TreasureHuntLook.RowSpacing;
        winAmountCounter.Show(totalWin);
    }

    private void MakeKingCheer()
    {
        king.Get<Picture>().Name = "journey/king-cheers";
        king.AnimateDrawOffset(new(0, 14), 0.16).With(Ease.QuadOut, loops: 4, backAndForth: true);
    }

    private static void PopIn(Node node) => node.ZoomFrom(0.3f, PopInSeconds);

    // ---- end of the hunt

    /// <summary>Shows the total prize of all balls.</summary>
    public void ShowTotal(long totalWin)
    {
        DisableButton();
        treasureRing.Clear();
        MakeKingCheer();
        foreach (Node ball in prizeRows.Children)
        {
            TreasureHuntLook.DimBall(ball);
        }

        if (prizeRows.Children.All(static ball => ball.Get<Label>("prize").Text.Length == 0))
        {
            treasurePanel.FadeOut(PopInSeconds); // all balls were opened at once, so their individual prizes are not known
        }

        prizePlate.Active = false;
        totalView.Active = true;
        PopIn(treasurePicture);
        totalCounter.Show(totalWin);
        PlaySound("big_win_1");
        if (!round.IsTrial)
        {
            AnimateCoins(GetCentre(treasurePicture), GetCentre(balanceNode));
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
            Node coin = Ui.Picture("coin", Box.AroundPointOnCanvas(0, 0, 39), $"effects/coin-{i % 4 + 1}");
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

    private static Vector2 GetCentre(Node node) => node.ToCanvasPoint(node.Size / 2);
}
