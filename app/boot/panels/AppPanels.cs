namespace Korval.Boot.Panels;

/// <summary>The messages and questions that every part of the client can show.</summary>
internal sealed class AppPanels : Component, IAppPanels
{
    private const int MaxToastLength = 70;

    /// <summary>
    /// If the server closes the connection within this time after a message, the message is shown as the reason. An older message could
    /// be about something else, for example a gift.
    /// </summary>
    private const double MaxDisconnectReasonAgeSeconds = 1.5;

    private readonly NoticeBox messageBox, standardQuestionBox, customQuestionBox, disconnectedBox;
    private readonly SmsDialog phoneMessageDialog;
    private readonly Node processingOverlay = ProcessingOverlay.MakeNode("processing");

    private SessionData Session => Host.Get<SessionData>();

    public AppPanels(Layers layers)
    {
        layers[Layer.Panels].Add(
            NoticeBox.MakeNode("confirm dialog", out customQuestionBox, AutoClose.OnScreenChange),
            NoticeBox.MakeNode("small confirm", out standardQuestionBox, AutoClose.OnScreenChange),
            SmsDialog.MakeNode("phone message").AssignTo(out phoneMessageDialog),
            NoticeBox.MakeNode("version", out NoticeBox version),
            NoticeBox.MakeNode("message", out messageBox));
        layers[Layer.Top].Add(processingOverlay, NoticeBox.MakeNode("disconnected", out disconnectedBox));
        UpdateNoticeBox = version;
    }

    // When a player leaves a card table, the pages that they have opened stay open, because the server may have removed the player.
    protected override void OnCreated() => Host.Scenes.Leaving.Listen(UntilDestroyed, _ =>
    {
        bool isLeavingTable = Host.Get<GameRegistry>().Table != null;
        Host.Panes.ClosePanesForScreenChange(isAutomaticChange: isLeavingTable);
    });

    /// <summary>Shows messages about maintenance and new versions.</summary>
    public NoticeBox UpdateNoticeBox { get; }

    public void showProcessing(bool show) => processingOverlay.Active = show;

    /// <summary>
    /// Shows a message. At a card table, a short message appears as a toast,
    /// which closes by itself and covers no cards.
    /// </summary>
    public void showError(string text, bool hasToBeRead = false, bool isSuccess = false, Action? onClosed = null)
    {
        if (!Session.loggedIn)
        {
            // The server may close the connection after refusing a login; this text is then shown as the reason.
            Session.LastServerMessage = (text, Host.Now);
        }

        if (Host.Get<GameRegistry>().Table is { } table && text.Length <= MaxToastLength && !text.Contains('\n'))
        {
            ShowToast(text, isSuccess ? ToastKind.Success : ToastKind.Hint, table.ToastTop);
        }
        else
        {
            messageBox.Show(new("Thông báo", text) { HasToBeRead = hasToBeRead, Closed = onClosed });
        }
    }

    private void ShowToast(string text, ToastKind kind, float topAtTable)
    {
        if (Host.Panes.OpenPanes.OfType<Popup>().LastOrDefault(IsInCentre) is { } openPopup)
        {
            const float DistanceAboveWindow = 102; // the window's title needs space, too
            float top = Host.CanvasHeight - openPopup.Window.ToCanvasPoint(default).Y;
            Toasts.Show(Host, kind, text, Math.Max(8, top - DistanceAboveWindow));
        }
        else
        {
            const float ButtonsLeft = 1028;
            Toasts.Show(Host, kind, text, topAtTable, ButtonsLeft);
        }

        static bool IsInCentre(Popup popup) =>
            popup.Window.ToCanvasPoint(default).X < Host.CanvasWidth / 2
            && popup.Window.ToCanvasPoint(popup.Window.Size).X > Host.CanvasWidth / 2;
    }

    /// <summary>Shows a box about the lost connection. Its only button restarts the client.</summary>
    /// <param name="show">If false, the client restarts immediately, without the box.</param>
    public void showDisconnectPanel(bool show)
    {
        if (!show)
        {
            Restart();
        }
        else if (!disconnectedBox.IsOpen)
        {
            string text = FindDisconnectReason() ?? "Mất kết nối với máy chủ.\nVui lòng kết nối lại và đăng nhập.";
            disconnectedBox.Show(new("Mất kết nối", text) { AcceptButtonText = "Kết nối lại", Accepted = Restart, IsClosable = false });
            foreach (NoticeBox box in (NoticeBox[])[UpdateNoticeBox, messageBox])
            {
                if (box.Text == text)
                {
                    box.Close(); // otherwise the box would be visible behind the new one, which shows the same text
                }
            }

            Toasts.Remove(Host, text); // at a card table, the server's message is a toast
        }
    }

    private void Restart() => Host.Get<IAppReset>().ResetApp();

    // Returns what the server has said about the disconnection, or null.
    private string? FindDisconnectReason()
    {
        (string text, double receivedTime) = Session.LastServerMessage;
        if (text.Length > 0 && Host.Now - receivedTime <= MaxDisconnectReasonAgeSeconds)
        {
            return text;
        }

        return UpdateNoticeBox.Text is { Length: > 0 } notice ? notice : null;
    }

    public void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0) =>
        standardQuestionBox.Show(new("Xác nhận", FormatQuestion(text))
        {
            Accepted = onConfirm,
            BackButtonText = "Bỏ qua",
            MinButtonTop = minButtonTop,
        });

    public void showConfirmDialog(
        string text, string confirmText, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string declineText = "Để sau") =>
        customQuestionBox.Show(new(title, FormatQuestion(text))
        {
            AcceptButtonText = confirmText,
            Accepted = onConfirm,
            BackButtonText = declineText,
            Declined = onDecline,
        });

    // If the text is a question followed by a line of explanation, the question is bold and the explanation less prominent.
    private static string FormatQuestion(string text) => text.Split('\n') is [var question, var explanation] && question.EndsWith('?')
        ? $"<b>{question}</b>\n<#B9C4F2>{explanation}</color>"
        : text;

    public void ShowSmsDialog(string number, string text) => phoneMessageDialog.Open(number, text);

    /// <summary>Lets the player select one of two actions, or close the box without either.</summary>
    public void ShowChoice(
        string title, string text, string firstButtonText, Action onFirstClicked, string secondButtonText, Action onSecondClicked) =>
        customQuestionBox.Show(new(title, text)
        {
            AcceptButtonText = firstButtonText,
            Accepted = onFirstClicked,
            BackButtonText = secondButtonText,
            BackClicked = onSecondClicked,
        });

    // ---- not enough Gold

    /// <summary>
    /// Offers to buy Gold. At a card table, the player first finishes the
    /// match and leaves the table; the offer then appears in the table list.
    /// </summary>
    /// <param name="text">The server's message. It is not shown, because the offer has a text of its own.</param>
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

    /// <summary>Opens the recharge screen, or the login panel if the player has to log in first.</summary>
    /// <param name="fromTable">Not used: the recharge screen is the same everywhere.</param>
    public void showRechargeScene(bool fromTable)
    {
        if (Host.Get<SessionData>().loggedIn)
        {
            Host.Get<ScreenOpener>().Open(Door.Recharge);
        }
        else
        {
            Host.Get<ILogin>().OpenLogin();
        }
    }
}
