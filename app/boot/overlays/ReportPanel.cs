namespace Korval.Boot.Overlays;

/// <summary>A few lines about a player, to him, or to those who run the portal.</summary>
internal sealed class ReportPanel : Component, IReports
{
    /// <summary>What one kind of writing is called, asks for and sends.</summary>
    private sealed record Kind(string Title, string Recipient, string Placeholder, string Send, string Empty);

    private static readonly Kind
        aboutPlayer = new("Tố cáo", "Tên tài khoản:", "Lý do", "Gửi tố cáo", "Vui lòng nhập lý do"),
        toPlayer = new("Tin nhắn", "Người nhận", "Tin nhắn", "Gửi tin nhắn", "Vui lòng nhập tin nhắn"),
        toPortal = new("Phản hồi, góp ý", "Người nhận", "Góp ý", "Gửi góp ý", "Vui lòng nhập góp ý của bạn.");

    private const string Thanks = "Góp ý của bạn đã được gửi đến BQT. Cảm ơn bạn rất nhiều, chúc bạn có những phút giây vui vẻ!";

    private (Kind Kind, long Id, string Name) open;

    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label title = null!, label = null!, recipient = null!;
    internal TextField field = null!;
    internal Button send = null!;

    public void openReportPanel(long playerId, bool report, bool feedback = false, string player = "")
    {
        Kind kind = report ? aboutPlayer : feedback ? toPortal : toPlayer;
        (Kind, long, string) next = kind == toPortal ? (kind, 0, "ADMIN") : (kind, playerId, player);
        if (next != open || kind == toPortal)
        {
            // What was written to one player is not offered for the next, and every thought begins on an empty sheet.
            open = next;
            field.Text = "";
        }

        ReportPanelLook.Write(this, kind.Title, kind.Recipient, AppUtil.TruncateText(open.Name, 15), kind.Send);
        field.Placeholder = kind.Placeholder;
        send.Clicked = Send;
        send.Waiting = false;
        popup.Open();
        Host.Input.SetFocus(field);
    }

    private void Send()
    {
        (Kind kind, long id, string name) = open;
        string text = field.Text;
        if (text.Length == 0)
        {
            Host.Input.SetFocus(field); // there he goes on
            Host.Get<AppUtil>().ShowMessage(kind.Empty);
            return;
        }

        send.Waiting = true;
        OutgoingRequest request =
            kind == aboutPlayer ? new OutgoingRequest("REPORT_ABUSE").WriteLong(id).WriteAsciiString(name).WriteString(text)
            : kind == toPortal ? new OutgoingRequest("FEEDBACK").WriteString(text)
            : Letter.To(name, text);
        this.Send(request, _ => Sent(kind), lost: () => send.Waiting = false);
    }

    private void Sent(Kind kind)
    {
        if (send.Waiting) // else another sheet lies there by now
        {
            send.Waiting = false;
            popup.Close();
        }

        if (kind == toPortal)
        {
            Host.Get<AppUtil>().ShowMessage(Thanks);
        }
    }
}
