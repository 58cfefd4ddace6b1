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

    /// <summary>Where the coins of a win come to rest on their field.</summary>
    public static readonly (float X, float Y, float Radius)[] CoinPlaces = [(8, 98, 20), (30, 134, 14), (228, 62, 17), (244, 104, 21), (206, 142, 13)];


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
            Panels = [FeastLists.Guide(), FeastLists.History(), report],
            Parts =
            [
                Ui.Text("number", TextPlace.Left(226, 46).Inside, "", new(18, Weight.SemiBold, Palette.Rose)).With(new WideOnly()),
                .. Face.All.Select((face, i) => Field(game, face, i)),
                Clock(),
                Bowl(),
                ResultStrip.Make(),
                Ui.Surface("wait", InDisc(846, 98, 31), new Surface("#17A67F #0B6B5A #063F3C", 31) { Line = Palette.LeafFrame, LineWidth = 3.5f },
                    Ui.Text("seconds", TextPlace.Mid(31, 43).Inside, "", new TextStyle(32, Weight.ExtraBold, SKColors.White).Outlined(5, Palette.Jade4))).Hidden(),
                Stakes(game),
                Actions(game),
                Ui.Group("sparks", All),
                OwnValue(game),
            ],
        });
    }

    private static Node Field(FeastControl game, Face face, int number) => new(face.Picture, In(26 + number % 3 * 264, 64 + number / 3 * 228, 250, 214),
        new Button { Clicked = () => game.BetPerElement(number), Sound = "" },
        new PressLook { Light = 0.12f, Radius = 20, PressedScale = 0.985f, OffAlpha = 1 },
        new FigureLook(),
        Ui.Picture("lit", All, "feast/field-lit", null, false,
            new Node("clip", In(5, 5, 240, 204), new Clip(18), new Node("rays", InDisc(120, 79, 190), new Rays(SKColors.White)))).Hidden(),
        Ui.Picture("figure", InDisc(125, 102, 61), "feast/" + face.Picture),
        Ui.Text("name", TextPlace.Left(20, 37).Inside, face.Name, new TextStyle(22, Weight.ExtraBold, SKColors.White).Outlined(5, face.Dark)),
        Ui.Text("pot", TextPlace.Mid(125, 191, 180).Inside, "0", new(22, Weight.ExtraBold, SKColors.White)).With(new CountUp { Format = FeastControl.Short }),
        Own(),
        Ui.Surface("shade", All, new Surface(SKColor.Parse("#08030C").Fade(0.62f), 20)).Hidden(),
        Ui.Group("coins", All),
        Ui.Text("prize", TextPlace.Mid(125, 154, 236).Inside, "", new TextStyle(44, Weight.ExtraBold, Palette.GoldText).Outlined(11, face.Dark)).Turned(3).Hidden());

    private static Node Turned(this Node node, float degrees)
    {
        node.Rotation = degrees;
        return node;
    }

    /// <summary>The own bet grows to the left with its number.</summary>
    private static Node Own() => new Node("own")
    {
        Pivot = new(1, 0.5f),
        Box = In(240, 12, 0, 38),
    }.With(
        new Skin(new OwnBet(IsSure: true)), new Row { Fit = true, Gap = 6, Padding = 7 },
        Ui.Picture("chip", In(0, 0, 32, 32), "chips/chip-plain"),
        new Node("gold", In(0, 0, 0, 0), new Label("", new(21, Weight.ExtraBold, Palette.Gold2)) { Fit = true, Maximum = 120 })).Hidden();

    private static Node Clock() => Ui.Group("clock", InDisc(986, 226, 152.5f),
        new Node("ring", All, new Ring { Track = false, Width = 13, ArcWidth = 13 }),
        Ui.Text("caption", TextPlace.Mid(152.5f, 113).Inside, "", new(20, Weight.Bold, SKColor.Parse("#BFF5DE"))),
        Ui.Text("seconds", TextPlace.Mid(152.5f, 176, 240).Inside, "", new TextStyle(62, Weight.ExtraBold, SKColors.White).Outlined(8, "#1E0818")));

    private static Node Bowl() => Ui.Group("bowl", InDisc(986, 226, 169),
        Ui.Picture("light", InDisc(169, 169, 214), "effects/glow-disc"),
        Ui.Picture("picture", All, "feast/bowl"),
        Ui.Group("dice", All,
            Ui.Picture("die0", InDisc(145, 107, 58), "feast/die-gourd").Turned(-5),
            Ui.Picture("die1", InDisc(111, 203, 58), "feast/die-gourd").Turned(9),
            Ui.Picture("die2", InDisc(215, 149, 58), "feast/die-gourd").Turned(-13)),
        Ui.Picture("lid", InDisc(169, 169, 145), "feast/lid")).Hidden();

    private static Node Stakes(FeastControl game)
    {
        Node stakes = new("stakes", All);
        for (int i = 0; i < Chips.Length; i++)
        {
            int gold = Chips[i].Gold;
            stakes.Add(Chip("chip" + i, 74 + i * 82, 47, () => game.SetBet(gold), Ui.Picture("chip", All, "feast/chip-" + Chips[i].Name)));
        }

        return stakes.With(Chip("own chip", 660, 44, game.OpenAnotherBet,
            Ui.Surface("chosen", InDisc(44, 44, 43), new Surface(SKColors.Transparent, 99) { Line = Palette.GoldFace, LineWidth = 5, Glow = (Palette.Gold2.Fade(0.5f), 6) }).Hidden(),
            Ui.Picture("chip", All, "chips/chip-plain"),
            Ui.Surface("middle", InDisc(44, 44, 21), new Surface(Palette.Cream, 99),
                Ui.Icon("keyboard", In(8, 8, 26, 26), Palette.Red3),
                Ui.Text("gold", TextPlace.Mid(21, 27, 38).Inside, "", new(17, Weight.ExtraBold, Palette.Red3)))));
    }

    private static Node Chip(string name, float x, float radius, Action clicked, params ReadOnlySpan<Part> parts) =>
        Ui.Pressable(name, InDisc(x, 589, radius), clicked, new PressLook { Rise = 4, Radius = radius }, parts).Sounding("sl7_click");

    private static Node Actions(FeastControl game) => Ui.Group("actions", All,
        Ui.Button("rebet", In(726, 535, 194, 48), "Đặt lại", ButtonColour.Blue, () => game.DoAction("rebet")),
        Ui.Button("doublerebet", In(936, 535, 194, 48), "Gấp đôi", ButtonColour.Blue, () => game.DoAction("doublerebet")),
        Ui.Button("delete", In(726, 593, 194, 48), "Xóa", ButtonColour.Blue, () => game.DoAction("delete")),
        Ui.Button("accept", In(936, 593, 194, 48), "Xác nhận", clicked: () => game.DoAction("accept")));

    /// <summary>It hangs under its chip, over the frame.</summary>
    private static Node OwnValue(FeastControl game) => Ui.Surface("own value", In(256, 652, 480, 92), new HangingPanel(404), new Cover(), new Pane { Closes = game.KeepBet },
        Ui.Field("value", In(18, 17, 312, 58), "Giá trị chip").With(new AmountField { Most = int.MaxValue }, Ui.Coin(InDisc(284, 29, 15))),
        Ui.RoundButton("clear", InDisc(370, 45, 26), "x", clicked: () => game.SetAnotherBet(clear: true)),
        Ui.RoundButton("take", InDisc(434, 45, 26), "check", ButtonColour.Jade, () => game.SetAnotherBet(clear: false))).Hidden();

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

/// <summary>The plate of an own bet; its line is dashed until the server has taken the bet.</summary>
internal sealed record OwnBet(bool IsSure) : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Round(box, height / 2, Palette.JackpotWell);
        using SKPathEffect? dashes = IsSure ? null : SKPathEffect.CreateDash([8, 6], 0);
        using SKPaint line = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 2.5f, Color = Palette.Gold2, PathEffect = dashes };
        canvas.DrawRoundRect(box.Inset(1.25f), height / 2, height / 2, line);
    }
}

/// <summary>The animal of a field rises a little under the mouse.</summary>
internal sealed class FigureLook : ControlLook
{
    protected override void OnState(ControlState state, bool atOnce)
    {
        if (state != ControlState.Disabled)
        {
            Node.Find("figure")!.LiftTo(new(0, state == ControlState.Hover ? 4 : 0), 0.12);
        }
    }
}
