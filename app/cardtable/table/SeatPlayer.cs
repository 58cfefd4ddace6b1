namespace Korval.CardTable;

/// <summary>A player at a table, as sent by the server. The format is the same for all card tables.</summary>
public sealed record SeatPlayer
{
    /// <summary>The number of the player's seat on the server; negative if they have none.</summary>
    public required int slotId { get; init; }
    public required long userId { get; init; }
    public required string userName { get; init; }
    public long chips { get; init; }
    public long man { get; init; }
    public bool isOwner { get; init; }

    /// <summary>Reads a player from the table's data.</summary>
    public static SeatPlayer Read(IncomingMessage message)
    {
        int slot = message.ReadByte();
        long id = message.ReadLong();
        string name = message.ReadAsciiString();
        message.ReadShort(); // skips the server's avatar picture, because the client selects avatars by user id
        message.ReadAsciiString();
        message.ReadByte();
        long chips = message.ReadLong();
        long man = message.ReadLong();
        message.ReadLong();
        message.ReadByte();
        return new() { slotId = slot, userId = id, userName = name, chips = chips, man = man, isOwner = message.ReadBool() };
    }

    /// <summary>Reads that a player has sat down or, if the name is empty, has left. The fields have another order.</summary>
    public static SeatPlayer ReadChange(IncomingMessage message)
    {
        string name = message.ReadAsciiString();
        int slot = message.ReadByte();
        long chips = message.ReadLong();
        message.ReadLong();
        message.ReadByte();
        message.ReadShort();
        message.ReadAsciiString();
        message.ReadByte();
        bool owner = message.ReadBool();
        long id = message.ReadLong();
        return new() { slotId = slot, userId = id, userName = name, chips = chips, man = message.ReadLong(), isOwner = owner };
    }
}
