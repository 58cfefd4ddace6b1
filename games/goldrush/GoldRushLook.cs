/*
 * Builds the node tree of the gold rush dialog: the field of closed stones, the running total, the
 * miner, the enlarged stone and the end panel. MakeNode creates the game object first and then the
 * window around it. While the tree is built, AssignTo stores the nodes that the game has to change
 * later in the game's own fields, and clicks are wired to the game's methods. MakeStone,
 * MakeLargeStone and MakeEndPanel build the bigger pieces, and the class itself keeps no state
 * between calls.
 */
using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.GoldRush;

internal static class GoldRushLook
{
    /// <summary>
    /// These are floats so that the scales below do not become integer divisions: 118 / 295 gives
    /// 0.4, where integers would give 0. At scale 0.4 the enlarged stone exactly covers a stone on
    /// the field.
    /// </summary>
    private const float Width = 1500, Height = 860, StoneSize = 118, LargeStoneSize = 295;
    /// <summary>
    /// Thirty stones in ten columns fill three rows. A fourth row would be centred at y = 272 + 3 *
    /// 120 = 632 and would run into the sum panel, which begins at y = 642.
    /// </summary>
    private const int StoneCount = 30, ColumnCount = 10;

    /// <summary>The scale of the enlarged stone at its position among the other stones.</summary>
    public const float SmallStoneScale = StoneSize / LargeStoneSize;

    /// <summary>The scale of the stone that has ended the game.</summary>
    public const float LastStoneScale = 270 / LargeStoneSize;

    /// <summary>Where a stone is turned over, and where the stone that ends the game is shown, in canvas coordinates.</summary>
    public static readonly Vector2 RevealPosition = new(853, 508), LastStonePosition = new(365, 582);

    /// <summary>
    /// The header states the amount a stone is measured against, the bet times the bonus size: a
    /// bet of 1,000 and a size of 20 show 20,000. The bet is widened to long before the
    /// multiplication, so a large product does not overflow an int. Sizes from 100 on get the
    /// smaller font because they have a third digit.
    /// </summary>
    public static Node MakeNode(BonusRound round)
    {
        // The game must exist before the tree, because the initialisers below take its methods as
        // click handlers and write into its fields.
        GoldRush game = new(round);
        Surface winAmountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        // Children are drawn in this order, later ones on top. The end panel therefore covers the
        // field and the buttons, while the enlarged stone comes after it and stays visible above
        // it.
        Node window = new("window", OnCanvas(103, 60, Width, Height),
            new DrawingView(new Surface(Palette.Night, 34) { Shadow = (20, 22, 0.7f) }),
            new Picture("gold-rush/panel"),
            new InputBlocker { Clicked = game.CloseReveal },
            Ui.Picture("times", AroundPointInParent(306, 146, 62), "gold-rush/multiplier", null, false,
                Ui.Text("number", Centre(77, 75, 50).InParent, $"{round.BonusSize}",
                    new(round.BonusSize < 100 ? 40 : 26, FontWeight.ExtraBold, SKColors.White))),
            Ui.Text("enough", Left(384, 138).InParent, $"Thẻ trên {(long)round.Bet * round.BonusSize:N0}",
                new(21, FontWeight.ExtraBold, Palette.Gold2)),
            Ui.Text("goes on", Left(384, 167).InParent, "thì được chọn tiếp", TextStyles.Secondary.WithFill(Palette.Cream)),
            CountdownClock.MakeNode(InParent(600, 112, 652, 68), 21).Hidden().AssignTo(out game.clock),
            Ui.Group("stones", FillParent, [.. Enumerable.Range(0, StoneCount).Select(i => MakeStone(i, game))]).AssignTo(out game.stones),
            Ui.Picture("glint", AroundPointInParent(0, 0, 16), "effects/sparkle").WithAlpha(0).AssignTo(out game.glint),
            Miner.MakeNode(out game.miner),
            Ui.Surface("sum", InParent(630, 642, 456, 92), winAmountBackground,
                Ui.Text("label", Left(38, 54).InParent, "Đã đào", new(22, FontWeight.Bold, Palette.SoftBlue)),
                Ui.Text("gold", Right(424, 64, 290).InParent, "0", new(50, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = 0.5 }).AssignTo(out game.winAmountCounter)),
            Ui.Button("all", InParent(1110, 652, 232, 66), "Mở hết", clicked: game.Button_ShowUp).AssignTo(out game.revealAllButton),
            MakeEndPanel(game).Hidden().AssignTo(out game.endPanel),
            MakeLargeStone(game).Hidden().AssignTo(out game.largeStone),
            Ui.TitlePlaque("Đào vàng", Width, 32, -35));
        // The game is attached last, when the whole window has been built and its node fields are
        // filled.
        return Ui.Dialog(GoldRushGame.Key, window, scrimOpacity: 0.8f).With(game);
    }

