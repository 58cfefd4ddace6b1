using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.GoldRush;

internal static class GoldRushLook
{
    private const float Width = 1500, Height = 860, StoneSize = 118, FindSize = 295;
    private const int Stones = 30, Across = 10;

    /// <summary>Sizes of a stone that is fetched: in its place among the others, and when it was the last one.</summary>
    public const float Small = StoneSize / FindSize, Last = 270 / FindSize;

    /// <summary>Where it is turned over, on the canvas.</summary>
    public static readonly Vector2 FindPlace = new(853, 508), LastPlace = new(365, 582);

    public static Node Make(BonusRound round)
    {
        GoldRush game = new(round);
        return Ui.Dialog(GoldRushGame.Key, new("window", On(103, 60, Width, Height),
            new Skin(new Surface(Palette.Night, 34) { Shadow = (20, 22, 0.7f) }),
            new Picture("gold-rush/panel"),
            new Cover { Clicked = game.CloseReveal },
            Ui.Picture("times", InDisc(306, 146, 62), "gold-rush/multiplier", null, false,
                Ui.Text("number", Mid(77, 75, 50).Inside, $"{round.Times}", new(round.Times < 100 ? 40 : 26, Weight.ExtraBold, SKColors.White))),
            Ui.Text("enough", Left(384, 138).Inside, $"Thẻ trên {(long)round.Bet * round.Times:N0}", new(21, Weight.ExtraBold, Palette.Gold2)),
            Ui.Text("goes on", Left(384, 167).Inside, "thì được chọn tiếp", Texts.Secondary.In(Palette.Cream)),
            Clock.Make(In(600, 112, 652, 68), 21).Hidden().As(out game.clock),
            Ui.Group("stones", All, [.. Enumerable.Range(0, Stones).Select(i => Stone(i, game))]).As(out game.stones),
            Ui.Picture("glint", InDisc(0, 0, 16), "effects/sparkle").Faded(0).As(out game.glint),
            Miner.Make(out game.miner),
            Ui.Surface("sum", In(630, 642, 456, 92), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
                Ui.Text("label", Left(38, 54).Inside, "Đã đào", new(22, Weight.Bold, Palette.Soft)),
                Ui.Text("gold", Right(424, 64, 290).Inside, "0", new(50, Weight.ExtraBold, Palette.GoldText)).With(new CountUp { Seconds = 0.5 }).As(out game.won)),
            Ui.Button("all", In(1110, 652, 232, 66), "Mở hết", clicked: game.Button_ShowUp).As(out game.showUp),
            End(game).Hidden().As(out game.end),
            Find(game).Hidden().As(out game.find),
            Ui.Plaque("Đào vàng", Width, 32, -35)), scrim: 0.8f).With(game);
    }

    private static Node Stone(int i, GoldRush game)
    {
        Node stone = new("stone" + i, InDisc(201 + 122 * (i % Across), 272 + 120 * (i / Across), StoneSize / 2));
        return stone.With(
            Ui.Picture("light", InDisc(StoneSize / 2, StoneSize / 2, 88), "effects/glow-disc", Palette.Gold2).As(out Node light),
            Ui.Pressable("closed", All, () => game.OnCardTapped(stone), new PressLook { Rise = 6, HoverScale = 1.1f, Glow = light }, new Picture("gold-rush/card-closed")),
            Ui.Picture("open", All, "gold-rush/card-open", null, false, Ui.Text("gold", Mid(StoneSize / 2, 65, 92).Inside, "", new(20, Weight.ExtraBold, Palette.Brown))).Faded(0.8f).Hidden());
    }

    /// <summary>A stone that has been fetched to be turned over.</summary>
    private static Node Find(GoldRush game) => Ui.Group("find", InDisc(750, 392, FindSize / 2), new Cover { Clicked = game.CloseReveal },
        new Node("rays", InDisc(FindSize / 2, FindSize / 2, 270), Rays.Bright()).Faded(0.7f).As(out game.rays),
        Ui.Picture("face", All, "gold-rush/card-closed", null, false,
            Ui.Text("times", Mid(FindSize / 2, 108).Inside, "", new(34, Weight.ExtraBold, Palette.Red3)).As(out game.factor),
            Ui.Text("gold", Mid(FindSize / 2, 164, 232).Inside, "", new(46, Weight.ExtraBold, Palette.Brown)).As(out game.worth)).As(out game.face));

    private static Node End(GoldRush game) => new("end", In(7, 7, Width - 14, Height - 14), new Clip(27), new Cover { Clicked = game.Leave },
        new Node("shade", All, new Shade(Palette.Ink.Fade(0.9f))),
        new Node("rays", InDisc(783, 309, 1100), new Rays(Palette.Gold2.Fade(0.24f))),
        Ui.Surface("last", In(165, 429, 180, 50), new Surface(SKColor.Parse("#0A0620"), 25) { Line = Palette.Gold2, LineWidth = 2.5f },
            Ui.Text("gold", Mid(90, 34, 160).Inside, "", new(26, Weight.ExtraBold, Palette.Gold2)).As(out game.lastGold)).As(out game.last),
        Ui.Picture("cart", InDisc(783, 667, 135), "gold-rush/cart").As(out game.cart),
        Ui.Picture("buffalo", In(1048, 458, 281, 390), "heroes/buffalo"),
        Ui.Picture("board", In(342, 103, 882, 412), "gold-rush/banner-total", null, false,
            Ui.Text("title", Mid(441, 213).Inside, "Tổng thưởng", new TextStyle(50, Weight.ExtraBold, Palette.GoldText).Outlined(10, "#4A2410")),
            Ui.Text("gold", Mid(441, 320, 540).Inside, "0", new(72, Weight.ExtraBold, Palette.GoldText)).With(new CountUp { Seconds = Motion.JackpotCountUp }.Out(out game.total))).As(out game.board),
        Clock.Make(In(143, 643, 452, 72), 22).As(out game.endClock));
}
