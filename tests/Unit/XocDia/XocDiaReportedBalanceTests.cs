using Korval.Games.XocDia;

namespace Korval.Tests.XocDia;

/// <summary>Tests that each bet is subtracted only once, whatever the order in which bets and balances arrive.</summary>
public sealed class XocDiaReportedBalanceTests
{
    /// <summary>
    /// The balance is 100 at first. In the steps, "-10" announces a bet and "+10" a refund. "=90" is a new balance, and "=90?" one that
    /// arrives while a bet is pending. The result contains the calculated balance after each step.
    /// </summary>
    [Theory]
    [InlineData("-10, =90", "90 90")]
    [InlineData("=90?, -10", "90 90")]
    [InlineData("-10, -5, -20, =85, =65", "90 85 65 65 65")] // the first balance includes two bets
    [InlineData("=85?, -10, -5, -5", "85 85 85 80")] // the balance includes the first two bets
    [InlineData("-10, =85?, -5, -5", "90 85 85 80")] // the balance includes one bet before and one after it
    [InlineData("=80?, =70?, -10, -20, -5", "80 70 70 70 65")] // each bet belongs to the change of the same amount
    [InlineData("-10, =90, +10, =100", "90 90 100 100")]
    [InlineData("=90?, +10, -10", "90 100 100")] // a refund never belongs to a bet
    [InlineData("-10, =100, =90", "90 90 90")] // the server repeats the old balance
    [InlineData("-10, =150, -10", "90 150 140")] // without a pending bet, the balance includes only announced bets
    public void Each_bet_is_subtracted_once(string steps, string expected)
    {
        ReportedBalance balance = new();
        balance.SetBalance(100);
        List<long> balances = [];
        foreach (string step in steps.Split(", "))
        {
            if (step[0] == '=')
            {
                balance.SetBalance(long.Parse(step.Trim('=', '?')), isBetPending: step.EndsWith('?'));
            }
            else
            {
                balance.AddBetOrRefund(long.Parse(step));
            }

            balances.Add(balance.Current);
        }

        Assert.Equal(expected, string.Join(' ', balances));
    }
}
