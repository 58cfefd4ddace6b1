namespace Korval.Common;

/// <summary>A result that a game has requested but not shown yet.</summary>
/// <param name="IsMatchResult">True for the match at the player's card table, false for all other games.</param>
internal sealed record PendingResult(double StartTime, Node Game, bool IsMatchResult);

/// <summary>
/// The balance that all balance labels show. When the balance changes, all labels count to the new amount at the same time. Gold that the
/// player pays is subtracted immediately. Gold that the player has won is added only after the game has shown the result, because the
/// server often reports the new balance earlier.
/// </summary>
public sealed class MoneyManager : Component
{
    public const double CountUpSeconds = 2;

    /// <summary>The result of a game can arrive this many seconds after the new balance.</summary>
    public const double MaxResultDelaySeconds = HiddenGold.MaxResultDelaySeconds;

    private readonly List<PendingResult> pendingResults = [];
    private readonly HiddenGold hiddenGold;
    private SessionData session = null!;

    /// <summary>The balance that the server reported last, including the hidden Gold.</summary>
    private long latestBalance;

    /// <summary>The balance to which the labels count.</summary>
    private long targetBalance;

    public MoneyManager() => hiddenGold = new(pendingResults);

    /// <summary>The balance as it is shown now.</summary>
    public long ShownBalance
    {
        get;
        private set
        {
            field = value;
            FakeCoin = AppUtil.FormatGrouped(value, plainBelowTen: false);
        }
    }

    /// <summary>The shown balance as a text.</summary>
    public string FakeCoin { get; private set; } = "00";

    /// <summary>Raised when the shown balance begins to rise, with the amount by which it will rise.</summary>
    public Signal<long> BalanceIncreaseStarted { get; } = new();

    protected override void OnCreated()
    {
        session = Host.Get<SessionData>();
        session.BalanceChanged.Listen(UntilDestroyed, OnPropertyChanged);
        OnLoginUpdateCurrCoin();
    }

    /// <summary>Shows the balance of a newly loaded profile, without counting up.</summary>
    public void OnLoginUpdateCurrCoin()
    {
        if (latestBalance != session.chipBalance) // otherwise the labels may still be counting to this balance
        {
            hiddenGold.Clear();
            Node.StopTweens("coin");
            latestBalance = session.chipBalance;
            targetBalance = latestBalance;
            ShownBalance = latestBalance;
        }
    }

    // ---- results of games

    internal IEnumerator<Wait> DelayBalanceIncreases(Node game, bool isMatchResult)
    {
        PendingResult result = new(Host.Now, game, isMatchResult);
        pendingResults.Add(result);
        try
        {
            yield return Wait.Until(static () => false);
        }
        finally
        {
            pendingResults.Remove(result);
        }
    }

    /// <summary>
    /// Returns whether a result that became pending at or before <paramref name="maxStartTime"/> has not been shown yet. The match at the
    /// player's card table does not count.
    /// </summary>
    /// <param name="container">If set, only games inside this node count.</param>
    public bool HasPendingResult(double maxStartTime, Node? container = null) => pendingResults.Exists(result =>
        !result.IsMatchResult && result.StartTime <= maxStartTime && (container == null || result.Game.IsInSubtreeOf(container)));

    /// <summary>
    /// Called when the match at the player's table pays Gold. This Gold is shown without waiting for the results of other games.
    /// </summary>
    /// <param name="minAmount">The minimum amount that the player receives.</param>
    /// <param name="isReturnedStake">True if the player gets a stake back. In this case, the balance rises by exactly
    /// <paramref name="minAmount"/>, and the server may already have reported this increase long ago.</param>
    public void ExpectPrize(long minAmount, bool isReturnedStake = false) => hiddenGold.ExpectPrize(minAmount, isReturnedStake, Host.Now);

    /// <summary>
    /// Returns the Gold that has been received but is still hidden, because other games have not shown their results yet. Gold received
    /// after the given time does not count. The player's seat at the card table subtracts this amount from the balance.
    /// </summary>
    public long GetGoldNotShownYet(double receivedUntil) => hiddenGold.GetGoldOfOtherGames(receivedUntil);

    // ---- balance

    /// <summary>Called when the server has reported a new balance.</summary>
    private void OnPropertyChanged(string currency)
    {
        if (currency == "chip")
        {
            if (session.chipBalance - latestBalance is > 0 and var increase)
            {
                hiddenGold.Add(increase, Host.Now);
            }

            latestBalance = session.chipBalance;
        }
    }

    // Several changes in one frame lead to a single count to the final balance.
    protected override void OnUpdate(double seconds)
    {
        if (hiddenGold.IsEmpty && targetBalance == latestBalance)
        {
            return;
        }

        bool includesGift = hiddenGold.Reveal(Host.Now);
        long newTarget = hiddenGold.SubtractFrom(latestBalance);
        long change = newTarget - targetBalance;
        if (change == 0)
        {
            return;
        }

        CountTo(newTarget);
        if (change > 0)
        {
            if (includesGift && Host.Get<GameRegistry>().Table == null && Host.Sounds.GetSecondsSincePlayed("CountDown") > CountUpSeconds)
            {
                PlaySound("CountDown"); // because no game plays a sound for this Gold
            }

            BalanceIncreaseStarted.Raise(change);
        }
    }

    private void CountTo(long balance)
    {
        targetBalance = balance;
        long startBalance = Math.Min(ShownBalance, balance);
        ShownBalance = startBalance;
        Node.Animate("coin", 0, 1, CountUpSeconds, progress =>
        {
            long shownIncrease = (long)((double)(balance - startBalance) * progress);
            ShownBalance = progress >= 1 ? balance : startBalance + shownIncrease;
        }).With(Ease.Linear);
    }
}
