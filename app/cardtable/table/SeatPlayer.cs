namespace Korval.CardTable;

/// <summary>A player at a table, as the server knows him. All card tables send him alike.</summary>
public sealed record SeatPlayer
{
    /// <summary>The server's number of his place; below 0 he has none.</summary>
    public required int SlotId { get; init; }
    public required long UserId { get; init; }
    public required string UserName { get; init; }
    public long Chips { get; init; }
    public long Man { get; init; }
    public bool IsOwner { get; init; }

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
        return new() { SlotId = slot, UserId = id, UserName = name, Chips = chips, Man = man, IsOwner = message.ReadBool() };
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
        return new() { SlotId = slot, UserId = id, UserName = name, Chips = chips, Man = message.ReadLong(), IsOwner = owner };
    }
}
