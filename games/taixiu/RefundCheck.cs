namespace Korval.Games.TaiXiu;

/// <summary>Finds out whether the balance already includes a refund. The server can send the balance earlier, later or never.</summary>
internal sealed class RefundCheck(SessionData session)
{
    /// <summary>An increase of the balance can belong to an event that arrives up to this number of seconds later.</summary>
    private const double MaxEventDelaySeconds = 1;

    private long lastBalance = session.chipBalance;

    /// <summary>The last increase of the balance, and when the client received it; null if the balance has fallen since then.</summary>
    private (long Gold, double Time)? lastIncrease;

    /// <summary>The lowest balance since betting closed, because the server can deduct the last bet late; null in the other phases.</summary>
    private long? lowestBalance;

    public void OnBalanceChanged(double now)
    {
        long change = session.chipBalance - lastBalance;
        if (change != 0)
        {
            lastBalance = session.chipBalance;
            lastIncrease = change > 0 ? (change, now) : null;
            lowestBalance = lowestBalance is { } lowest ? Math.Min(lowest, lastBalance) : null;
        }
    }

    public void OnPhaseBegan(RoundPhase phase, double now) =>
        lowestBalance = phase == RoundPhase.BetsClosed ? GetBalanceWithoutRecentIncrease(now) : null;

    public bool IsIncluded(long refund, double now)
    {
        // The balance rarely rises by the exact amount, because a match at a card table can have cost or won Gold in the meantime.
        long earlierBalance = lowestBalance ?? GetBalanceWithoutRecentIncrease(now);
        return 2 * (session.chipBalance - earlierBalance) >= refund;
    }

    private long GetBalanceWithoutRecentIncrease(double now) =>
        session.chipBalance - (lastIncrease is { } increase && now - increase.Time < MaxEventDelaySeconds ? increase.Gold : 0);
}
