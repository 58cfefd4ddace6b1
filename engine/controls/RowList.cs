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
    public void Show(IReadOnlyList<T> records, Func<T, object> getKey, Action<Node, T> fillRow)
    {
        EmptyMessage?.Active = records.Count == 0;
        HashSet<object> shownKeys = [];
        for (int i = 0; i < records.Count; i++)
        {
            object key = getKey(records[i]);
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
            fillRow(row, records[i]);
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
