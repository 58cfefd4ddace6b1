using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>Rows of texts, as the server has written them.</summary>
internal sealed class TextTable(float[] columns) : Component
{
    private RowList<string[]> rows = null!;

    /// <param name="y">Its upper edge on the canvas.</param>
    /// <param name="columns">Where they begin in a row.</param>
    /// <param name="empty">Stands there when there are no rows.</param>
    public static Node Make(float y, float[] columns, string empty, out TextTable table)
    {
        TextTable made = table = new(columns);
        return Ui.Rows("table", On(201, y, 1304, 840 - y), 9, made.Row, out made.rows, Ui.Empty(1304, 786 - y, empty, "menu/exchange")).With(made);
    }

    private Node Row()
    {
        Node row = new("row", In(0, 0, 1304, 60), new Skin());
        for (int i = 0; i < columns.Length; i++)
        {
            float end = i + 1 < columns.Length ? columns[i + 1] : 1290;
            row.Add(Ui.Paragraph("text" + i, In(columns[i], 0, end - columns[i] - 16, 60), "", Texts.Name.Sized(20), upright: 0.5f));
        }

        return row;
    }

    public void Show(IReadOnlyList<string[]> texts)
    {
        int place = 0;
        rows.Show(texts, static row => row, (row, cells) =>
        {
            row.Get<Skin>().Drawing = RowSurface.Of(place++);
            Label[] labels = [.. columns.Select((_, i) => row.Get<Label>("text" + i))];
            for (int i = 0; i < columns.Length; i++)
            {
                (labels[i].Text, labels[i].Colour) = (cells[i], cells[i] == PolicyPage.None ? Palette.Soft : Palette.Cream);
            }

            row.Height = Math.Max(60, 26 + labels.Max(static label => label.PreferredHeight));
            Array.ForEach(labels, label => label.Node.Box = label.Node.Box with { Y = 0, Height = row.Height });
        });
    }
}
