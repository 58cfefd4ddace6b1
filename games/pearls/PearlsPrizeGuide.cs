/*
 * Fills a help window with one tile per symbol and two tiles about bonuses. MakePanel builds the
 * fixed frame and places the component in it; the component creates the symbol tiles when it is
 * enabled. It shows what the offer holds at that moment and, if there are no prizes yet, requests
 * them and shows the tiles again afterwards. Symbols are numbers that index
 * PearlsLook.SymbolPictures, and prizes are matched to them by that number.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>The help window: the prizes of each symbol, as worded by the server, with the most valuable symbol first.</summary>
internal sealed class PearlsPrizeGuide(SlotGame game) : Component
{
    private static readonly TextStyle countStyle = new(16, FontWeight.Bold, SKColor.Parse("#4A5A80"));
    private static readonly TextStyle prizeStyle = new(17, FontWeight.ExtraBold, Palette.Outline);
    /// <summary>
    /// Derived from prizeStyle, which must stay above it, because static fields are initialized in
    /// the order of the text.
    /// </summary>
    private static readonly TextStyle jackpotStyle = prizeStyle.WithFill(Palette.Red3);

    /// <param name="openEggGuide">Opens the window about the dragon's eggs. The help window closes first.</param>
    public static SlotPanel MakePanel(SlotGame game, Action openEggGuide)
    {
        // Kept in a variable, because the click handler of the egg tile needs this component to
        // find its window.
        PearlsPrizeGuide guide = new(game);
        return new("guide", "help", Ui.Window("window", OnCanvas(583, 112, 540, 794), "Hướng dẫn", null,
            Ui.Text("rule", Centre(270, 66, 480).InParent, "Dòng có ba hình giống nhau từ trái sang phải là thắng.",
                TextStyles.Secondary.WithSize(18)),
            Ui.Text("prize rule", Centre(270, 90, 480).InParent, "Thưởng tính theo mức cược mỗi dòng.",
                TextStyles.Secondary.WithSize(18)),
            new Node("symbols", InParent(30, 108, 480, 498), guide),
            MakeBonusTile("free spins", 30, 250, "pearls/badge-free-spin", "Quay miễn phí", "Giữ mức cược và các dòng\ncủa lượt đã thắng."),
            MakeBonusTile("eggs", 292, 218, "eggs-red-black/mark-red", BirdControl.EggBonusName, "Mở trứng rồng,\nnhận thêm thưởng.").With(
                new Button
                {
                    Clicked = () =>
                    {
                        // The popup is searched upwards from the guide at the time of the click,
                        // when the guide has its place in the tree.
                        guide.Node.FindUpwards<Popup>()!.Close();
                        openEggGuide();
                    },
                },
                new PressableLook { Light = 0.08f, Radius = 16 },
                Ui.Icon("next", InParent(184, 24, 22, 22), Palette.Gold2))));
    }

    /// <summary>
    /// The title and text widths follow from the tile width: a tile of 250 leaves 160 for the
    /// title, one of 218 leaves 128.
    /// </summary>
    private static Node MakeBonusTile(string name, float x, float width, string picture, string title, string text) =>
        Ui.SunkenArea(name, InParent(x, 624, width, 126), 16, 0.62f,
            Ui.Picture("picture", AroundPointInParent(42, 35, 26), picture),
            Ui.Text("title", Left(78, 42, width - 90).InParent, title, new(20, FontWeight.ExtraBold, Palette.GoldText)),
            Ui.Paragraph("text", InParent(18, 62, width - 24, 52), text, new(16, FontWeight.SemiBold, Palette.SoftBlue)));

    protected override void OnEnable()
    {
        // Shown before the request, so the pictures are there while the prizes are still on their
        // way.
        Show();
        if (game.Offer.Prizes.Count == 0)
        {
            game.Offer.Request(Show);
        }
    }

    private void Show()
    {
        // Show can run twice for one opening, so the old tiles go first.
        Node.DestroyChildren();
        for (int i = 0; i < PearlsLook.SymbolPictures.Length; i++)
        {
            // Counts down from the last picture. With nine symbols, the first tile shows symbol 8
            // and the last one symbol 0.
            int symbol = PearlsLook.SymbolPictures.Length - 1 - i;
            // Three tiles per row with gaps of 12. Tile 4 is in column 1 of row 1, at x 164 and y
            // 170.
            Box box = InParent(i % 3 * 164, i / 3 * 170, 152, 158);
            IEnumerable<SlotPrize> prizes = game.Offer.Prizes.Where(prize => prize.Symbol == symbol);
            Node.Add(MakeTile(box, symbol, [.. prizes.OrderByDescending(static prize => prize.SymbolCount)]));
        }
    }

    private static Node MakeTile(Box box, int symbol, SlotPrize[] prizes)
    {
        // False for an empty array, so a tile without prizes gets the plain colours and no lines.
        bool hasJackpot = Array.Exists(prizes, static prize => prize.IsJackpot);
        // The inset also sets the width of the prize text: 13 leaves 110, and 26 leaves 84.
        float sideInset = Array.Exists(prizes, static prize => prize.Text.Length > 8) ? 13 : 26; // texts need more room than numbers
        (float firstLineY, float lineSpacing, float fontScale) = prizes.Length > 3 ? (102, 47f / (prizes.Length - 1), 0.9f) : (108, 19, 1);
        Surface background = new(hasJackpot ? "#FFE48A #FFC63D" : "#FFFFFA #D3ECEA", 14)
        {
            Line = hasJackpot ? Palette.Gold3 : SKColor.Parse("#7FC4CC"),
            LineWidth = 2.5f,
        };
        Node tile = Ui.Surface("symbol", box, background,
            Ui.Picture("picture", AroundPointInParent(76, 48, 44), PearlsLook.SymbolPictures[symbol]));
        for (int i = 0; i < prizes.Length; i++)
        {
            SlotPrize prize = prizes[i];
            // Up to three prizes stand at 108, 127 and 146. Four or more share a height of 47 from
            // 102 to 149, so the last line stays within the tile's 158.
            float y = firstLineY + lineSpacing * i;
            TextStyle style = prize.IsJackpot ? jackpotStyle : prizeStyle;
            // A jackpot shows a fixed word in place of the server's text.
            tile.Add(
                Ui.Text("count", Left(sideInset, y).InParent, $"{prize.SymbolCount}", countStyle.WithSize(countStyle.Size * fontScale)),
                Ui.Text("prize", Right(152 - sideInset, y, 136 - 2 * sideInset).InParent, prize.IsJackpot ? "HŨ" : prize.Text,
                    style.WithSize(prizeStyle.Size * fontScale)));
        }

        return tile;
    }
}
