namespace Korval.Games.MiniPoker;

/// <summary>Finds the cards that count in a poker hand. The server sends only the name of the hand and its prize.</summary>
internal static class PokerHand
{
    private const int TenRank = 9, CardCount = 5;

    private static int GetRank(int card) => card % 13;

    /// <summary>Returns the indexes of the cards that count: all cards of equal rank or, if there are none, the whole hand.</summary>
    public static int[] FindWinningIndexes(IReadOnlyList<int> cards)
    {
        int[] equalRankIndexes = [.. Enumerable.Range(0, cards.Count).Where(i => cards.Count(card => GetRank(card) == GetRank(cards[i])) > 1)];
        return equalRankIndexes.Length > 0 ? equalRankIndexes : [.. Enumerable.Range(0, cards.Count)];
    }

    /// <summary>Whether the last card can still complete a valuable hand. Called when four cards are visible.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> cards)
    {
        int rankCount = cards.Select(GetRank).Distinct().Count();
        return cards.Count == CardCount - 1 && (rankCount <= 2 || cards.All(card => card / 13 == cards[0] / 13));
    }

    /// <summary>Returns the ten to the ace of one suit, which the reels show before the first spin.</summary>
    public static int[] MakeRoyalFlush(int suit) => [.. Enumerable.Range(TenRank, 4).Append(0).Select(rank => suit * 13 + rank)];
}
