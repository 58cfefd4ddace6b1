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

/// <summary>How good a hand is: the higher one wins, equal ones share. Suits decide nothing.</summary>
public readonly record struct HandRank(int Value) : IComparable<HandRank>
{
    private static readonly string[] names = ["Mậu thầu", "Đôi", "Thú", "Sám cô", "Sảnh", "Thùng", "Cù lũ", "Tứ quý", "Thùng phá sảnh"];

    public const int Ace = 14;
    private const int AceToFiveRanks = Ace << 16 | 5 << 12 | 4 << 8 | 3 << 4 | 2;

    public HandKind Kind => (HandKind)(Value >> 20);
    public string Name => names[(int)Kind];

    /// <summary>The rank that decides first, up to 14 for an ace.</summary>
    public int DecidingRank => Value >> 16 & 15;

    public int CompareTo(HandRank other) => Value.CompareTo(other.Value);
    public static bool operator >(HandRank one, HandRank other) => one.Value > other.Value;
    public static bool operator <(HandRank one, HandRank other) => one.Value < other.Value;

    /// <summary>Ranks up to five cards; straights and flushes need all five.</summary>
    /// <param name="cards">In any order.</param>
    /// <param name="countsLowStraightFlush">False: A to 5 of one suit is a flush and nothing more.</param>
    public static HandRank Of(ReadOnlySpan<Card> cards, bool countsLowStraightFlush = true) => Of(cards, ignoresStraightsAndFlushes: cards.Length < 5, countsLowStraightFlush);

    /// <summary>Ranks up to five cards.</summary>
    /// <param name="cards">In any order.</param>
    /// <param name="ignoresStraightsAndFlushes">Neither a flush nor a straight counts.</param>
    /// <param name="countsLowStraightFlush">False: A to 5 of one suit is a flush and nothing more.</param>
    public static HandRank Of(ReadOnlySpan<Card> cards, bool ignoresStraightsAndFlushes, bool countsLowStraightFlush)
    {
        Span<int> counts = stackalloc int[Ace + 1];
        bool isFlush = !ignoresStraightsAndFlushes;
        foreach (Card card in cards)
        {
            counts[card.Rank == 0 ? Ace : card.Rank + 1]++;
            isFlush &= card.Suit == cards[0].Suit;
        }

        // Four of a kind before three, then the higher card: in this order hands are compared.
        int packedRanks = 0, maxCount = 0, rankCount = 0;
        for (int count = 4; count > 0; count--)
        {
            for (int rank = Ace; rank > 1; rank--)
            {
                if (counts[rank] == count)
                {
                    maxCount = Math.Max(maxCount, count);
                    packedRanks |= rank << (16 - 4 * rankCount++);
                }
            }
        }

        if (!ignoresStraightsAndFlushes && rankCount == cards.Length)
        {
            int lowestRank = packedRanks >> (20 - 4 * rankCount) & 15;
            int straightTop = packedRanks == AceToFiveRanks ? 5 : (packedRanks >> 16) - lowestRank == rankCount - 1 ? packedRanks >> 16 : 0;
            HandKind kind = (isFlush, straightTop) switch
            {
                (true, 5) when !countsLowStraightFlush && packedRanks == AceToFiveRanks => HandKind.Flush,
                (true, > 0) when rankCount == 5 => HandKind.StraightFlush,
                (true, _) => HandKind.Flush,
                (_, > 0) => HandKind.Straight,
                _ => HandKind.HighCard,
            };
            int ranks = kind is HandKind.Straight or HandKind.StraightFlush ? straightTop << 16 : packedRanks;
            return Create(kind, rankCount < 5 && kind > HandKind.HighCard ? ranks >> 8 : ranks); // fewer cards lose to all that five make of the same kind
        }

        int extraCards = cards.Length - rankCount; // cards beyond the first of their rank
        return Create((maxCount, extraCards) switch
        {
            (4, _) => HandKind.FourOfAKind,
            (3, 3) => HandKind.FullHouse,
            (3, _) => HandKind.Triple,
            (2, 2) => HandKind.TwoPairs,
            (2, _) => HandKind.Pair,
            _ => HandKind.HighCard,
        }, packedRanks);
    }

    private static HandRank Create(HandKind kind, int ranks) => new((int)kind << 20 | ranks);

    /// <summary>The best five of five to seven cards.</summary>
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
