using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;

namespace Korval.AccountUi.Inbox;

/// <summary>The inbox: four lists of messages, a search for players to write to, and the conversation with one player.</summary>
internal sealed class InboxControl : Component
{
    public const string ScreenName = "inbox";
    private const string PortalPicture = "title/app-icon";

    private static readonly InboxList[] allLists = [InboxList.General, InboxList.System, InboxList.Subscriptions, InboxList.Personal];

    private SideMenu menu = null!;
    private InboxLists lists = null!;
    private Conversation conversation = null!;
    private PlayerSearch search = null!;
    private int lastUnreadCount;

    /// <param name="draftsByPlayerId">Unsent texts, by the id of the player for whom they are meant.</param>
    public static Node MakeNode(Dictionary<long, string> draftsByPlayerId)
    {
        InboxControl inbox = new();
        inbox.search = new() { PlayerSelected = inbox.OpenConversation };
        inbox.conversation = new()
        {
            BackClicked = () => inbox.ChangeType(inbox.menu.CurrentEntry),
            DraftsByPlayerId = draftsByPlayerId,
        };
        return AccountFrameLook.MakeNode(ScreenName, "Hòm thư",
            SideMenu.MakeNode(
                (InboxList.General.MenuEntry, "chat", "Chung"), (InboxList.System.MenuEntry, "speaker", "Hệ thống"),
                (InboxList.Subscriptions.MenuEntry, "star", "Theo dõi"), (InboxList.Personal.MenuEntry, "user", "Cá nhân"))
                .AssignTo(out inbox.menu),
            Ui.Button("new message", Box.OnCanvas(177, 792, 258, 60), "Tin nhắn mới", ButtonColour.Blue, inbox.StartNewMessage, "plus", 22),
            AccountFrameLook.MakeContentArea(),
            InboxLists.MakeNode(inbox.OpenConversation, out inbox.lists),
            PlayerSearch.MakeNode("search", inbox.search).Hidden(),
            Conversation.MakeNode(inbox.conversation).Hidden())
            .With(inbox);
    }

    protected override void OnEnable()
    {
        menu.EntryClicked = ChangeType;
        Node.Get<AccountFrame>().TryStepBack = GoBack;
        this.Send(new("PM.SUBS"), waitMode: 0);
        SessionData session = Host.Get<SessionData>();
        session.SetUnreadMessages(0);
        session.UnreadPrivateMessagesChanged.Listen(UntilDisabled, ShowPrivateUnreadCount);
        ShowPrivateUnreadCount(session.unreadPrivateMessages);
    }

    protected override void OnStart()
    {
        OpenList(InboxList.System);
        this.SendAndWait(
            ConversationList.CreateRequest(InboxList.Personal),
            OnPersonalListLoaded,
            hidesErrors: true,
            isStillWanted: () => lists.CurrentList == InboxList.System);
        Host.Get<SessionData>().UnreadMessagesChanged.Listen(UntilDestroyed, OnUnreadCountChanged);
    }

    // The server does not announce messages that arrived while the player was offline, so they are counted here.
    private void OnPersonalListLoaded(IncomingMessage reply)
    {
        SessionData session = Host.Get<SessionData>();
        int unread = reply.ReadList(ConversationPreview.Read).Count(static preview => !preview.IsRead);
        if (unread > session.unreadPrivateMessages && menu.CurrentEntry != InboxList.Personal.MenuEntry)
        {
            session.SetUnreadPrivateMessages(unread);
        }
    }

    // A higher number means that a new message has arrived, so the visible list is loaded again.
    private void OnUnreadCountChanged(int count)
    {
        if (count > lastUnreadCount && lists.Node.Active)
        {
            lists.Refresh();
        }

        lastUnreadCount = count;
    }

    // The number stays in the menu until the player opens the list of personal messages.
    private void ShowPrivateUnreadCount(int count) => menu.SetBadgeCount(InboxList.Personal.MenuEntry, count);

    /// <summary>Called with the name of a menu entry.</summary>
    private void ChangeType(string list) => OpenList(allLists.First(candidate => candidate.MenuEntry == list));

    private void OpenList(InboxList list)
    {
        if (list == InboxList.Personal)
        {
            Host.Get<SessionData>().SetUnreadPrivateMessages(0);
        }

        menu.CurrentEntry = list.MenuEntry;
        ShowPage(lists.Node);
        lists.Show(list);
    }

    private void ShowPage(Node shownPage)
    {
        foreach (Node page in (ReadOnlySpan<Node>)[lists.Node, search.Node, conversation.Node])
        {
            page.Active = page == shownPage;
        }
    }

    /// <summary>
    /// Closes a conversation or the player search and shows the list of system messages. Returns false if neither is open.
    /// The arrow next to the other player's name does not call this method: it leads to the list that is selected in the menu.
    /// </summary>
    private bool GoBack()
    {
        bool isSubpageOpen = !lists.Node.Active;
        if (isSubpageOpen)
        {
            OpenList(InboxList.System);
        }

        return isSubpageOpen;
    }

    private void StartNewMessage()
    {
        menu.CurrentEntry = "";
        ShowPage(search.Node);
    }

    private void OpenConversation(ConversationPreview preview)
    {
        bool isFromPortal = preview.IsFromStaff && lists.CurrentList == InboxList.General;
        OpenConversation(preview.PlayerId, preview.Nick, isFromPortal ? PortalPicture : Avatars.GetPictureName(preview.Avatar));
    }

    private void OpenConversation(FoundPlayer player)
    {
        menu.CurrentEntry = InboxList.Personal.MenuEntry;
        OpenConversation(player.Id, player.Nick, Avatars.GetPictureName(player.Avatar));
    }

    private void OpenConversation(long playerId, string nick, string picture)
    {
        menu.EnableAllEntries();
        ShowPage(conversation.Node);
        conversation.OpenConversation(playerId, nick, picture);
    }
}
