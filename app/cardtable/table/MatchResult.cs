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
