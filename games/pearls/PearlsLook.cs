using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

internal static class PearlsLook
{
    /// <summary>The pictures of the symbols, from the least to the most valuable.</summary>
    public static readonly string[] SymbolPictures =
    [
        .. new[] { "radish", "cloud", "boy", "turtle", "pearl-one-moon", "pearl-two-moons", "pearl-three-moons", "pearl-four-moons", "dragon" }
            .Select(static (name, i) => $"pearls/symbol-{i + 1}-{name}"),
    ];

    private static readonly string[] confettiPictures =
    [
        .. new[] { "strip-jade", "square-red", "star-pink", "curl-gold", "strip-violet", "square-blue", "triangle-gold", "curl-red" }
            .Select(static piece => "effects/confetti-" + piece),
    ];

    private static readonly string[] coinPictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/coin-4"];

    private static readonly LineColours lines = new([.. new[]
    {
        "#12B4E8", "#FF7A2E", "#2CC48F", "#B264FF", "#FFA81E", "#FF5A5A", "#3F7BFF", "#8CC32A", "#F04FC0", "#19C9C0",
        "#FF8A5A", "#FF4F96", "#5A74F8", "#17B978", "#E0407E", "#D09A00", "#22C4FF", "#D04BE0", "#FF4A3A", "#7A5CFF",
    }.Select(SKColor.Parse)])
    {
        MarkFill = "#4FC0D6 #0C5480",
        MarkRimColour = SKColor.Parse("#D8FFF8"),
        NumberStyle = new TextStyle(20, FontWeight.ExtraBold, SKColors.White).WithOutline(4, "#06304C"),
    };

    public static Node MakeNode()
    {
        BirdControl game = new();
        Node picker = BirdBetPick.MakeNode(game, out Action openPicker);
        Surface newsBackground = new("#CC04142C", 99) { Line = "#E8D8FF #9FE8E0@40 #FFD8F0@70 #8FD0FF" };
        Node newsTicker = NewsTicker.MakeNode(OnCanvas(395, 758, 916, 44), newsBackground, new(20, FontWeight.SemiBold, Palette.SoftBlue));
        Node screen = MakeNode(game, static _ => "Quay miễn phí", design => design with
        {
            JackpotBoard = [.. design.JackpotBoard, TrialSwitch.MakeNode(game), PlayerBadge.MakeNode()],
            Cabinet = [.. design.Cabinet, newsTicker],
            Overlays = [.. design.Overlays, picker],
            OpenBetPicker = openPicker,
            Buttons = [("chat", () => game.Host.Get<IChat>().openChatBox(ChatChannel.General))],
        });
        game.lake.NewsTicker = newsTicker;
        return screen;
    }

    /// <summary>Creates the lake, the dragon and the machine, which both layouts of the game have in common.</summary>
    /// <param name="game">The game's component.</param>
    /// <param name="getFreeSpinCaption">Returns the text for a number of remaining free spins.</param>
    /// <param name="addLayoutParts">Adds the parts that only one of the layouts has.</param>
    public static Node MakeNode(BirdControl game, Func<int, string> getFreeSpinCaption, Func<SlotDesign, SlotDesign> addLayoutParts)
    {
        LakeScenery lake = new(game.Stake);
        game.lake = lake;
        Popup eggGuide = null!;
        Node screen = SlotLook.MakeNode(game, addLayoutParts(new()
        {
            Name = PearlsGame.Info.Id,
            Background = [lake.MakeBackground(), DragonFigure.MakeNode(out game.dragon), lake.MakeRipples()],
            Cabinet = [Ui.Surface("paper", OnCanvas(359, 179, 988, 548), new ReelBackground())],
            NodesBehindWinningSymbols = [Ui.Picture("cabinet", OnCanvas(276, 156, 1154, 594), "pearls/cabinet")],
            Ornaments = [lake.MakeBubbles()],
            Reels = new()
            {
                Reels = SlotLook.MakeReels(),
                StopDelaySeconds = SlotLook.StopDelaySeconds,
                SymbolKindCount = SymbolPictures.Length,
                GetSymbolDrawing = static symbol => new ArtDrawing(SymbolPictures[symbol]),
                WinningCellBackground = new GoldCellBackground(),
                MakeLine = (points, colour) => PearlWinLine.MakeNode(game.Reels, points, colour),
            },
            LineColours = lines,
            WinSound = "win_1",
            SingleLineShownSeconds = 2,
            JackpotBoard = [lake.MakeLights(), Ui.Picture("plate", OnCanvas(520, 0, 666, 146), "pearls/pot")],
            WinTotal = MakeWinTotal(),
            LineSelectionBackground = new DarkWindowBlindDrawing(),
            Overlays = [MakeBigWinBoard(game), MakeJackpotWinBoard(game)],
            Panels =
            [
                PearlPanels.MakeHistoryPanel(game.Key),
                PearlsPrizeGuide.MakePanel(game, () => eggGuide.Open()),
                PearlPanels.MakeBestWinsPanel(),
            ],
        }));
        screen.Add(EggGuide.MakeNode(game, out eggGuide));

        // The pearls belong to the control bar, because they overlap its upper edge.
        screen.Find("strip")!.Add(FreeSpinPearls.MakeNode(game.Stake, getFreeSpinCaption));
        lake.FloatingParts = [screen.Find("machine")!, screen.Find("dragon")!, screen.Find("lights")!];
        return screen;
    }

