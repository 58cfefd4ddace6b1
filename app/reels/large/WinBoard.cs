using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A jackpot or big win, as shown on a <see cref="WinBoard"/>.</summary>
/// <param name="Gold">The win amount, which counts up from 0.</param>
/// <param name="IsJackpot">True for a jackpot, false for a big win.</param>
/// <param name="ExtraText">A message about free spins that appears after the amount, or null.</param>
/// <param name="CountUp">Counts up to the win amount.</param>
public sealed record BigWinOrJackpot(long Gold, bool IsJackpot, string? ExtraText, SkippableCountUp CountUp);

/// <summary>The board that shows a jackpot or big win over the machine until the next spin.</summary>
public sealed class WinBoard : Component
{
    private const double DropSeconds = 0.5, CountUpSeconds = 1.5, ExtraTextDelaySeconds = 0.3;
    private const double ShrinkAmountSeconds = 0.2, ScrimFadeSeconds = 0.5;
    private const float StartZoom = 5, SmallAmountZoom = 0.66f, ExtraTextScale = 0.38f, FadedScrimTransparency = 0.35f;

    private Node board = null!, bulbs = null!;
    private Label title = null!, extraText = null!;
    private CountUp amountCounter = null!;

    /// <summary>The names of the board's picture for a big win and for a jackpot.</summary>
    public required (string BigWin, string Jackpot) Pictures { get; init; }

    /// <summary>Moves the board to its position when it appears.</summary>
    public Func<Node, Tween> MoveIn { get; init; } = static board => board.DropOntoScreen(StartZoom, DropSeconds);

    /// <summary>Whether the board has a frame of running lights during a jackpot.</summary>
    public bool HasRunningLights { get; init; }

    /// <summary>
    /// An opaque layer behind the board, or null. When the count-up has ended, the layer becomes partly transparent, so that the
    /// player can see the back button and the balance.
    /// </summary>
    public Node? Scrim { get; init; }

    /// <summary>Called when the board appears, to start the game's own animations. The argument is true for a jackpot.</summary>
    public Action<bool>? Shown { get; init; }

    /// <summary>The board itself, without the nodes around it.</summary>
    public Node BoardNode => board;

    /// <summary>Creates the node of the board, which is hidden at first.</summary>
    /// <param name="box">The position of the board's picture.</param>
    /// <param name="title">The position of the title, relative to the board, and its style.</param>
    /// <param name="nodesBehind">Nodes behind the board, from back to front.</param>
    /// <param name="nodesInFront">Nodes in front of the board, from back to front.</param>
    public Node MakeNode(
        Box box, (TextPosition Position, TextStyle Style) title, (TextPosition Position, TextStyle Style) amount,
        Node[] nodesBehind, Node[] nodesInFront)
    {
        float extraTextBaseline = amount.Position.Baseline + 0.12f * amount.Style.Size;
        TextStyle extraTextStyle = new(ExtraTextScale * amount.Style.Size, FontWeight.ExtraBold, Palette.Cream);
        board = Ui.Picture("board", box, Pictures.BigWin, null,
            new Node("bulbs", FillParent, new RunningLights()).AssignTo(out bulbs),
            Ui.Text("title", title.Position.InParent, "", title.Style).AssignTo(out this.title),
            Ui.Text("sum", amount.Position.InParent, "", amount.Style)
                .With(new CountUp { Seconds = CountUpSeconds, ZoomFactor = 1.2f }.AssignTo(out amountCounter)),
            Ui.Text("besides", (amount.Position with { Baseline = extraTextBaseline }).InParent, "", extraTextStyle)
                .AssignTo(out extraText));
        board.Add(new InputBlocker()); // clicks must not reach the line numbers behind the board
        return new Node("big win", OnCanvas(0, 0, 1706, 812), this, new ClipMask())
            .With(nodesBehind).With(board).With(nodesInFront).Hidden();
    }

