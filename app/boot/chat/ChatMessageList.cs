using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>
/// Shows the messages of a chat room, the newest at the bottom. If the player has
/// scrolled up to read older messages, a new message does not move the visible ones.
/// </summary>
internal sealed class ChatMessageList : Component
{
    private const float Padding = 8, Gap = 6, RowHeight = 44, TextInset = 16, EmoticonSize = 36;

    private readonly Dictionary<ChatRoomMessage, float> topByMessage = [];
    private ScrollView scroll = null!;
    private RowList<ChatRoomMessage> rows = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Node emptyMessage = null!;
    private ChatRoomMessage? newestMessage;
    private bool isUpdating;

    /// <summary>
    /// Returns the room whose messages are shown. Called each time the
    /// list appears, because every card table has a room of its own.
    /// </summary>
    public required Func<ChatRoom> GetRoom { get; init; }

    /// <summary>Called when the player has scrolled up to the oldest message that is loaded.</summary>
    public Action? OlderMessagesRequested { get; init; }

    /// <summary>Whether messages have a smaller font, no background, and a coloured sender.</summary>
    public bool IsCompact { get; init; }

    /// <param name="emptyText">Shown while there are no messages.</param>
    /// <param name="alignBottom">Whether a short list of messages is aligned to the bottom instead of the top.</param>
    public static Node MakeNode(string name, Box box, string emptyText, ChatService chat, int channel, bool alignBottom = false)
    {
        ChatMessageList list = new()
        {
            GetRoom = () => chat.GetRoom(channel),
            OlderMessagesRequested = () => chat.LoadOlderMessages(channel),
        };
        return MakeNode(name, box, emptyText, list, alignBottom);
    }

    public static Node MakeNode(string name, Box box, string emptyText, ChatMessageList list, bool alignBottom = false)
    {
        float width = box.Width - 2 * Padding;
        Node rowsNode = Ui.Rows("scroll", InParent(Padding, 2, width, box.Height - 4), Gap, () => list.MakeRow(width), out list.rows);
        list.scroll = rowsNode.Get<ScrollView>();

        // Keeps the scroll bar within the rounded corners of the background.
        list.scroll.BarOverhang = Padding - 2;
        list.scroll.BarEndMargin = 14;

        StackLayout layout = list.rows.Node.Get<StackLayout>();
        layout.AutoSize = false;
        layout.Padding = Padding - 2;
        layout.Align = alignBottom ? 1 : 0;
        list.emptyMessage = Ui.Group("empty", FillParent,
            Ui.Picture("picture", AroundPointInParent(box.Width / 2, box.Height / 2 - 24, 48), "menu/chat"),
            Ui.Text("text", TextPosition.Centre(box.Width / 2, box.Height / 2 + 54, width - 2 * TextInset).InParent,
                emptyText, TextStyles.Secondary));
        return Ui.SunkenArea(name, box, 16, 0.5f,
            rowsNode,
            list.emptyMessage,
            LoadingIndicator.MakeNode(AroundPointInParent(box.Width / 2, box.Height / 2, 30)).AssignTo(out list.loadingIndicator))
            .With(new ClipMask(16), list);
    }

    private Node MakeRow(float width)
    {
        (float inset, float top, float fontSize) = IsCompact ? (12, 4, 18) : (TextInset, 7.3f, 20);
        return new("line", InParent(0, 0, width, RowHeight), IsCompact ? new DrawingView() : new DrawingView(new Surface("#0FFFFFFF", 12)),
            new Node("text", InParent(inset, top, width - 2 * inset, 29),
                new Label("", TextStyles.Body.WithSize(fontSize), Align.Left) { Wrap = true, UsesMarkup = IsCompact, VerticalAlign = 0 }),
            Ui.Picture("emoticon", InParent(0, 4, EmoticonSize, EmoticonSize), ""));
    }

