using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Places count from the corner of the window; the right half mirrors the left one.</summary>
internal static class TaiXiuLook
{
    private const float Width = 1100;

    public static readonly (int Gold, string Name)[] Chips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"), (500_000, "500k"), (1_000_000, "1m"), (5_000_000, "5m"), (10_000_000, "10m"),
    ];

    private static readonly TextStyle[] words =
    [
        new TextStyle(104, Weight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { Shadow = 5 }.Outlined(12, Palette.Red4),
        new TextStyle(104, Weight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { Shadow = 5 }.Outlined(12, "#141F66"),
    ];

    public static Node Make()
    {
        TXControl game = new();
        return GameWindow.Make(game, new()
        {
            Title = "Tài Xỉu",
            Box = On(303, 170, Width, 620),
            Picture = "taixiu/window",
            Dots = 306,
            Corner = [("chat", game.OpenChat)],
            Panels = [TaiXiuLists.Guide(), TaiXiuLists.History(), game.Detail.Panel],
            Parts =
            [
                new Node("halves", All, new Halves()),
                Ui.Picture("wins", All, "taixiu/big-wins").Hidden(),
                Side(game, Round.Tai, "tai", "TÀI", "11 - 18", ButtonColour.Red),
                Side(game, Round.Xiu, "xiu", "XỈU", "3 - 10", ButtonColour.Blue),
                Ui.Text("session", TextPlace.Left(152, 45).Inside, "", new(18, Weight.SemiBold, Palette.Rose)).With(new WideOnly()),
                Ui.Balance("balance", In(726, 18, 214, 38), coinRadius: 19, style: Texts.Money).WithOwnGold(growth: 1.2f),
                Clock(),
                Middle(),
                Strip(game),
                Stakes(game),
                Message(),
                new Node("purse", All, new CoinStream()),
                Keypad.Make(),
                TrendBoard.Make(),
            ],
        });
    }

    private static Node Side(TXControl game, int side, string name, string word, string range, ButtonColour colour)
    {
        bool left = side == Round.Tai;
        float X(float x) => left ? x : Width - x;
        Box Place(float x, float y, float width, float height) => In(left ? x : Width - x - width, y, width, height);
        TextPlace Outer(float x, float baseline) => (left ? TextPlace.Left(x, baseline) : TextPlace.Right(X(x), baseline)).Inside;
        TextPlace Inner(float x, float baseline) => (left ? TextPlace.Right(x, baseline) : TextPlace.Left(X(x), baseline)).Inside;
        Action choose = () => game.OpenVirtualKeyBoard(left ? PadKey.Tai : PadKey.Xiu);
        return Ui.Group(name, All,
            new Node("half", Place(26, 64, 342, 348), new Button { Clicked = choose }), // who points at the great word means its side
            Ui.Icon("user", InDisc(X(58), 93, 12), Palette.Cream),
            Ui.Text("players", Outer(76, 101), "0", Texts.Name),
            Ui.Text("range", Inner(372, 101), range, new(20, Weight.Bold, SKColors.White.Fade(0.8f))),
            Ui.Text("word", TextPlace.Mid(X(202), 206).Inside, word, words[side]),
            new Node("own", In(X(202), 240, 0, 0), new Row { Gap = 8, Align = 0.5f },
                new Node("label", In(0, 0, 0, 0), new Label("Bạn cược", new(19, Weight.SemiBold, SKColors.White)) { Fit = true }),
                new Node("gold", In(0, 0, 0, 0), new Label("0", new(23, Weight.ExtraBold, Palette.Gold2)) { Fit = true }, new CountUp())),
            Ui.Well("pot", Place(62, 264, 280, 54), 99, 0.62f,
                Ui.Coin(InDisc(left ? 26 : 26, 27, 22)),
                Ui.Text("gold", TextPlace.Mid(153, 38, 214).Inside, "0", new(30, Weight.ExtraBold, Palette.GoldText)).With(new CountUp())),
            Ui.Button("enter", Place(62, 334, 280, 54), "ĐẶT CƯỢC", colour, choose, size: 22),
            Ui.Surface("typing", Place(62, 334, 280, 58), new Surface(SKColor.Parse("#1A0410"), 16) { Line = Palette.Gold2, LineWidth = 3 },
                Ui.Text("gold", TextPlace.Mid(140, 39, 240).Inside, "0", new(28, Weight.ExtraBold, SKColors.White))).Hidden(),
            Ui.Surface("closed", Place(62, 334, 280, 54), new Surface(SKColor.Parse("#0A0414").Fade(0.42f), 16),
                Ui.Icon("lock", In(50, 15, 24, 24), SKColors.White.Fade(0.6f)),
                Ui.Text("text", TextPlace.Mid(153, 35).Inside, "ĐẶT CƯỢC", new(22, Weight.ExtraBold, SKColors.White.Fade(0.6f)))).Hidden());
    }

    private static Node Clock() => Ui.Group("clock", InDisc(550, 238, 160),
        new Node("ring", All, new Ring { Width = 16, ArcWidth = 14 }),
        Ui.Text("seconds", TextPlace.Mid(160, 190).Inside, "", new TextStyle(118, Weight.ExtraBold, SKColors.White).Outlined(8, "#1E0818")),
        Ui.Text("phase", TextPlace.Mid(160, 238, 230).Inside, "", new TextStyle(25, Weight.ExtraBold, SKColors.White).Outlined(5, "#1E0818")));

    /// <summary>Plate, dice and bowl, which take the place of the clock.</summary>
    private static Node Middle() => Ui.Group("middle", All,
        new Node("ring", InDisc(550, 238, 160), new Ring { Width = 16, ArcWidth = 14 }).Hidden(),
        new Node("coins", All, new CoinStream()),
        Ui.Picture("plate", InDisc(550, 238, 159), "taixiu/plate").Hidden(),
        new Node("gleam", InDisc(550, 238, 136), new Clip(136),
            Ui.Picture("light", InDisc(136, 136, 190), "effects/glow-disc")).Hidden(),
        Ui.Group("dice", All,
            Ui.Picture("die0", InDisc(551, 198, 53), "taixiu/die-1"),
            Ui.Picture("die1", InDisc(502, 276, 53), "taixiu/die-1-left"),
            Ui.Picture("die2", InDisc(597, 279, 53), "taixiu/die-1-right")).Hidden(),
        new Node("speed", All, new SpeedLines()).Hidden(),
        Ui.Picture("sign", In(419, 352, 262, 80), "taixiu/result-plate", null, false,
            Ui.Text("number", TextPlace.Mid(40, 51).Inside, "", new TextStyle(30, Weight.ExtraBold, SKColors.White).Outlined(5, "#1E0818")),
            Ui.Text("text", TextPlace.Mid(162, 48, 170).Inside, "", new TextStyle(23, Weight.ExtraBold, SKColors.White).Outlined(5, "#1E0818"))).Hidden(),
        BowlDragControl.Make(),
        Ui.Surface("wait", InDisc(550, 88, 44), new Surface("#17A67F #0B6B5A #063F3C", 44) { Line = Palette.LeafFrame, LineWidth = 4.5f },
            Ui.Text("seconds", TextPlace.Mid(44, 60).Inside, "", new TextStyle(46, Weight.ExtraBold, SKColors.White).Outlined(5, Palette.Jade4))).Hidden());

    private static Node Strip(TXControl game)
    {
        Node strip = new("results", All);
        for (int i = 0; i < TXControl.MostCells; i++)
        {
            int cell = i;
            strip.Add(Ui.Pressable("cell" + i, InDisc(66 + i * 46, 452, 20.5f), () => game.ClickPostion(cell), new PressLook { Rise = 3 },
                Ui.Picture("dot", All, "taixiu/dot-big")).Hidden());
        }

        return strip.With(Ui.RoundButton("trend", InDisc(1044, 451, 24), "chart", clicked: () => game.OpenTrack(true)));
    }

    private static Node Stakes(TXControl game)
    {
        Node stakes = new("stakes", All);
        for (int i = 0; i < Chips.Length; i++)
        {
            int gold = Chips[i].Gold;
            stakes.Add(Ui.Pressable("chip" + i, InDisc(80 + i * 94, 553, 47), () => game.OpenVirtualKeyBoard(gold), new PressLook { Rise = 4, Radius = 47 },
                Ui.Picture("chip", All, "feast/chip-" + Chips[i].Name)).Sounding("sl7_click"));
        }

        return stakes.With(
            Ui.Text("label", TextPlace.Mid(982, 526).Inside, "Tự nặn", new(17, Weight.SemiBold, Palette.Rose)),
            Ui.Switch("molding", In(940, 537, 84, 40), changed: game.Molding));
    }

    private static Node Message() => Ui.Group("told", All,
        Ui.Well("note", In(170, 518, 760, 70), 99, 0.62f,
            new Node("content", All, new Row { Gap = 14, Align = 0.5f },
                Ui.Picture("picture", In(0, 0, 44, 44), "effects/coin-1"),
                new Node("text", In(0, 0, 0, 0), new Label("", new(24, Weight.ExtraBold, Palette.Cream)) { Fit = true, Maximum = 660 }))).Hidden(),
        Ui.Group("won", In(0, 477, Width, 140),
            Ui.Picture("heap", InDisc(248, 70, 62), "shop/coins-3"),
            Ui.Picture("heap", InDisc(850, 73, 59), "shop/coins-2"),
            Ui.Surface("sum", In(320, 41, 460, 70), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
                Ui.Text("gold", TextPlace.Mid(230, 53, 420).Inside, "", new(50, Weight.ExtraBold, Palette.GoldText)).With(new CountUp { Format = static gold => "+ " + AppUtil.FormatGrouped(gold) }))).Hidden());
}
