/*
 * Shows the lines of a chat room in a scrolling column and holds the reading position while lines
 * are added above or below. Make builds the node tree and fills the component's view fields, which
 * are null until then. On enable the room is chosen and listened to; a change in it runs Show,
 * which fills the rows through Fill, measures them and then sets the scroll offset. Scrolling near
 * the top leads through LookForOlder to WantsOlder.
 */
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The lines of a room, the newest lowest. New ones never move what the player is reading further up.</summary>
internal sealed class LineList : Component
{
    private const float Edge = 8, Gap = 6, RowHeight = 44, TextInset = 16, EmoticonSize = 36;

    /// <summary>
    /// Top edge of each line as of the last Show, measured from the top of the column. The field
    /// newest is null or a key in here, which Show relies on.
    /// </summary>
    private readonly Dictionary<ChatLine, float> tops = [];
    private ScrollView scroll = null!;
    private RowList<ChatLine> rows = null!;
    private Waiting waiting = null!;
    private Node empty = null!;
    private ChatLine? newest;
    /// <summary>
    /// True while Show changes rows and offset, so that scroll events from these changes don't ask
    /// for older lines.
    /// </summary>
    private bool showing;

    /// <summary>Whose lines are shown; asked each time the list comes, because every card table has a room of its own.</summary>
    public required Func<ChatRoom> Room { get; init; }

    /// <summary>The player has gone up to the oldest line.</summary>
    public Action? WantsOlder { get; init; }

    /// <summary>Smaller letters without plates, and names in a colour of their own.</summary>
    public bool IsSlim { get; init; }

    /// <param name="emptyText">Stands there as long as nobody has spoken.</param>
    /// <param name="fromBelow">A few lines stand at the bottom instead of the top.</param>
    public static Node Make(string name, Box box, string emptyText, ChatService chat, int channel, bool fromBelow = false) =>
        Make(name, box, emptyText, new() { Room = () => chat.RoomOf(channel), WantsOlder = () => chat.LoadOlder(channel) }, fromBelow);

    public static Node Make(string name, Box box, string emptyText, LineList list, bool fromBelow = false)
    {
        float width = box.Width - 2 * Edge;
        Node scrolled = Ui.Rows("scroll", In(Edge, 2, width, box.Height - 4), Gap, () => list.Row(width), out list.rows);
        list.scroll = scrolled.Get<ScrollView>();
        (list.scroll.BarInset, list.scroll.BarEnds) = (Edge - 2, 14); // inside the well and its corners
        Row column = list.rows.Node.Get<Row>();
        (column.Fit, column.Padding, column.Align) = (false, Edge - 2, fromBelow ? 1 : 0);
        list.empty = Ui.Group("empty", All,
            Ui.Picture("picture", InDisc(box.Width / 2, box.Height / 2 - 24, 48), "menu/chat"),
            Ui.Text("text", TextPlace.Mid(box.Width / 2, box.Height / 2 + 54, width - 2 * TextInset).Inside, emptyText, Texts.Secondary));
        return Ui.Well(name, box, 16, 0.5f, scrolled, list.empty, Waiting.Make(InDisc(box.Width / 2, box.Height / 2, 30)).As(out list.waiting)).With(new Clip(16), list);
    }

    private Node Row(float width)
    {
        (float inset, float top, float size) = IsSlim ? (12, 4, 18) : (TextInset, 7.3f, 20);
        return new("line", In(0, 0, width, RowHeight), IsSlim ? new Skin() : new Skin(new Surface("#0FFFFFFF", 12)),
            new Node("text", In(inset, top, width - 2 * inset, 29), new Label("", Texts.Body.Sized(size), Align.Left) { Wrap = true, Tags = IsSlim, Upright = 0 }),
            Ui.Picture("emoticon", In(0, 4, EmoticonSize, EmoticonSize), ""));
    }

    protected override void OnCreated()
    {
        scroll.DragEnded = LookForOlder;
        scroll.Scrolled = _ => LookForOlder();
    }

