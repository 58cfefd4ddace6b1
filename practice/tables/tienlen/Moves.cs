/*
 * Lists every combo in a hand, described by Shape and Height. Of sorts the cards into ranks, adds
 * all suit choices within each rank, and Grow then extends straights and rows of pairs
 * recursively. Player calls it once for the dealt cards and later filters the result by bit mask,
 * so a combo missing here can never be planned or played.
 */
namespace Korval.Practice.TienLen;

/// <summary>Everything that a hand can play.</summary>
public static class Moves
{
    public static List<Combo> Of(IReadOnlyCollection<Card> hand)
    {
        Card[][] ranks = [.. Enumerable.Range(0, 13).Select(height => hand.Where(card => card.Height == height).OrderBy(card => card.Suit).ToArray())];
        List<Combo> moves = [];
        for (int height = 0; height <= 12; height++)
        {
            foreach (Card[] some in Subsets(ranks[height]))
            {
                moves.Add(new((Shape)(some.Length - 1), some));
            }
        }

        for (int height = 0; height <= 9; height++)
        {
            Grow(Shape.Straight, height, ranks, 1, [], moves);
            Grow(Shape.PairRow, height, ranks, 2, [], moves);
        }

        return moves;
    }

    // Adds one rank after the other, in every choice of suits.
    private static void Grow(Shape shape, int height, Card[][] ranks, int each, Card[] row, List<Combo> moves)
    {
        if (row.Length >= 3 * each)
        {
            moves.Add(new(shape, row));
        }

        // Height 12 is never added to a row. A rank with too few cards gives no subsets of the
        // right size, which also ends the recursion.
        if (height < 12)
        {
            foreach (Card[] next in Subsets(ranks[height]).Where(some => some.Length == each))
            {
                Grow(shape, height + 1, ranks, each, [.. row, .. next], moves);
            }
        }
    }

    private static IEnumerable<Card[]> Subsets(Card[] cards)
    {
        // Each bit of the mask selects one card. Starting at 1 leaves out the empty set, so three
        // cards give masks 1 to 7.
        for (int mask = 1; mask < 1 << cards.Length; mask++)
        {
            yield return [.. cards.Where((_, i) => (mask >> i & 1) == 1)];
        }
    }
}
