using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Exchange;

/// <summary>A table whose cells show texts from the server.</summary>
internal sealed class TextTable(float[] columnPositions) : Component
{
    /// <summary>Shown instead of a value that does not apply to a row.</summary>
    public const string NotApplicable = "N/A";

    private RowList<string[]> rows = null!;

    /// <param name="y">The upper edge of the table on the canvas.</param>
    /// <param name="columnPositions">The left edge of each column within a row.</param>
    /// <param name="emptyText">Shown if the table has no rows.</param>
    public static Node MakeNode(float y, float[] columnPositions, string emptyText, out TextTable table)
    {
        table = new(columnPositions);
        return Ui.Rows("table", OnCanvas(201, y, 1304, 840 - y), 9, table.MakeRow, out table.rows,
            Ui.EmptyListMessage(1304, 786 - y, emptyText, "menu/exchange")).With(table);
    }

    /// <summary>Creates the text above a column. The position is the left end of its baseline on the canvas.</summary>
    public static Node MakeHeader(string text, float x, float y) => Ui.Text("head", Left(x, y), text, new(18, FontWeight.Bold, Palette.Caption));

    private Node MakeRow()
    {
        Node row = new("row", InParent(0, 0, 1304, 60), new DrawingView());
        for (int i = 0; i < columnPositions.Length; i++)
        {
            float columnEnd = i + 1 < columnPositions.Length ? columnPositions[i + 1] : 1290;
            Box cell = InParent(columnPositions[i], 0, columnEnd - columnPositions[i] - 16, 60);
            row.Add(Ui.Paragraph("text" + i, cell, "", TextStyles.Name.WithSize(20), verticalAlign: 0.5f));
        }

        return row;
    }

    public void Show(IReadOnlyList<string[]> texts) => rows.Show(texts, static (cells, _) => cells, FillRow);

    private void FillRow(Node row, string[] cells, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index);
        Label[] labels = [.. columnPositions.Select((_, i) => row.Get<Label>("text" + i))];
        for (int i = 0; i < columnPositions.Length; i++)
        {
            labels[i].Text = cells[i];
            labels[i].Colour = cells[i] == NotApplicable ? Palette.SoftBlue : Palette.Cream;
        }

        row.Height = Math.Max(60, 26 + labels.Max(static label => label.PreferredHeight));
        Array.ForEach(labels, label => label.Node.Box = label.Node.Box with { Y = 0, Height = row.Height });
    }
}
