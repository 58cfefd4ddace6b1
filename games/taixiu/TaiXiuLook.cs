using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Places count from the corner of the window; the right half mirrors the left one.</summary>
internal static class TaiXiuLook
{
    public const float Width = 1100;

    public static readonly (int Gold, string Name)[] Chips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"), (500_000, "500k"), (1_000_000, "1m"), (5_000_000, "5m"), (10_000_000, "10m"),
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
            Panels = [TaiXiuLists.Guide(), TaiXiuLists.History(game.IsSecretIn, () => game.HasBet), game.Detail.Panel],
            Parts =
            [
                new Node("halves", All, new Halves().Out(out game.halves)),
                Ui.Picture("wins", All, "taixiu/big-wins").Hidden().As(out game.wins),
                Side.Make(Round.Tai, "tai", "TÀI", "11 - 18", ButtonColour.Red, () => game.OpenVirtualKeyBoard(PadKey.Tai)).As(out game.sides[Round.Tai]),
                Side.Make(Round.Xiu, "xiu", "XỈU", "3 - 10", ButtonColour.Blue, () => game.OpenVirtualKeyBoard(PadKey.Xiu)).As(out game.sides[Round.Xiu]),
                Ui.Text("session", TextPlace.Left(152, 45, 144).Inside, "", new(18, Weight.SemiBold, Palette.Rose)).With(new WideOnly()).As(out game.roundNumber),
                Ui.Balance("balance", In(726, 18, 214, 38), coinRadius: 19, style: Texts.Money).WithOwnGold(growth: 1.2f).With(new WideOnly()),
                Clock(game),
                Middle(game),
                Strip(game),
                Stakes(game).As(out game.stakes),
                Ui.Group("lifting", All,
                    Ui.Text("label", TextPlace.Mid(982, 522).Inside, "Tự nặn", new(17, Weight.SemiBold, Palette.Rose)),
                    Ui.Switch("molding", In(940, 537, 84, 40), changed: game.Molding).As(out game.molding)).As(out game.lifting),
                Notice.Make(game.stakes, game.lifting).As(out game.notice),
                new Node("purse", All, new CoinStream().Out(out game.purse)),
                Keypad.Make(game.OpenVirtualKeyBoard).As(out game.keypad),
                TrendBoard.Make().As(out game.board),
            ],
        });
    }

    private static Node Clock(TXControl game) => Ui.Group("clock", InDisc(550, 238, 160),
        new Node("ring", All, new Ring { Width = 16, ArcWidth = 14 }.Out(out game.clockRing)),
        Ui.Text("seconds", TextPlace.Mid(160, 190).Inside, "", new TextStyle(118, Weight.ExtraBold, SKColors.White).Outlined(8, "#1E0818")).As(out game.clockSeconds),
        Ui.Text("phase", TextPlace.Mid(160, 238, 230).Inside, "", new TextStyle(25, Weight.ExtraBold, SKColors.White).Outlined(5, "#1E0818")).As(out game.clockPhase)).As(out game.clock);

    /// <summary>Plate, dice and bowl, which take the place of the clock.</summary>
    private static Node Middle(TXControl game) => Ui.Group("middle", All,
        new Node("ring", InDisc(550, 238, 160), new Ring { Width = 16, ArcWidth = 14 }.Out(out game.ring)).Hidden(),
        new Node("coins", All, new CoinStream().Out(out game.coins)),
        Ui.Picture("plate", InDisc(550, 238, 159), "taixiu/plate").Hidden().As(out game.plate),
        new Node("gleam", InDisc(550, 238, 136), new Clip(136),
            Ui.Picture("light", InDisc(136, 136, 190), "effects/glow-disc").As(out game.gleamLight)).Hidden().As(out game.gleam),
        Ui.Group("dice", All,
            Ui.Picture("die0", InDisc(551, 198, 53), "taixiu/die-1").As(out game.die[0]),
            Ui.Picture("die1", InDisc(502, 276, 53), "taixiu/die-1-left").As(out game.die[1]),
            Ui.Picture("die2", InDisc(597, 279, 53), "taixiu/die-1-right").As(out game.die[2])).Hidden().As(out game.dice),
        new Node("speed", All, new SpeedLines()).Hidden().As(out game.speed),
        Ui.Picture("sign", In(419, 352, 262, 80), "taixiu/result-plate", null, false,
            Ui.Text("number", TextPlace.Mid(40, 51).Inside, "", new TextStyle(30, Weight.ExtraBold, SKColors.White).Outlined(5, "#1E0818")).As(out game.signNumber),
            Ui.Text("text", TextPlace.Mid(162, 48, 170).Inside, "", new TextStyle(23, Weight.ExtraBold, SKColors.White).Outlined(5, "#1E0818")).As(out game.signText)).Hidden().As(out game.sign),
        BowlDragControl.Make().As(out game.bowl),
        Ui.Surface("wait", InDisc(550, 88, 44), new Surface(Palette.Clock, 44) { Line = Palette.LeafFrame, LineWidth = 4.5f },
            Ui.Text("seconds", TextPlace.Mid(44, 60).Inside, "", new TextStyle(46, Weight.ExtraBold, SKColors.White).Outlined(5, Palette.Jade4)).As(out game.waitSeconds)).Hidden().As(out game.wait));

    private static Node Strip(TXControl game)
    {
        Node strip = new("results", All);
        for (int i = 0; i < TXControl.MostCells; i++)
        {
            int cell = i;
            strip.Add(Ui.Pressable("cell" + i, InDisc(66 + i * 46, 452, 20.5f), () => game.ClickPostion(cell), new PressLook { Rise = 3 },
                Ui.Picture("dot", All, "taixiu/dot-big").As(out game.dots[i])).Hidden().As(out game.cells[i]));
        }

        return strip.PastTab().With(Ui.RoundButton("trend", InDisc(1044, 451, 24), "chart", clicked: () => game.OpenTrack(true)));
    }

    private static Node Stakes(TXControl game)
    {
        Node stakes = new("stakes", All);
        for (int i = 0; i < Chips.Length; i++)
        {
            int gold = Chips[i].Gold;
            stakes.Add(Ui.Pressable("chip" + i, InDisc(80 + i * 94, 553, 47), () => game.OpenVirtualKeyBoard(gold), new PressLook { Rise = 4, Radius = 47 },
                Ui.Picture("chip", All, "feast/chip-" + Chips[i].Name).With(new LargerInSmall { By = 1.28f }).As(out game.chips[i])).Sounding("sl7_click"));
        }

        return stakes;
    }
}
