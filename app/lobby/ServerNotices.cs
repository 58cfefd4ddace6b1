namespace Korval.Lobby;

/// <summary>The notices that the server has sent since the login. They are kept while other screens are shown.</summary>
internal sealed class ServerNotices
{
    private const string DefaultHeadline = "Chúc bạn chơi game vui vẻ và gặp nhiều may mắn!";

    // All headlines together are one notice. Null until the server has sent them.
    private string? headlines;
    private IReadOnlyList<string> bigWins = [];

    /// <summary>The headlines come first, whichever reply arrives first.</summary>
    public IReadOnlyList<string> All => headlines != null ? [headlines, .. bigWins] : bigWins;

    public void ReadBigWins(IncomingMessage reply) => bigWins = reply.ReadStringList();

    public void ReadHeadlines(IncomingMessage reply)
    {
        string[] texts = [.. reply.ReadList(static text => text.ReadString()).Where(static text => text.Length > 0)];
        headlines = texts.Length > 0 ? string.Join(NoticeItem.Separator, texts) : DefaultHeadline;
    }
}
