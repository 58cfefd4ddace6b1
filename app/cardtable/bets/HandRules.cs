namespace Korval.CardTable;

/// <summary>Texts about the actions of a turn and the order of the hands, for all tables with betting rounds.</summary>
public static class HandRules
{
    public static readonly Rule TurnRule = new("Đến lượt bạn",
        "Xem: chưa ai tố, không phải cược thêm. Theo: cược bằng người tố cao nhất. Tố: cược cao hơn. Úp: bỏ bài, mất số đã cược.");

    /// <param name="flushText">The description of a flush, which differs between games.</param>
    public static RulePage MakeStrongHandsPage(string flushText, string straightText) => new("Bài mạnh",
        new("Thùng phá sảnh", "Năm lá liên tiếp cùng chất. Mạnh nhất.", 34, 35, 36, 37, 38),
        new("Tứ quý", "Bốn lá cùng số.", 8, 21, 34, 47, 2),
        new("Cù lũ", "Ba lá cùng số và một đôi.", 12, 25, 38, 10, 49),
        new("Thùng", flushText, 40, 43, 46, 48, 51),
        new("Sảnh", straightText, 5, 19, 33, 47, 9));

    public static readonly RulePage WeakHandsPage = new("Bài yếu",
        new("Sám cô", "Ba lá cùng số.", 6, 19, 32, 1, 50),
        new("Thú", "Hai đôi.", 11, 24, 30, 43, 4),
        new("Đôi", "Hai lá cùng số.", 0, 26, 8, 18, 41),
        new("Mậu thầu", "Không có gì: lá cao nhất được so trước.", 12, 22, 33, 43, 2),
        new("Bằng nhau", "So lá cao nhất, không so chất. Bằng hết thì chia đều tiền trên bàn."));
}
