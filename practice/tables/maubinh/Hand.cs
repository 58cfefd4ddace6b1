namespace Korval.Practice.MauBinh;

/// <summary>Hands that win without being compared, the least first. Their names are those on the wire.</summary>
public enum Special
{
    None,
    AllStraight,
    AllFlush,
    SixPair,
    FivePairAndATriple,
    FullStraight,
    FullStraightFlush,
}

/// <summary>Thirteen cards in three rows: the back one with five, the middle one with five, the front one with three.</summary>
public sealed class Hand
{
    private static readonly Range[] rows = [0..5, 5..10, 10..13];

    /// <param name="cards">Thirteen, from the back row on.</param>
    public Hand(IEnumerable<Card> cards)
    {
        Cards = [.. cards];
        HandRank[] judged = [.. rows.Select(row => HandRank.Of(Cards.AsSpan()[row], onlySets: false, lowestCounts: false))];

        // Three cards are a flush or a straight only below two rows of the same kind.
        if (judged[2].Kind is HandKind.Flush or HandKind.Straight && (judged[0].Kind != judged[2].Kind || judged[1].Kind != judged[2].Kind))
        {
            judged[2] = HandRank.Of(Cards.AsSpan()[rows[2]], onlySets: true, lowestCounts: false);
        }

        Rows = judged;
        Special = Judge();
    }

    public Card[] Cards { get; }

    /// <summary>From the back to the front.</summary>
    public IReadOnlyList<HandRank> Rows { get; }
    public Special Special { get; }

    /// <summary>A row is stronger than the one behind it: such a hand may not be played.</summary>
    public bool IsFouled => Rows[1] > Rows[0] || Rows[2] > Rows[1];

    /// <summary>The cards of each row.</summary>
    public IEnumerable<Card[]> Parts => rows.Select(row => Cards[row]);

    private Special Judge()
    {
        int[] ranks = [.. Cards.GroupBy(card => card.Rank).Select(rank => rank.Count())];
        bool isRun = ranks.Length == Cards.Length, isPairs = ranks.Sum(count => count / 2) == 6;
        return isRun && Cards.All(card => card.Suit == Cards[0].Suit) ? Special.FullStraightFlush
            : isRun ? Special.FullStraight
            : isPairs && ranks.Contains(3) ? Special.FivePairAndATriple
            : isPairs ? Special.SixPair
            : IsFouled ? Special.None
            : Rows.All(row => row.Kind == HandKind.Flush) ? Special.AllFlush
            : Rows.All(row => row.Kind == HandKind.Straight) ? Special.AllStraight
            : Special.None;
    }

    /// <summary>A random order of the cards that is no foul: as they are dealt, for the player to make more of them.</summary>
    public static Hand Deal(Card[] cards, Random random)
    {
        while (true)
        {
            random.Shuffle(cards);
            if (new Hand(rows.SelectMany(row => cards.Take(row).OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank))) is { IsFouled: false } hand)
            {
                return hand;
            }
        }
    }
}
