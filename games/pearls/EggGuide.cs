using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>When the red and black eggs come, and how they are opened. The dragon, whose eggs they are, is glad of the interest.</summary>
internal sealed class EggGuide(BirdControl game) : Component
{
    private const float Width = 640;
    private Node brings = null!, luck = null!;

    public static Node Make(BirdControl game, out Popup popup)
    {
        EggGuide guide = new(game);
        Node node = Ui.Dialog("eggs", Ui.Window("window", On(533, 170, Width, 620), BirdControl.Eggs, null,
            Ui.Text("when", Left(40, 76).Inside, "Khi nào có trứng?", Texts.Label),
            Ui.Group("brings", In(34, 92, Width - 68, 150)).As(out guide.brings),
            Row(118, "jade-whole", "Lượt quay may mắn", "Trứng xuất hiện bất ngờ sau một lượt quay.").As(out guide.luck),
            Ui.Text("how", Left(40, 284).Inside, "Mở trứng thế nào?", Texts.Label),
            Row(300, "gold-red", "Lửa đỏ", "Có thưởng, và bạn được mở tiếp."),
            Row(410, "violet-black", "Khói đen", "Hết lượt. Bạn nhận mọi phần thưởng đã mở."),
            Ui.Text("patience", Mid(Width / 2, 566, Width - 80).Inside, "Nếu bạn không chọn trong 15 giây, hệ thống sẽ mở giúp.", Texts.Secondary)), close: true, pressBeside: true).As(out popup);
        popup.Closed = game.dragon.Cheer;
        return node.With(guide);
    }

    private static Node Row(float y, string egg, string title, string text) => Ui.Well("row", In(34, y, Width - 68, 98), 16, 0.62f,
        Ui.Picture("egg", InDisc(58, 49, 44), "eggs-red-black/egg-" + egg),
        Ui.Text("title", Left(118, 42).Inside, title, new(23, Weight.ExtraBold, Palette.GoldText)),
        Ui.Text("text", Left(118, 74, Width - 200).Inside, text, Texts.Secondary));

    // As the server says it, if it does.
    protected override void OnEnable()
    {
        game.dragon.Cheer();
        brings.DestroyChildren();
        SlotPrize[] prizes = [.. game.Prizes
            .Where(static prize => prize.Text.Contains(BirdControl.Eggs, StringComparison.Ordinal) && prize.Symbol >= 0 && prize.Symbol < PearlsLook.Symbols.Length)
            .OrderBy(static prize => prize.Count).Take(3)];
        luck.Active = prizes.Length == 0;
        float width = (brings.Width - 12 * (prizes.Length - 1)) / Math.Max(1, prizes.Length);
        for (int i = 0; i < prizes.Length; i++)
        {
            SlotPrize prize = prizes[i];
            brings.Add(Ui.Well("prize", In(i * (width + 12), 0, width, 150), 16, 0.62f,
                Ui.Picture("symbol", InDisc(width / 2, 54, 44), PearlsLook.Symbols[prize.Symbol]),
                Ui.Text("count", Mid(width / 2, 122, width - 16).Inside, $"{prize.Count} hình: {prize.Text}", Texts.Name.Sized(17))));
        }
    }
}
