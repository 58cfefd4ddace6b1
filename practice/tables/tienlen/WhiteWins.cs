namespace Korval.Practice.TienLen;

/// <summary>Hands that win as they are dealt.</summary>
public static class WhiteWins
{
    /// <param name="hand">Thirteen cards.</param>
    /// <param name="isFirstMatch">In the first match at a table the low cards have their chance too.</param>
    public static bool IsWhiteWin(IReadOnlyList<Card> hand, bool isFirstMatch)
    {
        int[] counts = new int[13];
        foreach (Card card in hand)
        {
            counts[card.RankValue]++;
        }

        bool dragon = counts[..12].All(count => count >= 1); // 3 to ace
        bool fourTwos = counts[12] == 4;
        bool sixPairs = counts.Sum(count => count / 2) == 6;
        bool lowStart = isFirstMatch && (counts[0] == 4 || (counts[..3].All(count => count >= 2) && hand.Contains(new Card(2))));
        return dragon || fourTwos || sixPairs || MaxConsecutivePairs(counts) >= 5 || lowStart;
    }

    private static int MaxConsecutivePairs(int[] countsByRank)
    {
        int longest = 0, row = 0;
        foreach (int count in countsByRank[..12])
        {
            row = count >= 2 ? row + 1 : 0;
            longest = Math.Max(longest, row);
        }

        return longest;
    }
}
