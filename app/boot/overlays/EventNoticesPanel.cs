/*
 * Runs the events panel: it slides in, requests the list, selects the first event and requests its
 * text. OpenNoti starts and ends this, OnListReceived handles the list, and Select is used both
 * for the first event and for clicks on rows. What is visible in each state is left to
 * EventNoticesLook, which also sets the node fields; they have to be set before the panel is
 * opened.
 */
namespace Korval.Boot.Overlays;

/// <summary>An entry in the server's list of portal events. The link can be empty.</summary>
internal sealed record EventNotice(int Id, string Title, string Summary, string Link)
{
    /// <summary>
    /// Arguments are evaluated from left to right, so their order is the order of the fields in the
    /// message.
    /// </summary>
    public static EventNotice Read(IncomingMessage message) => new(message.ReadInt(), message.ReadString(), message.ReadString(), message.ReadString());
}

/// <summary>The panel with the portal's events: a list at the left, and the selected event at the right.</summary>
internal sealed class EventNoticesPanel : Pane
{
    private const double SlideSeconds = 0.3;
    private List<EventNotice> notices = [];
    private EventNotice? selectedNotice;

    // The parts of the panel, set by EventNoticesLook.
    internal Node scrim = null!, leftPart = null!, rightPart = null!;
    internal Node list = null!, page = null!, titlePlaque = null!, details = null!, emptyMessage = null!, textBackground = null!;
    internal RowList<EventNotice> rows = null!;
    internal Label title = null!, text = null!;
    internal ScrollView scroll = null!;
    internal Button linkButton = null!;
    internal LoadingIndicator loadingIndicator = null!;

    /// <summary>
    /// A close request goes through OpenNoti, so that the panel slides out instead of vanishing.
    /// </summary>
    protected override void OnCreated() => (AutoClose, CloseRequested) = (AutoClose.WhenPlayerLeaves, () => OpenNoti(false));

    /// <summary>
    /// Puts both parts at their hidden positions, from which OpenNoti moves them to 0.
    /// </summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        (leftPart.X, rightPart.X) = (EventNoticesLook.HiddenLeftPartX, EventNoticesLook.HiddenRightPartX);
        Host.GetLobby()?.HideButtons(UntilDisabled);
    }

    public void OpenNoti(bool open)
    {
        if (open)
        {
            Node.BringToFront();
            Node.Active = true;
            // Removes the rows of the last opening, which would otherwise be visible until the new
            // list arrives.
            rows.Clear();
            EventNoticesLook.ShowLoading(this);
            this.LoadList(loadingIndicator, new("EVENT.LIST"), OnListReceived);
        }

        Node.InputLocked = !open;
        scrim.FadeTo(open ? 1 : 0, SlideSeconds);
        leftPart.MoveXTo(open ? 0 : EventNoticesLook.HiddenLeftPartX, SlideSeconds);
        // When closing, the node is deactivated only after the slide, because the parts must stay
        // visible while they move.
        rightPart.MoveXTo(open ? 0 : EventNoticesLook.HiddenRightPartX, SlideSeconds).Then(() => Node.Active = open);
    }

    private void OnListReceived(IncomingMessage reply)
    {
        notices = reply.ReadList(EventNotice.Read);
        if (notices.Count > 0)
        {
            Select(notices[0]);
        }
        else
        {
            EventNoticesLook.ShowNoEvents(this);
        }
    }

    private void Select(EventNotice notice)
    {
        selectedNotice = notice;
        // All rows are filled again, not just the clicked one, because the previously selected row
        // has to lose its highlight.
        rows.Show(notices, static notice => notice.Id, (row, notice) =>
        {
            EventNoticesLook.FillRow(row, notice, isSelected: notice == selectedNotice);
            row.Get<Button>().Clicked = () => Select(notice);
        });
        EventNoticesLook.Show(this, notice);
        this.LoadList(loadingIndicator, new OutgoingRequest("EVENT.DETAIL").WriteInt(notice.Id), reply =>
        {
            // The reply is read in order, so the two unused strings cannot be skipped. The id
            // guards against showing a text under another event's title.
            int id = reply.ReadInt();
            reply.ReadString();
            reply.ReadString();
            string detail = reply.ReadString();
            EventNoticesLook.ShowDetail(this, id == notice.Id ? detail : "");
        });
    }

    public void OpenUrlNotiData() => Host.OpenInBrowser(selectedNotice!.Link);
}