    protected override void OnCreated()
    {
        scroll.DragEnded = RequestOlderMessagesAtTop;
        scroll.Scrolled = _ => RequestOlderMessagesAtTop();
    }

    private void RequestOlderMessagesAtTop()
    {
        if (scroll.Offset <= 5 && !isUpdating)
        {
            OlderMessagesRequested?.Invoke();
        }
    }

    protected override void OnEnable()
    {
        ChatRoom room = GetRoom();
        room.Changed.Listen(UntilDisabled, Show);
        newestMessage = null;
        Show(room);
    }

    private void Show(ChatRoom room)
    {
        ChatRoomMessage? latestMessage = room.Messages.Count > 0 ? room.Messages[^1] : null;
        bool hasNewOwnMessage = latestMessage != null && latestMessage != newestMessage && IsOwn(latestMessage);
        bool shouldScrollToEnd = newestMessage == null || scroll.IsAtEnd || hasNewOwnMessage;
        float previousTop = newestMessage == null ? 0 : topByMessage[newestMessage];

        isUpdating = true;
        scroll.Node.StopTweens("scroll");
        rows.Show(room.Messages, static message => message, FillRow);
        topByMessage.Clear();
        float y = Padding - 2;
        foreach (ChatRoomMessage message in room.Messages)
        {
            topByMessage[message] = y;
            y += rows.Rows[message].Height + Gap;
        }

        rows.Node.Height = Math.Max(scroll.Node.Height, y - Gap + Padding - 2);
        if (shouldScrollToEnd || !topByMessage.TryGetValue(newestMessage!, out float newTop))
        {
            scroll.Offset = scroll.MaxOffset;
        }
        else
        {
            scroll.Offset = scroll.Offset + newTop - previousTop;
        }

        isUpdating = false;

        newestMessage = latestMessage;
        if (room.IsLoading)
        {
            loadingIndicator.Show(newestMessage == null);
        }
        else
        {
            loadingIndicator.ShowRetry(newestMessage == null && !room.IsLoaded ? room.RetryLoading : null);
        }

        emptyMessage.Active = room is { IsLoading: false, IsLoaded: true } && newestMessage == null;
    }

    private bool IsOwn(ChatRoomMessage message) => message.Sender == Host.Get<SessionData>().nickname;

    private void FillRow(Node row, ChatRoomMessage message)
    {
        bool hasEmoticon = message.Emoticon.Length > 0;
        Label text = row.Get<Label>("text");
        if (IsCompact)
        {
            text.Text = FormatAsMarkup(message, Host.Get<SessionData>().nickname);
            row.Height = text.PreferredHeight + 8;
        }
        else
        {
            text.Text = hasEmoticon ? message.Sender + ":" : message.ToString();
            text.Colour = message switch
            {
                { IsFromAdmin: true } => Palette.Gold2,
                _ when IsOwn(message) => Palette.LightGreen,
                _ => Palette.Cream,
            };
            row.Height = text.PreferredHeight + 15;
        }

        Node emoticon = row.Find("emoticon")!;
        emoticon.Active = hasEmoticon;
        if (hasEmoticon)
        {
            emoticon.Box = InParent(TextInset + text.PreferredWidth + 8, 4, EmoticonSize, EmoticonSize);
            emoticon.Get<Picture>().Name = Emoticons.GetPictureName(message.Emoticon);
        }
    }

    /// <summary>Returns the message as markup. Tags that a player has typed are escaped, so that nobody can imitate another sender.</summary>
    internal static string FormatAsMarkup(ChatRoomMessage message, string ownName)
    {
        string sender = Markup.Escape(message.Sender);
        string text = Markup.Escape(message.Text);
        if (message.IsFromAdmin)
        {
            return $"<color=#FFC63D>[{sender}]: {text}</color>";
        }

        string senderColour = message.Sender == ownName ? "#8FF0C4" : "#6FD8F0";
        return $"<color={senderColour}>{sender}: </color>{text}";
    }
}
