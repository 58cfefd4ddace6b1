namespace Korval.Practice.MauBinh;

/// <summary>What a row can be, the weakest first.</summary>
public enum Kind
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

/// <summary>The worth of three or five cards. Greater numbers win, equal ones draw.</summary>
public readonly record struct Row(int Strength) : IComparable<Row>
{
    private const int Height = 4, KindAt = 5 * Height, LowRun = 0xD4321;

    public Kind Kind => (Kind)(Strength >> KindAt);

    /// <summary>The rank that decides first, from 1 for a two to 13 for an ace.</summary>
    public int Top => Strength >> (KindAt - Height) & 15;

    /// <summary>What players call it.</summary>
    public string Name => Kind switch
    {
        Kind.StraightFlush => "Thùng phá sảnh",
        Kind.FourOfAKind => "Tứ quý",
        Kind.FullHouse => "Cù lũ",
        Kind.Flush => "Thùng",
        Kind.Straight => "Sảnh",
        Kind.Triple => "Sám cô",
        Kind.TwoPairs => "Thú",
        Kind.Pair => "Đôi",
        _ => "Mậu thầu",
    };

    /// <summary>Judges a row.</summary>
    /// <param name="cards">Three or five.</param>
    /// <param name="onlySets">Neither a flush nor a straight counts.</param>
    public static Row Of(ReadOnlySpan<Card> cards, bool onlySets = false)
    {
        Span<int> counts = stackalloc int[14];
        bool isFlush = !onlySets;
        foreach (Card card in cards)
        {
            counts[card.Rank == 0 ? 13 : card.Rank]++; // the ace is the highest
            isFlush &= card.Suit == cards[0].Suit;
        }

        // What there is most of decides first, then the higher cards.
        int order = 0, sets = 0, most = 0;
        for (int count = 4; count > 0; count--)
        {
            for (int height = 13; height > 0; height--)
            {
                if (counts[height] == count)
                {
                    order |= height << (KindAt - Height * ++sets);
                    most = Math.Max(most, count);
                }
            }
        }

        int top = order >> (KindAt - Height), last = (order >> (KindAt - Height * sets)) & 15;
        bool isRun = !onlySets && sets == cards.Length && top - last == sets - 1;
        (Kind kind, order) = (most, sets) switch
        {
            (1, _) when isFlush && isRun && sets == 5 => (Kind.StraightFlush, order),
            (1, _) when isFlush => (Kind.Flush, order),
            (1, _) when isRun => (Kind.Straight, order),
            (1, 5) when order == LowRun && !onlySets => (Kind.Straight, 4 << (KindAt - Height)), // up to the five
            (4, _) => (Kind.FourOfAKind, order),
            (3, 2) when cards.Length == 5 => (Kind.FullHouse, order),
            (3, _) => (Kind.Triple, order),
            (2, 3) when cards.Length == 5 => (Kind.TwoPairs, order),
            (2, _) => (Kind.Pair, order),
            _ => (Kind.HighCard, order),
        };
        if (cards.Length == 3 && kind >= Kind.Straight)
        {
            order >>= 2 * Height; // below all that five cards make of the same kind
        }

        return new((int)kind << KindAt | order);
    }

    public int CompareTo(Row other) => Strength.CompareTo(other.Strength);
    public static bool operator >(Row one, Row other) => one.Strength > other.Strength;
    public static bool operator <(Row one, Row other) => one.Strength < other.Strength;
}
