using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>What has been said with one other player, and the next word to him.</summary>
internal sealed class Conversation : Component
{
    private const int PageLength = 10, MaxMessageLength = 255;
    private const double ScrollSeconds = 0.2;
    private const float MaxTextWidth = 600, HorizontalPadding = 22, VerticalPadding = 12, LeftEdge = 70, RightEdge = 1006;
    private static readonly TextStyle otherStyle = new(21, FontWeight.SemiBold, Palette.Outline), ownStyle = otherStyle.WithFill(Palette.Cream);

    /// <summary>The same words said twice are two messages.</summary>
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
    private Button send = null!;
    private (long Id, string Nick, string Avatar) peer;
    private DuplicateFilter duplicateFilter = new();

    /// <summary>What is on its way stands in the field until the answer, to be sent again if it is refused.</summary>
    private string pendingText = "";

    public required Action Back { get; init; }

    /// <summary>What he has begun to write, by the other player's number.</summary>
    public required Dictionary<long, string> Drafts { get; init; }

    public static Node Make(Conversation conversation) => Ui.Group("conversation", FillParent,
        Ui.Surface("head", On(459, 148, 1068, 82), new Surface(SKColors.White.WithAlpha(13), 18),
            Ui.RoundButton("back", AroundPointOnCanvas(503, 188, 24), "back", clicked: conversation.Back),
            Ui.Avatar("face", AroundPointOnCanvas(572, 188, 27)).AssignTo(out conversation.avatar),
            Ui.Text("name", Left(616, 197, 700), "", new(25, FontWeight.ExtraBold, SKColors.White)).AssignTo(out conversation.title)),
        Ui.Rows("messages", On(481, 232, 1024, 530), 22, Row, out conversation.rows).AssignTo(out conversation.scr),
        LoadingIndicator.Make(AroundPointOnCanvas(993, 497, 30)).AssignTo(out conversation.loadingIndicator),
        Ui.Surface("line", On(481, 770, 1024, 2), new Surface(Palette.InputLine.WithAlpha(90), 1)),
        Ui.Field("words", On(481, 784, 834, 58), "Nhập tin nhắn", maxLength: MaxMessageLength).AssignTo(out conversation.input),
        Ui.Button("send", On(1331, 784, 174, 58), "Gửi", clicked: conversation.Send, icon: "send").AssignTo(out conversation.send),
        conversation);

    private static Node Row() => new("said", InParent(0, 0, 1024, 54),
        Ui.Avatar("face", AroundPointInParent(24, 34, 20)),
        new Node("bubble", InParent(LeftEdge, 0, 100, 54), new DrawingView(), new Node("text", InParent(HorizontalPadding, VerticalPadding, MaxTextWidth, 30), new Label("", otherStyle, Align.Left) { Wrap = true, UsesMarkup = false, VerticalAlign = 0 })));

    protected override void OnCreated()
    {
        rows.Node.Get<StackLayout>().Padding = 14;
        input.Changed = _ => send.Usable = input.Text.Length > 0;
        input.Submitted = _ => Send();
        input.CapturesTyping = true;
    }

    protected override void OnEnable() => Host.Get<IChat>().PrivateMessageReceived.Listen(UntilDisabled, OnMessagePushed);

    protected override void OnDisable() => (Drafts[peer.Id], pendingText) = (UnsentText, "");

    // He may write on behind it.
    private string UnsentText => input.Text.StartsWith(pendingText, StringComparison.Ordinal) ? input.Text[pendingText.Length..] : input.Text;

    /// <param name="id">The other player's number.</param>
    /// <param name="nick">His account's name.</param>
    /// <param name="picture">His face, as the list has shown it.</param>
    public void OpenConversation(long id, string nick, string picture)
    {
        peer = (id, nick, picture);
        (title.UsesMarkup, title.Text, avatar.Name) = (false, nick, picture);
        input.Text = Drafts.GetValueOrDefault(id, "");
        send.Usable = input.Text.Length > 0;
        duplicateFilter = new();
        messages.Clear();
        rows.Clear();
        this.LoadList(loadingIndicator, ConversationPreview.CreateMessagesRequest(id, 0, PageLength), OnConversation);
        Host.Input.SetFocus(input);
    }

