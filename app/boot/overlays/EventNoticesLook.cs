/*
 * Builds the node tree of the events pane and switches it between its states: loading, no events,
 * and one event shown. Make creates the tree together with its EventNotices and stores the parts
 * in that component's fields, which the other methods then change. ShowNothing, ShowEmpty and Show
 * all go through Arrange, which decides what is visible; ShowDetail comes after Show, once the
 * text has arrived. WriteRow fills the rows that Row creates.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class EventNoticesLook
{
    /// <summary>Where the two parts wait: outside the screen at their own sides.</summary>
    public const float LeftAway = -540, RightAway = 1291;

    // With a button below it the text has less room.
    private const float TextHeight = 426, WholeHeight = 528, TextEdge = 20;

    private static readonly Surface row = new("#0FFFFFFF", 14);
    /// <summary>
    /// Both surfaces are shared by all rows; WriteRow only changes which of them a row draws.
    /// </summary>
    private static readonly Surface openRow = new(Palette.GoldFace, 14) { Line = "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF", LineWidth = 3, Shadow = (4, 4, 0.45f) };

    public static Node Make()
    {
        // Created first, so that the As calls below can fill its fields and the buttons can call
        // it. With attaches it last, when all the parts are in place.
        EventNotices notices = new();
        return new Node("events", All,
            new Node("scrim", All, new Shade(Palette.Ink.Fade(0.92f)), new Cover()).Faded(0).As(out notices.scrim),
            Ui.Group("left", All, Ui.Window("list", On(40, 40, 394, 880), "Sự kiện", null,
                Ui.Rows("rows", On(66, 96, 342, 790), 12, Row, out notices.rows)).As(out notices.list)).As(out notices.left),
            Ui.Group("right", All, Ui.Window("detail", On(458, 40, 1208, 880), "", () => notices.OpenNoti(false),
                Ui.Group("event", All,
                    Head().As(out notices.title),
                    Ui.Well("well", On(492, 358, 1140, TextHeight), 20, 0.5f).As(out notices.well),
                    Ui.Scroll("scroll", On(520, 358 + TextEdge, 1084, TextHeight - 2 * TextEdge), 0,
                        new Node("text", In(0, 0, 1084, 0), new Label("", Texts.Body, Align.Left) { Wrap = true, Fit = true, Maximum = 1084 }).As(out notices.text)).As(out notices.scroll),
                    Ui.Button("link", On(912, 818, 300, 62), "Xem thêm", clicked: notices.OpenUrlNotiData, icon: "open-outside", size: 26).As(out notices.link)).As(out notices.about),
                Ui.Group("empty", All,
                    SoftLight.On(1062, 440, 136),
                    Ui.Picture("picture", OnDisc(1062, 440, 80), "menu/events"),
                    Ui.Text("text", Mid(1062, 566), "Hiện chưa có sự kiện nào", Texts.Secondary)).As(out notices.empty),
                Waiting.Make(OnDisc(1062, 480, 30)).As(out notices.waiting),
                Ui.Plaque("Sự kiện", 1208).As(out notices.plaque)).As(out notices.page)).As(out notices.right))
            .Hidden().With(notices);
    }

    /// <summary>
    /// Makes a blank row. WriteRow finds the labels by the names "title" and "summary", so these
    /// have to match there.
    /// </summary>
    private static Node Row() => Ui.Pressable("row", In(0, 0, 342, 118), null, new PressLook { Light = 0.07f, Radius = 14, PressedScale = 0.98f },
        new Skin(row),
        Ui.Text("title", Left(20, 37, 302).Inside, "", new(24, Weight.Bold, Palette.Cream)),
        new Node("summary", In(20, 46, 302, 56), new Label("", Texts.Secondary, Align.Left) { Wrap = true, MaximumLines = 2, Upright = 0 }));

    // The same picture for all of them, dark enough below for the title.
    private static Node Head() => Ui.Group("head", On(492, 74, 1140, 260),
        Ui.Group("window", All, new Clip(18),
            Ui.Picture("picture", On(492, -170, 1640, 923), "places/loading"),
            Ui.Surface("dusk", All, new Surface("#000A0F38 #000A0F38@50 #D90A0F38", 0))),
        Ui.Surface("edge", All, new Surface(SKColors.Transparent, 18) { Line = Palette.Leaf.Fade(0.8f) }),
        Ui.Text("title", Left(524, 302, 1070), "", new TextStyle(36, Weight.ExtraBold, SKColors.White).Outlined(7, "#0A0F38")));

    /// <summary>
    /// Writes every property that depends on the entry or on the choice, so a row that was open
    /// before gets its plain look back.
    /// </summary>
    public static void WriteRow(Node row, Notice notice, bool isOpen)
    {
        Label title = row.Get<Label>("title"), summary = row.Get<Label>("summary");
        // Markup is stripped before cutting, so that tags do not count towards the 20 characters
        // and none is cut in half.
        title.Text = AppUtil.TruncateText(AppUtil.StripRichText(notice.Title), 20);
        summary.Text = AppUtil.TruncateText(AppUtil.StripRichText(notice.Summary), 45);
        title.Node.Lift = summary.Node.Lift = new(0, summary.LineCount < 2 ? -14 : 0); // the room of a second line lies above and below
        (title.Colour, summary.Colour) = isOpen ? (Palette.Brown, Palette.Brown) : (Palette.Cream, Palette.Soft);
        // The parameter hides the field of the same name, hence the class name in front.
        row.Get<Skin>().Drawing = isOpen ? openRow : EventNoticesLook.row;
    }

    /// <summary>Nobody knows yet whether there are any.</summary>
    public static void ShowNothing(EventNotices events) => Arrange(events, isEvent: false, isEmpty: false);

    /// <summary>
    /// The answer has come and holds no entries: the list goes, and the message and the plaque
    /// appear.
    /// </summary>
    public static void ShowEmpty(EventNotices events) => Arrange(events, isEvent: false, isEmpty: true);

    /// <summary>An event whose text is still on its way.</summary>
    public static void Show(EventNotices events, Notice notice)
    {
        Arrange(events, isEvent: true, isEmpty: false);
        events.title.Text = AppUtil.StripRichText(notice.Title);
        // Otherwise the previous event's text would stand under the new title until the reply
        // comes.
        events.text.Text = "";

        // The button shows only if the link, once completed, is a web address; the height of the
        // text follows from that.
        bool hasLink = Addresses.IsWeb(LinkedText.Whole(notice.Link));
        events.link.Node.Active = hasLink;
        float height = hasLink ? TextHeight : WholeHeight;
        // The same place as in Make, but counted from the page, which lies at 458, 40: 492 - 458 =
        // 34 and 358 - 40 = 318. The scroll view keeps 20 free above and below, so it is 386 high
        // with a button and 488 without.
        events.well.Box = In(34, 318, 1140, height);
        events.scroll.Node.Box = In(62, 318 + TextEdge, 1084, height - 2 * TextEdge);
    }

    public static void ShowDetail(EventNotices events, string detail)
    {
        events.text.ShowLinked(detail);
        // A long text may have been scrolled down before; the new one starts at its top.
        events.scroll.Offset = 0;
    }

    // Without a list the page stands in the middle and bears the title.
    private static void Arrange(EventNotices events, bool isEvent, bool isEmpty)
    {
        Node page = events.page;
        // Only x changes. On a canvas 1920 wide, a page of 1208 would move from 458 to (1920 -
        // 1208) / 2 = 356.
        page.Box = In(isEmpty ? (Host.CanvasWidth - page.Width) / 2 : 458, 40, page.Width, page.Height);
        events.list.Active = !isEmpty;
        events.plaque.Active = isEmpty;
        // While loading, both this and the message below are off, and the list at the left stays.
        events.about.Active = isEvent;
        events.empty.Active = isEmpty;
    }
}
