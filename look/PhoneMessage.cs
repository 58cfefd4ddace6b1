namespace Korval.Look;

/// <summary>A text message that the player sends from a phone: this computer can only hand over number and words.</summary>
public sealed class PhoneMessage : Component
{
    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label number = null!, text = null!;

    public void Open(string number, string text)
    {
        (this.number.Text, this.text.Text) = (number, text);
        popup.Open();
    }

    internal void Copy(Label what)
    {
        Host.Input.Clipboard.Text = what.Text;
        Toasts.Show(Host, Toast.Good, "Đã sao chép");
    }
}

public static partial class Ui
{
    /// <summary>Closed at first; <see cref="Look.PhoneMessage.Open"/> opens it.</summary>
    public static Node PhoneMessage(string name)
    {
        PhoneMessage message = new();
        return Dialog(name, Window("window", Box.On(503, 318, 700, 306), "Gửi tin nhắn", null,
            Text("hint", TextPlace.Mid(350, 78).Inside, "Hãy gửi tin nhắn này từ điện thoại của bạn.", Texts.Body),
            Text("label", TextPlace.Left(38, 120).Inside, "Soạn tin nhắn", Texts.Label),
            FixedField("text", Box.In(34, 130, 416, 58)).As(out message.text),
            Button("copy text", Box.In(34, 206, 416, 60), "Sao chép tin nhắn", clicked: () => message.Copy(message.text), icon: "copy"),
            Text("label", TextPlace.Left(470, 120).Inside, "Gửi đến số", Texts.Label),
            FixedField("number", Box.In(466, 130, 200, 58), "phone").As(out message.number),
            Button("copy number", Box.In(466, 206, 200, 60), "Sao chép", ButtonColour.Blue, () => message.Copy(message.number), "copy")), close: true).As(out message.popup).With(message);
    }

    /// <summary>Looks like an input and holds a text that only the program changes.</summary>
    public static Node FixedField(string name, Box box, string? icon = null, string text = "")
    {
        float left = icon == null ? 18 : 60;
        Node node = Surface(name, box, new FieldBox(FieldState.Normal),
            new Node("value", Box.In(left, 0, box.Width - left - 16, box.Height), new Label(text, Texts.Body, Align.Left) { Tags = false }));
        return icon == null ? node : node.With(Icon(icon, Box.In(18, (box.Height - 27) / 2, 27, 27), Palette.Quiet));
    }
}
