namespace Korval.Games.Phom;

/// <summary>Melds among cards by their codes: three or four of one rank, or three and more that follow each other in a suit.</summary>
internal static class Melds
{
    /// <summary>1 for the ace, 13 for the king.</summary>
    public static int PointsOf(int card) => card % 13 + 1;

    public static bool IsMeld(IEnumerable<int> cards)
    {
        int[] sorted = [.. cards.Order()];
        return sorted.Length >= 3 && (sorted.All(card => card % 13 == sorted[0] % 13)
            || (sorted[^1] - sorted[0] == sorted.Length - 1 && sorted[^1] / 13 == sorted[0] / 13));
    }

    /// <summary>The melds that leave the fewest points. Each eaten card has one of its own, as far as that can be.</summary>
    public static int[][] FindBest(IReadOnlyCollection<int> cards, IReadOnlyCollection<int>? eaten = null)
    {
        const int Most = 20; // more than anybody ever has: the ways to split them soon are too many to try
        return cards.Count > Most ? [] : SelectMelds([.. FindAll(cards).Where(meld => meld.Count(IsEaten) <= 1)]);

        int[][] SelectMelds(int[][] melds)
        {
            if (melds is not [int[] first, .. int[][] others])
            {
                return [];
            }

            int[][] without = SelectMelds(others), with = [first, .. SelectMelds([.. others.Where(other => !other.Any(first.Contains))])];
            return with.Sum(ValueOf) > without.Sum(ValueOf) ? with : without;
        }

        int ValueOf(int[] meld) => meld.Sum(card => IsEaten(card) ? 1000 : PointsOf(card));
        bool IsEaten(int card) => eaten?.Contains(card) == true;
    }

    private static IEnumerable<int[]> FindAll(IReadOnlyCollection<int> cards)
    {
        foreach (int[] rank in cards.GroupBy(card => card % 13).Select(rank => rank.ToArray()).Where(rank => rank.Length >= 3))
        {
            yield return rank;
            for (int one = 0; one < 4 && rank.Length == 4; one++)
            {
                yield return [.. rank.Where((_, i) => i != one)];
            }
        }

        foreach (int first in cards)
        {
            for (int last = first + 1; last / 13 == first / 13 && cards.Contains(last); last++)
            {
                if (last - first >= 2)
                {
                    yield return [.. Enumerable.Range(first, last - first + 1)];
                }
            }
        }
    }

    /// <summary>Where a card joins one of the melds that lie in a row, or -1.</summary>
    public static int FindInsertIndex(int card, IReadOnlyList<int> row)
    {
        for (int start = 0; start + 3 <= row.Count; start++)
        {
            for (int end = row.Count; end >= start + 3; end--)
            {
                int[] meld = [.. row.Take(start..end)];
                if (IsMeld(meld) && IsMeld([.. meld, card]))
                {
                    return card < meld[0] && card % 13 != meld[0] % 13 ? start : end;
                }
            }
        }

        return -1;
    }
}
