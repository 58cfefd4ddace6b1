namespace Korval.Games.MiniPoker;

/// <summary>What five cards are together: the server tells how much it is worth, not which of them count.</summary>
internal static class PokerHand
{
    private const int TenRank = 9, CardCount = 5;

    private static int GetRank(int card) => card % 13;

    /// <summary>The places of the cards that make the hand; without pairs it takes all of them.</summary>
    public static int[] FindWinningIndexes(IReadOnlyList<int> cards)
    {
        int[] equal = [.. Enumerable.Range(0, cards.Count).Where(i => cards.Count(card => GetRank(card) == GetRank(cards[i])) > 1)];
        return equal.Length > 0 ? equal : [.. Enumerable.Range(0, cards.Count)];
    }

    /// <summary>The last card can make something great of those that lie there.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> cards)
    {
        int ranks = cards.Select(GetRank).Distinct().Count();
        return cards.Count == CardCount - 1 && (ranks <= 2 || cards.All(card => card / 13 == cards[0] / 13));
    }

    /// <summary>Ten to ace of one suit, as it lies there before the first turn.</summary>
    public static int[] MakeRoyalFlush(int suit) => [.. Enumerable.Range(TenRank, 4).Append(0).Select(rank => suit * 13 + rank)];
}
