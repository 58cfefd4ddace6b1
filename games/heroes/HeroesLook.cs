using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Heroes;

internal static class HeroesLook
{
    private static readonly string[] confettiPictures =
    [
        "effects/confetti-strip-jade", "effects/confetti-square-red", "effects/confetti-star-pink", "effects/confetti-curl-gold",
        "effects/confetti-strip-violet", "effects/confetti-square-blue", "effects/confetti-triangle-gold", "effects/confetti-curl-red",
    ];

    private static readonly string[] lineColourCodes =
    [
        "#22C4FF", "#FF4D5E", "#FFB020", "#35C46A", "#B264FF", "#FF7A2E", "#19C9C0", "#FF5FB0", "#FFC81E", "#9BD420",
        "#E2456E", "#DDF3FF", "#8F7BFF", "#12C79A", "#E05CF0", "#FF9A5C", "#5FB8FF", "#FF2E6E", "#C9B4FF", "#5FDB9A",
    ];

    private static readonly LineColours lines = new([.. lineColourCodes.Select(SKColor.Parse)])
    {
        WinningMarkRimColour = SKColors.White,
        NumberStyle = new TextStyle(20, FontWeight.ExtraBold, SKColors.White).WithOutline(4, "#1A0A40"),
    };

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
        StormEffect storm = new(game.Stake);
        BlinkingBulbs bulbs = new();
        Surface machineGlow = new(SKColors.Transparent, 46) { Glow = (SKColor.Parse("#F6D8FF"), 12) };
        Surface newsBackground = new(SKColor.Parse("#0A0624"), 8) { Line = "#8A5AF0 #4A34B4", LineWidth = 3 };
        TextStyle winTotalStyle = new TextStyle(50, FontWeight.ExtraBold, Palette.Brown).WithOutline(9, "#FFFFFF");
        Node screen = SlotLook.MakeNode(game, new()
        {
            Name = HeroesGame.Info.Id,
            Background =
            [
                Ui.Picture("city", FillParent, "heroes/background"),
                Ui.Picture("storm", FillParent, "heroes/storm").Hidden().AssignTo(out storm.sky),
                Ui.Picture("flashes", FillParent, "heroes/storm-flash").Hidden().AssignTo(out storm.bolts),
                new Node("white", FillParent, new ColourFill(SKColors.White)).Hidden().AssignTo(out storm.whiteFlash),
                Ui.Surface("light", OnCanvas(270, 150, 1166, 606), machineGlow).Hidden().AssignTo(out storm.machineGlow),
                MakeFreeSpinLamp(storm).Hidden().AssignTo(out storm.freeSpinLamp),
            ],
            Cabinet =
            [
                Ui.Surface("base", OnCanvas(352, 748, 1002, 42), new Surface("#24146E #120A40", 10)),
                NewsTicker.MakeNode(OnCanvas(395, 756, 916, 46), newsBackground, new(20, FontWeight.Bold, SKColor.Parse("#E3DAFF"))),
                .. Enumerable.Range(0, 5).Select(static reel =>
                    Ui.Picture("paper", OnCanvas(368 + 196 * reel, 186, 186, 534), "heroes/reel")),
            ],
            NodesBehindWinningSymbols = [Ui.Picture("cabinet", OnCanvas(276, 156, 1154, 594), "heroes/cabinet")],
            Ornaments = [Ui.Picture("bulbs", OnCanvas(276, 156, 1154, 594), "heroes/bulbs-1").With(bulbs)],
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
                HeroFigure.MakeNode("lightning", new(128, 786), "-strike", (new(2, 70), 1), out game.lightningHero),
                HeroFigure.MakeNode("lotus", new(1570, 786), "-cheer", (new(-10, 20), 0.84f), out game.lotusHero),
                MakeWinBoard(game),
            ],
            Panels =
            [
                MakeHistoryPanel(game),
                PrizeGuide.MakePanel(
                    game, HeroSymbolDrawing.Pictures, lines, ("#8A5AF0", "#4A2CA8", "#241468"), SKColor.Parse("#C9A6FF")),
                MakeBestWinsPanel(),
            ],
            Buttons = [("chat", () => game.Host.Get<IChat>().openChatBox(ChatChannel.General))],
        });
        bulbs.reels = game.Reels;
        storm.heroes = [game.lightningHero, game.lotusHero];
        return screen.With(storm);
    }

    /// <summary>Creates a lamp on the roof, which projects the number of free spins onto a cloud.</summary>
    private static Node MakeFreeSpinLamp(StormEffect storm)
    {
        TextStyle countStyle = new TextStyle(66, FontWeight.ExtraBold, SKColors.White).WithOutline(9, "#241468");
        Surface nameBackground = new(SKColor.Parse("#1A0A50"), 20) { Line = Palette.Gold2, LineWidth = 2.5f };
        return Ui.Group("free spins", FillParent,
            Ui.Picture("beam", OnCanvas(1410, 102, 324, 706), "heroes/beam"),
            Ui.Picture("badge", AroundPointOnCanvas(1570, 232, 98), "heroes/badge-free-spin").AssignTo(out storm.freeSpinBadge),
            Ui.Text("number", Centre(1570, 256, 110), "", countStyle).AssignTo(out storm.freeSpinCountLabel),
            Ui.Surface("name", OnCanvas(1484, 356, 172, 40), nameBackground,
                Ui.Text("text", Centre(86, 27).InParent, "Lượt miễn phí", new(19, FontWeight.ExtraBold, SKColors.White))));
    }

    // ---- jackpot and big win

    private static Node MakeWinBoard(ChestControl game)
    {
        Node liftingHero = MakeHero("lightning", 655, 483, 396, "heroes/lightning-cape", "heroes/lightning-lift");
        Node treasure = Ui.Group("treasure", FillParent,
            Ui.Picture("coins", AroundPointOnCanvas(578, 714, 118), "shop/coins-3"),
            Ui.Picture("purse", AroundPointOnCanvas(1128, 716, 114), "shop/coins-4"));
        Node lotus = MakeHero("lotus", 385, 523, 310, "heroes/lotus-cape", "heroes/lotus-cheer");
        Node buffalo = MakeHero("buffalo", 1011, 523, 310, "heroes/buffalo");
        Node jackpot = Ui.Group("jackpot", FillParent,
            Fireworks.MakeNode((250, 330, 330), (1456, 330, 330), (150, 600, 230), (1560, 600, 230)),
            Ui.Picture("chest", AroundPointOnCanvas(853, 694, 150), "shop/coins-6"),
            lotus,
            buffalo);
        string[] coinPictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3"];
        ParticleEffect coinBurst = new()
        {
            PictureNames = [.. coinPictures, .. confettiPictures],
            Size = 48,
            StartSpeed = 1150,
            Gravity = 1000,
            LifeSeconds = 2,
        };
        Node node = null!;
        game.winBoard = new() { Pictures = ("heroes/banner-big-win", "heroes/banner-jackpot"), HasRunningLights = true, Shown = Show };
        node = game.winBoard.MakeNode(OnCanvas(348, 80, 1010, 471),
            (Centre(505, 243, 620), new TextStyle(58, FontWeight.ExtraBold, Palette.GoldText).WithOutline(10, "#1E1058")),
            (Centre(505, 363, 600), new TextStyle(74, FontWeight.ExtraBold, Palette.GoldText)),
            nodesBehind:
            [
                new("shade", FillParent, new ColourFill(Palette.Ink.Fade(0.68f))),
                new("rays", AroundPointOnCanvas(853, 440, 1060), new LightRays(SKColor.Parse("#B59AFF").Fade(0.34f))),
                Ui.Surface("light", AroundPointOnCanvas(853, 440, 600), new WinGlowDrawing()),
                treasure,
                new("thrown", AroundPointOnCanvas(853, 380, 20), coinBurst),
            ],
            nodesInFront:
            [
                liftingHero,
                jackpot,
                new("confetti", FillParent,
                    new FallingPictures(confettiPictures) { Count = 20, PictureWidth = (32, 46), HorizontalGap = (340, 1366) }),
                new("coins", FillParent,
                    new FallingPictures(coinPictures) { Count = 12, PictureWidth = (44, 64), HorizontalGap = (340, 1366) }),
            ]);
        return node;

        // The board rises while the amount counts up. After a big win one hero lifts the board; after a jackpot the two other heroes jump.
        void Show(bool isJackpot)
        {
            const double DropSeconds = 0.5, BurstDelaySeconds = 0.33, CountUpSeconds = 1.5, JumpSeconds = 0.3;
            liftingHero.Active = !isJackpot;
            treasure.Active = !isJackpot;
            jackpot.Active = isJackpot;
            foreach (Node part in (ReadOnlySpan<Node>)[node.Find("board")!, liftingHero])
            {
                part.DrawOffset = new(0, -40);
                part.AnimateDrawOffset(default, CountUpSeconds).With(Ease.Linear, delay: DropSeconds);
            }

            // The coins fly out from behind the board.
            node.Animate("thrown", 0, 1, BurstDelaySeconds, static _ => { }).Then(() => coinBurst.EmitParticles(44));

            lotus.AnimateDrawOffset(new(0, 12), JumpSeconds).With(loops: -1, backAndForth: true);
            buffalo.AnimateDrawOffset(new(0, 12), JumpSeconds).With(delay: JumpSeconds, loops: -1, backAndForth: true);
        }
    }

    private static Node MakeHero(string name, float x, float y, float width, params string[] pictures) =>
        Ui.Group(name, InParent(x, y, width, width * 500 / 360),
            [.. pictures.Select(static picture => Ui.Picture("picture", FillParent, picture))]);

    // ---- windows

    private static Node MakeLineWindow(ChestControl game)
    {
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
        const float TabsHeight = 54;
        Node spinList = new Node("plays", InParent(0, TabsHeight, 606, 690 - TabsHeight)).With(table.MakeNode(606, 690 - TabsHeight));
        Node achievementList = AchievementList.MakeNode(InParent(30, 118, 546, 550), out game.achievements).Hidden();
        Node tabBar = Ui.Tabs("pages", InParent(30, 50, 546, 52), ShowPage, "Lượt quay", "Thành tích").AssignTo(out Tabs tabs);

        // The window always opens with the list of spins, which then loads the latest spins.
        game.achievements.Closed = () => tabs.SelectedIndex = 0;
        return new("history", "clock",
            Ui.Window("window", OnCanvas(550, 140, 606, 690), "Lịch sử", null, spinList, achievementList, tabBar));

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
