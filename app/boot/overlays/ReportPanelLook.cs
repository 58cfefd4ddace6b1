/*
 * Builds the dialog of a ReportPanel and fills in its texts. MakeNode creates the panel, stores
 * the parts in its fields while the tree is built and attaches it to the dialog. SetTexts uses
 * these fields, so it needs a panel whose parts have been assigned.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

internal static class ReportPanelLook
{
    // Other clients do not show longer texts.
    private const int MaxTextLength = 250;

    public static Node MakeNode()
    {
        ReportPanel panel = new();
        Node window = Ui.Window("window", OnCanvas(601, 281, 504, 398), " ", null,
            Ui.Text("label", Left(36, 82).InParent, "", TextStyles.Secondary).AssignTo(out panel.label),
            Ui.Text("recipient", Left(36, 82).InParent, "", TextStyles.Name).AssignTo(out panel.recipient),
            Ui.Field("text", InParent(36, 104, 432, 168), maxLength: MaxTextLength, isMultiline: true).AssignTo(out panel.messageField),
            Ui.Button("send", InParent(36, 296, 432, 62), " ", fontSize: 27).AssignTo(out panel.sendButton)).AssignTitleTo(out panel.title);
        return Ui.Dialog("report panel", window, hasCloseButton: true).AssignTo(out panel.popup).With(panel);
    }

    public static void SetTexts(ReportPanel panel, string title, string label, string recipient, string sendButtonText)
    {
        panel.title.Text = title;
        panel.label.Text = label;
        panel.recipient.UsesMarkup = false;
        panel.recipient.Text = recipient;
        // The 36 repeats the label's left edge from MakeNode. A label 100 wide puts the name at
        // 146; the label's text must be set first, since the width follows from it.
        panel.recipient.Node.X = 36 + panel.label.PreferredWidth + 10;
        panel.sendButton.Node.SetText(sendButtonText);
    }
}
