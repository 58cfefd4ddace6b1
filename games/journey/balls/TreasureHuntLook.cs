/*
 * Builds the node tree of the treasure hunt, and changes the look of single prize rows. MakeNode
 * creates the screen and the game, calls the private Make methods for the bars, the list and the
 * total, and puts both objects into the root node. While the tree grows, AssignTo stores nodes and
 * components in fields of the screen, so those fields are only complete when MakeNode returns.
 * Clicks on the drop button, the open-all button and the total go to methods of the game. No state
 * of a round is kept here: the static fields are shared by all rows and rounds.
 */
using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

internal static class TreasureHuntLook
{
    /// <summary>
    /// Distance from the top of one row to the top of the next: a row is 54 high, which leaves a
    /// gap of 8. A change of the height in MakeRow must be repeated where the gap is calculated in
    /// MakeTreasureList.
    /// </summary>
    public const float RowSpacing = 62;

    /// <summary>The position of the hand in the monkey king's picture, where a thrown ball starts.</summary>
    public static readonly Vector2 HandPosition = new(302, 95);

    private static readonly Surface rowSurface = new("#8C1A0410", 27) { Line = SKColor.Parse("#7A4A3A"), LineWidth = 1.5f };
    /// <summary>
    /// Static fields are initialised in the order of their declaration, so rowSurface must stay
    /// above this line; otherwise the copy would be made from a value that is not set yet.
    /// </summary>
    private static readonly Surface newestRowSurface = rowSurface with
    {
        Line = Palette.Gold2,
        LineWidth = 2.5f,
        Glow = (Palette.Gold2.Fade(0.5f), 5),
    };

    public static Node MakeNode(BonusRound round)
    {
        // The game needs the screen in its constructor, so the screen comes first. At this point
        // neither can use the nodes, because the expression below is what fills the screen's
        // fields.
        SanBauVatGamePlay screen = new(round);
        SanBauVatTDK game = new(round, screen);
        TextStyle timeoutStyle = new TextStyle(88, FontWeight.ExtraBold, SKColors.White).WithOutline(12, Palette.Navy);
        TextStyle prizeStyle = new TextStyle(52, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Red4);
        Surface hintBackground = new("#F00A0E2E", 18) { Line = Palette.GoldLeaf, LineWidth = 1.8f, Shadow = (4, 4, 0.45f) };
        // Sun, ring, hint, plate and total view share the centre (853, 446) and have to be moved
        // together. The hint, for example, has its centre at 755 + 196 / 2 = 853 and 407 + 78 / 2
        // = 446. The "OnCanvas" boxes take canvas coordinates at any depth of the tree, and the
        // "InParent" ones count from the parent's corner. The hint, the plate and the thrown ball
        // start hidden, and the patience label starts empty.
        return new Node("balls", FillParent, new InputBlocker(), screen,
            Ui.Picture("sky", FillParent, "journey/background"),
            new Node("sun", AroundPointOnCanvas(853, 446, 520), new DrawingView(new LightDisc(SKColor.Parse("#8CFFD98A"), 0.6f))),
            Ui.Picture("king", OnCanvas(44, 148, 400, 480), "journey/king-throws").AssignTo(out screen.king),
            TreasureRing.MakeNode(AroundPointOnCanvas(853, 446, 350), out screen.treasureRing),
            Ui.Text("patience", Centre(853, 477), "", timeoutStyle).AssignTo(out screen.timeoutLabel),
            Ui.Surface("hint", OnCanvas(755, 407, 196, 78), hintBackground,
                Ui.Paragraph("text", InParent(0, 8, 196, 62), "Bấm vào vòng\nđể bóng rơi ngay",
                    new(20, FontWeight.Bold, Palette.Cream), Align.Centre))
                .Hidden().AssignTo(out screen.skipHint),
            Ui.Picture("plate", OnCanvas(653, 392, 400, 107), "drop/result-plate", null, false,
                Ui.Text("prize", Centre(200, 70, 290).InParent, "", prizeStyle))
                .Hidden().AssignTo(out screen.prizePlate),
            Ui.Picture("thrown", AroundPointOnCanvas(0, 0, 39), "drop/ball").Hidden().AssignTo(out screen.thrownBall),
            MakeTreasureList(round, screen),
            MakeTotalView(game, screen).AssignTo(out screen.totalView),
            MakeTopBar(screen),
            MakeControlBar(game, screen),
            game);
    }

