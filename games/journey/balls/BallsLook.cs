/*
 * Builds the whole node tree of the ball bonus screen and connects it to the two components that
 * run it. Make creates the screen and the game, then passes them to the builders of the list,
 * total, top bar and bottom strip. While the tree is built, the As and Out calls store the parts
 * that change later in fields of the screen, and the buttons receive methods of the game as click
 * handlers. After that, Mark, Use and Fill restyle single rows of the treasure list.
 */
using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Journey;

internal static class BallsLook
{
    /// <summary>
    /// The distance from the top of one row to the top of the next: a row 54 high plus a gap of 8.
    /// The row with index 3 therefore starts at 186. The 54 is repeated in List and Row, so a new
    /// row height must be changed in both.
    /// </summary>
    public const float RowStep = 62;

    /// <summary>Where the king holds the ball, in his picture.</summary>
    public static readonly Vector2 Hand = new(302, 95);

    /// <summary>
    /// The rows share this one object, so a change to its look reaches them all. It must stay above
    /// the next field, because static fields are initialised in textual order and that one copies
    /// from it.
    /// </summary>
    private static readonly Surface row = new("#8C1A0410", 27) { Line = SKColor.Parse("#7A4A3A"), LineWidth = 1.5f };
    private static readonly Surface newest = row with { Line = Palette.Gold2, LineWidth = 2.5f, Glow = (Palette.Gold2.Fade(0.5f), 5) };

    public static Node Make(BonusRound round)
    {
        // The screen comes first because the game needs it, and both must exist before the tree,
        // whose builders fill the screen's fields and bind the game's methods.
        SanBauVatGamePlay screen = new(round);
        SanBauVatTDK game = new(round, screen);
        // Later children lie over earlier ones, so the sky comes first. The total precedes the top
        // bar and the strip, which therefore stay visible above its cover. The plate shares the
        // ring's centre: 653 + 400 / 2 = 853.
        return new Node("balls", All, new Cover(), screen,
            Ui.Picture("sky", All, "journey/background"),
            new Node("sun", OnDisc(853, 446, 520), new Skin(new LightDisc(SKColor.Parse("#8CFFD98A"), 0.6f))),
            Ui.Picture("king", On(44, 148, 400, 480), "journey/king-throws").As(out screen.king),
            TreasureRing.Make(OnDisc(853, 446, 350), out screen.ring),
            Ui.Text("patience", Mid(853, 477), "", new TextStyle(88, Weight.ExtraBold, SKColors.White).Outlined(12, Palette.Navy)).As(out screen.patienceLeft),
            Ui.Surface("hint", On(755, 407, 196, 78), new Surface("#F00A0E2E", 18) { Line = Palette.Leaf, LineWidth = 1.8f, Shadow = (4, 4, 0.45f) },
                Ui.Paragraph("text", In(0, 8, 196, 62), "Bấm vào vòng\nđể bóng rơi ngay", new(20, Weight.Bold, Palette.Cream), Align.Middle)).Hidden().As(out screen.hint),
            Ui.Picture("plate", On(653, 392, 400, 107), "drop/result-plate", null, false,
                Ui.Text("prize", Mid(200, 70, 290).Inside, "", new TextStyle(52, Weight.ExtraBold, Palette.GoldText).Outlined(8, Palette.Red4))).Hidden().As(out screen.plate),
            Ui.Picture("thrown", OnDisc(0, 0, 39), "drop/ball").Hidden().As(out screen.thrown),
            List(round, screen),
            Total(game, screen).As(out screen.total),
            Top(screen),
            Strip(game, screen),
            game);
    }

    /// <summary>
    /// The settings button looks up the host only when clicked, not while the tree is being built.
    /// </summary>
    private static Node Top(SanBauVatGamePlay screen) => Ui.Group("top", All,
        Ui.Surface("plaque", On(688, 14, 330, 64), new Plaque(), new Node("title", All, new Label("Săn báu vật", Texts.WindowTitle))),
        Ui.RoundButton("back", OnDisc(48, 46, 30), "back").Off(),
        Ui.Balance("gold", On(92, 20, 250, 52)).WithOwnGold().As(out screen.gold),
        new Node("settings place", All).With(Ui.RoundButton("settings", OnDisc(1658, 46, 30), "gear", clicked: () => screen.Host.Get<Doors>().Open(Door.Settings))));

    // What cannot be used here, or not yet, stands where it always does.
    private static Node Off(this Node button)
    {
        button.Get<Button>().Usable = false;
        // Returns the same node, so that the call fits into a builder chain before As.
        return button;
    }