    private static Node MakeStone(int i, GoldRush game)
    {
        // The remainder picks the column and the integer division the row: stone 29 is in column 9
        // and row 2, centred at (1299, 512). The node is created before its children so that the
        // click handler can pass it to the game.
        Node stone = new("stone" + i, AroundPointInParent(201 + 122 * (i % ColumnCount), 272 + 120 * (i / ColumnCount), StoneSize / 2));
        // The light has to come before the pressable: arguments are evaluated from left to right,
        // and the pressable's look uses the light as its glow. The open side starts hidden with an
        // empty amount.
        return stone.With(
            Ui.Picture("light", AroundPointInParent(StoneSize / 2, StoneSize / 2, 88), "effects/glow-disc", Palette.Gold2)
                .AssignTo(out Node light),
            Ui.Pressable("closed", FillParent, () => game.OnCardTapped(stone),
                new PressableLook { HoverRise = 6, HoverScale = 1.1f, Glow = light },
                new Picture("gold-rush/card-closed")),
            Ui.Picture("open", FillParent, "gold-rush/card-open", null, false,
                Ui.Text("gold", Centre(StoneSize / 2, 65, 92).InParent, "", new(20, FontWeight.ExtraBold, Palette.Brown)))
                .WithAlpha(0.8f).Hidden());
    }

    /// <summary>Creates the enlarged stone that is shown while a stone is turned over.</summary>
    private static Node MakeLargeStone(GoldRush game) => Ui.Group("find", AroundPointInParent(750, 392, LargeStoneSize / 2),
        new InputBlocker { Clicked = game.CloseReveal },
        new Node("rays", AroundPointInParent(LargeStoneSize / 2, LargeStoneSize / 2, 270), LightRays.CreateGolden())
            .WithAlpha(0.7f).AssignTo(out game.rays),
        Ui.Picture("face", FillParent, "gold-rush/card-closed", null, false,
            Ui.Text("times", Centre(LargeStoneSize / 2, 108).InParent, "", new(34, FontWeight.ExtraBold, Palette.Red3))
                .AssignTo(out game.multiplierLabel),
            Ui.Text("gold", Centre(LargeStoneSize / 2, 164, 232).InParent, "", new(46, FontWeight.ExtraBold, Palette.Brown))
                .AssignTo(out game.amountLabel))
            .AssignTo(out game.stonePicture));

    /// <summary>
    /// Builds the panel with the total and the Gold of the last stone. It is visible as built, and
    /// MakeNode hides it.
    /// </summary>
    private static Node MakeEndPanel(GoldRush game)
    {
        Surface lastStoneGoldBackground = new(SKColor.Parse("#0A0620"), 25) { Line = Palette.Gold2, LineWidth = 2.5f };
        TextStyle titleStyle = new TextStyle(50, FontWeight.ExtraBold, Palette.GoldText).WithOutline(10, "#4A2410");
        // The panel is inset by 7 on each side, and its children are placed relative to that
        // corner, not to the window's. The clip mask is needed because the rays reach 1100 from
        // their centre, far beyond the panel's edges.
        return new("end", InParent(7, 7, Width - 14, Height - 14), new ClipMask(27), new InputBlocker { Clicked = game.TryClose },
            new Node("shade", FillParent, new ColourFill(Palette.Ink.Fade(0.9f))),
            new Node("rays", AroundPointInParent(783, 309, 1100), new LightRays(Palette.Gold2.Fade(0.24f))),
            Ui.Surface("last", InParent(165, 429, 180, 50), lastStoneGoldBackground,
                Ui.Text("gold", Centre(90, 34, 160).InParent, "", new(26, FontWeight.ExtraBold, Palette.Gold2))
                    .AssignTo(out game.lastStoneGoldLabel))
                .AssignTo(out game.lastStoneGoldPanel),
            Ui.Picture("cart", AroundPointInParent(783, 667, 135), "gold-rush/cart").AssignTo(out game.cart),
            Ui.Picture("buffalo", InParent(1048, 458, 281, 390), "heroes/buffalo"),
            Ui.Picture("board", InParent(342, 103, 882, 412), "gold-rush/banner-total", null, false,
                Ui.Text("title", Centre(441, 213).InParent, "Tổng thưởng", titleStyle),
                Ui.Text("gold", Centre(441, 320, 540).InParent, "0", new(72, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = AnimationSeconds.JackpotCountUp }.AssignTo(out game.totalCounter)))
                .AssignTo(out game.totalBoard),
            CountdownClock.MakeNode(InParent(143, 643, 452, 72), 22).AssignTo(out game.endClock));
    }
}
