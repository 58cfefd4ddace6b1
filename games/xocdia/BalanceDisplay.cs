using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The player's balance at the bottom of the screen.</summary>
internal sealed class BalanceDisplay : Component
{
    private CountUp counter = null!;
    private long balance;
    private double lastChangeTime;

    public Node MakeNode() =>
        Ui.Balance("purse", OnCanvas(52, 880, 268, 50), style: TextStyles.Balance.WithSize(28)).AssignTo(out counter).With(this);

    public void Show(long newBalance, bool immediately = false)
    {
        if (newBalance != balance)
        {
            balance = newBalance;
            lastChangeTime = Host.Now;
        }

        UpdateCounter(immediately);
    }

    protected override void OnUpdate(double seconds) => UpdateCounter();

    // Gold won in a game window next to the table is left out until that window has shown the result.
    private void UpdateCounter(bool immediately = false)
    {
        long visibleBalance = balance - Host.Get<MoneyManager>().GetGoldNotShownYet(lastChangeTime);
        if (immediately || counter.Amount != visibleBalance)
        {
            counter.Show(visibleBalance, immediately);
        }
    }
}
