namespace Korval.Practice.MauBinh;

/// <summary>Hands that win without being compared, the least first. Their names are those on the wire.</summary>
public enum SpecialHand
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
    private static readonly Range[] rowRanges = [0..5, 5..10, 10..13];

    /// <param name="cards">Thirteen, from the back row on.</param>
    public Hand(IEnumerable<Card> cards)
    {
        Cards = [.. cards];
        HandRank[] rowRanks = [.. rowRanges.Select(row => HandRank.Of(Cards.AsSpan()[row], ignoresStraightsAndFlushes: false, countsLowStraightFlush: false))];

        // Three cards are a flush or a straight only below two rows of the same kind.
        if (rowRanks[2].Kind is HandKind.Flush or HandKind.Straight && (rowRanks[0].Kind != rowRanks[2].Kind || rowRanks[1].Kind != rowRanks[2].Kind))
        {
            rowRanks[2] = HandRank.Of(Cards.AsSpan()[rowRanges[2]], ignoresStraightsAndFlushes: true, countsLowStraightFlush: false);
        }

        RowRanks = rowRanks;
        Special = FindSpecialHand();
    }

    public Card[] Cards { get; }

    /// <summary>From the back to the front.</summary>
    public IReadOnlyList<HandRank> RowRanks { get; }
    public SpecialHand Special { get; }

    /// <summary>A row is stronger than the one behind it: such a hand may not be played.</summary>
    public bool IsFouled => RowRanks[1] > RowRanks[0] || RowRanks[2] > RowRanks[1];

    /// <summary>The cards of each row.</summary>
    public IEnumerable<Card[]> CardRows => rowRanges.Select(row => Cards[row]);

    private SpecialHand FindSpecialHand()
    {
        int[] rankCounts = [.. Cards.GroupBy(card => card.Rank).Select(sameRank => sameRank.Count())];
        bool hasAllRanks = rankCounts.Length == Cards.Length, hasSixPairs = rankCounts.Sum(count => count / 2) == 6;
        return hasAllRanks && Cards.All(card => card.Suit == Cards[0].Suit) ? SpecialHand.FullStraightFlush
            : hasAllRanks ? SpecialHand.FullStraight
            : hasSixPairs && rankCounts.Contains(3) ? SpecialHand.FivePairAndATriple
            : hasSixPairs ? SpecialHand.SixPair
            : IsFouled ? SpecialHand.None
            : RowRanks.All(row => row.Kind == HandKind.Flush) ? SpecialHand.AllFlush
            : RowRanks.All(row => row.Kind == HandKind.Straight) ? SpecialHand.AllStraight
            : SpecialHand.None;
    }

    /// <summary>A random order of the cards that is no foul: as they are dealt, for the player to make more of them.</summary>
    public static Hand Deal(Card[] cards, Random random)
    {
        while (true)
        {
            random.Shuffle(cards);
            if (new Hand(rowRanges.SelectMany(row => cards.Take(row).OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank))) is { IsFouled: false } hand)
            {
                return hand;
            }
        }
    }
}
