namespace Korval.Practice;

/// <summary>What the lobby tells its players: headlines and honours.</summary>
public sealed class LobbyNews
{
    private const int Kept = 6;
    private readonly List<string> headlines =
    [
        "Đây là <b><color=#FFC63D>sảnh chơi thử</color></b>: Gold ở đây chỉ để chơi cho vui.",
        "Hũ của mọi game tăng từng giây, chúc bạn <b><color=#FFC63D>Nổ Hũ</color></b>!",
    ];
    private readonly List<string> honours = [];

    internal LobbyNews(PracticeServer server)
    {
        server.OnPlayer("UTIL.GET_HEADLINES", (session, _) => session.Reply("UTIL.GET_HEADLINES", reply => reply
            .WriteList(headlines, static (to, text) => to.WriteString(text))));
        server.OnPlayer("HONOUR", (session, _) => session.Reply("HONOUR", reply =>
        {
            reply.WriteShort(honours.Count);
            honours.ForEach(text => reply.WriteString(text));
        }));
    }

    /// <summary>Somebody has won something that all should know; the newest few are kept.</summary>
    public void Honour(string text) => honours.AddFirst(text, Kept);
}
