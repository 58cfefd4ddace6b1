namespace Korval.CardTable.List;

/// <summary>A bet that the server offers. The server groups its tables into zones, each with four of these bets.</summary>
internal sealed record BetLevel(int Index, long Amount, bool IsOpen)
{
    public const int LevelsPerZone = 4;

    public int Zone => Index / LevelsPerZone;
}

/// <summary>Selects the bet that suits a player's Gold.</summary>
internal static class BetChoice
{
    /// <summary>
    /// Returns the index of the highest bet that suits a player's balance, or 0 if no bet does. Each game defines how many times
    /// the balance should cover the bet.
    /// </summary>
    public static int FindSuitableLevel(this CardGameInfo game, long gold, IReadOnlyList<BetLevel> levels)
    {
        long limit = game.RecommendedBalanceInBets == 0 ? 0 : gold / game.RecommendedBalanceInBets;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount >= limit)
        {
            level--;
        }

        return level;
    }

    /// <summary>
    /// Returns the index of the highest bet that the player can pay 200 times, which is enough for an evening; 0 if there is none.
    /// </summary>
    public static int FindLevelForManyMatches(long gold, IReadOnlyList<BetLevel> levels)
    {
        const int BetsInAnEvening = 200;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount * BetsInAnEvening > gold)
        {
            level--;
        }

        return level;
    }
}
