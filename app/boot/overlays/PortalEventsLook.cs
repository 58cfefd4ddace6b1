/*
 * Builds the panel of portal events and changes its look with its state. MakeNode creates a
 * PortalEventsPanel, stores the nodes in its fields and returns a hidden tree with a scrim, a list
 * on the left and a page on the right. Rows come from MakeRow, and FillRow puts an event into one.
 * Arrange switches the page between loading, empty list and event; for an event, Show sets the
 * title and the link, and ShowDescription adds the text afterwards.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

internal static class PortalEventsLook
{
    /// <summary>The X positions of the panel's two parts while they are hidden outside the screen.</summary>
    public const float HiddenLeftPartX = -540, HiddenRightPartX = 1291;

    // The text area is shorter if there is a link button below it.
    private const float TextHeight = 426, TextHeightWithoutLink = 528, TextMargin = 20;

    private static readonly Surface normalRowSurface = new("#0FFFFFFF", 14);
    private static readonly Surface selectedRowSurface = new(Palette.GoldFace, 14)
    {
        Line = "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF",
        LineWidth = 3,
        Shadow = (4, 4, 0.45f),
    };

    public static Node MakeNode()
    {
        // Created first, because the click handlers below refer to it and the AssignTo calls fill
        // its fields.
        PortalEventsPanel panel = new();
        Node eventDetails = Ui.Group("event", FillParent,
            MakeHeader().AssignTo(out panel.title),
            Ui.SunkenArea("well", OnCanvas(492, 358, 1140, TextHeight), 20, 0.5f).AssignTo(out panel.textBackground),
            Ui.ScrollArea("scroll", OnCanvas(520, 358 + TextMargin, 1084, TextHeight - 2 * TextMargin), 0,
                new Node("text", InParent(0, 0, 1084, 0),
                    new Label("", TextStyles.Body, Align.Left) { Wrap = true, AutoSize = true, MaxWidth = 1084 }).AssignTo(out panel.text))
                .AssignTo(out panel.scroll),
            Ui.Button("link", OnCanvas(912, 818, 300, 62), "Xem thêm", clicked: panel.OpenUrlNotiData, icon: "open-outside", fontSize: 26)
                .AssignTo(out panel.linkButton));
        // The list and the page each sit in a group that fills the parent, so either part can be
        // moved as a whole without changing the boxes inside it.
        return new Node("events", FillParent,
            new Node("scrim", FillParent, new ColourFill(Palette.Ink.Fade(0.92f)), new InputBlocker()).WithAlpha(0).AssignTo(out panel.scrim),
            Ui.Group("left", FillParent,
                Ui.Window("list", OnCanvas(40, 40, 394, 880), "Sự kiện", null,
                    Ui.Rows("rows", OnCanvas(66, 96, 342, 790), 12, MakeRow, out panel.rows)).AssignTo(out panel.list))
                .AssignTo(out panel.leftPart),
            Ui.Group("right", FillParent,
                Ui.Window("detail", OnCanvas(458, 40, 1208, 880), "", () => panel.OpenNoti(false),
                    eventDetails.AssignTo(out panel.details),
                    Ui.Group("empty", FillParent,
                        SoftLight.CreateOnCanvas(1062, 440, 136),
                        Ui.Picture("picture", AroundPointOnCanvas(1062, 440, 80), "menu/events"),
                        Ui.Text("text", Centre(1062, 566), "Hiện chưa có sự kiện nào", TextStyles.Secondary)).AssignTo(out panel.emptyMessage),
                    LoadingIndicator.MakeNode(AroundPointOnCanvas(1062, 480, 30)).AssignTo(out panel.loadingIndicator),
                    Ui.TitlePlaque("Sự kiện", 1208).AssignTo(out panel.titlePlaque)).AssignTo(out panel.page))
                .AssignTo(out panel.rightPart))
            .Hidden().With(panel);
    }

    private static Node MakeRow() => Ui.Pressable(
        "row", InParent(0, 0, 342, 118), null, new PressableLook { Light = 0.07f, Radius = 14, PressedScale = 0.98f },
        new DrawingView(normalRowSurface),
        Ui.Text("title", Left(20, 37, 302).InParent, "", new(24, FontWeight.Bold, Palette.Cream)),
        new Node("summary", InParent(20, 46, 302, 56),
            new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 2, VerticalAlign = 0 }));

    // All events have the same picture. Its lower part is darkened, so that the title is readable.
    private static Node MakeHeader() => Ui.Group("head", OnCanvas(492, 74, 1140, 260),
        Ui.Group("window", FillParent, new ClipMask(18),
            Ui.Picture("picture", OnCanvas(492, -170, 1640, 923), "places/loading"),
            Ui.Surface("dusk", FillParent, new Surface("#000A0F38 #000A0F38@50 #D90A0F38", 0))),
        Ui.Surface("edge", FillParent, new Surface(SKColors.Transparent, 18) { Line = Palette.GoldLeaf.Fade(0.8f) }),
        Ui.Text("title", Left(524, 302, 1070), "", new TextStyle(36, FontWeight.ExtraBold, SKColors.White).WithOutline(7, "#0A0F38")));

    /// <summary>
    /// Sets the texts, colours, offset and surface in both cases, so that a row filled before keeps
    /// nothing of its earlier event or selection.
    /// </summary>
    public static void FillRow(Node row, PortalEvent portalEvent, bool isSelected)
    {
        Label title = row.Get<Label>("title");
        Label summary = row.Get<Label>("summary");
        // Tags are removed before the cut, so that they neither count towards the limit of 20 nor
        // get cut in half.
        title.Text = AppUtil.TruncateText(AppUtil.StripRichText(portalEvent.Title), 20);
        // The summary must be set before its LineCount is read below, since the offset depends on
        // it.
        summary.Text = AppUtil.TruncateText(AppUtil.StripRichText(portalEvent.Summary), 45);

        // Centres the texts vertically if the summary has only one line.
        title.Node.DrawOffset = summary.Node.DrawOffset = new(0, summary.LineCount < 2 ? -14 : 0);
        title.Colour = isSelected ? Palette.Brown : Palette.Cream;
        summary.Colour = isSelected ? Palette.Brown : Palette.SoftBlue;
        row.Get<DrawingView>().Drawing = isSelected ? selectedRowSurface : PortalEventsLook.normalRowSurface;
    }

    /// <summary>Shows an empty page while the list of events is loading.</summary>
    public static void ShowLoading(PortalEventsPanel panel) => Arrange(panel, isEventSelected: false, isListEmpty: false);

    public static void ShowEmptyList(PortalEventsPanel panel) => Arrange(panel, isEventSelected: false, isListEmpty: true);

    /// <summary>Shows the title and the link of an event. Its text is loaded separately.</summary>
    public static void Show(PortalEventsPanel panel, PortalEvent portalEvent)
    {
        Arrange(panel, isEventSelected: true, isListEmpty: false);
        panel.title.Text = AppUtil.StripRichText(portalEvent.Title);
        // Removes the text of the previous event, which would otherwise stand under the new title
        // until ShowDescription runs.
        panel.text.Text = "";

        // A link written without a scheme still counts if it is valid once the scheme is added;
        // otherwise the button is hidden.
        bool hasLink = WebAddress.IsValid(LinkedText.AddMissingScheme(portalEvent.Link));
        panel.linkButton.Node.Active = hasLink;
        // With a link, the area ends at 318 + 426 = 744, above the button at 778 in the page.
        // Without one it ends at 846, which leaves 34 free at the bottom of the page of 880.
        float height = hasLink ? TextHeight : TextHeightWithoutLink;
        // These boxes are relative to the page, while MakeNode places the same nodes on the
        // canvas. The page starts at (458, 40) there, so 492 and 358 become 34 and 318.
        panel.textBackground.Box = InParent(34, 318, 1140, height);
        panel.scroll.Node.Box = InParent(62, 318 + TextMargin, 1084, height - 2 * TextMargin);
    }

    public static void ShowDescription(PortalEventsPanel panel, string description)
    {
        panel.text.ShowTextWithLinks(description);
        // Starts at the top, because the offset could still be that of an event read before.
        panel.scroll.Offset = 0;
    }

    // If there are no events, the list is hidden, and the page is centred and has a title of its own.
    private static void Arrange(PortalEventsPanel panel, bool isEventSelected, bool isListEmpty)
    {
        Node page = panel.page;
        // Only X differs between the states: 458 leaves room for the list, which ends at 434 (40 +
        // 394).
        page.Box = InParent(isListEmpty ? (Host.CanvasWidth - page.Width) / 2 : 458, 40, page.Width, page.Height);
        panel.list.Active = !isListEmpty;
        panel.titlePlaque.Active = isListEmpty;
        // No caller sets both flags, so the event and the empty message never show together; with
        // neither set, the page stays blank.
        panel.details.Active = isEventSelected;
        panel.emptyMessage.Active = isListEmpty;
    }
}
