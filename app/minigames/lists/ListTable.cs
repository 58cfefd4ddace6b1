using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A column of a list: where it stands in a panel, and what it shows of a record.</summary>
/// <param name="Header">Over the column.</param>
/// <param name="X">From where on (left) or up to where (right).</param>
/// <param name="Align">Numbers stand at the right.</param>
/// <param name="Text">Shown as it is, without tags.</param>
public sealed record Column<T>(string Header, float X, Align Align, Func<T, string> Text)
{
    public FontWeight Weight { get; init; } = FontWeight.SemiBold;
    public Func<T, SKColor> Colour { get; init; } = static _ => Palette.Cream;

    /// <summary>Longer texts shrink, as those do that would run into another column.</summary>
    public float MaxWidth { get; init; }

    /// <summary>What the player had then, in all: another game can still have to show what it has brought, and until then this is left out.</summary>
    public bool IsBalance { get; init; }

    /// <summary>Two can share a row's height: its size, and so far it stands below the middle.</summary>
    public (float Size, float OffsetY)? Line { get; init; }
}

/// <summary>Asks the server for records whenever it is shown, and lists them.</summary>
public sealed class ListTable<T> : Component where T : class
{
    private const float SideMargin = 30, RowGap = 8;

    private readonly List<T> records = [];
    private RowList<T> rows = null!;
    private ScrollView scroll = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Label emptyMessage = null!;
    private Node nextPageIndicator = null!;
    private Tabs tabs = null!;
    private int page;
    private bool isLoaded, isComplete, hidesBalance;

    public required Column<T>[] Columns { get; init; }
    public required Func<OutgoingRequest> Request { get; init; }
    public required Func<IncomingMessage, IReadOnlyList<T>> Read { get; init; }

    /// <summary>Asks for a further page, from 2 on, when the end of the list comes into sight.</summary>
    public Func<int, OutgoingRequest>? RequestPage { get; init; }

    /// <summary>What stands there when there is nothing to list.</summary>
    public Func<string> EmptyText { get; init; } = static () => "Bạn chưa chơi ván nào.";

    public float RowHeight { get; set; } = 52;
    public float TextSize { get; set; } = 20;

    /// <summary>It leaves out by itself what the player has yet to see, and need not wait for that.</summary>
    public bool LoadsBeforeResults { get; init; }

    /// <summary>A picture at the left of each row.</summary>
    public Func<T, string>? PictureName { get; set; }

    /// <summary>Each record belongs to one tab.</summary>
    public (string[] Titles, Func<T, int> GetTabIndex)? Tabs { get; init; }

    /// <summary>It opens with the tab that was open last, in place of the first.</summary>
    public bool RemembersTab { get; init; }

    /// <summary>The same with its columns at other places.</summary>
    public ListTable<T> MoveColumns(params ReadOnlySpan<float> positions)
    {
        for (int i = 0; i < positions.Length; i++)
        {
            Columns[i] = Columns[i] with { X = positions[i] };
        }

        return this;
    }

    /// <summary>Its node, for a panel of some size.</summary>
    public Node Make(float width = 788, float height = 620)
    {
        float top = Tabs == null ? 78 : 130;
        Node node = new("table", InParent(0, 0, width, height), this);
        if (Tabs is { } pages)
        {
            node.Add(Ui.Tabs("tabs", InParent(SideMargin, 50, width - 2 * SideMargin, 52), _ => ShowTab(), pages.Titles).AssignTo(out tabs));
        }

        foreach (Column<T> column in Columns)
        {
            node.Add(Ui.Text("head", new(column.X, top, column.Align, IsOnCanvas: false), column.Header, new(17, FontWeight.Bold, Palette.Caption)));
        }

        (float wide, float high) = (width - 2 * SideMargin, height - top - 48);
        Node empty = Ui.EmptyListHint(wide, high, "", "menu/history");
        emptyMessage = empty.Get<Label>("text");
        node.Add(
            Ui.Rows("rows", InParent(SideMargin, top + 14, wide, high), RowGap, () => Row(wide), out rows, empty).AssignTo(out scroll),
            LoadingIndicator.Make(AroundPointInParent(width / 2, height / 2, 26)).AssignTo(out loadingIndicator),
            new Node("more", AroundPointInParent(width / 2, height - 56, 16), new ProgressRing { IsSpinner = true }).Hidden().AssignTo(out nextPageIndicator));
        return node;
    }

    private Node Row(float width)
    {
        Node row = Ui.Surface("row", InParent(0, 0, width, RowHeight), RowSurface.ForRow(0));
        for (int i = 0; i < Columns.Length; i++)
        {
            Column<T> column = Columns[i];
            (float size, float down) = column.Line ?? (TextSize, 0);
            row.Add(Ui.Text("text", new(column.X - SideMargin, RowHeight / 2 + down + 0.36f * size, column.Align, IsOnCanvas: false), "", new(size, column.Weight, Palette.Cream)));
        }

        return PictureName == null ? row : row.With(new Node("picture", AroundPointInParent(RowHeight / 2, RowHeight / 2, 0.35f * RowHeight), new Picture()));
    }

