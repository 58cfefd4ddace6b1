/*
 * Lets the player write one of three kinds of message in a single dialog. A MessageKind holds the
 * texts and the request factory for its kind, so opening and sending share the same code for all
 * three. openReportPanel stores the kind and recipient in currentMessage and fills the dialog;
 * Send reads them back, creates the request and leads to OnSent after the reply. The button's
 * Waiting flag links these steps: Send sets it, while a failure, a reply or a new opening clears
 * it.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

/// <summary>The panel for reporting a player, sending them a private message, or sending feedback to the portal.</summary>
internal sealed class ReportPanel : Component, IReports
{
    /// <summary>The texts that the panel shows for one kind of message, and the request that sends the message.</summary>
    private sealed record MessageKind(
        string Title, string RecipientLabel, string Placeholder, string SendButtonText, string EmptyTextError,
        Func<Recipient, string, OutgoingRequest> CreateRequest);

    /// <summary>
    /// As a record it compares by value, so openReportPanel recognises the same player although it
    /// creates a new Recipient on each call.
    /// </summary>
    private sealed record Recipient(long Id, string Name);

    /// <summary>
    /// The order of the Write calls is the order of the fields in the request: a report carries the
    /// id, the name and then the text. A private message is addressed by name alone, and feedback
    /// carries only its text.
    /// </summary>
    private static readonly MessageKind
        playerReport = new(
            "Tố cáo", "Tên tài khoản:", "Lý do", "Gửi tố cáo", "Vui lòng nhập lý do",
            static (player, text) => new OutgoingRequest("REPORT_ABUSE").WriteLong(player.Id).WriteAsciiString(player.Name).WriteString(text)),
        playerMessage = new(
            "Tin nhắn", "Người nhận", "Tin nhắn", "Gửi tin nhắn", "Vui lòng nhập tin nhắn",
            static (player, text) => ConversationPreview.CreateSendRequest(player.Name, text)),
        portalFeedback = new(
            "Phản hồi, góp ý", "Người nhận", "Góp ý", "Gửi góp ý", "Vui lòng nhập góp ý của bạn.",
            static (_, text) => new OutgoingRequest("FEEDBACK").WriteString(text));

    /// <summary>
    /// Only the name is used, as the recipient shown for feedback; the id of 0 is not sent.
    /// </summary>
    private static readonly Recipient portal = new(0, "ADMIN");

    private const string ThanksMessage = "Góp ý của bạn đã được gửi đến BQT. Cảm ơn bạn rất nhiều, chúc bạn có những phút giây vui vẻ!";

    /// <summary>The maximum length of a message. Other clients do not show longer texts.</summary>
    private const int MaxTextLength = 250;

    /// <summary>
    /// Both parts are null before the first opening, so the first message counts as new and the
    /// field is cleared.
    /// </summary>
    private (MessageKind Kind, Recipient Recipient) currentMessage;
    private Popup popup = null!;
    private Label title = null!, label = null!, recipient = null!;
    private TextField messageField = null!;
    private Button sendButton = null!;

    public static Node MakeNode()
    {
        ReportPanel panel = new();
        Node window = Ui.Window("window", OnCanvas(601, 281, 504, 398), " ", null,
            Ui.Text("label", Left(36, 82).InParent, "", TextStyles.Secondary).AssignTo(out panel.label),
            Ui.Text("recipient", Left(36, 82).InParent, "", TextStyles.Name).AssignTo(out panel.recipient),
            Ui.Field("text", InParent(36, 104, 432, 168), maxLength: MaxTextLength, isMultiline: true).AssignTo(out panel.messageField),
            Ui.Button("send", InParent(36, 296, 432, 62), " ", fontSize: 27, clicked: panel.Send).AssignTo(out panel.sendButton))
            .AssignTitleTo(out panel.title);
        // Names are shown literally, so characters in a player's name cannot act as formatting.
        panel.recipient.UsesMarkup = false;
        return Ui.Dialog("report panel", window, hasCloseButton: true).AssignTo(out panel.popup).With(panel);
    }

    /// <summary>
    /// A report takes precedence: if reportsPlayer is true, isFeedback has no effect. For feedback,
    /// playerId and playerName are ignored. Reopening the same kind for the same player keeps an
    /// unsent draft, for example two reports about id 7 with the same name, but changing from a
    /// report to a message for that player clears it.
    /// </summary>
    public void openReportPanel(long playerId, bool reportsPlayer, bool isFeedback = false, string playerName = "")
    {
        MessageKind kind = isFeedback ? portalFeedback : playerMessage;
        if (reportsPlayer)
        {
            kind = playerReport;
        }

        (MessageKind, Recipient Recipient) newMessage = (kind, kind == portalFeedback ? portal : new(playerId, playerName));
        if (newMessage != currentMessage || kind == portalFeedback)
        {
            // A text for one player must not be sent to another, and feedback always starts with an empty field.
            currentMessage = newMessage;
            messageField.Text = "";
        }

        title.Text = kind.Title;
        label.Text = kind.RecipientLabel;
        // Shortens only the displayed name; currentMessage keeps the full name for the request.
        recipient.Text = AppUtil.TruncateText(newMessage.Recipient.Name, 15);
        // Places the name 10 units after the label, whose text must already be set because its
        // width depends on the kind. With a label 120 wide at X 36, the name starts at 166.
        recipient.Node.X = label.Node.X + label.PreferredWidth + 10;
        messageField.Placeholder = kind.Placeholder;
        sendButton.Node.SetText(kind.SendButtonText);
        // The button may still be waiting for an earlier message. Clearing the flag makes it
        // usable and tells OnSent not to clear or close the newly opened panel when that earlier
        // reply arrives.
        sendButton.Waiting = false;
        popup.Open();
        Host.Input.SetFocus(messageField);
    }

    private void Send()
    {
        (MessageKind kind, Recipient player) = currentMessage;
        string text = messageField.Text;
        if (text.Length == 0)
        {
            Host.Input.SetFocus(messageField); // the player can type the missing text immediately
            Host.Get<AppUtil>().ShowMessage(kind.EmptyTextError);
            return;
        }

        // Set before sending, because OnSent relies on it. If the request fails, only the flag is
        // cleared: the panel stays open with its text, and the player can try again.
        sendButton.Waiting = true;
        // The callback captures the kind that was sent, because currentMessage may have changed by
        // the time of the reply.
        this.Send(kind.CreateRequest(player, text), _ => OnSent(kind), onFailed: () => sendButton.Waiting = false);
    }

    private void OnSent(MessageKind kind)
    {
        if (sendButton.Waiting) // otherwise the panel has been opened for another message meanwhile
        {
            sendButton.Waiting = false;
            messageField.Text = "";
            popup.Close();
        }

        // Stands outside the check above, so the player is thanked for feedback even if the panel
        // has been reopened meanwhile.
        if (kind == portalFeedback)
        {
            Host.Get<AppUtil>().ShowMessage(ThanksMessage);
        }
    }
}
