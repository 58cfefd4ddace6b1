using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A jackpot or a big win, as its board tells it.</summary>
/// <param name="Gold">Runs up from 0.</param>
/// <param name="IsJackpot">Otherwise it is a big win.</param>
/// <param name="ExtraText">What else the spin has brought, said after the Gold.</param>
/// <param name="CountUpFinished">Told when the sum stands there.</param>
public sealed record GreatWin(long Gold, bool IsJackpot, string? ExtraText, Action CountUpFinished)
{
    /// <summary>The player does not wait until it has run up.</summary>
    public bool SkipsCountUp { get; set; }
}

/// <summary>Tells of a jackpot or a big win over the machine, until the next spin.</summary>
public sealed class WinBoard : Component
{
    private const double DropSeconds = 0.5, CountSeconds = 1.5, ReadingSeconds = 0.3, ShrinkAmountSeconds = 0.2, ScrimFadeSeconds = 0.5;
    private const float StartZoom = 5, SmallAmountZoom = 0.66f, ExtraTextScale = 0.38f, FadedScrimTransparency = 0.35f;

    private Node board = null!, bulbs = null!;
    private Label title = null!, extraText = null!;
    private CountUp amountCounter = null!;

    /// <summary>The board's picture for each of the two.</summary>
    public required (string BigWin, string Jackpot) Pictures { get; init; }

    /// <summary>Brings the board to its place.</summary>
    public Func<Node, Tween> MoveIn { get; init; } = static board => board.DropFromZoom(StartZoom, DropSeconds);

    /// <summary>The jackpot's board has a frame of bulbs, whose light runs round.</summary>
    public bool HasBulbs { get; init; }

    /// <summary>What darkens the screen, if nothing is seen through it: it lets the way back and the Gold shine through when the sum has been counted.</summary>
    public Node? Scrim { get; init; }

    /// <summary>Moves what belongs to it alone: true for a jackpot.</summary>
    public Action<bool>? Shown { get; init; }

    /// <summary>Its node, hidden: light behind, then the board, then what falls in front.</summary>
    /// <param name="box">Of the board's picture.</param>
    /// <param name="title">Its first line; it counts from the board's corner.</param>
    /// <param name="nodesBehind">From back to front.</param>
    /// <param name="nodesInFront">From back to front.</param>
    public Node Make(Box box, (TextPosition Place, TextStyle Style) title, (TextPosition Place, TextStyle Style) amount, Node[] nodesBehind, Node[] nodesInFront)
    {
        board = Ui.Picture("board", box, Pictures.BigWin, null, false,
            new Node("bulbs", FillParent, new RunningLights()).AssignTo(out bulbs),
            Ui.Text("title", title.Place.InParent, "", title.Style).AssignTo(out this.title),
            Ui.Text("sum", amount.Place.InParent, "", amount.Style).With(new CountUp { Seconds = CountSeconds, ZoomFactor = 1.2f }.AssignTo(out amountCounter)),
            Ui.Text("besides", (amount.Place with { Baseline = amount.Place.Baseline + 0.12f * amount.Style.Size }).InParent, "", new(ExtraTextScale * amount.Style.Size, FontWeight.ExtraBold, Palette.Cream)).AssignTo(out extraText));
        board.Add(new InputBlocker()); // the marks of the lines lie under it
        return new Node("big win", On(0, 0, 1706, 812), this, new ClipMask()).With(nodesBehind).With(board).With(nodesInFront).Hidden();
    }

    /// <summary>Has its pictures made before they are needed.</summary>
    public void PreparePictures()
    {
        Host.Pictures.Preload(Node);
        Host.Pictures.Preload((Pictures.Jackpot, board.Width, board.Height));
    }

    public IEnumerator<Wait> Show(GreatWin win)
    {
        Node.Active = true;
        try
        {
            WinBanner.PlayFanfare(this, win.IsJackpot);
            board.Get<Picture>().Name = win.IsJackpot ? Pictures.Jackpot : Pictures.BigWin;
            title.Text = win.IsJackpot ? WinBanner.JackpotTitle : WinBanner.BigWinTitle;
            amountCounter.Show(0, immediately: true);
            (amountCounter.Node.DrawOffset, extraText.Text) = (default, "");
            bulbs.Active = HasBulbs && win.IsJackpot;
            Shown?.Invoke(win.IsJackpot);
            Scrim?.Transparency = 0;
            Node.Transparency = 1;
            Node.TransparencyTo(0, AnimationSeconds.Scrim);
            yield return MoveIn(board);
            amountCounter.Show(win.Gold);
            double stands = Host.Now + CountSeconds;
            yield return Wait.Until(() => win.SkipsCountUp || Host.Now >= stands);
            if (win.SkipsCountUp)
            {
                amountCounter.Show(win.Gold, immediately: true);
            }

            win.CountUpFinished();
            Scrim?.TransparencyTo(FadedScrimTransparency, ScrimFadeSeconds);
            if (win.ExtraText != null)
            {
                yield return ReadingSeconds;
                amountCounter.Node.ZoomTo(SmallAmountZoom, ShrinkAmountSeconds);
                yield return amountCounter.Node.OffsetTo(new(0, 0.2f * amountCounter.Node.Get<Label>().FontSize), ShrinkAmountSeconds);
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
                Node.TransparencyTo(1, AnimationSeconds.WindowCloses).Then(() => Node.Active = false);
            }
            else
            {
                Node.Active = false;
            }
        }
    }
}

/// <summary>Coins heaped up across the canvas, more of them at the sides.</summary>
public sealed record CoinPile : Drawing
{
    private const int LayerCount = 4;
    private const float CentreHeight = 26, SideHeight = 110, CoinWidth = 84, FullWidth = Host.CanvasWidth;

    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        if (tools.Art.Load("effects/coin-1") is not { } flat || tools.Art.Load("effects/coin-2") is not { } turned)
        {
            return;
        }

        canvas.Scale(width / FullWidth);
        height *= FullWidth / width;
        Random places = new(7); // always the same heap
        for (int layer = 0; layer < LayerCount; layer++)
        {
            for (float x = -20; x < FullWidth + 40; x += CoinWidth * 0.42f)
            {
                float side = MathF.Abs(x / FullWidth * 2 - 1), high = CentreHeight + (SideHeight - CentreHeight) * side * side;
                float y = height - high * (1 - layer / (LayerCount - 1f)) + CoinWidth * 0.42f + places.NextSingle() * 12;
                DrawCoin(places.Next(4) == 0 ? turned : flat, x + places.NextSingle() * 20, y, places.NextSingle() * 60 - 30);
            }
        }

        void DrawCoin(ArtLibrary.Entry coin, float x, float y, float angle)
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
