namespace Korval.Practice.MauBinh;

/// <summary>Special hands, from lowest to highest. They win without a comparison of the rows. Their names are used in messages.</summary>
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

/// <summary>Thirteen cards in three rows: five cards in the back row, five in the middle row and three in the front row.</summary>
public sealed class Hand
{
    private static readonly Range[] rowRanges = [0..5, 5..10, 10..13];

    /// <param name="cards">Thirteen cards, beginning with the back row.</param>
    public Hand(IEnumerable<Card> cards)
    {
        Cards = [.. cards];
        HandRank[] rowRanks = [.. rowRanges.Select(row => HandRank.Of(Cards.AsSpan()[row], StraightRules.ThreeOrFiveCards))];

        // In the front row, a flush or straight counts only if both other rows are of the same kind.
        HandKind frontKind = rowRanks[2].Kind;
        bool areAllRowsOfOneKind = rowRanks[0].Kind == frontKind && rowRanks[1].Kind == frontKind;
        if (frontKind is HandKind.Flush or HandKind.Straight && !areAllRowsOfOneKind)
        {
            rowRanks[2] = HandRank.Of(Cards.AsSpan()[rowRanges[2]], StraightRules.NoLowStraightFlush);
        }

        RowRanks = rowRanks;
        Special = FindSpecialHand();
    }

    public Card[] Cards { get; }

    /// <summary>The values of the back, middle and front row.</summary>
    public IReadOnlyList<HandRank> RowRanks { get; }
    public SpecialHand Special { get; }

    /// <summary>Whether a row is stronger than the row behind it. Players must not submit such a hand.</summary>
    public bool IsInvalid => RowRanks[1] > RowRanks[0] || RowRanks[2] > RowRanks[1];

    /// <summary>The cards of the back, middle and front row.</summary>
    public IEnumerable<Card[]> CardRows => rowRanges.Select(row => Cards[row]);

    private SpecialHand FindSpecialHand()
    {
        int[] rankCounts = [.. Cards.GroupBy(card => card.Rank).Select(sameRank => sameRank.Count())];
        bool hasAllRanks = rankCounts.Length == Cards.Length;
        if (hasAllRanks)
        {
            bool isOneSuit = Cards.All(card => card.Suit == Cards[0].Suit);
            return isOneSuit ? SpecialHand.FullStraightFlush : SpecialHand.FullStraight;
        }

        bool hasSixPairs = rankCounts.Sum(count => count / 2) == 6;
        if (hasSixPairs)
        {
            return rankCounts.Contains(3) ? SpecialHand.FivePairAndATriple : SpecialHand.SixPair;
        }

        if (IsInvalid)
        {
            return SpecialHand.None;
        }

        if (RowRanks.All(row => row.Kind == HandKind.Flush))
        {
            return SpecialHand.AllFlush;
        }

        return RowRanks.All(row => row.Kind == HandKind.Straight) ? SpecialHand.AllStraight : SpecialHand.None;
    }

    /// <summary>Puts the cards into a random order in which no row is stronger than the row behind it. The player can improve it.</summary>
    public static Hand CreateValidHand(Card[] cards, Random random)
    {
        while (true)
        {
            random.Shuffle(cards);
            Hand hand = new(rowRanges.SelectMany(row => cards.Take(row).OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank)));
            if (!hand.IsInvalid)
            {
                return hand;
            }
        }
    }
}
