namespace Korval.Look;

/// <summary>Stands for a page that is open in the player's browser, until the player or the game closes it.</summary>
public sealed class WebPage : Component
{
    private string address = "";

    /// <summary>Told whenever the panel has closed.</summary>
    public Action? Closed { get; set; }

    public bool IsOpen => Node.Get<Popup>().IsOpen;

    protected override void OnCreated()
    {
        Node.Get<Popup>().Closed = () => Closed?.Invoke();
        Node.Get<Button>("again").LayoutClicked = Browse;
        Node.Get<Button>("done").LayoutClicked = Close;
        Node.Get<Button>("copy").LayoutClicked = () =>
        {
            Host.Input.Clipboard.Text = address;
            Toasts.Show(Host, Toast.Good, "Đã sao chép");
        };
    }

    /// <summary>Opens the browser, and the panel before it. False for what is no web address: then nothing opens.</summary>
    public bool Open(string? address)
    {
        if (!Addresses.IsWeb(address))
        {
            Host.Log.Warning("A page was not opened: it has no web address.");
            Toasts.Show(Host, Toast.Bad, "Không mở được trang này");
            return false;
        }

        this.address = address!;
        Node.Get<Label>("host/value").Text = new Uri(this.address).IdnHost;
        Node.Get<Popup>().Open();
        Browse();
        return true;
    }

    public void Close() => Node.Get<Popup>().Close();

    private void Browse()
    {
        bool opened = Host.Get<Outside>().Open(address);
        Node.Find("opened")!.Active = Node.Find("done")!.Active = opened;
        Node.Find("no browser")!.Active = Node.Find("copy")!.Active = !opened;
    }
}

public static partial class Ui
{
    /// <summary>Closed at first; <see cref="Look.WebPage.Open"/> opens it.</summary>
    public static Node WebPage(string name, string title = "Trang web") => Dialog(name, Window("window", Box.On(573, 310, 560, 318), title, null,
        FixedField("host", Box.In(34, 58, 492, 58), "open-outside"),
        Paragraph("opened", Box.In(34, 130, 492, 68), "Trang đã mở trong trình duyệt của bạn.\nXong việc, hãy quay lại đây.", Texts.Body, Align.Middle, 0.5f),
        Paragraph("no browser", Box.In(34, 130, 492, 68), "Không mở được trình duyệt.\nHãy sao chép địa chỉ để mở ở nơi khác.", Texts.Body.In(Palette.Red1), Align.Middle, 0.5f),
        Button("again", Box.In(34, 218, 238, 60), "Mở lại", ButtonColour.Blue),
        Button("done", Box.In(288, 218, 238, 60), "Xong"),
        Button("copy", Box.In(288, 218, 238, 60), "Sao chép", icon: "copy")), close: true).With(new WebPage());
}
