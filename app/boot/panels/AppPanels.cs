namespace Korval.Boot.Panels;

/// <summary>The boxes through which the whole client talks to its player.</summary>
internal sealed class AppPanels : Component, IAppPanels
{
    private const int MaxToastLength = 70;

    /// <summary>A server that says something and then closes the link has told why. With more time between them a gift would be the reason.</summary>
    private const double MaxReasonAgeSeconds = 1.5;

    private readonly NoticeBox message, confirmBox, confirmDialog, disconnectedBox;
    private readonly PhoneMessageDialog phoneMessage;
    private readonly Node processingOverlay = ProcessingOverlay.Make("processing");

    private SessionData Session => Host.Get<SessionData>();

    public AppPanels(Layers layers)
    {
        layers[Layer.Panels].Add(
            NoticeBox.Make("confirm dialog", out confirmDialog, AutoClose.OnScreenChange),
            NoticeBox.Make("small confirm", out confirmBox, AutoClose.OnScreenChange),
            Ui.PhoneMessageDialog("phone message").AssignTo(out phoneMessage),
            NoticeBox.Make("version", out NoticeBox version),
            NoticeBox.Make("message", out message));
        layers[Layer.Top].Add(processingOverlay, NoticeBox.Make("disconnected", out disconnectedBox));
        VersionBox = version;
    }

    // Who is sent away from a table keeps the page that he has open.
    protected override void OnCreated() => Host.Scenes.Leaving.Listen(UntilDestroyed, _ => Host.Panes.CloseScreenPanes(isPlayerSentBack: Host.Get<GameRegistry>().Table != null));

    /// <summary>News of maintenance and of new versions.</summary>
    public NoticeBox VersionBox { get; }

    public void showProcessing(bool show) => processingOverlay.Active = show;

    /// <summary>At a table the clock runs: a short word there goes by itself and covers nothing.</summary>
    public void showError(string text, bool hasToBeRead = false, bool isSuccess = false, Action? onClosed = null)
    {
        if (!Session.loggedIn)
        {
            Session.LastServerMessage = (text, Host.Now); // whom the server does not let in it sends away
        }

        if (Host.Get<GameRegistry>().Table is { } table && text.Length <= MaxToastLength && !text.Contains('\n'))
        {
            ShowHint(text, isSuccess ? ToastKind.Success : ToastKind.Hint, table.HintTop);
        }
        else
        {
            message.Show(new("Thông báo", text) { HasToBeRead = hasToBeRead, Closed = onClosed });
        }
    }

    private void ShowHint(string text, ToastKind kind, float topAtTable)
    {
        if (Host.Panes.OpenPanes.OfType<Popup>().LastOrDefault() is { } open)
        {
            const float AboveTheWindow = 102; // and its title
            float top = Host.CanvasHeight - open.Window.ToCanvasPoint(default).Y;
            Toasts.Show(Host, kind, text, Math.Max(8, top - AboveTheWindow));
        }
        else
        {
            const float ButtonsBegin = 1028;
            Toasts.Show(Host, kind, text, topAtTable, ButtonsBegin);
        }
    }

    /// <summary>Its only way out is a fresh start.</summary>
    public void showDisconnectPanel(bool show)
    {
        if (!show)
        {
            Host.Get<IAppReset>().ResetApp();
        }
        else if (!disconnectedBox.IsOpen)
        {
            string reason = VersionBox.Text.Length > 0 ? VersionBox.Text : Host.Now - Session.LastServerMessage.ReceivedTime <= MaxReasonAgeSeconds ? Session.LastServerMessage.Text : "";
            disconnectedBox.Show(new("Mất kết nối", reason.Length > 0 ? reason : "Mất kết nối với máy chủ.\nVui lòng kết nối lại và đăng nhập.")
            {
                AcceptText = "Kết nối lại",
                Accepted = () => showDisconnectPanel(false),
                IsClosable = false,
            });
            foreach (NoticeBox box in (NoticeBox[])[VersionBox, message])
            {
                if (box.IsOpen && box.Text == reason)
                {
                    box.Close(); // it would peep out behind the box that says the same
                }
            }
        }
    }

    public void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0) =>
        confirmBox.Show(new("Xác nhận", FormatQuestion(text)) { Accepted = onConfirm, Back = "Bỏ qua", MinButtonTop = minButtonTop });

    public void showConfirmDialog(string text, string confirmText, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string back = "Để sau") =>
        confirmDialog.Show(new(title, FormatQuestion(text)) { AcceptText = confirmText, Accepted = onConfirm, Back = back, Declined = onDecline });

    // The question itself stands out from the line that explains it.
    private static string FormatQuestion(string text) => text.Split('\n') is [var question, var more] && question.EndsWith('?')
        ? $"<b>{question}</b>\n<#B9C4F2>{more}</color>"
        : text;

    public void showPhoneMessage(string number, string text) => phoneMessage.Open(number, text);

    /// <summary>Two ways to the same end; the player may also take neither.</summary>
    public void ShowChoice(string title, string text, string first, Action onFirst, string other, Action onOther) =>
        confirmDialog.Show(new(title, text) { AcceptText = first, Accepted = onFirst, Back = other, BackClicked = onOther });

    // ---- not enough Gold

    /// <summary>
    /// At a table the player leaves when the hand ends, and the list of tables makes the offer; anywhere else it comes at
    /// once.
    /// </summary>
    public void notEnoughChip(string text)
    {
        if (Host.Get<GameRegistry>().Table is { } table)
        {
            table.HandleNotEnoughGold();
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
            Host.Get<ScreenOpener>().Open(Door.Recharge);
        }
        else
        {
            Host.Get<ILogin>().showLogPanel("log");
        }
    }
}
