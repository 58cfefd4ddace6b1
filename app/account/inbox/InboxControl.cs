using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;

namespace Korval.AccountUi.Inbox;

/// <summary>The inbox: four lists of messages, a search for players to write to, and the conversation with one player.</summary>
internal sealed class InboxControl : Component
{
    public const string ScreenName = "inbox";
    private const string PortalPicture = "title/app-icon";

    private SideMenu menu = null!;
    private InboxLists lists = null!;
    private Conversation conversation = null!;
    private PlayerSearch search = null!;
    private int unreadCount;

    /// <param name="draftsByPlayerId">Unsent texts, by the id of the player for whom they are meant.</param>
    public static Node MakeNode(Dictionary<long, string> draftsByPlayerId)
    {
        InboxControl inbox = new();
        inbox.lists = new() { ConversationClicked = inbox.OpenConversation };
        inbox.search = new() { PlayerSelected = inbox.OpenConversation };
        inbox.conversation = new()
        {
            BackClicked = () => inbox.ChangeType(inbox.menu.CurrentEntry),
            DraftsByPlayerId = draftsByPlayerId,
        };
        return AccountFrameLook.MakeNode(ScreenName, "Hòm thư",
            SideMenu.MakeNode(
                (InboxLists.General, "chat", "Chung"), (InboxLists.System, "speaker", "Hệ thống"),
                (InboxLists.Subscriptions, "star", "Theo dõi"), (InboxLists.Personal, "user", "Cá nhân")).AssignTo(out inbox.menu),
            Ui.Button("new message", Box.OnCanvas(177, 792, 258, 60), "Tin nhắn mới", ButtonColour.Blue, inbox.StartNewMessage, "plus", 22),
            AccountFrameLook.MakeContentArea(),
            InboxLists.MakeNode(inbox.lists),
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
        session.unreadMessages = 0;
        session.UnreadMessagesChanged.Raise(0);
        session.UnreadPrivateMessagesChanged.Listen(UntilDisabled, ShowPrivateUnreadCount);
        ShowPrivateUnreadCount(session.unreadPrivateMessages);
    }

    protected override void OnStart()
    {
        ChangeType(InboxLists.System);
        this.SendAndWait(
            InboxLists.CreateConversationsRequest(InboxLists.Personal),
            OnPersonalListLoaded,
            hidesErrors: true,
            isStillWanted: () => lists.CurrentList == InboxLists.System);
        Host.Get<SessionData>().UnreadMessagesChanged.Listen(UntilDestroyed, OnUnreadCountChanged);
    }

    // The server does not announce messages that arrived while the player was offline, so they are counted here.
    private void OnPersonalListLoaded(IncomingMessage reply)
    {
        SessionData session = Host.Get<SessionData>();
        int unread = reply.ReadList(ConversationPreview.Read).Count(static preview => !preview.IsRead);
        if (unread > session.unreadPrivateMessages && menu.CurrentEntry != InboxLists.Personal)
        {
            session.unreadPrivateMessages = unread;
            session.UnreadPrivateMessagesChanged.Raise(unread);
        }
    }

    // A higher number means that a new message has arrived, so the visible list is loaded again.
    private void OnUnreadCountChanged(int count)
    {
        if (count > unreadCount && lists.Node.Active)
        {
            lists.Refresh();
        }

        unreadCount = count;
    }

    // The number stays in the menu until the player opens the list of personal messages.
    private void ShowPrivateUnreadCount(int count) => menu.SetBadgeCount(InboxLists.Personal, count);

    private void ChangeType(string list)
    {
        if (list == InboxLists.Personal)
        {
            SessionData session = Host.Get<SessionData>();
            session.unreadPrivateMessages = 0;
            session.UnreadPrivateMessagesChanged.Raise(0);
        }

        menu.CurrentEntry = list;
        Show(lists.Node);
        lists.Show(list);
    }

    private void Show(Node view)
    {
        foreach (Node page in (ReadOnlySpan<Node>)[lists.Node, search.Node, conversation.Node])
        {
            page.Active = page == view;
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
            ChangeType(InboxLists.System);
        }

        return isSubpageOpen;
    }

    private void StartNewMessage()
    {
        menu.CurrentEntry = "";
        Show(search.Node);
    }

    private void OpenConversation(ConversationPreview preview)
    {
        bool isFromPortal = preview.IsFromStaff && lists.CurrentList == InboxLists.General;
        OpenConversation(preview.PlayerId, preview.Nick, isFromPortal ? PortalPicture : Avatars.GetPictureName(preview.Avatar));
    }

    private void OpenConversation(FoundPlayer player)
    {
        menu.CurrentEntry = InboxLists.Personal;
        OpenConversation(player.Id, player.Nick, Avatars.GetPictureName(player.Avatar));
    }

    private void OpenConversation(long playerId, string nick, string picture)
    {
        menu.EnableAllEntries();
        Show(conversation.Node);
        conversation.OpenConversation(playerId, nick, picture);
    }
}
