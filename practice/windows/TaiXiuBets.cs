namespace Korval.Practice;

/// <summary>The bets in one round of Tài Xỉu. Before the dice are thrown, a part is refunded, so that both sides have the same total.</summary>
internal sealed class TaiXiuBets
{
    /// <summary>A player's bet on one side.</summary>
    private sealed record Bet(Account Player, int Side, long Gold);

    /// <param name="RemainingBet">The player's bet on this side after the refund.</param>
    public sealed record Refund(Account Player, int Side, long Gold, long RemainingBet);

    private readonly List<Bet> bets = []; // in the order in which they were placed
    private readonly List<Refund> refunds = [];

    public SimulatedBets Simulated { get; } = new(2);

    public void Add(Account player, int side, long gold) => bets.Add(new(player, side, gold));

    public long GetBet(Account player, int side) =>
        bets.Where(bet => bet.Player == player && bet.Side == side).Sum(static bet => bet.Gold);

    public long GetRefund(Account player, int side) =>
        refunds.Where(refund => refund.Player == player && refund.Side == side).Sum(static refund => refund.Gold);

    public long GetTotal(int side) => Simulated.GetGold(side) + bets.Where(bet => bet.Side == side).Sum(static bet => bet.Gold);

    public int CountPlayers(int side) =>
        Simulated.GetPlayerCount(side) + bets.Where(bet => bet.Side == side).Select(static bet => bet.Player).Distinct().Count();

    /// <summary>Reduces the side with more Gold to the total of the other side, and returns what the players get back.</summary>
    public IReadOnlyList<Refund> EqualiseSides()
    {
        int largerSide = GetTotal(0) >= GetTotal(1) ? 0 : 1;
        long excess = GetTotal(largerSide) - GetTotal(1 - largerSide);

        // Most of the excess is taken from the simulated bets. Each player gets back a tenth of their bet, or more if the simulated bets
        // are not enough. Players with the largest bets come first.
        long simulatedRefund = Math.Min(Simulated.GetGold(largerSide), excess);
        Account[] players =
        [
            .. bets.Where(bet => bet.Side == largerSide).Select(static bet => bet.Player).Reverse().Distinct()
                .OrderByDescending(player => GetBet(player, largerSide)),
        ];
        List<Refund> newRefunds = [];
        foreach (Account player in players)
        {
            long playerBet = GetBet(player, largerSide);
            long gold = Math.Min(playerBet, Math.Max(playerBet / 10 / 1000 * 1000, excess - simulatedRefund));
            if (gold > 0 && gold <= excess)
            {
                excess -= gold;
                ReplaceBet(player, largerSide, playerBet - gold);
                newRefunds.Add(new(player, largerSide, gold, playerBet - gold));
            }
        }

        Simulated.Reduce(largerSide, excess);
        refunds.AddRange(newRefunds);
        return newRefunds;
    }

    private void ReplaceBet(Account player, int side, long gold)
    {
        bets.RemoveAll(bet => bet.Player == player && bet.Side == side);
        if (gold > 0)
        {
            Add(player, side, gold);
        }
    }

    /// <summary>Returns how much each player wins, or loses if the amount is negative.</summary>
    public Dictionary<Account, long> GetNetWins(int winningSide)
    {
        Dictionary<Account, long> netWins = [];
        foreach (Bet bet in bets)
        {
            netWins[bet.Player] = netWins.GetValueOrDefault(bet.Player) + (bet.Side == winningSide ? bet.Gold : -bet.Gold);
        }

        return netWins;
    }
}
