namespace Korval.CardTable;

/// <summary>What a match has brought a player.</summary>
/// <param name="Slot">Whose it is.</param>
/// <param name="Grade">How he has done; each game has its own numbers.</param>
/// <param name="Money">Below 0 he has lost.</param>
public readonly record struct MatchResult(int Slot, int Grade, long Money)
{
    public static List<MatchResult> ReadAll(IncomingMessage message) =>
        message.ReadList(static row => new MatchResult(row.ReadByte(), row.ReadByte(), row.ReadLong()));
}
