using Korval.Boot.Chat;
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Chat;

public sealed class ChatTests : IDisposable
{
    private const string TablePath = "Lobby.1.0.7";
    private static readonly Account haVy = BotAccounts.Find("havy")!, gioMua = BotAccounts.Find("giomua")!;
    private readonly TestClient client = new();
    private readonly Ear ear = new();
    private int unread;

    public void Dispose() => client.Dispose();

    private sealed class Ear : Component;

    private TestHost Host => client.Host;
    private PracticeServer Server => client.Server;
    private IChat Chat => Host.Engine.Get<IChat>();

    private void Start()
    {
        ChatScreens.Add(Host.Engine);
        client.LogIn();
        Host.Show(new("ear", Box.FillParent, ear));
        ear.Listen("PM.UNREAD", note => unread = note.ReadInt() - Server.HouseMail.GetUnreadCount(client.Account!)); // of players
    }

    private SpokenTable EnterTable(string path = TablePath)
    {
        client.Session.table = new(BlankGames.Of("1"));
        client.Link!.Session!.Path = path;
        SpokenTable table = new();
        Host.Show(new("card table", Box.FillParent, table));
        return table;
    }

    private void Open(int channel)
    {
        Chat.openChatBox(channel);
        Host.Advance(0.5);
    }

    /// <summary>What stands in a list of the box, from top to bottom.</summary>
    private List<string> Lines(string page) => [.. Host.Find($"{page}/scroll").FindAll<Label>().Select(label => label.Text)];

    private void Say(string text)
    {
        Host.Type("input", text);
        Host.PressKey(Key.Enter);
        Host.Advance(0.1);
    }

    private string Typed => Host.Find("input").Get<TextField>().Text;

    private void Press(string text) => Host.Click(Host.Root.FindAll<Label>().First(label => label.Text == text).Node.FindUpwards<Button>()!.Node);

    [Fact]
    public void What_is_said_to_all_stands_everywhere_as_it_was_typed()
    {
        Start();
        List<string> ticker = [], heard = [];
        SpokenTable table = EnterTable();
        Chat.ChatTickerChanged.Listen(ear.UntilDestroyed, lines => ticker = [.. lines]);
        Chat.GeneralMessageReceived.Listen(ear.UntilDestroyed, message => heard.Add(message.Text));
        Chat.loadChatData(ChatChannel.General, fresh: true);
        Host.Advance(0.1);
        Assert.Equal(3, ticker.Count);

        Open(ChatChannel.General);
        Say("<color=red>bài</color> đẹp <3");
        const string Line = "maytrang: <color=red>bài</color> đẹp <3";
        Assert.Equal("", Typed);
        Assert.Equal(Line, Lines("general")[^1]);
        Assert.Equal("<color=red>bài</color> đẹp <3", Assert.Single(heard));
        Assert.Equal(Line, ticker[^1]);
        Assert.Empty(table.Said);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("CHAT.MSG")]
    [InlineData("BROADCAST")]
    public void What_is_said_to_all_is_heard_once_whatever_the_server_leaves_out(string? unsaid)
    {
        Start();
        Server.Options.SuppressedChatEvent = unsaid;
        List<string> heard = [];
        Chat.GeneralMessageReceived.Listen(ear.UntilDestroyed, message => heard.Add(message.Text));
        Open(ChatChannel.General);
        Server.Chat.Say(haVy, "ok");
        Server.Chat.Say(haVy, "ok");
        Server.Chat.Say(gioMua, "ok");
        Host.Advance(0.1);
        Assert.Equal(["havy: ok", "havy: ok", "giomua: ok"], Lines("general")[^3..]);
        Assert.NotEqual("havy: ok", Lines("general")[^4]);
        Assert.Equal(["ok", "ok", "ok"], heard);
    }

