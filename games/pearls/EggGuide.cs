/*
 * Builds the dialog about the egg bonus and refills it whenever it is enabled. MakeNode creates
 * the fixed rows and keeps two parts that share one place: the group for the prize tiles and a
 * general row. OnEnable makes the dragon cheer, calls Show and, while the offer has no prizes,
 * requests them with Show as the callback. Show decides from the prizes which of the two parts is
 * seen.
 */
using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>The window that explains when the bonus game with the dragon's eggs begins and how the eggs are opened.</summary>
internal sealed class EggGuide(BirdControl game) : Component
{
    private const float Width = 640;
    private Node prizeTiles = null!, luckySpinRow = null!;

    public static Node MakeNode(BirdControl game, out Popup popup)
    {
        EggGuide guide = new(game);
        Node window = Ui.Window("window", OnCanvas(533, 170, Width, 620), BirdControl.EggBonusName, null,
            Ui.Text("when", Left(40, 76).InParent, "Khi nào có trứng?", TextStyles.Label),
            Ui.Group("brings", InParent(34, 92, Width - 68, 150)).AssignTo(out guide.prizeTiles),
            MakeRow(118, "jade-whole", "Lượt quay may mắn", "Trứng xuất hiện bất ngờ sau một lượt quay.").AssignTo(out guide.luckySpinRow),
            Ui.Text("how", Left(40, 284).InParent, "Mở trứng thế nào?", TextStyles.Label),
            MakeRow(300, "gold-red", "Lửa đỏ", "Có thưởng, và bạn được mở tiếp."),
            MakeRow(410, "violet-black", "Khói đen", "Hết lượt. Bạn nhận mọi phần thưởng đã mở."),
            Ui.Text("patience", Centre(Width / 2, 566, Width - 80).InParent, "Nếu sau 15 giây bạn chưa mở quả nào, hệ thống sẽ mở giúp.",
                TextStyles.Secondary));
        Node node = Ui.Dialog("eggs", window, hasCloseButton: true, closesOnOutsidePress: true).AssignTo(out popup);
        // The dragon cheers on closing as well as on opening. Its node must have been made by
        // then, because cheering changes the head's picture.
        popup.Closed = game.Dragon.StartCheering;
        return node.With(guide);
    }

    private static Node MakeRow(float y, string eggPicture, string title, string text) =>
        Ui.SunkenArea("row", InParent(34, y, Width - 68, 98), 16, 0.62f,
            Ui.Picture("egg", AroundPointInParent(58, 49, 44), "eggs-red-black/egg-" + eggPicture),
            Ui.Text("title", Left(118, 42).InParent, title, new(23, FontWeight.ExtraBold, Palette.GoldText)),
            Ui.Text("text", Left(118, 74, Width - 200).InParent, text, TextStyles.Secondary));

    protected override void OnEnable()
    {
        game.Dragon.StartCheering();
        Show();
        // Show has already put up the general row at this point, so the window is not blank during
        // the request.
        if (game.Offer.Prizes.Count == 0)
        {
            game.Offer.Request(Show);
        }
    }

    // Shows the prizes that start the bonus game, as worded by the server. If the server has not sent such a prize, a general text is
    // shown.
    private void Show()
    {
        prizeTiles.DestroyChildren();
        // Symbol is an index into SymbolPictures below, so numbers outside the array are dropped
        // here. Of the rest, the three that need the fewest symbols are kept, in ascending order.
        SlotPrize[] prizes =
        [
            .. game.Offer.Prizes
                .Where(static prize => prize.Text.Contains(BirdControl.EggBonusName, StringComparison.Ordinal))
                .Where(static prize => prize.Symbol >= 0 && prize.Symbol < PearlsLook.SymbolPictures.Length)
                .OrderBy(static prize => prize.SymbolCount)
                .Take(3),
        ];
        luckySpinRow.Active = prizes.Length == 0;
        // Three prizes give (572 - 2 * 12) / 3, about 182.7 each; a single one takes the full 572.
        // Max prevents a division by zero when there is none, and the loop then adds no tile.
        float width = (prizeTiles.Width - 12 * (prizes.Length - 1)) / Math.Max(1, prizes.Length);
        for (int i = 0; i < prizes.Length; i++)
        {
            SlotPrize prize = prizes[i];
            prizeTiles.Add(Ui.SunkenArea("prize", InParent(i * (width + 12), 0, width, 150), 16, 0.62f,
                Ui.Picture("symbol", AroundPointInParent(width / 2, 54, 44), PearlsLook.SymbolPictures[prize.Symbol]),
                Ui.Text("count", Centre(width / 2, 122, width - 16).InParent, $"{prize.SymbolCount} hình: {prize.Text}",
                    TextStyles.Name.WithSize(17))));
        }
    }
}
