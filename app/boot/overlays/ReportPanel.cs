namespace Korval.Boot.Overlays;

/// <summary>The panel for reporting a player, sending them a private message, or sending feedback to the portal.</summary>
internal sealed class ReportPanel : Component, IReports
{
    /// <summary>The texts that the panel shows for one kind of message.</summary>
    private sealed record MessageKind(string Title, string RecipientLabel, string Placeholder, string SendButtonText, string EmptyTextError);

    private static readonly MessageKind
        playerReport = new("Tố cáo", "Tên tài khoản:", "Lý do", "Gửi tố cáo", "Vui lòng nhập lý do"),
        playerMessage = new("Tin nhắn", "Người nhận", "Tin nhắn", "Gửi tin nhắn", "Vui lòng nhập tin nhắn"),
        portalFeedback = new("Phản hồi, góp ý", "Người nhận", "Góp ý", "Gửi góp ý", "Vui lòng nhập góp ý của bạn.");

    private const string ThanksMessage = "Góp ý của bạn đã được gửi đến BQT. Cảm ơn bạn rất nhiều, chúc bạn có những phút giây vui vẻ!";

    private (MessageKind Kind, long PlayerId, string PlayerName) currentMessage;

    // Set by ReportPanelLook.
    internal Popup popup = null!;
    internal Label title = null!, label = null!, recipient = null!;
    internal TextField messageField = null!;
    internal Button sendButton = null!;

    public void openReportPanel(long playerId, bool reportsPlayer, bool isFeedback = false, string playerName = "")
    {
        MessageKind kind = isFeedback ? portalFeedback : playerMessage;
        if (reportsPlayer)
        {
            kind = playerReport;
        }

        (MessageKind, long, string) newMessage = kind == portalFeedback ? (kind, 0, "ADMIN") : (kind, playerId, playerName);
        if (newMessage != currentMessage || kind == portalFeedback)
        {
            // A text for one player must not be sent to another, and feedback always starts with an empty field.
            currentMessage = newMessage;
            messageField.Text = "";
        }

        string recipientName = AppUtil.TruncateText(currentMessage.PlayerName, 15);
        ReportPanelLook.SetTexts(this, kind.Title, kind.RecipientLabel, recipientName, kind.SendButtonText);
        messageField.Placeholder = kind.Placeholder;
        sendButton.Clicked = Send;
        sendButton.Waiting = false;
        popup.Open();
        Host.Input.SetFocus(messageField);
    }

    private void Send()
    {
        (MessageKind kind, long id, string name) = currentMessage;
        string text = messageField.Text;
        if (text.Length == 0)
        {
            Host.Input.SetFocus(messageField); // the player can type the missing text immediately
            Host.Get<AppUtil>().ShowMessage(kind.EmptyTextError);
            return;
        }

        sendButton.Waiting = true;
        OutgoingRequest request;
        if (kind == playerReport)
        {
            request = new OutgoingRequest("REPORT_ABUSE").WriteLong(id).WriteAsciiString(name).WriteString(text);
        }
        else if (kind == portalFeedback)
        {
            request = new OutgoingRequest("FEEDBACK").WriteString(text);
        }
        else
        {
            request = ConversationPreview.CreateSendRequest(name, text);
        }

        this.Send(request, _ => OnSent(kind), onFailed: () => sendButton.Waiting = false);
    }

    private void OnSent(MessageKind kind)
    {
        if (sendButton.Waiting) // otherwise the panel has been opened for another message meanwhile
        {
            sendButton.Waiting = false;
            popup.Close();
        }

        if (kind == portalFeedback)
        {
            Host.Get<AppUtil>().ShowMessage(ThanksMessage);
        }
    }
}
