/*
 * Assembles the screen of the slot from pictures, settings, windows and panels. MakeNode creates
 * one ChestControl and hands that same object to the storm, the bulbs, the reel settings, the line
 * window and the history, so that they work on one game state and one pair of heroes. The other
 * methods each build one part that MakeNode puts in its place. The line colours are static and
 * shared by the slot itself, the tiles of the line window and the prize guide.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Heroes;

internal static class HeroesLook
{
    private static readonly string[] lineColourCodes =
    [
        "#22C4FF", "#FF4D5E", "#FFB020", "#35C46A", "#B264FF", "#FF7A2E", "#19C9C0", "#FF5FB0", "#FFC81E", "#9BD420",
        "#E2456E", "#DDF3FF", "#8F7BFF", "#12C79A", "#E05CF0", "#FF9A5C", "#5FB8FF", "#FF2E6E", "#C9B4FF", "#5FDB9A",
    ];

    /// <summary>
    /// Reads lineColourCodes while the class is initialised. Static fields are set in the order in
    /// which they are written, so this one has to stay below the codes; above them it would find
    /// null.
    /// </summary>
    private static readonly LineColours lines = new([.. lineColourCodes.Select(SKColor.Parse)])
    {
        WinningMarkRimColour = SKColors.White,
        NumberStyle = new TextStyle(20, FontWeight.ExtraBold, SKColors.White).WithOutline(4, "#1A0A40"),
    };

    /// <summary>
    /// The number of symbol kinds comes from the same array that the drawing indexes, so a picture
    /// added there is counted here too. IsBigWinPossible reads the jackpot symbol from the offer at
    /// each call and not when the settings are made, so a changed offer takes effect.
    /// </summary>
    private static ReelSettings CreateReelSettings(ChestControl game) => new()
    {
        Reels = SlotLook.MakeReels(HeroSymbolDrawing.Size),
        StopDelaySeconds = SlotLook.StopDelaySeconds,
        SymbolKindCount = HeroSymbolDrawing.Pictures.Length,
        GetSymbolDrawing = static symbol => new HeroSymbolDrawing(symbol, HasSeparator: true),
        GetWinningSymbolDrawing = static symbol => new HeroSymbolDrawing(symbol, HasSeparator: false),
        IsBigWinPossible = cells => PayLines.CanCompleteLine(cells, game.Offer.JackpotSymbol),
        WinningCellBackground = new WinningCellBackground(),
        WinningCellStar = new ComicStarDrawing(),
        MakeLine = LightningLine.MakeNode,
        MakeNonWinningLinePart = LightningLine.MakeNonWinningPart,
    };

    public static Node MakeNode()
    {
        ChestControl game = new();
        // Gets the same two heroes that are placed under Overlays, so what it does to them shows
        // on the screen. It is used twice: its background nodes follow the city picture, and the
        // effect itself is attached to the finished node at the end.
        StormEffect storm = new(game.Stake, game.LightningHero, game.LotusHero);
        Surface newsBackground = new(SKColor.Parse("#0A0624"), 8) { Line = "#8A5AF0 #4A34B4", LineWidth = 3 };
        TextStyle winTotalStyle = new TextStyle(50, FontWeight.ExtraBold, Palette.Brown).WithOutline(9, "#FFFFFF");
        // The measures below depend on each other. The five papers are 186 wide at steps of 196,
        // which leaves gaps of 10, and the last one runs from 1152 to 1338. The bulbs have the
        // same box as the cabinet picture, so the two must be moved together.
        return SlotLook.MakeNode(game, new()
        {
            Name = HeroesGame.Info.Id,
            Background =
            [
                Ui.Picture("city", FillParent, "heroes/background"),
                .. storm.MakeBackground(),
            ],
            Cabinet =
            [
                Ui.Surface("base", OnCanvas(352, 748, 1002, 42), new Surface("#24146E #120A40", 10)),
                NewsTicker.MakeNode(OnCanvas(395, 756, 916, 46), newsBackground, new(20, FontWeight.Bold, SKColor.Parse("#E3DAFF"))),
                .. Enumerable.Range(0, 5).Select(static reel =>
                    Ui.Picture("paper", OnCanvas(368 + 196 * reel, 186, 186, 534), "heroes/reel")),
            ],
            NodesBehindWinningSymbols = [Ui.Picture("cabinet", OnCanvas(276, 156, 1154, 594), "heroes/cabinet")],
            Ornaments = [Ui.Picture("bulbs", OnCanvas(276, 156, 1154, 594), "heroes/bulbs-1").With(new BlinkingBulbs(game))],
            Reels = CreateReelSettings(game),
            LineColours = lines,
            WinSound = "win_1",
            SingleLineShownSeconds = 2,
            LineSelectionWindow = MakeLineWindow(game),
            JackpotBoard =
            [
                Ui.Surface("plate", OnCanvas(520, 0, 666, 134),
                    new JackpotBackground("#7A5CF0 #4A34B4 #241468") { AmountAreaColours = "#0E0628 #2A1266" }),
                Ui.Picture("bolt", AroundPointOnCanvas(725, 26, 13), "heroes/bolt"),
                Ui.Picture("bolt", AroundPointOnCanvas(981, 26, 13), "heroes/bolt"),
                TrialSwitch.MakeNode(game),
            ],
            WinTotal = Ui.Surface("sum", OnCanvas(743, 623, 220, 142), new StarburstDrawing(),
                new TitleAutoWidth { ExtraWidth = 144, MinWidth = 220 },
                new Node("title", FillParent, new Label("", winTotalStyle), new CountUp { FormatAmount = static gold => $"+{gold:N0}" })),
            Overlays =
            [
                game.LightningHero.MakeNode(new(128, 786)),
                game.LotusHero.MakeNode(new(1570, 786)),
                game.WinBoard.MakeNode(),
            ],
            Panels =
            [
                MakeHistoryPanel(game),
                PrizeGuide.MakePanel(
                    game, HeroSymbolDrawing.Pictures, lines, ("#8A5AF0", "#4A2CA8", "#241468"), SKColor.Parse("#C9A6FF")),
                MakeBestWinsPanel(),
            ],
            Buttons = [("chat", () => game.Host.Get<IChat>().openChatBox(ChatChannel.General))],
        }).With(storm);
    }

    // ---- windows

    private static Node MakeLineWindow(ChestControl game)
    {
        // The tiles are 184 wide at steps of 200, so the fifth in a row ends at 34 + 800 + 184 =
        // 1018, level with the right end of the tabs. Four rows end at 130 + 3 * 116 + 100 = 578,
        // above the total area at 604; a fifth row would run into it.
        LineChooser chooser = new(game.Stake, PayLines.CellsByLine);
        return Ui.Window("window", OnCanvas(327, 146, 1052, 694), "Chọn dòng", null, chooser).With(
            chooser.MakePresetTabs(InParent(34, 56, 984, 52)),
            chooser.MakeTotalArea(InParent(34, 604, 984, 56), 26)).With(
            chooser.MakeTiles(new(InParent(34, 130, 184, 100), new(200, 116), TilesPerRow: 5)
            {
                TileCornerRadius = 16,
                NumberPosition = Centre(33, 59),
                NumberFontSize = 25,
                DiagramPosition = new(62, 18),
                CellLayout = (20, 22),
                GetLineColour = lines.GetLighterColour,
                LineThickness = 5.5f,
                LineOutline = (SKColor.Parse("#141248"), 2.25f),
            }));
    }

    private static SlotPanel MakeHistoryPanel(ChestControl game)
    {
        ListTable<GameHistoryEntry> table = GamePanels.HistoryTable(game.Key, hasMorePages: true).MoveColumns(46, 142, 348, 454, 560);
        table.RowHeight = 49;
        table.TextSize = 18;
        // Moves the list of spins down and also shortens it, to 690 - 54 = 636, so that its lower
        // end stays at the edge of the window.
        const float TabsHeight = 54;
        Node spinList = new Node("plays", InParent(0, TabsHeight, 606, 690 - TabsHeight)).With(table.MakeNode(606, 690 - TabsHeight));
        // Starts hidden because the first tab is the list of spins.
        Node achievementList = game.Achievements.MakeNode(InParent(30, 118, 546, 550)).Hidden();
        // ShowPage uses both lists, so they have to be assigned before it is passed on here.
        Node tabBar = Ui.Tabs("pages", InParent(30, 50, 546, 52), ShowPage, "Lượt quay", "Thành tích").AssignTo(out Tabs tabs);

        // The window always opens with the list of spins, which then loads the latest spins.
        game.Achievements.Closed = () => tabs.SelectedIndex = 0;
        return new("history", "clock",
            Ui.Window("window", OnCanvas(550, 140, 606, 690), "Lịch sử", null, spinList, achievementList, tabBar));

        // Shows one list and hides the other. The numbers follow the order of the tab titles
        // above, so the two have to change together.
        void ShowPage(int page)
        {
            spinList.Active = page == 0;
            achievementList.Active = page == 1;
        }
    }

    private static SlotPanel MakeBestWinsPanel()
    {
        ListTable<BestWin> table = GamePanels
            .BestWinsTable(HeroesGame.CommandPrefix + ".GLORY_BOARD", BestWin.ReadJackpotOrBigWin, namesFirst: true)
            .MoveColumns(46, 206, 396, 520);
        table.RowHeight = 49;
        table.TextSize = 18;
        return new("best wins", "trophy", Ui.Window("window", OnCanvas(570, 140, 566, 690), "Vinh danh", null, table.MakeNode(566, 690)));
    }
}
