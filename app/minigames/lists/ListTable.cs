using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A list that requests its records from the server each time it is shown.</summary>
public sealed class ListTable<T> : Component where T : class
{
    private const float SideMargin = 30, RowGap = 8;

    private enum LoadState { LoadingFirstPage, HasMorePages, LoadingNextPage, Complete }

    private readonly List<T> records = [];
    private RowList<(int Index, T Record)> rows = null!;
    private ScrollView scroll = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Label[] headingLabels = [];
    private Label emptyMessage = null!;
    private Node nextPageIndicator = null!;
    private Tabs tabs = null!;
    private LoadState loadState;
    private int lastPage;
    private bool hidesBalance;

    public required Column<T>[] Columns { get; init; }
    public required Func<OutgoingRequest> CreateRequest { get; init; }
    public required Func<IncomingMessage, IReadOnlyList<T>> ReadRecords { get; init; }

    /// <summary>
    /// Creates the request for a further page, from page 2 on. Called when the player has scrolled to the end of the list. Null if
    /// there is only one page.
    /// </summary>
    public Func<int, OutgoingRequest>? CreatePageRequest { get; init; }

    /// <summary>Returns the message for an empty list.</summary>
    public Func<string> GetEmptyMessage { get; init; } = static () => "Bạn chưa chơi ván nào.";

    public float RowHeight { get; set; } = 52;
    public float TextSize { get; set; } = 20;

    /// <summary>
    /// Whether to load the list immediately, even if the game has not shown its latest result yet. Set by games that leave this
    /// result out of the list.
    /// </summary>
    public bool LoadsBeforeResultIsShown { get; init; }

    /// <summary>Returns the name of the picture at the left of a row. Null for lists without pictures.</summary>
    public Func<T, string>? GetPictureName { get; set; }

    /// <summary>The titles of the tabs, and a function that returns the tab of a record. Null for a list without tabs.</summary>
    public (string[] Titles, Func<T, int> GetTabIndex)? Tabs { get; init; }

    /// <summary>Whether the list opens with the last selected tab. Otherwise it opens with the first one.</summary>
    public bool RemembersTab { get; init; }

    /// <summary>Moves the columns to other positions. Returns this list.</summary>
    public ListTable<T> MoveColumns(params ReadOnlySpan<float> positions)
    {
        for (int i = 0; i < positions.Length; i++)
        {
            Columns[i] = Columns[i] with { X = positions[i] };
        }

        return this;
    }

    /// <summary>Creates the node for a panel of the given size.</summary>
    public Node MakeNode(float width = 788, float height = 620)
    {
        float headerY = Tabs == null ? 78 : 130;
        Node node = new("table", InParent(0, 0, width, height), this);
        if (Tabs is { } tabInfo)
        {
            node.Add(Ui.Tabs("tabs", InParent(SideMargin, 50, width - 2 * SideMargin, 52), _ => ShowTab(), tabInfo.Titles).AssignTo(out tabs));
        }

        Node[] headings = [.. Columns.Select(column =>
        {
            TextPosition position = new(column.X, headerY, column.Align, IsOnCanvas: false);
            return Ui.Text("head", position, column.Header, new(17, FontWeight.Bold, Palette.Caption));
        })];
        headingLabels = [.. headings.Select(static heading => heading.Get<Label>())];
        node.Add(headings);

        float rowWidth = width - 2 * SideMargin;
        float listHeight = height - headerY - 48;
        Node emptyHint = Ui.EmptyListMessage(rowWidth, listHeight, "", "menu/history");
        emptyMessage = emptyHint.Get<Label>("text");
        node.Add(
            Ui.Rows(
                "rows", InParent(SideMargin, headerY + 14, rowWidth, listHeight), RowGap, () => MakeRow(rowWidth), out rows, emptyHint)
                .AssignTo(out scroll),
            LoadingIndicator.MakeNode(AroundPointInParent(width / 2, height / 2, 26)).AssignTo(out loadingIndicator),
            new Node("more", AroundPointInParent(width / 2, height - 56, 16), new Spinner())
                .Hidden().AssignTo(out nextPageIndicator));
        return node;
    }

