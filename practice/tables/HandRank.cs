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

/// <summary>The value of a poker hand. The higher value wins; players with equal values share the win. Suits do not matter.</summary>
public readonly record struct HandRank(int Value) : IComparable<HandRank>
{
    private static readonly string[] names = ["Mậu thầu", "Đôi", "Thú", "Sám cô", "Sảnh", "Thùng", "Cù lũ", "Tứ quý", "Thùng phá sảnh"];

    public const int Ace = 14;
    private const int AceToFiveRanks = Ace << 16 | 5 << 12 | 4 << 8 | 3 << 4 | 2;

    public HandKind Kind => (HandKind)(Value >> 20);
    public string Name => names[(int)Kind];

    /// <summary>The rank that is compared first between two hands of the same kind, from 2 for a two to 14 for an ace.</summary>
    public int DecidingRank => Value >> 16 & 15;

    public int CompareTo(HandRank other) => Value.CompareTo(other.Value);
    public static bool operator >(HandRank one, HandRank other) => one.Value > other.Value;
    public static bool operator <(HandRank one, HandRank other) => one.Value < other.Value;

    /// <summary>Returns the value of up to five cards. Fewer than five cards are never a straight or a flush.</summary>
    /// <param name="cards">The cards in any order.</param>
    /// <param name="countsLowStraightFlush">If false, A to 5 of one suit is only a flush.</param>
    public static HandRank Of(ReadOnlySpan<Card> cards, bool countsLowStraightFlush = true) =>
        Of(cards, ignoresStraightsAndFlushes: cards.Length < 5, countsLowStraightFlush);

    /// <summary>Returns the value of up to five cards.</summary>
    /// <param name="cards">The cards in any order.</param>
    /// <param name="ignoresStraightsAndFlushes">Whether straights and flushes do not count.</param>
    /// <param name="countsLowStraightFlush">If false, A to 5 of one suit is only a flush.</param>
    public static HandRank Of(ReadOnlySpan<Card> cards, bool ignoresStraightsAndFlushes, bool countsLowStraightFlush)
    {
        Span<int> counts = stackalloc int[Ace + 1];
        bool isFlush = !ignoresStraightsAndFlushes;
        foreach (Card card in cards)
        {
            counts[card.Rank == 0 ? Ace : card.Rank + 1]++;
            isFlush &= card.Suit == cards[0].Suit;
        }

        // Collects the ranks in the order in which hands are compared: first by how often a rank occurs, then by its height.
        int packedRanks = 0, maxCount = 0, rankCount = 0;
        for (int count = 4; count > 0; count--)
        {
            for (int rank = Ace; rank > 1; rank--)
            {
                if (counts[rank] == count)
                {
                    maxCount = Math.Max(maxCount, count);
                    packedRanks |= rank << (16 - 4 * rankCount);
                    rankCount++;
                }
            }
        }

        if (!ignoresStraightsAndFlushes && rankCount == cards.Length)
        {
            int highestRank = packedRanks >> 16;
            int lowestRank = packedRanks >> (20 - 4 * rankCount) & 15;
            int straightTop = 0; // 0 means that the cards are not a straight
            if (packedRanks == AceToFiveRanks)
            {
                straightTop = 5;
            }
            else if (highestRank - lowestRank == rankCount - 1)
            {
                straightTop = highestRank;
            }

            HandKind kind = (isFlush, straightTop) switch
            {
                (true, 5) when !countsLowStraightFlush && packedRanks == AceToFiveRanks => HandKind.Flush,
                (true, > 0) when rankCount == 5 => HandKind.StraightFlush,
                (true, _) => HandKind.Flush,
                (_, > 0) => HandKind.Straight,
                _ => HandKind.HighCard,
            };
            int ranks = kind is HandKind.Straight or HandKind.StraightFlush ? straightTop << 16 : packedRanks;
            // A hand with fewer than five cards loses to every five-card hand of the same kind.
            return Create(kind, rankCount < 5 && kind > HandKind.HighCard ? ranks >> 8 : ranks);
        }

        int extraCards = cards.Length - rankCount; // cards whose rank another card already has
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

    /// <summary>Returns the value of the best five-card hand among five to seven cards.</summary>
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
