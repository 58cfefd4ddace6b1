namespace Korval.Practice;

/// <summary>Calculates payments for players who may not have enough Gold for what they owe.</summary>
public static class Settlement
{
    /// <summary>
    /// Returns how much each balance changes. Nobody pays more than they risk; if Gold is missing, all wins are reduced in
    /// proportion. If the net wins add up to zero, the changes do so, too.
    /// </summary>
    public static long[] CalculateBalanceChanges(IReadOnlyList<long> netWins, IReadOnlyList<long> maxLosses)
    {
        long[] changes = [.. netWins.Select((netWin, i) => netWin < 0 ? -Math.Min(-netWin, Math.Max(0, maxLosses[i])) : 0)];
        long remainingWins = netWins.Where(netWin => netWin > 0).Sum();
        long remainingGold = -changes.Sum();
        for (int i = 0; i < netWins.Count; i++)
        {
            if (netWins[i] > 0)
            {
                // Each share is taken from what remains, so that no Gold is lost by rounding.
                changes[i] = (long)((Int128)remainingGold * netWins[i] / remainingWins);
                remainingGold -= changes[i];
                remainingWins -= netWins[i];
            }
        }

        return changes;
    }
}
