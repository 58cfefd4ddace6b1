/*
 * Holds the texts and example hands of the help window and builds its node from them; changing a
 * number here alters only what players read, not how the table behaves.
 */
using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>The help window: the rules with example cards.</summary>
internal static class XiDachRules
{
    /// <summary>
    /// The examples must match their texts. 7, Q and ace make 18, since the ace has to count 1
    /// here; 8, 3 and 5 make exactly the 16 needed to stop; 10, 8 and 6 make 24, which is bust; 2
    /// to 6 make 20 with five cards.
    /// </summary>
    public static readonly RulePage[] Pages =
    [
        new("Cách chơi",
            new("Đặt cược",
                "Mọi người cược với nhà cái, tức người đội vương miện. Cả bàn thay phiên làm cái, mỗi người vài ván. "
                    + "Khi làm cái, bạn đền tối đa 100 lần mức cược mỗi ván, trừ khi bàn do bạn tạo."),
            new("Tính điểm", "Lá 2 đến 10 tính theo số. J, Q, K là 10. Át là 1, 10 hoặc 11, sao cho có lợi nhất.", Cards.Parse("7♠ Q♥ A♣")),
            new("Rút bài", "Càng gần 21 điểm càng tốt. Phải đủ 16 điểm mới được dừng, nhà cái phải đủ 15.", Cards.Parse("8♣ 3♦ 5♥")),
            new("So bài", "Ai nhiều điểm hơn thì thắng số tiền đã cược, bằng điểm thì hòa.", Cards.Parse("10♠ 9♦ 2♥")),
            new("Quắc", "Quá 21 điểm là thua. Nếu nhà cái cũng quắc thì hòa.", Cards.Parse("10♣ 8♦ 6♥"))),
        new("Bài đặc biệt",
            new("Xì bàng", "Hai lá át: lớn nhất.", Cards.Parse("A♠ A♦")),
            new("Xì lát", "Một lá át và một lá 10, J, Q hoặc K: chỉ thua xì bàng.", Cards.Parse("A♥ Q♠")),
            new("Ngũ linh", "Năm lá mà không quá 21 điểm: chỉ thua xì bàng và xì lát. Cùng ngũ linh thì ít điểm hơn thắng.",
                Cards.Parse("2♣ 3♦ 4♠ 5♣ 6♥"))),
    ];

    public static Node MakeNode() => RulesLook.MakeNode("Xì Dách", CardDeck.Standard, Pages);
}
