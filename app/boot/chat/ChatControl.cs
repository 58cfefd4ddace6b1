using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>A small window with the general chat, shown next to a mini game.</summary>
internal sealed class ChatControl : Component
{
    private const int MessagesPerPage = 80;

    /// <summary>The maximum distance by which the player can lower the window to see the game behind it.</summary>
    private const float MaxLoweredDistance = 300;

    /// <summary>Messages that players often send while the dice are shaken.</summary>
    private static readonly string[] quickChatPhrases = ["Xin chào", "Chúc may mắn", "Theo tôi đi nào", "Tất tay đê", "Hôm nay hên quá", "Đời quá đen", "Về bờ rồi", "Mở bát đi"];

    private readonly ChatRoom room = new();
    private TextField ipf = null!;
    private Button send = null!;
    private Node quickChatPanel = null!, loweringButton = null!, coin = null!;
    private Picture arrow = null!;
    private bool isLowered, wasDragged, wasAtTable;
    private Action<double> moveToGame = static _ => { };

    public static Node MakeNode(string name)
    {
        ChatControl chat = new();
        Node window = Ui.Window(name, On(8, 226, 322, 560), "Chat", null,
            ChatLineList.MakeNode("lines", InParent(20, 50, 282, 420), "Chưa có ai nói gì.", new() { GetRoom = () => chat.room, IsCompact = true }),
            Ui.Field("input", InParent(20, 482, 166, 54), "Tin nhắn", maxLength: ChatBox.MaxMessageLength).AssignTo(out chat.ipf),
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

    /// <summary>How far the window is lowered now.</summary>
    public float LoweredDistance { get; private set; }

    private bool IsAtTable => Host.Get<GameRegistry>().Table != null;

    /// <summary>Moves the window next to its game, now and whenever the game moves.</summary>
    /// <param name="moveToGame">Moves the chat window. The argument is the duration in seconds.</param>
    /// <param name="gameMoved">Raised when the game starts to move, with the duration in seconds.</param>
    public void FollowGame(Action<double> moveToGame, Signal<double>? gameMoved)
    {
        this.moveToGame = moveToGame;
        ResetPosition(0);
        gameMoved?.Listen(UntilDestroyed, seconds => UntilDestroyed.Run(FollowMovedGame(seconds)));
    }

    private void ResetPosition(double moveSeconds)
    {
        (wasDragged, wasAtTable) = (false, IsAtTable);
        moveToGame(moveSeconds);
    }

    private IEnumerator<Wait> FollowMovedGame(double gameMoveSeconds)
    {
        yield return gameMoveSeconds + 0.05;
        if (!wasDragged || wasAtTable != IsAtTable)
        {
            ResetPosition(AnimationSeconds.ChangeScreen);
        }
    }

    protected override void OnEnable()
    {
        Host.Get<IChat>().GeneralMessageReceived.Listen(UntilDisabled, message =>
        {
            room.Add(new(message.Sender, message.Text));
            ShowNewMessageCoin(coin.Active || isLowered);
        });
        LoadHistory();
    }

    private void LoadHistory()
    {
        room.MarkAsLoading();
        this.SendAndWait(
            ChatService.CreateHistoryRequest(ChatChannel.General, 0, MessagesPerPage),
            page => room.Replace(page.ReadList(static row => // no message is lost: the page also contains those that have arrived since the request
            {
                ChatMessage message = ChatMessage.Read(row);
                return new ChatLine(message.Sender, message.Text);
            })),
            () => room.MarkLoadingFailed(LoadHistory));
    }

    protected override void OnUpdate(double seconds)
    {
        if (Host.Get<IChat>().IsOpen)
        {
            Close(); // the main chat shows the same messages and more
        }

        loweringButton.Active = !IsAtTable; // at a table, the lowered window would cover the player's cards
        if (isLowered && !loweringButton.Active)
        {
            SetLowered(false);
        }
    }

    /// <summary>Lowers the window to uncover the game behind it, or moves it back. The window's title always stays visible.</summary>
    private void SetLowered(bool lowered)
    {
        UpdateLoweringButton(lowered);
        float availableDistance = Node.ToCanvasPoint(default).Y - DragHandle.MinVisibleSize;
        Node.Animate("put down", () => LoweredDistance, lowered ? Math.Clamp(LoweredDistance + availableDistance, 0, MaxLoweredDistance) : 0, 0.2, distance =>
        {
            Node.Y += LoweredDistance - distance;
            LoweredDistance = distance;
        });
    }

    // After a drag, the window no longer counts as lowered, so the button lowers it from its new position.
    private void OnDragStarted()
    {
        Node.StopTweens("put down");
        (LoweredDistance, wasDragged) = (0, true);
        UpdateLoweringButton(false);
    }

    private void UpdateLoweringButton(bool lowered)
    {
        isLowered = lowered;
        ShowNewMessageCoin(false);
        arrow.Name = lowered ? "icons/up" : "icons/down";
    }

    // A spinning coin replaces the arrow when there are new messages. The arrow is hidden, because it would show behind the coin's edge.
    private void ShowNewMessageCoin(bool show)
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

    // ---- quick messages

    private void OpenQuickChat(bool open) => quickChatPanel.Active = open;

    /// <summary>Sends a ready-made message. The text in the input field stays.</summary>
    private void SendQuickChat(string phrase)
    {
        OpenQuickChat(false);
        Send(phrase);
    }
}
