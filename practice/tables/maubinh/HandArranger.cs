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

    /// <summary>A division of the cards into rows. Each mask has a bit for each card that belongs to the row.</summary>
    private readonly record struct RowMasks(int Back, int Front)
    {
        public int Middle => AllCardsMask & ~Back & ~Front;
    }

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

        HandRank[] ranksByMask = [.. Enumerable.Range(0, AllCardsMask + 1).Select(mask => RankRow(cards, mask))];
        (RowMasks Rows, double Value)? best = null;
        foreach (RowMasks rows in FindValidRows(ranksByMask))
        {
            if (best != null && shouldConsiderArrangement?.Invoke() == false)
            {
                continue;
            }

            HandRank back = ranksByMask[rows.Back], middle = ranksByMask[rows.Middle];
            if (back.Kind is HandKind.Straight or HandKind.Flush
                && middle.Kind == back.Kind
                && BuildHand(cards, rows) is { Special: > SpecialHand.None } specialHand)
            {
                return specialHand;
            }

            double value = EstimateValue(0, back) + EstimateValue(1, middle) + EstimateValue(2, ranksByMask[rows.Front]);
            if (best == null || value > best.Value.Value)
            {
                best = (rows, value);
            }
        }

        return BuildHand(cards, best!.Value.Rows);
    }

    // Only rows of three or five cards have a rank.
    private static HandRank RankRow(IReadOnlyList<Card> cards, int mask) => BitOperations.PopCount((uint)mask) is 3 or 5
        ? HandRank.Of([.. SelectCards(cards, mask)], StraightRules.NoLowStraightFlush)
        : default;

    private static IEnumerable<Card> SelectCards(IReadOnlyList<Card> cards, int mask) =>
        cards.Where((_, index) => (mask >> index & 1) != 0);

    // Returns all divisions in which no row is stronger than the row behind it.
    private static IEnumerable<RowMasks> FindValidRows(HandRank[] ranksByMask)
    {
        int[] frontMasks = FindMasks(cardCount: 3);
        return FindMasks(cardCount: 5)
            .SelectMany(back => frontMasks.Where(front => (back & front) == 0).Select(front => new RowMasks(back, front)))
            .Where(rows => !(ranksByMask[rows.Middle] > ranksByMask[rows.Back]) && !(ranksByMask[rows.Front] > ranksByMask[rows.Middle]));
    }

    private static int[] FindMasks(int cardCount) =>
        [.. Enumerable.Range(0, AllCardsMask + 1).Where(mask => BitOperations.PopCount((uint)mask) == cardCount)];

    private static Hand BuildHand(IReadOnlyList<Card> cards, RowMasks rows) => new(
        ((int[])[rows.Back, rows.Middle, rows.Front])
            .SelectMany(mask => SelectCards(cards, mask).OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank)));

    private static double EstimateValue(int rowIndex, HandRank row)
    {
        int[] percents = beatenPercents[rowIndex];
        int kind = (int)row.Kind;
        double beatenPercent = percents[kind] + (percents[kind + 1] - percents[kind]) * (row.DecidingRank - 1) / 13.5;
        return beatenPercent * (1 + HandComparison.PointsFor(rowIndex, row.Kind));
    }
}
