namespace Korval.Engine;

/// <summary>
/// Shows each record of a list as a row. When the list is shown again, a record with the same key as before keeps its row.
/// </summary>
public sealed class RowList<T>(Func<Node> makeRow) : Component
{
    private readonly Dictionary<object, Node> rows = [];

    public IReadOnlyDictionary<object, Node> Rows => rows;

    /// <summary>A node that is visible if the list has been loaded and contains no records.</summary>
    public Node? EmptyMessage { get; init; }

    /// <summary>Shows the given records, in their order.</summary>
    public void Show(IReadOnlyList<T> records, Func<T, object> getKey, Action<Node, T> fillRow) =>
        Show(records, (record, _) => getKey(record), (row, record, _) => fillRow(row, record));

    /// <summary>Shows the given records, in their order. Both functions also receive the index of the row.</summary>
    public void Show(IReadOnlyList<T> records, Func<T, int, object> getKey, Action<Node, T, int> fillRow)
    {
        EmptyMessage?.Active = records.Count == 0;
        HashSet<object> shownKeys = [];
        foreach (T record in records)
        {
            int index = shownKeys.Count;
            object key = getKey(record, index);
            if (!shownKeys.Add(key))
            {
                continue; // only the first record with a key is shown
            }

            if (!rows.TryGetValue(key, out Node? row) || row.Destroyed)
            {
                row = makeRow();
                rows[key] = row;
                Node.Add(row);
            }

            row.BringToFront();
            fillRow(row, record, index);
        }

        foreach ((object key, Node row) in rows.Where(entry => !shownKeys.Contains(entry.Key)).ToArray())
        {
            rows.Remove(key);
            row.Destroy();
        }
    }

    /// <summary>Removes all rows and hides the message for an empty list, for example while new records are loading.</summary>
    public void Clear()
    {
        Show([], static record => record!, static (_, _) => { });
        EmptyMessage?.Active = false;
    }
}
