/*
 * Holds the fixed chat texts of each card game in one table keyed by zone code. `Of` looks a code
 * up and hands out the stored array itself, without copying it. An unknown code gives an empty
 * list instead of an error, but a null code makes the dictionary throw.
 */
namespace Korval.Boot.Chat;

/// <summary>What players say most at the table of each card game.</summary>
internal static class QuickMessages
{
    /// <summary>
    /// Keys are compared exactly, so "Poker" finds nothing. The order within an array is the order
    /// in which callers receive the texts.
    /// </summary>
    private static readonly Dictionary<string, string[]> byZone = new()
    {
        ["1"] = ["Xin chào", "Đánh nhanh đê", "Cứ từ từ", "Vãi xoài", "Có hàng nè", "Tha cho em", "Chạy đâu", "Tưởng thế nào"],
        ["xocdia"] = ["Chẵn nè!", "Xin lỗi đời quá đen", "Mua nhanh nào", "Hôm nay hên quá", "Lẻ lẻ lẻ...", "Đỏ quá đi :v", "Yếu đừng ra gió", "Chia buồn với các chú"],
        ["maubinh"] = ["Vãi xoài", "Cứ từ từ", "Ôi thôi chết rồi", "Mậu binh rồi", "Nhanh còn đọ bài", "Sập 3 chi", "Xin chào", "Đời quá đen"],
        ["0"] = ["Ù này", "Xin cây chốt", "Ăn đê...", "Cứ từ từ", "Mình xin", "Cho thì ăn", "Xin chào", "Đánh nhanh đê"],
        ["xito"] = ["Úp nhanh còn kịp", "Tất tay đê", "Tố to vào", "Sợ rồi à", "Mình xin", "Ngon thì zô", "Xin chào", "Đen đừng hỏi"],
        ["blackjack"] = ["Còn non lắm", "Lại có tiền", "Vãi xoài", "Quắc mất rồi", "Bốc nhanh đê", "Đời quá đen", "Xin chào", "Đủ 21, hốt tiền rồi"],
        ["chan"] = ["Bình tĩnh", "Ôi thôi chết rồi", "Chờ ù, hehe", "Ăn đê", "Xin chào", "Nhất đi nhì ù", "Mình xin", "Đánh nhanh đê"],
        ["poker"] = ["Úp nhanh còn kịp", "Tất tay đê", "Tố to vào", "Sợ rồi à", "Mình xin", "Ngon thì zdô", "Xin chào", "Đen đừng hỏi"],
    };

    /// <summary>Eight texts; none for a zone that is no card game.</summary>
    public static IReadOnlyList<string> Of(string zoneCode) => byZone.GetValueOrDefault(zoneCode, []);
}
