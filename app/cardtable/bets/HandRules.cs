namespace Korval.CardTable;

/// <summary>Texts about the actions of a turn and the order of the hands, for all tables with betting rounds.</summary>
public static class HandRules
{
    public static readonly Rule TurnRule = new("Đến lượt bạn",
        "Xem: chưa ai tố, không phải cược thêm. Theo: cược bằng người tố cao nhất. Tố: cược cao hơn. "
            + "Úp: bỏ bài, mất số đã cược; hết giờ mà chưa theo thì coi như úp.");

    /// <param name="flushText">The description of a flush, which differs between games.</param>
    public static RulePage MakeStrongHandsPage(string flushText) => new("Bài mạnh",
        new("Thùng phá sảnh", "Năm lá liên tiếp cùng chất. Mạnh nhất.", Cards.Parse("9♦ 10♦ J♦ Q♦ K♦")),
        new("Tứ quý", "Bốn lá cùng số.", Cards.Parse("9♠ 9♣ 9♦ 9♥ 3♠")),
        new("Cù lũ", "Ba lá cùng số và một đôi.", Cards.Parse("K♠ K♣ K♦ J♠ J♥")),
        new("Thùng", flushText, Cards.Parse("2♥ 5♥ 8♥ 10♥ K♥")),
        new("Sảnh", "Năm lá liên tiếp khác chất. A-2-3-4-5 cũng là sảnh.", Cards.Parse("6♠ 7♣ 8♦ 9♥ 10♠")));

    public static readonly RulePage WeakHandsPage = new("Bài yếu",
        new("Sám cô", "Ba lá cùng số.", Cards.Parse("7♠ 7♣ 7♦ 2♠ Q♥")),
        new("Thú", "Hai đôi.", Cards.Parse("Q♠ Q♣ 5♦ 5♥ 8♠")),
        new("Đôi", "Hai lá cùng số.", Cards.Parse("A♠ A♦ 9♠ 6♣ 3♥")),
        new("Mậu thầu", "Không có gì: lá cao nhất được so trước.", Cards.Parse("K♠ 10♣ 8♦ 5♥ 3♠")),
        new("Bằng nhau", "So các lá cùng số trước, rồi đến lá lẻ cao nhất; không so chất. Bằng hết thì chia đều tiền trên bàn."));
}
