/*
 * Shows a chat room as a scrolling column and keeps the reader's place when the room changes. Make
 * builds the nodes and hands their parts to the list, which OnCreated and OnEnable then rely on.
 * Each time the list is enabled, it asks for its room, listens to its changes and calls Show. Show
 * has Fill write and measure the rows, records where each one starts and works out the scroll
 * offset from that.
 */
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The lines of a room, the newest lowest. New ones never move what the player is reading further up.</summary>
internal sealed class ChatLineList : Component
{
    private const float Padding = 8, Gap = 6, RowHeight = 44, TextInset = 16, EmoticonSize = 36;

    /// <summary>
    /// Distance of each line from the top of the column at the last Show. Keys compare by
    /// reference, so repeated words keep separate entries.
    /// </summary>
    private readonly Dictionary<ChatLine, float> topByLine = [];
    private ScrollView scroll = null!;
    private RowList<ChatLine> rows = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Node emptyMessage = null!;
    /// <summary>
    /// The lowest line at the last Show, which anchors the scroll position; null after enabling or
    /// if the room had no lines.
    /// </summary>
    private ChatLine? newestLine;
    /// <summary>
    /// True while Show resizes and scrolls, so that its own movement does not request older lines.
    /// </summary>
    private bool isUpdating;

    /// <summary>Whose lines are shown; asked each time the list comes, because every card table has a room of its own.</summary>
    public required Func<ChatRoom> GetRoom { get; init; }

    /// <summary>The player has gone up to the oldest line.</summary>
    public Action? OlderLinesRequested { get; init; }

    /// <summary>Smaller letters without plates, and names in a colour of their own.</summary>
    public bool IsCompact { get; init; }

    /// <param name="emptyText">Stands there as long as nobody has spoken.</param>
    /// <param name="alignBottom">A few lines stand at the bottom instead of the top.</param>
    public static Node Make(string name, Box box, string emptyText, ChatService chat, int channel, bool alignBottom = false) =>
        Make(name, box, emptyText, new() { GetRoom = () => chat.GetRoom(channel), OlderLinesRequested = () => chat.LoadOlderLines(channel) }, alignBottom);

    public static Node Make(string name, Box box, string emptyText, ChatLineList list, bool alignBottom = false)
    {
        float width = box.Width - 2 * Padding;
        Node scrolled = Ui.Rows("scroll", InParent(Padding, 2, width, box.Height - 4), Gap, () => list.Row(width), out list.rows);
        list.scroll = scrolled.Get<ScrollView>();
        (list.scroll.BarInset, list.scroll.BarEndMargin) = (Padding - 2, 14); // inside the well and its corners
        // The column does not size itself, because Show makes it at least as high as the view;
        // that gives a short list room to stand at the bottom.
        StackLayout column = list.rows.Node.Get<StackLayout>();
        (column.AutoSize, column.Padding, column.Align) = (false, Padding - 2, alignBottom ? 1 : 0);
        list.emptyMessage = Ui.Group("empty", FillParent,
            Ui.Picture("picture", AroundPointInParent(box.Width / 2, box.Height / 2 - 24, 48), "menu/chat"),
            Ui.Text("text", TextPosition.Centre(box.Width / 2, box.Height / 2 + 54, width - 2 * TextInset).InParent, emptyText, TextStyles.Secondary));
        return Ui.SunkenArea(name, box, 16, 0.5f, scrolled, list.emptyMessage, LoadingIndicator.Make(AroundPointInParent(box.Width / 2, box.Height / 2, 30)).AssignTo(out list.loadingIndicator)).With(new ClipMask(16), list);
    }

    private Node Row(float width)
    {
        (float inset, float top, float size) = IsCompact ? (12, 4, 18) : (TextInset, 7.3f, 20);
        return new("line", InParent(0, 0, width, RowHeight), IsCompact ? new DrawingView() : new DrawingView(new Surface("#0FFFFFFF", 12)),
            new Node("text", InParent(inset, top, width - 2 * inset, 29), new Label("", TextStyles.Body.WithSize(size), Align.Left) { Wrap = true, UsesMarkup = IsCompact, VerticalAlign = 0 }),
            Ui.Picture("emoticon", InParent(0, 4, EmoticonSize, EmoticonSize), ""));
    }

