namespace Korval.Look;

/// <summary>Stands for a page that is open in the player's browser, until the player or the game closes it.</summary>
public sealed class WebPageDialog : Component
{
    private string address = "";

    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label hostName = null!;
    internal Node openedMessage = null!, noBrowserMessage = null!;
    internal Button reopen = null!, done = null!, copy = null!;

    /// <summary>Told whenever the panel has closed.</summary>
    public Action? Closed { get; set; }

    public bool IsOpen => popup.IsOpen;

    protected override void OnCreated()
    {
        popup.Closed = () => Closed?.Invoke();
        reopen.BuiltInClicked = OpenBrowser;
        done.BuiltInClicked = Close;
        copy.BuiltInClicked = () =>
        {
            Host.Input.Clipboard.Text = address;
            Toasts.Show(Host, ToastKind.Success, "Đã sao chép");
        };
    }

    /// <summary>Opens the browser, and the panel before it. False for what is no web address: then nothing opens.</summary>
    public bool Open(string? address)
    {
        if (!WebAddress.IsValid(address))
        {
            Host.Log.Warning("A page was not opened: it has no web address.");
            Toasts.Show(Host, ToastKind.Error, "Không mở được trang này");
            return false;
        }

        this.address = address!;
        hostName.Text = new Uri(this.address).IdnHost;
        popup.Open();
        OpenBrowser();
        return true;
    }

    public void Close() => popup.Close();

    private void OpenBrowser()
    {
        bool isOpen = Host.Get<Browser>().Open(address);
        openedMessage.Active = done.Node.Active = isOpen;
        noBrowserMessage.Active = copy.Node.Active = !isOpen;
    }
}

public static partial class Ui
{
    /// <summary>Closed at first; <see cref="Look.WebPageDialog.Open"/> opens it.</summary>
    public static Node WebPageDialog(string name, string title = "Trang web")
    {
        WebPageDialog page = new();
        return Dialog(name, Window("window", Box.On(573, 310, 560, 318), title, null,
            ReadOnlyField("host", Box.InParent(34, 58, 492, 58), "open-outside").AssignTo(out page.hostName),
            Paragraph("opened", Box.InParent(34, 130, 492, 68), "Trang đã mở trong trình duyệt của bạn.\nXong việc, hãy quay lại đây.", TextStyles.Body, Align.Centre, 0.5f).AssignTo(out page.openedMessage),
            Paragraph("no browser", Box.InParent(34, 130, 492, 68), "Không mở được trình duyệt.\nHãy sao chép địa chỉ để mở ở nơi khác.", TextStyles.Body.WithFill(Palette.Red1), Align.Centre, 0.5f).AssignTo(out page.noBrowserMessage),
            Button("again", Box.InParent(34, 218, 238, 60), "Mở lại", ButtonColour.Blue).AssignTo(out page.reopen),
            Button("done", Box.InParent(288, 218, 238, 60), "Xong").AssignTo(out page.done),
            Button("copy", Box.InParent(288, 218, 238, 60), "Sao chép", icon: "copy").AssignTo(out page.copy)), close: true).AssignTo(out page.popup).With(page);
    }
}