    private Node MakeRow(float width)
    {
        Node row = Ui.Surface("row", InParent(0, 0, width, RowHeight), RowSurface.ForRow(0));
        for (int i = 0; i < Columns.Length; i++)
        {
            Column<T> column = Columns[i];
            (float size, float offsetY) = column.LineLayout ?? (TextSize, 0);
            float baseline = RowHeight / 2 + offsetY + 0.36f * size;
            TextPosition position = new(column.X - SideMargin, baseline, column.Align, IsOnCanvas: false);
            row.Add(Ui.Text("text", position, "", new(size, column.Weight, Palette.Cream)));
        }

        if (GetPictureName != null)
        {
            row.Add(new Node("picture", AroundPointInParent(RowHeight / 2, RowHeight / 2, 0.35f * RowHeight), new Picture()));
        }

        return row;
    }

    // ---- loading

    protected override void OnEnable()
    {
        rows.Clear();
        records.Clear();
        LimitWidths(headingLabels); // the texts are larger in a small window
        SetLoadState(LoadState.LoadingFirstPage);
        loadingIndicator.Show(true);
        if (Tabs != null && !RemembersTab)
        {
            tabs.SelectedIndex = 0;
        }

        if (LoadsBeforeResultIsShown)
        {
            LoadFirstPage();
        }
        else
        {
            this.RunAfterPendingResults(LoadFirstPage, Node.FindUpwards<MiniGame>()?.Node);
        }
    }

    private void LoadFirstPage()
    {
        lastPage = 1;
        this.LoadList(loadingIndicator, CreateRequest(), reply => AddRecords(ReadRecords(reply)));
    }

    protected override void OnUpdate(double seconds)
    {
        if (loadState == LoadState.HasMorePages && scroll.IsAtEnd)
        {
            SetLoadState(LoadState.LoadingNextPage);
            lastPage++;
            this.SendAndWait(
                CreatePageRequest!(lastPage), reply => AddRecords(ReadRecords(reply)), onRefused: () => SetLoadState(LoadState.Complete));
        }
    }

    private void SetLoadState(LoadState newState)
    {
        loadState = newState;
        nextPageIndicator.Active = newState == LoadState.LoadingNextPage;
    }

    private void AddRecords(IReadOnlyList<T> newRecords)
    {
        T[] addedRecords = [.. newRecords.Where(record => !records.Contains(record))];
        records.AddRange(addedRecords);

        // The list is also complete if the server ignores the page number and sends the same records again.
        SetLoadState(CreatePageRequest == null || addedRecords.Length == 0 ? LoadState.Complete : LoadState.HasMorePages);
        hidesBalance = Array.Exists(Columns, static column => column.IsBalance) && Host.Get<MoneyManager>().HasPendingResult(Host.Now);
        Show();
        if (hidesBalance)
        {
            this.RunAfterPendingResults(ShowBalance);
        }

        rows.Node.ArrangeChildrenNow(); // the layout must be up to date, because OnUpdate checks whether the end of the list is visible
    }

    // ---- display

    private void ShowBalance()
    {
        hidesBalance = false;
        Show();
    }

    private void ShowTab()
    {
        scroll.Offset = 0;
        if (loadState != LoadState.LoadingFirstPage)
        {
            Show();
        }
    }

    private void Show()
    {
        emptyMessage.Text = GetEmptyMessage();
        IEnumerable<T> shownRecords = records.Where(record => Tabs == null || Tabs.Value.GetTabIndex(record) == tabs.SelectedIndex);
        rows.Show([.. shownRecords.Index()], static row => row.Index, (node, row) => FillRow(node, row.Index, row.Record));
    }

    private void FillRow(Node row, int index, T record)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index);
        Label[] labels = [.. Columns.Select((_, column) => row.Children[column].Get<Label>())];
        foreach ((Column<T> column, Label label) in Columns.Zip(labels))
        {
            label.UsesMarkup = false;
            label.Text = hidesBalance && column.IsBalance ? "" : column.GetText(record);
            label.Colour = column.GetColour(record);
        }

        if (GetPictureName != null)
        {
            row.Get<Picture>("picture").Name = GetPictureName(record);
        }

        Node.FindUpwards<GameWindow>()?.AdjustFontSizes(row);
        LimitWidths(labels);
    }

    // Shrinks the texts of a line that would overlap.
    private void LimitWidths(Label[] labels)
    {
        Array.ForEach(labels, static label => label.MaxWidth = 0);
        float[] maxWidths = ColumnFitter.GetMaxWidths(Columns, [.. labels.Select(static label => label.PreferredWidth)]);
        foreach ((Label label, float maxWidth) in labels.Zip(maxWidths))
        {
            label.MaxWidth = float.IsFinite(maxWidth) ? maxWidth : 0;
        }
    }
}
