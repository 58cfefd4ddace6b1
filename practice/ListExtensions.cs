namespace Korval.Practice;

/// <summary>Adds items to lists of limited length, which drop their oldest items.</summary>
internal static class ListExtensions
{
    extension<T>(List<T> list)
    {
        /// <summary>Adds an item at the end and removes the first items if the list has become too long.</summary>
        public void AddLast(T item, int maxCount)
        {
            list.Add(item);
            list.RemoveRange(0, Math.Max(0, list.Count - maxCount));
        }

        /// <summary>Adds an item at the start and removes the last items if the list has become too long.</summary>
        public void AddFirst(T item, int maxCount)
        {
            list.Insert(0, item);
            list.RemoveRange(Math.Min(maxCount, list.Count), Math.Max(0, list.Count - maxCount));
        }
    }
}
