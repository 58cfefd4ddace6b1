namespace Korval.Practice;

/// <summary>The headlines in the lobby, and the news about jackpots that players have won.</summary>
public sealed class LobbyNews
{
    private const int MaxWinNews = 6;

    private sealed class WinNews
    {
        /// <summary>The texts, newest first.</summary>
        public List<string> All { get; init; } = [];
    }

    private readonly List<string> headlines =
    [
        "Đây là <b><color=#FFC63D>sảnh chơi thử</color></b>: Gold ở đây chỉ để chơi cho vui.",
        "Hũ của mọi game tăng từng giây, chúc bạn <b><color=#FFC63D>Nổ Hũ</color></b>!",
    ];
    private readonly PracticeServer server;

    internal LobbyNews(PracticeServer server)
    {
        this.server = server;
        server.OnPlayerCommand("UTIL.GET_HEADLINES", (session, _) => session.Reply("UTIL.GET_HEADLINES", reply => reply
            .WriteList(headlines, static (row, text) => row.WriteString(text))));
        server.OnPlayerCommand("HONOUR", (session, _) => session.Reply("HONOUR", reply =>
        {
            List<string> texts = server.Accounts.GetPortalData<WinNews>().All;
            reply.WriteShort(texts.Count);
            texts.ForEach(text => reply.WriteString(text));
        }));
    }

    /// <summary>Adds a text about a win. Only the latest few are kept.</summary>
    public void AddWinNews(string text) => server.Accounts.GetPortalData<WinNews>().All.AddFirst(text, MaxWinNews);
}
