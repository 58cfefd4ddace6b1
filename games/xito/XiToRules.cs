/*
 * Builds the help window that XiToLook.MakeNode puts on the table, from one page written here for
 * this game and two pages of hands that come from HandRules.
 */
using Korval.CardTable;

namespace Korval.Games.XiTo;

internal static class XiToRules
{
    /// <summary>
    /// The note on A-2-3-4-5 must agree with XiToHand.GetName, which turns these ranks into 1, 2,
    /// 3, 4, 13: their span is 12 instead of 4, so one suit makes only a flush.
    /// </summary>
    public static Node MakeNode() => RulesLook.MakeNode("Xì Tố", CardDeck.Standard,
        new("Cách chơi",
            new("Chia bài",
                "Mỗi người góp một mức cược, nhận một lá úp và một lá ngửa. "
                    + "Sau mỗi vòng tố nhận thêm một lá ngửa, đủ năm lá thì tố vòng cuối rồi mở bài.",
                [Cards.FaceDownCard, .. Cards.Parse("K♠")]),
            HandRules.TurnRule,
            new("Mở", "Bạn theo lần cuối, sau đó mọi người mở bài."),
            new("Người nói trước", "Ở mỗi vòng, ai có các lá ngửa mạnh nhất được nói trước. Mỗi vòng tố nhiều nhất ba lần."),
            new("Thắng",
                "Bài mạnh nhất ăn tiền trên bàn. Bạn cược bao nhiêu thì ăn mỗi người tối đa bấy nhiêu. "
                    + "Nếu mọi người khác đều úp, bạn thắng mà không cần mở bài.")),
        HandRules.MakeStrongHandsPage("Năm lá cùng chất. A-2-3-4-5 cùng chất chỉ là thùng."),
        HandRules.WeakHandsPage);
}
