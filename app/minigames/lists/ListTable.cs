using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A column of a <see cref="ListTable{T}"/>.</summary>
/// <param name="Header">The text above the column.</param>
/// <param name="X">The left or right edge of the texts, depending on <paramref name="Align"/>.</param>
/// <param name="Align">The alignment. Numbers are right-aligned.</param>
/// <param name="GetText">Returns the text for a record. The list does not interpret tags in the text.</param>
public sealed record Column<T>(string Header, float X, Align Align, Func<T, string> GetText)
{
    public FontWeight Weight { get; init; } = FontWeight.SemiBold;
    public Func<T, SKColor> GetColour { get; init; } = static _ => Palette.Cream;

    /// <summary>The maximum width of a text. Longer texts are shrunk. If 0, only the neighbouring columns limit the width.</summary>
    public float MaxWidth { get; init; }

    /// <summary>
    /// Whether the column shows the player's balance. The column stays empty until all games have shown their
    /// results, because the balance would reveal them.
    /// </summary>
    public bool IsBalance { get; init; }

    /// <summary>For rows with two lines of text: the font size, and how far the text stands below the centre of the row.</summary>
    public (float Size, float OffsetY)? LineLayout { get; init; }
}

/// <summary>A list that requests its records from the server each time it is shown.</summary>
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

        foreach (Column<T> column in Columns)
        {
            TextPosition position = new(column.X, headerY, column.Align, IsOnCanvas: false);
            node.Add(Ui.Text("head", position, column.Header, new(17, FontWeight.Bold, Palette.Caption)));
        }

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
        page = 1;
        isComplete = CreatePageRequest == null;
        this.LoadList(loadingIndicator, CreateRequest(), reply => AddRecords(ReadRecords(reply)));
    }

    protected override void OnUpdate(double seconds)
    {
        if (isLoaded && !isComplete && !nextPageIndicator.Active && scroll.IsAtEnd)
        {
            nextPageIndicator.Active = true;
            page++;
            this.SendAndWait(CreatePageRequest!(page), reply => AddRecords(ReadRecords(reply)), onRefused: () =>
            {
                isComplete = true;
                nextPageIndicator.Active = false;
            });
        }
    }

    private void AddRecords(IReadOnlyList<T> newRecords)
    {
        T[] addedRecords = [.. newRecords.Where(record => !records.Contains(record))];
        // The list is also complete if the server ignores the page number and sends the same records again.
        isComplete |= addedRecords.Length == 0;
        records.AddRange(addedRecords);
        isLoaded = true;
        nextPageIndicator.Active = false;
        hidesBalance = Array.Exists(Columns, static column => column.IsBalance) && Host.Get<MoneyManager>().HasPendingResult(Host.Now);
        Show();
        if (hidesBalance)
        {
            this.RunAfterPendingResults(ShowBalance);
        }

        rows.Node.ArrangeChildrenNow(); // the layout must be up to date, because OnUpdate checks whether the end of the list is visible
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
        int rowKey = 0;
        int rowIndex = 0;
        emptyMessage.Text = GetEmptyMessage();
        T[] shownRecords = [.. records.Where(record => Tabs == null || Tabs.Value.GetTabIndex(record) == tabs.SelectedIndex)];
        rows.Show(shownRecords, _ => rowKey++, (row, record) =>
        {
            row.Get<DrawingView>().Drawing = RowSurface.ForRow(rowIndex);
            rowIndex++;
            for (int i = 0; i < Columns.Length; i++)
            {
                Column<T> column = Columns[i];
                Label label = row.Children[i].Get<Label>();
                label.UsesMarkup = false;
                label.Text = hidesBalance && column.IsBalance ? "" : column.GetText(record);
                label.Colour = column.GetColour(record);
            }

            if (GetPictureName != null)
            {
                row.Get<Picture>("picture").Name = GetPictureName(record);
            }

            Node.FindUpwards<GameWindow>()?.AdjustFontSizes(row);
            LimitTextWidths(row);
        });
    }

    // A left-aligned text and a right-aligned text to its right could overlap. They share the space between them in proportion to the
    // widths of the texts.
    private void LimitTextWidths(Node row)
    {
        const float MinTextGap = 12;
        Label[] labels = [.. Columns.Select((_, i) => row.Children[i].Get<Label>())];
        Array.ForEach(labels, static label => label.MaxWidth = 0);
        float[] maxWidths = [.. Columns.Select(static column => column.MaxWidth > 0 ? column.MaxWidth : float.MaxValue)];
        float[] widths = [.. labels.Select((label, i) => Math.Min(label.PreferredWidth, maxWidths[i]))];
        for (int i = 0; i < Columns.Length; i++)
        {
            for (int j = i + 1; j < Columns.Length; j++)
            {
                Column<T> leftColumn = Columns[i];
                Column<T> rightColumn = Columns[j];
                float rightExtent = 1 - GetFractionLeftOfAnchor(leftColumn.Align);
                float leftExtent = GetFractionLeftOfAnchor(rightColumn.Align);
                float neededWidth = rightExtent * widths[i] + leftExtent * widths[j];
                // Texts on different lines of the row cannot overlap.
                bool canOverlap = (leftColumn.LineLayout?.OffsetY ?? 0) * (rightColumn.LineLayout?.OffsetY ?? 0) >= 0;
                if (neededWidth > 0 && rightColumn.X > leftColumn.X && canOverlap)
                {
                    float widthFactor = (rightColumn.X - leftColumn.X - MinTextGap) / neededWidth;
                    maxWidths[i] = rightExtent > 0 ? Math.Min(maxWidths[i], widths[i] * widthFactor) : maxWidths[i];
                    maxWidths[j] = leftExtent > 0 ? Math.Min(maxWidths[j], widths[j] * widthFactor) : maxWidths[j];
                }
            }
        }

        for (int i = 0; i < labels.Length; i++)
        {
            labels[i].MaxWidth = maxWidths[i] < float.MaxValue ? maxWidths[i] : 0;
        }

        static float GetFractionLeftOfAnchor(Align align) => align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f };
    }
}
