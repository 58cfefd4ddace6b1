namespace Korval.Games.MiniPoker;

/// <summary>What five cards are together: the server tells how much it is worth, not which of them count.</summary>
internal static class Hand
{
    private const int Ten = 9, Size = 5;

    private static int Rank(int card) => card % 13;

    /// <summary>The places of the cards that make the hand; without pairs it takes all of them.</summary>
    public static int[] Winning(IReadOnlyList<int> cards)
    {
        int[] equal = [.. Enumerable.Range(0, cards.Count).Where(i => cards.Count(card => Rank(card) == Rank(cards[i])) > 1)];
        return equal.Length > 0 ? equal : [.. Enumerable.Range(0, cards.Count)];
    }

    /// <summary>The last card can make something great of those that lie there.</summary>
    public static bool IsPromising(IReadOnlyList<int> cards)
    {
        int ranks = cards.Select(Rank).Distinct().Count();
        return cards.Count == Size - 1 && (ranks <= 2 || cards.All(card => card / 13 == cards[0] / 13));
    }

    /// <summary>Ten to ace of one suit, as it lies there before the first turn.</summary>
    public static int[] Royal(int suit) => [.. Enumerable.Range(Ten, 4).Append(0).Select(rank => suit * 13 + rank)];
}