    private void OnConversation(IncomingMessage answer)
    {
        string me = Host.Get<SessionData>().nickname;
        Message[] page = [.. answer.ReadList(ChatMessage.Read).AsEnumerable().Reverse().Select(said => new Message(said.Text, said.Sender == me))]; // the newest comes first

        // What came while the page was on its way can be in it.
        List<(string, bool)> told = [.. page.TakeLast(messages.Count).Select(static said => (said.Text, said.IsOwn))];
        messages.RemoveAll(came => told.Remove((came.Text, came.IsOwn)));
        messages.InsertRange(0, page);
        Show(immediately: true);
    }

    private void OnMessagePushed(ChatMessage message)
    {
        SessionData session = Host.Get<SessionData>();
        bool isOwn = message.Sender == session.nickname;
        if (message.ConversationId != peer.Id || isOwn && !duplicateFilter.AcceptFromSecondSource(message.Text))
        {
            return;
        }

        messages.Add(new(message.Text, isOwn));
        Show(immediately: false);
        if (!isOwn)
        {
            session.UnreadPrivateMessagesChanged.Raise(session.unreadPrivateMessages = Math.Max(0, session.unreadPrivateMessages - 1)); // he sees it
            this.SendAndWait(ConversationPreview.CreateMessagesRequest(peer.Id, 0, PageLength), hidesErrors: true); // whoever loads messages has read them
        }
    }

    private void Send()
    {
        string text = input.Text;
        if (text.Length == 0 || send.Waiting)
        {
            return;
        }

        // Behind another letter this one waits for its turn, and goes only if he is still here then.
        pendingText = Host.Get<RequestSender>().IsAwaitingReply("PM.CREATE") ? "" : text;
        this.SendAndWait(
            ConversationPreview.CreateSendRequest(peer.Nick, text),
            _ =>
            {
                (input.Text, pendingText) = (UnsentText, "");
                if (duplicateFilter.AcceptFromFirstSource(text))
                {
                    messages.Add(new(text, isOwn: true));
                    Show(immediately: false);
                }
            },
            onRefused: () => pendingText = "",
            pressed: send,
            isStillWanted: () => (pendingText = text).Length > 0);
    }

    private void Show(bool immediately)
    {
        rows.Show(messages, static message => message, Fill);
        rows.Node.ArrangeNow();
        if (immediately)
        {
            scr.Offset = scr.MaxOffset;
        }
        else
        {
            scr.ScrollTo(scr.MaxOffset, ScrollSeconds);
        }
    }

    private void Fill(Node row, Message message)
    {
        Label text = row.Get<Label>("text");
        (text.Text, text.Style) = (message.Text, message.IsOwn ? ownStyle : otherStyle);
        text.Node.Width = MaxTextWidth;
        float width = Math.Min(MaxTextWidth, MathF.Ceiling(text.PreferredWidth) + 1), height = text.PreferredHeight;
        text.Node.Box = InParent(HorizontalPadding, VerticalPadding, width, height);

        Node bubble = row.Find("bubble")!;
        (float outer, row.Height) = (width + 2 * HorizontalPadding, height + 2 * VerticalPadding);
        bubble.Box = InParent(message.IsOwn ? RightEdge - outer : LeftEdge, 0, outer, row.Height);
        bubble.Get<DrawingView>().Drawing = message.IsOwn
            ? new SpeechBubble(outer + 14, row.Height - 3) { Fill = Palette.Selected }
            : new SpeechBubble(-14, row.Height - 3);
        Node other = row.Find("face")!;
        other.Active = !message.IsOwn;
        other.Box = AroundPointInParent(24, row.Height - 20, 20);
        row.Get<Picture>("face/face").Name = peer.Avatar;
    }
}
