using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Inbox;

/// <summary>What has been said with one other player, and the next word to him.</summary>
internal sealed class Conversation : Component
{
    private const int PageLength = 10, LongestMessage = 255;
    private const double ScrollSeconds = 0.2;
    private const float WidestText = 600, Padding = 22, PaddingAbove = 12, LeftEdge = 70, RightEdge = 1006;
    private static readonly TextStyle theirs = new(21, Weight.SemiBold, Palette.Outline), own = theirs.In(Palette.Cream);

    /// <summary>The same words said twice are two messages.</summary>
    private sealed class Message(string text, bool isOwn)
    {
        public string Text { get; } = text;
        public bool IsOwn { get; } = isOwn;
    }

    private readonly List<Message> messages = [];
    private Picture face = null!;
    private Label title = null!;
    private RowList<Message> rows = null!;
    private ScrollView scr = null!;
    private Waiting waiting = null!;
    private TextField input = null!;
    private Button send = null!;
    private (long Id, string Nick, string Face) peer;
    private Echoes echoes = new();

    /// <summary>What is on its way stands in the field until the answer, to be sent again if it is refused.</summary>
    private string sent = "";

    public required Action Back { get; init; }

    /// <summary>What he has begun to write, by the other player's number.</summary>
    public required Dictionary<long, string> Begun { get; init; }

    public static Node Make(Conversation conversation) => Ui.Group("conversation", All,
        Ui.Surface("head", On(459, 148, 1068, 82), new Surface(SKColors.White.WithAlpha(13), 18),
            Ui.RoundButton("back", OnDisc(503, 188, 24), "back", clicked: conversation.Back),
            Ui.Face("face", OnDisc(572, 188, 27)).As(out conversation.face),
            Ui.Text("name", Left(616, 197, 700), "", new(25, Weight.ExtraBold, SKColors.White)).As(out conversation.title)),
        Ui.Rows("messages", On(481, 232, 1024, 530), 22, Row, out conversation.rows).As(out conversation.scr),
        Waiting.Make(OnDisc(993, 497, 30)).As(out conversation.waiting),
        Ui.Surface("line", On(481, 770, 1024, 2), new Surface(Palette.InputLine.WithAlpha(90), 1)),
        Ui.Field("words", On(481, 784, 834, 58), "Nhập tin nhắn", limit: LongestMessage).As(out conversation.input),
        Ui.Button("send", On(1331, 784, 174, 58), "Gửi", clicked: conversation.Send, icon: "send").As(out conversation.send),
        conversation);

    private static Node Row() => new("said", In(0, 0, 1024, 54),
        Ui.Face("face", InDisc(24, 34, 20)),
        new Node("bubble", In(LeftEdge, 0, 100, 54), new Skin(), new Node("text", In(Padding, PaddingAbove, WidestText, 30), new Label("", theirs, Align.Left) { Wrap = true, Tags = false, Upright = 0 })));

    protected override void OnCreated()
    {
        rows.Node.Get<Row>().Padding = 14;
        input.Changed = _ => send.Usable = input.Text.Length > 0;
        input.Submitted = _ => Send();
        input.KeepsKeys = true;
    }

    protected override void OnEnable() => Host.Get<IChat>().PrivateMessage.Listen(UntilDisabled, OnMessagePushed);

    protected override void OnDisable() => (Begun[peer.Id], sent) = (Unsent, "");

    // He may write on behind it.
    private string Unsent => input.Text.StartsWith(sent, StringComparison.Ordinal) ? input.Text[sent.Length..] : input.Text;

    /// <param name="id">The other player's number.</param>
    /// <param name="nick">His account's name.</param>
    /// <param name="picture">His face, as the list has shown it.</param>
    public void OpenConversation(long id, string nick, string picture)
    {
        peer = (id, nick, picture);
        (title.Tags, title.Text, face.Name) = (false, nick, picture);
        input.Text = Begun.GetValueOrDefault(id, "");
        send.Usable = input.Text.Length > 0;
        echoes = new();
        messages.Clear();
        rows.Clear();
        this.Load(waiting, Letter.Conversation(id, 0, PageLength), OnConversation);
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
        Show(atOnce: true);
    }

    private void OnMessagePushed(ChatMessage message)
    {
        SessionData session = Host.Get<SessionData>();
        bool isOwn = message.Sender == session.nickname;
        if (message.Conversation != peer.Id || isOwn && !echoes.Second(message.Text))
        {
            return;
        }

        messages.Add(new(message.Text, isOwn));
        Show(atOnce: false);
        if (!isOwn)
        {
            session.PrivateNewsChanged.Raise(session.privateNews = Math.Max(0, session.privateNews - 1)); // he sees it
            this.Ask(Letter.Conversation(peer.Id, 0, PageLength), quiet: true); // whoever loads messages has read them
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
        sent = Host.Get<RequestSender>().Awaits("PM.CREATE") ? "" : text;
        this.Ask(
            Letter.To(peer.Nick, text),
            _ =>
            {
                (input.Text, sent) = (Unsent, "");
                if (echoes.First(text))
                {
                    messages.Add(new(text, isOwn: true));
                    Show(atOnce: false);
                }
            },
            refused: () => sent = "",
            pressed: send,
            wanted: () => (sent = text).Length > 0);
    }

    private void Show(bool atOnce)
    {
        rows.Show(messages, static message => message, Fill);
        rows.Node.ArrangeNow();
        if (atOnce)
        {
            scr.Offset = scr.Range;
        }
        else
        {
            scr.ScrollTo(scr.Range, ScrollSeconds);
        }
    }

    private void Fill(Node row, Message message)
    {
        Label text = row.Get<Label>("text");
        (text.Text, text.Style) = (message.Text, message.IsOwn ? own : theirs);
        text.Node.Width = WidestText;
        float width = Math.Min(WidestText, MathF.Ceiling(text.PreferredWidth) + 1), height = text.PreferredHeight;
        text.Node.Box = In(Padding, PaddingAbove, width, height);

        Node bubble = row.Find("bubble")!;
        (float outer, row.Height) = (width + 2 * Padding, height + 2 * PaddingAbove);
        bubble.Box = In(message.IsOwn ? RightEdge - outer : LeftEdge, 0, outer, row.Height);
        bubble.Get<Skin>().Drawing = message.IsOwn
            ? new Bubble(outer + 14, row.Height - 3) { Fill = Palette.Chosen }
            : new Bubble(-14, row.Height - 3);
        Node other = row.Find("face")!;
        other.Active = !message.IsOwn;
        other.Box = InDisc(24, row.Height - 20, 20);
        row.Get<Picture>("face/face").Name = peer.Face;
    }
}
