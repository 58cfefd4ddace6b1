namespace Korval.Boot.Overlays;

/// <summary>A few lines about a player, to him, or to those who run the portal.</summary>
internal sealed class ReportPanel : Component, IReports
{
    /// <summary>What one kind of writing is called, asks for and sends.</summary>
    private sealed record MessageKind(string Title, string NameLabel, string Placeholder, string Send, string EmptyTextError);

    private static readonly MessageKind
        playerReport = new("Tố cáo", "Tên tài khoản:", "Lý do", "Gửi tố cáo", "Vui lòng nhập lý do"),
        playerMessage = new("Tin nhắn", "Người nhận", "Tin nhắn", "Gửi tin nhắn", "Vui lòng nhập tin nhắn"),
        portalFeedback = new("Phản hồi, góp ý", "Người nhận", "Góp ý", "Gửi góp ý", "Vui lòng nhập góp ý của bạn.");

    private const string ThanksMessage = "Góp ý của bạn đã được gửi đến BQT. Cảm ơn bạn rất nhiều, chúc bạn có những phút giây vui vẻ!";

    private (MessageKind Kind, long Id, string Name) open;

    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label title = null!, label = null!, recipient = null!;
    internal TextField field = null!;
    internal Button send = null!;

    public void openReportPanel(long playerId, bool report, bool feedback = false, string player = "")
    {
        MessageKind kind = report ? playerReport : feedback ? portalFeedback : playerMessage;
        (MessageKind, long, string) next = kind == portalFeedback ? (kind, 0, "ADMIN") : (kind, playerId, player);
        if (next != open || kind == portalFeedback)
        {
            // What was written to one player is not offered for the next, and every thought begins on an empty sheet.
            open = next;
            field.Text = "";
        }

        ReportPanelLook.SetTexts(this, kind.Title, kind.NameLabel, AppUtil.TruncateText(open.Name, 15), kind.Send);
        field.Placeholder = kind.Placeholder;
        send.Clicked = Send;
        send.Waiting = false;
        popup.Open();
        Host.Input.SetFocus(field);
    }

    private void Send()
    {
        (MessageKind kind, long id, string name) = open;
        string text = field.Text;
        if (text.Length == 0)
        {
            Host.Input.SetFocus(field); // there he goes on
            Host.Get<AppUtil>().ShowMessage(kind.EmptyTextError);
            return;
        }

        send.Waiting = true;
        OutgoingRequest request =
            kind == playerReport ? new OutgoingRequest("REPORT_ABUSE").WriteLong(id).WriteAsciiString(name).WriteString(text)
            : kind == portalFeedback ? new OutgoingRequest("FEEDBACK").WriteString(text)
            : ConversationPreview.CreateSendRequest(name, text);
        this.Send(request, _ => OnSent(kind), onFailed: () => send.Waiting = false);
    }

    private void OnSent(MessageKind kind)
    {
        if (send.Waiting) // else another sheet lies there by now
        {
            send.Waiting = false;
            popup.Close();
        }

        if (kind == portalFeedback)
        {
            Host.Get<AppUtil>().ShowMessage(ThanksMessage);
        }
    }
}
