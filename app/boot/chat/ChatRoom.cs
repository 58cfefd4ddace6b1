namespace Korval.Boot.Chat;

/// <summary>The messages of one chat that have been loaded or received, oldest first.</summary>
internal sealed class ChatRoom
{
    public const int MaxMessages = 100;

    private readonly List<ChatRoomMessage> messages = [];

    public IReadOnlyList<ChatRoomMessage> Messages => messages;

    /// <summary>Whether messages are being loaded.</summary>
    public bool IsLoading { get; private set; }

    /// <summary>Loads the messages again; null unless the latest request for them has failed.</summary>
    public Action? RetryLoading { get; private set; }

    /// <summary>Whether the server has sent the earlier messages of this chat. Also true if there are none.</summary>
    public bool IsLoaded { get; private set; }

    public Signal<ChatRoom> Changed { get; } = new();

    public void MarkAsLoading() => SetLoading(true);

    /// <param name="retry">Requests the messages again.</param>
    public void MarkLoadingFailed(Action retry) => SetLoading(false, retry);

    private void SetLoading(bool isLoading, Action? retry = null)
    {
        IsLoading = isLoading;
        RetryLoading = retry;
        Changed.Raise(this);
    }

    /// <summary>Removes all messages. They have to be loaded again.</summary>
    public void Clear()
    {
        messages.Clear();
        IsLoaded = false;
    }

    /// <summary>Adds a message that has just been sent. If the room is full, the oldest message is removed.</summary>
    public void Add(ChatRoomMessage message)
    {
        messages.Add(message);
        if (messages.Count > MaxMessages)
        {
            messages.RemoveAt(0);
        }

        Changed.Raise(this);
    }

    /// <summary>Replaces all messages with the newest page.</summary>
    /// <param name="page">The messages in the order of the server, which sends the newest first.</param>
    public void Replace(IEnumerable<ChatRoomMessage> page)
    {
        messages.Clear();
        messages.AddRange(page.Take(MaxMessages).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }

    /// <summary>
    /// Adds a page of older messages, until <see cref="MaxMessages"/> is reached.
    /// Messages of the page that are already in the list are skipped.
    /// </summary>
    public void AddOlderPage(IReadOnlyList<ChatRoomMessage> page) => AddOlderPage(page, GetPossibleOverlapCounts(page).FirstOrDefault());

    /// <summary>
    /// Adds the page with the newest messages. Messages that have arrived since the
    /// page was requested stay below the page. A message that is both on the page
    /// and already in the list is shown only once.
    /// </summary>
    public void AddNewestPage(IReadOnlyList<ChatRoomMessage> page) => AddOlderPage(page, GetPossibleOverlapCounts(page).LastOrDefault());

    // Returns the possible numbers of messages that are both on the page and already in the list. There can be several, because players
    // often send the same text again.
    private IEnumerable<int> GetPossibleOverlapCounts(IReadOnlyList<ChatRoomMessage> page) =>
        Enumerable.Range(1, Math.Min(page.Count, messages.Count))
            .Where(count => page.Take(count).Reverse().Zip(messages).All(static pair => pair.First.HasSameContent(pair.Second)));

    /// <param name="page">The messages of the page, newest first.</param>
    /// <param name="overlapCount">The number of messages on the page that are already in the list.</param>
    public void AddOlderPage(IReadOnlyList<ChatRoomMessage> page, int overlapCount)
    {
        messages.InsertRange(0, page.Skip(overlapCount).Take(MaxMessages - messages.Count).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }
}
