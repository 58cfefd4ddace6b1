namespace Korval.Look;

/// <summary>A text message that the player sends from a phone: this computer can only hand over number and words.</summary>
public sealed class PhoneMessage : Component
{
    private string number = "", text = "";

    protected override void OnCreated()
    {
        Node.Get<Button>("copy text").LayoutClicked = () => Copy(text);
        Node.Get<Button>("copy number").LayoutClicked = () => Copy(number);
    }

    public void Open(string number, string text)
    {
        (this.number, this.text) = (number, text);
        Node.Get<Label>("number/value").Text = number;
        Node.Get<Label>("text/value").Text = text;
        Node.Get<Popup>().Open();
    }

    private void Copy(string what)
    {
        Host.Input.Clipboard.Text = what;
        Toasts.Show(Host, Toast.Good, "Đã sao chép");
    }
}

public static partial class Ui
{
    /// <summary>Closed at first; <see cref="Look.PhoneMessage.Open"/> opens it.</summary>
    public static Node PhoneMessage(string name) => Dialog(name, Window("window", Box.On(503, 318, 700, 306), "Gửi tin nhắn", null,
        Text("hint", TextPlace.Mid(350, 78).Inside, "Hãy gửi tin nhắn này từ điện thoại của bạn.", Texts.Body),
        Text("label", TextPlace.Left(38, 120).Inside, "Soạn tin nhắn", Texts.Label),
        FixedField("text", Box.In(34, 130, 416, 58)),
        Button("copy text", Box.In(34, 206, 416, 60), "Sao chép tin nhắn", icon: "copy"),
        Text("label", TextPlace.Left(470, 120).Inside, "Gửi đến số", Texts.Label),
        FixedField("number", Box.In(466, 130, 200, 58), "phone"),
        Button("copy number", Box.In(466, 206, 200, 60), "Sao chép", ButtonColour.Blue, icon: "copy")), close: true).With(new PhoneMessage());

    /// <summary>Looks like an input and holds a text that only the program changes.</summary>
    public static Node FixedField(string name, Box box, string? icon = null, string text = "")
    {
        float left = icon == null ? 18 : 60;
        Node node = Surface(name, box, new FieldBox(FieldState.Normal),
            new Node("value", Box.In(left, 0, box.Width - left - 16, box.Height), new Label(text, Texts.Body, Align.Left) { Tags = false }));
        return icon == null ? node : node.With(Icon(icon, Box.In(18, (box.Height - 27) / 2, 27, 27), Palette.Quiet));
    }
}
