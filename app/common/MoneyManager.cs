using Korval.Look;

namespace Korval.Common;

/// <summary>
/// The balance that all balance labels show. When the balance changes, all labels count to the new amount at the same time. Gold that the
/// player pays is subtracted immediately. Gold that the player has won is added only after the game has shown the result, because the
/// server often reports the new balance earlier.
/// </summary>
public sealed class MoneyManager : Component
{
    public const double CountUpSeconds = 2;

    /// <summary>The result of a game can arrive this many seconds after the new balance.</summary>
    public const double MaxResultDelaySeconds = 0.04;

    /// <summary>The results that games have requested but not shown yet.</summary>
    private readonly List<(double StartTime, Node Game, bool IsMatchResult)> pendingResults = [];

    /// <summary>Gold that the player has received but that is not shown yet.</summary>
    private readonly List<BalanceIncrease> pendingIncreases = [];

    private SessionData session = null!;
    private long latestBalance, targetBalance;
    private double lastIncreaseTime = double.NegativeInfinity;
    private (long MinAmount, double AnnounceTime)? expectedPrize;
    private string balanceText = "00";
    private long balanceTextAmount;

    /// <summary>The balance as it is shown now.</summary>
    public long ShownBalance { get; private set; }

    /// <summary>The shown balance as a text.</summary>
    public string FakeCoin
    {
        get
        {
            if (balanceTextAmount != ShownBalance)
            {
                balanceTextAmount = ShownBalance;
                balanceText = AppUtil.FormatGrouped(balanceTextAmount, plainBelowTen: false);
            }

            return balanceText;
        }
    }

    protected override void OnCreated()
    {
        session = Host.Get<SessionData>();
        session.BalanceChanged.Listen(UntilDestroyed, OnPropertyChanged);
        OnLoginUpdateCurrCoin();
    }

    /// <summary>Raised when the shown balance begins to rise, with the amount by which it will rise.</summary>
    public Signal<long> BalanceIncreaseStarted { get; } = new();

    /// <summary>Shows the balance of a player who has just logged in, without counting up.</summary>
    public void OnLoginUpdateCurrCoin()
    {
        if (latestBalance != session.chipBalance) // otherwise the labels may still be counting to this balance
        {
            pendingIncreases.Clear();
            Node.StopTweens("coin");
            ShownBalance = targetBalance = latestBalance = session.chipBalance;
        }
    }

    /// <summary>
    /// Returns whether a result that became pending at or before <paramref name="maxStartTime"/> has not been shown yet. The match at the
    /// player's card table does not count.
    /// </summary>
    /// <param name="container">If set, only games inside this node count.</param>
    public bool HasPendingResult(double maxStartTime, Node? container = null) => pendingResults.Exists(result =>
        !result.IsMatchResult && result.StartTime <= maxStartTime && (container == null || result.Game.IsInSubtreeOf(container)));

