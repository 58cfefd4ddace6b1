using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

internal static class JourneyLook
{
    /// <summary>The pictures of the symbols, from the least to the most valuable.</summary>
    public static readonly string[] SymbolPictures =
    [
        "journey/symbol-1-lotus", "journey/symbol-2-peach", "journey/symbol-3-gourd", "journey/symbol-4-fan", "journey/symbol-5-scroll",
        "journey/symbol-6-horse", "journey/symbol-7-pig", "journey/symbol-8-monk", "journey/symbol-9-monkey-king",
    ];

    public static readonly string[] ConfettiPictures =
    [
        .. new[] { "strip-jade", "square-red", "star-pink", "curl-gold", "strip-violet", "square-blue", "triangle-gold", "curl-red" }
            .Select(static piece => "effects/confetti-" + piece),
    ];

    private static readonly Box MonkeyKingBox = OnCanvas(2, 272, 280, 336);

    private static readonly LineColours lineColours = new([.. new[]
    {
        "#2F9BFF", "#17B978", "#FF8A1E", "#9A5CF0", "#12B8C8", "#FF5FA2", "#8CC32A", "#FF4A3A", "#F0B000", "#C83BDC",
        "#5A74F8", "#0FA07A", "#E86A1A", "#7A44E0", "#0A94BC", "#E0407E", "#6AAA14", "#D0283A", "#B88400", "#A02CBC",
    }.Select(SKColor.Parse)]);

    private static ReelSettings MakeReelSettings(FishGameControllUI game) => new()
    {
        Reels = SlotLook.MakeReels(),
        StopDelaySeconds = SlotLook.StopDelaySeconds,
        SymbolKindCount = SymbolPictures.Length,
        GetSymbolDrawing = static symbol => new ArtDrawing(SymbolPictures[symbol]),
        WinningCellBackground = new GoldCellBackground(),
        IsBigWinPossible = symbols => PayLines.CanCompleteLine(symbols, game.Offer.JackpotSymbol),
        AreLinesBehindSymbols = true,
        MakeLine = static (points, colour) => WinLineLook.MakeNode(points, colour, 9),
    };

    public static Node MakeNode(SavedFreeSpins savedFreeSpins)
    {
        FishGameControllUI game = new(savedFreeSpins);
        NightEffect night = new();
        game.night = night;
        Surface machineGlow = new(SKColors.Transparent, 46) { Glow = (Palette.Gold2.Fade(0.7f), 16) };
        Node screen = SlotLook.MakeNode(game, new()
        {
            Name = JourneyGame.Info.Id,
            Background =
            [
                Ui.Picture("sky", FillParent, "journey/background"),
                Ui.Picture("night", FillParent, "journey/background-free").Hidden().AssignTo(out night.sky),
                Ui.Surface("glow", OnCanvas(270, 150, 1166, 606), machineGlow).Hidden().AssignTo(out night.glow),
                Ui.Picture("tree", OnCanvas(1424, 158, 290, 660), "journey/peach-tree"),
                MonkeyKingFigure.MakeNode(MonkeyKingBox, out game.king),
                FreeSpinBadge.MakeNode(game.Stake),
            ],
            Cabinet = [Ui.Picture("cabinet", OnCanvas(276, 156, 1154, 594), "journey/cabinet")],
            Ornaments =
            [
                .. MakeCorners(),
                Ui.Group("lamps", FillParent,
                    Ui.Picture("even", OnCanvas(276, 156, 1154, 594), "journey/lights-1").AssignTo(out night.evenLamps),
                    Ui.Picture("odd", OnCanvas(276, 156, 1154, 594), "journey/lights-2").Hidden().AssignTo(out night.oddLamps)).Hidden(),
            ],
            Reels = MakeReelSettings(game),
            LineColours = lineColours,
            JackpotBoard =
            [
                Ui.Surface("plate", OnCanvas(520, 0, 666, 134), new JackpotBackground("#B5252E #6A0C1E")),
                MakeLantern(461),
                MakeLantern(1245),
            ],
            Overlays = [MakeWinBoard(game)],
            Panels =
            [
                SlotPanel.MakeHistoryPanel(game.Key),
                PrizeGuide.MakePanel(game, SymbolPictures, lineColours, ("#C9302F", "#8E1422", "#5E0A1C"), SKColor.Parse("#FF9A5A")),
                SlotPanel.MakeBestWinsPanel(
                    JourneyGame.CommandPrefix + ".GLORY_BOARD", PeekingMonkeyKing.MakeNode(InParent(259, -152, 270, 135))),
            ],
        });
        night.reels = game.Reels;
        return screen.With(night);
    }

