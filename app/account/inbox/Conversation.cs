using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>The private messages exchanged with one other player, and a field for writing to them.</summary>
internal sealed class Conversation : Component
{
    private const int MessagesPerPage = 10, MaxMessageLength = 255;
    private const double ScrollSeconds = 0.2;
    private const float MaxTextWidth = 600, HorizontalPadding = 22, VerticalPadding = 12, BubbleAreaLeft = 70, BubbleAreaRight = 1006;
    private static readonly TextStyle partnerTextStyle = new(21, FontWeight.SemiBold, Palette.Outline);
    private static readonly TextStyle ownTextStyle = partnerTextStyle.WithFill(Palette.Cream);

    /// <summary>A private message. Messages are compared by reference, because players can send the same text twice.</summary>
    private sealed class Message(string text, bool isOwn)
    {
        public string Text { get; } = text;
        public bool IsOwn { get; } = isOwn;
    }

    private readonly List<Message> messages = [];
    private Picture avatar = null!;
    private Label title = null!;
    private RowList<Message> rows = null!;
    private ScrollView scr = null!;
    private LoadingIndicator loadingIndicator = null!;
    private TextField input = null!;
    private Button sendButton = null!;
    private (long Id, string Nick, string Avatar) partner;
    private DuplicateMessageFilter duplicateFilter = new();

    /// <summary>
    /// The text that is being sent. It stays in the input field until
    /// the reply, so that the player can send it again if it is refused.
    /// </summary>
    private string textBeingSent = "";

    public required Action BackClicked { get; init; }

    /// <summary>Unsent texts, by the id of the player for whom they are meant.</summary>
    public required Dictionary<long, string> DraftsByPlayerId { get; init; }

    public static Node MakeNode(Conversation conversation) => Ui.Group("conversation", FillParent,
        Ui.Surface("head", OnCanvas(459, 148, 1068, 82), new Surface(SKColors.White.WithAlpha(13), 18),
            Ui.RoundButton("back", AroundPointOnCanvas(503, 188, 24), "back", clicked: conversation.BackClicked),
            Ui.Avatar("face", AroundPointOnCanvas(572, 188, 27)).AssignTo(out conversation.avatar),
            Ui.Text("name", Left(616, 197, 700), "", new(25, FontWeight.ExtraBold, SKColors.White)).AssignTo(out conversation.title)),
        Ui.Rows("messages", OnCanvas(481, 232, 1024, 530), 22, MakeRow, out conversation.rows).AssignTo(out conversation.scr),
        LoadingIndicator.MakeNode(AroundPointOnCanvas(993, 497, 30)).AssignTo(out conversation.loadingIndicator),
        Ui.Surface("line", OnCanvas(481, 770, 1024, 2), new Surface(Palette.FieldOutline.WithAlpha(90), 1)),
        Ui.Field("words", OnCanvas(481, 784, 834, 58), "Nhập tin nhắn", maxLength: MaxMessageLength).AssignTo(out conversation.input),
        Ui.Button("send", OnCanvas(1331, 784, 174, 58), "Gửi", clicked: conversation.Send, icon: "send").AssignTo(out conversation.sendButton),
        conversation);

