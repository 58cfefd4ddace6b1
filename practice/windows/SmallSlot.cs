namespace Korval.Practice;

/// <summary>A small slot: each turn takes its stake and is settled at once.</summary>
internal abstract class SmallSlot(PracticeServer server, HouseGame game) : WindowGame(server, game with { Bets = Bets })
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
            Pay(player, won);
        }

        if (isBig)
        {
            Praise(player, bet, won);
        }

        if (isJackpot)
        {
            won += PayJackpot(bet, player);
        }

        Remember(player, stake, won - stake);
        return won;
    }
}
