using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A jackpot or a big win, as its board tells it.</summary>
/// <param name="Gold">Runs up from 0.</param>
/// <param name="IsJackpot">Otherwise it is a big win.</param>
/// <param name="Besides">What else the spin has brought, said after the Gold.</param>
/// <param name="Counted">Told when the sum stands there.</param>
public sealed record GreatWin(long Gold, bool IsJackpot, string? Besides, Action Counted)
{
    /// <summary>The player does not wait until it has run up.</summary>
    public bool IsHurried { get; set; }
}

/// <summary>Tells of a jackpot or a big win over the machine, until the next spin.</summary>
public sealed class WinBoard : Component
{
    private const double Drops = 0.5, Counts = 1.5, Read = 0.3, MakesRoom = 0.2, Clears = 0.5;
    private const float From = 5, Smaller = 0.66f, Below = 0.38f, SeenThrough = 0.35f;

    private Node board = null!, bulbs = null!;
    private Label title = null!, besides = null!;
    private CountUp sum = null!;

    /// <summary>The board's picture for each of the two.</summary>
    public required (string BigWin, string Jackpot) Pictures { get; init; }

    /// <summary>Brings the board to its place.</summary>
    public Func<Node, Tween> Comes { get; init; } = static board => board.LandFrom(From, Drops);

    /// <summary>The jackpot's board has a frame of bulbs, whose light runs round.</summary>
    public bool HasBulbs { get; init; }

    /// <summary>What darkens the screen, if nothing is seen through it: it lets the way back and the Gold shine through when the sum has been counted.</summary>
    public Node? Dark { get; init; }

    /// <summary>Moves what belongs to it alone: true for a jackpot.</summary>
    public Action<bool>? Shown { get; init; }

    /// <summary>Its node, hidden: light behind, then the board, then what falls in front.</summary>
    /// <param name="place">Of the board's picture.</param>
    /// <param name="title">Its first line; it counts from the board's corner.</param>
    /// <param name="behind">From back to front.</param>
    /// <param name="front">From back to front.</param>
    public Node Make(Box place, (TextPlace Place, TextStyle Style) title, (TextPlace Place, TextStyle Style) amount, Node[] behind, Node[] front)
    {
        board = Ui.Picture("board", place, Pictures.BigWin, null, false,
            new Node("bulbs", All, new RunningLights()).As(out bulbs),
            Ui.Text("title", title.Place.Inside, "", title.Style).As(out this.title),
            Ui.Text("sum", amount.Place.Inside, "", amount.Style).With(new CountUp { Seconds = Counts, Growth = 1.2f }.Out(out sum)),
            Ui.Text("besides", (amount.Place with { Baseline = amount.Place.Baseline + 0.12f * amount.Style.Size }).Inside, "", new(Below * amount.Style.Size, Weight.ExtraBold, Palette.Cream)).As(out besides));
        board.Add(new Cover()); // the marks of the lines lie under it
        return new Node("big win", On(0, 0, 1706, 812), this, new Clip()).With(behind).With(board).With(front).Hidden();
    }

    /// <summary>Has its pictures made before they are needed.</summary>
    public void Prepare()
    {
        Host.Pictures.Prepare(Node);
        Host.Pictures.Prepare((Pictures.Jackpot, board.Width, board.Height));
    }

    public IEnumerator<Wait> Show(GreatWin win)
    {
        Node.Active = true;
        try
        {
            WinBanner.PlayFanfare(this, win.IsJackpot);
            board.Get<Picture>().Name = win.IsJackpot ? Pictures.Jackpot : Pictures.BigWin;
            title.Text = win.IsJackpot ? WinBanner.Jackpot : WinBanner.BigWin;
            sum.Show(0, atOnce: true);
            (sum.Node.Lift, besides.Text) = (default, "");
            bulbs.Active = HasBulbs && win.IsJackpot;
            Shown?.Invoke(win.IsJackpot);
            Dark?.Veil = 0;
            Node.Veil = 1;
            Node.VeilTo(0, Motion.Scrim);
            yield return Comes(board);
            sum.Show(win.Gold);
            double stands = Host.Now + Counts;
            yield return Wait.Until(() => win.IsHurried || Host.Now >= stands);
            if (win.IsHurried)
            {
                sum.Show(win.Gold, atOnce: true);
            }

            win.Counted();
            Dark?.VeilTo(SeenThrough, Clears);
            if (win.Besides != null)
            {
                yield return Read;
                sum.Node.ZoomTo(Smaller, MakesRoom);
                yield return sum.Node.LiftTo(new(0, 0.2f * sum.Node.Get<Label>().FontSize), MakesRoom);
                besides.Text = win.Besides;
                besides.Node.ZoomFrom(0.5f, MakesRoom);
            }

            yield return Wait.Until(static () => false);
        }
        finally
        {
            Node.StopTweensBelow();
            if (IsOn)
            {
                Node.VeilTo(1, Motion.WindowCloses).Then(() => Node.Active = false);
            }
            else
            {
                Node.Active = false;
            }
        }
    }
}

/// <summary>Coins heaped up across the canvas, more of them at the sides.</summary>
public sealed record Hoard : Drawing
{
    private const int Layers = 4;
    private const float Middle = 26, Sides = 110, Coin = 84, Across = Host.CanvasWidth;

    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        if (tools.Art.Load("effects/coin-1") is not { } flat || tools.Art.Load("effects/coin-2") is not { } turned)
        {
            return;
        }

        canvas.Scale(width / Across);
        height *= Across / width;
        Random places = new(7); // always the same heap
        for (int layer = 0; layer < Layers; layer++)
        {
            for (float x = -20; x < Across + 40; x += Coin * 0.42f)
            {
                float side = MathF.Abs(x / Across * 2 - 1), high = Middle + (Sides - Middle) * side * side;
                float y = height - high * (1 - layer / (Layers - 1f)) + Coin * 0.42f + places.NextSingle() * 12;
                Put(places.Next(4) == 0 ? turned : flat, x + places.NextSingle() * 20, y, places.NextSingle() * 60 - 30);
            }
        }

        void Put(Art.Entry coin, float x, float y, float angle)
        {
            int saved = canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(angle);
            canvas.Scale(Coin / coin.Bounds.Width);
            canvas.Translate(-coin.Bounds.MidX, -coin.Bounds.MidY);
            lock (coin.Picture)
            {
                canvas.DrawPicture(coin.Picture);
            }

            canvas.RestoreToCount(saved);
        }
    }
}
