/*
 * Supplies scripted small talk for the general chat, one whole conversation at a time. TakeNext
 * takes a script from a queue, which it refills with a newly shuffled set of all scripts when it
 * is empty, and AssignSpeaker then gives each line a speaker. The queue is the state that lasts
 * between calls, so a round without repeats depends on using the same instance throughout. The
 * result is only pairs of speaker and text; sending them is left to the caller.
 */
namespace Korval.Practice;

/// <summary>The conversations of the bots in the general chat, in random order.</summary>
internal sealed class BotConversations(Random random)
{
    /// <summary>
    /// Both are compared exactly, including the space, and cut off before the text is returned. A
    /// line that began with "1:" but no space would keep the marker in its visible text and come
    /// from a bot of its own.
    /// </summary>
    private const string FirstSpeakerPrefix = "1: ", PortalPrefix = "admin: ";

    /// <summary>
    /// Each message of a conversation comes from a different bot, with two exceptions: a message that begins with "1: " comes from the first
    /// bot again, and one that begins with "admin: " comes from the portal.
    /// </summary>
    private static readonly string[][] conversations =
    [
        ["chào cả nhà, lại gặp nhau rồi"],
        ["có ai ở Vườn Sen không, vào bàn mình với"],
        ["vừa về nhất Tiến Lên 3 ván liền, hên ghê"],
        ["Phỏm đi mọi người ơi, thiếu 1 chân"],
        ["tay đen quá, nghỉ uống trà đã"],
        ["hôm nay mưa, ở nhà đánh bài là nhất"],
        ["hũ Ngọc rồng lên cao rồi kìa"],
        ["nay đi làm mệt mà vào đây thấy vui hẳn"],
        ["mình mới tập chơi Chắn, khó mà hay"],
        ["ai chỉ mình cách xếp Mậu Binh với"],
        ["bàn 1K còn chỗ nè"],
        ["chúc cả nhà hôm nay đỏ tay"],
        ["thắng nhỏ mà vui cả buổi"],
        ["ván vừa rồi tứ quý chặt heo, đã quá"],
        ["ai rảnh làm ván Xì Tố không"],
        ["ăn cơm chưa mọi người"],
        ["avatar con mèo dễ thương ghê"],
        ["lát nữa mình vào lại nhé, ai chơi thì chờ"],
        ["thua 2 ván, gỡ 1 ván, vậy là gỡ được một nửa"],
        ["hết Gold về sảnh được tặng thêm, vào chơi tiếp thôi"],
        ["bài đẹp mà bấm nhầm bỏ lượt, tức ghê"],
        ["con trai mình đòi chơi chung, cho nó coi thôi"],
        ["Xóc Đĩa nay ra chẵn hoài"],
        ["nghe nhạc nền game này thư giãn thật"],
        ["mai thi rồi mà vẫn ngồi đây, hic"],
        ["cảm ơn bạn vừa nhường mình ván cuối nha"],
        ["mọi người chơi vui, mình nghỉ đây"],
        ["Lầu Rồng toàn cao thủ, vào xem thôi cũng sướng"],
        ["lâu rồi mới gặp lại nhiều người quen"],
        ["quay vòng may mắn trúng thưởng, vui ghê"],
        ["làm ly cà phê rồi vào vài ván cho tỉnh"],
        ["hôm nay mình lên được 5 hạng"],
        ["có ai đang chơi cùng mình không?", "có mình nè", "cho mình vào với"],
        ["Tiến Lên có nên giữ heo tới cuối không mọi người?", "tùy bài, có đôi thì giữ", "mình hay đánh sớm cho nhẹ tay"],
        ["hũ Tây du ký ai vừa trúng vậy?", "không phải mình rồi, buồn ghê", "chúc mừng bạn nào đó nha"],
        ["chào mọi người, mình mới chơi", "chào bạn mới nha", "cần gì cứ hỏi, ở đây ai cũng vui"],
        ["ai biết đổi avatar ở đâu không?", "bấm vào ảnh của bạn ở góc trên bên trái đó", "1: được rồi, cảm ơn nha"],
        ["đố mọi người: con gì càng to càng nhỏ?", "con cua, nó có càng to càng nhỏ", "hay quá, chịu luôn"],
        ["mưa to quá, bên bạn có mưa không?", "bên mình nắng chang chang", "bên mình cũng mưa nè"],
        ["lập bàn Mậu Binh 500 nha", "chờ mình 2 phút", "1: ok, mình giữ ghế cho"],
        ["sao mình hay về bét thế nhỉ", "bình tĩnh, ván sau sẽ khác", "đúng rồi, từ từ thôi bạn"],
        ["cuối tuần này ai về quê không?", "mình về, nhớ cơm mẹ nấu", "1: thích thế, mình thì đi làm"],
        ["Xì Dách 20 điểm có nên bốc nữa không?", "thôi đừng, dừng là đẹp", "mình từng bốc trúng con át, tròn 21 đó, haha"],
        ["phở hay bún bò?", "phở", "bún bò chứ", "cơm tấm"],
        ["admin: Chúc cả nhà chơi vui. Nhớ đừng đưa mật khẩu cho bất kỳ ai nhé."],
        ["admin: Gold ở đây chỉ để chơi cho vui, hết thì về sảnh, hệ thống tặng thêm."],
        ["admin: Mỗi ngày ai cũng có ba lượt quay may mắn miễn phí, cả nhà nhớ quay nhé."],
    ];

    /// <summary>
    /// What is left of the current round. It starts empty, so the first call of TakeNext fills it.
    /// </summary>
    private readonly Queue<string[]> upcomingConversations = new();

    /// <summary>Returns the messages of the next conversation. Each conversation is repeated only after all others.</summary>
    public (Account Speaker, string Text)[] TakeNext()
    {
        if (upcomingConversations.Count == 0)
        {
            // Shuffle works in place, so it gets a copy of the outer array. The static array is
            // shared by all instances and keeps its order.
            string[][] shuffledConversations = [.. conversations];
            random.Shuffle(shuffledConversations);
            Array.ForEach(shuffledConversations, upcomingConversations.Enqueue);
        }

        Account[] bots = [.. BotAccounts.LobbyBots];
        // A new cast for each conversation: after the shuffle, the position in this array decides
        // who speaks which line.
        random.Shuffle(bots);
        // The line number also selects the bot, so a conversation must not have more lines than
        // there are lobby bots. The longest has four lines, for thirty bots.
        return [.. upcomingConversations.Dequeue().Select((line, i) => AssignSpeaker(line, bots, i))];
    }

    /// <summary>
    /// The index counts all lines, including those with a prefix. In a conversation whose third
    /// line begins with "1: ", the lines come from bots[0], bots[1] and bots[0] again, and bots[2]
    /// stays silent.
    /// </summary>
    private static (Account Speaker, string Text) AssignSpeaker(string line, Account[] bots, int lineIndex)
    {
        if (line.StartsWith(PortalPrefix, StringComparison.Ordinal))
        {
            return (BotAccounts.Admin, line[PortalPrefix.Length..]);
        }

        return line.StartsWith(FirstSpeakerPrefix, StringComparison.Ordinal)
            ? (bots[0], line[FirstSpeakerPrefix.Length..])
            : (bots[lineIndex], line);
    }
}
