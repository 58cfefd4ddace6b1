using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A column of a list: where it stands in a panel, and what it shows of a record.</summary>
/// <param name="Head">Over the column.</param>
/// <param name="X">From where on (left) or up to where (right).</param>
/// <param name="Align">Numbers stand at the right.</param>
/// <param name="Text">Shown as it is, without tags.</param>
public sealed record Column<T>(string Head, float X, Align Align, Func<T, string> Text)
{
    public Weight Weight { get; init; } = Weight.SemiBold;
    public Func<T, SKColor> Colour { get; init; } = static _ => Palette.Cream;

    /// <summary>Longer texts shrink. Without it they can go on to the next column that begins at the left.</summary>
    public float Most { get; init; }
}

/// <summary>Asks the server for records whenever it is shown, and lists them.</summary>
public sealed class ListTable<T> : Component where T : class
{
    private const float Side = 30, RowHeight = 52, Gap = 8;

    private IReadOnlyList<T> records = [];
    private RowList<T> rows = null!;
    private Node waiting = null!;
    private Tabs tabs = null!;

    public required Column<T>[] Columns { get; init; }
    public required Func<OutgoingRequest> Request { get; init; }
    public required Func<IncomingMessage, IReadOnlyList<T>> Read { get; init; }
    public string Empty { get; init; } = "Bạn chưa chơi ván nào.";

    /// <summary>Each record belongs to one tab.</summary>
    public (string[] Titles, Func<T, int> TabOf)? Tabs { get; init; }

    /// <summary>Its node, for a panel of some size.</summary>
    public Node Make(float width = 788, float height = 620)
    {
        float top = Tabs == null ? 78 : 130;
        Node node = new("table", In(0, 0, width, height), this);
        if (Tabs is { } pages)
        {
            node.Add(Ui.Tabs("tabs", In(Side, 50, width - 2 * Side, 52), _ => ShowPage(), pages.Titles).As(out tabs));
        }

        foreach (Column<T> column in Columns)
        {
            node.Add(Ui.Text("head", new(column.X, top, column.Align, OnCanvas: false), column.Head, new(17, Weight.Bold, Palette.Caption)));
        }

        (float wide, float high) = (width - 2 * Side, height - top - 48);
        node.Add(
            Ui.Rows("rows", In(Side, top + 14, wide, high), Gap, () => Row(wide), out rows, Ui.Empty(wide, high, Empty, "menu/history")),
            new Node("waiting", InDisc(width / 2, height / 2, 26), new Ring { Turning = true }).Hidden().As(out waiting));
        return node;
    }

    private Node Row(float width)
    {
        Node row = Ui.Surface("row", In(0, 0, width, RowHeight), new Surface("#13FFFFFF", 12));
        for (int i = 0; i < Columns.Length; i++)
        {
            Column<T> column = Columns[i];
            float most = column.Most > 0 ? column.Most : column.Align == Align.Left && i + 1 < Columns.Length && Columns[i + 1].Align == Align.Left ? Columns[i + 1].X - column.X - 12 : 0;
            row.Add(Ui.Text("text", new(column.X - Side, RowHeight / 2 + 7, column.Align, most, OnCanvas: false), "", new(20, column.Weight, Palette.Cream)));
        }

        return row;
    }

    protected override void OnEnable()
    {
        rows.Clear();
        waiting.Active = true;
        this.Ask(Request(), answer => Show(Read(answer)), () => Show([]));
    }

    private void Show(IReadOnlyList<T> now)
    {
        records = now;
        waiting.Active = false;
        ShowPage();
    }

    private void ShowPage()
    {
        if (waiting.Active)
        {
            return;
        }

        T[] page = [.. records.Where(record => Tabs == null || Tabs.Value.TabOf(record) == tabs.Chosen)];
        int place = 0, number = 0;
        Node.Get<ScrollView>("rows").Offset = 0;
        rows.Show(page, _ => place++, (row, record) =>
        {
            row.Get<Skin>().Drawing = new Surface(number++ % 2 == 0 ? "#13FFFFFF" : "#08FFFFFF", 12);
            for (int i = 0; i < Columns.Length; i++)
            {
                Label label = row.Children[i].Get<Label>();
                (label.Tags, label.Text, label.Colour) = (false, Columns[i].Text(record), Columns[i].Colour(record));
            }

            Node.Above<GameWindow>()?.FitTexts(row);
        });
    }
}
