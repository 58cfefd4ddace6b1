using Korval.Look;

namespace Korval.Common;

/// <summary>
/// The figure that all balance labels show: it runs from the old Gold to the new, so that they run together. What has been
/// paid shows at once; what has been won shows when the game has shown it, however early the server tells of it.
/// </summary>
public sealed class MoneyManager : Component
{
    public const double CountSeconds = 2;

    /// <summary>The word of a result can come so long after the Gold that it brings.</summary>
    public const double Behind = 0.04;

    /// <summary>Since when games have been showing a result, where, and whether it is that of the match at the player's table.</summary>
    private readonly List<(double Began, Node Game, bool OfMatch)> results = [];

    /// <summary>Gold that is there and does not show yet.</summary>
    private readonly List<Rise> rises = [];

    private SessionData session = null!;
    private long told, target;
    private double rose = double.NegativeInfinity; // when Gold last came
    private (long Least, double Since)? prize;
    private string written = "00";
    private long writtenFor;

    /// <summary>The balance as it is shown now.</summary>
    public long ShownCoin { get; private set; }

    /// <summary>The shown balance as a text.</summary>
    public string FakeCoin
    {
        get
        {
            if (writtenFor != ShownCoin)
            {
                written = AppUtil.FormatGrouped(writtenFor = ShownCoin, plainBelowTen: false);
            }

            return written;
        }
    }

    protected override void OnCreated()
    {
        session = Host.Get<SessionData>();
        session.BalanceChanged.Listen(UntilDestroyed, OnPropertyChanged);
        OnLoginUpdateCurrCoin();
    }

    /// <summary>Told when the figure begins to rise, and by how much.</summary>
    public Signal<long> Rises { get; } = new();

    /// <summary>The balance of a player who has just come: nothing to count from.</summary>
    public void OnLoginUpdateCurrCoin()
    {
        if (told != session.chipBalance) // else a count on its way there goes on
        {
            rises.Clear();
            Node.StopTweens("coin");
            ShownCoin = target = told = session.chipBalance;
        }
    }

    /// <summary>A game beside the player's table had a result to show at a moment, and still has.</summary>
    /// <param name="within">Only what is played there counts.</param>
    public bool IsAwaited(double at, Node? within = null) => results.Exists(result => !result.OfMatch && result.Began <= at && (within == null || result.Game.IsIn(within)));

    internal IEnumerator<Wait> HoldBack(Node game, bool ofMatch)
    {
        (double, Node, bool) result = (Host.Now, game, ofMatch);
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
    public long Untold(double at)
    {
        long gold = 0;
        foreach (Rise rise in rises)
        {
            gold += rise.IsTold || rise.Came > at ? 0 : rise.Gold;
        }

        return gold;
    }

    /// <summary>The match at the player's table brings him Gold, at least so much: it waits for no other game.</summary>
    /// <param name="isStake">He has laid it there himself: just this sum has come already, or still comes whatever else has.</param>
    public void ExpectPrize(long least, bool isStake = false)
    {
        const double JustNow = 1;
        if (rises.Find(rise => !rise.IsTold && (rise.Gold >= least && rise.Came >= Host.Now - Behind || isStake && rise.Gold == least)) is { } early)
        {
            early.IsTold = true;
        }
        else
        {
            prize = isStake || Host.Now > rose + JustNow ? (least, Host.Now) : null; // else it has come, before the result or less than told
        }
    }

    // A game that has begun since then can win, too.
    private bool IsPrize(long gold)
    {
        const double Longest = 6;
        return prize is { } match && gold >= match.Least && Host.Now <= match.Since + Longest && !results.Exists(result => !result.OfMatch && result.Began > match.Since);
    }

    private void OnPropertyChanged(string currency)
    {
        if (currency == "chip")
        {
            if (session.chipBalance - told is > 0 and var more)
            {
                bool isPrize = IsPrize(more);
                rises.Add(new(more, Host.Now) { IsTold = isPrize });
                prize = isPrize ? null : prize;
                rose = Host.Now;
            }

            told = session.chipBalance;
        }
    }

    // However many changes a frame brings, one count sets out for the last one.
    protected override void OnUpdate(double seconds)
    {
        if (rises.Count == 0 && target == told)
        {
            return;
        }

        bool isGift = false;
        rises.RemoveAll(rise =>
        {
            if (Host.Now <= rise.Came + Behind)
            {
                return false;
            }

            rise.IsTold |= !IsHeld(rise, ofMatch: false);
            bool shows = rise.IsTold && !IsHeld(rise, ofMatch: true);
            isGift |= shows && !rise.HasWaited;
            rise.HasWaited |= !shows;
            return shows;
        });

        long next = rises.Aggregate(Math.Max(0, told), static (gold, rise) => Math.Max(0, gold - rise.Gold)), more = next - target;
        if (more == 0)
        {
            return;
        }

        target = next;
        long from = ShownCoin = Math.Min(ShownCoin, target);
        Node.Animate("coin", 0, 1, CountSeconds, share => ShownCoin = share >= 1 ? target : from + (long)((double)(target - from) * share)).With(Ease.Linear);
        if (more > 0)
        {
            if (isGift && Host.Get<GameRegistry>().Table == null && Host.Sounds.SecondsSince("CountDown") > CountSeconds)
            {
                PlaySound("CountDown"); // no game tells of it
            }

            Rises.Raise(more);
        }
    }

    /// <summary>A game, or the match, shows a result that this Gold could be of.</summary>
    private bool IsHeld(Rise rise, bool ofMatch) => results.Exists(result => result.OfMatch == ofMatch && result.Began <= rise.Came + Behind);

    private sealed class Rise(long gold, double came)
    {
        public long Gold => gold;
        public double Came => came;

        /// <summary>The games beside the table have told what it is for, or it is the match's.</summary>
        public bool IsTold { get; set; }

        /// <summary>A game or the match has held it back.</summary>
        public bool HasWaited { get; set; }
    }
}

public static class Balances
{
    /// <summary>
    /// A game asks for a result, or begins to show one: Gold that comes meanwhile does not show before this is stopped. It
    /// ends with the game at the latest.
    /// </summary>
    /// <param name="game">Whose result it is.</param>
    /// <param name="ofMatch">That of the match at the player's table, which has its own way to his plate there.</param>
    public static Routine HoldGold(this Component game, bool ofMatch = false) => game.UntilDisabled.Run(game.Host.Get<MoneyManager>().HoldBack(game.Node, ofMatch));

