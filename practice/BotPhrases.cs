/*
 * Chooses what a bot answers by looking for keywords in the player's message. GetReply goes
 * through lists of keywords and replies in a fixed order, lets the first list with a match decide,
 * and falls back to neutral answers if there is none. It then picks at random among the replies of
 * that list, leaving out the previous one. Nothing is remembered here, so the caller must keep the
 * last reply and pass it in.
 */
namespace Korval.Practice;

/// <summary>What bots write to players: welcome messages, and replies in chats and private conversations.</summary>
internal static class BotPhrases
{
    /// <summary>
    /// GetReply does not use these; they are read directly from this array, which is shared and
    /// must not be modified.
    /// </summary>
    public static readonly string[] WelcomeMessages =
    [
        "Chào bạn mới! Mình hay ngồi ở Vườn Sen, khi nào rảnh vào chơi chung nhé.",
        "Chào bạn, chúc bạn chơi vui. Cần hỏi gì cứ nhắn mình nha.",
        "Hi bạn, thấy bạn mới vào. Thử Tiến Lên bàn 100 trước cho quen tay nhé!",
    ];

    /// <summary>
    /// Must stay above the lists that use it, because static fields are initialized in the order of
    /// the text. Further down, those lists would store null as their replies, and GetReply would
    /// silently use the default answers instead.
    /// </summary>
    private static readonly string[] laughReplies = ["haha", "vui ghê", "cười hoài luôn"];

    // Replies to the quick messages with which players hurry, calm or tease each other at a table.
    private static readonly (string[] Keywords, string[] Replies)[] tableReplies =
    [
        (["úp nhanh", "tất tay", "tố to", "sợ rồi", "chạy đâu", "tha cho", "có hàng", "tưởng thế nào", "sập", "non lắm", "yếu đừng"],
            ["haha, chờ đó", "để xem ai hơn ai", "ván này biết nhau liền"]),
        (["nhanh"], ["từ từ nào", "chờ mình nghĩ chút", "có ngay đây"]),
        (["từ từ", "bình tĩnh"], ["ok, không vội", "ừ, từ từ thôi"]),
    ];

    // The first entry with a keyword that occurs in the message is used.
    private static readonly (string[] Keywords, string[] Replies)[] chatReplies =
    [
        (["mật khẩu", "mat khau", "password"], ["đừng gửi mật khẩu cho ai nha, cả mình cũng không", "mật khẩu thì bạn giữ kín nhé"]),
        (["cho xin", "cho mượn", "cho muon", "xin gold", "chuyển gold"],
            ["mình cũng sắp hết rồi. Hết thì về sảnh, hệ thống tặng thêm đó bạn", "về sảnh chờ chút là được tặng thêm, mình cũng hay vậy"]),
        (["tạm biệt", "tam biet", "bye", "ngủ ngon", "ngu ngon", "đi ngủ", "off đây"],
            ["nghỉ ngơi nha", "bye bạn, mai gặp lại", "ok, hẹn gặp sau nhé"]),
        (["cảm ơn", "cam on", "thank", "cám ơn", "tks"], ["không có gì đâu", "có gì đâu bạn", "khách sáo quá, hihi"]),
        (["xin lỗi", "xin loi", "sorry"], ["không sao đâu bạn", "chuyện nhỏ mà"]),
        (["mấy giờ", "may gio", "khi nào", "khi nao", "bao giờ", "bao gio"],
            ["tầm nửa tiếng nữa nha", "chắc lát nữa, ăn cơm xong mình vào", "mai được không bạn?"]),
        (["ở đâu", "o dau", "chỗ nào", "cho nao", "quê", "bàn nào"],
            ["mình đang ở Vườn Sen, bàn 1K", "mình ở miền Trung, còn bạn?", "ở phòng đầu tiên đó bạn"]),
        (["cách", "chỉ mình", "chi minh", "làm sao", "lam sao", "luật", "thế nào", "the nao"],
            ["bấm nút dấu hỏi trong bàn là có luật đó", "cứ chơi bàn nhỏ vài ván là quen ngay", "giữ đôi lại, đánh lẻ trước nha"]),
        (["chơi không", "choi khong", "chơi chung", "choi chung", "vào bàn", "vao ban", "làm ván", "solo", "chơi đi"],
            ["ok, lập bàn đi mình vào", "chờ mình xong ván này nhé", "chơi luôn, Tiến Lên ha?"]),
        (["thắng", "thang", "nhất", "trúng", "hũ"], ["chúc mừng nha!", "hên ghê, chia vía với", "đỉnh quá bạn ơi"]),
        (["thua", "đen", "hết gold", "het gold", "buồn", "chán"],
            ["ván sau gỡ lại thôi", "bình tĩnh, vận đỏ sắp tới rồi", "nghỉ chút uống nước rồi chơi tiếp nha"]),
        (["haha", "hihi", "hehe", "kkk", ":)", ":d", "=))"], laughReplies),
        (["chào", "chao", "hello", " hi ", "alo", "xin chào", "hế lô"], ["chào bạn nha", "hi bạn, khỏe không?", "chào bạn, chơi vui nhé"]),
        (["khỏe", "khoe"], ["mình khỏe, còn bạn?", "vẫn khỏe, cảm ơn bạn"]),
        (["?"], ["mình cũng không rõ nữa", "chắc là có đó bạn", "để mình hỏi lại rồi nói bạn nha"]),
    ];

