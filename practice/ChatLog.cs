namespace Korval.Practice;

/// <summary>The latest messages of the general chat or of the chat at a table.</summary>
internal sealed class ChatLog(TimeProvider time)
{
    private const int MaxMessages = 200;

    public readonly record struct Message(long Time, string Sender, string Text);

    private readonly List<Message> messages = [];

    public void Add(Account sender, string text) =>
        messages.AddLast(new(time.GetUtcNow().ToUnixTimeMilliseconds(), sender.Name, text), MaxMessages);

    /// <summary>Returns some messages, the newest first.</summary>
    /// <param name="offset">The number of newer messages to leave out.</param>
    public Message[] GetPage(int offset, int count) => [.. Enumerable.Reverse(messages).Skip(offset).Take(count)];
}