    /// <summary>
    /// On and OnDisc take canvas coordinates even inside the strip, while In, InDisc and Inside
    /// count from the parent. The won field spans 644 to 1040, so its amount is centred at 198
    /// inside it, which is 842 on the canvas, below its label. The drop button and the hidden clock
    /// occupy the same disc. The patience ring around them is 14 wider and takes no hits, so it
    /// can't swallow their clicks.
    /// </summary>
    private static Node Strip(SanBauVatTDK game, SanBauVatGamePlay screen) => Ui.Surface("strip", On(0, 812, 1706, 148), new Strip(AtBottom: true),
        Ui.Well("status", On(60, 870, 552, 56), 99, 0.62f,
            Ui.Icon("clock", InDisc(34, 28, 14.5f), Palette.Jade1),
            Ui.Text("text", Left(66, 36, 470).Inside, "", new(23, Weight.Bold, Palette.Cream)).As(out screen.status)),
        Ui.Text("label", Mid(842, 862), "Đã thắng", Texts.Label),
        Ui.Surface("won", On(644, 870, 396, 56), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 2.5f },
            Ui.Text("amount", Mid(198, 41, 350).Inside, "0", new(36, Weight.ExtraBold, Palette.GoldText)).With(new CountUp().Out(out screen.won))),
        Ui.Button("open all", On(1074, 861, 200, 66), "Mở tất cả", ButtonColour.Blue, game.ShowUp, size: 25).Off().As(out screen.openAll),
        new Node("patience ring", OnDisc(1440, 866, 92), new Ring { Track = false }.Out(out screen.patience)) { TakesHits = false },
        SpinButton.Make("drop", OnDisc(1440, 866, 78), "Thả", game.Spin).Off().As(out screen.drop),
        Ui.Surface("clock", OnDisc(1440, 866, 78), new Surface("#2A3A9C #10174A", 99) { Line = Palette.Leaf, LineWidth = 3, Shadow = (5, 5, 0.42f) },
            new Node("ring", InDisc(78, 78, 71.5f), new Ring().Out(out screen.clockRing)),
            Ui.Text("seconds", Mid(78, 100).Inside, "", new(60, Weight.ExtraBold, SKColors.White)).As(out screen.clockLeft)).Hidden().As(out screen.clock),
        Ui.Text("label", Mid(1612, 874), "Còn lại", Texts.Label),
        Ui.Text("balls", Mid(1612, 907, 150), "", new(26, Weight.ExtraBold, Palette.Gold2)).As(out screen.balls));

    // ---- the balls and what they brought

    private static Node List(BonusRound round, SanBauVatGamePlay screen)
    {
        // Creates a row for each ball in advance, with an empty prize, so that a result only has
        // to fill in an existing row.
        Node list = Ui.Scroll("list", In(26, 78, 260, 498), RowStep - 54, [.. Enumerable.Range(0, round.Times).Select(static _ => Row())]);
        screen.rows = list.Get<ScrollView>().Content!;
        return Ui.Surface("treasures", On(1302, 128, 306, 608), new TreasurePanel(),
            Ui.Text("title", Mid(153, 54).Inside, "Báu vật của bạn", new(24, Weight.ExtraBold, Palette.GoldText)),
            list).As(out screen.treasures);
    }

    /// <summary>
    /// Use and Fill find the children by the names "ball" and "prize", so these must be renamed
    /// together.
    /// </summary>
    private static Node Row() => new("row", In(0, 0, 254, 54), new Skin(row),
        Ui.Picture("ball", InDisc(28, 27, 26), "drop/ball"),
        Ui.Text("prize", Right(232, 36, 170).Inside, "", new(25, Weight.ExtraBold, Palette.GoldText)));

    /// <summary>
    /// Changes only the given row. The row that was newest before keeps its gold line until it is
    /// marked with false.
    /// </summary>
    public static void Mark(Node ball, bool isNewest) => ball.Get<Skin>().Drawing = isNewest ? newest : row;

    /// <summary>
    /// Dims the ball picture alone, so the prize beside it stays fully legible.
    /// </summary>
    public static void Use(Node ball) => ball.Find("ball")!.Alpha = 0.38f;

    public static void Fill(Node ball, long prize)
    {
        Use(ball);
        // N0 groups digits by the current culture: 1500000 becomes 1,500,000 in English and
        // 1.500.000 in Vietnamese.
        ball.Get<Label>("prize").Text = $"{prize:N0}";
    }

    // ---- the end

    private static Node Total(SanBauVatTDK game, SanBauVatGamePlay screen) => Ui.Group("total", All, new Cover { Clicked = game.Leave },
        Ui.Surface("shade", OnDisc(853, 446, 336), new Surface("#3A0820", 999)),
        new Node("rays window", OnDisc(853, 446, 331), new Clip(331), new Node("rays", InDisc(331, 331, 430), new Rays(Palette.Gold2))),
        Ui.Picture("light", OnDisc(853, 376, 260), "effects/glow-disc").Faded(0.9f),
        Ui.Picture("treasure", OnDisc(853, 330, 145), "shop/coins-5").As(out screen.treasure),
        Ui.Picture("ribbon", On(533, 425, 640, 150), "effects/ribbon", null, false,
            Ui.Text("title", Mid(320, 87, 400).Inside, "Tổng thưởng", new TextStyle(48, Weight.ExtraBold, Palette.GoldText).Outlined(8, Palette.Red4))),
        Ui.Surface("sum", On(638, 578, 430, 92), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
            Ui.Text("gold", Mid(215, 68, 390).Inside, "0", new(62, Weight.ExtraBold, Palette.GoldText)).With(new CountUp { Seconds = Motion.JackpotCountUp }.Out(out screen.totalGold))),
        new Node("confetti", All, new Downpour(JourneyLook.Confetti) { Count = 22, Size = (30, 46), Free = (480, 1230) })).Hidden();

    private sealed record TreasurePanel : Drawing
    {
        /// <summary>
        /// The shadow falls outside the panel's own box, so the drawing needs room around it.
        /// </summary>
        public override float Margin => 70;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.Shadow(box, 28, 14, 16, 0.55f);
            canvas.Round(box, 28, Palette.LeafFrame);
            // Covers all but a rim 4 wide of the frame painted before it. The radius shrinks by
            // the same 4, from 28 to 24, which keeps the rim equally wide round the corners.
            canvas.Round(box.Inset(4), 24, "#7A1838 #4A0E2A #240A1C");
            using SKPath line = Brushes.Notched(box.Inset(12), 14);
            canvas.Shape(line, Palette.Leaf, 0, height, 1.5f, 0.4f);
        }
    }
}
