/*
 * Loads the exchange policy and shows it as a heading above a five-column table. RequestTabData
 * reads the title first and then the rows, passing the last three cells through Allowed or Share,
 * which put None where something does not apply.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Exchange;

/// <summary>Who may exchange what.</summary>
internal sealed class PolicyPage : TabPage
{
    /// <summary>Stands for what a player of that kind cannot do.</summary>
    public const string None = "N/A";

    /// <summary>
    /// One list supplies both the headers and the table columns, so the two stay aligned. A new
    /// column also needs another cell in RequestTabData.
    /// </summary>
    private static readonly (string Head, float X)[] columns = [("Phần thưởng", 34), ("Mệnh giá", 284), ("Được hủy", 534), ("Trả thưởng", 784), ("Phí", 1034)];

    private Label heading = null!;
    private Node heads = null!;
    private TextTable table = null!;

    public static Node Make()
    {
        PolicyPage page = new();
        return Ui.Group("RULE", All,
            FrameLook.Content(column: false, tabs: true),
            Ui.Text("heading", Left(235, 270, 1240), "", new(24, Weight.ExtraBold, Palette.Gold2)).As(out page.heading),
            Ui.Group("heads", All, [.. columns.Select(static column => HistoryPage.Head(column.Head, 201 + column.X, 312))]).Hidden().As(out page.heads),
            TextTable.Make(328, [.. columns.Select(static column => column.X)], "Chưa có quy định nào.", out page.table),
            page).Hidden();
    }

    public override void RequestTabData() => Load(new("CASH_OUT.GET_POLICY"), reply =>
    {
        string title = reply.ReadString();
        List<string[]> rows = reply.ReadList(static row => new[]
        {
            row.ReadString(), row.ReadString(), Allowed(row.ReadString()), Allowed(row.ReadString()), Share(row.ReadString()),
        });
        heading.Text = title;
        // The column headers are hidden while there are no rows, leaving the message for an empty
        // table on its own.
        heads.Active = rows.Count > 0;
        table.Show(rows);
    });

    /// <summary>
    /// Only this exact sentence is replaced; any other wording is shown as received.
    /// </summary>
    private static string Allowed(string text) => text == "Không thể đổi thưởng" ? None : text;
    private static string Share(string text) => text == "-1" ? None : text + "%";
}
