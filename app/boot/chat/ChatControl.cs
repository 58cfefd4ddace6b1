using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The general chat beside a small game: what has been said lately, and what is said while it is open.</summary>
internal sealed class ChatControl : Component
{
    private const int PageLength = 80;

    /// <summary>How far it can be put down, so that the game behind it is seen.</summary>
    private const float Down = 300;

    /// <summary>What is said most while the dice are shaken.</summary>
    private static readonly string[] phrases = ["Xin chào", "Chúc may mắn", "Theo tôi đi nào", "Tất tay đê", "Hôm nay hên quá", "Đời quá đen", "Về bờ rồi", "Mở bát đi"];

    private readonly ChatRoom room = new();
    private TextField ipf = null!;
    private Button send = null!;
    private Node quick = null!, handle = null!, coin = null!;
    private Picture arrow = null!;
    private bool isDown, isDragged, isPutOverTable;
    private Action<double> put = static _ => { };

    public static Node Make(string name)
    {
        ChatControl chat = new();
        Node window = Ui.Window(name, On(8, 226, 322, 560), "Chat", null,
            LineList.Make("lines", In(20, 50, 282, 420), "Chưa có ai nói gì.", new() { Room = () => chat.room, IsSlim = true }),
            Ui.Field("input", In(20, 482, 166, 54), "Tin nhắn", limit: ChatBox.LongestLine).As(out chat.ipf),
            Ui.RoundButton("send", InDisc(275, 509, 27), "send", clicked: chat.Send, shortcut: Key.Enter).As(out chat.send),
            Ui.Surface("quick", In(16, 48, 294, 424), new Surface("#121A52", 16) { Line = Palette.Leaf }, new Cover(), new Pane { Closes = () => chat.OpenQuickChat(false) }).With(
                [.. phrases.Select((phrase, i) => Ui.Button("phrase" + i, In(18, 16 + 50 * i, 258, 42), phrase, ButtonColour.Blue, () => chat.SendQuickChat(phrase), size: 18))]).Hidden().As(out chat.quick),
            Ui.RoundButton("phrases", InDisc(217, 509, 25), "fast", clicked: () => chat.OpenQuickChat(!chat.quick.Active)),
            Ui.RoundButton("handle", InDisc(18, 18, 27), "down", clicked: () => chat.PutDown(!chat.isDown)).As(out chat.handle).As(out chat.arrow),
            Ui.RoundButton("close", InDisc(304, 18, 27), "x", ButtonColour.Red, chat.Close, Key.Escape));
        chat.handle.Add(new Node("coin", InDisc(27, 27, 21), new Picture("effects/coin-1"), new Spinning()).Hidden().As(out chat.coin));
        return window.With(new DragHandle { Began = chat.StayHere }, new Pane { ComesToFront = window }, chat);
    }

    protected override void OnCreated()
    {
        ipf.Changed = _ => send.Usable = !string.IsNullOrWhiteSpace(ipf.Text);
        ipf.Submitted = _ => Send();
        ipf.KeepsKeys = true;
        send.Usable = false;
    }

    /// <summary>How far it has been put down.</summary>
    public float Lowered { get; private set; }

    private bool IsTableThere => Host.Get<GameRegistry>().Table != null;

    /// <summary>Where it stands depends on its game: it is put there now, and again when that gets another place.</summary>
    /// <param name="put">Told how long it may take.</param>
    /// <param name="moves">Told when the game will be there.</param>
    public void PutAt(Action<double> put, Signal<double>? moves)
    {
        this.put = put;
        Put(0);
        moves?.Listen(UntilDestroyed, seconds => UntilDestroyed.Run(Follow(seconds)));
    }

    private void Put(double seconds)
    {
        (isDragged, isPutOverTable) = (false, IsTableThere);
        put(seconds);
    }

    private IEnumerator<Wait> Follow(double seconds)
    {
        yield return seconds + 0.05;
        if (!isDragged || isPutOverTable != IsTableThere)
        {
            Put(Motion.ScreenChange);
        }
    }

    protected override void OnEnable()
    {
        Host.Get<IChat>().GeneralMessage.Listen(UntilDisabled, message =>
        {
            room.Add(new(message.Sender, message.Text));
            ShowCoin(coin.Active || isDown);
        });
        LoadHistory();
    }

    private void LoadHistory()
    {
        room.Await();
        this.Ask(
            ChatService.History(ChatChannel.General, 0, PageLength),
            page => room.Replace(page.ReadList(static row => // what came while it was on its way is in it
            {
                ChatMessage said = ChatMessage.Read(row);
                return new ChatLine(said.Sender, said.Text);
            })),
            () => room.GiveUp(LoadHistory));
    }

    protected override void OnUpdate(double seconds)
    {
        if (Host.Get<IChat>().IsOpen)
        {
            Close(); // the large chat has the same lines, and more
        }

        handle.Active = !IsTableThere; // there it would lie on the player's cards
        if (isDown && !handle.Active)
        {
            PutDown(false);
        }
    }

    /// <summary>Out of the way of the game, or back to where it was; its title stays in sight.</summary>
    private void PutDown(bool down)
    {
        ShowDown(down);
        float room = Node.ToCanvasPoint(default).Y - DragHandle.Stays;
        Node.Animate("put down", () => Lowered, down ? Math.Clamp(Lowered + room, 0, Down) : 0, 0.2, to =>
        {
            Node.Y += Lowered - to;
            Lowered = to;
        });
    }

    // Where the player drags it is its place from then on.
    private void StayHere()
    {
        Node.StopTweens("put down");
        (Lowered, isDragged) = (0, true);
        ShowDown(false);
    }

    private void ShowDown(bool down)
    {
        isDown = down;
        ShowCoin(false);
        arrow.Name = down ? "icons/up" : "icons/down";
    }

    // In place of the arrow: turned on edge it would not hide it.
    private void ShowCoin(bool shows)
    {
        coin.Active = shows;
        arrow.Node.Active = !shows;
    }

    public void Close() => Node.DestroyLater();

    private void Send()
    {
        string text = ipf.Text;
        if (send.Usable)
        {
            ipf.Text = "";
            Host.Input.SetFocus(ipf);
            Send(text);
        }
    }

    private void Send(string text) => this.Send(ChatService.Words(ChatChannel.General, text), waitMode: 0,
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
