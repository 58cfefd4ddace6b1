namespace Korval.Boot.Overlays;

/// <summary>An entry in the server's list of portal events. The link can be empty.</summary>
internal sealed record PortalEvent(int Id, string Title, string Summary, string Link)
{
    public static PortalEvent Read(IncomingMessage message) =>
        new(message.ReadInt(), message.ReadString(), message.ReadString(), message.ReadString());
}

/// <summary>The panel with the portal's events: a list at the left, and the selected event at the right.</summary>
internal sealed class PortalEventsPanel : Pane
{
    private const double SlideSeconds = 0.3;
    private List<PortalEvent> events = [];
    private PortalEvent? selectedEvent;

    // The parts of the panel, set by PortalEventsLook.
    internal Node scrim = null!, leftPart = null!, rightPart = null!;
    internal Node list = null!, page = null!, titlePlaque = null!, details = null!, emptyMessage = null!, textBackground = null!;
    internal RowList<PortalEvent> rows = null!;
    internal Label title = null!, text = null!;
    internal ScrollView scroll = null!;
    internal Button linkButton = null!;
    internal LoadingIndicator loadingIndicator = null!;

    protected override void OnCreated()
    {
        AutoClose = AutoClose.WhenPlayerChangesScreen;
        CloseRequested = () => OpenNoti(false);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        leftPart.X = PortalEventsLook.HiddenLeftPartX;
        rightPart.X = PortalEventsLook.HiddenRightPartX;
        Host.GetLobby()?.HideRoundButtons(UntilDisabled);
    }

    public void OpenNoti(bool open)
    {
        if (open)
        {
            Node.BringToFront();
            Node.Active = true;
            rows.Clear();
            PortalEventsLook.ShowLoading(this);
            this.LoadList(loadingIndicator, new("EVENT.LIST"), OnListReceived);
        }

        Node.InputLocked = !open;
        scrim.FadeTo(open ? 1 : 0, SlideSeconds);
        leftPart.MoveXTo(open ? 0 : PortalEventsLook.HiddenLeftPartX, SlideSeconds);
        rightPart.MoveXTo(open ? 0 : PortalEventsLook.HiddenRightPartX, SlideSeconds).Then(() => Node.Active = open);
    }

    private void OnListReceived(IncomingMessage reply)
    {
        events = reply.ReadList(PortalEvent.Read);
        if (events.Count > 0)
        {
            Select(events[0]);
        }
        else
        {
            PortalEventsLook.ShowEmptyList(this);
        }
    }

    private void Select(PortalEvent portalEvent)
    {
        selectedEvent = portalEvent;
        rows.Show(events, static listedEvent => listedEvent.Id, (row, listedEvent) =>
        {
            PortalEventsLook.FillRow(row, listedEvent, isSelected: listedEvent == selectedEvent);
            row.Get<Button>().Clicked = () => Select(listedEvent);
        });
        PortalEventsLook.Show(this, portalEvent);
        this.LoadList(loadingIndicator, new OutgoingRequest("EVENT.DETAIL").WriteInt(portalEvent.Id), reply =>
        {
            int id = reply.ReadInt();
            reply.ReadString();
            reply.ReadString();
            string description = reply.ReadString();
            PortalEventsLook.ShowDescription(this, id == portalEvent.Id ? description : "");
        });
    }

    public void OpenUrlNotiData() => Host.OpenInBrowser(selectedEvent!.Link);
}