    [Theory]
    [InlineData(ChatChannel.General, "CHAT.SEND")]
    [InlineData(ChatChannel.Table, "BROADCAST")]
    [InlineData(ChatChannel.Private, "PM.CREATE")]
    public void A_refused_line_comes_back_to_its_own_tab(int channel, string command)
    {
        Start();
        EnterTable();
        Server.PrivateMessages.Write(haVy, client.Account!, "chào");
        Open(channel);
        Server.On(command, (session, _) => Server.Clock.After(1, () => session.Refuse(command, "Bạn nhắn nhanh quá")));
        Say("chờ mình với");
        Assert.Equal("", Typed);

        Press(channel == ChatChannel.General ? "Bàn" : "Chung");
        Host.Advance(1.5);
        Assert.Equal("", Typed);
        Assert.Equal(["Bạn nhắn nhanh quá"], client.Panels.Said);
        Host.Find("tabs").Get<Tabs>().SelectedIndex = channel switch { ChatChannel.General => 0, ChatChannel.Private => 1, _ => 2 };
        Host.Advance(0.1);
        Assert.Equal("chờ mình với", Typed);
    }

    [Fact]
    public void A_cut_link_is_told_once_and_keeps_what_was_typed()
    {
        Start();
        Open(ChatChannel.General);
        Server.On("CHAT.SEND", static (_, _) => { });
        Server.On("CHAT.SUBS", static (_, _) => { });
        Say("có ai không");
        Press("Riêng");
        Chat.loadChatData(ChatChannel.Table, fresh: true);
        Press("Chung");
        client.Cut();
        Host.Advance(1);
        Assert.Equal("có ai không", Typed);
        Assert.Equal(["disconnected"], client.Panels.Said);
    }

    [Fact]
    public void A_full_chat_shows_the_next_line_and_older_ones_load_at_the_top()
    {
        Start();
        for (int i = 0; i < 110; i++)
        {
            Server.Chat.Say(haVy, $"dòng {i}");
        }

        Open(ChatChannel.General);
        Assert.Equal((80, "havy: dòng 30"), (Lines("general").Count, Lines("general")[0]));

        ScrollView view = Host.Find("general/scroll").Get<ScrollView>();
        view.Offset = 150;
        Host.Engine.Input.Wheel(new(300, 500), 1);
        Host.Advance(0.3);
        Assert.Equal(80, Lines("general").Count);
        Host.Engine.Input.Wheel(new(300, 500), 1);
        Host.Advance(0.3);
        List<string> lines = Lines("general");
        Assert.Equal(Enumerable.Range(10, 100).Select(i => $"havy: dòng {i}"), lines);
        Assert.Equal(20 * 50, view.Offset, 5.0); // the lines that were read have not moved

        Server.Chat.Say(gioMua, "dòng mới");
        Host.Advance(0.1);
        Assert.Equal((100, "havy: dòng 11", "giomua: dòng mới"), (Lines("general").Count, Lines("general")[0], Lines("general")[^1]));
        Assert.Equal(19 * 50, view.Offset, 5.0);
    }

    [Fact]
    public void The_table_hears_its_players_though_no_chat_was_ever_opened()
    {
        Start();
        SpokenTable table = EnterTable();
        Server.Chat.SayAtTable(TablePath, haVy, "Xin chào");
        Server.Chat.SayAtTable(TablePath, haVy, ":cool:", ":cool:");
        Server.Chat.SayAtTable(TablePath, haVy, "dance", "dance"); // no such picture
        Server.Chat.SayAtTable(TablePath, haVy, "cool"); // typed
        Server.Chat.SayAtTable("Lobby.1.0.8", haVy, "Nhầm bàn");
        Host.Advance(0.1);
        Assert.Equal(["havy: Xin chào", "havy: [emoticons/cool]", "havy: cool"], table.Said);

        Open(ChatChannel.Table);
        Assert.Equal(["havy: Xin chào", "havy:", "havy: dance", "havy: cool"], Lines("table"));
        Press("Cứ từ từ");
        Host.Advance(0.5);
        Assert.Null(Host.Find("chat").FindAll<Popup>().FirstOrDefault());
        Open(ChatChannel.Table);
        Host.Click("open emoticons");
        Host.Advance(0.3);
        Host.Click("emoticons/sleepy");
        Host.Advance(0.5);
        Assert.Equal(["maytrang: Cứ từ từ", "maytrang: [emoticons/sleepy]"], table.Said[^2..]);

        table.Node.Destroy();
        EnterTable("Lobby.1.0.9");
        Open(ChatChannel.Table);
        Assert.Empty(Lines("table"));
    }

