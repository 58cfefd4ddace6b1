using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The latest results as coins, red as far as coins were red, and last the match that runs.</summary>
internal sealed class PastResults : Component
{
    private const int MaxResults = 20, ResultsPerRow = 10;
    private static readonly TextStyle caption = new(19, FontWeight.SemiBold, Palette.SoftBlue) { BoldWeight = FontWeight.ExtraBold };
    private readonly List<int> results = [];
    private Label even = null!, odd = null!;
    private Node coins = null!;

    public static Node Make()
    {
        PastResults past = new();
        return Ui.Surface("history", On(228, 252, 462, 148), new Surface(SKColor.Parse("#B80A0E2E"), 18) { Line = Palette.MutedBlue.Fade(0.45f) }, past,
            Ui.Text("even", TextPosition.Left(22, 33).InParent, "", caption).AssignTo(out past.even),
            Ui.Text("odd", TextPosition.Right(440, 33).InParent, "", caption).AssignTo(out past.odd),
            Ui.Group("coins", FillParent).AssignTo(out past.coins));
    }

    /// <param name="redCounts">How many coins were red, oldest first.</param>
    public void Show(IEnumerable<int> redCounts)
    {
        results.Clear();
        results.AddRange(redCounts);
        Draw(hasRunningMatch: true);
    }

    /// <summary>The match that runs has its result.</summary>
    public void AddResult(int redCount)
    {
        results.Add(redCount);
        Node coin = Draw(hasRunningMatch: false);
        coin.Scale = new(1.6f);
        coin.ScaleTo(1, 0.35).With(Ease.BackOut);
    }

    // Twenty have room, and what is counted is what is seen; the running match takes the place of the oldest.
    private Node Draw(bool hasRunningMatch)
    {
        int[] shown = [.. results.TakeLast(hasRunningMatch ? MaxResults - 1 : MaxResults)];
        int odds = shown.Count(static reds => reds % 2 != 0);
        even.Text = FormatCount("Chẵn", shown.Length - odds, "#FF9C86");
        odd.Text = FormatCount("Lẻ", odds, "#9FB4F4");
        coins.DestroyChildren();
        foreach (int reds in shown)
        {
            PlaceCoin(Ui.Picture("coin", default, "xocdia/coin-white").With(new RedCoinPart(reds)), 22);
        }

        if (hasRunningMatch)
        {
            PlaceCoin(Ui.Surface("running", default, new Surface(SKColor.Parse("#0A0E2E"), 99) { Line = Palette.Gold2, LineWidth = 2.5f },
                new Node("question", FillParent, new Label("?", new(18, FontWeight.ExtraBold, Palette.Gold2)))), 18);
        }

        return coins.Children[^1];

        void PlaceCoin(Node coin, float radius)
        {
            int place = coins.Children.Count;
            coin.Box = AroundPointInParent(37 + place % ResultsPerRow * 43, 67 + place / ResultsPerRow * 46, radius);
            coins.Add(coin);
        }
    }

    private static string FormatCount(string side, int count, string colour) => $"{side} <size=21><color={colour}><b>{count}</b></color></size>";

    /// <summary>A quarter of the coin for each red one, from the upper left on clockwise.</summary>
    private sealed class RedCoinPart(int redCount) : DrawingView(new ArtDrawing("xocdia/coin-red"))
    {
        private SKPath? clipPath;
        private SKRect clipBox;

        protected override void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter)
        {
            if (redCount <= 0)
            {
                return;
            }

            int saved = painter.Canvas.Save();
            if (redCount < 4)
            {
                if (clipPath == null || clipBox != box)
                {
                    clipPath?.Dispose();
                    (clipPath, clipBox) = (MakeClipPath(box), box);
                }

                painter.Canvas.ClipPath(clipPath, antialias: true);
            }

            base.DrawRaster(painter, raster, box, alpha, filter);
            painter.Canvas.RestoreToCount(saved);
        }

        private SKPath MakeClipPath(SKRect box)
        {
            // The faces meet a little above the middle: the coin is seen from the side.
            float reach = 0.75f * box.Width, middle = box.Top + 0.46f * box.Height;
            using SKPathBuilder builder = new();
            builder.MoveTo(box.MidX, middle);
            builder.ArcTo(new SKRect(box.MidX - reach, middle - reach, box.MidX + reach, middle + reach), 180, 90 * redCount, false);
            builder.Close();
            return builder.Detach();
        }

        protected override void OnDestroyed()
        {
            base.OnDestroyed();
            clipPath?.Dispose();
        }
    }
}
