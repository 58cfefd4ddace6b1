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
        long[] changes = [.. netWins.Select((sum, i) => sum < 0 ? -Math.Min(-sum, Math.Max(0, balances[i])) : 0)];
        long won = netWins.Where(sum => sum > 0).Sum();
        long left = -changes.Sum();
        for (int i = 0; i < netWins.Count; i++)
        {
            if (netWins[i] > 0)
            {
                // Shared out from what is left, so that rounding loses nothing.
                changes[i] = (long)((Int128)left * netWins[i] / won);
                left -= changes[i];
                won -= netWins[i];
            }
        }

        return changes;
    }
}
