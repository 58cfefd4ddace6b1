using System.Numerics;

namespace Korval.Practice.MauBinh;

/// <summary>Arranges cards as a good player does: it looks at every way to lay them out and takes the one that wins most.</summary>
public static class HandArranger
{
    private const int AllCardsMask = (1 << 13) - 1;

    /// <summary>
    /// How many of a hundred hands hold something less in this row than each kind, up to a last entry for all. Counted in hands
    /// that were arranged in this way.
    /// </summary>
    private static readonly int[][] beatenPercents =
    [
        [0, 0, 1, 8, 8, 25, 61, 95, 99, 100],
        [0, 3, 25, 65, 71, 89, 97, 100, 100, 100],
        [0, 76, 99, 99, 100, 100, 100, 100, 100, 100],
    ];

    /// <param name="cards">Thirteen.</param>
    /// <param name="shouldConsider">Asked for each way: who is careless misses many. None sees all.</param>
    public static Hand Arrange(IReadOnlyList<Card> cards, Func<bool>? shouldConsider = null)
    {
        if (new Hand(cards) is { Special: >= SpecialHand.SixPair } special)
        {
            return special;
        }

        HandRank[] judged = new HandRank[AllCardsMask + 1];
        List<int> fives = [], threes = [];
        Span<Card> row = stackalloc Card[5];
        for (int mask = 0; mask <= AllCardsMask; mask++)
        {
            int count = BitOperations.PopCount((uint)mask);
            if (count is 3 or 5)
            {
                int filled = 0;
                for (int card = 0; card < cards.Count; card++)
                {
                    if ((mask >> card & 1) != 0)
                    {
                        row[filled++] = cards[card];
                    }
                }

                judged[mask] = HandRank.Of(row[..count], ignoresStraightsAndFlushes: count == 3, countsLowStraightFlush: false);
                (count == 3 ? threes : fives).Add(mask);
            }
        }

        (double Value, int Back, int Front) best = (-1, 0, 0);
        foreach (int back in fives)
        {
            foreach (int front in threes)
            {
                int middle = AllCardsMask & ~back & ~front;
                bool isLegal = (back & front) == 0 && !(judged[middle] > judged[back]) && !(judged[front] > judged[middle]);
                if (isLegal && (best.Value < 0 || shouldConsider?.Invoke() != false))
                {
                    if (judged[back].Kind is HandKind.Straight or HandKind.Flush && judged[middle].Kind == judged[back].Kind && BuildHand(back, middle, front) is { Special: > SpecialHand.None } rare)
                    {
                        return rare;
                    }

                    double value = EstimateValue(0, judged[back]) + EstimateValue(1, judged[middle]) + EstimateValue(2, judged[front]);
                    best = value > best.Value ? (value, back, front) : best;
                }
            }
        }

        return BuildHand(best.Back, AllCardsMask & ~best.Back & ~best.Front, best.Front);

        Hand BuildHand(int back, int middle, int front) => new([.. SelectCards(back), .. SelectCards(middle), .. SelectCards(front)]);

        IEnumerable<Card> SelectCards(int mask) => cards.Where((_, card) => (mask >> card & 1) != 0).OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank);
    }

    private static double EstimateValue(int rowIndex, HandRank row)
    {
        int[] shares = beatenPercents[rowIndex];
        int kind = (int)row.Kind;
        double wins = shares[kind] + (shares[kind + 1] - shares[kind]) * (row.DecidingRank - 1) / 13.5;
        return wins * (1 + HandComparison.PointsFor(rowIndex, row.Kind));
    }
}