    /// <summary>Renders the pictures in advance, so that the board appears without delay.</summary>
    public void PreparePictures()
    {
        Host.Pictures.Preload(Node);
        Host.Pictures.Preload((Pictures.Jackpot, board.Width, board.Height));
    }

    public IEnumerator<Wait> Show(BigWinOrJackpot win)
    {
        Node.Active = true;
        try
        {
            WinBanner.PlayFanfare(this, win.IsJackpot);
            board.Get<Picture>().Name = win.IsJackpot ? Pictures.Jackpot : Pictures.BigWin;
            title.Text = win.IsJackpot ? WinBanner.JackpotTitle : WinBanner.BigWinTitle;
            amountCounter.Show(0, immediately: true);
            amountCounter.Node.DrawOffset = default;
            extraText.Text = "";
            bulbs.Active = HasRunningLights && win.IsJackpot;
            Shown?.Invoke(win.IsJackpot);
            Scrim?.Transparency = 0;
            Node.Transparency = 1;
            Node.AnimateTransparency(0, AnimationSeconds.FadeScrim);
            yield return MoveIn(board);
            foreach (Wait wait in win.CountUp.Run(amountCounter, win.Gold, CountUpSeconds))
            {
                yield return wait;
            }

            Scrim?.AnimateTransparency(FadedScrimTransparency, ScrimFadeSeconds);
            if (win.ExtraText != null)
            {
                yield return ExtraTextDelaySeconds;
                amountCounter.Node.ZoomTo(SmallAmountZoom, ShrinkAmountSeconds);
                float rise = 0.2f * amountCounter.Node.Get<Label>().FontSize;
                yield return amountCounter.Node.AnimateDrawOffset(new(0, rise), ShrinkAmountSeconds);
                extraText.Text = win.ExtraText;
                extraText.Node.ZoomFrom(0.5f, ShrinkAmountSeconds);
            }

            yield return Wait.Until(static () => false);
        }
        finally
        {
            Node.StopTweensInSubtree();
            if (IsActive)
            {
                Node.AnimateTransparency(1, AnimationSeconds.CloseWindow).Then(() => Node.Active = false);
            }
            else
            {
                Node.Active = false;
            }
        }
    }
}

/// <summary>A pile of coins along the bottom of the canvas, higher at the sides.</summary>
public sealed record CoinPile : Drawing
{
    private const int LayerCount = 4;
    private const float CentreHeight = 26, SideHeight = 110, CoinWidth = 84, FullWidth = Host.CanvasWidth;

    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        if (pictures.Load("effects/coin-1") is not { } flatCoin || pictures.Load("effects/coin-2") is not { } turnedCoin)
        {
            return;
        }

        canvas.Scale(width / FullWidth);
        height *= FullWidth / width;
        Random random = new(7); // a fixed seed, so that the pile always looks the same
        for (int layer = 0; layer < LayerCount; layer++)
        {
            for (float x = -20; x < FullWidth + 40; x += CoinWidth * 0.42f)
            {
                float sideFraction = MathF.Abs(x / FullWidth * 2 - 1);
                float pileHeight = CentreHeight + (SideHeight - CentreHeight) * sideFraction * sideFraction;
                float y = height - pileHeight * (1 - layer / (LayerCount - 1f)) + CoinWidth * 0.42f + random.NextSingle() * 12;
                DrawCoin(random.Next(4) == 0 ? turnedCoin : flatCoin, x + random.NextSingle() * 20, y, random.NextSingle() * 60 - 30);
            }
        }

        void DrawCoin(ArtLibrary.Artwork coin, float x, float y, float angle)
        {
            int saved = canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(angle);
            canvas.Scale(CoinWidth / coin.Bounds.Width);
            canvas.Translate(-coin.Bounds.MidX, -coin.Bounds.MidY);
            lock (coin.Picture)
            {
                canvas.DrawPicture(coin.Picture);
            }

            canvas.RestoreToCount(saved);
        }
    }
}
