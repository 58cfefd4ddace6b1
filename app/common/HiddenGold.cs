namespace Korval.Common;

/// <summary>
/// The Gold that the player has received but not seen yet. Gold stays hidden while it could reveal a result, because the server often pays a
/// prize before the game has shown it.
/// </summary>
/// <param name="pendingResults">The results that games have requested but not shown yet. This list changes while games are played.</param>
internal sealed class HiddenGold(IReadOnlyList<PendingResult> pendingResults)
{
    /// <summary>The result of a game can arrive this many seconds after the new balance.</summary>
    public const double MaxResultDelaySeconds = 0.04;

    private readonly List<BalanceIncrease> increases = [];
    private double? lastIncreaseTime;

    /// <summary>The prize that the match at the player's card table has announced but not paid yet.</summary>
    private (long MinAmount, double AnnounceTime)? expectedPrize;

    public bool IsEmpty => increases.Count == 0;

    /// <summary>Adds Gold that the player has just received.</summary>
    public void Add(long gold, double now)
    {
        bool isMatchPrize = IsExpectedPrize(gold, now);
        if (isMatchPrize)
        {
            expectedPrize = null;
        }

        increases.Add(new(gold, now) { WaitsForOtherGames = !isMatchPrize });
        lastIncreaseTime = now;
    }

    // If another game has started a turn since the prize was announced, the Gold can also come from that turn, whose result is still secret.
    private bool IsExpectedPrize(long gold, double now)
    {
        const double MaxPrizeDelaySeconds = 6;
        return expectedPrize is { } prize
            && gold >= prize.MinAmount
            && now <= prize.AnnounceTime + MaxPrizeDelaySeconds
            && !pendingResults.Any(result => !result.IsMatchResult && result.StartTime > prize.AnnounceTime);
    }

    /// <summary>Called when the match at the player's table pays Gold, see <see cref="MoneyManager.ExpectPrize"/>.</summary>
    public void ExpectPrize(long minAmount, bool isReturnedStake, double now)
    {
        const double RecentSeconds = 1;
        BalanceIncrease? earlyIncrease = increases.Find(increase =>
        {
            bool isPrize = increase.Gold >= minAmount && increase.ReceivedTime >= now - MaxResultDelaySeconds;
            bool isStake = isReturnedStake && increase.Gold == minAmount;
            return increase.WaitsForOtherGames && (isPrize || isStake);
        });
        if (earlyIncrease != null)
        {
            earlyIncrease.WaitsForOtherGames = false;
            return;
        }

        // If the balance has risen within the last second, that was already the prize, and no other increase is expected. The prize can
        // arrive before the result, and can be smaller than announced.
        bool hasArrived = !isReturnedStake && now <= lastIncreaseTime + RecentSeconds;
        expectedPrize = hasArrived ? null : (minAmount, now);
    }

    /// <summary>Removes the Gold that can be shown now.</summary>
    /// <returns>Whether some of this Gold has never waited for a result. No game plays a sound for such a gift.</returns>
    public bool Reveal(double now)
    {
        bool includesGift = false;
        increases.RemoveAll(increase =>
        {
            if (now <= increase.ReceivedTime + MaxResultDelaySeconds)
            {
                return false;
            }

            increase.WaitsForOtherGames &= IsResultPending(increase, isMatchResult: false);
            if (increase.WaitsForOtherGames || IsResultPending(increase, isMatchResult: true))
            {
                increase.WasDelayed = true;
                return false;
            }

            includesGift |= !increase.WasDelayed;
            return true;
        });
        return includesGift;
    }

    // Whether the Gold could belong to a result that has not been shown yet.
    private bool IsResultPending(BalanceIncrease increase, bool isMatchResult) => pendingResults.Any(result =>
        result.IsMatchResult == isMatchResult && result.StartTime <= increase.ReceivedTime + MaxResultDelaySeconds);

    /// <summary>Returns the balance without the hidden Gold.</summary>
    public long SubtractFrom(long balance) =>
        increases.Aggregate(Math.Max(0, balance), static (visibleGold, increase) => Math.Max(0, visibleGold - increase.Gold));

    /// <summary>Returns the Gold that waits for the results of other games than the match at the player's card table.</summary>
    /// <param name="receivedUntil">Gold received after this time does not count.</param>
    public long GetGoldOfOtherGames(double receivedUntil)
    {
        long gold = 0;
        foreach (BalanceIncrease increase in increases)
        {
            gold += increase.WaitsForOtherGames && increase.ReceivedTime <= receivedUntil ? increase.Gold : 0;
        }

        return gold;
    }

    public void Clear() => increases.Clear();

    private sealed class BalanceIncrease(long gold, double receivedTime)
    {
        public long Gold => gold;
        public double ReceivedTime => receivedTime;

        /// <summary>Whether this Gold could come from another game than the match at the card table.</summary>
        public required bool WaitsForOtherGames { get; set; }

        /// <summary>Whether this Gold has had to wait until a result was shown.</summary>
        public bool WasDelayed { get; set; }
    }
}
