/*
 * Puts together the screen of the game from nodes, drawings and panels. The public MakeNode
 * without parameters creates the game component and the parts of one layout, then calls the longer
 * MakeNode, which describes the common scene and lets a callback extend it before SlotLook builds
 * the screen. Parts that refer to each other are created first and passed on, such as the news
 * ticker and the popup of the egg guide. Once the screen exists, further parts are attached to
 * nodes found by name.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

internal static class PearlsLook
{
    /// <summary>The pictures of the symbols, from the least to the most valuable.</summary>
    public static readonly string[] SymbolPictures =
    [
        .. new[] { "radish", "cloud", "boy", "turtle", "pearl-one-moon", "pearl-two-moons", "pearl-three-moons", "pearl-four-moons", "dragon" }
            .Select(static (name, i) => $"pearls/symbol-{i + 1}-{name}"),
    ];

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

    /// <summary>
    /// Builds the layout with the bet picker and the news ticker. Its additions reach the common
    /// design through the callback.
    /// </summary>
    public static Node MakeNode()
    {
        BirdControl game = new();
        // Made before the design, because the same call yields both the overlay node and the
        // BetChoice that the design needs.
        Node picker = BirdBetPick.MakeNode(game, out BetChoice betChoice);
        Surface newsBackground = new("#CC04142C", 99) { Line = "#E8D8FF #9FE8E0@40 #FFD8F0@70 #8FD0FF" };
        // One node with two uses: it is shown in the cabinet and also passed on to be hidden
        // during free spins.
        Node newsTicker = NewsTicker.MakeNode(OnCanvas(395, 758, 916, 44), newsBackground, new(20, FontWeight.SemiBold, Palette.SoftBlue));
        // The caption ignores the number of spins left. In the callback, the spreads keep the
        // common parts and add to them; without them, the assignment would replace the jackpot
        // plate, the reel paper or the win boards.
        return MakeNode(game, newsTicker, static _ => "Quay miễn phí", design => design with
        {
            JackpotBoard = [.. design.JackpotBoard, TrialSwitch.MakeNode(game), PlayerBadge.MakeNode()],
            Cabinet = [.. design.Cabinet, newsTicker],
            Overlays = [.. design.Overlays, picker],
            BetChoice = betChoice,
            Buttons = [("chat", () => game.Host.Get<IChat>().openChatBox(ChatChannel.General))],
        });
    }

    /// <summary>Creates the lake, the dragon and the machine, which both layouts of the game have in common.</summary>
    /// <param name="game">The game's component.</param>
    /// <param name="newsTicker">The news below the machine, which are hidden during free spins. Null if this layout has none.</param>
    /// <param name="getFreeSpinCaption">Returns the text for a number of remaining free spins.</param>
    /// <param name="addLayoutParts">Adds the parts that only one of the layouts has.</param>
    public static Node MakeNode(
        BirdControl game, Node? newsTicker, Func<int, string> getFreeSpinCaption, Func<SlotDesign, SlotDesign> addLayoutParts)
    {
        // Comes first, since the prize guide in the design needs the popup's Open method. The node
        // itself joins the screen after that is built.
        Node eggGuide = EggGuide.MakeNode(game, out Popup eggGuidePopup);
        // addLayoutParts receives the common design and returns the one to build, so a layout can
        // change a part before a node is made from it.
        Node screen = SlotLook.MakeNode(game, addLayoutParts(new()
        {
            Name = PearlsGame.Info.Id,
            Background = [game.Lake.MakeBackground(), game.Dragon.MakeNode(), game.Lake.MakeRipples()],
            Cabinet = [Ui.Surface("paper", OnCanvas(359, 179, 988, 548), new ReelBackground())],
            NodesBehindWinningSymbols = [Ui.Picture("cabinet", OnCanvas(276, 156, 1154, 594), "pearls/cabinet")],
            Ornaments = [game.Lake.MakeBubbles()],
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
            JackpotBoard = [game.Lake.MakeLights(), Ui.Picture("plate", OnCanvas(520, 0, 666, 146), "pearls/pot")],
            WinTotal = MakeWinTotal(),
            LineSelectionBackground = new DarkWindowBlindDrawing(),
            Overlays = game.WinBoards.MakeNodes(),
            Panels =
            [
                PearlPanels.MakeHistoryPanel(game.Key),
                PearlsPrizeGuide.MakePanel(game, eggGuidePopup.Open),
                PearlPanels.MakeBestWinsPanel(),
            ],
        }));
        screen.Add(eggGuide);

        // The pearls belong to the control bar, because they overlap its upper edge.
        screen.Find("strip")!.Add(FreeSpinPearls.MakeNode(game.Stake, newsTicker, getFreeSpinCaption));
        // The nodes are looked up by name. The ! only quiets the compiler, so after renaming
        // "machine", "dragon" or "lights" the lookup would fail at run time and not in the build.
        return screen.With(new SwayEffect(game.Stake, screen.Find("machine")!, screen.Find("dragon")!, screen.Find("lights")!));
    }

    /// <summary>
    /// Makes the box in which the win counts up over the reels.
    /// </summary>
    private static Node MakeWinTotal()
    {
        SKColor white = SKColors.White.Fade(0.7f);
        // The fill has no opacity, so only the glow around the box is visible.
        Surface glow = new(white.Fade(0), 60) { Glow = (white, 40) };
        TextStyle textStyle = new TextStyle(80, FontWeight.ExtraBold, Palette.GoldText).WithOutline(14, "#04203C");
        // The box starts at its least width of 420 and grows with the text plus 60, while the
        // label stops at 900. The label is empty until CountUp writes to it, for example +12,500
        // for 12500, with the separators of the current culture.
        return Ui.Surface("sum", OnCanvas(643, 236, 420, 124), glow, new TitleAutoWidth { ExtraWidth = 60, MinWidth = 420 },
            new Node("title", FillParent,
                new Label("", textStyle) { MaxWidth = 900 },
                new CountUp { FormatAmount = static gold => $"+{gold:N0}" }));
    }
}
