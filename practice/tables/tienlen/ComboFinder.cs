/*
 * Lists every combo that a hand contains, whether or not it could be played now. FindAll groups
 * the cards by rank, adds each non-empty choice of suits within a rank, then lets AddSequences
 * grow straights and consecutive pairs. Match relies on it to see whether a player who has passed
 * still holds a long enough run of pairs.
 */
namespace Korval.Practice.TienLen;

/// <summary>Finds all combos in a hand.</summary>
public static class ComboFinder
{
    public static List<Combo> FindAll(IReadOnlyCollection<Card> hand)
    {
        Card[][] cardsByRank =
        [
            .. Enumerable.Range(0, 13)
                .Select(rankValue => hand.Where(card => card.RankValue == rankValue).OrderBy(card => card.Suit).ToArray()),
        ];
        List<Combo> combos = [];
        for (int rankValue = 0; rankValue <= 12; rankValue++)
        {
            foreach (Card[] subset in GetSubsets(cardsByRank[rankValue]))
            {
                // The cast needs the first four ComboKind values to stand for one, two, three and
                // four cards of equal rank, in that order.
                combos.Add(new((ComboKind)(subset.Length - 1), subset));
            }
        }

        // Rank 9 is the last possible start: 9, 10 and 11 make three ranks, and rank 12, the two,
        // never joins a sequence.
        for (int rankValue = 0; rankValue <= 9; rankValue++)
        {
            AddSequences(ComboKind.Straight, rankValue, cardsByRank, 1, [], combos);
            AddSequences(ComboKind.ConsecutivePairs, rankValue, cardsByRank, 2, [], combos);
        }

        return combos;
    }

    // Extends a sequence rank by rank, with every possible choice of suits, and adds each one that is long enough.
    private static void AddSequences(
        ComboKind kind, int rankValue, Card[][] cardsByRank, int cardsPerRank, Card[] sequence, List<Combo> combos)
    {
        // No return here, so a run of five ranks also yields its first three and first four.
        if (sequence.Length >= 3 * cardsPerRank)
        {
            combos.Add(new(kind, sequence));
        }

        if (rankValue < 12)
        {
            foreach (Card[] nextCards in GetSubsets(cardsByRank[rankValue]).Where(subset => subset.Length == cardsPerRank))
            {
                AddSequences(kind, rankValue + 1, cardsByRank, cardsPerRank, [.. sequence, .. nextCards], combos);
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
