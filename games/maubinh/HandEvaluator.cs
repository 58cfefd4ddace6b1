namespace Korval.Games.MauBinh;

/// <summary>The name and the score of a row.</summary>
/// <param name="name">The name that players see, such as "Sảnh" for a straight.</param>
/// <param name="score">
/// The higher score wins. It consists of the kind, such as a flush, and of up to five ranks that decide between two rows of the same
/// kind. Each rank takes two decimal digits, the most important rank first.
/// </param>
/// <param name="plainScore">
/// The score of a three-card flush or straight if it counts only as three single cards; -1 for all other rows.
/// </param>
internal sealed record BandValue(string name, long score, long plainScore = -1);

/// <summary>Evaluates the rows of the player's hand while they arrange it. The server decides who wins.</summary>
internal static class HandEvaluator
{
    private enum Kind { HighCard, Pair, TwoPairs, Triple, Straight, Flush, FullHouse, FourOfAKind, StraightFlush }

    private static readonly string[] names = ["Mậu thầu", "Đôi", "Thú", "Sám cô", "Sảnh", "Thùng", "Cù lũ", "Tứ quý", "Thùng phá sảnh"];

    private const int Ace = 13; // the highest rank; a two has rank 1

    private static int GetRank(int card) => card % 13 == 0 ? Ace : card % 13;

    public static BandValue evaluateBand(IReadOnlyCollection<int> cards)
    {
        if (cards.Count is not (3 or 5))
        {
            return new("Lủng", 0);
        }

        // The different ranks: first those that occur more often, then the higher ones.
        IGrouping<int, int>[] sets = [.. cards.GroupBy(GetRank).OrderByDescending(set => set.Count()).ThenByDescending(set => set.Key)];
        int[] ranks = [.. sets.Select(set => set.Key)];
        bool isFlush = cards.Select(card => card / 13).Distinct().Count() == 1;
        bool isStraight = ranks.Length == cards.Count && ranks[0] - ranks[^1] == ranks.Length - 1;
        return sets[0].Count() switch
        {
            // A flush or straight of three cards loses to every one of five cards.
            1 when isFlush && cards.Count == 3 => WithPlainScore(Create(Kind.Flush, [0, 0, .. ranks])),
            1 when isStraight && cards.Count == 3 => WithPlainScore(Create(Kind.Straight, 0, 0, 0, 0, ranks[0])),
            1 when isFlush && isStraight => Create(Kind.StraightFlush, 0, 0, 0, 0, ranks[0]),
            1 when isFlush => Create(Kind.Flush, ranks),
            1 when isStraight => Create(Kind.Straight, ranks[0]),
            1 when ranks is [Ace, 4, 3, 2, 1] => Create(Kind.Straight, 4), // here the ace is the lowest card
            1 => Create(Kind.HighCard, ranks),
            2 when ranks.Length == 3 => Create(Kind.TwoPairs, ranks),
            2 => Create(Kind.Pair, ranks),
            3 when ranks.Length == 1 => Create(Kind.Triple, ranks),
            3 when ranks.Length == 2 => Create(Kind.FullHouse, ranks),
            3 => Create(Kind.Triple, ranks[0], 0, ranks[1], 0, ranks[2]),
            _ => Create(Kind.FourOfAKind, ranks[0], 0, 0, 0, ranks[1]),
        };

        BandValue WithPlainScore(BandValue value) => value with { plainScore = Create(Kind.HighCard, ranks).score };
    }

    private static BandValue Create(Kind kind, params int[] ranks)
    {
        long score = (long)kind;
        for (int i = 0; i < 5; i++)
        {
            score = 100 * score + ranks.ElementAtOrDefault(i);
        }

        return new(names[(int)kind], score);
    }

    /// <summary>Returns the value of a three-card flush or straight that counts only as three single cards.</summary>
    public static BandValue ToHighCard(BandValue value) => new(names[(int)Kind.HighCard], value.plainScore);

    /// <summary>Returns the first ranks in which two rows of the same name differ, as printed on the cards.</summary>
    public static (string Stronger, string Weaker) FindDecidingRanks(BandValue stronger, BandValue weaker)
    {
        for (long rankWeight = 100_000_000; rankWeight > 0; rankWeight /= 100)
        {
            long strongerRank = stronger.score / rankWeight % 100;
            long weakerRank = weaker.score / rankWeight % 100;
            if (strongerRank != weakerRank)
            {
                return (FormatRank(strongerRank), FormatRank(weakerRank));
            }
        }

        return ("", "");

        static string FormatRank(long rank) => rank switch { Ace => "A", 10 => "J", 11 => "Q", 12 => "K", _ => $"{rank + 1}" };
    }
}
