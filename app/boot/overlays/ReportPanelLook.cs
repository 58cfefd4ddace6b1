using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class ReportPanelLook
{
    // Other clients read no longer texts.
    private const int MostLetters = 250;

    public static Node Make() => Ui.Dialog("report panel", Ui.Window("window", On(601, 281, 504, 398), " ", null,
        Ui.Text("label", Left(36, 82).Inside, "", Texts.Secondary),
        Ui.Text("recipient", Left(36, 82).Inside, "", Texts.Name),
        Ui.Field("text", In(36, 104, 432, 168), limit: MostLetters, manyLines: true),
        Ui.Button("send", In(36, 296, 432, 62), " ", size: 27)), close: true).With(new ReportPanel());

    public static void Write(Node panel, string title, string label, string recipient, string send)
    {
        panel.Get<Label>("plaque/title").Text = title;
        Label before = panel.Get<Label>("label"), name = panel.Get<Label>("recipient");
        (before.Text, name.Tags, name.Text) = (label, false, recipient);
        name.Node.X = 36 + before.PreferredWidth + 10;
        panel.Get<Label>("send/label").Text = send;
    }
}