    [Fact]
    public void Equal_private_lines_are_kept_where_two_pages_meet()
    {
        Start();
        for (int i = 0; i < 20; i++)
        {
            Server.PrivateMessages.Write(haVy, client.Account!, "ok");
        }

        Open(ChatChannel.Private);
        Assert.Equal(15, Lines("messages").Count);
        Host.Find("messages/scroll").Get<ScrollView>().Offset = 1;
        Host.Engine.Input.Wheel(new(450, 500), 1);
        Host.Advance(0.3);
        Assert.Equal(20, Lines("messages").Count);
    }

    [Fact]
    public void Without_a_partner_there_is_no_field_that_writes_to_nobody()
    {
        Start();
        Open(ChatChannel.Private);
        Assert.False(Host.Find("input").Active);
        Server.PrivateMessages.Write(haVy, client.Account!, "chào");
        Host.Advance(0.2);
        Say("chào bạn");
        Assert.Equal(["havy: chào", "maytrang: chào bạn"], Lines("messages"));
    }

    [Fact]
    public void Private_messages_go_to_and_fro_and_mark_who_has_written()
    {
        Start();
        Server.PrivateMessages.Write(haVy, client.Account!, "tối nay chơi không?");
        Server.PrivateMessages.Write(gioMua, client.Account!, "<b>ok</b> 1 < 2");
        Host.Advance(0.1);
        Assert.Equal(2, unread);

        Open(ChatChannel.Private);
        Assert.Equal(["giomua: ok 1 < 2"], Lines("messages"));
        Assert.Equal(1, unread);
        Press("havy");
        Host.Advance(0.1);
        Say("chào bạn");
        Assert.Equal(["havy: tối nay chơi không?", "maytrang: chào bạn"], Lines("messages"));

        Server.PrivateMessages.Write(gioMua, client.Account!, "bạn đâu rồi");
        Host.Advance(0.1);
        Assert.Equal(2, Lines("messages").Count);
        Assert.Equal(1, unread);
        Host.Until(() => Lines("messages").Count == 3, what: "an answer"); // havy is there and writes back
        Host.Advance(0.1);
        Assert.Equal(1, unread);

        Host.Type("input", "chỉ nói với havy");
        Press("giomua");
        Assert.Equal("", Typed);
        Press("havy");
        Host.Advance(0.1);
        Assert.Equal("chỉ nói với havy", Typed);
        Assert.Equal(3, Lines("messages").Count);
        Assert.Equal(0, unread);
    }

    /// <summary>The list holds one, so that whoever writes pushes the friend before off it.</summary>
    [Fact]
    public void A_begun_private_line_waits_for_its_friend_and_without_one_the_latest_letter_opens()
    {
        const int Conversation = 3;
        string latest = "havy";
        List<string> sent = [];
        List<Action> held = [];
        Server.OnPlayerCommand("PM.LIST", (session, request) =>
        {
            string[] listed = [latest];
            bool isList = request.ReadByte() != Conversation;
            held.Add(() => session.Reply("PM.LIST", reply => reply.WriteList(isList ? listed : [], static (row, name) => row
                .WriteLong(7).WriteLong(BotAccounts.Find(name)!.Id).WriteAsciiString(name).WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString("ok").WriteByte(1).WriteByte(1))));
        });
        Server.OnPlayerCommand("PM.CREATE", (session, request) =>
        {
            sent.Add($"{request.ReadAsciiString()}: {request.ReadString()}");
            session.Reply("PM.CREATE");
        });
        Start();
        Open(ChatChannel.Private);
        Answer();
        Host.Type("input", "tối nay ");
        Press("Chung");
        Write("giomua");
        Press("Riêng");
        Answer();
        Write("giomua");
        Answer();
        Host.Engine.Input.Type("chơi nhé");
        Host.PressKey(Key.Enter);
        Host.Advance(0.1);

        Press("Chung");
        Press("Riêng");
        Assert.Empty(Lines("messages"));
        Host.Engine.Input.Type("chào ");
        Host.PressKey(Key.Enter); // to whom, is still on its way
        Answer();
        Host.Engine.Input.Type("bạn");
        Host.PressKey(Key.Enter);
        Host.Advance(0.1);
        Assert.Equal(["havy: tối nay chơi nhé", "giomua: chào bạn"], sent);

        void Write(string name)
        {
            latest = name;
            client.Link!.Session!.Push("PM.CREATE", note => note.WriteLong(BotAccounts.Find(name)!.Id).WriteAsciiString(name).WriteString("ok"));
            Host.Advance(0.1);
        }

        void Answer()
        {
            for (int i = 0; i < 5; i++)
            {
                held.ForEach(static answer => answer());
                held.Clear();
                Host.Advance(0.1);
            }
        }
    }

