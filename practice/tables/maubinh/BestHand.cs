using System.Numerics;

namespace Korval.Practice.MauBinh;

/// <summary>Arranges cards as a good player does: it looks at every way to lay them out and takes the one that wins most.</summary>
public static class BestHand
{
    private const int All = (1 << 13) - 1;

    /// <summary>
    /// How many of a hundred hands hold something less in this row than each kind, up to a last entry for all. Counted in hands
    /// that were arranged in this way.
    /// </summary>
    private static readonly int[][] beaten =
    [
        [0, 0, 1, 8, 8, 25, 61, 95, 99, 100],
        [0, 3, 25, 65, 71, 89, 97, 100, 100, 100],
        [0, 76, 99, 99, 100, 100, 100, 100, 100, 100],
    ];

    /// <param name="cards">Thirteen.</param>
    /// <param name="sees">Asked for each way: who is careless misses many. None sees all.</param>
    public static Hand Of(IReadOnlyList<Card> cards, Func<bool>? sees = null)
    {
        if (new Hand(cards) is { Special: >= Special.SixPair } special)
        {
            return special;
        }

        HandRank[] judged = new HandRank[All + 1];
        List<int> fives = [], threes = [];
        Span<Card> row = stackalloc Card[5];
        for (int mask = 0; mask <= All; mask++)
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

                judged[mask] = HandRank.Of(row[..count], onlySets: count == 3, lowestCounts: false);
                (count == 3 ? threes : fives).Add(mask);
            }
        }

        (double Value, int Back, int Front) best = (-1, 0, 0);
        foreach (int back in fives)
        {
            foreach (int front in threes)
            {
                int middle = All & ~back & ~front;
                bool isLegal = (back & front) == 0 && !(judged[middle] > judged[back]) && !(judged[front] > judged[middle]);
                if (isLegal && (best.Value < 0 || sees?.Invoke() != false))
                {
                    if (judged[back].Kind is HandKind.Straight or HandKind.Flush && judged[middle].Kind == judged[back].Kind && Lay(back, middle, front) is { Special: > Special.None } rare)
                    {
                        return rare;
                    }

                    double value = Value(0, judged[back]) + Value(1, judged[middle]) + Value(2, judged[front]);
                    best = value > best.Value ? (value, back, front) : best;
                }
            }
        }

        return Lay(best.Back, All & ~best.Back & ~best.Front, best.Front);

        Hand Lay(int back, int middle, int front) => new([.. Pick(back), .. Pick(middle), .. Pick(front)]);

        IEnumerable<Card> Pick(int mask) => cards.Where((_, card) => (mask >> card & 1) != 0).OrderByDescending(card => card.Rank == 0 ? 13 : card.Rank);
    }

    private static double Value(int place, HandRank row)
    {
        int[] shares = beaten[place];
        int kind = (int)row.Kind;
        double wins = shares[kind] + (shares[kind + 1] - shares[kind]) * (row.Top - 1) / 13.5;
        return wins * (1 + Duel.Worth(place, row.Kind));
    }
}
