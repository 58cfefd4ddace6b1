/*
 * Fetches the portal's events with an EVENT.LIST request and shows them as rows beside a page for
 * the selected one. MakeNode builds the hidden tree; OpenNoti(true) activates it, starts
 * LoadEvents and slides both parts in, while OpenNoti(false) slides them out before deactivating
 * the node. The reply goes through Select, which redraws the rows with FillRow and fills the page,
 * and a click on another row leads back to Select. The field selectedEvent decides both which row
 * is highlighted and which link OpenUrlNotiData opens.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

/// <summary>The panel with the portal's events: a list at the left, and the selected event at the right.</summary>
internal sealed class PortalEventsPanel : Pane
{
    private const double SlideSeconds = 0.3;

    /// <summary>The X positions of the panel's two parts while they are hidden outside the screen.</summary>
    private const float HiddenLeftPartX = -540, HiddenRightPartX = 1291;

    private static readonly Surface normalRowSurface = new("#0FFFFFFF", 14);
    private static readonly Surface selectedRowSurface = new(Palette.GoldFace, 14)
    {
        Line = "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF",
        LineWidth = 3,
        Shadow = (4, 4, 0.45f),
    };

    private List<PortalEvent> events = [];
    /// <summary>
    /// Null until the first reply that contains events. LoadEvents does not reset it, so the
    /// previous selection remains until Select replaces it.
    /// </summary>
    private PortalEvent? selectedEvent;
    private Node scrim = null!, leftPart = null!, rightPart = null!;
    private RowList<PortalEvent> rows = null!;
    private PortalEventPage page = null!;

    public static Node MakeNode()
    {
        PortalEventsPanel panel = new();
        return new Node("events", FillParent,
            new Node("scrim", FillParent, new ColourFill(Palette.Ink.Fade(0.92f)), new InputBlocker()).WithAlpha(0).AssignTo(out panel.scrim),
            Ui.Group("left", FillParent,
                Ui.Window("list", OnCanvas(40, 40, 394, 880), "Sự kiện", null,
                    Ui.Rows("rows", OnCanvas(66, 96, 342, 790), 12, MakeRow, out panel.rows)))
                .AssignTo(out panel.leftPart),
            Ui.Group("right", FillParent,
                PortalEventPage.MakeNode(() => panel.OpenNoti(false), panel.OpenUrlNotiData, out panel.page))
                .AssignTo(out panel.rightPart))
            .Hidden().With(panel);
    }

    /// <summary>
    /// Makes an empty row that FillRow fills later. FillRow finds the labels by the names "title"
    /// and "summary", so the names must match in both methods.
    /// </summary>
    private static Node MakeRow() => Ui.Pressable(
        "row", InParent(0, 0, 342, 118), null, new PressableLook { Light = 0.07f, Radius = 14, PressedScale = 0.98f },
        new DrawingView(normalRowSurface),
        Ui.Text("title", Left(20, 37, 302).InParent, "", new(24, FontWeight.Bold, Palette.Cream)),
        new Node("summary", InParent(20, 46, 302, 56),
            new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 2, VerticalAlign = 0 }));

    protected override void OnCreated()
    {
        AutoClose = AutoClose.WhenPlayerChangesScreen;
        // Goes through OpenNoti so that closing from outside also slides the parts out.
        CloseRequested = () => OpenNoti(false);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Puts both parts back outside the screen on each activation, so that the slide in
        // OpenNoti starts from there. OpenNoti therefore sets Node.Active before it calls MoveXTo.
        leftPart.X = HiddenLeftPartX;
        rightPart.X = HiddenRightPartX;
        Host.GetLobby()?.HideChatAndWheelButtons(UntilDisabled);
    }

    public void OpenNoti(bool open)
    {
        if (open)
        {
            Node.BringToFront();
            Node.Active = true;
            LoadEvents();
        }

        // The node stays active for the 0.3 seconds of the closing slide, so its input is locked
        // as soon as closing starts and released on opening.
        Node.InputLocked = !open;
        scrim.FadeTo(open ? 1 : 0, SlideSeconds);
        leftPart.MoveXTo(open ? 0 : HiddenLeftPartX, SlideSeconds);
        // Deactivation waits for the end of the slide, because an inactive panel could not be seen
        // moving out. After opening, the same callback sets Active to true, which it already is.
        rightPart.MoveXTo(open ? 0 : HiddenRightPartX, SlideSeconds).Then(() => Node.Active = open);
    }

    private void LoadEvents()
    {
        rows.Clear();
        // An earlier empty reply may have hidden the list, so it is shown again before the new
        // request.
        leftPart.Active = true;
        page.Clear();
        this.LoadList(page.LoadingIndicator, new("EVENT.LIST"), reply =>
        {
            events = reply.ReadList(PortalEvent.Read);
            // Without events the list window disappears, and only the page with its message for an
            // empty list remains. Otherwise the first event is selected at once, which also fills
            // the rows.
            leftPart.Active = events.Count > 0;
            if (events.Count > 0)
            {
                Select(events[0]);
            }
            else
            {
                page.ShowEmptyList();
            }
        });
    }

    private void Select(PortalEvent portalEvent)
    {
        // Must be set before rows.Show, because FillRow compares each event with it. All rows are
        // filled again, since the old selection has to lose its highlight and the new one has to
        // gain it.
        selectedEvent = portalEvent;
        rows.Show(events, static listedEvent => listedEvent.Id, FillRow);
        page.Show(portalEvent);
    }

    private void FillRow(Node row, PortalEvent portalEvent)
    {
        Label title = row.Get<Label>("title");
        Label summary = row.Get<Label>("summary");
        // Rich text is stripped before truncating, so the limits of 20 and 45 apply to the text
        // without its markup. Both texts must be set before LineCount is read below.
        title.Text = AppUtil.TruncateText(AppUtil.StripRichText(portalEvent.Title), 20);
        summary.Text = AppUtil.TruncateText(AppUtil.StripRichText(portalEvent.Summary), 45);

        // Centres the texts vertically if the summary has only one line.
        title.Node.DrawOffset = summary.Node.DrawOffset = new(0, summary.LineCount < 2 ? -14 : 0);

        bool isSelected = portalEvent == selectedEvent;
        title.Colour = isSelected ? Palette.Brown : Palette.Cream;
        summary.Colour = isSelected ? Palette.Brown : Palette.SoftBlue;
        row.Get<DrawingView>().Drawing = isSelected ? selectedRowSurface : normalRowSurface;
        // Assigned rather than added, so filling a row again replaces the handler for the event it
        // showed before. A click on the selected row does nothing.
        row.Get<Button>().Clicked = () =>
        {
            if (portalEvent != selectedEvent)
            {
                Select(portalEvent);
            }
        };
    }

    /// <summary>
    /// Requires a selected event, so Select must have run before this is called.
    /// </summary>
    public void OpenUrlNotiData() => Host.OpenInBrowser(selectedEvent!.Link);
}
