using System.Numerics;
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>Places count from the corner of the window.</summary>
internal static class FeastLook
{
    public const float LidTurns = 24;

    /// <summary>From the bowl to its side, y upward.</summary>
    public static readonly Vector2 LidSlides = new(112, -150);

    public static readonly (int Gold, string Name)[] Chips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"), (1_000_000, "1m"), (10_000_000, "10m"),
    ];

    public static Node Make()
    {
        GamePanel report = HundredRounds.Panel();
        FeastControl game = new(report);
        return GameWindow.Make(game, new()
        {
            Title = "Bầu Cua",
            Box = On(263, 128, 1180, 680),
            Picture = "feast/window",
            Dots = 876,
            SaysBelow = 46,
            Corner = [("chat", game.OpenChat)],
            Panels = [FeastLists.Guide(), FeastLists.History(() => game.HasBet), report],
            Parts =
            [
                Ui.Text("number", TextPlace.Left(226, 46).Inside, "", new(18, Weight.SemiBold, Palette.Rose)).With(new WideOnly()).As(out game.number),
                .. Face.All.Select((face, i) => Field.Make(face, In(26 + i % 3 * 264, 64 + i / 3 * 228, 250, 214), () => game.BetPerElement(i)).As(out game.fields[i])),
                Clock(game),
                Bowl(game),
                ResultStrip.Make().As(out game.strip),
                Ui.Surface("wait", InDisc(846, 98, 31), new Surface(Palette.Clock, 31) { Line = Palette.LeafFrame, LineWidth = 3.5f },
                    Ui.Text("seconds", TextPlace.Mid(31, 43).Inside, "", new TextStyle(32, Weight.ExtraBold, SKColors.White).Outlined(5, Palette.Jade4)).As(out game.waitSeconds)).Hidden().As(out game.wait),
                Stakes(game),
                Actions(game),
                Ui.Group("sparks", All).As(out game.sparks),
                OwnValue(game),
            ],
        });
    }

    public static Node Turned(this Node node, float degrees)
    {
        node.Rotation = degrees;
        return node;
    }

    private static Node Clock(FeastControl game) => Ui.Group("clock", InDisc(986, 226, 152.5f),
        new Node("ring", All, new Ring { Track = false, Width = 13, ArcWidth = 13 }.Out(out game.clockRing)),
        Ui.Text("caption", TextPlace.Mid(152.5f, 113).Inside, "", new(20, Weight.Bold, SKColor.Parse("#BFF5DE"))).As(out game.caption),
        Ui.Text("seconds", TextPlace.Mid(152.5f, 176, 240).Inside, "", new TextStyle(62, Weight.ExtraBold, SKColors.White).Outlined(8, "#1E0818")).As(out game.clockSeconds)).As(out game.clock);

    private static Node Bowl(FeastControl game) => Ui.Group("bowl", InDisc(986, 226, 169),
        Ui.Picture("light", InDisc(169, 169, 214), "effects/glow-disc").As(out game.light),
        Ui.Picture("picture", All, "feast/bowl"),
        Ui.Group("dice", All,
            Ui.Picture("die0", InDisc(145, 107, 58), "feast/die-gourd").Turned(-5).As(out game.die[0]),
            Ui.Picture("die1", InDisc(111, 203, 58), "feast/die-gourd").Turned(9).As(out game.die[1]),
            Ui.Picture("die2", InDisc(215, 149, 58), "feast/die-gourd").Turned(-13).As(out game.die[2])).As(out game.dice),
        Ui.Picture("lid", InDisc(169, 169, 145), "feast/lid").As(out game.lid)).Hidden().As(out game.bowl);

    private static Node Stakes(FeastControl game)
    {
        Node stakes = new("stakes", All);
        for (int i = 0; i < Chips.Length; i++)
        {
            int gold = Chips[i].Gold;
            stakes.Add(Chip("chip" + i, 74 + i * 82, 47, () => game.TakeChip(gold), Ui.Picture("chip", All, "feast/chip-" + Chips[i].Name).As(out game.chips[i])));
        }

        return stakes.With(Chip("own chip", 660, 44, game.OpenAnotherBet,
            Ui.Surface("chosen", InDisc(44, 44, 43), new Surface(SKColors.Transparent, 99) { Line = Palette.GoldFace, LineWidth = 5, Glow = (Palette.Gold2.Fade(0.5f), 6) }).Hidden().As(out game.ownChosen),
            Ui.Picture("chip", All, "chips/chip-plain"),
            Ui.Surface("middle", InDisc(44, 44, 21), new Surface(Palette.Cream, 99),
                Ui.Icon("keyboard", In(8, 8, 26, 26), Palette.Red3).As(out game.keyboard)),
            Ui.Surface("band", In(0, 31, 88, 26), new Surface(Palette.Cream, 99) { Line = Palette.Red3, LineWidth = 2 }).Hidden().As(out game.ownBand),
            Ui.Text("gold", TextPlace.Mid(44, 51, 78).Inside, "", new(24, Weight.ExtraBold, Palette.Red3)).As(out game.ownWorth)));
    }

    private static Node Chip(string name, float x, float radius, Action clicked, params Node[] parts) =>
        Ui.Pressable(name, InDisc(x, 589, radius), clicked, new PressLook { Rise = 4, Radius = radius }, Ui.Group("face", All, parts).With(new LargerInSmall { By = 1.28f })).Sounding("sl7_click");

    private static Node Actions(FeastControl game) => Ui.Group("actions", All,
        Ui.Button("rebet", In(726, 535, 194, 48), "Đặt lại", ButtonColour.Blue, () => game.DoAction("rebet")).As(out game.rebet),
        Ui.Button("doublerebet", In(936, 535, 194, 48), "Gấp đôi", ButtonColour.Blue, () => game.DoAction("doublerebet")).As(out game.twice),
        Ui.Button("delete", In(726, 593, 194, 48), "Xóa", ButtonColour.Blue, () => game.DoAction("delete")).As(out game.delete),
        Ui.Button("accept", In(936, 593, 194, 48), "Xác nhận", clicked: () => game.DoAction("accept")).As(out game.accept));

    /// <summary>It hangs under its chip, over the frame.</summary>
    private static Node OwnValue(FeastControl game) => Ui.Surface("own value", In(256, 652, 480, 92), new HangingPanel(404), new Cover(), new Pane { Closes = game.KeepBet },
        Ui.Field("value", In(18, 17, 312, 58), "Giá trị chip").With(new AmountField { Most = int.MaxValue }.Out(out game.amount), Ui.Coin(InDisc(284, 29, 15))).As(out game.value),
        Ui.RoundButton("clear", InDisc(370, 45, 26), "x", clicked: () => game.SetAnotherBet(clear: true)),
        Ui.RoundButton("take", InDisc(434, 45, 26), "check", ButtonColour.Jade, () => game.SetAnotherBet(clear: false))).Hidden().As(out game.ownValue);

    /// <summary>A dark box with a point that shows what it belongs to.</summary>
    private sealed record HangingPanel(float PointX) : Drawing
    {
        private static readonly SKColor ground = SKColor.Parse("#0A0E2E");

        public override float Margin => 60;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.Shadow(box, 20, 8, 10, 0.5f);
            using SKPathBuilder point = new();
            point.MoveTo(PointX - 14, 2);
            point.LineTo(PointX, -13);
            point.LineTo(PointX + 14, 2);
            using SKPath tip = point.Detach();
            canvas.Round(box, 20, ground);
            canvas.RoundLine(box.Inset(1), 19, Palette.Leaf, 2);
            canvas.Shape(tip, ground, -13, 2);
            canvas.Shape(tip, Palette.Leaf, -13, 2, line: 2);
            canvas.Round(SKRect.Create(PointX - 12, 1, 24, 4), 0, ground); // no line between the two
        }
    }
}
