namespace Korval.Common;

/// <summary>The latest message of a private conversation, as lists of them show it.</summary>
/// <param name="PlayerId">The other player's number.</param>
public sealed record ConversationPreview(long Time, long PlayerId, string Nick, int Avatar, string Text, bool IsRead, bool IsOnline)
{
    /// <param name="kind">Which conversations; the server counts their kinds.</param>
    public static OutgoingRequest CreateListRequest(int kind, int count) => new OutgoingRequest("PM.LIST").WriteByte(kind).WriteByte(0).WriteByte(count);

    /// <summary>What has been said with one player, the newest first: each is a <see cref="ChatMessage"/>.</summary>
    public static OutgoingRequest CreateMessagesRequest(long playerId, int offset, int count) =>
        new OutgoingRequest("PM.LIST").WriteByte(3).WriteLong(playerId).WriteByte(offset).WriteByte(count);

    public static OutgoingRequest CreateSendRequest(string nick, string text) => new OutgoingRequest("PM.CREATE").WriteAsciiString(nick).WriteString(text);

    public static ConversationPreview Read(IncomingMessage row)
    {
        (long time, long peer, string nick, int avatar) = (row.ReadLong(), row.ReadLong(), row.ReadAsciiString(), row.ReadShort());
        row.ReadAsciiString();
        row.ReadLong(); // when he left
        return new(time, peer, nick, avatar, row.ReadString(), row.ReadBool(), row.ReadBool());
    }

    /// <summary>Those who run the portal write under such names, and nobody else can take one.</summary>
    public bool IsFromPortal => Nick.StartsWith("admin", StringComparison.OrdinalIgnoreCase);
}
