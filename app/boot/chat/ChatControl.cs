using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The general chat beside a small game: what has been said lately, and what is said while it is open.</summary>
internal sealed class ChatControl : Component
{
    private const int PageLength = 80;

    /// <summary>How far it can be put down, so that the game behind it is seen.</summary>
    private const float MaxLoweredDistance = 300;

    /// <summary>What is said most while the dice are shaken.</summary>
    private static readonly string[] quickChatPhrases = ["Xin chào", "Chúc may mắn", "Theo tôi đi nào", "Tất tay đê", "Hôm nay hên quá", "Đời quá đen", "Về bờ rồi", "Mở bát đi"];

    private readonly ChatRoom room = new();
    private TextField ipf = null!;
    private Button send = null!;
    private Node quickChatPanel = null!, loweringButton = null!, coin = null!;
    private Picture arrow = null!;
    private bool isLowered, wasDragged, wasAtTable;
    private Action<double> moveToGame = static _ => { };

    public static Node Make(string name)
    {
        ChatControl chat = new();
        Node window = Ui.Window(name, On(8, 226, 322, 560), "Chat", null,
            ChatLineList.Make("lines", InParent(20, 50, 282, 420), "Chưa có ai nói gì.", new() { GetRoom = () => chat.room, IsCompact = true }),
            Ui.Field("input", InParent(20, 482, 166, 54), "Tin nhắn", maxLength: ChatBox.MaxLineLength).AssignTo(out chat.ipf),
            Ui.RoundButton("send", AroundPointInParent(275, 509, 27), "send", clicked: chat.Send, shortcut: Key.Enter).AssignTo(out chat.send),
            Ui.Surface("quick", InParent(16, 48, 294, 424), new Surface("#121A52", 16) { Line = Palette.GoldLeaf }, new InputBlocker(), new Pane { CloseRequested = () => chat.OpenQuickChat(false) }).With(
                [.. quickChatPhrases.Select((phrase, i) => Ui.Button("phrase" + i, InParent(18, 16 + 50 * i, 258, 42), phrase, ButtonColour.Blue, () => chat.SendQuickChat(phrase), fontSize: 18))]).Hidden().AssignTo(out chat.quickChatPanel),
            Ui.RoundButton("phrases", AroundPointInParent(217, 509, 25), "fast", clicked: () => chat.OpenQuickChat(!chat.quickChatPanel.Active)),
            Ui.RoundButton("handle", AroundPointInParent(18, 18, 27), "down", clicked: () => chat.SetLowered(!chat.isLowered)).AssignTo(out chat.loweringButton).AssignTo(out chat.arrow),
            Ui.RoundButton("close", AroundPointInParent(304, 18, 27), "x", ButtonColour.Red, chat.Close, Key.Escape));
        chat.loweringButton.Add(new Node("coin", AroundPointInParent(27, 27, 21), new Picture("effects/coin-1"), new SpinAnimation()).Hidden().AssignTo(out chat.coin));
        return window.With(new DragHandle { DragStarted = chat.OnDragStarted }, new Pane { NodeToBringToFront = window }, chat);
    }

    protected override void OnCreated()
    {
        ipf.Changed = _ => send.Usable = !string.IsNullOrWhiteSpace(ipf.Text);
        ipf.Submitted = _ => Send();
        ipf.CapturesTyping = true;
        send.Usable = false;
    }

    /// <summary>How far it has been put down.</summary>
    public float LoweredDistance { get; private set; }

    private bool IsAtTable => Host.Get<GameRegistry>().Table != null;

    /// <summary>Where it stands depends on its game: it is put there now, and again when that gets another place.</summary>
    /// <param name="moveToGame">Told how long it may take.</param>
    /// <param name="gameMoved">Told when the game will be there.</param>
    public void FollowGame(Action<double> moveToGame, Signal<double>? gameMoved)
    {
        this.moveToGame = moveToGame;
        ResetPosition(0);
        gameMoved?.Listen(UntilDestroyed, seconds => UntilDestroyed.Run(FollowMovedGame(seconds)));
    }

    private void ResetPosition(double seconds)
    {
        (wasDragged, wasAtTable) = (false, IsAtTable);
        moveToGame(seconds);
    }

    private IEnumerator<Wait> FollowMovedGame(double seconds)
    {
        yield return seconds + 0.05;
        if (!wasDragged || wasAtTable != IsAtTable)
        {
            ResetPosition(AnimationSeconds.ScreenChange);
        }
    }

    protected override void OnEnable()
    {
        Host.Get<IChat>().GeneralMessageReceived.Listen(UntilDisabled, message =>
        {
            room.Add(new(message.Sender, message.Text));
            ShowCoin(coin.Active || isLowered);
        });
        LoadHistory();
    }

    private void LoadHistory()
    {
        room.MarkLoading();
        this.SendAndWait(
            ChatService.History(ChatChannel.General, 0, PageLength),
            page => room.Replace(page.ReadList(static row => // what came while it was on its way is in it
            {
                ChatMessage said = ChatMessage.Read(row);
                return new ChatLine(said.Sender, said.Text);
            })),
            () => room.MarkLoadingFailed(LoadHistory));
    }

    protected override void OnUpdate(double seconds)
    {
        if (Host.Get<IChat>().IsOpen)
        {
            Close(); // the large chat has the same lines, and more
        }

        loweringButton.Active = !IsAtTable; // there it would lie on the player's cards
        if (isLowered && !loweringButton.Active)
        {
            SetLowered(false);
        }
    }

    /// <summary>Out of the way of the game, or back to where it was; its title stays in sight.</summary>
    private void SetLowered(bool lowered)
    {
        ShowAsLowered(lowered);
        float room = Node.ToCanvasPoint(default).Y - DragHandle.MinVisibleSize;
        Node.Animate("put down", () => LoweredDistance, lowered ? Math.Clamp(LoweredDistance + room, 0, MaxLoweredDistance) : 0, 0.2, to =>
        {
            Node.Y += LoweredDistance - to;
            LoweredDistance = to;
        });
    }

    // Where the player drags it is its place from then on.
    private void OnDragStarted()
    {
        Node.StopTweens("put down");
        (LoweredDistance, wasDragged) = (0, true);
        ShowAsLowered(false);
    }

    private void ShowAsLowered(bool lowered)
    {
        isLowered = lowered;
        ShowCoin(false);
        arrow.Name = lowered ? "icons/up" : "icons/down";
    }

    // In place of the arrow: turned on edge it would not hide it.
    private void ShowCoin(bool show)
    {
        coin.Active = show;
        arrow.Node.Active = !show;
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

    private void Send(string text) => this.Send(ChatService.CreateSendRequest(ChatChannel.General, text), waitMode: 0,
        onFailed: () => ipf.Text = ipf.Text.Length == 0 ? text : ipf.Text);

    // ---- what is quickly said

    private void OpenQuickChat(bool open) => quickChatPanel.Active = open;

    /// <summary>What he is typing stays where it is.</summary>
    private void SendQuickChat(string phrase)
    {
        OpenQuickChat(false);
        Send(phrase);
    }
}
