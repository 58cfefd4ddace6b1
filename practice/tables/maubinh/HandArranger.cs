using System.Numerics;

namespace Korval.Practice.MauBinh;

/// <summary>Arranges cards like a good player: tries all possible rows and returns those with the highest expected win.</summary>
public static class HandArranger
{
    private const int AllCardsMask = (1 << 13) - 1;

    /// <summary>
    /// For each row and each <see cref="HandKind"/>, the percentage of hands that have a lower kind in this row. The last number of
    /// each line is always 100. Measured with hands that this class had arranged.
    /// </summary>
    private static readonly int[][] beatenPercents =
    [
        [0, 0, 1, 8, 8, 25, 61, 95, 99, 100],
        [0, 3, 25, 65, 71, 89, 97, 100, 100, 100],
        [0, 76, 99, 99, 100, 100, 100, 100, 100, 100],
    ];

    /// <param name="cards">Thirteen cards.</param>
    /// <param name="shouldConsiderArrangement">
    /// Called for each possible arrangement. If it returns false, the arrangement is skipped, as if a careless player had missed it.
    /// Null considers all arrangements.
    /// </param>
    public static Hand Arrange(IReadOnlyList<Card> cards, Func<bool>? shouldConsiderArrangement = null)
    {
        if (new Hand(cards) is { Special: >= SpecialHand.SixPair } special)
        {
            return special;
        }

        HandRank[] ranksByMask = new HandRank[AllCardsMask + 1];
        List<int> fiveCardMasks = [];
        List<int> threeCardMasks = [];
        Span<Card> rowCards = stackalloc Card[5];
        for (int mask = 0; mask <= AllCardsMask; mask++)
        {
            int count = BitOperations.PopCount((uint)mask);
            if (count is 3 or 5)
            {
                int rowLength = 0;
                for (int index = 0; index < cards.Count; index++)
                {
                    if ((mask >> index & 1) != 0)
                    {
                        rowCards[rowLength++] = cards[index];
                    }
                }

                ranksByMask[mask] = HandRank.Of(rowCards[..count], StraightRules.NoLowStraightFlush);
                (count == 3 ? threeCardMasks : fiveCardMasks).Add(mask);
            }
        }

        (double Value, int Back, int Front) best = (-1, 0, 0);
        foreach (int back in fiveCardMasks)
        {
            foreach (int front in threeCardMasks)
            {
                int middle = AllCardsMask & ~back & ~front;
                bool isValid = (back & front) == 0
                    && !(ranksByMask[middle] > ranksByMask[back])
                    && !(ranksByMask[front] > ranksByMask[middle]);
                if (isValid && (best.Value < 0 || shouldConsiderArrangement?.Invoke() != false))
                {
                    if (ranksByMask[back].Kind is HandKind.Straight or HandKind.Flush
                        && ranksByMask[middle].Kind == ranksByMask[back].Kind
                        && BuildHand(back, middle, front) is { Special: > SpecialHand.None } specialHand)
                    {
                        return specialHand;
                    }

                    double value = EstimateValue(0, ranksByMask[back])
                        + EstimateValue(1, ranksByMask[middle])
                        + EstimateValue(2, ranksByMask[front]);
                    best = value > best.Value ? (value, back, front) : best;
                }
            }
        }

        return BuildHand(best.Back, AllCardsMask & ~best.Back & ~best.Front, best.Front);

        Hand BuildHand(int back, int middle, int front) => new([.. SelectCards(back), .. SelectCards(middle), .. SelectCards(front)]);

        IEnumerable<Card> SelectCards(int mask) => cards
            .Where((_, index) => (mask >> index & 1) != 0)
            .OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank);
    }

    private static double EstimateValue(int rowIndex, HandRank row)
    {
        int[] percents = beatenPercents[rowIndex];
        int kind = (int)row.Kind;
        double beatenPercent = percents[kind] + (percents[kind + 1] - percents[kind]) * (row.DecidingRank - 1) / 13.5;
        return beatenPercent * (1 + HandComparison.PointsFor(rowIndex, row.Kind));
    }
}
