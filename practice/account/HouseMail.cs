namespace Korval.Practice;

/// <summary>Letters of the house to one player: what has become of his cards, his Gold, his rewards.</summary>
public sealed class HouseMail
{
    private const int UsualPage = 6, MostKept = 60, MostOfGifts = 30;

    /// <summary>Stands in a letter for the server's own web address, which is another one each time that it starts.</summary>
    private const string Web = "korval:";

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
            if (Of(session.Player).Count == 0)
            {
                Write(session.Player, $"Chào mừng bạn đến với Korval! Nhập giftcode {Payments.WelcomeCode} trong mục Giftcode để nhận quà. Các hũ đang lớn nhất: {Web}jackpots");
            }
        };
    }

    private List<Letter> Of(Account player) => server.Accounts.Keep<Box>(player).Letters;

    public int Unread(Account player) => Of(player).Count(static letter => !letter.IsRead);

    public void Write(Account player, string text, bool isOfGift = false)
    {
        List<Letter> letters = Of(player);
        if (isOfGift && letters.Count(static letter => letter.IsOfGift) >= MostOfGifts)
        {
            letters.RemoveAt(letters.FindIndex(static letter => letter.IsOfGift)); // who is sent a single Gold again and again keeps the others
        }

        letters.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), text) { IsOfGift = isOfGift }, MostKept);
        server.PrivateMessages.TellUnread(player);
    }

    /// <summary>Answers with a page of them; whoever sees them has read them.</summary>
    internal void List(Session session, int page)
    {
        List<Letter> letters = Of(session.Player);
        int length = server.Options.PageLength ?? UsualPage, pages = Math.Max(1, (letters.Count + length - 1) / length);
        page = Math.Clamp(page, 1, pages);
        Letter[] shown = [.. Enumerable.Reverse(letters).Skip((page - 1) * length).Take(length)];
        session.Reply("PM.LIST", reply => reply
            .WriteList(shown, (row, letter) => row
                .WriteLong(letter.Time).WriteLong(Regulars.Admin.Id).WriteAsciiString(Regulars.Admin.Name)
                .WriteString(letter.Text.Replace(Web, server.Options.WebAddress)).WriteLong(letter.Time).WriteBool(letter.IsRead).WriteByte(0))
            .WriteShort(page > 1 ? page - 1 : -1).WriteShort(page < pages ? page + 1 : -1));
        if (Array.Exists(shown, static letter => !letter.IsRead))
        {
            Array.ForEach(shown, static letter => letter.IsRead = true);
            server.PrivateMessages.TellUnread(session.Player);
        }
    }
}