    private static Node MakeWinTotal()
    {
        SKColor white = SKColors.White.Fade(0.7f);
        Surface glow = new(white.Fade(0), 60) { Glow = (white, 40) };
        TextStyle textStyle = new TextStyle(80, FontWeight.ExtraBold, Palette.GoldText).WithOutline(14, "#04203C");
        return Ui.Surface("sum", OnCanvas(643, 236, 420, 124), glow, new TitleAutoWidth { ExtraWidth = 60, MinWidth = 420 },
            new Node("title", FillParent,
                new Label("", textStyle) { MaxWidth = 900 },
                new CountUp { FormatAmount = static gold => $"+{gold:N0}" }));
    }

    private static Node MakeBigWinBoard(BirdControl game)
    {
        game.bigWinBoard = new() { Pictures = ("pearls/banner-big-win", "pearls/banner-jackpot") };
        return game.bigWinBoard.MakeNode(OnCanvas(295, 144, 1116, 521),
            (Centre(558, 289, 700), new TextStyle(77, FontWeight.ExtraBold, Palette.GoldText).WithOutline(13, "#0A2658")),
            (Centre(558, 403, 694), new TextStyle(88, FontWeight.ExtraBold, Palette.GoldText)),
            nodesBehind: MakeBackgroundLight("#071050", 0.72f),
            nodesInFront:
            [
                new("confetti", FillParent,
                    new FallingPictures(confettiPictures) { PictureWidth = (32, 46), HorizontalGap = (340, 1366) }),
                new("coins", FillParent,
                    new FallingPictures(coinPictures) { Count = 10, PictureWidth = (54, 84), HorizontalGap = (340, 1366) }),
            ]);
    }

    // After a jackpot, the dragon rises out of the water with the board in its arms.
    private static Node MakeJackpotWinBoard(BirdControl game)
    {
        ParticleEffect splash = new()
        {
            PictureNames = [.. coinPictures, "pearls/pearl"],
            Size = 70,
            StartSpeed = 900,
            Gravity = 900,
            LifeSeconds = 1.8,
        };
        Node[] light = MakeBackgroundLight("#071050", 0.98f);
        game.jackpotWinBoard = new()
        {
            Scrim = light[0],
            Pictures = ("pearls/banner-dragon", "pearls/banner-dragon"),
            MoveIn = board =>
            {
                board.DrawOffset = new(0, -748);
                return board.AnimateDrawOffset(default, 0.5).With(Ease.BackOut);
            },
            Shown = _ => splash.EmitParticles(36),
        };
        return game.jackpotWinBoard.MakeNode(OnCanvas(203, 64, 1300, 800),
            (Centre(650, 410, 600), new TextStyle(64, FontWeight.ExtraBold, Palette.GoldText).WithOutline(12, "#0A2658")),
            (Centre(650, 533, 620), new TextStyle(86, FontWeight.ExtraBold, Palette.GoldText).WithOutline(4, Palette.Red4)),
            nodesBehind: [.. light, new("splash", OnCanvas(753, 700, 200, 100), splash)],
            nodesInFront:
            [
                new("confetti", FillParent,
                    new FallingPictures(confettiPictures) { Count = 20, PictureWidth = (34, 44), HorizontalGap = (300, 1406) }),
                new("pearls", FillParent,
                    new FallingPictures("pearls/pearl") { Count = 8, PictureWidth = (66, 100), HorizontalGap = (260, 1446) }),
                new("coins", FillParent,
                    new FallingPictures(coinPictures) { Count = 12, PictureWidth = (54, 84), HorizontalGap = (260, 1446) }),
            ]);
    }

    private static Node[] MakeBackgroundLight(string shadeColour, float opacity) =>
    [
        new("shade", FillParent, new ColourFill(SKColor.Parse(shadeColour).Fade(opacity))),
        new("rays", AroundPointOnCanvas(853, 420, 850), new LightRays(Palette.Gold2.Fade(0.8f)) { RotationSeconds = 40 }),
        Ui.Picture("light", AroundPointOnCanvas(853, 400, 600), "effects/glow-disc").WithAlpha(0.75f),
    ];
}
