namespace Korval.Boot.Login;

/// <summary>Helps players who have forgotten their password: by a text message from their phone, or on a web page.</summary>
internal sealed class PasswordRecovery : Component
{
    /// <summary>The address of the web page; empty until the server has sent it.</summary>
    public string PageAddress { get; private set; } = "";

    /// <summary>Requests the address of the web page, so that the page opens without delay later.</summary>
    public void Prepare()
    {
        if (PageAddress.Length == 0)
        {
            // Errors are hidden because the address is requested again when the player needs it.
            this.SendAndWait(PageAddressRequest, reply => PageAddress = reply.ReadString(), hidesErrors: true);
        }
    }

    private static OutgoingRequest PageAddressRequest => new OutgoingRequest("LOST_PWD.URL").WriteString(AppUtil.PlatformTag);

    /// <summary>Lets the player select one of the two ways.</summary>
    /// <param name="name">The name of the player's account; empty if it is unknown.</param>
    /// <param name="pressedControl">The control that the player pressed. It is disabled while the address of the page is requested.</param>
    /// <param name="onPageOpened">Called if the player selects the web page, when it opens.</param>
    public void Start(string name, Control pressedControl, Action onPageOpened) => Host.Get<Panels.AppPanels>().ShowChoice(
        "Quên mật khẩu",
        "Bạn muốn lấy lại bằng cách nào?",
        "Tin nhắn",
        () => Host.Get<IAppPanels>().ShowSmsDialog(
            Host.Get<AppUtil>().Settings.AccountSmsNumber, "NE MK " + (name.Length > 0 ? name : "<tên tài khoản>")),
        "Trang web",
        () => showPassLostPanel(pressedControl, onPageOpened));

    private void showPassLostPanel(Control pressedControl, Action onPageOpened)
    {
        if (PageAddress.Length > 0)
        {
            OpenPage();
            return;
        }

        pressedControl.SendAndWait(PageAddressRequest, reply =>
        {
            PageAddress = reply.ReadString();
            OpenPage();
        }, pressedControl: pressedControl);

        void OpenPage()
        {
            onPageOpened();
            Host.TryGet<IWebPages>()?.openWebview(PageAddress, recovery: true);
        }
    }
}
