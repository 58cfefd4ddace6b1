namespace Korval.Look;

/// <summary>Shows a text message that the player has to send from a phone. The player can copy the number and the text.</summary>
public sealed class SmsDialog : Component
{
    // These parts are assigned in Ui.SmsDialog.
    internal Popup popup = null!;
    internal Label number = null!, text = null!;

    public void Open(string number, string text)
    {
        this.number.Text = number;
        this.text.Text = text;
        popup.Open();
    }

    internal void CopyToClipboard(Label label)
    {
        Host.Input.Clipboard.Text = label.Text;
        Toasts.Show(Host, ToastKind.Success, "Đã sao chép");
    }
}

public static partial class Ui
{
    /// <summary>Creates the dialog. It is hidden until <see cref="Look.SmsDialog.Open"/> is called.</summary>
    public static Node SmsDialog(string name)
    {
        SmsDialog message = new();
        Node window = Window("window", Box.OnCanvas(503, 318, 700, 306), "Gửi tin nhắn", null,
            Text("hint", TextPosition.Centre(350, 78).InParent, "Hãy gửi tin nhắn này từ điện thoại của bạn.", TextStyles.Body),
            Text("label", TextPosition.Left(38, 120).InParent, "Soạn tin nhắn", TextStyles.Label),
            ReadOnlyField("text", Box.InParent(34, 130, 416, 58)).AssignTo(out message.text),
            Button("copy text", Box.InParent(34, 206, 416, 60), "Sao chép tin nhắn",
                clicked: () => message.CopyToClipboard(message.text), icon: "copy"),
            Text("label", TextPosition.Left(470, 120).InParent, "Gửi đến số", TextStyles.Label),
            ReadOnlyField("number", Box.InParent(466, 130, 200, 58), "phone").AssignTo(out message.number),
            Button("copy number", Box.InParent(466, 206, 200, 60), "Sao chép", ButtonColour.Blue,
                () => message.CopyToClipboard(message.number), "copy"));
        return Dialog(name, window, hasCloseButton: true).AssignTo(out message.popup).With(message);
    }

    /// <summary>Creates a box that looks like a text field, but shows a text that the player cannot edit.</summary>
    public static Node ReadOnlyField(string name, Box box, string? icon = null, string text = "")
    {
        float left = icon == null ? 18 : 60;
        Label label = new(text, TextStyles.Body, Align.Left) { UsesMarkup = false };
        Node node = Surface(name, box, new FieldBackground(FieldState.Normal),
            new Node("value", Box.InParent(left, 0, box.Width - left - 16, box.Height), label));
        return icon == null ? node : node.With(Icon(icon, Box.InParent(18, (box.Height - 27) / 2, 27, 27), Palette.MutedBlue));
    }
}
