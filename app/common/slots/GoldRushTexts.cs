/*
 * Maps keys 1 to 3 to fixed Vietnamese captions; another key yields a fallback sentence, not null
 * or an exception.
 */
namespace Korval.Common.Slots;

/// <summary>The lines of the gold-rush game's clock.</summary>
public static class GoldRushTexts
{
    public static string GetText(int key) => key switch
    {
        1 => "Hệ thống tự động chọn thẻ bài ngẫu nhiên : ",
        2 => "Đang tự động chọn bài ....",
        3 => "Kết thúc chọn bài Sau : ",
        _ => "Không có giá trị phù hợp với key",
    };
}
