using Korval.Look;

namespace Korval.Common;

/// <summary>
/// The figure that all balance labels show: it runs from the old Gold to the new, so that they run together.
/// </summary>
public sealed class MoneyManager : Component
{
    public const double CountSeconds = 2;

    private SessionData session = null!;
    private long target;
    private bool changed;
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
    }

    /// <summary>The balance of a player who has just come: nothing to count from.</summary>
    public void OnLoginUpdateCurrCoin()
    {
        if (target != session.chipBalance) // else a count on its way there goes on
        {
            Node.StopTweens("coin");
            ShownCoin = target = session.chipBalance;
        }
    }

    private void OnPropertyChanged(string currency) => changed |= currency == "chip";

    // However many changes a frame brings, one count sets out for the last one.
    protected override void OnUpdate(double seconds)
    {
        if (changed && session.chipBalance != target)
        {
            target = session.chipBalance;
            long from = ShownCoin;
            double way = (double)target - from;
            Node.Animate("coin", 0, 1, CountSeconds, share => ShownCoin = share >= 1 ? target : from + (long)(way * share)).With(Ease.Linear);
        }

        changed = false;
    }
}

public static class Balances
{
    /// <summary>Lets a <see cref="Ui.Balance"/> show the player's own Gold.</summary>
    public static Node WithOwnGold(this Node balance)
    {
        balance.Find("amount")!.Add(new BalanceText());
        return balance;
    }
}

/// <summary>Lets the label beside it show the player's balance.</summary>
public sealed class BalanceText : Component
{
    private MoneyManager money = null!;
    private Label label = null!;

    protected override void OnCreated()
    {
        money = Host.Get<MoneyManager>();
        label = Node.Get<Label>();
        label.Text = money.FakeCoin;
    }

    protected override void OnUpdate(double seconds) => label.Text = money.FakeCoin;
}
