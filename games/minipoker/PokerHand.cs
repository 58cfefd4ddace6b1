namespace Korval.Games.MiniPoker;

/// <summary>Finds the cards that form a poker hand, such as the two cards of a pair. The server sends only the name of the hand.</summary>
internal static class PokerHand
{
    private const int RankOfTen = 9, CardCount = 5;

    private static int GetRank(int card) => card % 13;

    /// <summary>Returns the indexes of the cards that form the hand: all cards of equal rank or, if there are none, all five cards.</summary>
    public static int[] FindWinningIndexes(IReadOnlyList<int> cards)
    {
        int[] equalRankIndexes =
        [
            .. Enumerable.Range(0, cards.Count).Where(i => cards.Count(card => GetRank(card) == GetRank(cards[i])) > 1),
        ];
        return equalRankIndexes.Length > 0 ? equalRankIndexes : [.. Enumerable.Range(0, cards.Count)];
    }

    /// <summary>Whether the last card can still complete a valuable hand. Called with the cards of the first reels.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> cards)
    {
        int rankCount = cards.Select(GetRank).Distinct().Count();
        return cards.Count == CardCount - 1 && (rankCount <= 2 || cards.All(card => card / 13 == cards[0] / 13));
    }

    /// <summary>Returns a royal flush: the ten to the ace of one suit. The reels show it before the first spin.</summary>
    public static int[] MakeRoyalFlush(int suit) => [.. Enumerable.Range(RankOfTen, 4).Append(0).Select(rank => suit * 13 + rank)];
}
