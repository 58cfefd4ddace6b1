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

    /// <summary>Longer texts shrink, as those do that would run into another column.</summary>
    public float Most { get; init; }

    /// <summary>What the player had then, in all: another game can still have to show what it has brought, and until then this is left out.</summary>
    public bool IsBalance { get; init; }

    /// <summary>Two can share a row's height: its size, and so far it stands below the middle.</summary>
    public (float Size, float Down)? Line { get; init; }
}

/// <summary>Asks the server for records whenever it is shown, and lists them.</summary>
public sealed class ListTable<T> : Component where T : class
{
    private const float Side = 30, Gap = 8;

    private readonly List<T> records = [];
    private RowList<T> rows = null!;
    private ScrollView scroll = null!;
    private Waiting waiting = null!;
    private Label nothing = null!;
    private Node more = null!;
    private Tabs tabs = null!;
    private int page;
    private bool isKnown, isWhole, hidesBalance;

    public required Column<T>[] Columns { get; init; }
    public required Func<OutgoingRequest> Request { get; init; }
    public required Func<IncomingMessage, IReadOnlyList<T>> Read { get; init; }

    /// <summary>Asks for a further page, from 2 on, when the end of the list comes into sight.</summary>
    public Func<int, OutgoingRequest>? RequestPage { get; init; }

    /// <summary>What stands there when there is nothing to list.</summary>
    public Func<string> Empty { get; init; } = static () => "Bạn chưa chơi ván nào.";

    public float RowHeight { get; set; } = 52;
    public float TextSize { get; set; } = 20;

    /// <summary>It leaves out by itself what the player has yet to see, and need not wait for that.</summary>
    public bool KeepsSecrets { get; init; }

    /// <summary>A picture at the left of each row.</summary>
    public Func<T, string>? Picture { get; set; }

    /// <summary>Each record belongs to one tab.</summary>
    public (string[] Titles, Func<T, int> TabOf)? Tabs { get; init; }

    /// <summary>It opens with the tab that was open last, in place of the first.</summary>
    public bool RemembersTab { get; init; }

    /// <summary>The same with its columns at other places.</summary>
    public ListTable<T> At(params ReadOnlySpan<float> places)
    {
        for (int i = 0; i < places.Length; i++)
        {
            Columns[i] = Columns[i] with { X = places[i] };
        }

        return this;
    }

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
        Node empty = Ui.Empty(wide, high, "", "menu/history");
        nothing = empty.Get<Label>("text");
        node.Add(
            Ui.Rows("rows", In(Side, top + 14, wide, high), Gap, () => Row(wide), out rows, empty).As(out scroll),
            Waiting.Make(InDisc(width / 2, height / 2, 26)).As(out waiting),
            new Node("more", InDisc(width / 2, height - 56, 16), new Ring { Turning = true }).Hidden().As(out more));
        return node;
    }

    private Node Row(float width)
    {
        Node row = Ui.Surface("row", In(0, 0, width, RowHeight), RowSurface.Of(0));
        for (int i = 0; i < Columns.Length; i++)
        {
            Column<T> column = Columns[i];
            (float size, float down) = column.Line ?? (TextSize, 0);
            row.Add(Ui.Text("text", new(column.X - Side, RowHeight / 2 + down + 0.36f * size, column.Align, OnCanvas: false), "", new(size, column.Weight, Palette.Cream)));
        }

        return Picture == null ? row : row.With(new Node("picture", InDisc(RowHeight / 2, RowHeight / 2, 0.35f * RowHeight), new Picture()));
    }

    protected override void OnEnable()
    {
        rows.Clear();
        records.Clear();
        isKnown = more.Active = false;
        waiting.Show(true);
        if (Tabs != null && !RemembersTab)
        {
            tabs.Chosen = 0;
        }

        if (KeepsSecrets)
        {
            Ask();
        }
        else
        {
            this.AfterResults(Ask, Node.Above<MiniGame>()?.Node);
        }
    }

    private void Ask()
    {
        (page, isWhole) = (1, RequestPage == null);
        this.Load(waiting, Request(), answer => Add(Read(answer)));
    }

    protected override void OnUpdate(double seconds)
    {
        if (isKnown && !isWhole && !more.Active && scroll.IsAtEnd)
        {
            more.Active = true;
            this.Ask(RequestPage!(++page), answer => Add(Read(answer)), () => (isWhole, more.Active) = (true, false));
        }
    }

    private void Add(IReadOnlyList<T> read)
    {
        T[] others = [.. read.Where(record => !records.Contains(record))];
        isWhole |= others.Length == 0; // also where a server knows no pages
        records.AddRange(others);
        (isKnown, more.Active) = (true, false);
        hidesBalance = Array.Exists(Columns, static column => column.IsBalance) && Host.Get<MoneyManager>().IsAwaited(Host.Now);
        Show();
        if (hidesBalance)
        {
            this.AfterResults(ShowBalance);
        }

        rows.Node.ArrangeNow(); // whether its end is in sight decides about the next page
    }

    private void ShowBalance()
    {
        hidesBalance = false;
        Show();
    }

    private void ShowPage()
    {
        scroll.Offset = 0;
        if (isKnown)
        {
            Show();
        }
    }

    private void Show()
    {
        int place = 0, number = 0;
        nothing.Text = Empty();
        rows.Show([.. records.Where(record => Tabs == null || Tabs.Value.TabOf(record) == tabs.Chosen)], _ => place++, (row, record) =>
        {
            row.Get<Skin>().Drawing = RowSurface.Of(number++);
            for (int i = 0; i < Columns.Length; i++)
            {
                Label label = row.Children[i].Get<Label>();
                (label.Tags, label.Text, label.Colour) = (false, hidesBalance && Columns[i].IsBalance ? "" : Columns[i].Text(record), Columns[i].Colour(record));
            }

            if (Picture != null)
            {
                row.Get<Picture>("picture").Name = Picture(record);
            }

            Node.Above<GameWindow>()?.FitTexts(row);
            ShareRoom(row);
        });
    }

    // Two texts that grow towards each other get what lies between them, each as much as it needs.
    private void ShareRoom(Node row)
    {
        const float Between = 12;
        Label[] labels = [.. Columns.Select((_, i) => row.Children[i].Get<Label>())];
        Array.ForEach(labels, static label => label.Maximum = 0);
        float[] limits = [.. Columns.Select(static column => column.Most > 0 ? column.Most : float.MaxValue)];
        float[] widths = [.. labels.Select((label, i) => Math.Min(label.PreferredWidth, limits[i]))];
        for (int i = 0; i < Columns.Length; i++)
        {
            for (int j = i + 1; j < Columns.Length; j++)
            {
                (Column<T> left, Column<T> right) = (Columns[i], Columns[j]);
                float toRight = 1 - Share(left.Align), toLeft = Share(right.Align), needed = toRight * widths[i] + toLeft * widths[j];
                if (needed > 0 && right.X > left.X && (left.Line?.Down ?? 0) * (right.Line?.Down ?? 0) >= 0)
                {
                    float part = (right.X - left.X - Between) / needed;
                    limits[i] = toRight > 0 ? Math.Min(limits[i], widths[i] * part) : limits[i];
                    limits[j] = toLeft > 0 ? Math.Min(limits[j], widths[j] * part) : limits[j];
                }
            }
        }

        for (int i = 0; i < labels.Length; i++)
        {
            labels[i].Maximum = limits[i] < float.MaxValue ? limits[i] : 0;
        }

        static float Share(Align align) => align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f };
    }
}