    // Replies to quick messages of joy or anger at a table. They are used only if no other entry matches.
    private static readonly (string[] Keywords, string[] Replies) exclamationReplies = (
        [
            "vãi xoài", "ôi thôi chết rồi", "mậu binh rồi", " ù này", " ăn đê", "cho thì ăn", "ngon thì z", "lại có tiền",
            "quắc mất rồi", "hốt tiền", "chẵn nè", "lẻ lẻ lẻ", "hên quá", "đỏ quá đi",
        ],
        laughReplies);

    /// <summary>
    /// With just two entries, these alternate if they are needed several times in a row: after "ừ"
    /// only "ok bạn" is left, and the other way round.
    /// </summary>
    private static readonly string[] defaultTableReplies = ["ừ", "ok bạn"];
    /// <summary>
    /// These have to suit any text, since they are used when no keyword was recognized. An empty
    /// message also ends here: padded, it is two spaces and contains no keyword.
    /// </summary>
    private static readonly string[] defaultReplies =
        ["ừ, đúng rồi", "hay đó bạn", "mình cũng nghĩ vậy", "ok bạn", "thật hả, kể nghe đi", "hihi, vậy hả"];

    /// <summary>Returns a reply that fits the message and differs from the previous one.</summary>
    public static string GetReply(string text, string? previousReply, Random random, bool isAtTable = false)
    {
        // The added spaces let keywords with spaces match at the ends of a message: "Hi" becomes "
        // hi " and is found, while "nhi" is not taken for a greeting. Because the text is in lower
        // case here, keywords must be too; ":d" also covers ":D".
        string paddedText = $" {text.ToLowerInvariant()} ";
        (string[] Keywords, string[] Replies)[] entries = isAtTable ? [.. tableReplies, .. chatReplies, exclamationReplies] : chatReplies;
        // Order matters where several entries match. At a table, "úp nhanh đi" contains both "úp
        // nhanh" and "nhanh", and the earlier entry answers the tease. In a chat, "cảm ơn, bye"
        // gets a goodbye, not a reply to thanks. Without a match, FirstOrDefault returns an empty
        // tuple whose Replies is null, which selects the defaults.
        string[] matchingReplies = entries.FirstOrDefault(entry => entry.Keywords.Any(paddedText.Contains)).Replies
            ?? (isAtTable ? defaultTableReplies : defaultReplies);
        // Each list needs at least two different replies. With a single one, this array would be
        // empty after that reply was used, and the access below would throw. If previousReply is
        // null, nothing is left out.
        string[] newReplies = [.. matchingReplies.Where(reply => reply != previousReply)];
        return newReplies[random.Next(newReplies.Length)];
    }
}
