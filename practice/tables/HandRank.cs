using System.Numerics;

namespace Korval.Practice;

public enum HandKind
{
    HighCard,
    Pair,
    TwoPairs,
    Triple,
    Straight,
    Flush,
    FullHouse,
    FourOfAKind,
    StraightFlush,
}

/// <summary>Which cards can be a straight or a flush. This depends on the game.</summary>
public enum StraightRules
{
    FiveCards,
    NoLowStraightFlush, // as above, but A to 5 of one suit is only a flush
    ThreeOrFiveCards, // here, too, A to 5 of one suit is only a flush
}

/// <summary>The value of a poker hand. The higher value wins; players with equal values share the win. Suits do not matter.</summary>
public readonly record struct HandRank(int Value) : IComparable<HandRank>
{
    private static readonly string[] names = ["Mậu thầu", "Đôi", "Thú", "Sám cô", "Sảnh", "Thùng", "Cù lũ", "Tứ quý", "Thùng phá sảnh"];

    public const int Ace = 14;

    // The value consists of the kind and up to five ranks with four bits each. The rank that is compared first has the highest bits.
    private const int KindShift = 20, FirstRankShift = 16, BitsPerRank = 4, RankMask = 15;
    private const int AceToFiveRanks = Ace << 16 | 5 << 12 | 4 << 8 | 3 << 4 | 2;

    public HandKind Kind => (HandKind)(Value >> KindShift);
    public string Name => names[(int)Kind];

    /// <summary>
    /// The rank that is compared first between two hands of the same kind, from 2 for a two to 14 for an ace. It is 0 for a straight or
    /// flush of three cards.
    /// </summary>
    public int DecidingRank => Value >> FirstRankShift & RankMask;

    public int CompareTo(HandRank other) => Value.CompareTo(other.Value);
    public static bool operator >(HandRank one, HandRank other) => one.Value > other.Value;
    public static bool operator <(HandRank one, HandRank other) => one.Value < other.Value;

    /// <summary>Returns the value of up to five cards in any order.</summary>
    public static HandRank Of(ReadOnlySpan<Card> cards, StraightRules rules = StraightRules.FiveCards)
    {
        Span<int> countsByRank = stackalloc int[Ace + 1];
        bool isOneSuit = true;
        foreach (Card card in cards)
        {
            countsByRank[card.Rank == 0 ? Ace : card.Rank + 1]++;
            isOneSuit &= card.Suit == cards[0].Suit;
        }

        (int ranks, int rankCount, int maxCount) = PackRanks(countsByRank);
        if (rankCount == cards.Length && (rankCount == 5 || rules == StraightRules.ThreeOrFiveCards))
        {
            return OfDifferentRanks(ranks, rankCount, isOneSuit, rules);
        }

        int duplicateCount = cards.Length - rankCount;
        HandKind kind = (maxCount, duplicateCount) switch
        {
            (4, _) => HandKind.FourOfAKind,
            (3, 3) => HandKind.FullHouse,
            (3, _) => HandKind.Triple,
            (2, 2) => HandKind.TwoPairs,
            (2, _) => HandKind.Pair,
            _ => HandKind.HighCard,
        };
        return Create(kind, ranks);
    }

    // Packs the ranks in the order in which hands are compared: first by how often a rank occurs, then by its height.
    private static (int Ranks, int RankCount, int MaxCount) PackRanks(ReadOnlySpan<int> countsByRank)
    {
        int ranks = 0, rankCount = 0, maxCount = 0;
        for (int count = 4; count > 0; count--)
        {
            for (int rank = Ace; rank > 1; rank--)
            {
                if (countsByRank[rank] == count)
                {
                    maxCount = Math.Max(maxCount, count);
                    ranks |= rank << (FirstRankShift - BitsPerRank * rankCount);
                    rankCount++;
                }
            }
        }

        return (ranks, rankCount, maxCount);
    }

    private static HandRank OfDifferentRanks(int ranks, int rankCount, bool isOneSuit, StraightRules rules)
    {
        int highestRank = ranks >> FirstRankShift;
        int lowestRank = ranks >> (FirstRankShift - BitsPerRank * (rankCount - 1)) & RankMask;
        bool isAceToFive = ranks == AceToFiveRanks;
        bool isStraight = isAceToFive || highestRank - lowestRank == rankCount - 1;
        HandKind kind = (isOneSuit, isStraight) switch
        {
            (true, true) when rankCount == 5 && (rules == StraightRules.FiveCards || !isAceToFive) => HandKind.StraightFlush,
            (true, _) => HandKind.Flush,
            (_, true) => HandKind.Straight,
            _ => HandKind.HighCard,
        };
        if (kind is HandKind.Straight or HandKind.StraightFlush)
        {
            ranks = (isAceToFive ? 5 : highestRank) << FirstRankShift;
        }

        // A hand with fewer than five cards loses to every five-card hand of the same kind.
        return Create(kind, rankCount < 5 && kind > HandKind.HighCard ? ranks >> 2 * BitsPerRank : ranks);
    }

    private static HandRank Create(HandKind kind, int ranks) => new((int)kind << KindShift | ranks);

    /// <summary>Returns the value of the best five-card hand among five or more cards.</summary>
    /// <param name="bestCards">Receives the five cards of that hand.</param>
    public static HandRank BestOf(ReadOnlySpan<Card> cards, Span<Card> bestCards)
    {
        Span<Card> five = stackalloc Card[5];
        HandRank best = new(-1);
        for (int mask = 0; mask < 1 << cards.Length; mask++)
        {
            if (BitOperations.PopCount((uint)mask) != 5)
            {
                continue;
            }

            for (int i = 0, count = 0; i < cards.Length; i++)
            {
                if ((mask >> i & 1) != 0)
                {
                    five[count++] = cards[i];
                }
            }

            HandRank rank = Of(five);
            if (rank.Value > best.Value)
            {
                best = rank;
                five.CopyTo(bestCards);
            }
        }

        return best;
    }
}
