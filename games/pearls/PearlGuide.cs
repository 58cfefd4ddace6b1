/*
 * Shows one tile per symbol with its prizes, and below them two tiles about free spins and eggs.
 * Make builds the panel and places the component on the empty symbols node; OnEnable clears that
 * node and fills it again from game.Prizes, so the tiles hold the prizes known at that moment.
 * Tile lays out one symbol and fits its lines to their number and length.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>What each symbol brings, as the server says it; the most precious first.</summary>
internal sealed class PearlGuide(SlotGame game) : Component
{
    /// <summary>
    /// Static fields are initialised in the order written, so prize has to stand before jackpot,
    /// which is derived from it.
    /// </summary>
    private static readonly TextStyle count = new(16, FontWeight.Bold, SKColor.Parse("#4A5A80")), prize = new(17, FontWeight.ExtraBold, Palette.Outline), jackpot = prize.WithFill(Palette.Red3);

    /// <param name="openEggGuide">Tells more of them, in its place.</param>
    public static SlotPanel Make(SlotGame game, Action openEggGuide)
    {
        PearlGuide guide = new(game);
        return new("guide", "help", Ui.Window("window", On(583, 120, 540, 770), "Hướng dẫn", null,
            Ui.Text("rule", Centre(270, 66, 480).InParent, "Dòng có ba hình giống nhau từ trái sang phải là thắng.", TextStyles.Secondary.WithSize(18)),
            new Node("symbols", InParent(30, 84, 480, 498), guide),
            MakeBonusTile("free spins", 30, 250, "pearls/badge-free-spin", "Quay miễn phí", "Giữ mức cược và các dòng\ncủa lượt đã thắng."),
            MakeBonusTile("eggs", 292, 218, "eggs-red-black/mark-red", BirdControl.Eggs, "Mở trứng rồng,\nnhận thêm thưởng.").With(
                new Button
                {
                    Clicked = () =>
                    {
                        // The popup around this window is not at hand while the window is being
                        // built, so it is looked up from the symbols node at the click. It closes
                        // before the egg guide opens, so the two do not overlap.
                        guide.Node.FindUpwards<Popup>()!.Close();
                        openEggGuide();
                    },
                },
                new PressLook { Light = 0.08f, Radius = 16 },
                Ui.Icon("next", InParent(184, 24, 22, 22), Palette.Gold2))));
    }

    private static Node MakeBonusTile(string name, float x, float width, string picture, string title, string text) => Ui.SunkenArea(name, InParent(x, 600, width, 126), 16, 0.62f,
        Ui.Picture("picture", AroundPointInParent(42, 35, 26), picture),
        Ui.Text("title", Left(78, 42, width - 90).InParent, title, new(20, FontWeight.ExtraBold, Palette.GoldText)),
        Ui.Paragraph("text", InParent(18, 62, width - 24, 52), text, new(16, FontWeight.SemiBold, Palette.SoftBlue)));

    protected override void OnEnable()
    {
        Node.DestroyChildren();
        for (int i = 0; i < PearlsLook.SymbolPictures.Length; i++)
        {
            // Counts down, so the symbol with the highest index comes first. Tile i = 5 stands in
            // column 2 of row 1, at x = 328 and y = 170; three rows fill the node's height, 2 *
            // 170 + 158 = 498.
            int symbol = PearlsLook.SymbolPictures.Length - 1 - i;
            Node.Add(Tile(InParent(i % 3 * 164, i / 3 * 170, 152, 158), symbol, [.. game.Prizes.Where(one => one.Symbol == symbol).OrderByDescending(static one => one.SymbolCount)]));
        }
    }

    private static Node Tile(Box box, int symbol, SlotPrize[] prizes)
    {
        bool best = Array.Exists(prizes, static one => one.IsJackpot);
        // A single text of more than eight characters narrows the margin for the whole tile: the
        // prize column is then 136 - 26 = 110 wide instead of 84.
        float side = Array.Exists(prizes, static one => one.Text.Length > 8) ? 13 : 26; // words need more room than numbers
        (float first, float step, float smaller) = prizes.Length > 3 ? (102, 47f / (prizes.Length - 1), 0.9f) : (108, 19, 1);
        // Up to three lines stand 19 apart from y = 108. More share the 47 from 102 to 149: five
        // lines get a step of 11.75 and text at 0.9 of its size. A symbol without prizes shows
        // just its picture.
        return Ui.Surface("symbol", box, new Surface(best ? "#FFE48A #FFC63D" : "#FFFFFA #D3ECEA", 14) { Line = best ? Palette.Gold3 : SKColor.Parse("#7FC4CC"), LineWidth = 2.5f },
            Ui.Picture("picture", AroundPointInParent(76, 48, 44), PearlsLook.SymbolPictures[symbol]))
            .With([.. prizes.SelectMany((one, line) => (Node[])
            [
                Ui.Text("count", Left(side, first + step * line).InParent, $"{one.SymbolCount}", count.WithSize(count.Size * smaller)),
                Ui.Text("prize", Right(152 - side, first + step * line, 136 - 2 * side).InParent, one.IsJackpot ? "HŨ" : one.Text, (one.IsJackpot ? jackpot : prize).WithSize(prize.Size * smaller)),
            ])]);
    }
}
