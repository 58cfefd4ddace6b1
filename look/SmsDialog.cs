/*
 * Shows a message and its destination number in two read-only fields, with a copy button under
 * each. MakeNode builds the node tree and fills the component's popup and label fields along the
 * way. Open then writes both labels and shows the popup. The copy buttons read the labels back, so
 * the labels are the one store of both values.
 */
namespace Korval.Look;

/// <summary>Shows a text message that the player has to send from a phone. The player can copy the number and the text.</summary>
public sealed class SmsDialog : Component
{
    private Popup popup = null!;
    private Label number = null!, text = null!;

    private SmsDialog() { }

    /// <summary>Creates the dialog. It is hidden until <see cref="Open"/> is called.</summary>
    public static Node MakeNode(string name)
    {
        // The component exists before the window because the out arguments write to its fields and
        // the button lambdas capture it. The lambdas read those fields on a click, when they have
        // been set.
        SmsDialog message = new();
        Node window = Ui.Window("window", Box.OnCanvas(503, 318, 700, 306), "Gửi tin nhắn", null,
            Ui.Text("hint", TextPosition.Centre(350, 78).InParent, "Hãy gửi tin nhắn này từ điện thoại của bạn.", TextStyles.Body),
            Ui.Text("label", TextPosition.Left(38, 120).InParent, "Soạn tin nhắn", TextStyles.Label),
            Ui.ReadOnlyField("text", Box.InParent(34, 130, 416, 58)).AssignTo(out message.text),
            Ui.Button("copy text", Box.InParent(34, 206, 416, 60), "Sao chép tin nhắn",
                clicked: () => message.CopyToClipboard(message.text), icon: "copy"),
            Ui.Text("label", TextPosition.Left(470, 120).InParent, "Gửi đến số", TextStyles.Label),
            Ui.ReadOnlyField("number", Box.InParent(466, 130, 200, 58), "phone").AssignTo(out message.number),
            Ui.Button("copy number", Box.InParent(466, 206, 200, 60), "Sao chép", ButtonColour.Blue,
                () => message.CopyToClipboard(message.number), "copy"));
        return Ui.Dialog(name, window, hasCloseButton: true).AssignTo(out message.popup).With(message);
    }

    public void Open(string number, string text)
    {
        this.number.Text = number;
        this.text.Text = text;
        popup.Open();
    }

    private void CopyToClipboard(Label label)
    {
        Host.Input.Clipboard.Text = label.Text;
        Toasts.Show(Host, ToastKind.Success, "Đã sao chép");
    }
}
