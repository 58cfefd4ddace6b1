/*
 * Builds the help window that `PokerLook.MakeNode` passes to the table: the page on how to play is
 * written here, while the pages on hand strength come from `HandRules`.
 */
using Korval.CardTable;

namespace Korval.Games.Poker;

internal static class PokerRules
{
    /// <summary>
    /// The second example extends the first, K♠ K♦, by three board cards, so change both together.
    /// </summary>
    public static Node MakeNode() => RulesLook.MakeNode("Poker", CardDeck.Standard,
        new("Cách chơi",
            new("Chia bài", "Mỗi người hai lá riêng. Sau đó mở dần năm lá chung ở giữa bàn: ba lá, một lá, rồi lá cuối.",
                Cards.Parse("K♠ K♦")),
            new("Bài của bạn", "Năm lá mạnh nhất chọn từ hai lá riêng và năm lá chung.", Cards.Parse("K♠ K♦ K♣ J♠ J♥")),
            HandRules.TurnRule,
            new("Cược bắt buộc", "D là người chia. Hai người kế tiếp đặt trước: SB nửa mức cược, BB một mức cược."),
            new("Mở",
                "Theo lần cuối, vì bạn hoặc những người khác hết Gold. "
                    + "Thiếu Gold vẫn theo được, nhưng chỉ ăn của mỗi người nhiều nhất bằng số mình đã cược.")),
        HandRules.MakeStrongHandsPage("Năm lá cùng chất."),
        HandRules.WeakHandsPage);
}
