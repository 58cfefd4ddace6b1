/*
 * Draws one bar for each die face, in the order of DieFace.All, which must match the order of the
 * counts in the reply. MakePanel builds the nodes and stores them in the fields that Show relies
 * on. OnEnable empties the chart, requests the counts and passes the reply to Show, which scales
 * the bars to the largest count.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>A bar chart that shows how often each face came up in the last hundred rounds.</summary>
internal sealed class FaceFrequencyChart : Component
{
    private const float MaxBarHeight = 250, BarBottom = 400;
    private readonly Node[] bars = new Node[DieFace.Count];
    private readonly Label[] countLabels = new Label[DieFace.Count];
    private LoadingIndicator loadingIndicator = null!;

    public static GamePanel MakePanel()
    {
        FaceFrequencyChart chart = new();
        Node board = new("board", InParent(0, 0, 788, 560), chart);
        for (int i = 0; i < DieFace.Count; i++)
        {
            float x = 94 + i * 120;
            // The count is a child of its bar, so it moves with the bar's top edge when Show
            // changes the height.
            board.Add(Ui.Surface("bar" + i, InParent(x - 30, BarBottom - MaxBarHeight, 60, MaxBarHeight), new Surface(Palette.GoldFace, 12),
                Ui.Text("times", TextPosition.Centre(30, -12).InParent, "", new(28, FontWeight.ExtraBold, Palette.GoldText))
                    .AssignTo(out chart.countLabels[i]))
                .AssignTo(out chart.bars[i]));
            board.Add(Ui.Picture("face", AroundPointInParent(x, BarBottom + 56, 44), "feast/icon-" + DieFace.All[i].PictureName));
            board.Add(Ui.Text("name", TextPosition.Centre(x, BarBottom + 130).InParent, DieFace.All[i].Name,
                new(21, FontWeight.Bold, SKColors.White)));
        }

        board.Add(LoadingIndicator.MakeNode(AroundPointInParent(394, BarBottom - MaxBarHeight / 2, 30))
            .AssignTo(out chart.loadingIndicator));
        return new("hundred rounds", "chart", "100 phiên gần đây", board) { Height = 580 };
    }

    protected override void OnEnable()
    {
        // An empty list hides the bars, so no earlier counts are visible during loading.
        Show([]);
        this.LoadList(loadingIndicator, new("BAUCUA.REPORT"), reply =>
            Show(reply.ReadList(reply.ReadInt(), static count => count.ReadInt())));
    }

    // If the server sends more numbers than there are faces, the additional ones are ignored.
    private void Show(IReadOnlyList<int> counts)
    {
        // Max would throw on an empty list without DefaultIfEmpty. The minimum of 1 prevents a
        // division by zero below.
        int maxCount = Math.Max(1, counts.Take(DieFace.Count).DefaultIfEmpty().Max());
        for (int i = 0; i < DieFace.Count; i++)
        {
            int count = i < counts.Count ? Math.Max(0, counts[i]) : 0;
            // A count of 0 still gets a stub 12 high. If the largest count is 20, a count of 10
            // gives 12 + 238 * 10 / 20 = 131.
            float height = 12 + (MaxBarHeight - 12) * count / maxCount;
            bars[i].Active = i < counts.Count;
            bars[i].Box = InParent(bars[i].Box.X, BarBottom - height, 60, height);
            countLabels[i].Text = i < counts.Count ? $"{counts[i]}" : "";
        }
    }
}
