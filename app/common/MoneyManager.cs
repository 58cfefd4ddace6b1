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

    /// <summary>Since when games have been showing a result.</summary>
    private readonly List<double> results = [];

    /// <summary>Gold that is there and does not show yet.</summary>
    private readonly List<(long Gold, double Came)> rises = [];

    private SessionData session = null!;
    private long told, target;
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

    /// <summary>A game shows a result at present.</summary>
    public bool IsHeld => results.Count > 0;

    internal IEnumerator<Wait> HoldBack()
    {
        double began = Host.Now;
        results.Add(began);
        try
        {
            yield return Wait.Until(static () => false);
        }
        finally
        {
            results.Remove(began);
        }
    }

    private void OnPropertyChanged(string currency)
    {
        if (currency == "chip")
        {
            if (session.chipBalance > told)
            {
                rises.Add((session.chipBalance - told, Host.Now));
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

        rises.RemoveAll(rise => Host.Now > rise.Came + Behind && !results.Exists(began => began <= rise.Came + Behind));
        long next = Math.Max(0, told - rises.Sum(static rise => rise.Gold)), more = next - target;
        if (more == 0)
        {
            return;
        }

        target = next;
        long from = ShownCoin = Math.Min(ShownCoin, target);
        Node.Animate("coin", 0, 1, CountSeconds, share => ShownCoin = share >= 1 ? target : from + (long)((double)(target - from) * share)).With(Ease.Linear);
        if (more > 0)
        {
            Rises.Raise(more);
        }
    }
}

public static class Balances
{
    /// <summary>
    /// A game asks for a result, or begins to show one: Gold that comes meanwhile does not show before this is stopped. It
    /// ends with the game at the latest.
    /// </summary>
    public static Routine HoldGold(this Component game) => game.UntilDisabled.Run(game.Host.Get<MoneyManager>().HoldBack());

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
