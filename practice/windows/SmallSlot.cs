namespace Korval.Practice;

/// <summary>A small slot: each turn takes its stake and is settled at once.</summary>
internal abstract class SmallSlot(PracticeServer server, HouseGame game) : WindowGame(server, game with { Bets = Bets })
{
    private const int ContributionDivisor = 100;

    protected static IReadOnlyList<int> Bets { get; } = [100, 1_000, 10_000];

    /// <summary>Takes the stake, and a part of it for the jackpot.</summary>
    /// <returns>How much it is.</returns>
    protected int TakeStake(Account player, int bet, int lines = 1)
    {
        if (!Bets.Contains(bet))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        int stake = bet * lines;
        Take(player, stake);
        ContributeToJackpot(bet, stake / ContributionDivisor);
        return stake;
    }

    /// <summary>Pays a turn and writes it down.</summary>
    /// <param name="winAmount">Without the jackpot.</param>
    /// <returns>All that it has brought.</returns>
    protected long SettleSpin(Account player, int bet, int stake, long winAmount, bool isJackpot, bool isBigWin)
    {
        if (winAmount > 0)
        {
            Pay(player, winAmount);
        }

        if (isBigWin)
        {
            AddToGloryBoard(player, bet, winAmount);
        }

        if (isJackpot)
        {
            winAmount += PayJackpot(bet, player);
        }

        AddToHistory(player, stake, winAmount - stake);
        return winAmount;
    }
}
