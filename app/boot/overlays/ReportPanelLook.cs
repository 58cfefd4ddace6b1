using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class ReportPanelLook
{
    // Other clients read no longer texts.
    private const int MostLetters = 250;

    public static Node Make()
    {
        ReportPanel panel = new();
        return Ui.Dialog("report panel", Ui.Window("window", On(601, 281, 504, 398), " ", null,
            Ui.Text("label", Left(36, 82).Inside, "", Texts.Secondary).As(out panel.label),
            Ui.Text("recipient", Left(36, 82).Inside, "", Texts.Name).As(out panel.recipient),
            Ui.Field("text", In(36, 104, 432, 168), limit: MostLetters, manyLines: true).As(out panel.field),
            Ui.Button("send", In(36, 296, 432, 62), " ", size: 27).As(out panel.send)).TitleAs(out panel.title), close: true).As(out panel.popup).With(panel);
    }

    public static void Write(ReportPanel panel, string title, string label, string recipient, string send)
    {
        panel.title.Text = title;
        (panel.label.Text, panel.recipient.Tags, panel.recipient.Text) = (label, false, recipient);
        panel.recipient.Node.X = 36 + panel.label.PreferredWidth + 10;
        panel.send.Node.SetText(send);
    }
}
