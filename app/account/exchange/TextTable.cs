using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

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
            row.Add(Ui.Text("text" + i, Left(columns[i], 37, end - columns[i] - 16).Inside, "", Texts.Name.Sized(20)));
        }

        return row;
    }

    public void Show(IReadOnlyList<string[]> texts)
    {
        int place = 0;
        rows.Show(texts, static row => row, (row, cells) =>
        {
            row.Get<Skin>().Drawing = RowSurface.Of(place++);
            for (int i = 0; i < columns.Length; i++)
            {
                Label text = row.Get<Label>("text" + i);
                (text.Text, text.Colour) = (cells[i], cells[i] == PolicyPage.None ? Palette.Soft : Palette.Cream);
            }
        });
    }
}
