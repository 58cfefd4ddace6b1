/*
 * Builds the node tree of the window and connects it to a TXControl in both directions. MakeNode
 * creates the control first; while the tree is put together, AssignTo stores the parts that the
 * control needs in its fields, and the buttons and switches get handlers that call back into it.
 * The helper methods each return one branch for the Content list and fill further fields on the
 * way. The control therefore has its parts only once the whole tree has been built.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Creates the window of Tài Xỉu. Positions are relative to the window's top left corner.</summary>
internal static class TaiXiuLook
{
    /// <summary>
    /// The clock, plate and dice are placed around x = 550, half of this width, as plain numbers,
    /// so they do not move if the width changes.
    /// </summary>
    public const float Width = 1100;

    /// <summary>
    /// The order here is the order on screen. Gold is what a press sends, and Name completes the
    /// picture name, as in "feast/chip-50k". The ninth chip ends at x = 879; a tenth would reach
    /// 973 and overlap the switch for lifting the bowl, which begins at 940.
    /// </summary>
    public static readonly (int Gold, string Name)[] Chips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"),
        (500_000, "500k"), (1_000_000, "1m"), (5_000_000, "5m"), (10_000_000, "10m"),
    ];

    public static Node MakeNode()
    {
        TXControl game = new();
        // The argument is evaluated before GameWindow.MakeNode is called, and its lists are
        // evaluated from top to bottom. Lambdas read the control's fields only when they run, but
        // plain arguments are read at once. NoticeBar must therefore come after the chip buttons
        // and the "lifting" group, or it would be given fields that are not yet assigned.
        return GameWindow.MakeNode(game, new()
        {
            Title = "Tài Xỉu",
            Box = OnCanvas(303, 170, Width, 620),
            Picture = "taixiu/window",
            DragHandleDotsX = 306,
            CornerButtons = [("chat", game.OpenChat)],
            Panels =
            [
                TaiXiuPanels.Guide(),
                TaiXiuPanels.History(game.IsResultHiddenInRound, () => game.HasBet),
                game.PastRoundDetails.Panel,
            ],
            Content =
            [
                new Node("halves", FillParent, new BettingSideLighting().AssignTo(out game.sideLighting)),
                Ui.Picture("wins", FillParent, "taixiu/big-wins").Hidden().AssignTo(out game.winnerPicture),
                BettingSideView.MakeNode(TaiXiuRound.TaiSide, "tai", "TÀI", "11 - 18", ButtonColour.Red,
                    () => game.OpenVirtualKeyBoard(KeypadKey.SelectTai))
                    .AssignTo(out game.sideViews[TaiXiuRound.TaiSide]),
                BettingSideView.MakeNode(TaiXiuRound.XiuSide, "xiu", "XỈU", "3 - 10", ButtonColour.Blue,
                    () => game.OpenVirtualKeyBoard(KeypadKey.SelectXiu))
                    .AssignTo(out game.sideViews[TaiXiuRound.XiuSide]),
                Ui.Text("session", TextPosition.Left(152, 45, 144).InParent, "", new(18, FontWeight.SemiBold, Palette.Rose))
                    .With(new HiddenInSmallWindow()).AssignTo(out game.roundNumberLabel),
                Ui.Balance("balance", InParent(726, 18, 214, 38), coinRadius: 19, style: TextStyles.Money)
                    .ShowOwnBalance(zoomFactor: 1.2f).With(new HiddenInSmallWindow()),
                MakeClock(game),
                MakeDiceArea(game),
                MakeResultStrip(game),
                MakeChipButtons(game).AssignTo(out game.chipButtons),
                Ui.Group("lifting", FillParent,
                    Ui.Text("label", TextPosition.Centre(982, 522).InParent, "Tự nặn", new(17, FontWeight.SemiBold, Palette.Rose)),
                    Ui.Switch("molding", InParent(940, 537, 84, 40), changed: game.Molding).AssignTo(out game.manualRevealToggle))
                    .AssignTo(out game.manualRevealOption),
                NoticeBar.MakeNode(game.chipButtons, game.manualRevealOption).AssignTo(out game.notice),
                new Node("purse", FillParent, new CoinStream().AssignTo(out game.balanceCoinStream)),
                Keypad.MakeNode(game.OpenVirtualKeyBoard).AssignTo(out game.keypad),
                TrendChartPanel.MakeNode().AssignTo(out game.trendChart),
            ],
        });
    }

    /// <summary>
    /// The children are placed relative to this group, whose box reaches 160 to each side of its
    /// centre, so x = 160 is its middle and y = 190 is 268 in the window. The result ring in
    /// MakeDiceArea has the same centre and size, so it appears exactly where this ring was.
    /// </summary>
    private static Node MakeClock(TXControl game) => Ui.Group("clock", AroundPointInParent(550, 238, 160),
        new Node("ring", FillParent, new ProgressRing { RingWidth = 16, ArcWidth = 14 }.AssignTo(out game.clockRing)),
        Ui.Text("seconds", TextPosition.Centre(160, 190).InParent, "",
            new TextStyle(118, FontWeight.ExtraBold, SKColors.White).WithOutline(8, "#1E0818"))
            .AssignTo(out game.clockLabel),
        Ui.Text("phase", TextPosition.Centre(160, 238, 230).InParent, "",
            new TextStyle(25, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#1E0818"))
            .AssignTo(out game.phaseLabel))
        .AssignTo(out game.clock);

    /// <summary>Creates the plate, the dice and the bowl, which take the place of the clock when betting has closed.</summary>
    private static Node MakeDiceArea(TXControl game) => Ui.Group("middle", FillParent,
        new Node("ring", AroundPointInParent(550, 238, 160),
            new ProgressRing { RingWidth = 16, ArcWidth = 14 }.AssignTo(out game.resultClockRing)).Hidden(),
        new Node("coins", FillParent, new CoinStream().AssignTo(out game.coinStream)),
        Ui.Picture("plate", AroundPointInParent(550, 238, 159), "taixiu/plate").Hidden().AssignTo(out game.plate),
        new Node("gleam", AroundPointInParent(550, 238, 136), new ClipMask(136),
            Ui.Picture("light", AroundPointInParent(136, 136, 190), "effects/glow-disc").AssignTo(out game.bowlGlowPicture))
            .Hidden().AssignTo(out game.bowlGlow),
        Ui.Group("dice", FillParent,
            Ui.Picture("die0", AroundPointInParent(551, 198, 53), "taixiu/die-1").AssignTo(out game.diePictures[0]),
            Ui.Picture("die1", AroundPointInParent(502, 276, 53), "taixiu/die-1-left").AssignTo(out game.diePictures[1]),
            Ui.Picture("die2", AroundPointInParent(597, 279, 53), "taixiu/die-1-right").AssignTo(out game.diePictures[2]))
            .Hidden().AssignTo(out game.dice),
        new Node("speed", FillParent, new SpeedLines()).Hidden().AssignTo(out game.speed),
        Ui.Picture("sign", InParent(419, 352, 262, 80), "taixiu/result-plate", null, false,
            Ui.Text("number", TextPosition.Centre(40, 51).InParent, "",
                new TextStyle(30, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#1E0818"))
                .AssignTo(out game.statusSignNumber),
            Ui.Text("text", TextPosition.Centre(162, 48, 170).InParent, "",
                new TextStyle(23, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#1E0818"))
                .AssignTo(out game.statusSignText))
            .Hidden().AssignTo(out game.statusSign),
        BowlDragControl.MakeNode().AssignTo(out game.bowl),
        Ui.Surface("wait", AroundPointInParent(550, 88, 44),
            new Surface(Palette.ClockBackground, 44) { Line = Palette.GoldLeafFrame, LineWidth = 4.5f },
            Ui.Text("seconds", TextPosition.Centre(44, 60).InParent, "",
                new TextStyle(46, FontWeight.ExtraBold, SKColors.White).WithOutline(5, Palette.Jade4))
                .AssignTo(out game.waitSeconds))
            .Hidden().AssignTo(out game.smallClock));

    /// <summary>
    /// The cells start hidden, and ShowResults activates as many as there are results.
    /// </summary>
    private static Node MakeResultStrip(TXControl game)
    {
        Node strip = new("results", FillParent);
        for (int i = 0; i < TXControl.ResultCellCount; i++)
        {
            // The handler needs its own copy: all lambdas in a for loop share i, so after the loop
            // every press would report ResultCellCount instead of its cell.
            int cell = i;
            PressableLook look = new() { HoverRise = 3 };
            Node dot = Ui.Picture("dot", FillParent, "taixiu/dot-big").AssignTo(out game.resultDots[i]);
            // Cells are 41 wide and 46 apart, which leaves a gap of 5: cell 0 is centred on 66 and
            // cell 1 on 112. The newest dot is enlarged to 50 and fills most of the gap.
            strip.Add(Ui.Pressable("cell" + i, AroundPointInParent(66 + i * 46, 452, 20.5f), () => game.ClickPostion(cell), look, dot)
                .Hidden().AssignTo(out game.cells[i]));
        }

        return strip.WithoutTabStop()
            .With(Ui.RoundButton("trend", AroundPointInParent(1044, 451, 24), "chart", clicked: () => game.OpenTrack(true)));
    }

    /// <summary>
    /// The returned node becomes game.chipButtons, which NoticeBar receives.
    /// </summary>
    private static Node MakeChipButtons(TXControl game)
    {
        Node stakes = new("stakes", FillParent);
        for (int i = 0; i < Chips.Length; i++)
        {
            // Read here and not in the handler, where i would already be 9 at the time of a press
            // and lie outside the list.
            int gold = Chips[i].Gold;
            PressableLook look = new() { HoverRise = 4, Radius = 47 };
            Node picture = Ui.Picture("chip", FillParent, "feast/chip-" + Chips[i].Name)
                .With(new SmallWindowZoom { Factor = 1.28f }).AssignTo(out game.chips[i]);
            // The step of 94 is twice the radius, so neighbours touch without overlapping: chip 0
            // covers x from 33 to 127 and chip 1 from 127 to 221.
            Box box = AroundPointInParent(80 + i * 94, 553, 47);
            // The same method also receives KeypadKey.SelectTai and KeypadKey.SelectXiu from the
            // two sides, so an amount in Chips must differ from those keys.
            stakes.Add(Ui.Pressable("chip" + i, box, () => game.OpenVirtualKeyBoard(gold), look, picture).WithClickSound("sl7_click"));
        }

        return stakes;
    }
}
