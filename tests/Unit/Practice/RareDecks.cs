using Korval.Practice;
using Korval.Practice.Chan;

namespace Korval.Tests.Practice;

/// <summary>Shuffled decks that are nearly in order: rare hands are frequent in them.</summary>
internal static class RareDecks
{
    public static Action<Array> From(Random random) => deck =>
    {
        switch (deck)
        {
            case Card[] cards:
                int[] groups = random.Next(3) == 0 ? [3] : [1, 3, 3, 2];
                Order(cards, random.Next(2) == 0 ? static card => card.Code : static card => card.Rank, groups);
                break;
            case LongCard[] cards:
                Order(cards, static card => card.Number * 100 + card.Code, 8);
                break;
        }

        // Cards that follow each other stay together, in groups of these sizes.
        void Order<T>(T[] deck, Func<T, int> key, params int[] groups)
        {
            List<T> sorted = [.. deck.OrderBy(key)];
            for (int filled = 0, group = 0; sorted.Count > 0; group++)
            {
                int first = random.Next(sorted.Count), count = Math.Min(groups[group % groups.Length], sorted.Count - first);
                sorted.CopyTo(first, deck, filled, count);
                sorted.RemoveRange(first, count);
                filled += count;
            }
        }
    };
}
