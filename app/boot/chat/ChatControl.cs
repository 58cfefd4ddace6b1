using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>A small window with the general chat, shown next to a mini game.</summary>
internal sealed class ChatControl : Component
{
    private const int MessagesPerPage = 80;

    /// <summary>How far the player can move the window down, at most, to see the game behind it.</summary>
    private const float MaxDownwardShift = 300;

    /// <summary>Ready-made messages that the player can send with one click.</summary>
    private static readonly string[] quickChatPhrases =
    [
        "Xin chào", "Chúc may mắn", "Theo tôi đi nào", "Tất tay đê", "Hôm nay hên quá", "Đời quá đen", "Về bờ rồi", "Mở bát đi",
    ];

    private readonly ChatRoom room = new();
    private TextField ipf = null!;
    private Button send = null!;
    private Node quickChatPanel = null!, moveDownButton = null!, newMessageIndicator = null!;
    private Picture arrow = null!;
    private bool isMovedDown, wasDragged, wasAtTable;
    private Action<double> moveNextToGame = static _ => { };

    public static Node MakeNode(string name)
    {
        ChatControl chat = new();
        Node window = Ui.Window(name, OnCanvas(8, 226, 322, 560), "Chat", null,
            ChatMessageList.MakeNode("lines", InParent(20, 50, 282, 420), "Chưa có ai nói gì.",
                new() { GetRoom = () => chat.room, IsCompact = true }),
            Ui.Field("input", InParent(20, 482, 166, 54), "Tin nhắn", maxLength: ChatBox.MaxMessageLength).AssignTo(out chat.ipf),
            Ui.RoundButton("send", AroundPointInParent(275, 509, 27), "send", clicked: chat.Send, shortcut: Key.Enter).AssignTo(out chat.send),
            Ui.Surface("quick", InParent(16, 48, 294, 424), new Surface("#121A52", 16) { Line = Palette.GoldLeaf },
                new InputBlocker(),
                new Pane { CloseRequested = () => chat.OpenQuickChat(false) })
                .With([.. quickChatPhrases.Select((phrase, i) => Ui.Button(
                    "phrase" + i, InParent(18, 16 + 50 * i, 258, 42), phrase, ButtonColour.Blue,
                    () => chat.SendQuickChat(phrase), fontSize: 18))])
                .Hidden().AssignTo(out chat.quickChatPanel),
            Ui.RoundButton("phrases", AroundPointInParent(217, 509, 25), "fast", clicked: () => chat.OpenQuickChat(!chat.quickChatPanel.Active)),
            Ui.RoundButton("handle", AroundPointInParent(18, 18, 27), "down", clicked: () => chat.MoveDownOrBackUp(!chat.isMovedDown))
                .AssignTo(out chat.moveDownButton).AssignTo(out chat.arrow),
            Ui.RoundButton("close", AroundPointInParent(304, 18, 27), "x", ButtonColour.Red, chat.Close, Key.Escape));
        Node coin = new("coin", AroundPointInParent(27, 27, 21), new Picture("effects/coin-1"), new SpinAnimation());
        chat.newMessageIndicator = coin.Hidden();
        chat.moveDownButton.Add(coin);
        return window.With(new DragHandle { DragStarted = chat.OnDragStarted }, new Pane { NodeToBringToFront = window }, chat);
    }

    protected override void OnCreated()
    {
        ipf.Changed = _ => send.Usable = !string.IsNullOrWhiteSpace(ipf.Text);
        ipf.Submitted = _ => Send();
        ipf.GetsFocusWhenWindowPressed = true;
        send.Usable = false;
    }

    /// <summary>How far the window is currently moved down.</summary>
    public float DownwardShift { get; private set; }

    private bool IsAtTable => Host.Get<GameRegistry>().Table != null;

    /// <summary>Moves the window next to its game, now and whenever the game moves.</summary>
    /// <param name="moveNextToGame">Moves the chat window. The argument is the duration in seconds.</param>
    /// <param name="gameMoved">Raised when the game starts to move, with the duration in seconds.</param>
    public void FollowGame(Action<double> moveNextToGame, Signal<double>? gameMoved)
    {
        this.moveNextToGame = moveNextToGame;
        ResetPosition(0);
        gameMoved?.Listen(UntilDestroyed, seconds => UntilDestroyed.Run(FollowGameAfterMove(seconds)));
    }

    private void ResetPosition(double moveSeconds)
    {
        wasDragged = false;
        wasAtTable = IsAtTable;
        moveNextToGame(moveSeconds);
    }

    private IEnumerator<Wait> FollowGameAfterMove(double gameMoveSeconds)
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
            ShowNewMessageIndicator(newMessageIndicator.Active || isMovedDown);
        });
        LoadHistory();
    }

    private void LoadHistory()
    {
        room.MarkAsLoading();

        // The page also contains the messages that have arrived since the request, so no message is lost.
        this.SendAndWait(
            ChatService.CreateHistoryRequest(ChatChannel.General, 0, MessagesPerPage),
            page => room.Replace(page.ReadList(static row =>
            {
                ChatMessage message = ChatMessage.Read(row);
                return new ChatRoomMessage(message.Sender, message.Text);
            })),
            () => room.MarkLoadingFailed(LoadHistory));
    }

    protected override void OnUpdate(double seconds)
    {
        if (Host.Get<IChat>().IsOpen)
        {
            Close(); // the main chat shows the same messages and more
        }

        moveDownButton.Active = !IsAtTable; // at a table, the window would cover the player's cards if it was moved down
        if (isMovedDown && !moveDownButton.Active)
        {
            MoveDownOrBackUp(false);
        }
    }

    /// <summary>Moves the window down to uncover the game behind it, or back up. The window's title always stays visible.</summary>
    private void MoveDownOrBackUp(bool moveDown)
    {
        UpdateMoveDownButton(moveDown);
        float availableDistance = Node.ToCanvasPoint(default).Y - DragHandle.MinVisibleSize;
        float newShift = moveDown ? Math.Clamp(DownwardShift + availableDistance, 0, MaxDownwardShift) : 0;
        Node.Animate("put down", () => DownwardShift, newShift, 0.2, distance =>
        {
            Node.Y += DownwardShift - distance;
            DownwardShift = distance;
        });
    }

    // Called when the player drags the window. After that, the button moves the window down from its new position.
    private void OnDragStarted()
    {
        Node.StopTweens("put down");
        DownwardShift = 0;
        wasDragged = true;
        UpdateMoveDownButton(false);
    }

    private void UpdateMoveDownButton(bool movedDown)
    {
        isMovedDown = movedDown;
        ShowNewMessageIndicator(false);
        arrow.Name = movedDown ? "icons/up" : "icons/down";
    }

    // A spinning coin replaces the button's arrow when there are new messages. The arrow would otherwise show behind the edge of the coin.
    private void ShowNewMessageIndicator(bool show)
    {
        newMessageIndicator.Active = show;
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