    /// <summary>
    /// The back button is disabled and not stored in the screen, whereas the settings button works
    /// from the start. Its lambda asks screen.Host for the ScreenOpener at the click, not while the
    /// tree is being built.
    /// </summary>
    private static Node MakeTopBar(SanBauVatGamePlay screen) => Ui.Group("top", FillParent,
        Ui.Surface("plaque", OnCanvas(688, 14, 330, 64), new TitlePlaque(),
            new Node("title", FillParent, new Label("Săn báu vật", TextStyles.WindowTitle))),
        Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back").WithDisabledButton(),
        Ui.Balance("gold", OnCanvas(92, 20, 250, 52)).ShowOwnBalance().AssignTo(out screen.balanceNode),
        new Node("settings place", FillParent).With(
            Ui.RoundButton("settings", AroundPointOnCanvas(1658, 46, 30), "gear",
                clicked: () => screen.Host.Get<ScreenOpener>().Open(Door.Settings))));

    // Disables a button that is only shown to keep the usual look of the control bar, or that becomes usable later.
    private static Node WithDisabledButton(this Node button)
    {
        // Changes the node in place and returns the same one, so that AssignTo can follow in the
        // chain. The node must have a Button.
        button.Get<Button>().Usable = false;
        return button;
    }

    /// <summary>
    /// The drop button and the clock occupy the same circle, with centre (1440, 866) and radius 78.
    /// At first the clock is hidden, and the button is visible but disabled.
    /// </summary>
    private static Node MakeControlBar(SanBauVatTDK game, SanBauVatGamePlay screen)
    {
        Surface winAmountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 2.5f };
        Surface clockBackground = new("#2A3A9C #10174A", 99) { Line = Palette.GoldLeaf, LineWidth = 3, Shadow = (5, 5, 0.42f) };
        // Must be set before the node below, which takes the ring as its component.
        screen.timeoutRing = new() { HasTrack = false };
        // With its radius of 92 the ring's box covers the drop button completely, so it must not
        // accept the pointer and compete for the clicks.
        Node timeoutRing = new("patience ring", AroundPointOnCanvas(1440, 866, 92), screen.timeoutRing) { AcceptsPointer = false };
        // Boxes directly in the strip are canvas positions, although the strip itself starts at y
        // = 812. Moving the strip alone would therefore not be a matter of changing one box.
        return Ui.Surface("strip", OnCanvas(0, 812, 1706, 148), new ScreenBar(IsAtBottom: true),
            Ui.SunkenArea("status", OnCanvas(60, 870, 552, 56), 99, 0.62f,
                Ui.Icon("clock", AroundPointInParent(34, 28, 14.5f), Palette.Jade1),
                Ui.Text("text", Left(66, 36, 470).InParent, "", new(23, FontWeight.Bold, Palette.Cream)).AssignTo(out screen.statusLabel)),
            Ui.Text("label", Centre(842, 862), "Đã thắng", TextStyles.Label),
            Ui.Surface("won", OnCanvas(644, 870, 396, 56), winAmountBackground,
                Ui.Text("amount", Centre(198, 41, 350).InParent, "0", new(36, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp().AssignTo(out screen.winAmountCounter))),
            Ui.Button("open all", OnCanvas(1074, 861, 200, 66), "Mở tất cả", ButtonColour.Blue, game.ShowUp, fontSize: 25)
                .WithDisabledButton().AssignTo(out screen.openAllBallsButton),
            timeoutRing,
            SpinButton.MakeNode("drop", AroundPointOnCanvas(1440, 866, 78), "Thả", game.Spin)
                .WithDisabledButton().AssignTo(out screen.dropBallButton),
            Ui.Surface("clock", AroundPointOnCanvas(1440, 866, 78), clockBackground,
                new Node("ring", AroundPointInParent(78, 78, 71.5f), new ProgressRing().AssignTo(out screen.clockRing)),
                Ui.Text("seconds", Centre(78, 100).InParent, "", new(60, FontWeight.ExtraBold, SKColors.White))
                    .AssignTo(out screen.clockLabel))
                .Hidden().AssignTo(out screen.clock),
            Ui.Text("label", Centre(1612, 874), "Còn lại", TextStyles.Label),
            Ui.Text("balls", Centre(1612, 907, 150), "", new(26, FontWeight.ExtraBold, Palette.Gold2)).AssignTo(out screen.ballCountLabel));
    }

    // ---- balls and prizes

    private static Node MakeTreasureList(BonusRound round, SanBauVatGamePlay screen)
    {
        // One row for each ball of the round, created in advance and without a prize. A BonusSize
        // of 0 gives an empty list, and a negative one makes Enumerable.Range throw.
        Node[] rows = [.. Enumerable.Range(0, round.BonusSize).Select(static _ => MakeRow())];
        // Eight rows fit without scrolling: 8 * 54 + 7 * 8 = 488 of the 498 units. The ninth would
        // start at 8 * 62 = 496.
        Node list = Ui.ScrollArea("list", InParent(26, 78, 260, 498), RowSpacing - 54, rows);
        // The screen gets the content inside the scroll view, not the list node around it.
        screen.prizeRows = list.Get<ScrollView>().Content!;
        return Ui.Surface("treasures", OnCanvas(1302, 128, 306, 608), new TreasurePanelBackground(),
            Ui.Text("title", Centre(153, 54).InParent, "Báu vật của bạn", new(24, FontWeight.ExtraBold, Palette.GoldText)),
            list).AssignTo(out screen.treasurePanel);
    }

