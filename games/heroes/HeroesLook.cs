using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Heroes;

internal static class HeroesLook
{
    private static readonly string[] confetti =
    [
        "effects/confetti-strip-jade", "effects/confetti-square-red", "effects/confetti-star-pink", "effects/confetti-curl-gold",
        "effects/confetti-strip-violet", "effects/confetti-square-blue", "effects/confetti-triangle-gold", "effects/confetti-curl-red",
    ];

    private static readonly string[] colours =
    [
        "#22C4FF", "#FF4D5E", "#FFB020", "#35C46A", "#B264FF", "#FF7A2E", "#19C9C0", "#FF5FB0", "#FFC81E", "#9BD420",
        "#E2456E", "#DDF3FF", "#8F7BFF", "#12C79A", "#E05CF0", "#FF9A5C", "#5FB8FF", "#FF2E6E", "#C9B4FF", "#5FDB9A",
    ];

    private static readonly LineColours lines = new([.. colours.Select(SKColor.Parse)]) { WonRim = SKColors.White, Number = new TextStyle(20, Weight.ExtraBold, SKColors.White).Outlined(4, "#1A0A40") };

    private static ReelPlan Reels(ChestControl game) => new()
    {
        Reels = SlotLook.Windows(Symbol.Size),
        Rests = SlotLook.Rests,
        Symbols = Symbol.Pictures.Length,
        Face = static symbol => new Symbol(symbol, OnPaper: true),
        Winner = static symbol => new Symbol(symbol, OnPaper: false),
        Tempts = cells => PayLines.IsPromising(cells, game.JackpotSymbol),
        Gold = new StarCell(),
        Star = new ComicStar(),
        Line = Lightning.Make,
        LineRest = Lightning.MakeRest,
    };

    public static Node Make()
    {
        ChestControl game = new();
        Storm storm = new(game.Stake);
        Bulbs bulbs = new();
        Node screen = SlotLook.Make(game, new()
        {
            Name = HeroesGame.Info.Id,
            Behind =
            [
                Ui.Picture("city", All, "heroes/background"),
                Ui.Picture("storm", All, "heroes/storm").Hidden().As(out storm.sky),
                Ui.Picture("flashes", All, "heroes/storm-flash").Hidden().As(out storm.bolts),
                new Node("white", All, new Shade(SKColors.White)).Hidden().As(out storm.white),
                Ui.Surface("light", On(270, 150, 1166, 606), new Surface(SKColors.Transparent, 46) { Glow = (SKColor.Parse("#F6D8FF"), 12) }).Hidden().As(out storm.light),
                Lamp(storm).Hidden().As(out storm.lamp),
            ],
            Cabinet =
            [
                Ui.Surface("base", On(352, 748, 1002, 42), new Surface("#24146E #120A40", 10)),
                NewsBand.Make(On(395, 756, 916, 46), new Surface(SKColor.Parse("#0A0624"), 8) { Line = "#8A5AF0 #4A34B4", LineWidth = 3 }, new(20, Weight.Bold, SKColor.Parse("#E3DAFF"))),
                .. Enumerable.Range(0, 5).Select(static reel => Ui.Picture("paper", On(368 + 196 * reel, 186, 186, 534), "heroes/reel")),
            ],
            Between = [Ui.Picture("cabinet", On(276, 156, 1154, 594), "heroes/cabinet")],
            Over = [Ui.Picture("bulbs", On(276, 156, 1154, 594), "heroes/bulbs-1").With(bulbs)],
            Reels = Reels(game),
            Lines = lines,
            LineWindow = Lines(game),
            Pot =
            [
                Ui.Surface("plate", On(520, 0, 666, 134), new PotPlate("#7A5CF0 #4A34B4 #241468") { Well = "#0E0628 #2A1266" }),
                Ui.Picture("bolt", OnDisc(725, 26, 13), "heroes/bolt"),
                Ui.Picture("bolt", OnDisc(981, 26, 13), "heroes/bolt"),
                TrialSwitch.Make(game),
            ],
            Sum = Ui.Surface("sum", On(743, 623, 220, 142), new Burst(), new PlaqueWidth { More = 144, Least = 220 },
                new Node("title", All, new Label("", new TextStyle(50, Weight.ExtraBold, Palette.Brown).Outlined(9, "#FFFFFF")), new CountUp { Format = static gold => $"+{gold:N0}" })),
            Moments =
            [
                Figure.Make("lightning", new(128, 786), "-strike", (new(2, 70), 1), out game.lightning),
                Figure.Make("lotus", new(1570, 786), "-cheer", (new(-10, 20), 0.84f), out game.lotus),
                Board(game),
            ],
            Panels = [History(game), PrizeGuide.Make(game, Symbol.Pictures, lines, ("#8A5AF0", "#4A2CA8", "#241468"), SKColor.Parse("#C9A6FF")), BestWins()],
            Buttons = [("chat", () => game.Host.Get<IChat>().openChatBox(ChatChannel.General))],
        });
        (bulbs.reels, storm.heroes) = (game.Reels, [game.lightning, game.lotus]);
        return screen.With(storm);
    }

