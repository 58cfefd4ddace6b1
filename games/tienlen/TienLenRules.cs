/*
 * Builds the help window from fixed texts in three sections: how to play, the card combinations,
 * and what is won and lost. Nothing here is calculated from the game's code, so a change to the
 * hands that WhiteWin recognises, or to the payments, needs a matching change to these texts.
 */
using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The help window: the rules with example cards.</summary>
internal static class TienLenRules
{
    /// <summary>
    /// The amounts are fractions of the bet and have to agree with each other. With a bet of 1000,
    /// each card left costs 100, so a player who has not played any of his thirteen cards loses 13
    /// × 100 × 2 = 2600. That equals the 26/10 for losing to a white win. A player left with just
    /// the 3♠ pays for thirteen cards, which is 1300.
    /// </summary>
    public static Node MakeNode() => RulesLook.MakeNode("Tiến Lên Miền Nam", CardDeck.Standard,
        new("Cách chơi",
            new("Hết bài là thắng", "Ai đánh hết bài trước thì thắng và ván kết thúc ngay."),
            new("Đánh mở màn",
                "Ván đầu, ai có lá nhỏ nhất đi trước và phải đánh kèm lá đó. Các ván sau, người thắng ván trước đi trước.",
                Cards.Parse("3♠ 4♣ 5♥")),
            new("Chặn bài", "Đánh bộ cùng loại, cùng số lá và lớn hơn bài trên bàn. So lá cao nhất của hai bộ."),
            new("Bỏ lượt",
                "Bỏ lượt rồi thì phải chờ vòng mới, trừ khi có bốn đôi thông để chặt. "
                    + "Mọi người khác đều bỏ thì bạn mở vòng mới, đánh bộ nào cũng được.")),
        new("Các bộ bài",
            new("Thứ tự", "3 nhỏ nhất, 2 lớn nhất. Cùng số thì bích nhỏ nhất, rồi đến tép, rô, cơ.", Cards.Parse("3♠ K♠ A♠ 2♠ 2♥")),
            new("Đôi, sám cô", "Hai hoặc ba lá cùng số.", Cards.Parse("5♠ 5♥ 8♠ 8♦ 8♥")),
            new("Sảnh", "Từ ba lá liên tiếp trở lên, không có 2.", Cards.Parse("6♣ 7♦ 8♠ 9♥")),
            new("Tứ quý", "Bốn lá cùng số, chặt được một lá 2 hoặc ba đôi thông.", Cards.Parse("J♠ J♣ J♦ J♥")),
            new("Đôi thông", "Ba đôi liên tiếp chặt một lá 2. Bốn đôi chặt cả đôi 2, tứ quý và ba đôi thông.",
                Cards.Parse("4♠ 4♣ 5♦ 5♥ 6♠ 6♦"))),
        new("Thắng và thua",
            new("Thắng trắng",
                "Sảnh từ 3 đến át, tứ quý 2, sáu đôi hoặc năm đôi thông. Ván đầu còn có tứ quý 3 và ba đôi thông có 3 bích.",
                Cards.Parse("2♠ 2♣ 2♦ 2♥")),
            new("Mỗi lá còn lại", "Mất 1/10 mức cược. Chưa đánh được lá nào là cóng: mất gấp đôi. Thua bài thắng trắng mất 26/10 mức cược."),
            new("Thối và bị chặt",
                "Mỗi lá 2 đen mất thêm 3/10, mỗi lá 2 đỏ 6/10 mức cược. Tứ quý hoặc ba đôi thông mất 8/10, bốn đôi thông 12/10.",
                Cards.Parse("2♣ 2♥")),
            new("Kết bằng 3 bích",
                "Về nhất bằng lá 3 bích: người thua mất gấp đôi cho mỗi lá còn lại. "
                    + "Chỉ còn lá 3 bích mà không đánh được: mất như còn đủ mười ba lá.",
                Cards.Parse("3♠")),
            new("Giới hạn", "Bạn có bao nhiêu Gold thì thắng mỗi người tối đa bấy nhiêu.")));
}
