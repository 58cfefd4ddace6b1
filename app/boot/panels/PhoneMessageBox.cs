/*
 * Builds the dialog once and refills it for each message. Make creates the nodes and ties the
 * buttons to the component, then Show writes the message and number into the labels, which it
 * finds by node name, and opens the popup. The message and page action also stay in fields, where
 * the button handlers read them later.
 */
using Korval.Engine;
using Korval.Engine.Look;
using static Korval.Engine.Box;
using static Korval.Engine.Look.Line;

namespace Korval.Boot.Panels;

/// <summary>A message that the player sends from his phone: its text and its number, ready to be copied.</summary>
internal sealed class PhoneMessageBox : Component
{
    private string text = "";
    private Action? openPage;

    public static Node Make(string name, out PhoneMessageBox box)
    {
        box = new();
        return Ui.Dialog(name, Ui.Window("window", On(601, 296, 504, 368), "Tin nhắn", box.Close,
            Ui.Text("how", Mid(252, 76).Inside, "Soạn tin nhắn này trên điện thoại của bạn:", Texts.Secondary),
            Ui.Well("message", In(34, 94, 436, 62), 14, 0.62f,
                new Node("text", In(18, 0, 338, 62), new Label("", Texts.Money.Sized(25), Align.Left) { Tags = false }),
                Ui.RoundButton("copy", InDisc(400, 31, 24), "copy", clicked: box.Copy)),
            Ui.Text("to", Mid(252, 196).Inside, "gửi đến số", Texts.Secondary),
            new Node("number", In(34, 204, 436, 54), new Label("", Texts.Balance.Sized(38)) { Tags = false }),
            Ui.Button("page", In(34, 274, 210, 60), "Trang web", ButtonColour.Blue, box.OpenPage),
            Ui.Button("done", In(260, 274, 210, 60), "Đã hiểu", clicked: box.Close, shortcut: Key.Enter))).With(box);
    }

    /// <param name="number">Whom the message goes to.</param>
    /// <param name="message">What it says.</param>
    /// <param name="page">Opens a page that does the same, where there is one.</param>
    public void Show(string number, string message, Action? page = null)
    {
        (text, openPage) = (message, page);
        // The path must match the node names given in Make, as must the other names looked up
        // here.
        Node.Get<Label>("message/text").Text = message;
        Node.Get<Label>("number").Text = number;
        Node.Find("page")!.Active = page != null;
        // Without a page button, this one moves to the middle: 142 + 220 / 2 = 252, half the
        // window width of 504. Otherwise it starts at 260, 16 after the page button ends at 244.
        Node.Find("done")!.Box = page == null ? In(142, 274, 220, 60) : In(260, 274, 210, 60);
        Host.Input.SetFocus(null);
        Node.Get<Popup>().Open();
    }

    private void Close() => Node.Get<Popup>().Close();

    private void Copy()
    {
        Host.Input.Clipboard.Text = text;
        Toasts.Show(Host, Toast.Good, "Đã chép tin nhắn");
    }

    private void OpenPage()
    {
        // Closing first means that a popup opened by the action is not closed again here.
        Close();
        openPage?.Invoke();
    }
}
