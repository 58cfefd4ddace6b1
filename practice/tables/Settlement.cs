namespace Korval.Practice;

/// <summary>Turns what players owe into what they can pay.</summary>
public static class Settlement
{
    /// <summary>
    /// The change of each purse. Nobody pays more than he holds; what is missing is missing to the winners in proportion
    /// to their wins. The changes always add up to zero when the wins and losses do.
    /// </summary>
    public static long[] CalculateChanges(IReadOnlyList<long> netWins, IReadOnlyList<long> balances)
    {
        long[] changes = [.. netWins.Select((netWin, i) => netWin < 0 ? -Math.Min(-netWin, Math.Max(0, balances[i])) : 0)];
        long remainingWins = netWins.Where(netWin => netWin > 0).Sum();
        long remainingGold = -changes.Sum();
        for (int i = 0; i < netWins.Count; i++)
        {
            if (netWins[i] > 0)
            {
                // Shared out from what is left, so that rounding loses nothing.
                changes[i] = (long)((Int128)remainingGold * netWins[i] / remainingWins);
                remainingGold -= changes[i];
                remainingWins -= netWins[i];
            }
        }

        return changes;
    }
}
