namespace Korval.Practice.XocDia;

/// <summary>Gold that a player has bet on a gate. A gate is an area of the table that stands for a result.</summary>
public readonly record struct Stake(int Player, int Gate, long Gold);

/// <summary>A bet between two players on whether the number of red coins is even or odd.</summary>
/// <param name="Player">The player who wins if this gate wins.</param>
/// <param name="Opponent">The player who wins if the other gate wins.</param>
public sealed record SideBet(int Player, int Opponent, int Gate, long Gold);

/// <summary>
/// The bets of one match: who has bet on which gate, who pays the winners of each gate, and which gates win. Players are identified by
/// their seat numbers. Time and balances are handled elsewhere.
/// </summary>
public sealed class Match(int dealer)
{
    public const int EvenGate = 0, OddGate = 1, FourWhiteGate = 2, FourRedGate = 3, ThreeWhiteGate = 4, ThreeRedGate = 5;
    public const int GateCount = 6, CoinCount = 4;

    private readonly List<Stake> stakes = [];
    private readonly List<SideBet> sideBets = [];

    /// <summary>The side bets that have been offered but not accepted yet. The key contains the two players.</summary>
    private readonly Dictionary<(int Player, int Opponent), SideBet> sideBetOffers = [];

    public int Dealer => dealer;
    public IReadOnlyList<Stake> Stakes => stakes;

    /// <summary>The gate that the dealer has put up for sale, or null. The buyer pays its winners and gets its lost bets.</summary>
    public int? OfferedGate { get; private set; }

    /// <summary>
    /// The player who pays the winners of the sold gate instead of the dealer. Null if nobody has bought it; its bets are then refunded.
    /// </summary>
    public int? Buyer { get; private set; }

    /// <summary>Returns how much a winning gate pays for each Gold that was bet on it. Less likely gates pay more.</summary>
    public static int GetOdds(int gate) => gate switch { EvenGate or OddGate => 1, FourWhiteGate or FourRedGate => 15, _ => 3 };

    private static bool IsWinningGate(int gate, int redCoins) => gate switch
    {
        EvenGate => redCoins % 2 == 0,
        OddGate => redCoins % 2 == 1,
        _ => gate == FindWinningSideGate(redCoins),
    };

    /// <summary>Returns the gate for exactly this number of red coins. Two red coins have none.</summary>
    public static int? FindWinningSideGate(int redCoins) => redCoins switch
    {
        0 => FourWhiteGate,
        1 => ThreeWhiteGate,
        3 => ThreeRedGate,
        CoinCount => FourRedGate,
        _ => null,
    };

    public long GetTotalBet(int gate) => stakes.Where(stake => stake.Gate == gate).Sum(stake => stake.Gold);

    /// <summary>
    /// The most that the dealer may have to pay the winners. Losing bets are not subtracted, because players can still withdraw them and
    /// the dealer can still sell their gate.
    /// </summary>
    public long MaxPayout => MaxPayoutFor(stakes);

    public static long MaxPayoutFor(IEnumerable<Stake> stakes) =>
        Enumerable.Range(0, CoinCount + 1).Max(redCoins => stakes
            .Where(stake => IsWinningGate(stake.Gate, redCoins))
            .Sum(stake => stake.Gold * GetOdds(stake.Gate)));

    public void Bet(int player, int gate, long gold) => stakes.Add(new(player, gate, gold));

    /// <summary>Removes all bets of a player and returns the amounts for each gate.</summary>
    public IReadOnlyList<Stake> WithdrawBets(int player) => RemoveStakes(stake => stake.Player == player);

    /// <summary>
    /// Sells the gate for even or odd. Removes and returns the bets on the two exact results that belong to this gate, such as four red
    /// coins.
    /// </summary>
    public IReadOnlyList<Stake> SellGate(int gate)
    {
        OfferedGate = gate;
        return RemoveStakes(stake => gate == EvenGate
            ? stake.Gate is FourWhiteGate or FourRedGate
            : stake.Gate is ThreeWhiteGate or ThreeRedGate);
    }

    private Stake[] RemoveStakes(Predicate<Stake> condition)
    {
        Stake[] removedStakes = [.. stakes.Where(stake => condition(stake)).GroupBy(stake => (stake.Player, stake.Gate))
            .Select(group => new Stake(group.Key.Player, group.Key.Gate, group.Sum(stake => stake.Gold)))];
        stakes.RemoveAll(condition);
        return removedStakes;
    }

    /// <summary>Makes this player pay the winners of the sold gate. In return, they get the lost bets on it.</summary>
    public void BuyGate(int player) => Buyer = player;

    /// <summary>Returns what the player must pay the others if they buy the sold gate and it wins.</summary>
    public long GetMaxPayoutAsBuyer(int player) =>
        stakes.Where(stake => stake.Gate == OfferedGate && stake.Player != player).Sum(stake => stake.Gold);

    // ---- side bets

    public void OfferSideBet(SideBet bet) => sideBetOffers[(bet.Player, bet.Opponent)] = bet;

    public bool IsOffered(SideBet bet) => sideBetOffers.ContainsValue(bet);

    public bool HasSideBetOffer(int player) => sideBetOffers.Keys.Any(offer => offer.Opponent == player);

    /// <summary>Adds a side bet that the opponent has accepted.</summary>
    public void AddSideBet(SideBet bet)
    {
        sideBetOffers.Remove((bet.Player, bet.Opponent));
        sideBets.Add(bet);
    }

    // ---- the result

    /// <summary>Returns what each player wins or loses with this number of red coins. The sum is zero.</summary>
    public IReadOnlyDictionary<int, long> CalculateNetWins(int redCoins)
    {
        Dictionary<int, long> results = [];
        foreach (Stake stake in stakes)
        {
            int? gateHolder = stake.Gate == OfferedGate ? Buyer : dealer;
            long netWin = IsWinningGate(stake.Gate, redCoins) ? stake.Gold * GetOdds(stake.Gate) : -stake.Gold;
            if (gateHolder == null)
            {
                netWin = 0; // nobody has bought the gate, so the bets on it are refunded
            }

            MoveGold(netWin, stake.Player, gateHolder ?? dealer);
        }

        foreach (SideBet bet in sideBets)
        {
            MoveGold(IsWinningGate(bet.Gate, redCoins) ? bet.Gold : -bet.Gold, bet.Player, bet.Opponent);
        }

        return results;

        void MoveGold(long gold, int to, int from)
        {
            results[to] = results.GetValueOrDefault(to) + gold;
            results[from] = results.GetValueOrDefault(from) - gold;
        }
    }
}
