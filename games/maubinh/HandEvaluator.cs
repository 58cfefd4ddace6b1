namespace Korval.Games.MauBinh;

/// <summary>The name and the score of a row.</summary>
/// <param name="name">The name that players see, such as "Sảnh" for a straight.</param>
/// <param name="score">
/// The higher score wins. It consists of the category, such as a flush, and of the ranks that decide between two rows of the
/// same category. Each rank takes two decimal digits, the most important rank first.
/// </param>
/// <param name="plainScore">
/// The score of a three-card flush or straight if it counts only as three single cards; -1 for all other rows.
/// </param>
internal sealed record BandValue(string name, long score, long plainScore = -1);

/// <summary>Evaluates the rows of the player's hand while they arrange it. The server decides who wins.</summary>
internal static class HandEvaluator
{
    public const string Flush = "Thùng", Straight = "Sảnh", HighCard = "Mậu thầu";
    private const long CategoryWeight = 10_000_000_000;
    private const long FirstRankWeight = 100_000_000, SecondRankWeight = 1_000_000, ThirdRankWeight = 10_000, FourthRankWeight = 100;

    private static int GetRankValue(int card) => card % 13 == 0 ? 13 : card % 13;

    public static BandValue evaluateBand(IReadOnlyCollection<int> cards)
    {
        int[] ranks = [.. cards.Select(GetRankValue).OrderDescending()];

        // Ordered by the number of cards of each rank, and then by rank, highest first.
        (int Rank, int Count)[] rankCounts =
        [
            .. ranks.GroupBy(rank => rank)
                .Select(set => (set.Key, set.Count()))
                .OrderByDescending(set => set.Item2)
                .ThenByDescending(set => set.Key),
        ];
        bool isFlush = cards.Select(card => card / 13).Distinct().Count() == 1;
        bool isStraight = rankCounts.Length == ranks.Length && ranks.Length > 0 && ranks[0] - ranks[^1] == ranks.Length - 1;
        return ranks.Length switch
        {
            5 => EvaluateFiveCards(ranks, rankCounts, isFlush, isStraight),
            3 => EvaluateThreeCards(ranks, rankCounts, isFlush, isStraight),
            _ => new("Lủng", 0),
        };
    }

    private static BandValue EvaluateFiveCards(int[] ranks, (int Rank, int Count)[] rankCounts, bool isFlush, bool isStraight)
    {
        long firstRankScore = rankCounts[0].Rank * FirstRankWeight;
        return rankCounts[0].Count switch
        {
            1 when isFlush && isStraight => new("Thùng phá sảnh", 8 * CategoryWeight + ranks[0]),
            4 => new("Tứ quý", 7 * CategoryWeight + firstRankScore + rankCounts[1].Rank),
            3 when rankCounts.Length == 2 => new("Cù lũ", 6 * CategoryWeight + firstRankScore + rankCounts[1].Rank * SecondRankWeight),
            1 when isFlush => new(Flush, 5 * CategoryWeight + ScoreHighCards(ranks)),
            1 when isStraight => new(Straight, 4 * CategoryWeight + firstRankScore),
            1 when ranks is [13, 4, 3, 2, 1] => new(Straight, 4 * CategoryWeight + 4 * FirstRankWeight), // here the ace is the lowest card
            3 => new("Sám cô", 3 * CategoryWeight + firstRankScore + rankCounts[1].Rank * ThirdRankWeight + rankCounts[2].Rank),
            2 when rankCounts.Length == 3 => new("Thú",
                2 * CategoryWeight + firstRankScore + rankCounts[1].Rank * SecondRankWeight + rankCounts[2].Rank * ThirdRankWeight),
            2 => new("Đôi",
                CategoryWeight + firstRankScore
                    + rankCounts[1].Rank * SecondRankWeight
                    + rankCounts[2].Rank * ThirdRankWeight
                    + rankCounts[3].Rank * FourthRankWeight),
            _ => new(HighCard, ScoreHighCards(ranks)),
        };
    }

    private static long ScoreHighCards(int[] ranks) =>
        ranks[0] * FirstRankWeight + ranks[1] * SecondRankWeight + ranks[2] * ThirdRankWeight + ranks[3] * FourthRankWeight + ranks[4];

    private static BandValue EvaluateThreeCards(int[] ranks, (int Rank, int Count)[] rankCounts, bool isFlush, bool isStraight)
    {
        long plainScore = ranks[0] * FirstRankWeight + ranks[1] * SecondRankWeight + ranks[2] * ThirdRankWeight;
        return rankCounts[0].Count switch
        {
            1 when isFlush => new(Flush,
                5 * CategoryWeight + ranks[0] * ThirdRankWeight + ranks[1] * FourthRankWeight + ranks[2], plainScore),
            1 when isStraight => new(Straight, 4 * CategoryWeight + ranks[0], plainScore),
            3 => new("Sám cô", 3 * CategoryWeight + rankCounts[0].Rank * FirstRankWeight),
            2 => new("Đôi", CategoryWeight + rankCounts[0].Rank * FirstRankWeight + rankCounts[1].Rank * SecondRankWeight),
            _ => new(HighCard, plainScore),
        };
    }

    /// <summary>Returns the first ranks in which two rows of the same name differ, as printed on the cards.</summary>
    public static (string Stronger, string Weaker) FindDecidingRanks(BandValue stronger, BandValue weaker)
    {
        for (long rankWeight = FirstRankWeight; rankWeight > 0; rankWeight /= 100)
        {
            long strongerRank = stronger.score / rankWeight % 100;
            long weakerRank = weaker.score / rankWeight % 100;
            if (strongerRank != weakerRank)
            {
                return (FormatRank(strongerRank), FormatRank(weakerRank));
            }
        }

        return ("", "");

        static string FormatRank(long rank) => rank switch { 13 => "A", 10 => "J", 11 => "Q", 12 => "K", _ => $"{rank + 1}" };
    }
}
