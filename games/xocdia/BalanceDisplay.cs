namespace Korval.Games.XocDia;

/// <summary>
/// The player's balance at the bottom of the screen. The server reports each bet twice, as a bet and as a new balance, in any
/// order. This class matches the two reports, so that each bet is subtracted only once.
/// </summary>
internal sealed class BalanceDisplay : Component
{
    private readonly List<long> unmatchedBalanceChanges = [], unmatchedBets = [];
    private long receivedBalance, shownBalance;
    private double lastChangeTime;

    // Assigned by XocDiaLook.
    public CountUp Counter = null!;

    private long CurrentBalance => receivedBalance + unmatchedBets.Sum();

    /// <summary>Stores a balance from the server. <see cref="Show"/> displays it.</summary>
    /// <param name="isBetPending">Whether the balance can include a bet that the server has not announced yet.</param>
    /// <param name="includesAllBets">Whether betting is over, so that the balance includes all announced bets.</param>
    public void SetBalance(long balance, bool isBetPending = false, bool includesAllBets = false)
    {
        if (includesAllBets)
        {
            unmatchedBalanceChanges.Clear();
            unmatchedBets.Clear();
        }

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
    public void ApplyBetOrRefund(long goldChange)
    {
        if (!unmatchedBalanceChanges.Remove(goldChange))
        {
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

        Show();
    }

    /// <summary>
    /// Forgets all bets and balance changes that have not been matched. Called after a match, when the balance includes all bets.
    /// </summary>
    public void ClearUnmatchedChanges()
    {
        unmatchedBalanceChanges.Clear();
        unmatchedBets.Clear();
        Show();
    }

    public void Show(bool immediately = false)
    {
        if (CurrentBalance != shownBalance)
        {
            shownBalance = CurrentBalance;
            lastChangeTime = Host.Now;
        }

        UpdateCounter(immediately);
    }

    protected override void OnUpdate(double seconds) => UpdateCounter();

    // Gold won in a game window next to the table is left out until that window has shown the result.
    private void UpdateCounter(bool immediately = false)
    {
        long visibleBalance = shownBalance - Host.Get<MoneyManager>().GetGoldNotShownYet(lastChangeTime);
        if (immediately || Counter.Amount != visibleBalance)
        {
            Counter.Show(visibleBalance, immediately);
        }
    }
}
