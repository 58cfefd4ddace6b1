using static Korval.Engine.Box;

namespace Korval.AccountUi.Inbox;

/// <summary>One of the lists of messages in the inbox.</summary>
/// <param name="MenuEntry">The name of the menu entry that opens the list.</param>
/// <param name="ServerNumber">The number by which the server identifies the list.</param>
internal sealed record InboxList(string MenuEntry, int ServerNumber)
{
    public static readonly InboxList General = new("general", 2);
    public static readonly InboxList System = new("system", 4);
    public static readonly InboxList Subscriptions = new("subscriptions", 5);
    public static readonly InboxList Personal = new("personal", 0);
}

/// <summary>Shows one list at a time: the messages from the portal, or one of the lists of conversations with other players.</summary>
internal sealed class InboxLists(ConversationList conversations, SystemMessageList systemMessages) : Component
{
    /// <summary>The list that is visible. Null until the first list has been shown.</summary>
    public InboxList? CurrentList { get; private set; }

    public static Node MakeNode(Action<ConversationPreview> conversationClicked, out InboxLists lists)
    {
        Node waiting = LoadingIndicator.MakeNode(AroundPointOnCanvas(993, 500, 30)).AssignTo(out LoadingIndicator loadingIndicator);
        Node pages = Pager.MakeNode("pager", 850, 718).Hidden().AssignTo(out Pager pager);
        Node letters = ConversationList.MakeNode(loadingIndicator, conversationClicked, out ConversationList conversations);
        Node news = SystemMessageList.MakeNode(loadingIndicator, pager, out SystemMessageList systemMessages);
        lists = new(conversations, systemMessages);
        return Ui.Group("lists", FillParent, letters, news, pages, waiting, lists);
    }

    /// <summary>Shows a list and loads its content again.</summary>
    public void Show(InboxList list)
    {
        if (list != CurrentList)
        {
            conversations.Clear();
            systemMessages.Clear();
        }

        CurrentList = list;
        conversations.Node.Active = list != InboxList.System;
        systemMessages.Node.Active = list == InboxList.System;
        if (list == InboxList.System)
        {
            systemMessages.LoadFirstPage();
        }
        else
        {
            conversations.Load(list);
        }
    }

    /// <summary>Loads the visible list again, unless the player is reading an older page of system messages.</summary>
    public void Refresh()
    {
        if (CurrentList is { } list && (list != InboxList.System || systemMessages.IsFirstPageOpen))
        {
            Show(list);
        }
    }
}