    protected override void OnEnable()
    {
        rows.Clear();
        records.Clear();
        isLoaded = nextPageIndicator.Active = false;
        loadingIndicator.Show(true);
        if (Tabs != null && !RemembersTab)
        {
            tabs.SelectedIndex = 0;
        }

        if (LoadsBeforeResults)
        {
            LoadFirstPage();
        }
        else
        {
            this.RunAfterResults(LoadFirstPage, Node.FindUpwards<MiniGame>()?.Node);
        }
    }

    private void LoadFirstPage()
    {
        (page, isComplete) = (1, RequestPage == null);
        this.LoadList(loadingIndicator, Request(), answer => AddRecords(Read(answer)));
    }

    protected override void OnUpdate(double seconds)
    {
        if (isLoaded && !isComplete && !nextPageIndicator.Active && scroll.IsAtEnd)
        {
            nextPageIndicator.Active = true;
            this.SendAndWait(RequestPage!(++page), answer => AddRecords(Read(answer)), () => (isComplete, nextPageIndicator.Active) = (true, false));
        }
    }

    private void AddRecords(IReadOnlyList<T> newRecords)
    {
        T[] others = [.. newRecords.Where(record => !records.Contains(record))];
        isComplete |= others.Length == 0; // also where a server knows no pages
        records.AddRange(others);
        (isLoaded, nextPageIndicator.Active) = (true, false);
        hidesBalance = Array.Exists(Columns, static column => column.IsBalance) && Host.Get<MoneyManager>().HasPendingResult(Host.Now);
        Show();
        if (hidesBalance)
        {
            this.RunAfterResults(ShowBalance);
        }

        rows.Node.ArrangeNow(); // whether its end is in sight decides about the next page
    }

    private void ShowBalance()
    {
        hidesBalance = false;
        Show();
    }

    private void ShowTab()
    {
        scroll.Offset = 0;
        if (isLoaded)
        {
            Show();
        }
    }

    private void Show()
    {
        int place = 0, number = 0;
        emptyMessage.Text = EmptyText();
        rows.Show([.. records.Where(record => Tabs == null || Tabs.Value.GetTabIndex(record) == tabs.SelectedIndex)], _ => place++, (row, record) =>
        {
            row.Get<DrawingView>().Drawing = RowSurface.ForRow(number++);
            for (int i = 0; i < Columns.Length; i++)
            {
                Label label = row.Children[i].Get<Label>();
                (label.UsesMarkup, label.Text, label.Colour) = (false, hidesBalance && Columns[i].IsBalance ? "" : Columns[i].Text(record), Columns[i].Colour(record));
            }

            if (PictureName != null)
            {
                row.Get<Picture>("picture").Name = PictureName(record);
            }

            Node.FindUpwards<GameWindow>()?.AdjustFontSizes(row);
            LimitTextWidths(row);
        });
    }

    // Two texts that grow towards each other get what lies between them, each as much as it needs.
    private void LimitTextWidths(Node row)
    {
        const float Between = 12;
        Label[] labels = [.. Columns.Select((_, i) => row.Children[i].Get<Label>())];
        Array.ForEach(labels, static label => label.MaxWidth = 0);
        float[] limits = [.. Columns.Select(static column => column.MaxWidth > 0 ? column.MaxWidth : float.MaxValue)];
        float[] widths = [.. labels.Select((label, i) => Math.Min(label.PreferredWidth, limits[i]))];
        for (int i = 0; i < Columns.Length; i++)
        {
            for (int j = i + 1; j < Columns.Length; j++)
            {
                (Column<T> left, Column<T> right) = (Columns[i], Columns[j]);
                float toRight = 1 - LeftFraction(left.Align), toLeft = LeftFraction(right.Align), needed = toRight * widths[i] + toLeft * widths[j];
                if (needed > 0 && right.X > left.X && (left.Line?.OffsetY ?? 0) * (right.Line?.OffsetY ?? 0) >= 0)
                {
                    float part = (right.X - left.X - Between) / needed;
                    limits[i] = toRight > 0 ? Math.Min(limits[i], widths[i] * part) : limits[i];
                    limits[j] = toLeft > 0 ? Math.Min(limits[j], widths[j] * part) : limits[j];
                }
            }
        }

        for (int i = 0; i < labels.Length; i++)
        {
            labels[i].MaxWidth = limits[i] < float.MaxValue ? limits[i] : 0;
        }

        static float LeftFraction(Align align) => align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f };
    }
}
