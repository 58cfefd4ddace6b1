namespace Korval.Look;

/// <summary>Tells the player that a web page is open in the browser. The dialog stays until the player or the game closes it.</summary>
public sealed class WebPageDialog : Component
{
    private Popup popup = null!;
    private Label hostName = null!;
    private Node pageOpenedMessage = null!, noBrowserMessage = null!;
    private Button reopenButton = null!, doneButton = null!, copyButton = null!;
    private string address = "";

    private WebPageDialog() { }

    /// <summary>Creates the dialog. It is hidden until <see cref="Open"/> is called.</summary>
    public static Node MakeNode(string name, string title = "Trang web")
    {
        WebPageDialog page = new();
        Node window = Ui.Window("window", Box.OnCanvas(573, 310, 560, 318), title, null,
            Ui.ReadOnlyField("host", Box.InParent(34, 58, 492, 58), "open-outside").AssignTo(out page.hostName),
            Ui.Paragraph("opened", Box.InParent(34, 130, 492, 68),
                "Trang đã mở trong trình duyệt của bạn.\nXong việc, hãy quay lại đây.",
                TextStyles.Body, Align.Centre, 0.5f).AssignTo(out page.pageOpenedMessage),
            Ui.Paragraph("no browser", Box.InParent(34, 130, 492, 68),
                "Không mở được trình duyệt.\nHãy sao chép địa chỉ để mở ở nơi khác.",
                TextStyles.Body.WithFill(Palette.Red1), Align.Centre, 0.5f).AssignTo(out page.noBrowserMessage),
            Ui.Button("again", Box.InParent(34, 218, 238, 60), "Mở lại", ButtonColour.Blue).AssignTo(out page.reopenButton),
            Ui.Button("done", Box.InParent(288, 218, 238, 60), "Xong").AssignTo(out page.doneButton),
            Ui.Button("copy", Box.InParent(288, 218, 238, 60), "Sao chép", icon: "copy").AssignTo(out page.copyButton));
        return Ui.Dialog(name, window, hasCloseButton: true).AssignTo(out page.popup).With(page);
    }

    /// <summary>Called when the dialog has closed.</summary>
    public Action? Closed { get; set; }

    public bool IsOpen => popup.IsOpen;

    protected override void OnCreated()
    {
        popup.Closed = () => Closed?.Invoke();
        reopenButton.BeforeClicked = OpenBrowser;
        doneButton.BeforeClicked = Close;
        copyButton.BeforeClicked = () =>
        {
            Host.Input.Clipboard.Text = address;
            Toasts.Show(Host, ToastKind.Success, "Đã sao chép");
        };
    }

    /// <summary>
    /// Opens a page in the browser and shows the dialog. If the address is not a valid web address, opens nothing and returns
    /// false.
    /// </summary>
    public bool Open(string? address)
    {
        if (!WebAddress.IsValid(address))
        {
            Host.Log.Warning("A page was not opened, because its address is not a valid web address.");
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
        pageOpenedMessage.Active = doneButton.Node.Active = isOpen;
        noBrowserMessage.Active = copyButton.Node.Active = !isOpen;
    }
}
