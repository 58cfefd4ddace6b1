namespace Korval.Practice;

/// <summary>Letters of the house to one player: what has become of his cards, his Gold, his rewards.</summary>
public sealed class HouseMail
{
    private const int DefaultPageLength = 6, MaxLetters = 60, MaxGiftLetters = 30;

    /// <summary>Stands in a letter for the server's own web address, which is another one each time that it starts.</summary>
    private const string WebPlaceholder = "korval:";

    private sealed record Letter(long Time, string Text)
    {
        /// <summary>Another player has sent Gold.</summary>
        public bool IsOfGift { get; init; }

        public bool IsRead { get; set; }
    }

    /// <summary>Newest last.</summary>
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

    public void Write(Account player, string text, bool isOfGift = false)
    {
        List<Letter> letters = GetLetters(player);
        if (isOfGift && letters.Count(static letter => letter.IsOfGift) >= MaxGiftLetters)
        {
            letters.RemoveAt(letters.FindIndex(static letter => letter.IsOfGift)); // who is sent a single Gold again and again keeps the others
        }

        letters.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), text) { IsOfGift = isOfGift }, MaxLetters);
        server.PrivateMessages.SendUnreadCount(player);
    }

    /// <summary>Answers with a page of them; whoever sees them has read them.</summary>
    internal void ListLetters(Session session, int page)
    {
        List<Letter> letters = GetLetters(session.Player);
        int length = server.Options.PageLength ?? DefaultPageLength, pages = Math.Max(1, (letters.Count + length - 1) / length);
        page = Math.Clamp(page, 1, pages);
        Letter[] shown = [.. Enumerable.Reverse(letters).Skip((page - 1) * length).Take(length)];
        session.Reply("PM.LIST", reply => reply
            .WriteList(shown, (row, letter) => row
                .WriteLong(letter.Time).WriteLong(BotAccounts.Admin.Id).WriteAsciiString(BotAccounts.Admin.Name)
                .WriteString(letter.Text.Replace(WebPlaceholder, server.Options.WebAddress)).WriteLong(letter.Time).WriteBool(letter.IsRead).WriteByte(0))
            .WriteShort(page > 1 ? page - 1 : -1).WriteShort(page < pages ? page + 1 : -1));
        if (Array.Exists(shown, static letter => !letter.IsRead))
        {
            Array.ForEach(shown, static letter => letter.IsRead = true);
            server.PrivateMessages.SendUnreadCount(session.Player);
        }
    }
}
