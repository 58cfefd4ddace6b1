using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class InboxTests : AccountFixture
{
    /// <summary>Of a friend who has written "một".</summary>
    private void OpenLetter()
    {
        Server.PrivateMessages.Write(BotAccounts.Find("havy")!, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Host.Click("letters/letter");
        Wait(0.3);
    }

    [Fact]
    public void A_list_that_is_chosen_before_the_answer_shows_its_own_letters()
    {
        List<(Session Session, IncomingMessage Request)> asked = Hold("PM.LIST");
        Join();
        Wait(1.5); // he has heard of his unread letters
        Open(Door.Inbox);
        Host.Click("menu/subscriptions");
        Host.Click("menu/general");
        Wait(0.1);
        Assert.Single(asked); // one after the other, and none that is not wanted any more
        asked[0].Session.Reply("PM.LIST", static reply => reply.WriteByte(0).WriteShort(-1).WriteShort(-1));
        Wait(0.1);
        Host.Click("menu/personal");
        Answer(asked[1], "chung");
        Answer(asked[2], "riêng");
        Assert.Equal([4, 2, 0], asked.Select(static question => question.Request.ReadByte()));
        Assert.Contains("riêng", Assert.Single(Rows(Screen, "letters")));

        void Answer((Session Session, IncomingMessage) question, string text)
        {
            question.Session.Reply("PM.LIST", reply => reply.WriteList([text], static (row, text) => row
                .WriteLong(long.MaxValue).WriteLong(7).WriteAsciiString("havy").WriteShort(-3).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(1).WriteByte(1)));
            Wait(0.1);
        }
    }

    [Fact]
    public void A_letter_that_arrives_during_a_conversation_is_shown_also_while_one_is_sent()
    {
        Join();
        Account friend = BotAccounts.Find("havy")!;
        Server.PrivateMessages.Write(friend, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Host.Click("letters/letter");
        Wait(0.3);
        List<(Session Session, IncomingMessage)> sent = Hold("PM.CREATE");
        Host.Type("conversation/words", "ba");
        Host.PressKey(Key.Enter);
        Host.Engine.Input.Type("bốn");
        Server.PrivateMessages.Write(friend, Client.Account!, "hai");
        Wait(0.1);
        sent.Single().Session.Reply("PM.CREATE");
        Wait(0.3);
        Assert.Equal(["một", "hai", "ba"], Rows(Screen, "conversation/messages"));
        Assert.Equal("bốn", Screen.Get<TextField>("conversation/words").Text);
        Host.Click("head/back");
        Wait(0.3);
        Assert.Equal("general", Screen.Find("menu")!.Get<Korval.AccountUi.Frame.SideMenu>().CurrentEntry);
        Host.Click("letters/letter");
        Host.Click("menu/general"); // its entry leads back as well
        Wait(0.3);
        Host.Click("letters/letter");
        Host.PressKey(Key.Escape);
        Assert.Equal("system", Screen.Find("menu")!.Get<Korval.AccountUi.Frame.SideMenu>().CurrentEntry);
    }

    [Fact]
    public void A_begun_letter_waits_for_its_friend_but_what_has_been_sent_does_not_come_back()
    {
        Join();
        OpenLetter();
        Host.Type("conversation/words", "hai");
        Host.PressKey(Key.Escape);
        Server.PrivateMessages.Write(BotAccounts.Find("giomua")!, Client.Account!, "chào");
        Screen.Get<Korval.AccountUi.Frame.AccountFrame>().Close();
        Wait(1);
        Open(Door.Inbox);
        Assert.Equal("", OpenFirst("giomua"));
        Assert.Equal("hai", OpenFirst("havy"));

        Hold("PM.CREATE");
        Host.PressKey(Key.Enter);
        Host.Engine.Input.Type(" ba");
        Wait(0.1);
        Assert.Equal("hai ba", Screen.Get<TextField>("conversation/words").Text);
        Assert.Equal(" ba", OpenFirst("havy"));
        Host.PressKey(Key.Enter); // it would go after the first one
        Wait(0.1);
        Assert.Equal(" ba", OpenFirst("havy"));

        string OpenFirst(string name)
        {
            Host.Click("menu/general");
            Wait(0.3);
            Host.Click(Screen.Find("letters")!.FindAll<Label>().First(label => label.PlainText == name).Node.FindUpwards<Button>()!.Node);
            Wait(0.3);
            return Screen.Get<TextField>("conversation/words").Text;
        }
    }

    [Fact]
    public void An_empty_list_that_is_not_read_again_stays_as_it_was()
    {
        Join();
        Open(Door.Inbox);
        Host.Click("menu/personal");
        Wait(0.3);
        Server.Options.ShouldRefuse = static command => command == "PM.LIST";
        Client.Session.UnreadChanged.Raise(1);
        Wait(0.3);
        Assert.Equal((true, false), (Screen.Find("letters/empty")!.ActiveInTree, Screen.Find("lists/waiting/again")!.ActiveInTree));
    }

    [Fact]
    public void After_writing_to_somebody_found_the_player_sees_that_letter_among_his_own()
    {
        Join();
        Open(Door.Inbox);
        Host.Click("new message");
        Host.Type("search/name", "havy");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Host.Click("player/choose");
        Wait(0.3);
        Host.Type("conversation/words", "chào bạn");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Host.Click("head/back");
        Wait(0.3);
        Assert.Equal("personal", Screen.Find("menu")!.Get<Korval.AccountUi.Frame.SideMenu>().CurrentEntry);
        Assert.Contains("chào bạn", Assert.Single(Rows(Screen, "letters")));
    }

    [Fact]
    public void Who_sends_with_the_mouse_writes_on_and_the_chat_hears_him_again_afterwards()
    {
        Join();
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Wait(0.5);
        Host.ClickAt(new(1500, 900)); // the lobby
        OpenLetter();
        Host.Type("conversation/words", "hai");
        Host.Click("conversation/send");
        Wait(0.3);
        Host.Engine.Input.Type("ba");
        Wait(0.1);
        Assert.Equal("ba", Screen.Get<TextField>("conversation/words").Text);
        Screen.Get<Korval.AccountUi.Frame.AccountFrame>().Close();
        Wait(1);
        Host.ClickAt(new(1500, 900));
        Host.Engine.Input.Type("bốn");
        Wait(0.1);
        Assert.Equal("bốn", Host.Find("chat/input").Get<TextField>().Text);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Own_words_that_the_server_sends_back_are_shown_once(bool answersFirst)
    {
        Join();
        OpenLetter();
        Server.OnPlayerCommand("PM.CREATE", (session, _) =>
        {
            if (answersFirst)
            {
                session.Reply("PM.CREATE");
            }

            session.Push("PM.CREATE", static note => note.WriteLong(BotAccounts.Find("havy")!.Id).WriteAsciiString("maytrang").WriteString("hai"));
            if (!answersFirst)
            {
                session.Reply("PM.CREATE");
            }
        });
        for (int i = 0; i < 2; i++)
        {
            Host.Type("conversation/words", "hai");
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }

        Assert.Equal(["một", "hai", "hai"], Rows(Screen, "conversation/messages"));
    }

    [Fact]
    public void Private_letters_stay_marked_until_their_list_has_been_opened()
    {
        Join();
        Server.PrivateMessages.Write(BotAccounts.Find("havy")!, Client.Account!, "một");
        Wait(1.5);
        Open(Door.Inbox);
        Assert.Equal((1, "1"), (Client.Session.unreadPrivateMessages, Screen.Get<Badge>("menu/personal/mark").Text));
        Host.Click("menu/personal");
        Wait(0.3);
        Assert.Equal((0, "0"), (Client.Session.unreadPrivateMessages, Screen.Get<Badge>("menu/personal/mark").Text));
    }

    [Fact]
    public void Letters_that_came_while_he_was_away_are_marked_until_he_has_read_them()
    {
        Join();
        Server.PrivateMessages.Write(BotAccounts.Find("havy")!, Client.Account!, "một");
        Server.PrivateMessages.Write(BotAccounts.Find("giomua")!, Client.Account!, "hai");
        Wait(0.3);
        Client.Session.unreadPrivateMessages = 0; // as after a new start
        Open(Door.Inbox);
        Assert.Equal("2", Screen.Get<Badge>("menu/personal/mark").Text);
        Host.Click("menu/general");
        foreach ((int letter, string marked) in ((int, string)[])[(0, "2"), (1, "0")]) // until none is unread
        {
            Wait(0.3);
            Host.Click(Screen.Find("letters/content")!.Children[letter]);
            Wait(0.3);
            Assert.Equal(marked, Screen.Get<Badge>("menu/personal/mark").Text);
            Host.Click("head/back");
        }
    }

    /// <summary>An answer on its way does not mark what he has before him, and one that tells less takes nothing away.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 3)]
    public void Unread_letters_are_marked_anew_only_where_he_has_not_seen_them(bool opensThem, int marked)
    {
        Join();
        Wait(1.5);
        List<(Session Session, IncomingMessage)> asked = Hold("PM.LIST");
        Client.Session.unreadPrivateMessages = 3;
        Open(Door.Inbox);
        asked[0].Session.Reply("PM.LIST", static reply => reply.WriteByte(0).WriteShort(-1).WriteShort(-1));
        Wait(0.1);
        if (opensThem)
        {
            Host.Click("menu/personal");
        }

        asked[1].Session.Reply("PM.LIST", static reply => reply.WriteList(["một"], static (row, text) => row
            .WriteLong(7).WriteLong(7).WriteAsciiString("havy").WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(0).WriteByte(1)));
        Wait(0.1);
        Assert.Equal(marked, Client.Session.unreadPrivateMessages);
    }

    [Fact]
    public void Two_letters_of_one_sender_are_two_letters()
    {
        Server.OnPlayerCommand("PM.LIST", static (session, _) => session.Reply("PM.LIST", static reply => reply.WriteList((string[])["hai", "một"], static (row, text) => row
            .WriteLong(7).WriteLong(7).WriteAsciiString("havy").WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(1).WriteByte(1))));
        Join();
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Assert.Equal(2, Rows(Screen, "letters").Length);
    }

    [Theory]
    [InlineData("một")]
    [InlineData("hai", "một")]
    public void A_letter_that_arrives_while_the_conversation_loads_is_shown_once(params string[] page)
    {
        Join();
        Account friend = BotAccounts.Find("havy")!;
        Server.PrivateMessages.Write(friend, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        List<(Session Session, IncomingMessage)> asked = Hold("PM.LIST");
        Host.Click("letters/letter");
        Wait(0.1);
        Server.PrivateMessages.Write(friend, Client.Account!, "hai");
        Wait(0.1);
        asked[0].Session.Reply("PM.LIST", reply => reply.WriteList(page, static (row, text) => row.WriteLong(0).WriteAsciiString("havy").WriteString(text)));
        Wait(0.3);
        Assert.Equal(["một", "hai"], Rows(Screen, "conversation/messages"));
    }

    [Fact]
    public void A_conversation_that_was_refused_can_be_asked_for_again()
    {
        Join();
        Server.PrivateMessages.Write(BotAccounts.Find("havy")!, Client.Account!, "một");
        Open(Door.Inbox);
        Host.Click("menu/general");
        Wait(0.3);
        Server.Options.ShouldRefuse = static command => command == "PM.LIST";
        Host.Click("letters/letter");
        Wait(0.3);
        Server.Options.ShouldRefuse = null;
        Host.Click("conversation/again");
        Wait(0.3);
        Assert.Equal(["một"], Rows(Screen, "conversation/messages"));
    }

    [Fact]
    public void After_a_refused_search_the_pages_of_the_players_who_are_seen_go_on()
    {
        List<string> asked = [];
        Server.OnPlayerCommand("FRIEND.LIST", (session, request) =>
        {
            request.ReadByte();
            (string name, int page) = (request.ReadString(), request.ReadShort());
            asked.Add($"{name} {page}");
            if (name == "b")
            {
                throw new RefusedException("Đang bận.");
            }

            session.Reply("FRIEND.LIST", reply => reply
                .WriteList([name + page], static (row, nick) => row.WriteLong(7).WriteAsciiString(nick).WriteByte(0).WriteShort(1).WriteAsciiString("").WriteLong(0).WriteLong(0).WriteByte(2))
                .WriteShort(page - 1).WriteShort(page + 1));
        });
        Join();
        Open(Door.Inbox);
        Host.Click("new message");
        Search("b");
        Host.Type("search/name", "a");
        Host.Click("search/waiting/again"); // what he has typed meanwhile
        Wait(0.3);
        foreach (string name in (string[])["a", "b"])
        {
            Search(name);
            Assert.StartsWith("a1", Assert.Single(Rows(Screen, "players")), StringComparison.Ordinal);
        }

        Host.Click("search/pager/next");
        Wait(0.3);
        Assert.Equal(["b 1", "a 1", "a 1", "b 1", "a 2"], asked);

        void Search(string name)
        {
            Host.Type("search/name", name);
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }
    }

    [Fact]
    public void A_refused_message_stays_to_be_sent_again()
    {
        Join();
        OpenLetter();
        Server.Options.ShouldRefuse = static command => command == "PM.CREATE";
        Host.Type("conversation/words", "hai");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Assert.Equal("hai", Screen.Get<TextField>("conversation/words").Text);
        Assert.False(Screen.Get<Button>("conversation/send").Waiting);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(0)]
    public void Twelve_found_players_are_all_listed_clear_of_the_pager(int next)
    {
        Server.OnPlayerCommand("FRIEND.LIST", (session, _) => session.Reply("FRIEND.LIST", reply => reply
            .WriteList([.. Enumerable.Range(1, 12)], static (row, i) => row
                .WriteLong(i).WriteAsciiString($"nguoi{i}").WriteByte(0).WriteShort(i).WriteAsciiString("").WriteLong(0).WriteLong(0).WriteByte(2))
            .WriteShort(0).WriteShort(next)));
        Join();
        Open(Door.Inbox);
        Host.Click("new message");
        Host.Type("search/name", "nguoi");
        Host.PressKey(Key.Enter);
        Wait(0.5);
        Assert.Equal(12, Rows(Screen, "players").Length);
        Node players = Screen.Find("players")!, pager = Screen.Find("search/pager")!;
        Assert.Equal((next > 0, next == 0), (pager.Active, players.Box.Y + players.Height > pager.Box.Y));
    }

    [Fact]
    public void Who_reads_further_down_stays_there_when_something_new_arrives()
    {
        Join();
        for (int i = 1; i <= 8; i++)
        {
            Server.HouseMail.Write(Client.Account!, string.Join(' ', Enumerable.Repeat($"tin {i}", 60)));
            Wait(0.1);
        }

        Open(Door.Inbox);
        ScrollView view = Screen.Find("news")!.FindUpwards<ScrollView>()!;
        view.Offset = 250;
        Node read = Screen.Find("news")!.Find("content")!.Children[2];
        float before = read.ToCanvasPoint(default).Y;
        Server.HouseMail.Write(Client.Account!, "tin mới");
        Wait(0.5);
        Assert.Contains("tin mới", Rows(Screen, "news")[0]);
        Assert.Equal(before, read.ToCanvasPoint(default).Y, 0.5f);
    }

    [Theory]
    [InlineData(6)]
    [InlineData(12)]
    public void News_of_the_house_come_in_pages_with_links(int length)
    {
        Server.Options.PageLength = length;
        Join();
        for (int i = 1; i <= length + 2; i++)
        {
            Server.HouseMail.Write(Client.Account!, $"tin {i}, xem www.korval.example.");
        }

        Open(Door.Inbox);
        Assert.Equal(length, Rows(Screen, "news").Length);
        Host.Click("pager/next");
        Wait(0.3);
        Assert.Equal(3, Rows(Screen, "news").Length); // the welcome too
        Label text = Screen.Get<Label>("news/text");
        text.LinkPressed!("www.korval.example");
        Assert.Equal("https://www.korval.example", Host.Engine.Get<Browser>().LastOpened);
        Assert.Equal(0, Server.HouseMail.GetUnreadCount(Client.Account!));
    }
}
