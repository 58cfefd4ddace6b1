using Korval.Look;

namespace Korval.Common;

/// <summary>
/// The figure that all balance labels show: it runs from the old Gold to the new, so that they run together. What has been
/// paid shows at once; what has been won shows when the game has shown it, however early the server tells of it.
/// </summary>
public sealed class MoneyManager : Component
{
    public const double CountUpSeconds = 2;

    /// <summary>The word of a result can come so long after the Gold that it brings.</summary>
    public const double ResultDelaySeconds = 0.04;

    /// <summary>Since when games have been showing a result, where, and whether it is that of the match at the player's table.</summary>
    private readonly List<(double StartTime, Node Game, bool IsMatchResult)> results = [];

    /// <summary>Gold that is there and does not show yet.</summary>
    private readonly List<BalanceIncrease> pendingIncreases = [];

    private SessionData session = null!;
    private long latestBalance, target;
    private double lastIncreaseTime = double.NegativeInfinity; // when Gold last came
    private (long MinAmount, double AnnounceTime)? prize;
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
                balanceText = AppUtil.FormatGrouped(balanceTextAmount = ShownBalance, plainBelowTen: false);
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

    /// <summary>Told when the figure begins to rise, and by how much.</summary>
    public Signal<long> IncreaseStarted { get; } = new();

    /// <summary>The balance of a player who has just come: nothing to count from.</summary>
    public void OnLoginUpdateCurrCoin()
    {
        if (latestBalance != session.chipBalance) // else a count on its way there goes on
        {
            pendingIncreases.Clear();
            Node.StopTweens("coin");
            ShownBalance = target = latestBalance = session.chipBalance;
        }
    }

    /// <summary>A game beside the player's table had a result to show at a moment, and still has.</summary>
    /// <param name="container">Only what is played there counts.</param>
    public bool HasPendingResult(double time, Node? container = null) => results.Exists(result => !result.IsMatchResult && result.StartTime <= time && (container == null || result.Game.IsIn(container)));

    internal IEnumerator<Wait> DelayBalanceIncreases(Node game, bool isMatchResult)
    {
        (double, Node, bool) result = (Host.Now, game, isMatchResult);
        results.Add(result);
        try
        {
            yield return Wait.Until(static () => false);
        }
        finally
        {
            results.Remove(result);
        }
    }

    /// <summary>
    /// How much of the Gold that the player had at a moment the games beside his table have still to show: his plate there
    /// leaves it out.
    /// </summary>
    public long GetPendingGold(double time)
    {
        long gold = 0;
        foreach (BalanceIncrease rise in pendingIncreases)
        {
            gold += rise.IsClearedBySideGames || rise.ReceivedTime > time ? 0 : rise.Gold;
        }

        return gold;
    }

    /// <summary>The match at the player's table brings him Gold, at least so much: it waits for no other game.</summary>
    /// <param name="isReturnedStake">He has laid it there himself: just this sum has come already, or still comes whatever else has.</param>
    public void ExpectPrize(long minAmount, bool isReturnedStake = false)
    {
        const double JustNow = 1;
        if (pendingIncreases.Find(rise => !rise.IsClearedBySideGames && (rise.Gold >= minAmount && rise.ReceivedTime >= Host.Now - ResultDelaySeconds || isReturnedStake && rise.Gold == minAmount)) is { } early)
        {
            early.IsClearedBySideGames = true;
        }
        else
        {
            prize = isReturnedStake || Host.Now > lastIncreaseTime + JustNow ? (minAmount, Host.Now) : null; // else it has come, before the result or less than told
        }
    }

    // A game that has begun since then can win, too.
    private bool IsExpectedPrize(long gold)
    {
        const double Longest = 6;
        return prize is { } match && gold >= match.MinAmount && Host.Now <= match.AnnounceTime + Longest && !results.Exists(result => !result.IsMatchResult && result.StartTime > match.AnnounceTime);
    }

    private void OnPropertyChanged(string currency)
    {
        if (currency == "chip")
        {
            if (session.chipBalance - latestBalance is > 0 and var more)
            {
                bool isPrize = IsExpectedPrize(more);
                pendingIncreases.Add(new(more, Host.Now) { IsClearedBySideGames = isPrize });
                prize = isPrize ? null : prize;
                lastIncreaseTime = Host.Now;
            }

            latestBalance = session.chipBalance;
        }
    }

