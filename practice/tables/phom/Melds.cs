namespace Korval.Practice.Phom;

/// <summary>Cards sorted into melds and what is left over.</summary>
public sealed record Split(IReadOnlyList<Card[]> Melds, Card[] Rest)
{
    public int Points => Rest.Sum(card => card.Points);

    /// <summary>As a player holds them: melds first, the rest from low to high.</summary>
    public IEnumerable<Card> InOrder => [.. Melds.SelectMany(meld => meld), .. Rest.OrderBy(card => card.Rank)];
}

/// <summary>Three or four cards of one rank, or at least three that follow each other in one suit; the ace is the lowest.</summary>
public static class Melds
{
    extension(Card card)
    {
        /// <summary>What it costs to be left with it: 1 for the ace, 13 for the king.</summary>
        public int Points => card.Rank + 1;
    }

    public static bool IsMeld(IEnumerable<Card> cards)
    {
        Card[] sorted = [.. cards.OrderBy(card => card.Rank)];
        return sorted.Length >= 3
            && (sorted.All(card => card.Rank == sorted[0].Rank) || sorted.Index().All(row => row.Item.Suit == sorted[0].Suit && row.Item.Rank == sorted[0].Rank + row.Index));
    }

    /// <summary>The melds that leave the fewest points.</summary>
    /// <param name="hand">Cards that may go into melds.</param>
    /// <param name="eaten">Cards that must: each into a meld of its own.</param>
    /// <returns>None if an eaten card finds no meld.</returns>
    public static Split? Best(IReadOnlyCollection<Card> hand, IReadOnlyCollection<Card> eaten)
    {
        Card[] cards = [.. eaten, .. hand.OrderBy(card => card.Code)];
        int mustGo = (1 << eaten.Count) - 1;
        int[] melds = [.. MeldsIn(cards).Where(meld => int.PopCount(meld & mustGo) <= 1)];
        (int Points, int[] Chosen)? best = Choose((1 << cards.Length) - 1);
        return best is { } split
            ? new([.. split.Chosen.Select(Of)], Of((1 << cards.Length) - 1 & ~split.Chosen.Sum()))
            : null;

        // The lowest card that is still there goes into one of its melds, or is left over.
        (int, int[])? Choose(int left)
        {
            if (left == 0)
            {
                return (0, []);
            }

            int card = left & -left;
            (int Points, int[] Chosen)? best = null;
            if ((card & mustGo) == 0 && Choose(left & ~card) is { } without)
            {
                best = (without.Item1 + cards[int.TrailingZeroCount(card)].Points, without.Item2);
            }

            foreach (int meld in melds)
            {
                if ((meld & card) != 0 && (meld & ~left) == 0 && Choose(left & ~meld) is { } with && (best == null || with.Item1 < best.Value.Points))
                {
                    best = (with.Item1, [meld, .. with.Item2]);
                }
            }

            return best;
        }

        Card[] Of(int bits) => [.. cards.Where((_, i) => (bits >> i & 1) == 1).OrderBy(card => card.Rank).ThenBy(card => card.Suit)];
    }

    // Each as the bits of its cards.
    private static IEnumerable<int> MeldsIn(Card[] cards)
    {
        foreach (IGrouping<int, int> rank in Enumerable.Range(0, cards.Length).GroupBy(i => cards[i].Rank, i => 1 << i))
        {
            int all = rank.Sum();
            if (rank.Count() >= 3)
            {
                yield return all;
            }

            if (rank.Count() == 4)
            {
                foreach (int one in rank)
                {
                    yield return all & ~one;
                }
            }
        }

        Dictionary<Card, int> bits = cards.Index().ToDictionary(row => row.Item, row => 1 << row.Index);
        foreach (Card first in cards)
        {
            int row = 0;
            for (int length = 1; first.Rank + length <= 13 && bits.TryGetValue(new(first.Code + length - 1), out int next); length++)
            {
                row |= next;
                if (length >= 3)
                {
                    yield return row;
                }
            }
        }
    }
}
