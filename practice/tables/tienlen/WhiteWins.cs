namespace Korval.Practice.TienLen;

/// <summary>Recognises white wins: hands that win as soon as they are dealt.</summary>
public static class WhiteWins
{
    /// <param name="hand">Thirteen cards.</param>
    /// <param name="isFirstMatch">True in the first match and if the previous winner has left. Some hands with low cards then also win.</param>
    public static bool IsWhiteWin(IReadOnlyList<Card> hand, bool isFirstMatch)
    {
        int[] counts = new int[13];
        foreach (Card card in hand)
        {
            counts[card.RankValue]++;
        }

        bool hasAllRanks = counts[..12].All(count => count >= 1); // all ranks from 3 to ace
        bool hasFourTwos = counts[12] == 4;
        bool hasSixPairs = counts.Sum(count => count / 2) == 6;
        bool hasFiveConsecutivePairs = GetMaxConsecutivePairs(counts) >= 5;
        if (hasAllRanks || hasFourTwos || hasSixPairs || hasFiveConsecutivePairs)
        {
            return true;
        }

        bool hasFourThrees = counts[0] == 4;
        bool hasThreeLowestPairs = counts[..3].All(count => count >= 2) && hand.Contains(new Card(2)); // Card(2) is the 3♠
        return isFirstMatch && (hasFourThrees || hasThreeLowestPairs);
    }

    private static int GetMaxConsecutivePairs(int[] countsByRank)
    {
        int longestRun = 0, currentRun = 0;
        foreach (int count in countsByRank[..12])
        {
            currentRun = count >= 2 ? currentRun + 1 : 0;
            longestRun = Math.Max(longestRun, currentRun);
        }

        return longestRun;
    }
}
