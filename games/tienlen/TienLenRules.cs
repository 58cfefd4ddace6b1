using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The help window: the rules with example cards.</summary>
internal static class TienLenRules
{
    public static Node MakeNode() => RulesLook.MakeNode("Tiến Lên Miền Nam", CardDeck.Standard,
        new("Các bộ bài",
            new("Thứ tự", "3 nhỏ nhất, 2 lớn nhất. Cùng số thì bích nhỏ nhất, rồi đến tép, rô, cơ.", 2, 12, 0, 1, 40),
            new("Đôi, sám cô", "Hai hoặc ba lá cùng số.", 4, 43, 7, 33, 46),
            new("Sảnh", "Từ ba lá liên tiếp trở lên, không có 2.", 18, 32, 7, 47),
            new("Tứ quý", "Bốn lá cùng số, chặt được một lá 2.", 10, 23, 36, 49),
            new("Đôi thông", "Ba đôi liên tiếp chặt một lá 2; bốn đôi chặt cả đôi 2.", 3, 16, 30, 43, 5, 31)),
        new("Thắng và thua",
            new("Đánh mở màn",
                "Ván đầu, ai có lá nhỏ nhất đi trước và phải đánh kèm lá đó. Các ván sau, người thắng ván trước đi trước.", 2, 16, 43),
            new("Thắng trắng",
                "Sảnh từ 3 đến át, tứ quý 2, sáu đôi hoặc năm đôi thông. Ván đầu còn có tứ quý 3 và ba đôi thông có 3 bích.", 1, 14, 27, 40),
            new("Mỗi lá còn lại", "Mất 1/10 mức cược. Chưa đánh được lá nào là cóng: mất gấp đôi. Thua bài thắng trắng mất 26/10 mức cược."),
            new("Thối và bị chặt",
                "Mỗi lá 2 đen mất thêm 3/10 mức cược, mỗi lá 2 đỏ 6/10, tứ quý hoặc ba đôi thông 8/10, bốn đôi thông 12/10.", 14, 40),
            new("Kết bằng 3 bích",
                "Về nhất bằng lá 3 bích: mọi người mất gấp đôi. Chỉ còn lá 3 bích mà không đánh được: mất như còn đủ mười ba lá.", 2)));
}
