/*
 * Shows a set of slot reels on its own, without a game or a server. ShowSpin builds five reels in
 * a window, spins them, hands over the final symbols and waits; if the reels have stopped by then,
 * it also draws the winning lines.
 */
using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Screens;

/// <summary>Slot reels with all their features: several rows, reels of different sizes, and lines over the winning symbols.</summary>
internal static class ReelsGallery
{
    private static readonly string[] fruitNames = ["banana", "coconut", "dragon-fruit", "durian", "mangosteen", "orange", "pineapple", "watermelon"];

    public static readonly GalleryEntry[] Entries =
    [
        new("reels", static client => ShowSpin(client.Host, 3.2)),
        new("film-reels", static client => ShowSpin(client.Host, 0.9), Film: new(1.35, OnCanvas(353, 114, 1000, 600))),
    ];

    /// <summary>
    /// The wait decides what is seen. At 0.9 no reel has reached its stop delay of at least 1
    /// second, so the film catches them stopping; 3.2 lies well past the longest delay of 1.8.
    /// </summary>
    private static void ShowSpin(TestHost host, double waitSeconds)
    {
        ReelSettings settings = new()
        {
            Reels =
            [
                .. Enumerable.Range(0, 3).Select(static reel => new Reel(InParent(244 + 176 * reel, 136, 160, 396), SymbolWidth: 114, RowCount: 3)),
                new(InParent(84, 196, 110, 276), SymbolWidth: 80, RowCount: 3),
                new(InParent(806, 196, 110, 276), SymbolWidth: 80, RowCount: 3),
            ],
            SymbolKindCount = fruitNames.Length,
            GetSymbolDrawing = static fruit => new ArtDrawing("fruits/" + fruitNames[fruit]),
            GetWinningSymbolDrawing = static fruit => new ArtDrawing($"fruits/{fruitNames[fruit]}-win"),
            WinningCellBackground = new GoldCellBackground(),
            StopDelaySeconds = [1, 1.2, 1.4, 1.6, 1.8],
        };
        host.Show(new Node("window", OnCanvas(353, 114, 1000, 600), new DrawingView(new Surface("#5E1230 #2A0818", 34)),
            new Node("paper", FillParent, [.. settings.Reels.Select(static reel => Ui.Surface("reel", reel.VisibleArea, new Surface("#C9A56A #FFFBEF@30 #FFFBEF@70 #C9A56A", 10)))]),
            ReelSet.MakeNode(FillParent, settings, out ReelSet reels)));
        reels.Spin();
        host.Advance(0.3);
        // Three symbols for each reel, in the order of Reels, so the two small outer reels come
        // last. Values are indexes into fruitNames, 0 to 7.
        reels.Stop([0, 7, 3, 1, 7, 5, 2, 7, 4, 0, 1, 2, 3, 4, 5]);
        host.AdvanceUntil(() => reels.IsStopped || host.Now > waitSeconds, maxSeconds: 5);
        if (reels.IsStopped)
        {
            // Cells count down each reel in turn: 1, 4 and 7 are the middle row of the three large
            // reels, where symbol 7 stands three times.
            reels.ShowLines([new([1, 4, 7], WinLine.DefaultColours[0]), new([0, 4, 8], WinLine.DefaultColours[1]) { StartPoint = new(220, 100), WinningCells = [0, 4] }]);
            host.Advance(0.5);
        }
    }
}
