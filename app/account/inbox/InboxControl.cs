using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;

namespace Korval.AccountUi.Inbox;

/// <summary>The player's letters: four lists, a search for somebody to write to, and the conversation with one player.</summary>
internal sealed class InboxControl : Component
{
    public const string Screen = "inbox";
    private const string HousePicture = "title/app-icon";

    private SideMenu menu = null!;
    private LetterLists lists = null!;
    private Conversation conversation = null!;
    private PlayerSearch search = null!;
    private int unread;

    /// <param name="begun">Letters that he has begun to write, by the other player's number.</param>
    public static Node Make(Dictionary<long, string> begun)
    {
        InboxControl inbox = new();
        return FrameLook.Make(Screen, "Hòm thư",
            SideMenu.Make(
                (LetterLists.General, "chat", "Chung"), (LetterLists.System, "speaker", "Hệ thống"),
                (LetterLists.Subscriptions, "star", "Theo dõi"), (LetterLists.Personal, "user", "Cá nhân")).As(out inbox.menu),
            Ui.Button("new message", Box.On(177, 792, 258, 60), "Tin nhắn mới", ButtonColour.Blue, inbox.NewMess, "plus", 22),
            FrameLook.Content(),
            LetterLists.Make(inbox.lists = new() { Opened = inbox.Open }),
            PlayerSearch.Make("search", inbox.search = new() { Chosen = inbox.Open }).Hidden(),
            Conversation.Make(inbox.conversation = new() { Back = () => inbox.ChangeType(inbox.menu.Open), Begun = begun }).Hidden())
            .With(inbox);
    }

    protected override void OnEnable()
    {
        menu.Wanted = ChangeType;
        Node.Get<AccountFrame>().StepBack = GoBack;
        this.Send(new("PM.SUBS"), waitMode: 0);
        SessionData session = Host.Get<SessionData>();
        session.UnreadChanged.Raise(session.unreadMessages = 0);
        session.PrivateNewsChanged.Listen(UntilDisabled, ShowNews);
        ShowNews(session.privateNews);
    }

    protected override void OnStart()
    {
        ChangeType(LetterLists.System);
        this.Ask(LetterLists.Latest(LetterLists.Personal), OnPersonal, quiet: true, wanted: () => lists.Kind == LetterLists.System);
        Host.Get<SessionData>().UnreadChanged.Listen(UntilDestroyed, OnUnread);
    }

    // Nobody has told of those that came while he was away.
    private void OnPersonal(IncomingMessage answer)
    {
        SessionData session = Host.Get<SessionData>();
        int unread = answer.ReadList(Letter.Read).Count(static letter => !letter.IsRead);
        if (unread > session.privateNews && menu.Open != LetterLists.Personal)
        {
            session.PrivateNewsChanged.Raise(session.privateNews = unread);
        }
    }

    // Something new has come while the lists are being read.
    private void OnUnread(int now)
    {
        if (now > unread && lists.Node.Active)
        {
            lists.Refresh();
        }

        unread = now;
    }

    // They are marked until he has opened the list of his own letters.
    private void ShowNews(int letters) => menu.Mark(LetterLists.Personal, letters);

    private void ChangeType(string list)
    {
        if (list == LetterLists.Personal)
        {
            SessionData session = Host.Get<SessionData>();
            session.PrivateNewsChanged.Raise(session.privateNews = 0);
        }

        menu.Open = list;
        Show(lists.Node);
        lists.Show(list);
    }

    private void Show(Node view)
    {
        foreach (Node each in (ReadOnlySpan<Node>)[lists.Node, search.Node, conversation.Node])
        {
            each.Active = each == view;
        }
    }

    /// <summary>From a conversation or the search to the news, as at the beginning. The arrow beside a name leads to the list that the menu shows.</summary>
    private bool GoBack()
    {
        bool inside = !lists.Node.Active;
        if (inside)
        {
            ChangeType(LetterLists.System);
        }

        return inside;
    }

    private void NewMess()
    {
        menu.Open = "";
        Show(search.Node);
    }

    private void Open(Letter letter) =>
        Open(letter.Peer, letter.Nick, letter.IsFromPortal && lists.Kind == LetterLists.General ? HousePicture : Avatars.Picture(letter.Avatar));

    private void Open(FoundPlayer player)
    {
        menu.Open = LetterLists.Personal;
        Open(player.Id, player.Nick, Avatars.Picture(player.Avatar));
    }

    private void Open(long peer, string nick, string picture)
    {
        menu.GoOn();
        Show(conversation.Node);
        conversation.OpenConversation(peer, nick, picture);
    }
}