    private static Node MakeRow() => new("said", InParent(0, 0, 1024, 54),
        Ui.Avatar("face", AroundPointInParent(24, 34, 20)),
        new Node("bubble", InParent(BubbleAreaLeft, 0, 100, 54),
            new DrawingView(),
            new Node("text", InParent(HorizontalPadding, VerticalPadding, MaxTextWidth, 30),
                new Label("", partnerTextStyle, Align.Left) { Wrap = true, UsesMarkup = false, VerticalAlign = 0 })));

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
        textBeingSent = "";
    }

    // The text in the input field without the message that is being sent. Players can continue to type after that message.
    private string DraftText => input.Text.StartsWith(textBeingSent, StringComparison.Ordinal) ? input.Text[textBeingSent.Length..] : input.Text;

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
        duplicateFilter = new();
        messages.Clear();
        rows.Clear();
        this.LoadList(loadingIndicator, ConversationPreview.CreateMessagesRequest(id, 0, MessagesPerPage), OnConversation);
        Host.Input.SetFocus(input);
    }

    private void OnConversation(IncomingMessage reply)
    {
        string ownName = Host.Get<SessionData>().nickname;
        List<ChatMessage> receivedMessages = reply.ReadList(ChatMessage.Read);
        receivedMessages.Reverse(); // the server sends the newest message first
        Message[] page = [.. receivedMessages.Select(message => new Message(message.Text, message.Sender == ownName))];

        // Messages that arrived while the page was loading can also be on the page. They must not be shown twice.
        List<(string, bool)> pageMessages = [.. page.TakeLast(messages.Count).Select(static message => (message.Text, message.IsOwn))];
        messages.RemoveAll(message => pageMessages.Remove((message.Text, message.IsOwn)));
        messages.InsertRange(0, page);
        Show(immediately: true);
    }

    private void OnMessagePushed(ChatMessage message)
    {
        SessionData session = Host.Get<SessionData>();
        bool isOwn = message.Sender == session.nickname;
        if (message.ConversationId != partner.Id || isOwn && !duplicateFilter.ShouldShowFromSecondSource(message.Text))
        {
            return;
        }

        messages.Add(new(message.Text, isOwn));
        Show(immediately: false);
        if (!isOwn)
        {
            // The player sees the message immediately, so it does not count as unread.
            session.unreadPrivateMessages = Math.Max(0, session.unreadPrivateMessages - 1);
            session.UnreadPrivateMessagesChanged.Raise(session.unreadPrivateMessages);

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

        // If another message is still being sent, the new message waits. It is not sent if the player leaves the conversation meanwhile.
        textBeingSent = Host.Get<RequestSender>().IsAwaitingReply("PM.CREATE") ? "" : text;
        this.SendAndWait(
            ConversationPreview.CreateSendRequest(partner.Nick, text),
            _ =>
            {
                input.Text = DraftText;
                textBeingSent = "";
                if (duplicateFilter.ShouldShowFromFirstSource(text))
                {
                    messages.Add(new(text, isOwn: true));
                    Show(immediately: false);
                }
            },
            onRefused: () => textBeingSent = "",
            pressedControl: sendButton,
            isStillWanted: () =>
            {
                textBeingSent = text; // the earlier message has received its reply, and this one is being sent now
                return true;
            });
    }

    private void Show(bool immediately)
    {
        rows.Show(messages, static message => message, FillRow);
        rows.Node.ArrangeChildrenNow();
        if (immediately)
        {
            scr.Offset = scr.MaxOffset;
        }
        else
        {
            scr.ScrollTo(scr.MaxOffset, ScrollSeconds);
        }
    }

    private void FillRow(Node row, Message message)
    {
        Label text = row.Get<Label>("text");
        text.Text = message.Text;
        text.Style = message.IsOwn ? ownTextStyle : partnerTextStyle;
        text.Node.Width = MaxTextWidth;
        float width = Math.Min(MaxTextWidth, MathF.Ceiling(text.PreferredWidth) + 1);
        float height = text.PreferredHeight;
        text.Node.Box = InParent(HorizontalPadding, VerticalPadding, width, height);

        Node bubble = row.Find("bubble")!;
        float bubbleWidth = width + 2 * HorizontalPadding;
        row.Height = height + 2 * VerticalPadding;
        bubble.Box = InParent(message.IsOwn ? BubbleAreaRight - bubbleWidth : BubbleAreaLeft, 0, bubbleWidth, row.Height);
        bubble.Get<DrawingView>().Drawing = message.IsOwn
            ? new SpeechBubble(bubbleWidth + 14, row.Height - 3) { Fill = Palette.Selection }
            : new SpeechBubble(-14, row.Height - 3);
        Node partnerAvatar = row.Find("face")!;
        partnerAvatar.Active = !message.IsOwn;
        partnerAvatar.Box = AroundPointInParent(24, row.Height - 20, 20);
        row.Get<Picture>("face/face").Name = partner.Avatar;
    }
}
