namespace Korval.Boot.Chat;

/// <summary>The messages of one chat that have been loaded or received, oldest first.</summary>
internal sealed class ChatRoom
{
    public const int MaxLines = 100;

    private readonly List<ChatLine> lines = [];

    public IReadOnlyList<ChatLine> Lines => lines;

    /// <summary>Whether messages are being loaded.</summary>
    public bool IsLoading { get; private set; }

    /// <summary>Loads the messages again after a failed request; null if no request has failed.</summary>
    public Action? Retry { get; private set; }

    /// <summary>Whether the server has sent the messages of this chat, even if there were none.</summary>
    public bool IsLoaded { get; private set; }

    public Signal<ChatRoom> Changed { get; } = new();

    public void MarkLoading() => SetLoading(true);

    /// <param name="retry">Requests the messages again.</param>
    public void MarkLoadingFailed(Action retry) => SetLoading(false, retry);

    private void SetLoading(bool isLoading, Action? retry = null)
    {
        (IsLoading, Retry) = (isLoading, retry);
        Changed.Raise(this);
    }

    /// <summary>Removes all messages. They have to be loaded again.</summary>
    public void Clear()
    {
        lines.Clear();
        IsLoaded = false;
    }

    /// <summary>Adds a message that has just been sent. If the room is full, the oldest message is removed.</summary>
    public void Add(ChatLine line)
    {
        lines.Add(line);
        if (lines.Count > MaxLines)
        {
            lines.RemoveAt(0);
        }

        Changed.Raise(this);
    }

    /// <summary>Replaces all messages with the newest page.</summary>
    /// <param name="page">The newest message first, as the server sends them.</param>
    public void Replace(IEnumerable<ChatLine> page)
    {
        lines.Clear();
        lines.AddRange(page.Take(MaxLines).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }

    /// <summary>Adds a page of older messages, as far as there is room. The newest messages of the page may be in the room already.</summary>
    public void AddOlder(IReadOnlyList<ChatLine> page) => AddOlder(page, FindOverlaps(page).FirstOrDefault());

    /// <summary>
    /// Adds the newest page before the messages that have arrived since
    /// it was requested. The page may contain these messages, too.
    /// </summary>
    public void AddNewest(IReadOnlyList<ChatLine> page) => AddOlder(page, FindOverlaps(page).LastOrDefault());

    // Returns the possible overlaps: how many of the page's newest messages can be the oldest ones in the room.
    private IEnumerable<int> FindOverlaps(IReadOnlyList<ChatLine> page) => Enumerable.Range(1, Math.Min(page.Count, lines.Count))
        .Where(count => page.Take(count).Reverse().Zip(lines).All(static pair => pair.First.HasSameContent(pair.Second)));

    /// <param name="page">The newest message first.</param>
    /// <param name="knownCount">How many messages of the page are in the room already.</param>
    public void AddOlder(IReadOnlyList<ChatLine> page, int knownCount)
    {
        lines.InsertRange(0, page.Skip(knownCount).Take(MaxLines - lines.Count).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }
}
