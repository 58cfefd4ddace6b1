namespace Korval.Practice;

/// <summary>The system messages to each player, for example about phone cards and transfers.</summary>
public sealed class HouseMail
{
    private const int DefaultPageLength = 6, MaxMessages = 60, MaxGiftMessages = 30;

    /// <summary>Replaced by the server's web address when a message is read, because the address changes with each start.</summary>
    private const string WebAddressPlaceholder = "korval:";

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
            if (GetMessages(session.Player).Count == 0)
            {
                Send(session.Player, "Chào mừng bạn đến với Korval! "
                    + $"Nhập giftcode {Payments.WelcomeCode} trong mục Giftcode để nhận quà. "
                    + $"Các hũ đang lớn nhất: {WebAddressPlaceholder}jackpots");
            }
        };
    }

    /// <summary>Called when a player has received or read a message.</summary>
    internal event Action<Account>? UnreadCountChanged;

    private List<Letter> GetMessages(Account player) => server.Accounts.GetData<Box>(player).Letters;

    public int GetUnreadCount(Account player) => GetMessages(player).Count(static message => !message.IsRead);

    public void Send(Account player, string text, bool isAboutGift = false)
    {
        List<Letter> messages = GetMessages(player);
        if (isAboutGift && messages.Count(static message => message.IsOfGift) >= MaxGiftMessages)
        {
            // Many small gifts must not displace the other messages.
            messages.RemoveAt(messages.FindIndex(static message => message.IsOfGift));
        }

        messages.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), text) { IsOfGift = isAboutGift }, MaxMessages);
        UnreadCountChanged?.Invoke(player);
    }

    /// <summary>Sends a page of messages to the client and marks them as read.</summary>
    internal void SendMessages(Session session, int page)
    {
        List<Letter> messages = GetMessages(session.Player);
        int pageLength = server.Options.PageLength ?? DefaultPageLength;
        int pageCount = Math.Max(1, (messages.Count + pageLength - 1) / pageLength);
        page = Math.Clamp(page, 1, pageCount);
        Letter[] shownMessages = [.. Enumerable.Reverse(messages).Skip((page - 1) * pageLength).Take(pageLength)];
        session.Reply("PM.LIST", reply => reply
            .WriteList(shownMessages, (row, message) => row
                .WriteLong(message.Time).WriteLong(BotAccounts.Admin.Id).WriteAsciiString(BotAccounts.Admin.Name)
                .WriteString(message.Text.Replace(WebAddressPlaceholder, server.Options.WebAddress))
                .WriteLong(message.Time).WriteBool(message.IsRead).WriteByte(0))
            .WriteShort(page > 1 ? page - 1 : -1).WriteShort(page < pageCount ? page + 1 : -1));
        if (Array.Exists(shownMessages, static message => !message.IsRead))
        {
            Array.ForEach(shownMessages, static message => message.IsRead = true);
            UnreadCountChanged?.Invoke(session.Player);
        }
    }
}
