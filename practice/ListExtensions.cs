namespace Korval.Practice;

/// <summary>Lists that forget what is oldest.</summary>
internal static class ListExtensions
{
    extension<T>(List<T> list)
    {
        /// <summary>Adds the newest at the end of a list that keeps so many.</summary>
        public void AddLast(T item, int maxCount)
        {
            list.Add(item);
            list.RemoveRange(0, Math.Max(0, list.Count - maxCount));
        }

        /// <summary>The same where the newest stands first.</summary>
        public void AddFirst(T item, int maxCount)
        {
            list.Insert(0, item);
            list.RemoveRange(Math.Min(maxCount, list.Count), Math.Max(0, list.Count - maxCount));
        }
    }
}
