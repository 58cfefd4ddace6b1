namespace Korval.Games.Phom;

/// <summary>
/// Finds melds, given card codes. A meld is three or four cards of one rank, or at least three consecutive cards of one suit.
/// </summary>
internal static class Melds
{
    /// <summary>Returns the points of a card: 1 for an ace, 13 for a king.</summary>
    public static int PointsOf(int card) => card % 13 + 1;

    private static bool IsMeld(IEnumerable<int> cards)
    {
        int[] sorted = [.. cards.Order()];
        return sorted.Length >= 3 && (sorted.All(card => card % 13 == sorted[0] % 13)
            || (sorted[^1] - sorted[0] == sorted.Length - 1 && sorted[^1] / 13 == sorted[0] / 13));
    }

    /// <summary>Returns the melds that leave the fewest points in the hand. If possible, each eaten card is in a meld of its own.</summary>
    public static int[][] FindBest(IReadOnlyCollection<int> cards, IReadOnlyCollection<int>? eatenCards = null)
    {
        const int MaxCards = 20; // more than any hand has; with even more cards, the search would take too long
        return cards.Count > MaxCards ? [] : FindBestCombination([.. FindAll(cards).Where(meld => meld.Count(IsEaten) <= 1)]);

        int[][] FindBestCombination(int[][] melds)
        {
            if (melds is not [int[] first, .. int[][] others])
            {
                return [];
            }

            int[][] meldsWithoutFirst = FindBestCombination(others);
            int[][] meldsWithFirst = [first, .. FindBestCombination([.. others.Where(other => !other.Any(first.Contains))])];
            return meldsWithFirst.Sum(ValueOf) > meldsWithoutFirst.Sum(ValueOf) ? meldsWithFirst : meldsWithoutFirst;
        }

        int ValueOf(int[] meld) => meld.Sum(card => IsEaten(card) ? 1000 : PointsOf(card));
        bool IsEaten(int card) => eatenCards?.Contains(card) == true;
    }

    private static IEnumerable<int[]> FindAll(IReadOnlyCollection<int> cards)
    {
        foreach (int[] rank in cards.GroupBy(card => card % 13).Select(rank => rank.ToArray()).Where(rank => rank.Length >= 3))
        {
            yield return rank;
            for (int omittedIndex = 0; omittedIndex < 4 && rank.Length == 4; omittedIndex++)
            {
                yield return [.. rank.Where((_, i) => i != omittedIndex)];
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

    /// <summary>Returns the index at which a card can be inserted into a row of melds, or -1 if the card fits none of them.</summary>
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
