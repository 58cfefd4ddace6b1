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
    private const long Category = 10_000_000_000, First = 100_000_000, Second = 1_000_000, Third = 10_000, Fourth = 100;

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
            5 => Five(ranks, sets, isFlush, isRun),
            3 => Three(ranks, sets, isFlush, isRun),
            _ => new("Lủng", 0),
        };
    }

    private static BandValue Five(int[] ranks, (int Rank, int Count)[] sets, bool isFlush, bool isRun)
    {
        long best = sets[0].Rank * First;
        return sets[0].Count switch
        {
            1 when isFlush && isRun => new("Thùng phá sảnh", 8 * Category + ranks[0]),
            4 => new("Tứ quý", 7 * Category + best + sets[1].Rank),
            3 when sets.Length == 2 => new("Cù lũ", 6 * Category + best + sets[1].Rank * Second),
            1 when isFlush => new(Flush, 5 * Category + HighCards(ranks)),
            1 when isRun => new(Straight, 4 * Category + best),
            1 when ranks is [13, 4, 3, 2, 1] => new(Straight, 4 * Category + 4 * First), // the ace counts as the lowest
            3 => new("Sám cô", 3 * Category + best + sets[1].Rank * Third + sets[2].Rank),
            2 when sets.Length == 3 => new("Thú", 2 * Category + best + sets[1].Rank * Second + sets[2].Rank * Third),
            2 => new("Đôi", Category + best + sets[1].Rank * Second + sets[2].Rank * Third + sets[3].Rank * Fourth),
            _ => new(HighCard, HighCards(ranks)),
        };
    }

    private static long HighCards(int[] ranks) => ranks[0] * First + ranks[1] * Second + ranks[2] * Third + ranks[3] * Fourth + ranks[4];

    private static BandValue Three(int[] ranks, (int Rank, int Count)[] sets, bool isFlush, bool isRun)
    {
        long plain = ranks[0] * First + ranks[1] * Second + ranks[2] * Third;
        return sets[0].Count switch
        {
            1 when isFlush => new(Flush, 5 * Category + ranks[0] * Third + ranks[1] * Fourth + ranks[2], plain),
            1 when isRun => new(Straight, 4 * Category + ranks[0], plain),
            3 => new("Sám cô", 3 * Category + sets[0].Rank * First),
            2 => new("Đôi", Category + sets[0].Rank * First + sets[1].Rank * Second),
            _ => new(HighCard, plain),
        };
    }

    /// <summary>The first card by which one row beats another of the same name: the ranks of both, as cards show them.</summary>
    public static (string Stronger, string Weaker) Decider(BandValue stronger, BandValue weaker)
    {
        for (long place = First; place > 0; place /= 100)
        {
            (long high, long low) = (stronger.score / place % 100, weaker.score / place % 100);
            if (high != low)
            {
                return (Label(high), Label(low));
            }
        }

        return ("", "");

        static string Label(long rank) => rank switch { 13 => "A", 10 => "J", 11 => "Q", 12 => "K", _ => $"{rank + 1}" };
    }
}