    /// <summary>
    /// The names "ball" and "prize" are looked up by DimBall and ShowPrize, and SetRowHighlight
    /// needs the DrawingView on the row itself. Renaming or moving one of them breaks those methods
    /// only when they run.
    /// </summary>
    private static Node MakeRow() => new("row", InParent(0, 0, 254, 54), new DrawingView(rowSurface),
        Ui.Picture("ball", AroundPointInParent(28, 27, 26), "drop/ball"),
        Ui.Text("prize", Right(232, 36, 170).InParent, "", new(25, FontWeight.ExtraBold, Palette.GoldText)));

    /// <summary>
    /// Changes this row alone, so the caller also has to reset the row that was highlighted before.
    /// The two surfaces are shared between rows, which is why the drawing is replaced and not
    /// modified.
    /// </summary>
    public static void SetRowHighlight(Node ballRow, bool isNewest) =>
        ballRow.Get<DrawingView>().Drawing = isNewest ? newestRowSurface : rowSurface;

    /// <summary>
    /// Sets a fixed value, so a second call for the same row changes nothing.
    /// </summary>
    public static void DimBall(Node ballRow) => ballRow.Find("ball")!.Alpha = 0.38f;

    /// <summary>
    /// The amount gets the group separators of the current culture, so 1500000 becomes "1,500,000"
    /// in an English one. A prize of 0 appears as "0", which differs from the empty text of a row
    /// without a prize.
    /// </summary>
    public static void ShowPrize(Node ballRow, long prize)
    {
        DimBall(ballRow);
        ballRow.Get<Label>("prize").Text = $"{prize:N0}";
    }

    // ---- end of the hunt

    private static Node MakeTotalView(SanBauVatTDK game, SanBauVatGamePlay screen)
    {
        TextStyle titleStyle = new TextStyle(48, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Red4);
        Surface totalBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        // The group fills its parent, so a click does not have to hit the disc to reach
        // game.Leave. The rays have a radius of 430, but the mask cuts them off at 331, just
        // inside the shade's 336. They are centred at (331, 331) because their parent is 662 wide
        // and high.
        return Ui.Group("total", FillParent, new InputBlocker { Clicked = game.Leave },
            Ui.Surface("shade", AroundPointOnCanvas(853, 446, 336), new Surface("#3A0820", 999)),
            new Node("rays window", AroundPointOnCanvas(853, 446, 331), new ClipMask(331),
                new Node("rays", AroundPointInParent(331, 331, 430), new LightRays(Palette.Gold2))),
            Ui.Picture("light", AroundPointOnCanvas(853, 376, 260), "effects/glow-disc").WithAlpha(0.9f),
            Ui.Picture("treasure", AroundPointOnCanvas(853, 330, 145), "shop/coins-5").AssignTo(out screen.treasurePicture),
            Ui.Picture("ribbon", OnCanvas(533, 425, 640, 150), "effects/ribbon", null, false,
                Ui.Text("title", Centre(320, 87, 400).InParent, "Tổng thưởng", titleStyle)),
            Ui.Surface("sum", OnCanvas(638, 578, 430, 92), totalBackground,
                Ui.Text("gold", Centre(215, 68, 390).InParent, "0", new(62, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = AnimationSeconds.JackpotCountUp }.AssignTo(out screen.totalCounter))),
            new Node("confetti", FillParent,
                new FallingPictures(JourneyLook.ConfettiPictures) { Count = 22, PictureWidth = (30, 46), HorizontalGap = (480, 1230) }))
            .Hidden();
    }

    private sealed record TreasurePanelBackground : Drawing
    {
        /// <summary>
        /// Extra room around the box, since the shadow in Paint extends beyond its edges.
        /// </summary>
        public override float Margin => 70;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            // The layers are painted from back to front. The gold shape is covered by a fill that
            // is inset by 4, so only a frame 4 wide remains, and the radius of 24 = 28 - 4 keeps
            // its corners evenly thick. For the panel of 306 x 608, the fill measures 298 x 600.
            SKRect box = new(0, 0, width, height);
            canvas.DrawShadow(box, 28, 14, 16, 0.55f);
            canvas.FillRoundRect(box, 28, Palette.GoldLeafFrame);
            canvas.FillRoundRect(box.Inset(4), 24, "#7A1838 #4A0E2A #240A1C");
            using SKPath line = CanvasExtensions.CreateNotchedPath(box.Inset(12), 14);
            // The thin line runs 12 inside the box, which is 8 inside the edge of the dark fill.
            canvas.DrawShape(line, Palette.GoldLeaf, 0, height, 1.5f, 0.4f);
        }
    }
}
