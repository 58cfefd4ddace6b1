using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// Shows the latest results. Each result is a coin with one red quarter for each red coin. A question mark stands for the next result.
/// </summary>
internal sealed class PastResults : Component
{
    private const int MaxResults = 20, ResultsPerRow = 10;
    private static readonly TextStyle captionStyle = new(19, FontWeight.SemiBold, Palette.SoftBlue) { BoldWeight = FontWeight.ExtraBold };
    private readonly List<int> results = [];
    private Label evenCountLabel = null!, oddCountLabel = null!;
    private Node coins = null!;

    public Node MakeNode()
    {
        Surface background = new(SKColor.Parse("#B80A0E2E"), 18) { Line = Palette.MutedBlue.Fade(0.45f) };
        return Ui.Surface("history", OnCanvas(228, 252, 462, 148), background, this,
            Ui.Text("even", TextPosition.Left(22, 33).InParent, "", captionStyle).AssignTo(out evenCountLabel),
            Ui.Text("odd", TextPosition.Right(440, 33).InParent, "", captionStyle).AssignTo(out oddCountLabel),
            Ui.Group("coins", FillParent).AssignTo(out coins));
    }

    /// <param name="redCoinCounts">Number of red coins in each match, oldest first.</param>
    public void Show(IEnumerable<int> redCoinCounts)
    {
        results.Clear();
        results.AddRange(redCoinCounts);
        RedrawCoins(isMatchRunning: true);
    }

    /// <summary>Replaces the question mark with a result.</summary>
    public void AddResult(int redCoinCount)
    {
        results.Add(redCoinCount);
        Node coin = RedrawCoins(isMatchRunning: false);
        coin.Scale = new(1.6f);
        coin.ScaleTo(1, 0.35).With(Ease.BackOut);
    }

    // Redraws the coins and the two counts, and returns the last coin. The question mark takes the place of one result.
    private Node RedrawCoins(bool isMatchRunning)
    {
        int[] visibleResults = [.. results.TakeLast(isMatchRunning ? MaxResults - 1 : MaxResults)];
        int oddCount = visibleResults.Count(static redCoinCount => redCoinCount % 2 != 0);
        evenCountLabel.Text = FormatCount("Chẵn", visibleResults.Length - oddCount, "#FF9C86");
        oddCountLabel.Text = FormatCount("Lẻ", oddCount, "#9FB4F4");
        coins.DestroyChildren();
        foreach (int redCoinCount in visibleResults)
        {
            PlaceCoin(Ui.Picture("coin", default, "xocdia/coin-white").With(new RedCoinQuarters(redCoinCount)), 22);
        }

        if (isMatchRunning)
        {
            PlaceCoin(Ui.Surface("running", default, new Surface(SKColor.Parse("#0A0E2E"), 99) { Line = Palette.Gold2, LineWidth = 2.5f },
                new Node("question", FillParent, new Label("?", new(18, FontWeight.ExtraBold, Palette.Gold2)))), 18);
        }

        return coins.Children[^1];

        void PlaceCoin(Node coin, float radius)
        {
            int index = coins.Children.Count;
            coin.Box = AroundPointInParent(37 + index % ResultsPerRow * 43, 67 + index / ResultsPerRow * 46, radius);
            coins.Add(coin);
        }
    }

    private static string FormatCount(string caption, int count, string colour) =>
        $"{caption} <size=21><color={colour}><b>{count}</b></color></size>";

    /// <summary>The red part of a coin: one quarter for each red coin, clockwise from the upper left.</summary>
    internal sealed class RedCoinQuarters(int redCoinCount) : DrawingView(new ArtDrawing("xocdia/coin-red"))
    {
        private SKPath? clipPath;
        private SKRect clipBox;

        protected override void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter)
        {
            if (redCoinCount <= 0)
            {
                return;
            }

            int saveCount = painter.Canvas.Save();
            if (redCoinCount < 4)
            {
                if (clipPath == null || clipBox != box)
                {
                    clipPath?.Dispose();
                    clipPath = MakeClipPath(box);
                    clipBox = box;
                }

                painter.Canvas.ClipPath(clipPath, antialias: true);
            }

            base.DrawRaster(painter, raster, box, alpha, filter);
            painter.Canvas.RestoreToCount(saveCount);
        }

        private SKPath MakeClipPath(SKRect box)
        {
            // The picture shows the coin slightly from the side, so the centre of its face is a little above the centre of the picture.
            float radius = 0.75f * box.Width;
            float centreY = box.Top + 0.46f * box.Height;
            using SKPathBuilder builder = new();
            builder.MoveTo(box.MidX, centreY);
            SKRect circleBox = new(box.MidX - radius, centreY - radius, box.MidX + radius, centreY + radius);
            builder.ArcTo(circleBox, 180, 90 * redCoinCount, false);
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
