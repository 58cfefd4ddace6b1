namespace Korval.Games.MauBinh;

/// <summary>What a row of cards is worth.</summary>
/// <param name="name">What it is called.</param>
/// <param name="score">
/// The higher the stronger. Below the category stand the ranks that decide, the first at the hundred millions, each next one
/// two digits lower.
/// </param>
/// <param name="plainScore">What three cards are worth when their flush or straight does not count; -1 for all others.</param>
internal sealed record BandValue(string name, long score, long plainScore = -1);

/// <summary>Names the rows of the own hand while they are arranged. Who wins is the server's business.</summary>
internal static class HandEvaluator
{
    public const string Flush = "Thùng", Straight = "Sảnh", HighCard = "Mậu thầu";
    private const long CategoryWeight = 10_000_000_000, FirstRankWeight = 100_000_000, SecondRankWeight = 1_000_000, ThirdRankWeight = 10_000, FourthRankWeight = 100;

    private static int RankValue(int card) => card % 13 == 0 ? 13 : card % 13;

    public static BandValue evaluateBand(IReadOnlyCollection<int> cards)
    {
        int[] ranks = [.. cards.Select(RankValue).OrderDescending()];

        // What there is most of comes first, and of that the highest.
        (int Rank, int Count)[] sets = [.. ranks.GroupBy(rank => rank).Select(set => (set.Key, set.Count())).OrderByDescending(set => set.Item2).ThenByDescending(set => set.Key)];
        bool isFlush = cards.Select(card => card / 13).Distinct().Count() == 1;
        bool isRun = sets.Length == ranks.Length && ranks.Length > 0 && ranks[0] - ranks[^1] == ranks.Length - 1;
        return ranks.Length switch
        {
            5 => EvaluateFiveCards(ranks, sets, isFlush, isRun),
            3 => EvaluateThreeCards(ranks, sets, isFlush, isRun),
            _ => new("Lủng", 0),
        };
    }

    private static BandValue EvaluateFiveCards(int[] ranks, (int Rank, int Count)[] sets, bool isFlush, bool isStraight)
    {
        long best = sets[0].Rank * FirstRankWeight;
        return sets[0].Count switch
        {
            1 when isFlush && isStraight => new("Thùng phá sảnh", 8 * CategoryWeight + ranks[0]),
            4 => new("Tứ quý", 7 * CategoryWeight + best + sets[1].Rank),
            3 when sets.Length == 2 => new("Cù lũ", 6 * CategoryWeight + best + sets[1].Rank * SecondRankWeight),
            1 when isFlush => new(Flush, 5 * CategoryWeight + ScoreHighCards(ranks)),
            1 when isStraight => new(Straight, 4 * CategoryWeight + best),
            1 when ranks is [13, 4, 3, 2, 1] => new(Straight, 4 * CategoryWeight + 4 * FirstRankWeight), // the ace counts as the lowest
            3 => new("Sám cô", 3 * CategoryWeight + best + sets[1].Rank * ThirdRankWeight + sets[2].Rank),
            2 when sets.Length == 3 => new("Thú", 2 * CategoryWeight + best + sets[1].Rank * SecondRankWeight + sets[2].Rank * ThirdRankWeight),
            2 => new("Đôi", CategoryWeight + best + sets[1].Rank * SecondRankWeight + sets[2].Rank * ThirdRankWeight + sets[3].Rank * FourthRankWeight),
            _ => new(HighCard, ScoreHighCards(ranks)),
        };
    }

    private static long ScoreHighCards(int[] ranks) => ranks[0] * FirstRankWeight + ranks[1] * SecondRankWeight + ranks[2] * ThirdRankWeight + ranks[3] * FourthRankWeight + ranks[4];

    private static BandValue EvaluateThreeCards(int[] ranks, (int Rank, int Count)[] sets, bool isFlush, bool isStraight)
    {
        long plain = ranks[0] * FirstRankWeight + ranks[1] * SecondRankWeight + ranks[2] * ThirdRankWeight;
        return sets[0].Count switch
        {
            1 when isFlush => new(Flush, 5 * CategoryWeight + ranks[0] * ThirdRankWeight + ranks[1] * FourthRankWeight + ranks[2], plain),
            1 when isStraight => new(Straight, 4 * CategoryWeight + ranks[0], plain),
            3 => new("Sám cô", 3 * CategoryWeight + sets[0].Rank * FirstRankWeight),
            2 => new("Đôi", CategoryWeight + sets[0].Rank * FirstRankWeight + sets[1].Rank * SecondRankWeight),
            _ => new(HighCard, plain),
        };
    }

    /// <summary>The first card by which one row beats another of the same name: the ranks of both, as cards show them.</summary>
    public static (string Stronger, string Weaker) FindDecidingRanks(BandValue stronger, BandValue weaker)
    {
        for (long place = FirstRankWeight; place > 0; place /= 100)
        {
            (long high, long low) = (stronger.score / place % 100, weaker.score / place % 100);
            if (high != low)
            {
                return (FormatRank(high), FormatRank(low));
            }
        }

        return ("", "");

        static string FormatRank(long rank) => rank switch { 13 => "A", 10 => "J", 11 => "Q", 12 => "K", _ => $"{rank + 1}" };
    }
}
