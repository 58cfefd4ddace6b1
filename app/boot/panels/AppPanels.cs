namespace Korval.Boot.Panels;

/// <summary>The boxes through which the whole client talks to its player.</summary>
internal sealed class AppPanels : Component, IAppPanels
{
    private const int LongestToast = 70;

    /// <summary>A server that says something and then closes the link has told why. With more time between them a gift would be the reason.</summary>
    private const double TellsWhy = 1.5;

    private readonly NoticeBox message, question, dialog, disconnected;
    private readonly PhoneMessage phone;
    private readonly Node processing = ProcessingOverlay.Make("processing");

    private SessionData Session => Host.Get<SessionData>();

    public AppPanels(Layers layers)
    {
        layers[Layer.Panels].Add(
            NoticeBox.Make("confirm dialog", out dialog, Stays.WithScreen),
            NoticeBox.Make("small confirm", out question, Stays.WithScreen),
            Ui.PhoneMessage("phone message").As(out phone),
            NoticeBox.Make("version", out NoticeBox version),
            NoticeBox.Make("message", out message));
        layers[Layer.Top].Add(processing, NoticeBox.Make("disconnected", out disconnected));
        Version = version;
    }

    // Who is sent away from a table keeps the page that he has open.
    protected override void OnCreated() => Host.Scenes.Leaving.Listen(UntilDestroyed, _ => Host.Panes.LeaveScreen(isSentBack: Host.Get<GameRegistry>().Table != null));

    /// <summary>News of maintenance and of new versions.</summary>
    public NoticeBox Version { get; }

    public void showProcessing(bool show) => processing.Active = show;

    /// <summary>At a table the clock runs: a short word there goes by itself and covers nothing.</summary>
    public void showError(string text, bool hasToBeRead = false, bool isGood = false, Action? read = null)
    {
        if (!Session.loggedIn)
        {
            Session.LastNews = (text, Host.Now); // whom the server does not let in it sends away
        }

        if (Host.Get<GameRegistry>().Table is { } table && text.Length <= LongestToast && !text.Contains('\n'))
        {
            ShowHint(text, isGood ? Toast.Good : Toast.Hint, table.HintTop);
        }
        else
        {
            message.Show(new("Thông báo", text) { HasToBeRead = hasToBeRead, Read = read });
        }
    }

    private void ShowHint(string text, Toast sign, float tableTop)
    {
        if (Host.Panes.All.OfType<Popup>().LastOrDefault() is { } open)
        {
            const float AboveTheWindow = 102; // and its title
            float top = Host.CanvasHeight - open.Window.ToCanvasPoint(default).Y;
            Toasts.Show(Host, sign, text, Math.Max(8, top - AboveTheWindow));
        }
        else
        {
            const float ButtonsBegin = 1028;
            Toasts.Show(Host, sign, text, tableTop, ButtonsBegin);
        }
    }

    /// <summary>Its only way out is a fresh start.</summary>
    public void showDisconnectPanel(bool show)
    {
        if (!show)
        {
            Host.Get<IAppReset>().ResetApp();
        }
        else if (!disconnected.IsOpen)
        {
            string reason = Version.Text.Length > 0 ? Version.Text : Host.Now - Session.LastNews.At <= TellsWhy ? Session.LastNews.Text : "";
            disconnected.Show(new("Mất kết nối", reason.Length > 0 ? reason : "Mất kết nối với máy chủ.\nVui lòng kết nối lại và đăng nhập.")
            {
                Act = "Kết nối lại",
                Acted = () => showDisconnectPanel(false),
                Closable = false,
            });
            foreach (NoticeBox box in (NoticeBox[])[Version, message])
            {
                if (box.IsOpen && box.Text == reason)
                {
                    box.Close(); // it would peep out behind the box that says the same
                }
            }
        }
    }

    public void ShowConfirm(string text, Action onConfirm, float below = 0) =>
        question.Show(new("Xác nhận", Question(text)) { Acted = onConfirm, Back = "Bỏ qua", Below = below });

    public void showConfirmDialog(string text, string act, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string back = "Để sau") =>
        dialog.Show(new(title, Question(text)) { Act = act, Acted = onConfirm, Back = back, Declined = onDecline });

    // The question itself stands out from the line that explains it.
    private static string Question(string text) => text.Split('\n') is [var question, var more] && question.EndsWith('?')
        ? $"<b>{question}</b>\n<#B9C4F2>{more}</color>"
        : text;

    public void showPhoneMessage(string number, string text) => phone.Open(number, text);

    /// <summary>Two ways to the same end; the player may also take neither.</summary>
    public void ShowChoice(string title, string text, string first, Action takeFirst, string other, Action takeOther) =>
        dialog.Show(new(title, text) { Act = first, Acted = takeFirst, Back = other, Instead = takeOther });

    // ---- not enough Gold

    /// <summary>
    /// At a table the player leaves when the hand ends, and the list of tables makes the offer; anywhere else it comes at
    /// once.
    /// </summary>
    public void notEnoughChip(string text)
    {
        if (Host.Get<GameRegistry>().Table is { } table)
        {
            table.LackGold();
        }
        else
        {
            this.OfferRecharge();
        }
    }

    public void showRechargeScene(bool fromTable)
    {
        if (Host.Get<SessionData>().loggedIn)
        {
            Host.Get<Doors>().Open(Door.Recharge);
        }
        else
        {
            Host.Get<ILogin>().showLogPanel("log");
        }
    }
}
