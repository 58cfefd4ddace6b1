namespace Korval.Practice.TienLen;

/// <summary>Everything that a hand can play.</summary>
public static class ComboFinder
{
    public static List<Combo> FindAll(IReadOnlyCollection<Card> hand)
    {
        Card[][] ranks = [.. Enumerable.Range(0, 13).Select(height => hand.Where(card => card.RankValue == height).OrderBy(card => card.Suit).ToArray())];
        List<Combo> moves = [];
        for (int height = 0; height <= 12; height++)
        {
            foreach (Card[] some in GetSubsets(ranks[height]))
            {
                moves.Add(new((ComboKind)(some.Length - 1), some));
            }
        }

        for (int height = 0; height <= 9; height++)
        {
            AddSequences(ComboKind.Straight, height, ranks, 1, [], moves);
            AddSequences(ComboKind.ConsecutivePairs, height, ranks, 2, [], moves);
        }

        return moves;
    }

    // Adds one rank after the other, in every choice of suits.
    private static void AddSequences(ComboKind kind, int rankValue, Card[][] cardsByRank, int cardsPerRank, Card[] row, List<Combo> moves)
    {
        if (row.Length >= 3 * cardsPerRank)
        {
            moves.Add(new(kind, row));
        }

        if (rankValue < 12)
        {
            foreach (Card[] next in GetSubsets(cardsByRank[rankValue]).Where(some => some.Length == cardsPerRank))
            {
                AddSequences(kind, rankValue + 1, cardsByRank, cardsPerRank, [.. row, .. next], moves);
            }
        }
    }

    private static IEnumerable<Card[]> GetSubsets(Card[] cards)
    {
        for (int mask = 1; mask < 1 << cards.Length; mask++)
        {
            yield return [.. cards.Where((_, i) => (mask >> i & 1) == 1)];
        }
    }
}
