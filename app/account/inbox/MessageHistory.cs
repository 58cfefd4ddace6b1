namespace Korval.AccountUi.Inbox;

/// <summary>A private message. Messages are compared by reference, because players can send the same text twice.</summary>
internal sealed class PrivateMessage(string text, bool isOwn)
{
    public string Text { get; } = text;
    public bool IsOwn { get; } = isOwn;
}

/// <summary>The messages of a conversation, from the oldest to the newest. A message that arrives in two ways is added only once.</summary>
internal sealed class MessageHistory
{
    private readonly List<PrivateMessage> messages = [];
    private readonly DuplicateMessageFilter ownMessageFilter = new();

    public IReadOnlyList<PrivateMessage> Messages => messages;

    /// <summary>Adds the messages that the server has stored. Some of them can have arrived by themselves while the page was loading.</summary>
    public void AddLoadedMessages(IReadOnlyList<PrivateMessage> page)
    {
        List<(string, bool)> latestOnPage = [.. page.TakeLast(messages.Count).Select(static message => (message.Text, message.IsOwn))];
        messages.RemoveAll(message => latestOnPage.Remove((message.Text, message.IsOwn)));
        messages.InsertRange(0, page);
    }

    /// <summary>Adds a message that the server has sent without a request. Returns false if the message is already in the list.</summary>
    public bool TryAddReceivedMessage(PrivateMessage message) =>
        TryAdd(message, !message.IsOwn || ownMessageFilter.TryAddFromSecondSource(message.Text));

    /// <summary>Adds the player's own message after the server has accepted it. Returns false if the message is already in the list.</summary>
    public bool TryAddSentMessage(string text) => TryAdd(new(text, isOwn: true), ownMessageFilter.TryAddFromFirstSource(text));

    private bool TryAdd(PrivateMessage message, bool isNew)
    {
        if (isNew)
        {
            messages.Add(message);
        }

        return isNew;
    }
}
