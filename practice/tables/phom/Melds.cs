namespace Korval.Practice.Phom;

/// <summary>Cards sorted into melds and what is left over.</summary>
public sealed record MeldSplit(IReadOnlyList<Card[]> Melds, Card[] UnmeldedCards)
{
    public int Points => UnmeldedCards.Sum(card => card.Points);

    /// <summary>As a player holds them: melds first, the rest from low to high.</summary>
    public IEnumerable<Card> SortedCards => [.. Melds.SelectMany(meld => meld), .. UnmeldedCards.OrderBy(card => card.Rank)];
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
            && (sorted.All(card => card.Rank == sorted[0].Rank) || sorted.Index().All(entry => entry.Item.Suit == sorted[0].Suit && entry.Item.Rank == sorted[0].Rank + entry.Index));
    }

    /// <summary>The melds that leave the fewest points.</summary>
    /// <param name="hand">Cards that may go into melds.</param>
    /// <param name="eatenCards">Cards that must: each into a meld of its own.</param>
    /// <returns>None if an eaten card finds no meld.</returns>
    public static MeldSplit? FindBestSplit(IReadOnlyCollection<Card> hand, IReadOnlyCollection<Card> eatenCards)
    {
        Card[] cards = [.. hand, .. eatenCards];
        Card[][] melds = SelectMelds([.. FindAll(cards).Where(meld => meld.Count(eatenCards.Contains) <= 1)]);
        Card[] unmeldedCards = [.. cards.Except(melds.SelectMany(static meld => meld))];
        return unmeldedCards.Any(eatenCards.Contains) ? null : new(melds, unmeldedCards);

        // With the first of them or without it.
        Card[][] SelectMelds(Card[][] melds)
        {
            if (melds is not [Card[] first, .. Card[][] others])
            {
                return [];
            }

            Card[][] withoutFirst = SelectMelds(others), withFirst = [first, .. SelectMelds([.. others.Where(other => !other.Any(first.Contains))])];
            return withFirst.Sum(ValueOf) > withoutFirst.Sum(ValueOf) ? withFirst : withoutFirst;
        }

        int ValueOf(Card[] meld) => meld.Sum(card => eatenCards.Contains(card) ? 1000 : card.Points);
    }

    private static IEnumerable<Card[]> FindAll(IReadOnlyCollection<Card> cards)
    {
        foreach (Card[] sameRank in cards.GroupBy(card => card.Rank).Select(sameRank => sameRank.ToArray()).Where(sameRank => sameRank.Length >= 3))
        {
            yield return sameRank;
            for (int omittedIndex = 0; omittedIndex < 4 && sameRank.Length == 4; omittedIndex++)
            {
                yield return [.. sameRank.Where((_, i) => i != omittedIndex)];
            }
        }

        foreach (Card first in cards)
        {
            for (int length = 2; first.Rank + length <= 13 && cards.Contains(new(first.Code + length - 1)); length++)
            {
                if (length >= 3)
                {
                    yield return [.. Enumerable.Range(first.Code, length).Select(code => new Card(code))];
                }
            }
        }
    }
}