    // The four corners of the slot machine show the same picture, rotated.
    private static IEnumerable<Node> MakeCorners()
    {
        (float X, float Y)[] centres = [(387.6f, 205.6f), (1318.4f, 205.6f), (1318.4f, 700.4f), (387.6f, 700.4f)];
        return centres.Select(static (centre, i) =>
        {
            Node corner = Ui.Picture("corner", AroundPointOnCanvas(centre.X, centre.Y, 29.4f), "journey/corner");
            corner.Rotation = -90 * i;
            return corner;
        });
    }

    private static Node MakeLantern(float centreX) =>
        Ui.Surface("lantern", OnCanvas(centreX - 50, 0, 100, 140), new LanternDrawing("#FF8A50 #E2342C@48 #9A1420"));

    private static Node MakeWinBoard(FishGameControllUI game)
    {
        Node peekingKing = Ui.Picture("king", OnCanvas(718, 160, 270, 135), "journey/king-peeks");
        Node cheeringKing = Ui.Picture("king", MonkeyKingBox, "journey/king-cheers");
        Node shade = new("shade", FillParent, new ColourFill(SKColor.Parse("#2A0620")));
        Node coinPile = new("hoard", OnCanvas(0, 692, 1706, 120), new DrawingView(new CoinPile()));
        game.winBoard = new()
        {
            Pictures = ("journey/banner-big-win", "journey/banner-jackpot"),
            HasRunningLights = true,
            Scrim = shade,
            Shown = Show,
        };
        string[] coinPictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/coin-4"];
        return game.winBoard.MakeNode(OnCanvas(295, 144, 1116, 521),
            (Centre(558, 289, 700), new TextStyle(77, FontWeight.ExtraBold, Palette.GoldText).WithOutline(13, Palette.Red4)),
            (Centre(558, 403, 694), new TextStyle(88, FontWeight.ExtraBold, Palette.GoldText)),
            nodesBehind:
            [
                shade,
                new("red light", AroundPointOnCanvas(853, 404, 1000), new DrawingView(new LightDisc(SKColor.Parse("#B3A3131F")))),
                new("rays", AroundPointOnCanvas(853, 414, 950), new LightRays(Palette.Gold2) { RotationSeconds = 40 }),
                Ui.Picture("light", AroundPointOnCanvas(853, 400, 650), "effects/glow-disc").WithAlpha(0.9f),
                peekingKing,
                cheeringKing,
                Fireworks.MakeNode((190, 230, 330), (1522, 214, 300), (1590, 590, 230), (118, 590, 210)),
            ],
            nodesInFront:
            [
                new("confetti", FillParent,
                    new FallingPictures(ConfettiPictures) { Count = 26, PictureWidth = (32, 54), HorizontalGap = (340, 1366) }),
                new("coins", FillParent,
                    new FallingPictures(coinPictures) { Count = 12, PictureWidth = (70, 112), HorizontalGap = (340, 1366) }),
                coinPile,
            ]);

        // The pile of coins rises while the amount counts up.
        void Show(bool isJackpot)
        {
            const double BoardDropSeconds = 0.5, CountUpSeconds = 1.5;
            peekingKing.Active = isJackpot;
            cheeringKing.Active = !isJackpot;
            coinPile.DrawOffset = new(0, -coinPile.Height);
            coinPile.AnimateDrawOffset(default, CountUpSeconds).With(delay: BoardDropSeconds);
        }
    }
}
