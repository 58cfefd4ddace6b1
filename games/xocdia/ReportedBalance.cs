namespace Korval.Games.XocDia;

/// <summary>
/// Calculates the player's balance. The server reports each bet or refund twice, in any order: it announces the bet, and it sends the new
/// balance, which can include several bets. This class matches the two reports, so that each bet is subtracted only once.
/// </summary>
internal sealed class ReportedBalance
{
    // Gold changes of which only one report has arrived: negative for bets, positive for refunds.
    private readonly List<long> changesNotInBalance = [];
    private readonly List<long> changesNotAnnounced = []; // each can be the sum of several bets
    private long receivedBalance;

    public long Current => receivedBalance + changesNotInBalance.Sum();

    /// <summary>Stores a balance that the server has sent.</summary>
    /// <param name="isBetPending">Whether the balance can include a bet that the server has not announced yet.</param>
    public void SetBalance(long balance, bool isBetPending = false)
    {
        long change = balance - receivedBalance;
        receivedBalance = balance;
        if (change == 0 || TryMatchAnnouncedBets(change))
        {
            return; // the server has repeated the last balance, or the new one includes only announced bets
        }

        // The balance includes all announced bets, and possibly others: after a bet of 10, a change of -15 leaves -5 to be announced.
        if (isBetPending)
        {
            changesNotAnnounced.Add(change - changesNotInBalance.Sum());
        }

        changesNotInBalance.Clear();
    }

    // Removes the oldest announced bets if they add up to a change of the balance: after bets of 10, 5 and 20, a change of -15 includes the
    // first two.
    private bool TryMatchAnnouncedBets(long balanceChange)
    {
        for (int count = 1; count <= changesNotInBalance.Count; count++)
        {
            if (changesNotInBalance.Take(count).Sum() == balanceChange)
            {
                changesNotInBalance.RemoveRange(0, count);
                return true;
            }
        }

        return false;
    }

    /// <summary>Called when the server has announced a bet of the player or a refund.</summary>
    /// <param name="goldChange">Negative for a bet, positive for a refund.</param>
    public void AddBetOrRefund(long goldChange)
    {
        if (changesNotAnnounced.Remove(goldChange))
        {
            return; // the balance already includes exactly this bet
        }

        // The balance may include this bet together with others: after a change of -15, a bet of 10 leaves -5 to be announced.
        int index = changesNotAnnounced.FindIndex(sum => Math.Sign(sum) == Math.Sign(goldChange) && Math.Abs(sum) > Math.Abs(goldChange));
        if (index >= 0)
        {
            changesNotAnnounced[index] -= goldChange;
        }
        else
        {
            changesNotInBalance.Add(goldChange);
        }
    }

    /// <summary>Called when betting is over, so that the balance includes all bets.</summary>
    public void EndBetting()
    {
        changesNotAnnounced.Clear();
        changesNotInBalance.Clear();
    }
}
