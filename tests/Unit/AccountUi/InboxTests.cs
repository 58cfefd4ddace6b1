/*
 * Tests the inbox: lists of messages, conversations, unread counts, the player search and system
 * messages. Most tests log in a player, let the practice server deliver messages, open the inbox
 * and compare the visible texts. To test unlucky timing, they hold requests back with
 * InterceptRequests and reply later in a chosen order. Refusals come from ShouldRefuseCommand or
 * from a handler that throws. Handlers and refusals must be set before the action that sends the
 * request, and the short waits let requests and replies pass before the next step.
 */
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class InboxTests : AccountFixture
{
    /// <summary>Opens a conversation with a bot who has written "một".</summary>
    private void OpenConversation()
    {
        // Needs a logged-in player as the recipient. The message is sent before the inbox opens,
        // so that the general list has a row to click.
        Server.PrivateMessages.Send(BotAccounts.Find("havy")!, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Host.Click("letters/letter");
        Wait(0.3);
    }

    [Fact]
    public void Each_inbox_list_shows_its_own_messages_after_quick_switching()
    {
        // Set before the login, so that the practice server itself answers no PM.LIST request in
        // this test.
        List<(Session Session, IncomingMessage Request)> requests = InterceptRequests("PM.LIST");
        LogInPlayer();
        Wait(1.5); // by now the server has sent the number of unread messages
        Open(Door.Inbox);
        Host.Click("menu/subscriptions");
        Host.Click("menu/general");
        Wait(0.1);
        Assert.Single(requests); // the client sends one request at a time and skips outdated ones
        // This empty reply lets the client send its next request, which is for the general list
        // because that was the last one chosen.
        requests[0].Session.Reply("PM.LIST", static reply => reply.WriteByte(0).WriteShort(-1).WriteShort(-1));
        Wait(0.1);
        Host.Click("menu/personal");
        // This reply for the general list comes after the player has moved on to the personal
        // list, so its text must not appear there. It has to come first, because the client sends
        // requests[2] only after requests[1] has been answered.
        SendReply(requests[1], "chung");
        SendReply(requests[2], "riêng");
        // The first byte of a request selects the list: 4 was requested before the clicks, 2 is
        // general and 0 is personal. The subscriptions are missing because the player left them
        // before the first reply.
        Assert.Equal([4, 2, 0], requests.Select(static request => request.Request.ReadByte()));
        Assert.Contains("riêng", Assert.Single(GetRowTexts(Screen, "letters")));

        void SendReply((Session Session, IncomingMessage) interceptedRequest, string text)
        {
            interceptedRequest.Session.Reply("PM.LIST", reply => reply.WriteList([text], static (row, text) => row
                .WriteLong(long.MaxValue).WriteLong(7).WriteAsciiString("havy").WriteShort(-3).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(1).WriteByte(1)));
            Wait(0.1);
        }
    }

    [Fact]
    public void Messages_can_arrive_while_the_player_is_sending_a_message()
    {
        LogInPlayer();
        Account friend = BotAccounts.Find("havy")!;
        Server.PrivateMessages.Send(friend, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Host.Click("letters/letter");
        Wait(0.3);
        // From here on "ba" cannot be completed until the test replies, which leaves time for
        // typing and for an incoming message.
        List<(Session Session, IncomingMessage)> sent = InterceptRequests("PM.CREATE");
        Host.EnterText("conversation/words", "ba");
        Host.PressKey(Key.Enter);
        // Typed after Enter, so it belongs to the next message and must survive the reply to the
        // first one.
        Host.Engine.Input.TypeText("bốn");
        Server.PrivateMessages.Send(friend, Client.Account!, "hai");
        Wait(0.1);
        sent.Single().Session.Reply("PM.CREATE");
        Wait(0.3);
        // "hai" arrived before the server accepted "ba", so it is listed first.
        Assert.Equal(["một", "hai", "ba"], GetRowTexts(Screen, "conversation/messages"));
        Assert.Equal("bốn", Screen.Get<TextField>("conversation/words").Text);
        Host.Click("head/back");
        Wait(0.3);
        Assert.Equal("general", Screen.Find("menu")!.Get<Korval.AccountUi.Frame.SideMenu>().CurrentEntry);
        Host.Click("letters/letter");
        Host.Click("menu/general"); // the menu entry of the list leads back, too
        Wait(0.3);
        Host.Click("letters/letter");
        Host.PressKey(Key.Escape);
        // Escape leads further back than the back button: to the system entry, not to the list
        // that contains the conversation.
        Assert.Equal("system", Screen.Find("menu")!.Get<Korval.AccountUi.Frame.SideMenu>().CurrentEntry);
    }

    [Fact]
    public void Unsent_texts_are_kept_for_their_recipient()
    {
        LogInPlayer();
        OpenConversation();
        Host.EnterText("conversation/words", "hai");
        // Leaves the conversation without sending "hai". The text must then also survive the
        // closing of the whole inbox.
        Host.PressKey(Key.Escape);
        Server.PrivateMessages.Send(BotAccounts.Find("giomua")!, Client.Account!, "chào");
        Screen.Get<Korval.AccountUi.Frame.AccountFrame>().Close();
        Wait(1);
        Open(Door.Inbox);
        // The text for one recipient must not show up in the conversation with another.
        Assert.Equal("", OpenConversationWith("giomua"));
        Assert.Equal("hai", OpenConversationWith("havy"));

        // Nobody replies to these requests, so "hai" is still being sent until the test ends.
        InterceptRequests("PM.CREATE");
        Host.PressKey(Key.Enter);
        Host.Engine.Input.TypeText(" ba");
        Wait(0.1);
        // While a message is on its way, its text stays in the field in front of the newly typed
        // text.
        Assert.Equal("hai ba", Screen.Get<TextField>("conversation/words").Text);
        // After the conversation is opened again, only the text that has not been submitted is
        // left, so "hai" cannot be sent twice by accident.
        Assert.Equal(" ba", OpenConversationWith("havy"));
        Host.PressKey(Key.Enter); // this message waits until the first one has been sent
        Wait(0.1);
        Assert.Equal(" ba", OpenConversationWith("havy"));

        string OpenConversationWith(string name)
        {
            Host.Click("menu/general");
            Wait(0.3);
            // Finds the row by the name of the sender and climbs to the button around it, so the
            // order of the rows does not matter.
            Host.Click(Screen.Find("letters")!.FindAll<Label>().First(label => label.PlainText == name).Node.FindUpwards<Button>()!.Node);
            Wait(0.3);
            return Screen.Get<TextField>("conversation/words").Text;
        }
    }

    [Fact]
    public void The_message_about_an_empty_list_stays_visible_after_a_refused_refresh()
    {
        LogInPlayer();
        Open(Door.Inbox);
        Host.Click("menu/personal");
        Wait(0.3);
        // Set after the empty list has loaded, so that only the refresh is refused.
        Server.Options.ShouldRefuseCommand = static command => command == "PM.LIST";
        // Raised by hand to make the open list refresh itself.
        Client.Session.UnreadMessagesChanged.Raise(1);
        Wait(0.3);
        // The result of the earlier request is still valid, so the text about the empty list stays
        // and no button for another attempt replaces it.
        Assert.Equal((true, false), (Screen.Find("letters/empty")!.ActiveInTree, Screen.Find("lists/waiting/again")!.ActiveInTree));
    }

    [Fact]
    public void A_conversation_started_from_the_player_search_appears_in_the_list()
    {
        LogInPlayer();
        Open(Door.Inbox);
        Host.Click("new message");
        Host.EnterText("search/name", "havy");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Host.Click("player/choose");
        Wait(0.3);
        Host.EnterText("conversation/words", "chào bạn");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Host.Click("head/back");
        Wait(0.3);
        // Although the conversation was reached through the search, the back button leads to the
        // personal list.
        Assert.Equal("personal", Screen.Find("menu")!.Get<Korval.AccountUi.Frame.SideMenu>().CurrentEntry);
        Assert.Contains("chào bạn", Assert.Single(GetRowTexts(Screen, "letters")));
    }

    [Fact]
    public void Typed_text_goes_to_the_conversation_until_the_inbox_closes()
    {
        LogInPlayer();
        // The open chat box has a text field of its own, which competes with the conversation for
        // typed text.
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Wait(0.5);
        Host.ClickAt(new(1500, 900)); // the lobby
        OpenConversation();
        Host.EnterText("conversation/words", "hai");
        Host.Click("conversation/send");
        Wait(0.3);
        // The field has not been clicked since the send button was pressed, so it must receive
        // typed text without another click.
        Host.Engine.Input.TypeText("ba");
        Wait(0.1);
        Assert.Equal("ba", Screen.Get<TextField>("conversation/words").Text);
        Screen.Get<Korval.AccountUi.Frame.AccountFrame>().Close();
        Wait(1);
        Host.ClickAt(new(1500, 900));
        Host.Engine.Input.TypeText("bốn");
        Wait(0.1);
        // With the inbox closed, the same kind of input reaches the chat again.
        Assert.Equal("bốn", Host.Find("chat/input").Get<TextField>().Text);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_sent_message_is_shown_once_although_the_server_sends_it_back(bool isReplyFirst)
    {
        LogInPlayer();
        OpenConversation();
        Server.OnPlayerCommand("PM.CREATE", (session, _) =>
        {
            if (isReplyFirst)
            {
                session.Reply("PM.CREATE");
            }

            // The server sends the player's own message back as an event. Depending on the test
            // case, it arrives after the reply or while the client is still waiting for the reply.
            session.SendEvent("PM.CREATE", static message => message.WriteLong(BotAccounts.Find("havy")!.Id).WriteAsciiString("maytrang").WriteString("hai"));
            if (!isReplyFirst)
            {
                session.Reply("PM.CREATE");
            }
        });
        // The same text is sent twice on purpose. Dropping repeated texts would hide the echo but
        // also lose the second message, so the expected list has "hai" twice.
        for (int i = 0; i < 2; i++)
        {
            Host.EnterText("conversation/words", "hai");
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }

        Assert.Equal(["một", "hai", "hai"], GetRowTexts(Screen, "conversation/messages"));
    }

    [Fact]
    public void Unread_private_messages_are_counted_until_their_list_is_opened()
    {
        LogInPlayer();
        Server.PrivateMessages.Send(BotAccounts.Find("havy")!, Client.Account!, "một");
        Wait(1.5);
        Open(Door.Inbox);
        Assert.Equal((1, "1"), (Client.Session.unreadPrivateMessages, Screen.Get<Badge>("menu/personal/mark").Text));
        // Opening the personal list is enough to clear the count; no conversation has to be
        // opened.
        Host.Click("menu/personal");
        Wait(0.3);
        Assert.Equal((0, "0"), (Client.Session.unreadPrivateMessages, Screen.Get<Badge>("menu/personal/mark").Text));
    }

    [Fact]
    public void Messages_received_while_offline_are_counted_until_they_are_read()
    {
        LogInPlayer();
        Server.PrivateMessages.Send(BotAccounts.Find("havy")!, Client.Account!, "một");
        Server.PrivateMessages.Send(BotAccounts.Find("giomua")!, Client.Account!, "hai");
        Wait(0.3);
        // With the count reset, the 2 expected below can only come from what the client learns
        // when the inbox opens.
        Client.Session.SetUnreadPrivateMessages(0); // as after a restart of the client
        Open(Door.Inbox);
        Assert.Equal("2", Screen.Get<Badge>("menu/personal/mark").Text);
        Host.Click("menu/general");
        foreach ((int index, string expectedCount) in ((int, string)[])[(0, "2"), (1, "0")]) // opening a conversation marks it as read
        {
            Wait(0.3);
            Host.Click(Screen.Find("letters/content")!.Children[index]);
            Wait(0.3);
            Assert.Equal(expectedCount, Screen.Get<Badge>("menu/personal/mark").Text);
            Host.Click("head/back");
        }
    }

    /// <summary>
    /// The late reply contains one unread message. This must not change the count
    /// if the player has opened the list meanwhile, or if the count is already higher.
    /// </summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 3)]
    public void A_late_reply_does_not_change_the_unread_count(bool opensMessages, int expectedCount)
    {
        LogInPlayer();
        Wait(1.5);
        List<(Session Session, IncomingMessage)> requests = InterceptRequests("PM.LIST");
        // More than the one unread message in the late reply, so a client that simply took over
        // the reply's count would show 1.
        Client.Session.SetUnreadPrivateMessages(3);
        Open(Door.Inbox);
        // The client sends its second request only after this reply. The second one is the request
        // that is answered late.
        requests[0].Session.Reply("PM.LIST", static reply => reply.WriteByte(0).WriteShort(-1).WriteShort(-1));
        Wait(0.1);
        if (opensMessages)
        {
            Host.Click("menu/personal");
        }

        requests[1].Session.Reply("PM.LIST", static reply => reply.WriteList(["một"], static (row, text) => row
            .WriteLong(7).WriteLong(7).WriteAsciiString("havy").WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(0).WriteByte(1)));
        Wait(0.1);
        Assert.Equal(expectedCount, Client.Session.unreadPrivateMessages);
    }

    [Fact]
    public void Two_messages_from_one_sender_are_both_listed()
    {
        // Both rows have the same numbers and the same sender and differ only in their text, so a
        // list that merged rows by sender would show just one.
        Server.OnPlayerCommand("PM.LIST", static (session, _) => session.Reply("PM.LIST", static reply => reply.WriteList((string[])["hai", "một"], static (row, text) => row
            .WriteLong(7).WriteLong(7).WriteAsciiString("havy").WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(1).WriteByte(1))));
        LogInPlayer();
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Assert.Equal(2, GetRowTexts(Screen, "letters").Length);
    }

    [Theory]
    [InlineData("một")]
    [InlineData("hai", "một")]
    public void A_message_that_arrives_while_the_conversation_loads_is_shown_once(params string[] page)
    {
        LogInPlayer();
        Account friend = BotAccounts.Find("havy")!;
        Server.PrivateMessages.Send(friend, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        // Set after the list has loaded, so that requests[0] is the request for the conversation.
        List<(Session Session, IncomingMessage)> requests = InterceptRequests("PM.LIST");
        Host.Click("letters/letter");
        Wait(0.1);
        Server.PrivateMessages.Send(friend, Client.Account!, "hai");
        Wait(0.1);
        // The page has the latest message first, while the conversation shows the oldest first.
        // With only "một" in the page, "hai" must be kept from its event. With both in the page,
        // the event must not add "hai" again.
        requests[0].Session.Reply("PM.LIST", reply => reply.WriteList(page, static (row, text) => row.WriteLong(0).WriteAsciiString("havy").WriteString(text)));
        Wait(0.3);
        Assert.Equal(["một", "hai"], GetRowTexts(Screen, "conversation/messages"));
    }

    [Fact]
    public void A_conversation_can_be_loaded_again_after_a_refusal()
    {
        LogInPlayer();
        Server.PrivateMessages.Send(BotAccounts.Find("havy")!, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        // The list has loaded by now, so the refusal hits only the loading of the conversation. It
        // is lifted before the next attempt.
        Server.Options.ShouldRefuseCommand = static command => command == "PM.LIST";
        Host.Click("letters/letter");
        Wait(0.3);
        Server.Options.ShouldRefuseCommand = null;
        Host.Click("conversation/again");
        Wait(0.3);
        Assert.Equal(["một"], GetRowTexts(Screen, "conversation/messages"));
    }

    [Fact]
    public void The_previous_search_results_stay_visible_after_a_refused_search()
    {
        List<string> requests = [];
        Server.OnPlayerCommand("FRIEND.LIST", (session, request) =>
        {
            // Skips the byte in front of the name, because the fields of a request have to be read
            // in order.
            request.ReadByte();
            (string name, int page) = (request.ReadString(), request.ReadShort());
            // Recorded before the refusal below, so that refused searches are counted, too.
            requests.Add($"{name} {page}");
            if (name == "b")
            {
                throw new RefusedException("Đang bận.");
            }

            // The only player found is named after the search, such as "a1" for page 1 of "a", so
            // a row shows which request it came from.
            session.Reply("FRIEND.LIST", reply => reply
                .WriteList([name + page], static (row, nick) => row.WriteLong(7).WriteAsciiString(nick).WriteByte(0).WriteShort(1).WriteAsciiString("").WriteLong(0).WriteLong(0).WriteByte(2))
                .WriteShort(page - 1).WriteShort(page + 1));
        });
        LogInPlayer();
        Open(Door.Inbox);
        Host.Click("new message");
        Search("b");
        Host.EnterText("search/name", "a");
        Host.Click("search/waiting/again"); // searches for the text that the field contains now
        Wait(0.3);
        // "a" succeeds and "b" is refused, yet "a1" must be the only row both times.
        foreach (string name in (string[])["a", "b"])
        {
            Search(name);
            Assert.StartsWith("a1", Assert.Single(GetRowTexts(Screen, "players")), StringComparison.Ordinal);
        }

        Host.Click("search/pager/next");
        Wait(0.3);
        // The last request is "a 2" although the field contains "b": the page buttons continue the
        // search whose results are visible, not the refused one.
        Assert.Equal(["b 1", "a 1", "a 1", "b 1", "a 2"], requests);

        // This handler never replies, so the search button has to stay in its waiting state.
        Server.OnPlayerCommand("FRIEND.LIST", static (_, _) => { });
        Host.Click("search/search");
        Assert.True(Screen.Get<Button>("search/search").Waiting);

        void Search(string name)
        {
            Host.EnterText("search/name", name);
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }
    }

    [Fact]
    public void A_refused_message_stays_in_the_input_field()
    {
        LogInPlayer();
        OpenConversation();
        Server.Options.ShouldRefuseCommand = static command => command == "PM.CREATE";
        Host.EnterText("conversation/words", "hai");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        // The player can send the text again without retyping it, and the button no longer waits.
        Assert.Equal("hai", Screen.Get<TextField>("conversation/words").Text);
        Assert.False(Screen.Get<Button>("conversation/send").Waiting);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(0)]
    public void The_page_buttons_cover_none_of_the_found_players(int nextPage)
    {
        Server.OnPlayerCommand("FRIEND.LIST", (session, _) => session.Reply("FRIEND.LIST", reply => reply
            .WriteList([.. Enumerable.Range(1, 12)], static (row, i) => row
                .WriteLong(i).WriteAsciiString($"nguoi{i}").WriteByte(0).WriteShort(i).WriteAsciiString("").WriteLong(0).WriteLong(0).WriteByte(2))
            .WriteShort(0).WriteShort(nextPage)));
        LogInPlayer();
        Open(Door.Inbox);
        Host.Click("new message");
        Host.EnterText("search/name", "nguoi");
        Host.PressKey(Key.Enter);
        Wait(0.5);
        Assert.Equal(12, GetRowTexts(Screen, "players").Length);
        Node players = Screen.Find("players")!, pager = Screen.Find("search/pager")!;
        // With a next page, the list must end where the page buttons begin. Without one, the
        // buttons are hidden and the list also uses their space.
        Assert.Equal((nextPage > 0, nextPage == 0), (pager.Active, players.Box.Y + players.Height > pager.Box.Y));
    }

    [Fact]
    public void A_new_message_does_not_move_the_text_that_is_being_read()
    {
        LogInPlayer();
        for (int i = 1; i <= 8; i++)
        {
            // Sixty repetitions make each message long enough for the list to scroll.
            Server.SystemMessages.Send(Client.Account!, string.Join(' ', Enumerable.Repeat($"tin {i}", 60)));
            Wait(0.1);
        }

        Open(Door.Inbox);
        ScrollView view = Screen.Find("news")!.FindUpwards<ScrollView>()!;
        view.Offset = 250;
        Node visibleRow = Screen.Find("news")!.Find("content")!.Children[2];
        // Measured on the canvas, because within the list the row moves down when a new message is
        // put in front of it. The scroll offset has to make up for that.
        float positionBefore = visibleRow.ToCanvasPoint(default).Y;
        Server.SystemMessages.Send(Client.Account!, "tin mới");
        Wait(0.5);
        Assert.Contains("tin mới", GetRowTexts(Screen, "news")[0]);
        Assert.Equal(positionBefore, visibleRow.ToCanvasPoint(default).Y, 0.5f);
    }

    [Theory]
    [InlineData(6)]
    [InlineData(12)]
    public void System_messages_have_pages_and_clickable_links(int pageLength)
    {
        // Set before the login, so that it already applies to the first page.
        Server.Options.PageLength = pageLength;
        LogInPlayer();
        // Together with the welcome message there are pageLength + 3 messages. With a page length
        // of 6, that is 9: six on the first page and three on the second.
        for (int i = 1; i <= pageLength + 2; i++)
        {
            Server.SystemMessages.Send(Client.Account!, $"tin {i}, xem www.korval.example.");
        }

        Open(Door.Inbox);
        Assert.Equal(pageLength, GetRowTexts(Screen, "news").Length);
        Host.Click("pager/next");
        Wait(0.3);
        Assert.Equal(3, GetRowTexts(Screen, "news").Length); // includes the welcome message
        Node text = Screen.Find("news/text")!;
        Host.ClickAt(text.ToCanvasPoint(new(text.Get<Label>().PreferredWidth - 20, 10))); // the text ends with the link
        Assert.Equal("https://www.korval.example", Host.Engine.Get<Browser>().LastOpenedAddress);
        // Showing the messages is enough to mark them as read on the server.
        Assert.Equal(0, Server.SystemMessages.GetUnreadCount(Client.Account!));
    }
}
