namespace Korval.Games.XocDia;

/// <summary>
/// Calculates the player's balance. The server reports each bet twice, as a bet and as a new balance, in any order. This class matches the
/// two reports, so that each bet is subtracted only once.
/// </summary>
internal sealed class ReportedBalance
{
    private readonly List<long> unmatchedBalanceChanges = [], unmatchedBets = [];
    private long receivedBalance;

    public long Current => receivedBalance + unmatchedBets.Sum();

    /// <summary>Stores a balance that the server has sent.</summary>
    /// <param name="isBetPending">Whether the balance can include a bet that the server has not announced yet.</param>
    public void SetBalance(long balance, bool isBetPending = false)
    {
        if (balance == receivedBalance)
        {
            return; // the server has repeated the last balance
        }

        long change = balance - receivedBalance;
        receivedBalance = balance;

        // The new balance can include one or more of the announced bets, oldest first.
        for (int betCount = 1; betCount <= unmatchedBets.Count; betCount++)
        {
            if (unmatchedBets.Take(betCount).Sum() == change)
            {
                unmatchedBets.RemoveRange(0, betCount);
                return;
            }
        }

        if (isBetPending)
        {
            unmatchedBalanceChanges.Add(change - unmatchedBets.Sum());
        }

        unmatchedBets.Clear();
    }

    /// <summary>Called when the server has announced a bet of the player or a refund.</summary>
    /// <param name="goldChange">Negative for a bet, positive for a refund.</param>
    public void AddBetOrRefund(long goldChange)
    {
        if (unmatchedBalanceChanges.Remove(goldChange))
        {
            return;
        }

        int index = unmatchedBalanceChanges.FindIndex(change =>
            Math.Sign(change) == Math.Sign(goldChange) && Math.Abs(change) > Math.Abs(goldChange));
        if (index >= 0)
        {
            unmatchedBalanceChanges[index] -= goldChange; // the new balance included several bets
        }
        else
        {
            unmatchedBets.Add(goldChange);
        }
    }

    /// <summary>Called when betting is over, so that the balance includes all bets.</summary>
    public void EndBetting()
    {
        unmatchedBalanceChanges.Clear();
        unmatchedBets.Clear();
    }
}
