namespace Korval.CardTable.List;

/// <summary>A bet that the server offers. Four of them share a zone.</summary>
internal sealed record BetLevel(int Index, long Amount, bool IsOpen)
{
    public const int LevelsPerZone = 4;

    public int Zone => Index / LevelsPerZone;
}

/// <summary>Which bets suit so much Gold.</summary>
internal static class BetChoice
{
    /// <summary>The highest bet that suits it in this game, or else the lowest.</summary>
    public static int FindSuitableLevel(this CardGameInfo game, long gold, IReadOnlyList<BetLevel> levels)
    {
        long limit = game.SuitableBalanceInBets == 0 ? 0 : gold / game.SuitableBalanceInBets;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount >= limit)
        {
            level--;
        }

        return level;
    }

    /// <summary>The highest bet at which it lasts a beginner for an evening, or else the lowest.</summary>
    public static int FindComfortableLevel(long gold, IReadOnlyList<BetLevel> levels)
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
