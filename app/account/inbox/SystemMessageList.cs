/*
 * Shows the portal's messages one server page at a time. Each reply brings the messages of a page
 * together with the numbers of its neighbours, which are kept in adjacentPages. A press on the
 * pager is therefore turned into a direction, and RequestPage asks for the neighbour on that side.
 * The reply then refills the rows and updates the pager.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>The messages from the portal to the player, page by page.</summary>
internal sealed class SystemMessageList(MessageRows<SystemMessage> rows, LoadingIndicator loadingIndicator, Pager pager) : Component
{
    // The server's numbers of the pages before and after the current one. Null if there is no such page.
    private (int? Previous, int? Next) adjacentPages;

    public bool IsFirstPageOpen => pager.Page == 1;

    public static Node MakeNode(LoadingIndicator loadingIndicator, Pager pager, out SystemMessageList list)
    {
        Node node = MessageRows<SystemMessage>.MakeNode("news", 626, MakeRow, out MessageRows<SystemMessage> rows);
        list = new(rows, loadingIndicator, pager);
        return node.With(list);
    }

    private static Node MakeRow() => new("news", InParent(0, 0, 1024, 100), new DrawingView(),
        Ui.Picture("house", AroundPointInParent(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43).InParent, "Admin", new(22, FontWeight.ExtraBold, Palette.Gold2)),
        new Node("text", InParent(113, 55, 850, 28), new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, VerticalAlign = 0 }),
        Ui.Text("when", Right(1000, 43).InParent, "", TextStyles.Label.WithFill(Palette.Caption)));

    /// <summary>
    /// Only the direction of the press counts. On page 2, a request for 3 takes the stored next
    /// number, and a request for 1 takes the stored previous one.
    /// </summary>
    protected override void OnCreated() =>
        pager.PageRequested = page => RequestPage(page > pager.Page ? adjacentPages.Next : adjacentPages.Previous);

    /// <summary>
    /// Clearing the rows also resets IsLoaded, so the next request is made with hasContent false.
    /// </summary>
    public void Clear()
    {
        rows.Clear();
        pager.Node.Active = false;
    }

    public void LoadFirstPage() => RequestPage(1);

    private void RequestPage(int? requestedPage)
    {
        // Without a neighbour on that side nothing is sent, and the pager is told to stay on its
        // page.
        if (requestedPage is not { } page)
        {
            pager.KeepCurrentPage();
            return;
        }

        this.LoadList(
            loadingIndicator,
            new OutgoingRequest("PM.LIST").WriteByte(InboxList.System.ServerNumber).WriteShort(page),
            reply =>
            {
                List<SystemMessage> messages = reply.ReadList(SystemMessage.Read);
                // The reads must follow the order of the reply: first the messages, then the
                // previous page, then the next. A tuple is evaluated from left to right, so
                // swapping its parts would swap the directions.
                adjacentPages = (ReadPageNumber(reply), ReadPageNumber(reply));
                rows.Show(messages, static message => (message.SentUnixMilliseconds, message.Text), FillRow);
                pager.Node.Active = adjacentPages is not (null, null);
                pager.Show(page, hasNext: adjacentPages.Next != null);
            },
            pager.KeepCurrentPage,
            hasContent: rows.IsLoaded);
    }

    /// <summary>
    /// A negative number means that there is no such page, while 0 still counts as a page.
    /// </summary>
    private static int? ReadPageNumber(IncomingMessage reply) => reply.ReadShort() is >= 0 and var page ? page : null;

    private void FillRow(Node row, SystemMessage message, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        Label text = row.Get<Label>("text");
        text.ShowTextWithLinks(message.Text);
        text.Colour = message.IsRead ? Palette.SoftBlue : Palette.Cream;
        (string day, string time) = MessageTime.Format(Host.Options.Clock, message.SentUnixMilliseconds);
        row.Get<Label>("when").Text = $"{day}  {time}";
        text.Node.Box = InParent(113, 55, 850, text.PreferredHeight);
        // The text starts at 55, so 72 leaves 17 below it. Text 28 high gives the 100 that MakeRow
        // starts with.
        row.Height = 72 + text.PreferredHeight;
    }
}
