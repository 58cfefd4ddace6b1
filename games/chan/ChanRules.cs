using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>What a watcher has to know to enjoy a hand.</summary>
internal static class ChanRules
{
    public static Node Make() => RulesLook.Make("Chắn", ChanGame.LongCards,
        new("Bài chắn",
            new("Bộ bài", "100 lá: ba chất từ 2 đến 9 và lá chi chi, mỗi loại có bốn lá. Mỗi người được chia 19 lá.", 0, 1, 11, 21, 8, 18, 28),
            new("Chắn", "Hai lá giống hệt nhau.", 4, 4),
            new("Cạ", "Hai lá cùng số nhưng khác chất.", 6, 26),
            new("Chíu", "Ai có ba lá giống nhau thì được lấy ngay lá thứ tư, không cần đợi đến lượt.", 12, 12, 12, 12),
            new("Ù", "Thắng khi có đủ mười đôi, trong đó ít nhất sáu chắn.", 1, 1, 2, 2, 13, 13, 24, 24, 5, 5, 16, 16, 7, 27, 8, 18, 11, 21, 12, 22)),
        new("Xem đánh chắn",
            new("Đến lượt", "Ăn lá vừa đánh hoặc vừa bốc nếu có lá cùng đôi, rồi đánh đi một lá. Không ăn thì bốc một lá từ nọc."),
            new("Trên bàn", "Cạnh mỗi người là chồng bài trên tay, các đôi đã ăn, và những lá đã đánh hoặc bốc."),
            new("Tính điểm", "Suông 2 điểm. Thông, chì, có thiên khai, có chíu 3 điểm, thập thành 12 điểm. Mỗi cước thêm được 1 điểm."),
            new("Cước", "Thông là ù hai ván liền. Chì là ù lá tự mình bốc. Thiên khai là có bốn lá giống nhau trên tay. Thập thành là mười chắn.")));
}
