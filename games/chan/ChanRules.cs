/*
 * Builds the fixed Vietnamese help text that ChanLook hands to the table as its help window.
 * Sections hold titled entries, and some entries end with the codes of example cards. The points
 * named here are only wording: the score of a match reaches the client as text from the server.
 */
using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>The rules window, with what a spectator needs to follow a match.</summary>
internal static class ChanRules
{
    /// <summary>
    /// The numbers after a text are codes in ChanGame.Deck, which holds ten cards per suit in the
    /// order coin, string, wen. A code is ten times the index of the suit plus the number minus
    /// one, so 17 is string-8 and 0 is coin-1, the chi chi. In the example for Ù, neighbours form
    /// pairs: six identical ones such as 1, 1, then four such as 7, 27 with equal numbers in
    /// different suits.
    /// </summary>
    public static Node MakeNode() => RulesLook.MakeNode("Chắn", ChanGame.Deck,
        new("Bài chắn",
            new("Bộ bài",
                "100 lá: vạn, sách, văn từ 2 đến 9 và lá chi chi, mỗi loại có bốn lá. Mỗi người được chia 19 lá, người đi đầu 20 lá.",
                0, 1, 11, 21, 8, 18, 28),
            new("Quân đỏ", "Chi chi, bát vạn, cửu vạn, bát sách và cửu sách mang dấu đỏ. Các lá khác là quân đen.", 0, 7, 8, 17, 18),
            new("Chắn và cạ", "Chắn là hai lá giống hệt nhau. Cạ là hai lá cùng số nhưng khác chất.", 4, 4, 6, 26),
            new("Chíu", "Ai có ba lá giống nhau thì được lấy ngay lá thứ tư, rồi đánh trả một lá vào chỗ vừa lấy.", 12, 12, 12, 12),
            new("Ù", "Thắng khi có đủ mười đôi, trong đó ít nhất sáu chắn.",
                1, 1, 2, 2, 13, 13, 24, 24, 5, 5, 16, 16, 7, 27, 8, 18, 11, 21, 12, 22)),
        new("Xem đánh chắn",
            new("Đến lượt", "Ăn lá vừa đánh hoặc vừa bốc nếu ghép được chắn hoặc cạ, rồi đánh đi một lá. Không ăn thì bốc một lá từ nọc."),
            new("Ăn đúng luật", "Có lá giống hệt thì chỉ được ăn thành chắn. Không được tách một chắn để ăn cạ."),
            new("Trên bàn", "Cạnh mỗi người là chồng bài trên tay, các đôi đã ăn, và những lá đã đánh hoặc bốc."),
            new("Tính điểm", "Cước cao nhất được tính đủ điểm. Mỗi cước khác được cộng số điểm trong ngoặc."),
            new("Suông: 2 điểm", "Ù mà không có cước nào.")),
        new("Cước",
            new("Thông, chì, thiên ù, địa ù: 3 điểm (1)",
                "Thông: ù hai ván liền. Chì: ù lá tự mình bốc. "
                    + "Thiên ù: người đi đầu được chia hai mươi lá đã tròn. Địa ù: ù lá đầu tiên của nọc."),
            new("Thiên khai, chíu, ăn bòn: 3 điểm (1)",
                "Thiên khai: được chia bốn lá giống nhau. Chíu: có ba lá, lấy lá thứ tư. Ăn bòn: có một chắn, ăn thêm cả hai lá giống nó."),
            new("Bạch thủ, tôm: 4 điểm (1)",
                "Bạch thủ: lá cuối làm thành chắn thứ sáu bên bốn cạ. Tôm: tam vạn, tam sách, thất văn.", 2, 12, 26),
            new("Lèo: 5 điểm (2). Bạch thủ chi: 6 điểm (3)",
                "Lèo: cửu vạn, bát sách, chi chi. Bạch thủ chi: bạch thủ với lá chi chi.", 8, 17, 0),
            new("Bạch định: 7 điểm (4). Tám đỏ: 8 điểm (5). Kính tứ chi, thập thành: 12 điểm (9)",
                "Bạch định: không có quân đỏ. Tám đỏ: có đúng tám quân đỏ. "
                    + "Kính tứ chi: bốn lá chi chi, còn lại là quân đen. Thập thành: mười chắn.")));
}
