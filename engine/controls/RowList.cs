namespace Korval.Engine;

/// <summary>
/// Shows records as copies of its first child, which stays hidden. A row keeps its node as long as its key is shown.
/// </summary>
public sealed class RowList<T> : Component
{
    private readonly Dictionary<object, Node> rows = [];

    public Node Template => Node.Children[0];
    public IReadOnlyDictionary<object, Node> Rows => rows;

    protected override void OnCreated() => Template.Active = false;

    public void Show(IReadOnlyList<T> records, Func<T, object> key, Action<Node, T> fill)
    {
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
                row = rows[id] = Template.Clone();
            }

            row.ToFront();
            fill(row, records[i]);
        }

        foreach ((object id, Node row) in rows.Where(entry => !shown.Contains(entry.Key)).ToArray())
        {
            rows.Remove(id);
            row.Destroy();
        }
    }

    public void Clear() => Show([], static record => record!, static (_, _) => { });
}
