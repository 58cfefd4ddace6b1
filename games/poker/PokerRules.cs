using Korval.CardTable;

namespace Korval.Games.Poker;

internal static class PokerRules
{
    public static Node Make() => RulesLook.Make("Poker", CardDeck.Playing,
        new("Cách chơi",
            new("Chia bài", "Mỗi người hai lá riêng. Sau đó mở dần năm lá chung ở giữa bàn: ba lá, một lá, rồi lá cuối.", 12, 38),
            new("Bài của bạn", "Năm lá mạnh nhất chọn từ hai lá riêng và năm lá chung.", 25, 10, 49, 7, 33),
            new("Đến lượt bạn", "Xem: chưa cược gì. Theo: bỏ thêm cho bằng người cao nhất. Tố: bỏ cao hơn nữa. Úp: bỏ bài, mất số đã cược."),
            new("Cược bắt buộc", "D là người chia. Hai người kế tiếp đặt trước: SB nửa mức cược, BB một mức cược."),
            new("Hết Gold", "Bạn vẫn được theo bằng tất cả số còn lại (Mở), và thắng của mỗi người nhiều nhất bằng số bạn đã bỏ ra.")),
        new("Bài mạnh",
            new("Thùng phá sảnh", "Năm lá liên tiếp cùng chất. Mạnh nhất.", 34, 35, 36, 37, 38),
            new("Tứ quý", "Bốn lá cùng số.", 8, 21, 34, 47, 2),
            new("Cù lũ", "Ba lá cùng số và một đôi.", 12, 25, 38, 10, 49),
            new("Thùng", "Năm lá cùng chất.", 40, 43, 46, 48, 51),
            new("Sảnh", "Năm lá liên tiếp khác chất. Át cũng đứng trước 2.", 5, 19, 33, 47, 9)),
        new("Bài yếu",
            new("Sám cô", "Ba lá cùng số.", 6, 19, 32, 1, 50),
            new("Thú", "Hai đôi.", 11, 24, 30, 43, 4),
            new("Đôi", "Hai lá cùng số.", 0, 26, 8, 18, 41),
            new("Mậu thầu", "Không có gì: lá cao nhất được so trước.", 12, 22, 33, 43, 2),
            new("Bằng nhau", "So lá cao nhất, không so chất. Bằng hết thì chia hũ.")));
}