    internal IEnumerator<Wait> DelayBalanceIncreases(Node game, bool isMatchResult)
    {
        (double, Node, bool) result = (Host.Now, game, isMatchResult);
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
    /// Returns the Gold that has been received but is still hidden, because other games have not shown their results yet. Gold received
    /// after the given time does not count. The player's seat at the card table subtracts this amount from the balance.
    /// </summary>
    public long GetGoldNotShownYet(double receivedUntil)
    {
        long gold = 0;
        foreach (BalanceIncrease increase in pendingIncreases)
        {
            gold += increase.CanShowBeforeOtherResults || increase.ReceivedTime > receivedUntil ? 0 : increase.Gold;
        }

        return gold;
    }

    /// <summary>
    /// Called when the match at the player's table pays Gold. This Gold is shown without waiting for the results of other games.
    /// </summary>
    /// <param name="minAmount">The minimum amount that the player receives.</param>
    /// <param name="isReturnedStake">True if the player gets a stake back. In this case, the balance rises by exactly
    /// <paramref name="minAmount"/>, and the server may already have reported this increase long ago.</param>
    public void ExpectPrize(long minAmount, bool isReturnedStake = false)
    {
        const double RecentSeconds = 1;
        BalanceIncrease? earlyIncrease = pendingIncreases.Find(increase =>
        {
            bool isPrize = increase.Gold >= minAmount && increase.ReceivedTime >= Host.Now - MaxResultDelaySeconds;
            bool isStake = isReturnedStake && increase.Gold == minAmount;
            return !increase.CanShowBeforeOtherResults && (isPrize || isStake);
        });
        if (earlyIncrease != null)
        {
            earlyIncrease.CanShowBeforeOtherResults = true;
        }
        else
        {
            // If the balance has risen within the last second, that was already the prize, and no other increase is expected. The prize
            // can arrive before the result, and can be smaller than announced.
            expectedPrize = isReturnedStake || Host.Now > lastIncreaseTime + RecentSeconds ? (minAmount, Host.Now) : null;
        }
    }

    // If another game has started a turn since the prize was announced, the Gold can also come from that turn, whose result is still secret.
    private bool IsExpectedPrize(long gold)
    {
        const double MaxPrizeDelaySeconds = 6;
        if (expectedPrize is not { } prize || Host.Now > prize.AnnounceTime + MaxPrizeDelaySeconds)
        {
            return false;
        }

        bool hasNewerTurn = pendingResults.Exists(result => !result.IsMatchResult && result.StartTime > prize.AnnounceTime);
        return gold >= prize.MinAmount && !hasNewerTurn;
    }

    /// <summary>Called when the server has reported a new balance.</summary>
    private void OnPropertyChanged(string currency)
    {
        if (currency == "chip")
        {
            if (session.chipBalance - latestBalance is > 0 and var increase)
            {
                bool isMatchPrize = IsExpectedPrize(increase);
                pendingIncreases.Add(new(increase, Host.Now) { CanShowBeforeOtherResults = isMatchPrize });
                expectedPrize = isMatchPrize ? null : expectedPrize;
                lastIncreaseTime = Host.Now;
            }

            latestBalance = session.chipBalance;
        }
    }

    // Several changes in one frame lead to a single count to the final balance.
    protected override void OnUpdate(double seconds)
    {
        if (pendingIncreases.Count == 0 && targetBalance == latestBalance)
        {
            return;
        }

        bool includesGift = false;
        pendingIncreases.RemoveAll(increase =>
        {
            if (Host.Now <= increase.ReceivedTime + MaxResultDelaySeconds)
            {
                return false;
            }

            increase.CanShowBeforeOtherResults |= !IsDelayed(increase, byMatch: false);
            bool canShow = increase.CanShowBeforeOtherResults && !IsDelayed(increase, byMatch: true);
            includesGift |= canShow && !increase.WasDelayed;
            increase.WasDelayed |= !canShow;
            return canShow;
        });

        long newTarget = pendingIncreases.Aggregate(
            Math.Max(0, latestBalance), static (gold, increase) => Math.Max(0, gold - increase.Gold));
        long change = newTarget - targetBalance;
        if (change == 0)
        {
            return;
        }

        targetBalance = newTarget;
        ShownBalance = Math.Min(ShownBalance, targetBalance);
        long previousBalance = ShownBalance;
        Node.Animate("coin", 0, 1, CountUpSeconds, progress =>
        {
            long shownIncrease = (long)((double)(targetBalance - previousBalance) * progress);
            ShownBalance = progress >= 1 ? targetBalance : previousBalance + shownIncrease;
        }).With(Ease.Linear);
        if (change > 0)
        {
            if (includesGift && Host.Get<GameRegistry>().Table == null && Host.Sounds.GetSecondsSincePlayed("CountDown") > CountUpSeconds)
            {
                PlaySound("CountDown"); // because no game plays a sound for this Gold
            }

            BalanceIncreaseStarted.Raise(change);
        }
    }

    /// <summary>Returns whether this Gold could belong to a result that has not been shown yet.</summary>
    /// <param name="byMatch">True to check the match at the card table, false to check all other games.</param>
    private bool IsDelayed(BalanceIncrease increase, bool byMatch) => pendingResults.Exists(result =>
        result.IsMatchResult == byMatch && result.StartTime <= increase.ReceivedTime + MaxResultDelaySeconds);

    private sealed class BalanceIncrease(long gold, double receivedTime)
    {
        public long Gold => gold;
        public double ReceivedTime => receivedTime;

        /// <summary>
        /// Whether this Gold no longer waits for the results of games other than the card table. A prize of the match at the card table does not
        /// wait for these results.
        /// </summary>
        public bool CanShowBeforeOtherResults { get; set; }

        /// <summary>Whether this Gold has had to wait until the result of a game or of the match was shown.</summary>
        public bool WasDelayed { get; set; }
    }
}

public static class BalanceExtensions
{
    /// <summary>
    /// Hides new Gold until the returned routine is stopped or the game is disabled. Called when a game requests a result or begins to show
    /// a result.
    /// </summary>
    /// <param name="game">The game that shows the result.</param>
    /// <param name="isMatchResult">True for the match at the player's card table. The player's seat there shows the
    /// Gold without this delay.</param>
    public static Routine DelayBalance(this Component game, bool isMatchResult = false) =>
        game.UntilDisabled.Run(game.Host.Get<MoneyManager>().DelayBalanceIncreases(game.Node, isMatchResult));

