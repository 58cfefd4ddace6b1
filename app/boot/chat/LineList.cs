using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The lines of a room, the newest lowest. New ones never move what the player is reading further up.</summary>
internal sealed class LineList(ChatService chat, int channel, ScrollView scroll, RowList<ChatLine> rows, Node ring, Node empty) : Component
{
    private const float Edge = 8, Gap = 6, RowHeight = 44, NextLine = 30, TextInset = 16, EmoticonSize = 36;

    private readonly Dictionary<ChatLine, float> tops = [];
    private ChatLine? newest;
    private bool showing;

    /// <param name="name">Of the well.</param>
    /// <param name="emptyText">Stands there as long as nobody has spoken.</param>
    /// <param name="chat">Has the lines.</param>
    /// <param name="channel">Whose lines are shown.</param>
    /// <param name="fromBelow">A few lines stand at the bottom instead of the top.</param>
    public static Node Make(string name, Box box, string emptyText, ChatService chat, int channel, bool fromBelow = false)
    {
        float width = box.Width - 2 * Edge;
        Node scrolled = Ui.Rows("scroll", In(Edge, 2, width, box.Height - 4), Gap, () => LineRow(width), out RowList<ChatLine> rows);
        ScrollView view = scrolled.Get<ScrollView>();
        (view.BarInset, view.BarEnds) = (Edge - 2, 14); // inside the well and its corners
        Row column = scrolled.Get<Row>("content");
        (column.Fit, column.Padding, column.Align) = (false, Edge - 2, fromBelow ? 1 : 0);
        Node ring = Ui.Group("loading", InDisc(box.Width / 2, box.Height / 2, 29.5f), new Ring { Turning = true });
        Node empty = Ui.Group("empty", All,
            Ui.Picture("picture", InDisc(box.Width / 2, box.Height / 2 - 24, 48), "menu/chat"),
            Ui.Text("text", TextPlace.Mid(box.Width / 2, box.Height / 2 + 54, width - 2 * TextInset).Inside, emptyText, Texts.Secondary));
        return Ui.Well(name, box, 16, 0.5f, scrolled, ring, empty)
            .With(new Clip(16), new LineList(chat, channel, scrolled.Get<ScrollView>(), rows, ring, empty));
    }

    private static Node LineRow(float width) => Ui.Surface("line", In(0, 0, width, RowHeight), new Surface("#0FFFFFFF", 12),
        new Node("text", In(TextInset, 7.3f, width - 2 * TextInset, 29), new Label("", Texts.Body.Sized(20), Align.Left) { Wrap = true, Tags = false, Upright = 0 }),
        Ui.Picture("emoticon", In(0, 4, EmoticonSize, EmoticonSize), ""));

    protected override void OnCreated()
    {
        scroll.DragEnded = LookForOlder;
        scroll.Scrolled = _ => LookForOlder();
    }

    private void LookForOlder()
    {
        if (scroll.Offset <= 5 && !showing)
        {
            chat.LoadOlder(channel);
        }
    }

    protected override void OnEnable()
    {
        ChatRoom room = chat.RoomOf(channel); // every card table has a room of its own
        room.Changed.Listen(UntilDisabled, Show);
        newest = null;
        Show(room);
    }

    private void Show(ChatRoom room)
    {
        ChatLine? latest = room.Lines.Count > 0 ? room.Lines[^1] : null;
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

        rows.Node.Height = Math.Max(scroll.Node.Height, y - Gap + Edge - 2);
        scroll.Offset = follows || !tops.TryGetValue(newest!, out float after) ? scroll.Range : scroll.Offset + after - before;
        showing = false;

        newest = latest;
        ring.Active = room.Loading && newest == null;
        empty.Active = !room.Loading && newest == null;
    }

    private bool IsOwn(ChatLine line) => line.Sender == Host.Get<SessionData>().nickname;

    private void Fill(Node row, ChatLine line)
    {
        bool hasEmoticon = line.Emoticon.Length > 0;
        Label text = row.Get<Label>("text");
        text.Text = hasEmoticon ? line.Sender + ":" : line.ToString();
        text.Colour =
            line.Sender.Equals("admin", StringComparison.OrdinalIgnoreCase) ? Palette.Gold2
            : IsOwn(line) ? Palette.OwnLine
            : Palette.Cream;
        row.Height = RowHeight + (text.LineCount - 1) * NextLine;

        Node emoticon = row.Find("emoticon")!;
        emoticon.Active = hasEmoticon;
        if (hasEmoticon)
        {
            emoticon.Box = In(TextInset + text.PreferredWidth + 8, 4, EmoticonSize, EmoticonSize);
            emoticon.Get<Picture>().Name = Emoticons.Picture(line.Emoticon);
        }
    }
}
