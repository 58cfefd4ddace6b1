namespace Korval.Common;

/// <summary>The latest message of a private conversation, as shown in lists of conversations.</summary>
/// <param name="SentUnixMilliseconds">When the message was sent, in milliseconds since 1970.</param>
/// <param name="PlayerId">The id of the other player.</param>
public sealed record ConversationPreview(
    long SentUnixMilliseconds, long PlayerId, string Nick, int Avatar, string Text, bool IsRead, bool IsOnline)
{
    /// <param name="conversationKind">The server's number for the kind of conversations to list.</param>
    public static OutgoingRequest CreateListRequest(int conversationKind, int count) =>
        new OutgoingRequest("PM.LIST").WriteByte(conversationKind).WriteByte(0).WriteByte(count);

    /// <summary>
    /// Requests the messages exchanged with one player, the newest first. Each row of the reply is a <see cref="ChatMessage"/>.
    /// </summary>
    public static OutgoingRequest CreateMessagesRequest(long playerId, int offset, int count) =>
        new OutgoingRequest("PM.LIST").WriteByte(3).WriteLong(playerId).WriteByte(offset).WriteByte(count);

    public static OutgoingRequest CreateSendRequest(string nick, string text) =>
        new OutgoingRequest("PM.CREATE").WriteAsciiString(nick).WriteString(text);

    public static ConversationPreview Read(IncomingMessage row)
    {
        (long time, long playerId, string nick, int avatar) = (row.ReadLong(), row.ReadLong(), row.ReadAsciiString(), row.ReadShort());
        row.ReadAsciiString();
        row.ReadLong(); // when the player was last online
        return new(time, playerId, nick, avatar, row.ReadString(), row.ReadBool(), row.ReadBool());
    }

    /// <summary>Whether the message is from the portal's staff. Other players cannot register names that begin with "admin".</summary>
    public bool IsFromStaff => Nick.StartsWith("admin", StringComparison.OrdinalIgnoreCase);
}