    /// <summary>A lamp on the roof throws the number of free spins onto a cloud.</summary>
    private static Node Lamp(Storm storm) => Ui.Group("free spins", All,
        Ui.Picture("beam", On(1410, 102, 324, 706), "heroes/beam"),
        Ui.Picture("badge", OnDisc(1570, 232, 98), "heroes/badge-free-spin").As(out storm.badge),
        Ui.Text("number", Mid(1570, 256, 110), "", new TextStyle(66, Weight.ExtraBold, SKColors.White).Outlined(9, "#241468")).As(out storm.number),
        Ui.Surface("name", On(1484, 356, 172, 40), new Surface(SKColor.Parse("#1A0A50"), 20) { Line = Palette.Gold2, LineWidth = 2.5f },
            Ui.Text("text", Mid(86, 27).Inside, "Lượt miễn phí", new(19, Weight.ExtraBold, SKColors.White))));

    // ---- a big win, the jackpot

    private static Node Board(ChestControl game)
    {
        Node strongman = Hero("lightning", 655, 483, 396, "heroes/lightning-cape", "heroes/lightning-lift");
        Node treasure = Ui.Group("treasure", All, Ui.Picture("coins", OnDisc(578, 714, 118), "shop/coins-3"), Ui.Picture("purse", OnDisc(1128, 716, 114), "shop/coins-4"));
        Node lotus = Hero("lotus", 385, 523, 310, "heroes/lotus-cape", "heroes/lotus-cheer"), buffalo = Hero("buffalo", 1011, 523, 310, "heroes/buffalo");
        Node jackpot = Ui.Group("jackpot", All,
            Fireworks.Make((250, 330, 330), (1456, 330, 330), (150, 600, 230), (1560, 600, 230)),
            Ui.Picture("chest", OnDisc(853, 694, 150), "shop/coins-6"),
            lotus,
            buffalo);
        Sparks thrown = new() { Pictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3", .. confetti], Size = 48, Speed = 1150, Gravity = 1000, Life = 2 };
        Node node = null!;
        game.board = new() { Pictures = ("heroes/banner-big-win", "heroes/banner-jackpot"), HasBulbs = true, Shown = Show };
        return node = game.board.Make(On(348, 80, 1010, 471),
            (Mid(505, 243, 620), new TextStyle(58, Weight.ExtraBold, Palette.GoldText).Outlined(10, "#1E1058")),
            (Mid(505, 363, 600), new TextStyle(74, Weight.ExtraBold, Palette.GoldText)),
            behind:
            [
                new("shade", All, new Shade(Palette.Ink.Fade(0.68f))),
                new("rays", OnDisc(853, 440, 1060), new Rays(SKColor.Parse("#B59AFF").Fade(0.34f))),
                Ui.Surface("light", OnDisc(853, 440, 600), new Glow()),
                treasure,
                new("thrown", OnDisc(853, 380, 20), thrown),
            ],
            front:
            [
                strongman,
                jackpot,
                new("confetti", All, new Downpour(confetti) { Count = 20, Size = (32, 46), Free = (340, 1366) }),
                new("coins", All, new Downpour("effects/coin-1", "effects/coin-2", "effects/coin-3") { Count = 12, Size = (44, 64), Free = (340, 1366) }),
            ]);

        // Lightning lifts the board while its sum counts up; for a jackpot the other two jump.
        void Show(bool isJackpot)
        {
            const double Drops = 0.5, Lands = 0.33, Counts = 1.5, Jumps = 0.3;
            (strongman.Active, treasure.Active, jackpot.Active) = (!isJackpot, !isJackpot, isJackpot);
            foreach (Node lifted in (ReadOnlySpan<Node>)[node.Find("board")!, strongman])
            {
                lifted.Lift = new(0, -40);
                lifted.LiftTo(default, Counts).With(Ease.Linear, delay: Drops);
            }

            node.Animate("thrown", 0, 1, Lands, static _ => { }).Then(() => thrown.Burst(44)); // from behind the board
            lotus.LiftTo(new(0, 12), Jumps).With(loops: -1, backAndForth: true);
            buffalo.LiftTo(new(0, 12), Jumps).With(delay: Jumps, loops: -1, backAndForth: true);
        }
    }

    private static Node Hero(string name, float x, float y, float width, params string[] pictures) =>
        Ui.Group(name, In(x, y, width, width * 500 / 360), [.. pictures.Select(static picture => Ui.Picture("picture", All, picture))]);

    // ---- windows

    private static Node Lines(ChestControl game)
    {
        LineChooser chooser = new(game.Stake, PayLines.Cells);
        return Ui.Window("window", On(327, 146, 1052, 694), "Chọn dòng", null, chooser).With(
            chooser.Quick(In(34, 56, 984, 52)),
            chooser.Total(In(34, 604, 984, 56), 26)).With(
            chooser.Tiles(new(In(34, 130, 184, 100), new(200, 116), Across: 5)
            {
                Radius = 16,
                Number = Mid(33, 59),
                NumberSize = 25,
                Board = new(62, 18),
                Cell = (20, 22),
                Colour = lines.Light,
                Thickness = 5.5f,
                Edge = (SKColor.Parse("#141248"), 2.25f),
            }));
    }

    private static SlotPanel History(ChestControl game)
    {
        ListTable<HistoryLineData> table = GameLists.HistoryTable(game.Key, pages: true).At(46, 142, 348, 454, 560);
        (table.RowHeight, table.TextSize) = (49, 18);
        const float Below = 54; // the tabs
        Node plays = new Node("plays", In(0, Below, 606, 690 - Below)).With(table.Make(606, 690 - Below));
        Node reached = Achievements.Make(In(30, 118, 546, 550), out game.achievements).Hidden();
        Tabs pages = null!;
        game.achievements.Gone = () => pages.Chosen = 0; // which asks for the latest turns
        return new("history", "clock", Ui.Window("window", On(550, 140, 606, 690), "Lịch sử", null, plays, reached,
            Ui.Tabs("pages", In(30, 50, 546, 52), chosen => (plays.Active, reached.Active) = (chosen == 0, chosen == 1), "Lượt quay", "Thành tích").As(out pages)));
    }

    private static SlotPanel BestWins()
    {
        ListTable<GloryLineData> table = GameLists.BestWinsTable(HeroesGame.Command + ".GLORY_BOARD", GloryLineData.ReadGreat, namesFirst: true).At(46, 206, 396, 520);
        (table.RowHeight, table.TextSize) = (49, 18);
        return new("best wins", "trophy", Ui.Window("window", On(570, 140, 566, 690), "Vinh danh", null, table.Make(566, 690)));
    }
}
