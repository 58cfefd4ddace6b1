namespace Korval.Practice.Phom;

/// <summary>A hand divided into melds and the remaining cards.</summary>
public sealed record MeldSplit(IReadOnlyList<Card[]> Melds, Card[] UnmeldedCards)
{
    public int Points => UnmeldedCards.Sum(card => card.Points);

    /// <summary>The cards in the order in which players see them: first the melds, then the other cards from low to high.</summary>
    public IEnumerable<Card> SortedCards => [.. Melds.SelectMany(meld => meld), .. UnmeldedCards.OrderBy(card => card.Rank)];
}

/// <summary>
/// Finds melds. A meld is three or four cards of one rank, or at least three consecutive cards of one suit. The ace is the lowest
/// card.
/// </summary>
public static class Melds
{
    extension(Card card)
    {
        /// <summary>How many points the card costs at the end if it is in no meld: 1 for an ace, 13 for a king.</summary>
        public int Points => card.Rank + 1;
    }

    public static bool IsMeld(IEnumerable<Card> cards)
    {
        Card[] sorted = [.. cards.OrderBy(card => card.Rank)];
        return sorted.Length >= 3
            && (sorted.All(card => card.Rank == sorted[0].Rank)
                || sorted.Index().All(entry => entry.Item.Suit == sorted[0].Suit && entry.Item.Rank == sorted[0].Rank + entry.Index));
    }

    /// <summary>Returns the division into melds that leaves the fewest points.</summary>
    /// <param name="hand">Cards that can be part of a meld.</param>
    /// <param name="eatenCards">Cards that must be part of a meld. A meld can contain only one of them.</param>
    /// <returns>Null if the eaten cards cannot all be part of melds.</returns>
    public static MeldSplit? FindBestSplit(IReadOnlyCollection<Card> hand, IReadOnlyCollection<Card> eatenCards)
    {
        Card[] cards = [.. hand, .. eatenCards];
        Card[][] melds = SelectMelds([.. FindAll(cards).Where(meld => meld.Count(eatenCards.Contains) <= 1)]);
        Card[] unmeldedCards = [.. cards.Except(melds.SelectMany(static meld => meld))];
        return unmeldedCards.Any(eatenCards.Contains) ? null : new(melds, unmeldedCards);

        // Compares the best selection that contains the first meld with the best one that does not.
        Card[][] SelectMelds(Card[][] melds)
        {
            if (melds is not [Card[] first, .. Card[][] others])
            {
                return [];
            }

            Card[][] withoutFirst = SelectMelds(others);
            Card[][] compatibleMelds = [.. others.Where(other => !other.Any(first.Contains))];
            Card[][] withFirst = [first, .. SelectMelds(compatibleMelds)];
            return withFirst.Sum(ValueOf) > withoutFirst.Sum(ValueOf) ? withFirst : withoutFirst;
        }

        int ValueOf(Card[] meld) => meld.Sum(card => eatenCards.Contains(card) ? 1000 : card.Points);
    }

    private static IEnumerable<Card[]> FindAll(IReadOnlyCollection<Card> cards)
    {
        IEnumerable<Card[]> cardsByRank = cards.GroupBy(card => card.Rank).Select(sameRank => sameRank.ToArray());
        foreach (Card[] sameRank in cardsByRank.Where(sameRank => sameRank.Length >= 3))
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
