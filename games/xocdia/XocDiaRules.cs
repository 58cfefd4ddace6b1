/*
 * Supplies the fixed Vietnamese text of the rules window, which RulesLook turns into a node. The
 * payouts and limits are written out in the sentences and not read from the game, so they must be
 * kept in step by hand.
 */
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>The rules window. Example coins show when each gate wins.</summary>
internal static class XocDiaRules
{
    /// <summary>
    /// These values follow the order of the two pictures in the deck below, so both must change
    /// together.
    /// </summary>
    private const int White = 0, Red = 1;
    // RulesLook draws the coins like playing cards.
    private static readonly CardDeck coins = new(100, 100, 50, "xocdia/coin-white", ["xocdia/coin-white", "xocdia/coin-red"]);

    /// <summary>
    /// Each row about gates ends with four coins that show one winning case, even if the text names
    /// several: CHẴN shows two red, though four equal coins win too. The dealer's rows have no
    /// coins.
    /// </summary>
    public static Node MakeNode() => RulesLook.MakeNode("Xóc Đĩa", coins,
        new("Các cửa",
            new("CHẴN", "Hai đồng đỏ, cả bốn đỏ hoặc cả bốn trắng. Đặt 1 ăn 1.", Red, Red, White, White),
            new("LẺ", "Một hoặc ba đồng đỏ. Đặt 1 ăn 1.", Red, White, White, White),
            new("Bốn đồng cùng màu", "Hai cửa riêng: bốn trắng và bốn đỏ. Đặt 1 ăn 15.", Red, Red, Red, Red),
            new("Ba đồng cùng màu", "Hai cửa riêng: ba trắng một đỏ và ba đỏ một trắng. Đặt 1 ăn 3.", Red, Red, Red, White)),
        new("Nhà cái",
            new("Cầm cái",
                "Nhà cái xóc đĩa, ăn các cửa thua và đền các cửa thắng. Cứ vài ván lại đến lượt người khác. "
                    + "Khi làm cái, bạn đền tối đa 100 lần mức cược mỗi ván, trừ khi bàn do bạn tạo."),
            new("Giới hạn",
                "Khi nhiều người cùng chơi, bạn chỉ được đặt sao cho tiền thắng không quá nửa số Gold nhà cái còn đền được."),
            new("Bán cửa", "Khi hai bên lệch nhau, nhà cái được bán cửa CHẴN hoặc LẺ. Hai cửa nhỏ của bên đó được trả lại cược."),
            new("Mua cửa", "Người mua thay nhà cái ở cửa đó: cửa thua thì ăn hết, cửa thắng thì đền đủ. Không ai mua thì cược được trả lại."),
            new("Cược biên", "Cược riêng với một người chơi khác: bạn chọn CHẴN hoặc LẺ, người nhận cược giữ bên kia.")));
}
