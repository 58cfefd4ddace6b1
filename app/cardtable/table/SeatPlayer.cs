namespace Korval.CardTable;

/// <summary>A player at a table, as the server knows him. All card tables send him alike.</summary>
public sealed record SeatPlayer
{
    /// <summary>The server's number of his place; below 0 he has none.</summary>
    public required int slotId { get; init; }
    public required long userId { get; init; }
    public required string userName { get; init; }
    public long chips { get; init; }
    public long man { get; init; }
    public bool isOwner { get; init; }

    /// <summary>One entry of the whole table's data.</summary>
    public static SeatPlayer Read(IncomingMessage message)
    {
        int slot = message.ReadByte();
        long id = message.ReadLong();
        string name = message.ReadAsciiString();
        message.ReadShort(); // a picture's number and text: the pictures here go by the player's own number
        message.ReadAsciiString();
        message.ReadByte();
        long chips = message.ReadLong(), man = message.ReadLong();
        message.ReadLong();
        message.ReadByte();
        return new() { slotId = slot, userId = id, userName = name, chips = chips, man = man, isOwner = message.ReadBool() };
    }

    /// <summary>Someone sat down or, with an empty name, left: the same fields in another order.</summary>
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
