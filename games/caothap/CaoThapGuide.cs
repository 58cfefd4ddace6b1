/*
 * Builds the guide panel from fixed lines of text and hands back the one line whose text depends
 * on the server. MakePanel creates that line empty and returns it through its out parameter;
 * CaoThapControl keeps the label, and ShowBets fills it when the bets arrive.
 */
using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>
/// The texts only describe rules that other code carries out. The single guess after a timeout, for
/// example, happens in CaoThapControl.OnGuessTimeout, so a change there needs a change here.
/// </summary>
internal static class CaoThapGuide
{
    /// <param name="availableBetsLabel">The line for the available bets, which the server sends.</param>
    public static GamePanel MakePanel(out Label availableBetsLabel) => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine("Chọn mức cược rồi bấm \"Bắt đầu\" để mở lá bài đầu tiên. "
            + "Đoán xem lá tiếp theo cao hơn hay thấp hơn: càng khó trúng, thưởng tăng càng nhiều; đoán sai thì mất hết."),
        GamePanels.MakeGuideLine("", "levels").AssignTo(out availableBetsLabel),
        GamePanels.MakeGuideLine("# Thứ tự lá bài"),
        GamePanels.MakeGuideLine("2 là lá thấp nhất, rồi đến 3, 4 … 10, J, Q, K, và Át là lá cao nhất. "
            + "Chất bài không tính, và lá tiếp theo không bao giờ bằng lá trước."),
        GamePanels.MakeGuideLine("# Nhận thưởng"),
        GamePanels.MakeGuideLine("Sau lần đoán đúng đầu tiên, bạn có thể nhận thưởng bất cứ lúc nào. "
            + "Số tiền dưới mỗi mũi tên là tiền thưởng nếu đoán đúng."),
        GamePanels.MakeGuideLine("# Nổ hũ"),
        GamePanels.MakeGuideLine("Ba lá Át trong một phiên là nổ hũ: bạn nhận cả tiền thưởng và hũ của mức cược đó."),
        GamePanels.MakeGuideLine("# Hết giờ"),
        GamePanels.MakeGuideLine("Lần đầu hết giờ, hệ thống đoán giúp bạn một lần. Lần sau, phiên kết thúc và bạn nhận thưởng."));
}
