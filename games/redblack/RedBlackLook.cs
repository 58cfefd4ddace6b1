using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.RedBlack;

internal static class RedBlackLook
{
    private const float Width = 1100, Height = 620, EggRadius = 122;
    private static readonly string[] eggs = ["gold", "jade", "blue", "violet"];

    /// <summary>What an egg has brought, and where it is written on it.</summary>
    public static readonly TextStyle
        Paid = new TextStyle(44, Weight.ExtraBold, Palette.GoldText) { Outline = 11, OutlineColour = Palette.Red4 },
        Over = new TextStyle(40, Weight.ExtraBold, SKColors.White).Outlined(11, "#1C1230");
    public const float SumAt = 187;

    /// <summary>The picture of an egg: "whole", "red" or "black".</summary>
    public static string Picture(int egg, string state) => $"eggs-red-black/egg-{eggs[egg]}-{state}";

    public static Box Place(int egg) => InDisc(169 + 254 * egg, 303, EggRadius);

    public static Node Make(BonusRound round)
    {
        BlackRedMiniGame game = new(round);
        int[] all = [.. Enumerable.Range(0, eggs.Length)];
        return Ui.Dialog(RedBlackGame.Key, new("window", On(303, 176, Width, Height),
            new Skin(new Surface(Palette.Night, 34) { Shadow = (20, 22, 0.7f) }),
            new Picture("eggs-red-black/panel"),
            new Cover(),
            Meaning("red", 34, side: 0, "Lửa đỏ: có thưởng, mở tiếp"),
            Meaning("black", Width - 34, side: 1, "Khói đen: hết lượt mở"),
            Ui.Group("eggs", All, [.. all.Select(egg => Egg(egg, () => game.Choose(egg)))]).As(out game.eggs),
            Ui.Group("niches", All, [.. all.Select(static egg => Ui.Picture("dark", In(54 + 254 * egg, 111, 230, 322), "eggs-red-black/niche-dark").Faded(0))]).As(out game.niches),
            Ui.Group("open", Place(0),
                new Node("rays", InDisc(EggRadius, EggRadius - 20, 190), Rays.Bright()).Faded(0.85f).As(out game.rays),
                Ui.Picture("egg", All, Picture(0, "red")).As(out game.broken)).Hidden().As(out game.open),
            First(game),
            Ui.Text("next", Mid(573, 76, 330).Inside, "Chọn tiếp một quả trứng", new(24, Weight.ExtraBold, Palette.GoldText)).Hidden().As(out game.next),
            Marks.Make(out game.marks),
            Ui.Surface("line", In(737, 480, 2, 88), new Surface(Palette.Leaf.Fade(0.5f), 1)),
            Ui.Text("stake", Mid(898, 494).Inside, $"Cược {round.Bet:N0} x {round.Times}", new(18, Weight.SemiBold, Palette.Rose)),
            new Node("won", In(748, 507, 300, 60), new Row { Gap = 10, Align = 0.5f },
                Ui.Coin(In(0, 0, 52, 52)),
                new Node("gold", In(0, 0, 0, 0), new Label("0", new(46, Weight.ExtraBold, Palette.GoldText)) { Fit = true, Maximum = 230 }, new CountUp { Seconds = 0.5 }.Out(out game.wonGold))).As(out game.won),
            Total(game, round.Trial).Hidden().As(out game.total),
            Ui.Text("sum", Mid(550, 384, 196).Inside, "", Paid).Hidden().As(out game.sum),
            Ui.Plaque("Đỏ Đen", Width, 32, -36))).With(
                new Node("curtain", All, new Cover { Clicked = game.Hurry }).Hidden().As(out game.curtain),
                game);
    }

    /// <summary>It grows away from the edge of the window at which it stands.</summary>
    private static Node Meaning(string colour, float x, float side, string text)
    {
        Node capsule = new(colour) { Pivot = new(side, 1), Box = In(x, 44, 0, 46) };
        return capsule.With(
            new Skin(new Surface(Palette.Well, 23) { Sunken = true }),
            new Row { Fit = true, Gap = 6 },
            Ui.Picture("mark", In(0, 0, 54, 54), "eggs-red-black/mark-" + colour),
            new Node("text", In(0, 0, 0, 0), new Label(text, new(21, Weight.Bold, Palette.Cream)) { Fit = true }),
            new Node("end", In(0, 0, 16, 0)));
    }

    private static Node Egg(int egg, Action chosen) => Ui.Group("egg" + egg, Place(egg),
        Ui.Picture("light", InDisc(EggRadius, EggRadius, 150), "effects/glow-disc", Palette.Gold2).As(out Node light),
        Ui.Pressable("egg", All, chosen, new PressLook { Rise = 8, Glow = light }, Ui.Picture("picture", All, Picture(egg, "whole"))));

    /// <summary>Before the first egg: what to do, and the way to have it all at once.</summary>
    private static Node First(BlackRedMiniGame game) => Ui.Group("first", All,
        Ui.Picture("clock", InDisc(98, 523, 56), "eggs-red-black/badge-countdown", null, false,
            Ui.Text("seconds", Mid(56, 74).Inside, "", new TextStyle(42, Weight.ExtraBold, SKColors.White) { Outline = 6, OutlineColour = Palette.Jade4 }).As(out game.seconds)),
        Ui.Text("choose", Left(172, 517).Inside, "Chọn một quả trứng", new(26, Weight.ExtraBold, Palette.GoldText)),
        Ui.Text("itself", Left(172, 551).Inside, "", new(18, Weight.SemiBold, Palette.Rose)).As(out game.itself),
        Ui.Button("all", In(520, 494, 196, 62), "Nhận ngay", ButtonColour.Blue, game.Button_ShowUp)).As(out game.first);

    private static Node Total(BlackRedMiniGame game, bool trial) => Ui.Group("total", In(452, 418, 700, 208),
        new Node("light", InDisc(350, 104, 300), new Picture("effects/glow-disc")) { Scale = new(1, 0.36f), Alpha = 0.75f }.As(out game.light),
        Ui.Picture("plate", In(70, 31, 560, 150), "drop/result-plate", null, false,
            Ui.Text("title", Mid(280, 51).Inside, trial ? "Chơi thử, không nhận Gold" : "Tổng số tiền bạn nhận", new(22, Weight.Bold, Palette.Cream)),
            Ui.Text("gold", Mid(280, 106, 380).Inside, "0", new TextStyle(52, Weight.ExtraBold, Palette.GoldText) { Outline = 5, OutlineColour = Palette.Red4 }).With(new CountUp { Seconds = Motion.JackpotCountUp }.Out(out game.totalGold)),
            Ui.Picture("purse", InDisc(38, 99, 58), "shop/coins-4"),
            Ui.Picture("coins", InDisc(524, 107, 50), "shop/coins-3")).As(out game.plate));
}
