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

    /// <summary>Whether the server has sent the earlier messages of this chat. Also true if there are none.</summary>
    public bool IsLoaded { get; private set; }

    public Signal<ChatRoom> Changed { get; } = new();

    public void MarkAsLoading() => SetLoading(true);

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

    /// <summary>
    /// Adds a page of older messages, until <see cref="MaxLines"/> is reached.
    /// Messages of the page that are already in the list are skipped.
    /// </summary>
    public void AddOlderPage(IReadOnlyList<ChatLine> page) => AddOlderPage(page, GetPossibleOverlapCounts(page).FirstOrDefault());

    /// <summary>
    /// Adds the page with the newest messages. Messages that have arrived
    /// since the page was requested stay below the page. If the page
    /// contains them, too, they are shown only once.
    /// </summary>
    public void AddNewestPage(IReadOnlyList<ChatLine> page) => AddOlderPage(page, GetPossibleOverlapCounts(page).LastOrDefault());

    // Returns how many of the page's newest messages may already be in the list. Several numbers are possible, because players often
    // send the same text again.
    private IEnumerable<int> GetPossibleOverlapCounts(IReadOnlyList<ChatLine> page) => Enumerable.Range(1, Math.Min(page.Count, lines.Count))
        .Where(count => page.Take(count).Reverse().Zip(lines).All(static pair => pair.First.HasSameContent(pair.Second)));

    /// <param name="page">The newest message first.</param>
    /// <param name="knownCount">The number of messages on the page that are already in the list.</param>
    public void AddOlderPage(IReadOnlyList<ChatLine> page, int knownCount)
    {
        lines.InsertRange(0, page.Skip(knownCount).Take(MaxLines - lines.Count).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }
}