    // However many changes a frame brings, one count sets out for the last one.
    protected override void OnUpdate(double seconds)
    {
        if (pendingIncreases.Count == 0 && target == latestBalance)
        {
            return;
        }

        bool isGift = false;
        pendingIncreases.RemoveAll(rise =>
        {
            if (Host.Now <= rise.ReceivedTime + ResultDelaySeconds)
            {
                return false;
            }

            rise.IsClearedBySideGames |= !IsDelayed(rise, isMatchResult: false);
            bool shows = rise.IsClearedBySideGames && !IsDelayed(rise, isMatchResult: true);
            isGift |= shows && !rise.WasDelayed;
            rise.WasDelayed |= !shows;
            return shows;
        });

        long next = pendingIncreases.Aggregate(Math.Max(0, latestBalance), static (gold, rise) => Math.Max(0, gold - rise.Gold)), more = next - target;
        if (more == 0)
        {
            return;
        }

        target = next;
        long from = ShownBalance = Math.Min(ShownBalance, target);
        Node.Animate("coin", 0, 1, CountUpSeconds, share => ShownBalance = share >= 1 ? target : from + (long)((double)(target - from) * share)).With(Ease.Linear);
        if (more > 0)
        {
            if (isGift && Host.Get<GameRegistry>().Table == null && Host.Sounds.SecondsSincePlayed("CountDown") > CountUpSeconds)
            {
                PlaySound("CountDown"); // no game tells of it
            }

            IncreaseStarted.Raise(more);
        }
    }

    /// <summary>A game, or the match, shows a result that this Gold could be of.</summary>
    private bool IsDelayed(BalanceIncrease increase, bool isMatchResult) => results.Exists(result => result.IsMatchResult == isMatchResult && result.StartTime <= increase.ReceivedTime + ResultDelaySeconds);

    private sealed class BalanceIncrease(long gold, double receivedTime)
    {
        public long Gold => gold;
        public double ReceivedTime => receivedTime;

        /// <summary>The games beside the table have told what it is for, or it is the match's.</summary>
        public bool IsClearedBySideGames { get; set; }

        /// <summary>A game or the match has held it back.</summary>
        public bool WasDelayed { get; set; }
    }
}

public static class BalanceExtensions
{
    /// <summary>
    /// A game asks for a result, or begins to show one: Gold that comes meanwhile does not show before this is stopped. It
    /// ends with the game at the latest.
    /// </summary>
    /// <param name="game">Whose result it is.</param>
    /// <param name="isMatchResult">That of the match at the player's table, which has its own way to his plate there.</param>
    public static Routine DelayBalance(this Component game, bool isMatchResult = false) => game.UntilDisabled.Run(game.Host.Get<MoneyManager>().DelayBalanceIncreases(game.Node, isMatchResult));

    /// <summary>
    /// The player sees who has won, and the server still has to say what it has brought him. It need not: then Gold that comes
    /// from elsewhere does not wait for that.
    /// </summary>
    public static void EndBalanceDelaySoon(this Component game, Routine? balanceDelay)
    {
        const double IsToldSoon = 4;
        game.UntilDisabled.After(IsToldSoon, () => balanceDelay?.Stop());
    }

    /// <summary>
    /// Bets are closed, and the server can pay before it tells who has won: such Gold waits for the result, too.
    /// </summary>
    /// <param name="game">Its window.</param>
    /// <param name="isResultShown">The player has seen the result, or there is none.</param>
    /// <param name="secondsToStart">Seconds from now; what comes before shows at once.</param>
    public static Routine DelayBalanceUntil(this Component game, Func<bool> isResultShown, double secondsToStart = 0)
    {
        return game.UntilDisabled.Run(DelayUntilShown());

        IEnumerator<Wait> DelayUntilShown()
        {
            yield return secondsToStart;
            using Routine held = game.DelayBalance();
            yield return Wait.Until(isResultShown);
        }
    }

    /// <summary>
    /// The server can tell of a result that a game has still to show. What would give it away waits until the games have shown
    /// all that they have now.
    /// </summary>
    /// <param name="container">Only what is played there counts.</param>
    public static void RunAfterResults(this Component screen, Action action, Node? container = null)
    {
        (MoneyManager money, double now) = (screen.Host.Get<MoneyManager>(), screen.Host.Now);
        screen.UntilDisabled.Run(WaitForResults());

        IEnumerator<Wait> WaitForResults()
        {
            while (money.HasPendingResult(now, container))
            {
                yield return Wait.NextFrame;
            }

            action();
        }
    }

    /// <summary>Lets a <see cref="Ui.Balance"/> show the player's own Gold.</summary>
    public static Node WithOwnGold(this Node balance, float zoomFactor = 1)
    {
        balance.Find("amount")!.Add(new BalanceText { ZoomFactor = zoomFactor });
        return balance;
    }
}

/// <summary>Lets the label beside it show the player's balance.</summary>
public sealed class BalanceText : Component
{
    private MoneyManager money = null!;
    private Label label = null!;

    /// <summary>The label is so many times as large when the balance begins to rise.</summary>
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
            money.IncreaseStarted.Listen(UntilDisabled, _ =>
            {
                Node.Zoom = ZoomFactor;
                Node.ZoomTo(1, MoneyManager.CountUpSeconds);
            });
        }
    }

    protected override void OnUpdate(double seconds) => label.Text = money.FakeCoin;
}
