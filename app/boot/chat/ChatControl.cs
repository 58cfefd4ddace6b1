using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The general chat beside a small game: what has been said lately, and what is said while it is open.</summary>
internal sealed class ChatControl : Component
{
    private const int GeneralChannel = 1, PageLength = 80, MostLines = 100, LongestLine = 255;
    private const double ScrollDelay = 0.25, ScrollSeconds = 0.25;
    private const float Width = 266;

    /// <summary>What is said most while the dice are shaken.</summary>
    private static readonly string[] phrases = ["Xin chào", "Chúc may mắn", "Theo tôi đi nào", "Tất tay đê", "Hôm nay hên quá", "Đời quá đen", "Về bờ rồi", "Mở bát đi"];

    private sealed record Line(string Sender, string Text)
    {
        public object Key { get; } = new(); // the same words said twice are two lines
    }

    private readonly List<Line> chatLines = [];
    private RowList<Line> rows = null!;
    private ScrollView scr = null!;
    private TextField ipf = null!;
    private Button send = null!;
    private Node quick = null!;
    private Routine? scrolling;

    public static Node Make(string name)
    {
        ChatControl chat = new();
        Node window = Ui.Window(name, On(8, 226, 322, 560), "Chat", null,
            Ui.Well("lines", In(20, 50, 282, 420), 16, 0.5f),
            Ui.Rows("scroll", In(28, 58, Width, 404), 6, Row, out chat.rows).As(out chat.scr),
            Ui.Field("input", In(20, 482, 166, 54), "Tin nhắn", limit: LongestLine).As(out chat.ipf),
            Ui.RoundButton("send", InDisc(275, 509, 27), "send", clicked: chat.Send, shortcut: Key.Enter).As(out chat.send),
            Ui.Surface("quick", In(16, 48, 294, 424), new Surface("#121A52", 16) { Line = Palette.Leaf }, new Cover(), new Pane { Closes = () => chat.OpenQuickChat(false) }).With(
                [.. phrases.Select((phrase, i) => Ui.Button("phrase" + i, In(18, 16 + 50 * i, 258, 42), phrase, ButtonColour.Blue, () => chat.SendQuickChat(phrase), size: 18))]).Hidden().As(out chat.quick),
            Ui.RoundButton("phrases", InDisc(217, 509, 25), "fast", clicked: () => chat.OpenQuickChat(!chat.quick.Active)),
            Ui.RoundButton("close", InDisc(304, 18, 27), "x", ButtonColour.Red, chat.Close, Key.Escape));
        (chat.scr.BarInset, chat.scr.BarEnds) = (4, 6); // inside the well and its corners
        return window.With(new DragHandle(), new Pane { ComesToFront = window }, chat);
    }

    private static Node Row() => new("line", In(0, 0, Width, 32), new Skin(),
        new Node("text", In(12, 4, Width - 24, 28), new Label("", Texts.Body.Sized(18), Align.Left) { Wrap = true, Upright = 0 }));

    protected override void OnCreated()
    {
        ipf.Changed = _ => send.Usable = ipf.Text.Length > 0;
        ipf.Submitted = _ => Send();
        ipf.KeepsKeys = true;
        send.Usable = false;
    }

    protected override void OnEnable()
    {
        Host.Get<IChat>().GeneralMessage.Listen(UntilDisabled, OnBroadcast);
        this.Ask(new OutgoingRequest("CHAT.LOAD").WriteByte(GeneralChannel).WriteByte(0).WriteByte(PageLength).WriteLong(0), OnChatPage);
    }

    // The large chat has the same lines, and more.
    protected override void OnUpdate(double seconds)
    {
        if (Host.Get<IChat>().IsOpen)
        {
            Close();
        }
    }

    public void Close() => Node.DestroyLater();

    private void OnChatPage(IncomingMessage reply)
    {
        List<Line> page = reply.ReadList(reply.ReadByte(), static row =>
        {
            row.ReadLong();
            return new Line(row.ReadAsciiString(), row.ReadString());
        });
        chatLines.Clear(); // what came while the page was on its way is in it
        chatLines.AddRange(page.AsEnumerable().Reverse());
        Show(follow: true);
    }

    private void OnBroadcast(ChatMessage message)
    {
        chatLines.Add(new(message.Sender, message.Text));
        if (chatLines.Count > MostLines)
        {
            chatLines.RemoveAt(0);
        }

        Show(follow: scr.IsAtEnd || scrolling is { Done: false } || message.Sender == Host.Get<SessionData>().nickname);
    }

    private void Show(bool follow)
    {
        rows.Show(chatLines, static line => line.Key, (row, line) =>
        {
            Label text = row.Get<Label>("text");
            text.Text = Write(line.Sender, line.Text, Host.Get<SessionData>().nickname);
            text.Node.Box = In(12, 4, Width - 24, text.PreferredHeight);
            row.Height = text.PreferredHeight + 8;
        });
        if (follow)
        {
            scrolling?.Stop();
            scrolling = UntilDestroyed.After(ScrollDelay, () => scr.ScrollTo(scr.Range, ScrollSeconds));
        }
    }

    /// <summary>
    /// Names have their colours; all of the portal's own lines has one. What a player has typed stays on its line, tags and
    /// all, so that nobody can pass for another.
    /// </summary>
    internal static string Write(string sender, string text, string own)
    {
        (sender, text) = (Markup.Literal(sender), Markup.Literal(AppUtil.OneLine(text)));
        return sender.Equals("admin", StringComparison.OrdinalIgnoreCase)
            ? $"<color=#FFC63D>[{sender}]: {text}</color>"
            : $"<color={(sender == own ? "#8FF0C4" : "#6FD8F0")}>{sender}: </color>{text}";
    }

    private void Send()
    {
        string text = ipf.Text;
        if (text.Length > 0)
        {
            ipf.Text = "";
            Host.Input.SetFocus(ipf);
            Send(text);
        }
    }

    private void Send(string text) => this.Send(new OutgoingRequest("CHAT.SEND").WriteString(text).WriteByte(GeneralChannel).WriteLong(0), waitMode: 0,
        lost: () => ipf.Text = ipf.Text.Length == 0 ? text : ipf.Text);

    // ---- what is quickly said

    private void OpenQuickChat(bool open) => quick.Active = open;

    /// <summary>What he is typing stays where it is.</summary>
    private void SendQuickChat(string phrase)
    {
        OpenQuickChat(false);
        Send(phrase);
    }
}
