using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>What each symbol brings, as the server says it; the most precious first.</summary>
internal sealed class PearlGuide(SlotGame game) : Component
{
    private static readonly TextStyle count = new(16, Weight.Bold, SKColor.Parse("#4A5A80")), prize = new(17, Weight.ExtraBold, Palette.Outline), jackpot = prize.In(Palette.Red3);

    /// <param name="openEggs">Tells more of them, in its place.</param>
    public static SlotPanel Make(SlotGame game, Action openEggs)
    {
        PearlGuide guide = new(game);
        return new("guide", "help", Ui.Window("window", On(583, 120, 540, 770), "Hướng dẫn", null,
            Ui.Text("rule", Mid(270, 66, 480).Inside, "Dòng có ba hình giống nhau từ trái sang phải là thắng.", Texts.Secondary.Sized(18)),
            new Node("symbols", In(30, 84, 480, 498), guide),
            Bonus("free spins", 30, 250, "pearls/badge-free-spin", "Quay miễn phí", "Giữ mức cược và các dòng\ncủa lượt đã thắng."),
            Bonus("eggs", 292, 218, "eggs-red-black/mark-red", BirdControl.Eggs, "Mở trứng rồng,\nnhận thêm thưởng.").With(
                new Button
                {
                    Clicked = () =>
                    {
                        guide.Node.Above<Popup>()!.Close();
                        openEggs();
                    },
                },
                new PressLook { Light = 0.08f, Radius = 16 },
                Ui.Icon("next", In(184, 24, 22, 22), Palette.Gold2))));
    }

    private static Node Bonus(string name, float x, float width, string picture, string title, string text) => Ui.Well(name, In(x, 600, width, 126), 16, 0.62f,
        Ui.Picture("picture", InDisc(42, 35, 26), picture),
        Ui.Text("title", Left(78, 42, width - 90).Inside, title, new(20, Weight.ExtraBold, Palette.GoldText)),
        Ui.Paragraph("text", In(18, 62, width - 24, 52), text, new(16, Weight.SemiBold, Palette.Soft)));

    protected override void OnEnable()
    {
        Node.DestroyChildren();
        for (int i = 0; i < PearlsLook.Symbols.Length; i++)
        {
            int symbol = PearlsLook.Symbols.Length - 1 - i;
            Node.Add(Tile(In(i % 3 * 164, i / 3 * 170, 152, 158), symbol, [.. game.Prizes.Where(one => one.Symbol == symbol).OrderByDescending(static one => one.Count)]));
        }
    }

    private static Node Tile(Box box, int symbol, SlotPrize[] prizes)
    {
        bool best = Array.Exists(prizes, static one => one.IsJackpot);
        float side = Array.Exists(prizes, static one => one.Text.Length > 8) ? 13 : 26; // words need more room than numbers
        (float first, float step, float smaller) = prizes.Length > 3 ? (102, 47f / (prizes.Length - 1), 0.9f) : (108, 19, 1);
        return Ui.Surface("symbol", box, new Surface(best ? "#FFE48A #FFC63D" : "#FFFFFA #D3ECEA", 14) { Line = best ? Palette.Gold3 : SKColor.Parse("#7FC4CC"), LineWidth = 2.5f },
            Ui.Picture("picture", InDisc(76, 48, 44), PearlsLook.Symbols[symbol]))
            .With([.. prizes.SelectMany((one, line) => (Node[])
            [
                Ui.Text("count", Left(side, first + step * line).Inside, $"{one.Count}", count.Sized(count.Size * smaller)),
                Ui.Text("prize", Right(152 - side, first + step * line, 136 - 2 * side).Inside, one.IsJackpot ? "HŨ" : one.Text, (one.IsJackpot ? jackpot : prize).Sized(prize.Size * smaller)),
            ])]);
    }
}
