using System.Numerics;

namespace Korval.Practice.Bets;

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

    public HandKind Kind => (HandKind)(Value >> 20);
    public string Name => names[(int)Kind];

    public int CompareTo(HandRank other) => Value.CompareTo(other.Value);

    /// <summary>Ranks up to five cards; straights and flushes need all five.</summary>
    /// <param name="cards">In any order.</param>
    /// <param name="lowestCounts">False: A to 5 of one suit is a flush and nothing more.</param>
    public static HandRank Of(ReadOnlySpan<Card> cards, bool lowestCounts = true)
    {
        const int Ace = 14;
        Span<int> counts = stackalloc int[Ace + 1];
        bool flush = cards.Length == 5;
        foreach (Card card in cards)
        {
            counts[card.Rank == 0 ? Ace : card.Rank + 1]++;
            flush &= card.Suit == cards[0].Suit;
        }

        // Four of a kind before three, then the higher card: in this order hands are compared.
        int order = 0, most = 0, groups = 0;
        for (int count = 4; count > 0; count--)
        {
            for (int height = Ace; height > 1; height--)
            {
                if (counts[height] == count)
                {
                    most = Math.Max(most, count);
                    order |= height << (16 - 4 * groups++);
                }
            }
        }

        if (cards.Length == 5 && groups == 5)
        {
            const int AceToFive = Ace << 16 | 5 << 12 | 4 << 8 | 3 << 4 | 2;
            int top = order == AceToFive ? 5 : (order >> 16) - (order & 15) == 4 ? order >> 16 : 0;
            return top > 0 && !(flush && top == 5 && !lowestCounts)
                ? Make(flush ? HandKind.StraightFlush : HandKind.Straight, top << 16)
                : Make(flush ? HandKind.Flush : HandKind.HighCard, order);
        }

        int rest = cards.Length - groups; // cards beyond the first of their rank
        return Make((most, rest) switch
        {
            (4, _) => HandKind.FourOfAKind,
            (3, 3) => HandKind.FullHouse,
            (3, _) => HandKind.Triple,
            (2, 2) => HandKind.TwoPairs,
            (2, _) => HandKind.Pair,
            _ => HandKind.HighCard,
        }, order);
    }

    private static HandRank Make(HandKind kind, int order) => new((int)kind << 20 | order);

    /// <summary>The best five of five to seven cards.</summary>
    public static HandRank BestOf(ReadOnlySpan<Card> cards, Span<Card> best)
    {
        Span<Card> five = stackalloc Card[5];
        HandRank top = new(-1);
        for (int mask = 0; mask < 1 << cards.Length; mask++)
        {
            if (BitOperations.PopCount((uint)mask) != 5)
            {
                continue;
            }

            for (int i = 0, taken = 0; i < cards.Length; i++)
            {
                if ((mask >> i & 1) != 0)
                {
                    five[taken++] = cards[i];
                }
            }

            HandRank rank = Of(five);
            if (rank.Value > top.Value)
            {
                top = rank;
                five.CopyTo(best);
            }
        }

        return top;
    }
}
