namespace Korval.Practice;

/// <summary>The system messages to each player, for example about phone cards, transfers and rewards.</summary>
public sealed class HouseMail
{
    private const int DefaultPageLength = 6, MaxLetters = 60, MaxGiftLetters = 30;

    /// <summary>Replaced by the server's web address when a message is read, because the address changes with each start.</summary>
    private const string WebPlaceholder = "korval:";

    private sealed record Letter(long Time, string Text)
    {
        /// <summary>Whether the message is about Gold from another player.</summary>
        public bool IsOfGift { get; init; }

        public bool IsRead { get; set; }
    }

    /// <summary>A player's messages, newest last.</summary>
    private sealed class Box
    {
        public List<Letter> Letters { get; init; } = [];
    }

    private readonly PracticeServer server;

    internal HouseMail(PracticeServer server)
    {
        this.server = server;
        server.LoggedIn += session =>
        {
            if (GetLetters(session.Player).Count == 0)
            {
                Write(session.Player, $"Chào mừng bạn đến với Korval! Nhập giftcode {Payments.WelcomeCode} trong mục Giftcode để nhận quà. Các hũ đang lớn nhất: {WebPlaceholder}jackpots");
            }
        };
    }

    private List<Letter> GetLetters(Account player) => server.Accounts.GetData<Box>(player).Letters;

    public int GetUnreadCount(Account player) => GetLetters(player).Count(static letter => !letter.IsRead);

    public void Write(Account player, string text, bool isAboutGift = false)
    {
        List<Letter> letters = GetLetters(player);
        if (isAboutGift && letters.Count(static letter => letter.IsOfGift) >= MaxGiftLetters)
        {
            letters.RemoveAt(letters.FindIndex(static letter => letter.IsOfGift)); // so many small gifts do not displace the other messages
        }

        letters.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), text) { IsOfGift = isAboutGift }, MaxLetters);
        server.PrivateMessages.SendUnreadCount(player);
    }

    /// <summary>Sends a page of messages to the client and marks them as read.</summary>
    internal void ListLetters(Session session, int page)
    {
        List<Letter> letters = GetLetters(session.Player);
        int pageLength = server.Options.PageLength ?? DefaultPageLength, pageCount = Math.Max(1, (letters.Count + pageLength - 1) / pageLength);
        page = Math.Clamp(page, 1, pageCount);
        Letter[] shownLetters = [.. Enumerable.Reverse(letters).Skip((page - 1) * pageLength).Take(pageLength)];
        session.Reply("PM.LIST", reply => reply
            .WriteList(shownLetters, (row, letter) => row
                .WriteLong(letter.Time).WriteLong(BotAccounts.Admin.Id).WriteAsciiString(BotAccounts.Admin.Name)
                .WriteString(letter.Text.Replace(WebPlaceholder, server.Options.WebAddress)).WriteLong(letter.Time).WriteBool(letter.IsRead).WriteByte(0))
            .WriteShort(page > 1 ? page - 1 : -1).WriteShort(page < pageCount ? page + 1 : -1));
        if (Array.Exists(shownLetters, static letter => !letter.IsRead))
        {
            Array.ForEach(shownLetters, static letter => letter.IsRead = true);
            server.PrivateMessages.SendUnreadCount(session.Player);
        }
    }
}
