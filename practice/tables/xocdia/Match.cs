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
    public const int Even = 0, Odd = 1, FourWhite = 2, FourRed = 3, ThreeWhite = 4, ThreeRed = 5;
    public const int Gates = 6, Coins = 4;

    private readonly List<Stake> stakes = [];
    private readonly List<SideBet> sideBets = [];

    public int Dealer => dealer;
    public IReadOnlyList<Stake> Stakes => stakes;

    /// <summary>The gate that the dealer has given away.</summary>
    public int? Sold { get; private set; }

    /// <summary>Who holds it in his place; while there is nobody, what lies on it goes back.</summary>
    public int? Buyer { get; private set; }

    /// <summary>What a winning gate pays for each Gold on it: as much as it is unlikely.</summary>
    public static int Odds(int gate) => gate switch { Even or Odd => 1, FourWhite or FourRed => 15, _ => 3 };

    public static bool Wins(int gate, int reds) => gate switch
    {
        Even => reds % 2 == 0,
        Odd => reds % 2 == 1,
        FourWhite => reds == 0,
        FourRed => reds == Coins,
        ThreeWhite => reds == 1,
        _ => reds == 3,
    };

    public long Sum(int gate) => stakes.Where(stake => stake.Gate == gate).Sum(stake => stake.Gold);

    /// <summary>
    /// The most that winners can be owed. What the others lose is not counted on: it can be taken back or go with a gate that
    /// is sold.
    /// </summary>
    public long MostOwed => MostOwedFor(stakes);

    public static long MostOwedFor(IEnumerable<Stake> stakes) =>
        Enumerable.Range(0, Coins + 1).Max(reds => stakes.Where(stake => Wins(stake.Gate, reds)).Sum(stake => stake.Gold * Odds(stake.Gate)));

    public void Bet(int player, int gate, long gold) => stakes.Add(new(player, gate, gold));

    /// <summary>Takes back all that a player has bet; tells how much from each gate.</summary>
    public IReadOnlyList<Stake> Withdraw(int player) => Remove(stake => stake.Player == player);

    /// <summary>The dealer gives a gate away, even or odd. What lies on its two side gates goes back.</summary>
    public IReadOnlyList<Stake> Sell(int gate)
    {
        Sold = gate;
        return Remove(stake => gate == Even ? stake.Gate is FourWhite or FourRed : stake.Gate is ThreeWhite or ThreeRed);
    }

    private Stake[] Remove(Predicate<Stake> which)
    {
        Stake[] back = [.. stakes.Where(stake => which(stake)).GroupBy(stake => (stake.Player, stake.Gate))
            .Select(group => new Stake(group.Key.Player, group.Key.Gate, group.Sum(stake => stake.Gold)))];
        stakes.RemoveAll(which);
        return back;
    }

    /// <summary>Whoever buys pays the winners of the sold gate and keeps what the losers have there.</summary>
    public void Buy(int player) => Buyer = player;

    public void Add(SideBet bet) => sideBets.Add(bet);

    /// <summary>What each who has staked something has won or lost with so many red coins; it adds up to zero.</summary>
    public IReadOnlyDictionary<int, long> Results(int reds)
    {
        Dictionary<int, long> results = [];
        foreach (Stake stake in stakes)
        {
            int? holder = stake.Gate == Sold ? Buyer : dealer;
            long won = holder == null ? 0 : Wins(stake.Gate, reds) ? stake.Gold * Odds(stake.Gate) : -stake.Gold;
            Move(won, stake.Player, holder ?? dealer);
        }

        foreach (SideBet bet in sideBets)
        {
            Move(Wins(bet.Gate, reds) ? bet.Gold : -bet.Gold, bet.Player, bet.Taker);
        }

        return results;

        void Move(long gold, int to, int from)
        {
            results[to] = results.GetValueOrDefault(to) + gold;
            results[from] = results.GetValueOrDefault(from) - gold;
        }
    }
}
