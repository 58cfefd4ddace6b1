namespace Korval.Practice;

/// <summary>What the lobby tells its players: headlines and honours.</summary>
public sealed class LobbyNews
{
    private const int MaxWinNews = 6;
    private readonly List<string> headlines =
    [
        "Đây là <b><color=#FFC63D>sảnh chơi thử</color></b>: Gold ở đây chỉ để chơi cho vui.",
        "Hũ của mọi game tăng từng giây, chúc bạn <b><color=#FFC63D>Nổ Hũ</color></b>!",
    ];
    private readonly List<string> winNews = [];

    internal LobbyNews(PracticeServer server)
    {
        server.OnPlayerCommand("UTIL.GET_HEADLINES", (session, _) => session.Reply("UTIL.GET_HEADLINES", reply => reply
            .WriteList(headlines, static (to, text) => to.WriteString(text))));
        server.OnPlayerCommand("HONOUR", (session, _) => session.Reply("HONOUR", reply =>
        {
            reply.WriteShort(winNews.Count);
            winNews.ForEach(text => reply.WriteString(text));
        }));
    }

    /// <summary>Somebody has won something that all should know; the newest few are kept.</summary>
    public void AddWinNews(string text) => winNews.AddFirst(text, MaxWinNews);
}
