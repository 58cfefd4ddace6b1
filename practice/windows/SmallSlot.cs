namespace Korval.Practice;

/// <summary>A small slot: each turn takes its stake and is settled at once.</summary>
/// <param name="shown">What a turn has won lies open in the player's window so many seconds after the answer.</param>
internal abstract class SmallSlot(PracticeServer server, HouseGame game, double shown) : WindowGame(server, game with { JackpotBets = Bets })
{
    private const int ToJackpot = 100;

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
        FeedJackpot(bet, stake / ToJackpot);
        return stake;
    }

    /// <summary>Pays a turn and writes it down.</summary>
    /// <param name="won">Without the jackpot.</param>
    /// <returns>All that it has brought.</returns>
    protected long Settle(Account player, int bet, int stake, long won, bool isJackpot, bool isBig)
    {
        if (won > 0)
        {
            Pay(player, won, shown);
        }

        if (isBig)
        {
            Praise(player, bet, won);
        }

        if (isJackpot)
        {
            won += PayJackpot(bet, player, shown);
        }

        Remember(player, stake, won - stake);
        return won;
    }
}
