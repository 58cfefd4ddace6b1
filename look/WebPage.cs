namespace Korval.Look;

/// <summary>Stands for a page that is open in the player's browser, until the player or the game closes it.</summary>
public sealed class WebPage : Component
{
    private string address = "";

    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label host = null!;
    internal Node opened = null!, noBrowser = null!;
    internal Button again = null!, done = null!, copy = null!;

    /// <summary>Told whenever the panel has closed.</summary>
    public Action? Closed { get; set; }

    public bool IsOpen => popup.IsOpen;

    protected override void OnCreated()
    {
        popup.Closed = () => Closed?.Invoke();
        again.LayoutClicked = Browse;
        done.LayoutClicked = Close;
        copy.LayoutClicked = () =>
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
        host.Text = new Uri(this.address).IdnHost;
        popup.Open();
        Browse();
        return true;
    }

    public void Close() => popup.Close();

    private void Browse()
    {
        bool isOpen = Host.Get<Outside>().Open(address);
        opened.Active = done.Node.Active = isOpen;
        noBrowser.Active = copy.Node.Active = !isOpen;
    }
}

public static partial class Ui
{
    /// <summary>Closed at first; <see cref="Look.WebPage.Open"/> opens it.</summary>
    public static Node WebPage(string name, string title = "Trang web")
    {
        WebPage page = new();
        return Dialog(name, Window("window", Box.On(573, 310, 560, 318), title, null,
            FixedField("host", Box.In(34, 58, 492, 58), "open-outside").As(out page.host),
            Paragraph("opened", Box.In(34, 130, 492, 68), "Trang đã mở trong trình duyệt của bạn.\nXong việc, hãy quay lại đây.", Texts.Body, Align.Middle, 0.5f).As(out page.opened),
            Paragraph("no browser", Box.In(34, 130, 492, 68), "Không mở được trình duyệt.\nHãy sao chép địa chỉ để mở ở nơi khác.", Texts.Body.In(Palette.Red1), Align.Middle, 0.5f).As(out page.noBrowser),
            Button("again", Box.In(34, 218, 238, 60), "Mở lại", ButtonColour.Blue).As(out page.again),
            Button("done", Box.In(288, 218, 238, 60), "Xong").As(out page.done),
            Button("copy", Box.In(288, 218, 238, 60), "Sao chép", icon: "copy").As(out page.copy)), close: true).As(out page.popup).With(page);
    }
}
