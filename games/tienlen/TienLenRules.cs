using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.TienLen;

/// <summary>The rules on one page, each with its cards.</summary>
internal static class TienLenRules
{
    public static Node Make() => Ui.Dialog("rules", Ui.Window("window", On(303, 176, 1100, 620), "Tiến Lên Miền Nam", static () => { },
        Rule(0, "Thứ tự", "3 nhỏ nhất, 2 lớn nhất. Cùng số: bích, tép, rô, cơ.", 2, 12, 0, 1, 40),
        Rule(1, "Đôi, sám cô", "Hai hoặc ba lá cùng số.", 4, 43, 7, 33, 46),
        Rule(2, "Sảnh", "Từ ba lá liên tiếp trở lên, không có 2.", 18, 32, 7, 47),
        Rule(3, "Tứ quý", "Bốn lá cùng số, chặt được một lá 2.", 10, 23, 36, 49),
        Rule(4, "Đôi thông", "Ba đôi liên tiếp chặt một lá 2; bốn đôi chặt cả đôi 2.", 3, 16, 30, 43, 5, 31)), pressBeside: true);

    private static Node Rule(int line, string name, string text, params int[] cards) => Ui.Surface("rule" + line, In(34, 52 + line * 108, 1032, 98), new Surface(line % 2 == 0 ? "#13FFFFFF" : "#08FFFFFF", 12),
        Ui.Text("name", TextPlace.Left(24, 44).Inside, name, Texts.Name.In(Palette.Gold2)),
        Ui.Text("text", TextPlace.Left(24, 76, 640).Inside, text, Texts.Secondary),
        Ui.Group("cards", In(700, 6, 320, 86), [.. cards.Select((card, i) =>
            Ui.Picture("card", In(320 - 61 - (cards.Length - 1 - i) * (cards.Length > 5 ? 42 : 48), 0, 61, 86), Cards.Picture(card)))]));
}
