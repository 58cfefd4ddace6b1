namespace Korval.Engine;

/// <summary>Shows each record as a row, which a function of the look makes. A row stays as long as its key is shown.</summary>
public sealed class RowList<T>(Func<Node> makeRow) : Component
{
    private readonly Dictionary<object, Node> rows = [];

    public IReadOnlyDictionary<object, Node> Rows => rows;

    /// <summary>Seen while there are no records, but not before any have been looked for.</summary>
    public Node? EmptyMessage { get; init; }

    public void Show(IReadOnlyList<T> records, Func<T, object> key, Action<Node, T> fill)
    {
        EmptyMessage?.Active = records.Count == 0;
        HashSet<object> shown = [];
        for (int i = 0; i < records.Count; i++)
        {
            object id = key(records[i]);
            if (!shown.Add(id))
            {
                continue; // an entry twice costs only the second one
            }

            if (!rows.TryGetValue(id, out Node? row) || row.Destroyed)
            {
                row = rows[id] = makeRow();
                Node.Add(row);
            }

            row.BringToFront();
            fill(row, records[i]);
        }

        foreach ((object id, Node row) in rows.Where(entry => !shown.Contains(entry.Key)).ToArray())
        {
            rows.Remove(id);
            row.Destroy();
        }
    }

    /// <summary>Back to the beginning, as while new records are on their way.</summary>
    public void Clear()
    {
        Show([], static record => record!, static (_, _) => { });
        EmptyMessage?.Active = false;
    }
}
