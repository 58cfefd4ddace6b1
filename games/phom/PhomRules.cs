/*
 * Builds the help window from fixed Vietnamese text in two sections, one on how to play and one on
 * winning and losing. Each entry has a title, a text and, where it helps, example cards parsed
 * from rank and suit. PhomLook passes the node to the table as its help window.
 */
using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>The help window: the rules with example cards.</summary>
internal static class PhomRules
{
    /// <summary>
    /// Nothing here drives the game, so a changed rule needs its text and example changed by hand.
    /// The examples must fit their text: the first shows both kinds of meld, three sevens and a
    /// diamond run, the one for Ù has nine cards that all lie in melds, and the scoring one adds up
    /// to 1 + 10 + 11 + 12 + 13 = 47 points.
    /// </summary>
    public static Node MakeNode() => RulesLook.MakeNode("Phỏm", CardDeck.Standard,
        new("Cách chơi",
            new("Phỏm", "Ba, bốn lá cùng số, hoặc từ ba lá liên tiếp cùng chất. Át nhỏ nhất.", Cards.Parse("7♠ 7♣ 7♥ 4♦ 5♦ 6♦")),
            new("Bốc, ăn, đánh",
                "Đến lượt, bốc một lá hoặc ăn lá người trước vừa đánh nếu ghép được phỏm, rồi đánh một lá. "
                    + "Hết ván khi trước mặt ai cũng có bốn lá."),
            new("Hạ phỏm", "Ai có ba lá trước mặt thì đến lượt phải hạ các phỏm rồi mới đánh. Phỏm có lá đã ăn phải giữ đến lúc hạ.",
                Cards.Parse("9♠ 9♣ 9♥")),
            new("Gửi bài", "Hạ xong, gửi lá lẻ vào phỏm đã hạ của người khác để bớt điểm.", Cards.Parse("4♠ 5♠ 6♠ 7♠")),
            new("Ù", "Mọi lá đều nằm trong phỏm, hoặc chín lá được chia không có hai lá nào chờ thành phỏm (ù khan): thắng ngay.",
                Cards.Parse("4♦ 5♦ 6♦ 9♠ 9♣ 9♥ J♣ Q♣ K♣"))),
        new("Thắng và thua",
            new("Tính điểm",
                "Cộng các lá còn lại: át 1 điểm, 2 đến 10 theo số, J 11, Q 12, K 13 điểm. "
                    + "Ít điểm nhất thì về nhất; bằng điểm thì ai hạ trước thắng.",
                Cards.Parse("A♠ 10♠ J♣ Q♦ K♥")),
            new("Nhì, ba, bét, móm",
                "Trả người nhất một, hai, ba lần mức cược. Móm là không có phỏm nào: trả bốn lần. "
                    + "Cả bàn đều móm thì người hạ đầu thắng. Bạn có bao nhiêu Gold thì thắng mỗi người tối đa bấy nhiêu."),
            new("Ù", "Mỗi người trả năm lần mức cược."),
            new("Bị ăn",
                "Bị ăn lá đầu thì trả người ăn một lần mức cược, lá thứ hai trả hai lần, lá thứ ba trả ba lần. "
                    + "Cây chốt, đánh ở vòng cuối, trả bốn lần."),
            new("Chuyển cây và tái",
                "Chỗ của lá bị ăn được lấp bằng lá mới nhất của người hạ đầu, và người kế tiếp thành người hạ đầu. "
                    + "Ai đã hạ mà bị chuyển cây thì được tái: thêm một lượt.")));
}
