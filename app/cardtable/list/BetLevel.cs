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
    /// Returns the index of the highest open bet that suits the balance by the rule of the game, otherwise of the lowest open bet;
    /// 0 if none is open.
    /// </summary>
    public static int FindSuitableLevel(this CardGameInfo game, long gold, IReadOnlyList<BetLevel> levels)
    {
        long limit = game.RecommendedBalanceInBets == 0 ? 0 : gold / game.RecommendedBalanceInBets;
        BetLevel[] openBets = [.. levels.Where(static bet => bet.IsOpen)];
        return (openBets.LastOrDefault(bet => bet.Amount < limit) ?? openBets.FirstOrDefault())?.Index ?? 0;
    }

    /// <summary>Returns the index of the highest bet that the player can pay 200 times, enough for an evening; 0 if none.</summary>
    private static int FindLevelForManyMatches(long gold, IReadOnlyList<BetLevel> levels)
    {
        const int BetsInAnEvening = 200;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount * BetsInAnEvening > gold)
        {
            level--;
        }

        return level;
    }

    /// <summary>
    /// Returns the available bet that is closest to the suitable one; null if none is available. If the server offers only one bet, the
    /// player's match may still be running there, so this bet may exceed their balance.
    /// </summary>
    /// <param name="levels">All bets of the game.</param>
    /// <param name="shownLevels">The bets that the player can select.</param>
    public static BetLevel? FindOpenBet(
        this CardGameInfo game, long gold, IReadOnlyList<BetLevel> levels, IReadOnlyList<BetLevel> shownLevels)
    {
        int suitableLevel = FindLevelForManyMatches(gold, levels);
        BetLevel[] openBets = [.. shownLevels.Where(static bet => bet.IsOpen)];
        return openBets
            .Where(bet => bet.Amount <= gold || openBets.Length == 1 || game.RecommendedBalanceInBets == 0)
            .MinBy(bet => Math.Abs(bet.Index - suitableLevel));
    }
}