    protected override void OnCreated()
    {
        scroll.DragEnded = RequestOlderAtTop;
        scroll.Scrolled = _ => RequestOlderAtTop();
    }

    private void RequestOlderAtTop()
    {
        if (scroll.Offset <= 5 && !isUpdating)
        {
            OlderLinesRequested?.Invoke();
        }
    }

    protected override void OnEnable()
    {
        ChatRoom room = GetRoom();
        room.Changed.Listen(UntilDisabled, Show);
        // Without an anchor, Show starts at the end and looks up no line of an earlier room.
        newestLine = null;
        Show(room);
    }

    private void Show(ChatRoom room)
    {
        ChatLine? latest = room.Lines.Count > 0 ? room.Lines[^1] : null;
        // Has to be read before the rows change. An own line counts only if it is new, so a mere
        // change of the loading state does not pull the reader down.
        bool follows = newestLine == null || scroll.IsAtEnd || latest != newestLine && latest != null && IsOwn(latest);
        float before = newestLine == null ? 0 : topByLine[newestLine];

        isUpdating = true;
        scroll.Node.StopTweens("scroll");
        rows.Show(room.Lines, static line => line, Fill);
        topByLine.Clear();
        float y = Padding - 2;
        foreach (ChatLine line in room.Lines)
        {
            topByLine[line] = y;
            y += rows.Rows[line].Height + Gap;
        }

        // Takes off the gap after the last row and adds the bottom padding: two rows of 44 start
        // at 6 and 56, y ends at 106, and the height is 106 - 6 + 6 = 106.
        rows.Node.Height = Math.Max(scroll.Node.Height, y - Gap + Padding - 2);
        // Shifts the offset as far as the anchor has moved: if two rows of 44 come in above, its
        // top goes from 56 to 156 and the offset grows by 100. If the anchor is gone, the list
        // goes to the end.
        scroll.Offset = follows || !topByLine.TryGetValue(newestLine!, out float after) ? scroll.MaxOffset : scroll.Offset + after - before;
        isUpdating = false;

        newestLine = latest;
        if (room.IsLoading)
        {
            loadingIndicator.Show(newestLine == null);
        }
        else
        {
            loadingIndicator.ShowRetry(newestLine == null && !room.IsLoaded ? room.Retry : null);
        }

        // An empty room shows this only once loaded; until then the indicator or the retry stands
        // there.
        emptyMessage.Active = room is { IsLoading: false, IsLoaded: true } && newestLine == null;
    }

    private bool IsOwn(ChatLine line) => line.Sender == Host.Get<SessionData>().nickname;

    private void Fill(Node row, ChatLine line)
    {
        bool hasEmoticon = line.Emoticon.Length > 0;
        Label text = row.Get<Label>("text");
        if (IsCompact)
        {
            text.Text = FormatLine(line, Host.Get<SessionData>().nickname);
            row.Height = text.PreferredHeight + 8;
        }
        else
        {
            text.Text = hasEmoticon ? line.Sender + ":" : line.ToString();
            text.Colour = line.IsFromPortal ? Palette.Gold2 : IsOwn(line) ? Palette.LightGreen : Palette.Cream;
            // Show reads this height to place the rows below, so it must be set here.
            row.Height = text.PreferredHeight + 15;
        }

        Node emoticon = row.Find("emoticon")!;
        emoticon.Active = hasEmoticon;
        if (hasEmoticon)
        {
            // Measured after the text is set: a text 100 wide puts the picture at 16 + 100 + 8 =
            // 124.
            emoticon.Box = InParent(TextInset + text.PreferredWidth + 8, 4, EmoticonSize, EmoticonSize);
            emoticon.Get<Picture>().Name = Emoticons.GetPictureName(line.Emoticon);
        }
    }

    /// <summary>What a player has typed stays on its line, tags and all, so that nobody can pass for another.</summary>
    internal static string FormatLine(ChatLine line, string ownName)
    {
        (string sender, string text) = (Markup.Escape(line.Sender), Markup.Escape(line.Text));
        // The name is compared unescaped, since escaping could change it.
        return line.IsFromPortal ? $"<color=#FFC63D>[{sender}]: {text}</color>" : $"<color={(line.Sender == ownName ? "#8FF0C4" : "#6FD8F0")}>{sender}: </color>{text}";
    }
}
