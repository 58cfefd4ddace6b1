/*
 * Exercises the chat from both ends: what the player types and clicks in the window, and what the
 * practice server or a scripted handler sends. StartChat registers the chat screens, logs in and
 * attaches a listener; it comes before the helpers that need the connection. EnterTable adds a
 * table that records what reaches it. Tests then open a channel, send or receive, let time pass,
 * and read the lists, the input field or the unread counts. Where timing or content matters, a
 * handler set with Server.On or OnPlayerCommand gives the reply late, in another shape or not at
 * all.
 */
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
    /// <summary>
    /// Owns the subscriptions that the tests make themselves, which last until it is destroyed.
    /// StartChat puts it on screen.
    /// </summary>
    private readonly Listener listener = new();
    /// <summary>
    /// The count from the last PM.UNREAD event less the portal's messages: with 3 unread in all and
    /// 1 from the portal it is 2. It stays 0 until an event comes.
    /// </summary>
    private int unreadCount;

    public void Dispose() => client.Dispose();

    private sealed class Listener : Component;

    private TestHost Host => client.Host;
    private PracticeServer Server => client.Server;
    private IChat Chat => Host.Engine.Get<IChat>();

    private void StartChat()
    {
        ChatScreens.Add(Host.Engine);
        client.LogIn();
        Host.Show(new("ear", Box.FillParent, listener));
        listener.Listen("PM.UNREAD", message => unreadCount = message.ReadInt() - Server.SystemMessages.GetUnreadCount(client.Account!)); // messages from the portal do not count
    }

    /// <summary>
    /// Client and server each keep the player's place, so both are set: session.table on the
    /// client, and LocationPath on the server's session, which has to match the path that table
    /// messages are sent to. It needs the connection made by the login.
    /// </summary>
    private RecordingCardTable EnterTable(string path = TablePath)
    {
        client.Session.table = new(PlaceholderGames.GetCardGame("1"));
        client.Connection!.Session!.LocationPath = path;
        RecordingCardTable table = new();
        Host.Show(new("card table", Box.FillParent, table));
        return table;
    }

    /// <summary>
    /// Half a second is enough for the window to open and its first page to load when the server
    /// answers at once. A reply delayed by a second is still out when this returns.
    /// </summary>
    private void OpenChat(int channel)
    {
        Chat.openChatBox(channel);
        Host.Advance(0.5);
    }

    /// <summary>Returns the messages in a list of the chat window, from top to bottom.</summary>
    private List<string> GetMessages(string page) => [.. Host.Find($"{page}/scroll").FindAll<Label>().Select(label => label.Text)];

    /// <summary>
    /// The tenth of a second lets the message go out and an immediate answer come back, so the list
    /// can be read on return.
    /// </summary>
    private void SendText(string text)
    {
        Host.EnterText("input", text);
        Host.PressKey(Key.Enter);
        Host.Advance(0.1);
    }

    private string InputText => Host.Find("input").Get<TextField>().Text;

    /// <summary>
    /// Takes the first label found with exactly this text and climbs to the button around it.
    /// Labels elsewhere with the same text could be hit instead, and a missing text throws.
    /// </summary>
    private void ClickButton(string text) => Host.Click(Host.Root.FindAll<Label>().First(label => label.Text == text).Node.FindUpwards<Button>()!.Node);

    [Fact]
    public void A_general_chat_message_is_shown_as_typed()
    {
        StartChat();
        List<string> ticker = [], receivedTexts = [];
        RecordingCardTable table = EnterTable();
        Chat.ChatTickerChanged.Listen(listener.UntilDestroyed, lines => ticker = [.. lines]);
        Chat.GeneralMessageReceived.Listen(listener.UntilDestroyed, message => receivedTexts.Add(message.Text));
        // The history is loaded without opening the window, and that alone has to fill the ticker
        // with three lines.
        Chat.loadChatData(ChatChannel.General, removesShownMessages: true);
        Host.Advance(0.1);
        Assert.Equal(3, ticker.Count);

        OpenChat(ChatChannel.General);
        // Tags and a lone < have to come through as plain characters in the list, the ticker and
        // the event alike. The message is for the general channel, so the table must hear nothing.
        SendText("<color=red>bài</color> đẹp <3");
        const string Line = "maytrang: <color=red>bài</color> đẹp <3";
        Assert.Equal("", InputText);
        Assert.Equal(Line, GetMessages("general")[^1]);
        Assert.Equal("<color=red>bài</color> đẹp <3", Assert.Single(receivedTexts));
        Assert.Equal(Line, ticker[^1]);
        Assert.Empty(table.Calls);
    }

    [Fact]
    public void The_chat_shows_new_messages_only_together_with_the_earlier_ones()
    {
        StartChat();
        // Replies after a second, with the newest message first. "mới" is both said as news and
        // listed here, yet must appear once, below "cũ".
        Server.On("CHAT.LOAD", (session, _) => Server.Clock.After(1, () => session.Reply("CHAT.LOAD", static reply => reply.WriteByte(2)
            .WriteLong(0).WriteAsciiString("havy").WriteString("mới").WriteLong(0).WriteAsciiString("havy").WriteString("cũ"))));
        Server.Chat.Say(haVy, "mới");
        OpenChat(ChatChannel.General);
        // Only half of that second has passed. Showing "mới" now would put it in the list without
        // its history.
        Assert.Empty(GetMessages("general"));
        Host.AdvanceUntil(() => GetMessages("general").Count > 0);
        Assert.Equal(["havy: cũ", "havy: mới"], GetMessages("general"));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("CHAT.MSG")]
    [InlineData("BROADCAST")]
    public void Each_chat_message_is_shown_once_although_the_server_sends_two_events(string? missingEvent)
    {
        StartChat();
        // With null both events come for each message, and one of them must be dropped. With
        // either one suppressed, the other has to be enough.
        Server.Options.SuppressedChatEvent = missingEvent;
        List<string> receivedTexts = [];
        Chat.GeneralMessageReceived.Listen(listener.UntilDestroyed, message => receivedTexts.Add(message.Text));
        OpenChat(ChatChannel.General);
        Server.Chat.Say(haVy, "ok");
        Server.Chat.Say(haVy, "ok");
        Server.Chat.Say(gioMua, "ok");
        Host.Advance(0.1);
        Assert.Equal(["havy: ok", "havy: ok", "giomua: ok"], GetMessages("general")[^3..]);
        // The line before the three has to be an older one, or a copy has slipped in. Comparing
        // sender and text cannot replace this check, because havy did say "ok" twice.
        Assert.NotEqual("havy: ok", GetMessages("general")[^4]);
        Assert.Equal(["ok", "ok", "ok"], receivedTexts);
    }

    [Theory]
    [InlineData(ChatChannel.General, "CHAT.SEND")]
    [InlineData(ChatChannel.Table, "BROADCAST")]
    [InlineData(ChatChannel.Private, "PM.CREATE")]
    public void A_refused_message_returns_to_the_input_field_of_its_tab(int channel, string command)
    {
        StartChat();
        EnterTable();
        // The private tab has an input field only when there is a conversation.
        Server.PrivateMessages.Send(haVy, client.Account!, "chào");
        OpenChat(channel);
        // The refusal comes a second later, which leaves time to change the tab before it.
        Server.On(command, (session, _) => Server.Clock.After(1, () => session.Refuse(command, "Bạn nhắn nhanh quá")));
        SendText("chờ mình với");
        Assert.Equal("", InputText);

        // The refusal arrives while another tab is open. The text must wait for its own tab and
        // not land in the field of this one.
        ClickButton(channel == ChatChannel.General ? "Bàn" : "Chung");
        Host.Advance(1.5);
        Assert.Equal("", InputText);
        Assert.Equal(["Bạn nhắn nhanh quá"], client.Panels.ShownTexts);
        // The tabs stand in the order general, private, table.
        Host.Find("tabs").Get<Tabs>().SelectedIndex = channel switch { ChatChannel.General => 0, ChatChannel.Private => 1, _ => 2 };
        Host.Advance(0.1);
        Assert.Equal("chờ mình với", InputText);
    }

    [Fact]
    public void Unsent_chat_text_is_kept_after_a_disconnection()
    {
        StartChat();
        OpenChat(ChatChannel.General);
        // Handlers that answer nothing leave the message neither accepted nor refused when the
        // connection breaks, and its text has to return all the same.
        Server.On("CHAT.SEND", static (_, _) => { });
        Server.On("CHAT.SUBS", static (_, _) => { });
        SendText("có ai không");
        ClickButton("Riêng");
        // Loading another channel and changing tabs must not make the chat forget the pending
        // text.
        Chat.loadChatData(ChatChannel.Table, removesShownMessages: true);
        ClickButton("Chung");
        client.BreakConnection();
        Host.Advance(1);
        Assert.Equal("có ai không", InputText);
        Assert.Equal(["disconnected"], client.Panels.ShownTexts);
    }

    [Fact]
    public void No_unsent_text_is_lost_when_the_table_of_the_chat_closes()
    {
        StartChat();
        RecordingCardTable table = EnterTable();
        OpenChat(ChatChannel.General);
        Host.EnterText("input", "chào cả nhà");
        ClickButton("Bàn");
        Host.EnterText("input", "chờ mình với");
        // The table's tab closes with it and its text moves to the general field. The text that
        // was waiting there is not overwritten but turns up in the table tab once there is a table
        // again, so the two have changed places.
        table.Node.Destroy();
        Host.Advance(0.1);
        Assert.Equal((0, "chờ mình với"), (Host.Find("tabs").Get<Tabs>().SelectedIndex, InputText));

        EnterTable();
        Host.Advance(0.5);
        OpenChat(ChatChannel.Table);
        Assert.Equal("chào cả nhà", InputText);
        ClickButton("Chung");
        Assert.Equal("chờ mình với", InputText);
    }

    [Fact]
    public void Loading_older_messages_does_not_move_the_visible_messages()
    {
        StartChat();
        for (int i = 0; i < 110; i++)
        {
            Server.Chat.Say(haVy, $"dòng {i}");
        }

        OpenChat(ChatChannel.General);
        Assert.Equal((80, "havy: dòng 30"), (GetMessages("general").Count, GetMessages("general")[0]));

        ScrollView view = Host.Find("general/scroll").Get<ScrollView>();
        // From 150 the first turn of the wheel loads nothing. The second brings the 20 lines
        // before, 10 to 29, and the list has 100.
        view.Offset = 150;
        Host.Engine.Input.TurnWheel(new(300, 500), 1);
        Host.Advance(0.3);
        Assert.Equal(80, GetMessages("general").Count);
        Host.Engine.Input.TurnWheel(new(300, 500), 1);
        Host.Advance(0.3);
        List<string> lines = GetMessages("general");
        Assert.Equal(Enumerable.Range(10, 100).Select(i => $"havy: dòng {i}"), lines);
        // Twenty lines of 50 each were put above, so the offset has to grow by 1,000 to keep the
        // same lines in view.
        Assert.Equal(20 * 50, view.Offset, 5.0); // the visible messages have not moved

        Server.Chat.Say(gioMua, "dòng mới");
        Host.Advance(0.1);
        Assert.Equal((100, "havy: dòng 11", "giomua: dòng mới"), (GetMessages("general").Count, GetMessages("general")[0], GetMessages("general")[^1]));
        Assert.Equal(19 * 50, view.Offset, 5.0);
    }

    [Fact]
    public void The_card_table_receives_chat_messages_even_if_the_chat_was_never_opened()
    {
        StartChat();
        RecordingCardTable table = EnterTable();
        // An emoticon carries its code as a further argument, and only a known code becomes a
        // picture at the table. The unknown "dance" does not reach the table but stands in the
        // chat as text; what is said at another table reaches neither.
        Server.Chat.SayAtTable(TablePath, haVy, "Xin chào");
        Server.Chat.SayAtTable(TablePath, haVy, ":cool:", ":cool:");
        Server.Chat.SayAtTable(TablePath, haVy, "dance", "dance"); // there is no such emoticon
        Server.Chat.SayAtTable(TablePath, haVy, "cool"); // an ordinary text: the code of the emoticon would be ":cool:"
        Server.Chat.SayAtTable("Lobby.1.0.8", haVy, "Nhầm bàn");
        Host.Advance(0.1);
        Assert.Equal(["havy: Xin chào", "havy: [emoticons/cool]", "havy: cool"], table.Calls);

        OpenChat(ChatChannel.Table);
        // The line of the emoticon has a label for the sender alone, as the picture is not text.
        Assert.Equal(["havy: Xin chào", "havy:", "havy: dance", "havy: cool"], GetMessages("table"));
        // A ready phrase is sent by one click and closes the window, which therefore has to be
        // opened again for the emoticon.
        ClickButton("Cứ từ từ");
        Host.Advance(0.5);
        Assert.Null(Host.Find("chat").FindAll<Popup>().FirstOrDefault());
        OpenChat(ChatChannel.Table);
        Host.Click("open emoticons");
        Host.Advance(0.3);
        Host.Click("emoticons/sleepy");
        Host.Advance(0.5);
        Assert.Equal(["maytrang: Cứ từ từ", "maytrang: [emoticons/sleepy]"], table.Calls[^2..]);

        // Lines belong to the path of a table, so the list begins empty at another one.
        table.Node.Destroy();
        EnterTable("Lobby.1.0.9");
        OpenChat(ChatChannel.Table);
        Assert.Empty(GetMessages("table"));
    }

    [Fact]
    public void Private_messages_with_the_same_text_are_all_shown()
    {
        StartChat();
        for (int i = 0; i < 20; i++)
        {
            Server.PrivateMessages.Send(haVy, client.Account!, "ok");
        }

        OpenChat(ChatChannel.Private);
        // The first page has 15 messages. From offset 1 a single turn of the wheel fetches the
        // other 5, although sender and text are the same in all twenty.
        Assert.Equal(15, GetMessages("messages").Count);
        Host.Find("messages/scroll").Get<ScrollView>().Offset = 1;
        Host.Engine.Input.TurnWheel(new(450, 500), 1);
        Host.Advance(0.3);
        Assert.Equal(20, GetMessages("messages").Count);
    }

    [Fact]
    public void The_private_chat_has_no_input_field_without_a_conversation()
    {
        StartChat();
        OpenChat(ChatChannel.Private);
        // There is nobody to write to yet. The first message that comes in opens its conversation
        // by itself, without a click on the name.
        Assert.False(Host.Find("input").Active);
        Server.PrivateMessages.Send(haVy, client.Account!, "chào");
        Host.Advance(0.2);
        SendText("chào bạn");
        Assert.Equal(["havy: chào", "maytrang: chào bạn"], GetMessages("messages"));
    }

    [Fact]
    public void Unread_private_messages_are_counted_until_the_player_opens_them()
    {
        StartChat();
        Server.PrivateMessages.Send(haVy, client.Account!, "tối nay chơi không?");
        Server.PrivateMessages.Send(gioMua, client.Account!, "<b>ok</b> 1 < 2");
        Host.Advance(0.1);
        Assert.Equal(2, unreadCount);

        OpenChat(ChatChannel.Private);
        // The latest conversation opens by itself and counts as read, so 2 - 1 = 1 is left, the
        // message from havy. Tags are removed here, unlike in the general chat, while the lone <
        // stays.
        Assert.Equal(["giomua: ok 1 < 2"], GetMessages("messages"));
        Assert.Equal(1, unreadCount);
        ClickButton("havy");
        Host.Advance(0.1);
        SendText("chào bạn");
        Assert.Equal(["havy: tối nay chơi không?", "maytrang: chào bạn"], GetMessages("messages"));

        // The conversation with havy is open and read now, so this message raises the count from 0
        // to 1 and adds nothing to the two lines shown.
        Server.PrivateMessages.Send(gioMua, client.Account!, "bạn đâu rồi");
        Host.Advance(0.1);
        Assert.Equal(2, GetMessages("messages").Count);
        Assert.Equal(1, unreadCount);
        Host.AdvanceUntil(() => GetMessages("messages").Count == 3, conditionDescription: "a reply"); // the bot replies
        Host.Advance(0.1);
        // The bot's answer came into the open conversation and is read at once; the 1 left is from
        // giomua.
        Assert.Equal(1, unreadCount);

        // Each conversation keeps its own unsent text: the field is empty at giomua and filled
        // again at havy. Opening giomua also clears the last unread message.
        Host.EnterText("input", "chỉ nói với havy");
        ClickButton("giomua");
        Assert.Equal("", InputText);
        ClickButton("havy");
        Host.Advance(0.1);
        Assert.Equal("chỉ nói với havy", InputText);
        Assert.Equal(3, GetMessages("messages").Count);
        Assert.Equal(0, unreadCount);
    }

    /// <summary>The server lists only one conversation, so a message from another player removes the previous partner from the list.</summary>
    [Fact]
    public void An_unfinished_private_message_stays_with_its_recipient()
    {
        // The first byte of a PM.LIST request that asks for the messages with one partner. The
        // handler takes any other value as a request for the list of partners.
        const int Conversation = 3;
        string latestSender = "havy";
        List<string> sent = [];
        List<Action> pendingReplies = [];
        Server.OnPlayerCommand("PM.LIST", (session, request) =>
        {
            // Fixed when the request comes and not when the reply is let go, so a late reply names
            // whoever was the latest sender at the time of asking.
            string[] partners = [latestSender];
            bool isList = request.ReadByte() != Conversation;
            // Queued until SendReplies runs, which lets the test act between request and reply. A
            // request for one conversation is answered with no messages.
            pendingReplies.Add(() => session.Reply("PM.LIST", reply => reply.WriteList(isList ? partners : [], static (row, name) => row
                .WriteLong(7).WriteLong(BotAccounts.Find(name)!.Id).WriteAsciiString(name).WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString("ok").WriteByte(1).WriteByte(1))));
        });
        Server.OnPlayerCommand("PM.CREATE", (session, request) =>
        {
            sent.Add($"{request.ReadAsciiString()}: {request.ReadString()}");
            session.Reply("PM.CREATE");
        });
        StartChat();
        OpenChat(ChatChannel.Private);
        SendReplies();
        // Begun to havy. The list names giomua alone afterwards, but the open conversation and its
        // text must remain those of havy, so that the rest typed later goes to the same recipient.
        Host.EnterText("input", "tối nay ");
        ClickButton("Chung");
        ReceiveMessageFrom("giomua");
        ClickButton("Riêng");
        SendReplies();
        ReceiveMessageFrom("giomua");
        SendReplies();
        Host.Engine.Input.TypeText("chơi nhé");
        Host.PressKey(Key.Enter);
        Host.Advance(0.1);

        // With the text to havy sent, the tab loads afresh and has no recipient until the replies
        // come. Enter must keep "chào " in the field meanwhile, and "bạn" completes it for giomua.
        ClickButton("Chung");
        ClickButton("Riêng");
        Assert.Empty(GetMessages("messages"));
        Host.Engine.Input.TypeText("chào ");
        Host.PressKey(Key.Enter); // not sent, because the recipient is still unknown
        SendReplies();
        Host.Engine.Input.TypeText("bạn");
        Host.PressKey(Key.Enter);
        Host.Advance(0.1);
        Assert.Equal(["havy: tối nay chơi nhé", "giomua: chào bạn"], sent);

        void ReceiveMessageFrom(string name)
        {
            latestSender = name;
            // Sent straight to the client as an event, past Server.PrivateMessages; the list that
            // the client asks for comes from the handler above.
            client.Connection!.Session!.SendEvent("PM.CREATE", message => message.WriteLong(BotAccounts.Find(name)!.Id).WriteAsciiString(name).WriteString("ok"));
            Host.Advance(0.1);
        }

        void SendReplies()
        {
            // A reply can lead the client to ask again, as for the conversation after the list, so
            // it takes several rounds. The queue is cleared before time passes, or requests made
            // meanwhile would be lost.
            for (int i = 0; i < 5; i++)
            {
                pendingReplies.ForEach(static reply => reply());
                pendingReplies.Clear();
                Host.Advance(0.1);
            }
        }
    }

    [Theory]
    [InlineData("một")]
    [InlineData("hai", "một")]
    [InlineData("hai", "hai", "một")]
    public void Private_messages_that_arrive_during_loading_are_shown_once(params string[] page)
    {
        const int Conversation = 3;
        // The two events go out once, ahead of the first page, so that they arrive while it is
        // loading. Asking for the conversation again must not produce more of them.
        bool hasSentEvents = false;
        Server.OnPlayerCommand("PM.LIST", (session, request) =>
        {
            if (request.ReadByte() == Conversation)
            {
                if (!hasSentEvents)
                {
                    hasSentEvents = true;
                    session.SendEvent("PM.CREATE", static message => message.WriteLong(7).WriteAsciiString("havy").WriteString("hai"));
                    session.SendEvent("PM.CREATE", static message => message.WriteLong(7).WriteAsciiString("havy").WriteString("hai"));
                }

                // The page holds none, one or both of the two new messages, newest first. Only
                // those that it lacks may be added from the events, so that each row ends with the
                // same three lines.
                session.Reply("PM.LIST", reply => reply.WriteList(page, static (row, text) => row.WriteLong(0).WriteAsciiString("havy").WriteString(text)));
            }
            else
            {
                session.Reply("PM.LIST", static reply => reply.WriteList(["một"], static (row, text) => row
                    .WriteLong(7).WriteLong(7).WriteAsciiString("havy").WriteShort(1).WriteAsciiString("").WriteLong(0).WriteString(text).WriteByte(1).WriteByte(1)));
            }
        });
        StartChat();
        OpenChat(ChatChannel.Private);
        Assert.Equal(["havy: một", "havy: hai", "havy: hai"], GetMessages("messages"));
    }

    [Fact]
    public void New_private_messages_are_marked_until_their_tab_is_opened()
    {
        StartChat();
        OpenChat(ChatChannel.General);
        string GetBadgeText() => Host.Find("window/news").Get<Badge>().Text;
        Assert.Equal("0", GetBadgeText()); // messages from the portal do not count
        Server.PrivateMessages.Send(haVy, client.Account!, "tối nay chơi không?");
        Host.Advance(0.1);
        Assert.Equal(("1", 1), (GetBadgeText(), client.Session.unreadPrivateMessages));

        // With the tab open a message is read as it comes, so the badge and the count in the
        // session fall to 0 and stay there.
        ClickButton("Riêng");
        Server.PrivateMessages.Send(haVy, client.Account!, "đâu rồi?");
        Host.Advance(0.1);
        Assert.Equal(("0", 0), (GetBadgeText(), client.Session.unreadPrivateMessages));
    }

    [Fact]
    public void Malformed_chat_messages_are_ignored()
    {
        // Set before anything else, as the frames below are broken on purpose.
        Host.AllowsInvalidFrames = true;
        StartChat();
        RecordingCardTable table = EnterTable();
        OpenChat(ChatChannel.Table);
        Session server = client.Connection!.Session!;
        // This frame ends after the text, where the next one has two more fields, the last with
        // the odd value 9. Then come a CHAT.MSG of a single byte and a private message with a
        // negative id and a tag for a name.
        server.SendEvent("BROADCAST", message => message.WriteAsciiString("havy").WriteString("ngắn"));
        server.SendEvent("BROADCAST", message => message.WriteAsciiString("havy").WriteString("lạ").WriteAsciiString("").WriteByte(9));
        server.SendEvent("CHAT.MSG", message => message.WriteByte(0));
        server.SendEvent("PM.CREATE", message => message.WriteLong(-1).WriteAsciiString("<b>").WriteString(""));
        // A negative number of messages: the load fails, and the list has to stay empty.
        Server.On("CHAT.LOAD", (session, _) => session.Reply("CHAT.LOAD", reply => reply.WriteByte(-3)));
        ClickButton("Chung");
        Host.Advance(0.1);
        Assert.Empty(GetMessages("general"));
        // Announces two messages but holds only one, so reading runs past the end of the frame.
        Server.On("CHAT.LOAD", (session, _) => session.Reply("CHAT.LOAD", reply => reply.WriteByte(2).WriteLong(0).WriteAsciiString("havy").WriteString("một")));
        ClickButton("Bàn");
        Host.Advance(0.1);
        ClickButton("Chung");
        Host.Advance(0.1);
        // A failed load has to end the waiting too, or the ring would go on turning over an empty
        // list.
        Assert.Equal(0, Host.Find("general/waiting/ring").EffectiveOpacity);
        Assert.Empty(table.Calls);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại.", "Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.ShownTexts); // one error for each time that the general chat was opened
    }

    [Fact]
    public void Nothing_keeps_running_after_the_chat_has_been_destroyed()
    {
        client.LogIn();
        // Counted after the login and before the chat is added, so that whatever the chat or the
        // table leaves behind shows as a surplus. StartChat would not do, as it offers no moment
        // between the two and adds a listener of its own.
        int activeItemCountBefore = Host.OwnedObjectAndTweenCount;
        ChatScreens.Add(Host.Engine);
        RecordingCardTable table = EnterTable();
        foreach (int channel in (int[])[ChatChannel.General, ChatChannel.Private, ChatChannel.Table])
        {
            OpenChat(channel);
        }

        Host.Engine.Root.DestroyChildren();
        table.Node.Destroy();
        // News for a chat that is gone, and a second for leftovers to run, before the count is
        // taken again.
        Server.Chat.Say(haVy, "còn ai không");
        Host.Advance(1);
        Assert.Equal(activeItemCountBefore, Host.OwnedObjectAndTweenCount);
    }
}