    private void LookForOlder()
    {
        if (scroll.Offset <= 5 && !showing)
        {
            WantsOlder?.Invoke();
        }
    }

    protected override void OnEnable()
    {
        ChatRoom room = Room();
        room.Changed.Listen(UntilDisabled, Show);
        // Forgetting the newest line makes Show start at the end instead of comparing with
        // positions from an earlier room.
        newest = null;
        Show(room);
    }

    private void Show(ChatRoom room)
    {
        ChatLine? latest = room.Lines.Count > 0 ? room.Lines[^1] : null;
        // Go to the end on the first showing, if the player is already there, or if a line of
        // their own has just been added.
        bool follows = newest == null || scroll.IsAtEnd || latest != newest && latest != null && IsOwn(latest);
        float before = newest == null ? 0 : tops[newest];

        showing = true;
        scroll.Node.StopTweens("scroll");
        rows.Show(room.Lines, static line => line, Fill);
        tops.Clear();
        float y = Edge - 2;
        foreach (ChatLine line in room.Lines)
        {
            tops[line] = y;
            y += rows.Rows[line].Height + Gap;
        }

        // Three rows of 44 have their tops at 6, 56 and 106 and leave y at 156; the gap after the
        // last row is then exchanged for the bottom padding. The view's height as minimum leaves
        // Align room to put a few lines at the bottom.
        rows.Node.Height = Math.Max(scroll.Node.Height, y - Gap + Edge - 2);
        // Moves the offset as far as the formerly newest line has moved, so the text being read
        // stays put. Three older rows of 44 with gaps of 6 push that line down by 150, so offset 2
        // becomes 152. If the line has left the room, the list goes to the end. Testing follows
        // first keeps a null newest out of the lookup.
        scroll.Offset = follows || !tops.TryGetValue(newest!, out float after) ? scroll.Range : scroll.Offset + after - before;
        showing = false;

        newest = latest;
        if (room.Loading)
        {
            waiting.Show(newest == null);
        }
        else
        {
            waiting.Offer(newest == null && !room.IsKnown ? room.Ask : null);
        }

        // Having no lines is not enough: while the room is loading or its content is unknown, the
        // empty text would be a false statement.
        empty.Active = room is { Loading: false, IsKnown: true } && newest == null;
    }

    private bool IsOwn(ChatLine line) => line.Sender == Host.Get<SessionData>().nickname;

    private void Fill(Node row, ChatLine line)
    {
        bool hasEmoticon = line.Emoticon.Length > 0;
        Label text = row.Get<Label>("text");
        if (IsSlim)
        {
            text.Text = Write(line, Host.Get<SessionData>().nickname);
            row.Height = text.PreferredHeight + 8;
        }
        else
        {
            text.Text = hasEmoticon ? line.Sender + ":" : line.ToString();
            text.Colour = line.IsOfPortal ? Palette.Gold2 : IsOwn(line) ? Palette.OwnLine : Palette.Cream;
            row.Height = text.PreferredHeight + 15;
        }

        Node emoticon = row.Find("emoticon")!;
        emoticon.Active = hasEmoticon;
        if (hasEmoticon)
        {
            // Needs the text set above, since the picture goes right after its measured width.
            emoticon.Box = In(TextInset + text.PreferredWidth + 8, 4, EmoticonSize, EmoticonSize);
            emoticon.Get<Picture>().Name = Emoticons.Picture(line.Emoticon);
        }
    }

    /// <summary>What a player has typed stays on its line, tags and all, so that nobody can pass for another.</summary>
    internal static string Write(ChatLine line, string own)
    {
        (string sender, string text) = (Markup.Literal(line.Sender), Markup.Literal(line.Text));
        // Both parts are escaped before the colour tags are put around them; escaping the finished
        // string would disable those tags too.
        return line.IsOfPortal ? $"<color=#FFC63D>[{sender}]: {text}</color>" : $"<color={(line.Sender == own ? "#8FF0C4" : "#6FD8F0")}>{sender}: </color>{text}";
    }
}
