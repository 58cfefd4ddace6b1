/*
 * Assembles the screen of the journey slot. MakeNode creates the game first and then hands
 * SlotLook the pictures, reels, boards and panels, taking several nodes from objects that the game
 * owns. Its night effect supplies background and lamps and is itself attached to the finished
 * node, so these must come from the same game. The reels and the prize guide share the symbol
 * pictures, which keeps them in step.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Journey;

internal static class JourneyLook
{
    /// <summary>The pictures of the symbols, from the least to the most valuable.</summary>
    private static readonly string[] symbolPictures =
    [
        "journey/symbol-1-lotus", "journey/symbol-2-peach", "journey/symbol-3-gourd", "journey/symbol-4-fan", "journey/symbol-5-scroll",
        "journey/symbol-6-horse", "journey/symbol-7-pig", "journey/symbol-8-monk", "journey/symbol-9-monkey-king",
    ];

    /// <summary>
    /// Also used by JourneyWinBoard for its cheering king, so that he appears exactly where the
    /// king beside the reels stands.
    /// </summary>
    public static readonly Box MonkeyKingBox = OnCanvas(2, 272, 280, 336);

    private static readonly LineColours lineColours = new([.. new[]
    {
        "#2F9BFF", "#17B978", "#FF8A1E", "#9A5CF0", "#12B8C8", "#FF5FA2", "#8CC32A", "#FF4A3A", "#F0B000", "#C83BDC",
        "#5A74F8", "#0FA07A", "#E86A1A", "#7A44E0", "#0A94BC", "#E0407E", "#6AAA14", "#D0283A", "#B88400", "#A02CBC",
    }.Select(SKColor.Parse)]);

    /// <summary>
    /// A symbol number is a zero-based index into symbolPictures: 0 is the lotus and 8 the monkey
    /// king, so reordering the array changes what a number shows. The jackpot symbol is read from
    /// game.Offer at the time of the check, not when the settings are made.
    /// </summary>
    private static ReelSettings MakeReelSettings(FishGameControllUI game) => new()
    {
        Reels = SlotLook.MakeReels(),
        StopDelaySeconds = SlotLook.StopDelaySeconds,
        SymbolKindCount = symbolPictures.Length,
        GetSymbolDrawing = static symbol => new ArtDrawing(symbolPictures[symbol]),
        WinningCellBackground = new GoldCellBackground(),
        IsBigWinPossible = symbols => PayLines.CanCompleteLine(symbols, game.Offer.JackpotSymbol),
        AreLinesBehindSymbols = true,
        MakeLine = static (points, colour) => WinLineLook.MakeNode(points, colour, 9),
    };

    public static Node MakeNode(SavedFreeSpins savedFreeSpins)
    {
        FishGameControllUI game = new(savedFreeSpins);
        return SlotLook.MakeNode(game, new()
        {
            Name = JourneyGame.Info.Id,
            Background =
            [
                Ui.Picture("sky", FillParent, "journey/background"),
                .. game.Night.MakeBackground(),
                Ui.Picture("tree", OnCanvas(1424, 158, 290, 660), "journey/peach-tree"),
                game.King.MakeNode(MonkeyKingBox),
                FreeSpinBadge.MakeNode(game.Stake),
            ],
            Cabinet = [Ui.Picture("cabinet", OnCanvas(276, 156, 1154, 594), "journey/cabinet")],
            Ornaments = [.. MakeCorners(), game.Night.MakeLamps()],
            Reels = MakeReelSettings(game),
            LineColours = lineColours,
            JackpotBoard =
            [
                Ui.Surface("plate", OnCanvas(520, 0, 666, 134), new JackpotBackground("#B5252E #6A0C1E")),
                MakeLantern(461),
                MakeLantern(1245),
            ],
            Overlays = [game.WinBoard.MakeNode()],
            Panels =
            [
                SlotPanel.MakeHistoryPanel(game.Key),
                PrizeGuide.MakePanel(game, symbolPictures, lineColours, ("#C9302F", "#8E1422", "#5E0A1C"), SKColor.Parse("#FF9A5A")),
                SlotPanel.MakeBestWinsPanel(
                    JourneyGame.CommandPrefix + ".GLORY_BOARD", PeekingMonkeyKing.MakeNode(InParent(259, -152, 270, 135))),
            ],
        }).With(game.Night);
    }

    // The four corners of the slot machine show the same picture, rotated.
    private static IEnumerable<Node> MakeCorners()
    {
        (float X, float Y)[] centres = [(387.6f, 205.6f), (1318.4f, 205.6f), (1318.4f, 700.4f), (387.6f, 700.4f)];
        // The centres run clockwise from the top left, and corner i is turned by -90 * i, so the
        // third, at the bottom right, gets -180. Their order therefore has to stay. The query
        // builds new nodes whenever it is enumerated; MakeNode does so once.
        return centres.Select(static (centre, i) =>
        {
            Node corner = Ui.Picture("corner", AroundPointOnCanvas(centre.X, centre.Y, 29.4f), "journey/corner");
            corner.Rotation = -90 * i;
            return corner;
        });
    }

    /// <summary>
    /// Half the width of 100 is taken off, so a centre of 461 puts the left edge at 411.
    /// </summary>
    private static Node MakeLantern(float centreX) =>
        Ui.Surface("lantern", OnCanvas(centreX - 50, 0, 100, 140), new LanternDrawing("#FF8A50 #E2342C@48 #9A1420"));
}
