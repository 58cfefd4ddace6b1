namespace Korval.CardTable;

/// <summary>A player's result in a match.</summary>
/// <param name="Slot">The player's seat number on the server.</param>
/// <param name="Grade">How well the player has done. Each game has its own numbers.</param>
/// <param name="Money">The Gold won; negative if the player has lost.</param>
public readonly record struct MatchResult(int Slot, int Grade, long Money)
{
    public static List<MatchResult> ReadAll(IncomingMessage message) =>
        message.ReadList(static row => new MatchResult(row.ReadByte(), row.ReadByte(), row.ReadLong()));
}

/// <summary>How a game shows the result of a player.</summary>
/// <param name="Status">The text for the status tag at the player's seat. If it is empty, the tag does not change.</param>
/// <param name="Sound">The sound for the local player's own result; empty for none.</param>
public sealed record ResultLook(string Status, TagColour Colour, string Sound)
{
    /// <summary>For how many seconds the Gold won or lost rises, until it reaches its place over the avatar.</summary>
    public double RiseSeconds { get; init; } = 0.5;
}

/// <summary>The result of a player, and the seat at which it is shown.</summary>
internal sealed record SeatResult(Seat Seat, MatchResult Result, ResultLook Look, bool IsOwn)
{
    public long Money => Result.Money;
}
