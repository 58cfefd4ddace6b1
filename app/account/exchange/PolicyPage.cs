using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Exchange;

/// <summary>Who may exchange what.</summary>
internal sealed class PolicyPage : TabPage
{
    /// <summary>Stands for what a player of that kind cannot do.</summary>
    public const string None = "N/A";

    private Label heading = null!;
    private TextTable table = null!;

    public static Node Make()
    {
        PolicyPage page = new();
        return Ui.Group("RULE", All,
            FrameLook.Content(column: false, tabs: true),
            Ui.Text("heading", Left(235, 270, 1240), "", new(24, Weight.ExtraBold, Palette.Gold2)).As(out page.heading),
            TextTable.Make(296, [34, 284, 534, 784, 1034], "Chưa có quy định nào.", out page.table),
            page).Hidden();
    }

    public override void RequestTabData() => Load(new("CASH_OUT.GET_POLICY"), reply =>
    {
        string title = reply.ReadString();
        List<string[]> rows = reply.ReadList(reply.ReadByte(), static row => new[]
        {
            row.ReadString(), row.ReadString(), Allowed(row.ReadString()), Allowed(row.ReadString()), Share(row.ReadString()),
        });
        heading.Text = title;
        table.Show(rows);
    });

    private static string Allowed(string text) => text == "Không thể đổi thưởng" ? None : text;
    private static string Share(string text) => text == "-1" ? None : text + "%";
}