    /// <summary>
    /// Ends a balance delay after a few seconds. Called when the player has seen who won, but the server has not paid the prize
    /// yet. If the server never pays, Gold from other sources must not stay hidden.
    /// </summary>
    public static void EndBalanceDelaySoon(this Component game, Routine? balanceDelay)
    {
        const double MaxPaymentDelaySeconds = 4;
        game.UntilDisabled.After(MaxPaymentDelaySeconds, () => balanceDelay?.Stop());
    }

    /// <summary>
    /// Hides new Gold until a result has been shown. Called when players can no longer bet, because the server can pay before it reports
    /// the result.
    /// </summary>
    /// <param name="game">The component of the game.</param>
    /// <param name="isResultShown">Returns true if the player has seen the result, or if there is no result to show.</param>
    /// <param name="startDelaySeconds">The delay begins after this number of seconds. Gold that arrives earlier is shown immediately.</param>
    public static Routine DelayBalanceUntil(this Component game, Func<bool> isResultShown, double startDelaySeconds = 0)
    {
        return game.UntilDisabled.Run(DelayUntilShown());

        IEnumerator<Wait> DelayUntilShown()
        {
            yield return startDelaySeconds;
            using Routine balanceDelay = game.DelayBalance();
            yield return Wait.Until(isResultShown);
        }
    }

    /// <summary>
    /// Runs an action after all results that are pending now have been shown. Used for information that would reveal a result,
    /// such as the player's history.
    /// </summary>
    /// <param name="container">If set, only games inside this node count.</param>
    public static void RunAfterPendingResults(this Component screen, Action action, Node? container = null)
    {
        MoneyManager money = screen.Host.Get<MoneyManager>();
        double startTime = screen.Host.Now;
        screen.UntilDisabled.Run(WaitForResults());

        IEnumerator<Wait> WaitForResults()
        {
            while (money.HasPendingResult(startTime, container))
            {
                yield return Wait.NextFrame;
            }

            action();
        }
    }

    /// <summary>Makes a <see cref="Ui.Balance"/> show the player's own Gold.</summary>
    public static Node ShowOwnBalance(this Node balance, float zoomFactor = 1)
    {
        balance.Find("amount")!.Add(new OwnBalanceText { ZoomFactor = zoomFactor });
        return balance;
    }
}

/// <summary>Shows the player's balance in the label of the same node.</summary>
public sealed class OwnBalanceText : Component
{
    private MoneyManager money = null!;
    private Label label = null!;

    /// <summary>The label's zoom when the balance begins to rise. The label then shrinks back to its normal size.</summary>
    public float ZoomFactor { get; init; } = 1;

    protected override void OnCreated()
    {
        money = Host.Get<MoneyManager>();
        label = Node.Get<Label>();
        label.Text = money.FakeCoin;
    }

    protected override void OnEnable()
    {
        if (ZoomFactor != 1)
        {
            Node.Zoom = 1;
            money.BalanceIncreaseStarted.Listen(UntilDisabled, _ =>
            {
                Node.Zoom = ZoomFactor;
                Node.ZoomTo(1, MoneyManager.CountUpSeconds);
            });
        }
    }

    protected override void OnUpdate(double seconds) => label.Text = money.FakeCoin;
}
