/*
 * Builds the game window as one tree of nodes and gives the control object the parts that change
 * during play. MakeNode creates the control first, and the private methods each build one area of
 * the window around it. While the tree is created, AssignTo writes nodes and components into
 * fields of the control, and the buttons get callbacks into it. Nothing here follows the round:
 * texts start empty, and parts for later moments start hidden. A part that loses its AssignTo
 * leaves its field in the control unset.
 */
using System.Numerics;
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>Creates the window of Bầu Cua. Positions are relative to the window's top left corner.</summary>
internal static class FeastLook
{
    /// <summary>
    /// MakeBowl creates the lid closed: unrotated and centred on the bowl at (986, 226). Moved by
    /// OpenLidOffset, its centre comes to (1098, 376), since -150 in y means downwards. With its
    /// radius of 145 it then reaches behind the result strip, which starts at y 402.
    /// </summary>
    public const float OpenLidDegrees = 24;

    /// <summary>The distance from the closed bowl to the lid when the bowl is open. Positive y is up.</summary>
    public static readonly Vector2 OpenLidOffset = new(112, -150);

    /// <summary>
    /// The index of an entry decides the place of its button and its slot in game.chips, and Name
    /// completes the picture path, as in "feast/chip-1k". Seven chips end at x 566. An eighth would
    /// land at 648, on top of the custom chip at 660.
    /// </summary>
    public static readonly (int Gold, string Name)[] Chips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"), (1_000_000, "1m"), (10_000_000, "10m"),
    ];

    /// <summary>
    /// The bet fields form a grid with three columns: face 4 is in column 1 and row 1, so its
    /// corner is at (26 + 264, 64 + 228) = (290, 292). The index also selects the slot in
    /// game.betFields and is what the field passes to BetPerElement.
    /// </summary>
    public static Node MakeNode()
    {
        // The control and the window's panel list must share this one instance, so it is created
        // before both.
        GamePanel statisticsPanel = FaceFrequencyChart.MakePanel();
        // The control has to exist before the content, because the out arguments below write into
        // its fields and the callbacks capture it.
        FeastControl game = new(statisticsPanel);
        return GameWindow.MakeNode(game, new()
        {
            Title = "Bầu Cua",
            Box = OnCanvas(263, 128, 1180, 680),
            Picture = "feast/window",
            DragHandleDotsX = 876,
            ToastOffset = 46,
            CornerButtons = [("chat", game.OpenChat)],
            Panels = [FeastPanels.Guide(), FeastPanels.History(() => game.HasBet), statisticsPanel],
            Content =
            [
                Ui.Text("number", TextPosition.Left(226, 46).InParent, "", new(18, FontWeight.SemiBold, Palette.Rose))
                    .With(new HiddenInSmallWindow()).AssignTo(out game.number),
                .. DieFace.All.Select((face, i) =>
                    BetField.MakeNode(face, InParent(26 + i % 3 * 264, 64 + i / 3 * 228, 250, 214), () => game.BetPerElement(i))
                        .AssignTo(out game.betFields[i])),
                MakeClock(game),
                MakeBowl(game),
                ResultStrip.MakeNode().AssignTo(out game.resultStrip),
                Ui.Surface("wait", AroundPointInParent(846, 98, 31),
                    new Surface(Palette.ClockBackground, 31) { Line = Palette.GoldLeafFrame, LineWidth = 3.5f },
                    Ui.Text("seconds", TextPosition.Centre(31, 43).InParent, "",
                        new TextStyle(32, FontWeight.ExtraBold, SKColors.White).WithOutline(5, Palette.Jade4))
                        .AssignTo(out game.waitSeconds))
                    .Hidden().AssignTo(out game.smallClock),
                MakeChipButtons(game),
                MakeActionButtons(game),
                Ui.Group("sparks", FillParent).AssignTo(out game.sparks),
                MakeCustomChipPanel(game),
            ],
        });
    }

    /// <summary>
    /// Changes the node itself and returns it, so that the call can stand in a chain before
    /// AssignTo.
    /// </summary>
    public static Node WithRotation(this Node node, float degrees)
    {
        node.Rotation = degrees;
        return node;
    }

    /// <summary>
    /// Clock and bowl have the same centre in the window. The bowl starts hidden, so the clock is
    /// what the player sees first. Positions inside count from the clock's own box, which is 305
    /// wide, hence the middle at 152.5.
    /// </summary>
    private static Node MakeClock(FeastControl game) => Ui.Group("clock", AroundPointInParent(986, 226, 152.5f),
        new Node("ring", FillParent, new ProgressRing { HasTrack = false, RingWidth = 13, ArcWidth = 13 }.AssignTo(out game.clockRing)),
        Ui.Text("caption", TextPosition.Centre(152.5f, 113).InParent, "", new(20, FontWeight.Bold, SKColor.Parse("#BFF5DE")))
            .AssignTo(out game.caption),
        Ui.Text("seconds", TextPosition.Centre(152.5f, 176, 240).InParent, "",
            new TextStyle(62, FontWeight.ExtraBold, SKColors.White).WithOutline(8, "#1E0818"))
            .AssignTo(out game.clockLabel))
        .AssignTo(out game.clock);

    /// <summary>
    /// The dice start with the same picture and differ in place, angle and index in diePictures.
    /// Seen as circles of radius 58, they reach at most about 125 from the centre (die1: 67 + 58),
    /// so the closed lid with radius 145 covers them. Keep that limit when moving a die. They have
    /// a group of their own, so the control can address them together, apart from bowl and lid.
    /// </summary>
    private static Node MakeBowl(FeastControl game) => Ui.Group("bowl", AroundPointInParent(986, 226, 169),
        Ui.Picture("light", AroundPointInParent(169, 169, 214), "effects/glow-disc").AssignTo(out game.bowlLight),
        Ui.Picture("picture", FillParent, "feast/bowl"),
        Ui.Group("dice", FillParent,
            Ui.Picture("die0", AroundPointInParent(145, 107, 58), "feast/die-gourd").WithRotation(-5).AssignTo(out game.diePictures[0]),
            Ui.Picture("die1", AroundPointInParent(111, 203, 58), "feast/die-gourd").WithRotation(9).AssignTo(out game.diePictures[1]),
            Ui.Picture("die2", AroundPointInParent(215, 149, 58), "feast/die-gourd").WithRotation(-13).AssignTo(out game.diePictures[2]))
            .AssignTo(out game.dice),
        Ui.Picture("lid", AroundPointInParent(169, 169, 145), "feast/lid").AssignTo(out game.lid))
        .Hidden().AssignTo(out game.bowl);

    private static Node MakeChipButtons(FeastControl game)
    {
        Node chipButtons = new("stakes", FillParent);
        for (int i = 0; i < Chips.Length; i++)
        {
            // The callback runs long after the loop and needs a variable of its own for each pass.
            // If it read Chips[i] instead, i would by then be Chips.Length, which is out of range.
            int gold = Chips[i].Gold;
            Node chipPicture = Ui.Picture("chip", FillParent, "feast/chip-" + Chips[i].Name).AssignTo(out game.chips[i]);
            chipButtons.Add(MakeChipButton("chip" + i, 74 + i * 82, 47, () => game.SelectChip(gold), chipPicture));
        }

        // The custom chip calls OpenAnotherBet instead of selecting a fixed value. At first it
        // shows the keyboard icon. The band is hidden and the label empty, because no value has
        // been entered yet. Its radius is 44, so the parts are laid out in a box of 88 by 88.
        return chipButtons.With(MakeChipButton("own chip", 660, 44, game.OpenAnotherBet,
            Ui.Surface("chosen", AroundPointInParent(44, 44, 43),
                new Surface(SKColors.Transparent, 99) { Line = Palette.GoldFace, LineWidth = 5, Glow = (Palette.Gold2.Fade(0.5f), 6) })
                .Hidden().AssignTo(out game.customChipHighlight),
            Ui.Picture("chip", FillParent, "chips/chip-plain"),
            Ui.Surface("middle", AroundPointInParent(44, 44, 21), new Surface(Palette.Cream, 99),
                Ui.Icon("keyboard", InParent(8, 8, 26, 26), Palette.Red3).AssignTo(out game.keyboardIcon)),
            Ui.Surface("band", InParent(0, 31, 88, 26), new Surface(Palette.Cream, 99) { Line = Palette.Red3, LineWidth = 2 })
                .Hidden().AssignTo(out game.customChipBand),
            Ui.Text("gold", TextPosition.Centre(44, 51, 78).InParent, "", new(24, FontWeight.ExtraBold, Palette.Red3))
                .AssignTo(out game.customChipLabel)));
    }

    /// <summary>
    /// Positions in the parts count from the button's box, which is twice the radius wide and high.
    /// The centre at y 589 is fixed here, which keeps all chips in one row.
    /// </summary>
    private static Node MakeChipButton(string name, float x, float radius, Action clicked, params Node[] parts)
    {
        PressableLook look = new() { HoverRise = 4, Radius = radius };
        // The zoom for the small window belongs to this inner group, so the pressable node around
        // it keeps the box given by the radius.
        Node face = Ui.Group("face", FillParent, parts).With(new SmallWindowZoom { Factor = 1.28f });
        return Ui.Pressable(name, AroundPointInParent(x, 589, radius), clicked, look, face).WithClickSound("sl7_click");
    }

    /// <summary>
    /// Each button passes its action to DoAction as a text. The compiler cannot check these texts,
    /// so a changed one must be changed in the control as well.
    /// </summary>
    private static Node MakeActionButtons(FeastControl game) => Ui.Group("actions", FillParent,
        Ui.Button("rebet", InParent(726, 535, 194, 48), "Đặt lại", ButtonColour.Blue, () => game.DoAction("rebet"))
            .AssignTo(out game.repeatBetButton),
        Ui.Button("doublerebet", InParent(936, 535, 194, 48), "Gấp đôi", ButtonColour.Blue, () => game.DoAction("doublerebet"))
            .AssignTo(out game.doubleBetButton),
        Ui.Button("delete", InParent(726, 593, 194, 48), "Xóa", ButtonColour.Blue, () => game.DoAction("delete"))
            .AssignTo(out game.removeChipsButton),
        Ui.Button("accept", InParent(936, 593, 194, 48), "Xác nhận", clicked: () => game.DoAction("accept"))
            .AssignTo(out game.confirmBetButton));

    /// <summary>Creates the panel for the value of the custom chip. It hangs below that chip, over the edge of the window.</summary>
    private static Node MakeCustomChipPanel(FeastControl game) => Ui.Surface(
        "own value", InParent(256, 652, 480, 92), new HangingPanelBackground(404),
        new InputBlocker(),
        new Pane { CloseRequested = game.RestorePreviousChip },
        Ui.Field("value", InParent(18, 17, 312, 58), "Giá trị chip")
            .With(
                new AmountField { MaxAmount = int.MaxValue }.AssignTo(out game.customChipAmount),
                Ui.Coin(AroundPointInParent(284, 29, 15)))
            .AssignTo(out game.customChipField),
        Ui.RoundButton("clear", AroundPointInParent(370, 45, 26), "x", clicked: () => game.SetAnotherBet(clear: true)),
        Ui.RoundButton("take", AroundPointInParent(434, 45, 26), "check", ButtonColour.Jade, () => game.SetAnotherBet(clear: false)))
        .Hidden().AssignTo(out game.customChipPanel);

    /// <summary>A dark box with a small triangle at the top, which points at the custom chip.</summary>
    private sealed record HangingPanelBackground(float ArrowTipX) : Drawing
    {
        private static readonly SKColor backgroundColour = SKColor.Parse("#0A0E2E");

        /// <summary>
        /// The tip rises 13 above the box and the shadow spreads past its edges, so the drawing
        /// needs room outside its width and height.
        /// </summary>
        public override float Margin => 60;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.DrawShadow(box, 20, 8, 10, 0.5f);
            using SKPathBuilder tipBuilder = new();
            // ArrowTipX counts from the panel's left edge: 256 + 404 = 660, the centre of the
            // custom chip in MakeChipButtons. If the chip or the panel moves, this value must
            // follow. The base lies at y 2, inside the box, so that no gap opens between the two
            // shapes.
            tipBuilder.MoveTo(ArrowTipX - 14, 2);
            tipBuilder.LineTo(ArrowTipX, -13);
            tipBuilder.LineTo(ArrowTipX + 14, 2);
            using SKPath tip = tipBuilder.Detach();
            canvas.FillRoundRect(box, 20, backgroundColour);
            // The line is 2 wide and centred on its path, so an inset of 1 keeps it inside the
            // box. The radius shrinks by the same 1 to stay parallel to the corner.
            canvas.StrokeRoundRect(box.Inset(1), 19, Palette.GoldLeaf, 2);
            // The tip comes after the box so that it covers the box's border. Its path is left
            // open: filling closes it, while the outline gets only the two slanted sides.
            canvas.DrawShape(tip, backgroundColour, -13, 2);
            canvas.DrawShape(tip, Palette.GoldLeaf, -13, 2, lineWidth: 2);
            canvas.FillRoundRect(SKRect.Create(ArrowTipX - 12, 1, 24, 4), 0, backgroundColour); // removes the line between triangle and box
        }
    }
}
