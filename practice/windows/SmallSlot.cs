namespace Korval.Practice;

/// <summary>A slot in a window. Each spin is paid and settled with one request.</summary>
internal abstract class SmallSlot(PracticeServer server, WindowGameInfo game) : WindowGame(server, game with { Bets = Bets })
{
    private const int JackpotContributionDivisor = 100;

    protected static IReadOnlyList<int> Bets { get; } = [100, 1_000, 10_000];

    /// <summary>Takes the price of a spin from the player, and adds a part of it to the jackpot.</summary>
    /// <returns>The price of the spin.</returns>
    protected int TakeStake(Account player, int bet, int lines = 1)
    {
        if (!Bets.Contains(bet))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        int stake = bet * lines;
        Take(player, stake);
        ContributeToJackpot(bet, stake / JackpotContributionDivisor);
        return stake;
    }

    /// <summary>Pays the winnings of a spin and adds it to the player's history.</summary>
    /// <param name="winAmount">The prize without the jackpot.</param>
    /// <returns>The prize including the jackpot.</returns>
    protected long SettleSpin(Account player, int bet, int stake, long winAmount, bool isJackpot, bool isBigWin)
    {
        long totalWinAmount = PayPrize(player, bet, winAmount, isBigWin, isJackpot);
        AddToHistory(player, stake, totalWinAmount - stake);
        return totalWinAmount;
    }
}
