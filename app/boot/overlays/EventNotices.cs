/*
 * Fetches the portal's events when the pane opens and shows one of them beside the list.
 * OpenNoti(true) clears the rows and asks for EVENT.LIST, OnList hands the first entry to Choose,
 * and Choose redraws the rows and asks for that entry's text with EVENT.DETAIL. A click on a row
 * runs Choose again. The nodes used here are filled in by EventNoticesLook.Make, which must have
 * run before.
 */
namespace Korval.Boot.Overlays;

/// <summary>What the portal has going on, as the server lists it. The link can be empty.</summary>
internal sealed record Notice(int Id, string Title, string Summary, string Link)
{
    public static Notice Read(IncomingMessage message) => new(message.ReadInt(), message.ReadString(), message.ReadString(), message.ReadString());
}

/// <summary>The portal's events: a list, and the chosen one beside it.</summary>
internal sealed class EventNotices : Pane
{
    private const double Slides = 0.3;
    private List<Notice> notices = [];
    private Notice? chosen;

    // Its parts, filled in by the look: the list at the left, and at the right the page of the chosen one.
    internal Node scrim = null!, left = null!, right = null!;
    internal Node list = null!, page = null!, plaque = null!, about = null!, empty = null!, well = null!;
    internal RowList<Notice> rows = null!;
    internal Label title = null!, text = null!;
    internal ScrollView scroll = null!;
    internal Button link = null!;
    internal Waiting waiting = null!;

    protected override void OnCreated() => (Stays, Closes) = (Stays.WithPlayer, () => OpenNoti(false));

    protected override void OnEnable()
    {
        base.OnEnable();
        (left.X, right.X) = (EventNoticesLook.LeftAway, EventNoticesLook.RightAway);
        Host.Lobby()?.HideButtons(UntilDisabled);
    }

    public void OpenNoti(bool open)
    {
        if (open)
        {
            Node.ToFront();
            Node.Active = true;
            rows.Clear();
            EventNoticesLook.ShowNothing(this);
            this.Load(waiting, new("EVENT.LIST"), OnList);
        }

        // On closing, input stops at once, but the node stays active for the 0.3 seconds of the
        // slide and is switched off at its end.
        Node.Locked = !open;
        scrim.FadeTo(open ? 1 : 0, Slides);
        left.MoveXTo(open ? 0 : EventNoticesLook.LeftAway, Slides);
        right.MoveXTo(open ? 0 : EventNoticesLook.RightAway, Slides).Then(() => Node.Active = open);
    }

    private void OnList(IncomingMessage reply)
    {
        notices = reply.ReadList(Notice.Read);
        if (notices.Count > 0)
        {
            Choose(notices[0]);
        }
        else
        {
            EventNoticesLook.ShowEmpty(this);
        }
    }

    private void Choose(Notice notice)
    {
        chosen = notice;
        rows.Show(notices, static notice => notice.Id, (row, notice) =>
        {
            // Notice is a record, so == compares the four fields and not the reference.
            EventNoticesLook.WriteRow(row, notice, isOpen: notice == chosen);
            row.Get<Button>().Clicked = () => Choose(notice);
        });
        EventNoticesLook.Show(this, notice);
        this.Load(waiting, new OutgoingRequest("EVENT.DETAIL").WriteInt(notice.Id), reply =>
        {
            // The two strings are read only to reach the one after them. A reply with another id
            // leaves the text blank.
            int id = reply.ReadInt();
            reply.ReadString();
            reply.ReadString();
            string detail = reply.ReadString();
            EventNoticesLook.ShowDetail(this, id == notice.Id ? detail : "");
        });
    }

    /// <summary>
    /// Relies on chosen being set: the button belongs to the part that Show reveals, and Choose
    /// sets chosen before calling Show.
    /// </summary>
    public void OpenUrlNotiData() => Host.Browse(chosen!.Link);
}
