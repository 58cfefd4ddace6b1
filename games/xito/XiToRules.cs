using Korval.CardTable;

namespace Korval.Games.XiTo;

internal static class XiToRules
{
    public static Node Make() => RulesLook.Make("Xì Tố", CardDeck.Playing,
        new("Cách chơi",
            new("Chia bài", "Mỗi người góp một mức cược, nhận một lá úp và một lá ngửa. Sau mỗi vòng tố nhận thêm một lá ngửa, đủ năm lá thì mở bài.", 52, 12),
            new("Đến lượt bạn", "Xem: chưa cược gì. Theo: bỏ thêm cho bằng người cao nhất. Tố: bỏ cao hơn nữa. Úp: bỏ bài, mất số đã cược."),
            new("Mở", "Bạn theo lần cuối, sau đó mọi người mở bài."),
            new("Người nói trước", "Ở mỗi vòng, ai có các lá ngửa mạnh nhất được nói trước. Mỗi vòng tố nhiều nhất ba lần."),
            new("Thắng", "Bài mạnh nhất lấy hũ. Nếu mọi người khác đều úp, bạn thắng mà không cần mở bài.")),
        new("Bài mạnh",
            new("Thùng phá sảnh", "Năm lá liên tiếp cùng chất. Mạnh nhất.", 34, 35, 36, 37, 38),
            new("Tứ quý", "Bốn lá cùng số.", 8, 21, 34, 47, 2),
            new("Cù lũ", "Ba lá cùng số và một đôi.", 12, 25, 38, 10, 49),
            new("Thùng", "Năm lá cùng chất. Át, 2, 3, 4, 5 cùng chất cũng là thùng.", 40, 43, 46, 48, 51),
            new("Sảnh", "Năm lá liên tiếp khác chất.", 5, 19, 33, 47, 9)),
        new("Bài yếu",
            new("Sám cô", "Ba lá cùng số.", 6, 19, 32, 1, 50),
            new("Thú", "Hai đôi.", 11, 24, 30, 43, 4),
            new("Đôi", "Hai lá cùng số.", 0, 26, 8, 18, 41),
            new("Mậu thầu", "Không có gì: lá cao nhất được so trước.", 12, 22, 33, 43, 2),
            new("Bằng nhau", "So lá cao nhất, không so chất. Bằng hết thì chia hũ.")));
}
