/*
 * Shows the general chat in a small window of its own, with an input field and a panel of
 * ready-made phrases. MakeNode builds the window around one ChatControl; each time it is enabled,
 * it listens for new messages and loads the history into its own ChatRoom, which the message list
 * reads. Typed texts and phrases both end in the same Send overload. The window closes itself as
 * soon as the main chat opens.
 */
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>A small window with the general chat, shown next to a mini game.</summary>
internal sealed class ChatControl(string initialText, Action<string> onTextChanged) : Component
{
    /// <summary>Ready-made messages that the player can send with one click.</summary>
    private static readonly string[] quickChatPhrases =
    [
        "Xin chào", "Chúc may mắn", "Theo tôi đi nào", "Tất tay đê", "Hôm nay hên quá", "Đời quá đen", "Về bờ rồi", "Mở bát đi",
    ];

    /// <summary>
    /// Belongs to this window alone. The message list gets it through GetRoom, so both LoadHistory
    /// and the listener must write to this object.
    /// </summary>
    private readonly ChatRoom room = new();
    private readonly MiniGameChatPosition position = new();
    private TextField ipf = null!;
    private Button send = null!;
    private Node quickChatPanel = null!;

    /// <param name="text">The text in the input field.</param>
    /// <param name="onTextChanged">Called with each new text in the input field.</param>
    public static Node MakeNode(string name, string text, Action<string> onTextChanged)
    {
        // Created before the window, because the callbacks and AssignTo calls below refer to it.
        ChatControl chat = new(text, onTextChanged);
        // The phrase buttons are 50 apart and 42 high. The eighth starts at 16 + 50 * 7 = 366 and
        // ends at 408, within the panel height of 424; a ninth would end at 458 and stick out.
        Node window = Ui.Window(name, OnCanvas(8, 226, 322, 560), "Chat", null,
            ChatMessageList.MakeNode("lines", InParent(20, 50, 282, 420), "Chưa có ai nói gì.",
                new() { GetRoom = () => chat.room, RowLook = new CompactChatRowLook() }),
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
            chat.position.MoveDownButton,
            Ui.RoundButton("close", AroundPointInParent(304, 18, 27), "x", ButtonColour.Red, chat.Close, Key.Escape));
        return window.With(
            new DragHandle { DragStarted = chat.position.OnDragStarted }, new Pane { NodeToBringToFront = window }, chat, chat.position);
    }

    protected override void OnCreated()
    {
        // The button starts unusable and the handler is connected before the initial text is set,
        // so that a change reported for that text can enable the button.
        send.Usable = false;
        ipf.Changed = text =>
        {
            send.Usable = !string.IsNullOrWhiteSpace(text);
            onTextChanged(text);
        };
        ipf.Text = initialText;
        ipf.Submitted = _ => Send();
        ipf.GetsFocusWhenWindowPressed = true;
    }

    protected override void OnEnable()
    {
        // Listening starts before the history is requested, so there is no gap between the two in
        // which a message could be missed.
        Host.Get<IChat>().GeneralMessageReceived.Listen(UntilDisabled, message =>
        {
            room.Add(new(message.Sender, message.Text));
            position.OnMessageReceived();
        });
        LoadHistory();
    }

    /// <summary>
    /// Passes itself on as the action for a failed load, so that a retry goes through the same
    /// steps, beginning with the loading mark.
    /// </summary>
    private void LoadHistory()
    {
        room.MarkAsLoading();

        // The page also contains the messages that have arrived since the request, so no message is lost.
        this.SendAndWait(
            ChatRooms.CreateHistoryRequest(ChatChannel.General, 0),
            page => room.Replace(page.ReadList(static row =>
            {
                // The whole row has to be read to reach the next one, although only sender and
                // text are kept.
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
    }

    /// <summary>
    /// Destroys the window with its room and input. An unsent text outlives it only through
    /// onTextChanged, which is called with each change.
    /// </summary>
    public void Close() => Node.DestroyLater();

    private void Send()
    {
        // The text is copied before the field is cleared. Submitting the field also leads here, so
        // the check of the button keeps blank texts from being sent.
        string text = ipf.Text;
        if (send.Usable)
        {
            ipf.Text = "";
            Host.Input.SetFocus(ipf);
            Send(text);
        }
    }

    /// <summary>
    /// A failed text returns to the field only if the field is empty: if "hello" fails while the
    /// player types "bye", "bye" stays and "hello" is dropped. This holds for phrases too, so a
    /// failed phrase can appear in an empty field.
    /// </summary>
    private void Send(string text) => this.Send(ChatRooms.CreateSendRequest(ChatChannel.General, text), waitMode: 0,
        onFailed: () => ipf.Text = ipf.Text.Length == 0 ? text : ipf.Text);

    // ---- quick messages

    private void OpenQuickChat(bool open) => quickChatPanel.Active = open;

    /// <summary>Sends a ready-made message. The text in the input field stays.</summary>
    private void SendQuickChat(string phrase)
    {
        // Calls the overload with a text, which does not read or clear the input field.
        OpenQuickChat(false);
        Send(phrase);
    }
}