    /// <summary>
    /// The player sees who has won, and the server still has to say what it has brought him. It need not: then Gold that comes
    /// from elsewhere does not wait for that.
    /// </summary>
    public static void FreeGoldSoon(this Component game, Routine? held)
    {
        const double IsToldSoon = 4;
        game.UntilDisabled.After(IsToldSoon, () => held?.Stop());
    }

    /// <summary>
    /// Bets are closed, and the server can pay before it tells who has won: such Gold waits for the result, too.
    /// </summary>
    /// <param name="game">Its window.</param>
    /// <param name="isTold">The player has seen the result, or there is none.</param>
    /// <param name="after">Seconds from now; what comes before shows at once.</param>
    public static Routine HoldEarlyGold(this Component game, Func<bool> isTold, double after = 0)
    {
        return game.UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return after;
            using Routine held = game.HoldGold();
            yield return Wait.Until(isTold);
        }
    }

    /// <summary>
    /// The server can tell of a result that a game has still to show. What would give it away waits until the games have shown
    /// all that they have now.
    /// </summary>
    /// <param name="within">Only what is played there counts.</param>
    public static void AfterResults(this Component teller, Action tell, Node? within = null)
    {
        (MoneyManager money, double now) = (teller.Host.Get<MoneyManager>(), teller.Host.Now);
        teller.UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            while (money.IsAwaited(now, within))
            {
                yield return Wait.NextFrame;
            }

            tell();
        }
    }

    /// <summary>Lets a <see cref="Ui.Balance"/> show the player's own Gold.</summary>
    public static Node WithOwnGold(this Node balance, float growth = 1)
    {
        balance.Find("amount")!.Add(new BalanceText { Growth = growth });
        return balance;
    }
}

/// <summary>Lets the label beside it show the player's balance.</summary>
public sealed class BalanceText : Component
{
    private MoneyManager money = null!;
    private Label label = null!;

    /// <summary>The label is so many times as large when the balance begins to rise.</summary>
    public float Growth { get; init; } = 1;

    protected override void OnCreated()
    {
        money = Host.Get<MoneyManager>();
        label = Node.Get<Label>();
        label.Text = money.FakeCoin;
    }

    protected override void OnEnable()
    {
        if (Growth != 1)
        {
            Node.Zoom = 1;
            money.Rises.Listen(UntilDisabled, _ =>
            {
                Node.Zoom = Growth;
                Node.ZoomTo(1, MoneyManager.CountSeconds);
            });
        }
    }

    protected override void OnUpdate(double seconds) => label.Text = money.FakeCoin;
}
