namespace Korval.Common;

/// <summary>
/// The chat, which is available on all screens. After the login, it receives all chat messages and passes them to other components.
/// </summary>
public interface IChat
{
    /// <summary>Opens the chat.</summary>
    /// <param name="channel">The tab to show, a constant of <see cref="ChatChannel"/>.</param>
    void openChatBox(int channel);

    bool IsOpen { get; }

    /// <summary>Closes the chat. Does nothing if it is closed already.</summary>
    void closeChatPanel();

    /// <summary>Loads the messages of a channel.</summary>
    /// <param name="removesShownMessages">Whether to remove the messages that are already shown.</param>
    void loadChatData(int channel, bool removesShownMessages);

    /// <summary>
    /// The three newest messages of the general chat, the oldest first. Labels must show them with
    /// <see cref="Label.UsesMarkup"/> off, because players can type tags.
    /// </summary>
    IReadOnlyList<string> ChatTicker { get; }

    /// <summary>Raised when <see cref="ChatTicker"/> has new messages.</summary>
    Signal<IReadOnlyList<string>> ChatTickerChanged { get; }

    /// <summary>Raised for each message of the general chat. Used by game windows that have their own chat.</summary>
    Signal<ChatMessage> GeneralMessageReceived { get; }

    /// <summary>Raised for each private message to or from the local player.</summary>
    Signal<ChatMessage> PrivateMessageReceived { get; }
}

/// <summary>A chat message.</summary>
/// <param name="Sender">The account name of the sender.</param>
/// <param name="Text">The text as typed. Labels must show it with <see cref="Label.UsesMarkup"/> off, because it can contain tags.</param>
/// <param name="ConversationId">The id of the private conversation. 0 for a message to all players.</param>
public sealed record ChatMessage(string Sender, string Text, long ConversationId = 0)
{
    /// <summary>Reads a message from the server's list of earlier messages.</summary>
    public static ChatMessage Read(IncomingMessage row)
    {
        row.ReadLong(); // the time
        return new(row.ReadAsciiString(), row.ReadString());
    }
}

public static class ChatChannel
{
    public const int General = 1, Table = 4, Private = 5;
}
