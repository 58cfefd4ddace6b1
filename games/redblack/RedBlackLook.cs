/*
 * Builds the window of the egg game as one tree of nodes and connects it to a BlackRedMiniGame.
 * MakeNode creates the game first; the tree's AssignTo calls then store the nodes that the game
 * changes later in its fields, and the buttons and eggs call its methods. The private methods each
 * build one part of the window, and those that take the game fill its fields in the same way.
 * Nothing here changes after the tree is built: what happens in a round is up to the game.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.RedBlack;

internal static class RedBlackLook
{
    /// <summary>
    /// Positions inside the window are relative to its top left corner and are laid out for this
    /// width. The four eggs are centred at 169, 423, 677 and 931, which leaves 169 free on both
    /// sides.
    /// </summary>
    private const float Width = 1100, Height = 620, EggRadius = 122;
    /// <summary>
    /// The index of a colour is the number of the egg, and the length sets how many eggs and niches
    /// are made. Each colour needs pictures for the states whole, red and black. A fifth egg would
    /// be centred at 1185, outside the window.
    /// </summary>
    private static readonly string[] eggColours = ["gold", "jade", "blue", "violet"];

    /// <summary>The styles of the text on an opened egg.</summary>
    public static readonly TextStyle
        PrizeStyle = new TextStyle(44, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 11, OutlineColour = Palette.Red4 },
        GameOverStyle = new TextStyle(40, FontWeight.ExtraBold, SKColors.White).WithOutline(11, "#1C1230");
    /// <summary>The distance from the top of an opened egg to its text.</summary>
    public const float EggTextY = 187;

    /// <summary>Returns the name of an egg's picture. The state is "whole", "red" or "black".</summary>
    public static string GetPictureName(int egg, string state) => $"eggs-red-black/egg-{eggColours[egg]}-{state}";

    /// <summary>
    /// The centres are 254 apart and an egg is 244 wide, so neighbours keep a gap of 10. The niche
    /// shades use the same step: the first starts at 54 and is 230 wide, so its centre is also 169.
    /// </summary>
    public static Box GetEggBox(int egg) => AroundPointInParent(169 + 254 * egg, 303, EggRadius);

    public static Node MakeNode(BonusRound round)
    {
        // Must exist before the tree, because the handlers capture it and AssignTo writes into its
        // fields.
        BlackRedMiniGame game = new(round);
        int[] eggIndexes = [.. Enumerable.Range(0, eggColours.Length)];
        // The order of the children matters, as later ones are in front: the shades cover the
        // eggs, the opened egg covers the shades, and the text "sum" comes after the result row
        // and the total, to which it can fly. The curtain is added after the whole window, so that
        // while it is shown it catches clicks and passes them to SkipAnimation.
        return Ui.Dialog(RedBlackGame.Key, new("window", OnCanvas(303, 176, Width, Height),
            new DrawingView(new Surface(Palette.Night, 34) { Shadow = (20, 22, 0.7f) }),
            new Picture("eggs-red-black/panel"),
            new InputBlocker(),
            MakeLegendEntry("red", 34, pivotX: 0, "Lửa đỏ: có thưởng, mở tiếp"),
            MakeLegendEntry("black", Width - 34, pivotX: 1, "Khói đen: hết lượt mở"),
            Ui.Group("eggs", FillParent, [.. eggIndexes.Select(egg => MakeEgg(egg, () => game.SelectEgg(egg)))]).AssignTo(out game.eggs),
            Ui.Group("niches", FillParent, [.. eggIndexes.Select(static egg =>
                Ui.Picture("dark", InParent(54 + 254 * egg, 111, 230, 322), "eggs-red-black/niche-dark").WithAlpha(0))])
                .AssignTo(out game.nicheShades),
            Ui.Group("open", GetEggBox(0),
                new Node("rays", AroundPointInParent(EggRadius, EggRadius - 20, 190), LightRays.CreateGolden())
                    .WithAlpha(0.85f)
                    .AssignTo(out game.rays),
                Ui.Picture("egg", FillParent, GetPictureName(0, "red")).AssignTo(out game.openedEggPicture))
                .Hidden()
                .AssignTo(out game.openedEgg),
            MakeFirstEggPanel(game),
            Ui.Text("next", Centre(573, 76, 330).InParent, "Chọn tiếp một quả trứng", new(24, FontWeight.ExtraBold, Palette.GoldText))
                .Hidden()
                .AssignTo(out game.nextEggHint),
            EggResultRow.MakeNode(out game.eggResults),
            Ui.Surface("line", InParent(737, 480, 2, 88), new Surface(Palette.GoldLeaf.Fade(0.5f), 1)),
            Ui.Text("stake", Centre(898, 494).InParent, $"Cược {round.Bet:N0} x {round.BonusSize}",
                new(18, FontWeight.SemiBold, Palette.Rose)),
            new Node("won", InParent(748, 507, 300, 60), new StackLayout { Gap = 10, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 52, 52)),
                new Node("gold", InParent(0, 0, 0, 0),
                    new Label("0", new(46, FontWeight.ExtraBold, Palette.GoldText)) { AutoSize = true, MaxWidth = 230 },
                    new CountUp { Seconds = 0.5 }.AssignTo(out game.winAmountCounter))).AssignTo(out game.winAmount),
            MakeTotalPanel(game, round.IsTrial).Hidden().AssignTo(out game.totalPanel),
            Ui.Text("sum", Centre(550, 384, 196).InParent, "", PrizeStyle).Hidden().AssignTo(out game.eggText),
            Ui.TitlePlaque("Đỏ Đen", Width, 32, -36))).With(
                new Node("curtain", FillParent, new InputBlocker { Clicked = game.SkipAnimation }).Hidden().AssignTo(out game.inputBlocker),
                game);
    }

    /// <summary>Creates an entry of the legend. It is as wide as its text and starts at the left or right edge of the window.</summary>
    private static Node MakeLegendEntry(string colour, float x, float pivotX, string text)
    {
        // The width starts at 0 and the layout sets it from the content. With pivotX 0 the entry
        // grows to the right from x, with 1 to the left, so a longer text does not cross the
        // window's edge at that side.
        Node entry = new(colour) { Pivot = new(pivotX, 1), Box = InParent(x, 44, 0, 46) };
        // The empty node "end" keeps the text away from the rounded end of the background.
        return entry.With(
            new DrawingView(new Surface(Palette.SunkenArea, 23) { IsSunken = true }),
            new StackLayout { AutoSize = true, Gap = 6 },
            Ui.Picture("mark", InParent(0, 0, 54, 54), "eggs-red-black/mark-" + colour),
            new Node("text", InParent(0, 0, 0, 0), new Label(text, new(21, FontWeight.Bold, Palette.Cream)) { AutoSize = true }),
            new Node("end", InParent(0, 0, 16, 0)));
    }

    /// <summary>
    /// The light comes before the egg for two reasons: it has to lie behind it, and its variable
    /// must be assigned before PressableLook uses it. Its radius of 150 lets it show around the
    /// egg's 122.
    /// </summary>
    private static Node MakeEgg(int egg, Action onSelected) => Ui.Group("egg" + egg, GetEggBox(egg),
        Ui.Picture("light", AroundPointInParent(EggRadius, EggRadius, 150), "effects/glow-disc", Palette.Gold2).AssignTo(out Node light),
        Ui.Pressable("egg", FillParent, onSelected, new PressableLook { HoverRise = 8, Glow = light },
            Ui.Picture("picture", FillParent, GetPictureName(egg, "whole"))));

    /// <summary>Creates the instructions that are visible until the first egg is opened, with a button that opens all eggs at once.</summary>
    private static Node MakeFirstEggPanel(BlackRedMiniGame game)
    {
        TextStyle secondsStyle = new(42, FontWeight.ExtraBold, SKColors.White) { OutlineWidth = 6, OutlineColour = Palette.Jade4 };
        // One group holds all the instructions, so the game can hide them in one step. They take
        // up the same strip at the bottom as the result row, which therefore starts hidden. The
        // texts for the seconds and for "itself" are empty here, and the game receives both nodes.
        return Ui.Group("first", FillParent,
            Ui.Picture("clock", AroundPointInParent(98, 523, 56), "eggs-red-black/badge-countdown", null, false,
                Ui.Text("seconds", Centre(56, 74).InParent, "", secondsStyle).AssignTo(out game.secondsLabel)),
            Ui.Text("choose", Left(172, 517).InParent, "Chọn một quả trứng", new(26, FontWeight.ExtraBold, Palette.GoldText)),
            Ui.Text("itself", Left(172, 551).InParent, "", new(18, FontWeight.SemiBold, Palette.Rose)).AssignTo(out game.autoOpenHint),
            Ui.Button("all", InParent(520, 494, 196, 62), "Nhận ngay", ButtonColour.Blue, game.Button_ShowUp))
            .AssignTo(out game.firstEggPanel);
    }

    /// <summary>
    /// The plate starts at 452 + 70 = 522, between the fifth result at 460 and the sixth at 554.
    /// That is why the row shows only five results beside the total.
    /// </summary>
    private static Node MakeTotalPanel(BlackRedMiniGame game, bool isTrial)
    {
        string title = isTrial ? "Chơi thử, không nhận Gold" : "Tổng số tiền bạn nhận";
        TextStyle totalStyle = new(52, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 5, OutlineColour = Palette.Red4 };
        // The scale flattens the light from a disc 600 wide and high to an ellipse about 216 high,
        // close to the height of the panel.
        return Ui.Group("total", InParent(452, 418, 700, 208),
            new Node("light", AroundPointInParent(350, 104, 300), new Picture("effects/glow-disc")) { Scale = new(1, 0.36f), Alpha = 0.75f }
                .AssignTo(out game.totalGlow),
            Ui.Picture("plate", InParent(70, 31, 560, 150), "drop/result-plate", null, false,
                Ui.Text("title", Centre(280, 51).InParent, title, new(22, FontWeight.Bold, Palette.Cream)),
                Ui.Text("gold", Centre(280, 106, 380).InParent, "0", totalStyle)
                    .With(new CountUp { Seconds = AnimationSeconds.JackpotCountUp }.AssignTo(out game.totalGold)),
                Ui.Picture("purse", AroundPointInParent(38, 99, 58), "shop/coins-4"),
                Ui.Picture("coins", AroundPointInParent(524, 107, 50), "shop/coins-3"))
                .AssignTo(out game.totalPlate));
    }
}
