/*
 * Holds the help texts that players read and builds the window that shows them. The pages lead
 * from the course of a round through the hands a row can hold to the hands that win outright, and
 * MakeNode passes them to RulesLook with the standard deck. Payouts appear here as plain text, so
 * a change to the scoring needs a matching change in these sentences.
 */
using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The help window: the rules with example cards.</summary>
internal static class MauBinhRules
{
    /// <summary>
    /// The texts count rows from 1 but the code from 0: chi 1 is row 0, and chi 3 is row 2 with
    /// three cards. An example for a single row fills that row, so the four eights get a 3♠ as
    /// fifth card. Examples for outright wins have thirteen cards: three flushes or straights are
    /// listed as chi 1, 2 and 3, strongest first, while those made of pairs end with the odd group,
    /// as in SpecialHand.
    /// </summary>
    public static readonly RulePage[] Pages =
    [
        new("Cách chơi",
            new("Ba chi", "Kéo lá này lên lá kia để đổi chỗ, xếp 13 lá thành ba chi: chi 1 và chi 2 có năm lá, chi 3 có ba lá."),
            new("Thứ tự chi", "Chi 1 phải mạnh nhất, rồi đến chi 2, chi 3. Sai thứ tự là binh lủng, không gửi được."),
            new("So bài",
                "Bạn so lần lượt chi 1, chi 2, chi 3 với từng người. Thắng một chi ăn một lần mức cược, hòa thì không ai mất. "
                    + "Mỗi ván bạn thắng nhiều nhất bằng số Gold mình có."),
            new("Sập 3 chi", "Thua cả ba chi với một người: mất gấp đôi."),
            new("Hết giờ",
                "Chưa gửi bài thì hệ thống gửi giúp, đúng như bạn đang xếp. Nếu bạn chưa đổi lá nào hoặc binh lủng, hệ thống xếp giúp.")),
        new("Các chi",
            new("Thùng phá sảnh", "Sảnh cùng chất; A-2-3-4-5 cùng chất chỉ là thùng. Chi 1 ăn 5 chi, chi 2 ăn 10 chi.",
                Cards.Parse("8♥ 9♥ 10♥ J♥ Q♥")),
            new("Tứ quý", "Bốn lá cùng số. Chi 1 ăn 4 chi, chi 2 ăn 8 chi.", Cards.Parse("8♠ 8♣ 8♦ 8♥ 3♠")),
            new("Cù lũ", "Ba lá cùng số và một đôi. Ở chi 2 ăn 2 chi.", Cards.Parse("10♠ 10♣ 10♦ Q♠ Q♦")),
            new("Thùng, sảnh", "Năm lá cùng chất thắng năm lá liên tiếp. A-2-3-4-5 là sảnh nhỏ nhất.", Cards.Parse("2♦ 5♦ 8♦ J♦ K♦")),
            new("Sám cô, thú, đôi", "Ba lá cùng số, hai đôi, một đôi. Sám cô ở chi 3 ăn 3 chi.", Cards.Parse("6♠ 6♣ 6♦"))),
        new("Thắng trắng",
            new("Sảnh rồng", "Đủ 13 lá từ 2 đến A: mỗi người trả 24 chi. Cùng chất thì 36 chi.",
                Cards.Parse("2♠ 3♣ 4♦ 5♥ 6♠ 7♣ 8♦ 9♥ 10♠ J♣ Q♦ K♥ A♠")),
            new("5 đôi 1 sám cô", "Năm đôi và ba lá cùng số: 12 chi.",
                Cards.Parse("4♠ 4♣ 7♠ 7♥ 9♣ 9♦ J♠ J♦ K♣ K♥ 6♠ 6♣ 6♦")),
            new("Lục phé bôn", "Sáu đôi và một lá lẻ: 6 chi.",
                Cards.Parse("4♠ 4♣ 8♠ 8♦ 10♣ 10♥ J♦ J♥ Q♠ Q♣ A♦ A♥ 6♠")),
            new("3 cái thùng", "Cả ba chi đều là thùng: 6 chi. Phải tự xếp ra.",
                Cards.Parse("3♥ 6♥ 9♥ J♥ A♥ 4♠ 7♠ 8♠ 10♠ K♠ 2♣ 5♣ 8♣")),
            new("3 cái sảnh", "Cả ba chi đều là sảnh: 6 chi. Phải tự xếp ra.",
                Cards.Parse("9♠ 10♦ J♣ Q♥ K♠ 5♣ 6♥ 7♠ 8♦ 9♣ 3♠ 4♣ 5♦"))),
    ];

    public static Node MakeNode() => RulesLook.MakeNode("Mậu Binh", CardDeck.Standard, Pages);
}
