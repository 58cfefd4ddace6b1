using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>
/// Shows the messages of a chat room, the newest at the bottom. If the player has
/// scrolled up to read older messages, a new message does not move the visible ones.
/// </summary>
internal sealed class ChatMessageList : Component
{
    private const float Padding = 8, Gap = 6, EmptyTextMargin = 16;

    private ScrollView scroll = null!;
    private RowList<ChatRoomMessage> rows = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Node emptyMessage = null!;

    /// <summary>
    /// The newest message that is shown, and its distance from the top of the list. When messages are added or removed, this message keeps
    /// its position on the screen.
    /// </summary>
    private (ChatRoomMessage Message, float Top)? anchor;

    // True while the list itself scrolls, which is no request of the player for older messages.
    private bool isUpdating;

    /// <summary>
    /// Returns the room whose messages are shown. Called each time the
    /// list appears, because every card table has a room of its own.
    /// </summary>
    public required Func<ChatRoom> GetRoom { get; init; }

    /// <summary>Called when the player has scrolled up to the oldest message that is loaded.</summary>
    private Action? OlderMessagesRequested { get; init; }

    public IChatRowLook RowLook { get; init; } = new ChatRowLook();

    /// <param name="emptyText">Shown while there are no messages.</param>
    /// <param name="alignBottom">Whether a short list of messages is aligned to the bottom instead of the top.</param>
    public static Node MakeNode(string name, Box box, string emptyText, ChatRooms rooms, int channel, bool alignBottom = false)
    {
        ChatMessageList list = new()
        {
            GetRoom = () => rooms.GetRoom(channel),
            OlderMessagesRequested = () => rooms.LoadOlderMessages(channel),
        };
        return MakeNode(name, box, emptyText, list, alignBottom);
    }

    public static Node MakeNode(string name, Box box, string emptyText, ChatMessageList list, bool alignBottom = false)
    {
        float width = box.Width - 2 * Padding;
        Node rowsNode = Ui.Rows("scroll", InParent(Padding, 2, width, box.Height - 4), Gap, () => list.RowLook.MakeRow(width), out list.rows);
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
            Ui.Text("text", TextPosition.Centre(box.Width / 2, box.Height / 2 + 54, width - 2 * EmptyTextMargin).InParent,
                emptyText, TextStyles.Secondary));
        return Ui.SunkenArea(name, box, 16, 0.5f,
            rowsNode,
            list.emptyMessage,
            LoadingIndicator.MakeNode(AroundPointInParent(box.Width / 2, box.Height / 2, 30)).AssignTo(out list.loadingIndicator))
            .With(new ClipMask(16), list);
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
        room.Changed.Listen(UntilDisabled, OnRoomChanged);
        anchor = null;
        Show(room);
    }

    private void OnRoomChanged(ChatRoom room)
    {
        if (rows.Rows.Count == 0)
        {
            Node.FadeInContent(() => Show(room));
        }
        else
        {
            Show(room);
        }
    }

    private void Show(ChatRoom room)
    {
        // Before the earlier messages have arrived, there can be a few new ones, which would soon move.
        IReadOnlyList<ChatRoomMessage> messages = room is { IsLoading: true, IsLoaded: false } ? [] : room.Messages;
        isUpdating = true;
        ShowMessages(messages);
        isUpdating = false;

        bool isEmpty = messages.Count == 0;
        if (room.IsLoading)
        {
            loadingIndicator.Show(isEmpty);
        }
        else
        {
            loadingIndicator.ShowRetry(isEmpty && !room.IsLoaded ? room.RetryLoading : null);
        }

        emptyMessage.Active = isEmpty && room is { IsLoading: false, IsLoaded: true };
    }

    private void ShowMessages(IReadOnlyList<ChatRoomMessage> messages)
    {
        string ownName = Host.Get<SessionData>().nickname;
        ChatRoomMessage? latestMessage = messages.LastOrDefault();
        bool hasNewOwnMessage = latestMessage?.Sender == ownName && latestMessage != anchor?.Message;
        bool shouldScrollToEnd = scroll.IsAtEnd || hasNewOwnMessage;

        rows.Show(messages, static message => message, (row, message) => RowLook.FillRow(row, message, ownName));

        float? newAnchorTop = null;
        float top = Padding - 2;
        float nextTop = top;
        foreach (ChatRoomMessage message in messages)
        {
            top = nextTop;
            nextTop += rows.Rows[message].Height + Gap;
            if (message == anchor?.Message)
            {
                newAnchorTop = top;
            }
        }

        rows.Node.Height = Math.Max(scroll.Node.Height, nextTop - Gap + Padding - 2);
        scroll.Offset = shouldScrollToEnd || anchor == null || newAnchorTop == null
            ? scroll.MaxOffset
            : scroll.Offset + newAnchorTop.Value - anchor.Value.Top;
        anchor = latestMessage == null ? null : (latestMessage, top);
    }
}
