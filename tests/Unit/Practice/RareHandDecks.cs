using Korval.Practice;
using Korval.Practice.Chan;

namespace Korval.Tests.Practice;

/// <summary>Rearranges shuffled decks so that they are nearly sorted. This makes rare hands frequent.</summary>
internal static class RareHandDecks
{
    public static Action<Array> CreateArranger(Random random) => deck =>
    {
        switch (deck)
        {
            case Card[] cards:
                int[] groupSizes = random.Next(3) == 0 ? [3] : [1, 3, 3, 2];
                SortInGroups(cards, random.Next(2) == 0 ? static card => card.Code : static card => card.Rank, groupSizes);
                break;
            case ChanCard[] cards:
                SortInGroups(cards, static card => card.Number * 100 + card.Code, 8);
                break;
        }

        // Fills the deck with groups of cards that are neighbours in the sorted deck. The groups have these sizes and a random order.
        void SortInGroups<T>(T[] deck, Func<T, int> key, params int[] groupSizes)
        {
            List<T> sorted = [.. deck.OrderBy(key)];
            for (int cardCount = 0, groupIndex = 0; sorted.Count > 0; groupIndex++)
            {
                int first = random.Next(sorted.Count), count = Math.Min(groupSizes[groupIndex % groupSizes.Length], sorted.Count - first);
                sorted.CopyTo(first, deck, cardCount, count);
                sorted.RemoveRange(first, count);
                cardCount += count;
            }
        }
    };
}
