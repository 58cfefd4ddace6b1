namespace Korval.Common;

/// <summary>The chat over all screens. It alone listens to what players say, from the login on, and hands it on.</summary>
public interface IChat
{
    /// <summary>Opens the chat at a tab, one of <see cref="ChatChannel"/>.</summary>
    void openChatBox(int channel);

    /// <summary>The chat is on the screen; the button that opens it need not be.</summary>
    bool IsOpen { get; }

    /// <summary>Where it is closed already, nothing happens.</summary>
    void closeChatPanel();

    /// <summary>Loads a channel's lines; fresh drops those that are there.</summary>
    void loadChatData(int channel, bool fresh);

    /// <summary>The three newest lines of the general chat, oldest first, as typed: show them with <see cref="Label.UsesMarkup"/> off.</summary>
    IReadOnlyList<string> ChatTicker { get; }

    /// <summary>The ticker has new lines.</summary>
    Signal<IReadOnlyList<string>> ChatTickerChanged { get; }

    /// <summary>Somebody speaks to all: for windows that have a chat of their own.</summary>
    Signal<ChatMessage> GeneralMessageReceived { get; }

    /// <summary>Somebody writes to the player alone.</summary>
    Signal<ChatMessage> PrivateMessageReceived { get; }
}

/// <summary>What a player says.</summary>
/// <param name="Sender">His account's name.</param>
/// <param name="Text">As he typed it: show it with <see cref="Label.UsesMarkup"/> off.</param>
/// <param name="ConversationId">The private conversation that it belongs to; 0 when it is for all.</param>
public sealed record ChatMessage(string Sender, string Text, long ConversationId = 0)
{
    /// <summary>One of those that were said before, in a channel or a conversation.</summary>
    public static ChatMessage Read(IncomingMessage row)
    {
        row.ReadLong(); // when
        return new(row.ReadAsciiString(), row.ReadString());
    }
}

public static class ChatChannel
{
    public const int General = 1, Table = 4, Private = 5;
}
