namespace Korval.Games.XocDia;

/// <summary>
/// What the player can still bet, at the foot of the screen. A bet is heard of twice, as a bet and as a new balance, in any
/// order, and counts once.
/// </summary>
internal sealed class BalanceDisplay : Component
{
    private readonly List<long> unmatchedBalanceChanges = [], unmatchedBets = [];
    private long receivedBalance, shownBalance;
    private double lastChangeTime;

    // Filled in by the look.
    public CountUp Counter = null!;

    private long CurrentBalance => receivedBalance + unmatchedBets.Sum();

    /// <summary>The server has told a balance, which is shown with <see cref="Show"/>.</summary>
    /// <param name="isBetPending">It can be that of a bet of which nothing has been said yet.</param>
    /// <param name="includesAllBets">Nobody can bet any more: it holds all that has been told of bets.</param>
    public void SetBalance(long balance, bool isBetPending = false, bool includesAllBets = false)
    {
        if (includesAllBets)
        {
            unmatchedBalanceChanges.Clear();
            unmatchedBets.Clear();
        }

        if (balance == receivedBalance)
        {
            return; // once more
        }

        long news = balance - receivedBalance;
        receivedBalance = balance;
        for (int known = 1; known <= unmatchedBets.Count; known++)
        {
            if (unmatchedBets.Take(known).Sum() == news)
            {
                unmatchedBets.RemoveRange(0, known);
                return;
            }
        }

        if (isBetPending)
        {
            unmatchedBalanceChanges.Add(news - unmatchedBets.Sum());
        }

        unmatchedBets.Clear();
    }

    /// <summary>A bet, or its way back, has been told to everybody.</summary>
    public void ApplyBet(long gold)
    {
        if (!unmatchedBalanceChanges.Remove(gold))
        {
            int some = unmatchedBalanceChanges.FindIndex(sum => Math.Sign(sum) == Math.Sign(gold) && Math.Abs(sum) > Math.Abs(gold));
            if (some >= 0)
            {
                unmatchedBalanceChanges[some] -= gold; // one balance for several bets
            }
            else
            {
                unmatchedBets.Add(gold);
            }
        }

        Show();
    }

    /// <summary>The match is over: the balance that is known holds all of it.</summary>
    public void ClearUnmatched()
    {
        unmatchedBalanceChanges.Clear();
        unmatchedBets.Clear();
        Show();
    }

    public void Show(bool immediately = false)
    {
        if (CurrentBalance != shownBalance)
        {
            (shownBalance, lastChangeTime) = (CurrentBalance, Host.Now);
        }

        UpdateCounter(immediately);
    }

    protected override void OnUpdate(double seconds) => UpdateCounter();

    // What the player wins in a window beside the table he learns there.
    private void UpdateCounter(bool immediately = false)
    {
        long now = shownBalance - Host.Get<MoneyManager>().GetPendingGold(lastChangeTime);
        if (immediately || Counter.Amount != now)
        {
            Counter.Show(now, immediately);
        }
    }
}
