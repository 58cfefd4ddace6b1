namespace Korval.Practice.XocDia;

/// <summary>Gold of a player on a gate.</summary>
public readonly record struct Stake(int Player, int Gate, long Gold);

/// <summary>Two players, and whether the red coins come even or odd.</summary>
/// <param name="Player">Wins with this gate.</param>
/// <param name="Taker">Wins with the other one.</param>
public sealed record SideBet(int Player, int Taker, int Gate, long Gold);

/// <summary>
/// One match: who has bet on which gates, who holds them, and what four coins make of it. Players are numbers; it knows no
/// clock and no purses.
/// </summary>
public sealed class Match(int dealer)
{
    public const int EvenGate = 0, OddGate = 1, FourWhiteGate = 2, FourRedGate = 3, ThreeWhiteGate = 4, ThreeRedGate = 5;
    public const int GateCount = 6, CoinCount = 4;

    private readonly List<Stake> stakes = [];
    private readonly List<SideBet> sideBets = [];

    public int Dealer => dealer;
    public IReadOnlyList<Stake> Stakes => stakes;

    /// <summary>The gate that the dealer has given away.</summary>
    public int? SoldGate { get; private set; }

    /// <summary>Who holds it in his place; while there is nobody, what lies on it goes back.</summary>
    public int? Buyer { get; private set; }

    /// <summary>What a winning gate pays for each Gold on it: as much as it is unlikely.</summary>
    public static int Odds(int gate) => gate switch { EvenGate or OddGate => 1, FourWhiteGate or FourRedGate => 15, _ => 3 };

    public static bool IsWinningGate(int gate, int redCoins) => gate switch
    {
        EvenGate => redCoins % 2 == 0,
        OddGate => redCoins % 2 == 1,
        FourWhiteGate => redCoins == 0,
        FourRedGate => redCoins == CoinCount,
        ThreeWhiteGate => redCoins == 1,
        _ => redCoins == 3,
    };

    public long TotalOn(int gate) => stakes.Where(stake => stake.Gate == gate).Sum(stake => stake.Gold);

    /// <summary>
    /// The most that winners can be owed. What the others lose is not counted on: it can be taken back or go with a gate that
    /// is sold.
    /// </summary>
    public long MaxPayout => MaxPayoutFor(stakes);

    public static long MaxPayoutFor(IEnumerable<Stake> stakes) =>
        Enumerable.Range(0, CoinCount + 1).Max(redCoins => stakes.Where(stake => IsWinningGate(stake.Gate, redCoins)).Sum(stake => stake.Gold * Odds(stake.Gate)));

    public void Bet(int player, int gate, long gold) => stakes.Add(new(player, gate, gold));

    /// <summary>Takes back all that a player has bet; tells how much from each gate.</summary>
    public IReadOnlyList<Stake> WithdrawBets(int player) => RemoveStakes(stake => stake.Player == player);

    /// <summary>The dealer gives a gate away, even or odd. What lies on its two side gates goes back.</summary>
    public IReadOnlyList<Stake> SellGate(int gate)
    {
        SoldGate = gate;
        return RemoveStakes(stake => gate == EvenGate ? stake.Gate is FourWhiteGate or FourRedGate : stake.Gate is ThreeWhiteGate or ThreeRedGate);
    }

    private Stake[] RemoveStakes(Predicate<Stake> condition)
    {
        Stake[] removedStakes = [.. stakes.Where(stake => condition(stake)).GroupBy(stake => (stake.Player, stake.Gate))
            .Select(group => new Stake(group.Key.Player, group.Key.Gate, group.Sum(stake => stake.Gold)))];
        stakes.RemoveAll(condition);
        return removedStakes;
    }

    /// <summary>Whoever buys pays the winners of the sold gate and keeps what the losers have there.</summary>
    public void BuyGate(int player) => Buyer = player;

    public void AddSideBet(SideBet bet) => sideBets.Add(bet);

    /// <summary>What each who has staked something has won or lost with so many red coins; it adds up to zero.</summary>
    public IReadOnlyDictionary<int, long> CalculateNetWins(int redCoins)
    {
        Dictionary<int, long> results = [];
        foreach (Stake stake in stakes)
        {
            int? gateHolder = stake.Gate == SoldGate ? Buyer : dealer;
            long netWin = gateHolder == null ? 0 : IsWinningGate(stake.Gate, redCoins) ? stake.Gold * Odds(stake.Gate) : -stake.Gold;
            MoveGold(netWin, stake.Player, gateHolder ?? dealer);
        }

        foreach (SideBet bet in sideBets)
        {
            MoveGold(IsWinningGate(bet.Gate, redCoins) ? bet.Gold : -bet.Gold, bet.Player, bet.Taker);
        }

        return results;

        void MoveGold(long gold, int to, int from)
        {
            results[to] = results.GetValueOrDefault(to) + gold;
            results[from] = results.GetValueOrDefault(from) - gold;
        }
    }
}
