using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>The private messages exchanged with one other player, and a field for writing to them.</summary>
internal sealed class Conversation : Component
{
    private const int MessagesPerPage = 10, MaxMessageLength = 255;
    private const double ScrollSeconds = 0.2;

    private Picture avatar = null!;
    private Label title = null!;
    private RowList<PrivateMessage> rows = null!;
    private ScrollView scr = null!;
    private LoadingIndicator loadingIndicator = null!;
    private TextField input = null!;
    private Button sendButton = null!;
    private (long Id, string Nick, string Avatar) partner;
    private MessageHistory history = new();

    /// <summary>
    /// The text that is being sent, or null. It stays in the input field until
    /// the reply, so that the player can send it again if it is refused.
    /// </summary>
    private string? textBeingSent;

    public required Action BackClicked { get; init; }

    /// <summary>Unsent texts, by the id of the player for whom they are meant.</summary>
    public required Dictionary<long, string> DraftsByPlayerId { get; init; }

    public static Node MakeNode(Conversation conversation) => Ui.Group("conversation", FillParent,
        Ui.Surface("head", OnCanvas(459, 148, 1068, 82), new Surface(SKColors.White.WithAlpha(13), 18),
            Ui.RoundButton("back", AroundPointOnCanvas(503, 188, 24), "back", clicked: conversation.BackClicked),
            Ui.Avatar("face", AroundPointOnCanvas(572, 188, 27)).AssignTo(out conversation.avatar),
            Ui.Text("name", Left(616, 197, 700), "", new(25, FontWeight.ExtraBold, SKColors.White)).AssignTo(out conversation.title)),
        Ui.Rows("messages", OnCanvas(481, 232, 1024, 530), 22, MessageBubble.MakeRow, out conversation.rows).AssignTo(out conversation.scr),
        LoadingIndicator.MakeNode(AroundPointOnCanvas(993, 497, 30)).AssignTo(out conversation.loadingIndicator),
        Ui.Surface("line", OnCanvas(481, 770, 1024, 2), new Surface(Palette.FieldOutline.WithAlpha(90), 1)),
        Ui.Field("words", OnCanvas(481, 784, 834, 58), "Nhập tin nhắn", maxLength: MaxMessageLength).AssignTo(out conversation.input),
        Ui.Button("send", OnCanvas(1331, 784, 174, 58), "Gửi", clicked: conversation.Send, icon: "send").AssignTo(out conversation.sendButton),
        conversation);

    protected override void OnCreated()
    {
        rows.Node.Get<StackLayout>().Padding = 14;
        input.Changed = _ => sendButton.Usable = input.Text.Length > 0;
        input.Submitted = _ => Send();
        input.GetsFocusWhenWindowPressed = true;
    }

    protected override void OnEnable() => Host.Get<IChat>().PrivateMessageReceived.Listen(UntilDisabled, OnMessagePushed);

    protected override void OnDisable()
    {
        DraftsByPlayerId[partner.Id] = DraftText;
        textBeingSent = null;
    }

    // The text in the input field without the message that is being sent. Players can continue to type after that message.
    private string DraftText => textBeingSent != null && input.Text.StartsWith(textBeingSent, StringComparison.Ordinal)
        ? input.Text[textBeingSent.Length..]
        : input.Text;

    /// <param name="id">The id of the other player.</param>
    /// <param name="nick">The account name of the other player.</param>
    /// <param name="picture">The image name of the other player's avatar.</param>
    public void OpenConversation(long id, string nick, string picture)
    {
        partner = (id, nick, picture);
        title.UsesMarkup = false;
        title.Text = nick;
        avatar.Name = picture;
        input.Text = DraftsByPlayerId.GetValueOrDefault(id, "");
        sendButton.Usable = input.Text.Length > 0;
        history = new();
        rows.Clear();
        this.LoadList(loadingIndicator, ConversationPreview.CreateMessagesRequest(id, 0, MessagesPerPage), OnConversation);
        Host.Input.SetFocus(input);
    }

    private void OnConversation(IncomingMessage reply)
    {
        string ownName = Host.Get<SessionData>().nickname;
        List<ChatMessage> receivedMessages = reply.ReadList(ChatMessage.Read);
        receivedMessages.Reverse(); // the server sends the newest message first
        history.AddLoadedMessages([.. receivedMessages.Select(message => new PrivateMessage(message.Text, message.Sender == ownName))]);
        ShowMessages();
        scr.Offset = scr.MaxOffset;
    }

    private void OnMessagePushed(ChatMessage message)
    {
        SessionData session = Host.Get<SessionData>();
        bool isOwn = message.Sender == session.nickname;
        if (message.ConversationId != partner.Id || !history.TryAddReceivedMessage(new(message.Text, isOwn)))
        {
            return;
        }

        ShowNewMessage();
        if (!isOwn)
        {
            // The player sees the message immediately, so it does not count as unread.
            session.SetUnreadPrivateMessages(Math.Max(0, session.unreadPrivateMessages - 1));

            // This request marks the message as read on the server.
            this.SendAndWait(ConversationPreview.CreateMessagesRequest(partner.Id, 0, MessagesPerPage), hidesErrors: true);
        }
    }

    private void Send()
    {
        string text = input.Text;
        if (text.Length == 0 || sendButton.Waiting)
        {
            return;
        }

        // If an earlier message is still being sent, this one waits. It remains a draft if the player leaves the conversation meanwhile.
        textBeingSent = Host.Get<RequestSender>().IsAwaitingReply("PM.CREATE") ? null : text;
        this.SendAndWait(
            ConversationPreview.CreateSendRequest(partner.Nick, text),
            _ => OnSent(text),
            onRefused: () => textBeingSent = null,
            pressedControl: sendButton,
            isStillWanted: () =>
            {
                textBeingSent = text; // called when the earlier message has received its reply and this one is sent
                return true;
            });
    }

    private void OnSent(string text)
    {
        input.Text = DraftText;
        textBeingSent = null;
        if (history.TryAddSentMessage(text))
        {
            ShowNewMessage();
        }
    }

    private void ShowNewMessage()
    {
        ShowMessages();
        scr.ScrollTo(scr.MaxOffset, ScrollSeconds);
    }

    private void ShowMessages()
    {
        rows.Show(history.Messages, static message => message, (row, message) => MessageBubble.Fill(row, message, partner.Avatar));
        rows.Node.ArrangeChildrenNow();
    }
}