    [Theory]
    [InlineData("một")]
    [InlineData("hai", "một")]
    [InlineData("hai", "hai", "một")]
    public void Private_lines_that_come_while_their_conversation_loads_are_shown_once(params string[] page)
    {
        const int Conversation = 3;
        bool isSaid = false;
        Server.OnPlayerCommand("PM.LIST", (session, request) =>
        {
            if (request.ReadByte() == Conversation)
            {
                if (!isSaid)
                {
                    isSaid = true;
                    session.Push("PM.CREATE", static note => note.WriteLong(7).WriteAsciiString("havy").WriteString("hai"));
                    session.Push("PM.CREATE", static note => note.WriteLong(7).WriteAsciiString("havy").WriteString("hai"));
                }

                session.Reply("PM.LIST", reply => reply.WriteList(page, static (row, text) => row.WriteLong(0).WriteAsciiString("havy").WriteString(text)));
            }
            else
            {
                session.Reply("PM.LIST", static reply => reply.WriteList(["một"], static (row, text) => row
                    .WriteLong(7).WriteLong(7).WriteAsciiString("havy").WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(1).WriteByte(1)));
            }
        });
        Start();
        Open(ChatChannel.Private);
        Assert.Equal(["havy: một", "havy: hai", "havy: hai"], Lines("messages"));
    }

    [Fact]
    public void The_way_to_a_new_private_message_is_marked_until_it_has_been_seen()
    {
        Start();
        Open(ChatChannel.General);
        string Mark() => Host.Find("window/news").Get<Badge>().Text;
        Assert.Equal("0", Mark()); // though the house has written
        Server.PrivateMessages.Write(haVy, client.Account!, "tối nay chơi không?");
        Host.Advance(0.1);
        Assert.Equal(("1", 1), (Mark(), client.Session.unreadPrivateMessages));

        Press("Riêng");
        Server.PrivateMessages.Write(haVy, client.Account!, "đâu rồi?");
        Host.Advance(0.1);
        Assert.Equal(("0", 0), (Mark(), client.Session.unreadPrivateMessages));
    }

    [Fact]
    public void Odd_news_cost_only_themselves()
    {
        Host.OddFrames = true;
        Start();
        SpokenTable table = EnterTable();
        Open(ChatChannel.Table);
        Session server = client.Link!.Session!;
        server.Push("BROADCAST", note => note.WriteAsciiString("havy").WriteString("ngắn"));
        server.Push("BROADCAST", note => note.WriteAsciiString("havy").WriteString("lạ").WriteAsciiString("").WriteByte(9));
        server.Push("CHAT.MSG", note => note.WriteByte(0));
        server.Push("PM.CREATE", note => note.WriteLong(-1).WriteAsciiString("<b>").WriteString(""));
        Server.On("CHAT.LOAD", (session, _) => session.Reply("CHAT.LOAD", reply => reply.WriteByte(-3)));
        Press("Chung");
        Host.Advance(0.1);
        Assert.Empty(Lines("general"));
        Server.On("CHAT.LOAD", (session, _) => session.Reply("CHAT.LOAD", reply => reply.WriteByte(2).WriteLong(0).WriteAsciiString("havy").WriteString("một")));
        Press("Bàn");
        Host.Advance(0.1);
        Press("Chung");
        Host.Advance(0.1);
        Assert.Equal(0, Host.Find("general/waiting/ring").Visibility);
        Assert.Empty(table.Said);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại.", "Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.Said); // as often as he has looked
    }

    [Fact]
    public void Nothing_is_held_after_the_end()
    {
        client.LogIn();
        int before = Host.StillHeld;
        ChatScreens.Add(Host.Engine);
        SpokenTable table = EnterTable();
        foreach (int channel in (int[])[ChatChannel.General, ChatChannel.Private, ChatChannel.Table])
        {
            Open(channel);
        }

        Host.Engine.Root.DestroyChildren();
        table.Node.Destroy();
        Server.Chat.Say(haVy, "còn ai không");
        Host.Advance(1);
        Assert.Equal(before, Host.StillHeld);
    }
}
