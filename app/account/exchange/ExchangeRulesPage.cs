/*
 * Shows a heading and a table of exchange rules, both from the server. RequestTabData reads the
 * title and the rows, and FormatRule and FormatFee turn special values into
 * TextTable.NotApplicable, which the table draws in another colour.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Exchange;

/// <summary>The page with the rules for exchanging rewards.</summary>
internal sealed class ExchangeRulesPage : TabPage
{
    /// <summary>
    /// X is relative to the left edge of a row, which TextTable places at 201. Headers lie on the
    /// canvas and need that offset added: 201 + 34 = 235.
    /// </summary>
    private static readonly (string Header, float X)[] columns =
    [
        ("Phần thưởng", 34), ("Mệnh giá", 284), ("Được hủy", 534), ("Trả thưởng", 784), ("Phí", 1034),
    ];

    private Label heading = null!;
    private Node headers = null!;
    private TextTable table = null!;

    public static Node MakeNode()
    {
        ExchangeRulesPage page = new();
        return Ui.Group("RULE", FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            Ui.Text("heading", Left(235, 270, 1240), "", new(24, FontWeight.ExtraBold, Palette.Gold2)).AssignTo(out page.heading),
            Ui.Group("heads", FillParent,
                [.. columns.Select(static column => TextTable.MakeHeader(column.Header, 201 + column.X, 312))])
                .Hidden().AssignTo(out page.headers),
            TextTable.MakeNode(328, [.. columns.Select(static column => column.X)], "Chưa có quy định nào.", out page.table),
            page).Hidden();
    }

    public override void RequestTabData() => Load(new("CASH_OUT.GET_POLICY"), reply =>
    {
        string title = reply.ReadString();
        // Each row must yield as many cells as there are columns, since TextTable reads one cell
        // per column and would fail on a shorter array.
        List<string[]> rows = reply.ReadList(static row => new[]
        {
            row.ReadString(), row.ReadString(), FormatRule(row.ReadString()), FormatRule(row.ReadString()), FormatFee(row.ReadString()),
        });
        heading.Text = title;
        headers.Active = rows.Count > 0;
        table.Show(rows);
    });

    private static string FormatRule(string text) => text == "Không thể đổi thưởng" ? TextTable.NotApplicable : text;
    /// <summary>
    /// The fee arrives as text: "5" becomes "5%", while "-1" becomes "N/A".
    /// </summary>
    private static string FormatFee(string text) => text == "-1" ? TextTable.NotApplicable : text + "%";
}
