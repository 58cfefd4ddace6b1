using Korval.Common;
using Korval.Games.TienLen;
using Korval.Look;
using Korval.Practice;

namespace Korval.Tests.Boot;

/// <summary>A player at a table who has something else open as well.</summary>
public sealed class TogetherTests : IDisposable
{
    private readonly TestClient client = TestClient.Whole();

    public TogetherTests()
    {
        client.LogIn();
        client.Session.table = new(TienLenGame.Info);
        Host.Engine.Scenes.Load("TableList");
        Host.Until(() => Host.Root.Find("TableList/quick")?.Get<Button>().AcceptsInput == true, what: "the bets");
        Host.Click("TableList/quick");
        Host.Until(() => client.Games.Table != null, what: "a table");
        Host.Advance(1);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private string Told => Host.Find("message/text").Get<Label>().PlainText;

    [Fact]
    public void Who_is_sent_away_reads_why_before_anything_else_and_goes_on_typing()
    {
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.Table);
        Host.Engine.Input.Type("chào cả bàn");
        Host.PressKey(Key.Enter);
        Host.Advance(0.3);
        Assert.Contains(Host.Find("Windows/chat").FindAll<Label>(), static label => label.PlainText.EndsWith("chào cả bàn", StringComparison.Ordinal));

        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Host.Engine.Input.Type("tối nay ");
        Session server = client.Link!.Session!;
        server.Push("KICK_PLAYER", static note => note.WriteByte(2).WriteString("Chủ bàn mời bạn ra."));
        Host.Until(() => Host.Engine.Scenes.CurrentName == "TableList", what: "the list");
        Host.Engine.Input.Type("ai chơi?");
        Host.Advance(0.1);
        server.Push("ALERT", static note => note.WriteString("Một tin khác"));
        server.Push("ALERT", static note => note.WriteString("Tin mới nhất"));
        Host.Advance(1);
        Assert.Equal(("Chủ bàn mời bạn ra.", "tối nay ai chơi?"), (Told, Host.Find("Windows/chat/input").Get<TextField>().Text));
        Host.Click("message/act");
        Host.Advance(0.5);
        Assert.Equal("Tin mới nhất", Told);
    }

    [Fact]
    public void Who_is_sent_away_in_the_midst_of_a_line_to_the_table_ends_it_and_no_word_is_lost()
    {
        const string News = "Máy chủ sẽ bảo trì lúc 23 giờ hôm nay.\nCảm ơn bạn!";
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.Table);
        Host.Engine.Input.Type("tối nay ");
        Host.Frame();
        Session server = client.Link!.Session!;
        server.Push("KICK_PLAYER", static note => note.WriteByte(2).WriteString("Chủ bàn mời bạn ra."));
        server.Push("ALERT", static note => note.WriteString(News));
        Host.Until(() => Host.Engine.Scenes.CurrentName == "TableList", what: "the list");
        Host.Advance(1);
        Host.Engine.Input.Type("ai chơi?");
        Host.Frame();
        Assert.Equal(("Chủ bàn mời bạn ra.", "tối nay ai chơi?"), (Told, Host.Find("Windows/chat/input").Get<TextField>().Text));
        Host.Click("message/act");
        Host.Advance(0.5);
        Assert.Equal(News, Told);
        Host.Click("message/act");
        Host.Advance(0.5);

        // The table's line does not go to all by the Enter that was meant for it.
        TextField field = Host.Find("Windows/chat/input").Get<TextField>();
        Host.Engine.Input.SetFocus(field);
        Host.PressKey(Key.Enter);
        Assert.Equal("tối nay ai chơi?", field.Text);
        Host.PressKey(Key.Enter);
        Assert.Equal("", field.Text);
    }

    [Fact]
    public void A_lost_link_needs_no_pointer_but_takes_no_Enter_from_who_is_typing()
    {
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Host.Engine.Input.Type("ai chơi?");
        client.Cut();
        Host.Until(() => Host.Find("disconnected").Active, what: "the news");
        Host.Advance(0.5);
        Host.Engine.Input.Type("!");
        Host.PressKey(Key.Enter);
        Host.Advance(0.2);
        Assert.True(client.Session.loggedIn);
        Host.Advance(1);
        Host.PressKey(Key.Enter);
        Host.Advance(0.2);
        Assert.False(client.Session.loggedIn);
    }

    [Fact]
    public void A_page_goes_with_him_when_he_is_sent_away_and_ends_when_a_table_opens()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Recharge);
        Host.Advance(1);
        Node page = Host.Find("Windows/recharge");
        TextField serial = page.Get<TextField>("card form/serial");
        Host.Type("card form/serial", "123");
        Session server = client.Link!.Session!;
        Korval.Practice.CardTable table = client.Server.TableManager.TableOf(server)!;
        table.Leave(server);
        server.Path = table.Settings.GamePath;
        server.Push("KICK_PLAYER", static note => note.WriteByte(2).WriteString("Chủ bàn mời bạn ra."));
        Host.Until(() => Host.Engine.Scenes.CurrentName == "TableList", what: "the list");
        Host.Engine.Input.Type("45");
        Host.Advance(1);
        Assert.Equal(("12345", true), (serial.Text, page.Get<Pane>().IsOpen));

        Host.Click("message/act");
        Host.Advance(0.5);
        Host.Click("card form/serial");
        Host.Engine.Input.Type("6");
        Host.Until(() => Host.Find("confirm dialog").Active, 90, "an invitation");
        Host.Advance(1);
        Host.Engine.Input.Type("7");
        Host.PressKey(Key.Enter);
        Host.Advance(1);
        Assert.Equal(("1234567", "TableList"), (serial.Text, Host.Engine.Scenes.CurrentName));
        Host.Click("confirm dialog/act");
        Host.Until(() => client.Games.Table != null, what: "the table");
        Host.Advance(1);
        Assert.True(page.Destroyed);
    }

    [Fact]
    public void Presses_in_its_window_leave_the_keys_with_an_open_keypad_and_others_take_them()
    {
        client.Games.OpenWindow("taixiu");
        Node window = Host.Find("Windows/taixiu/window"), amount = window.Find("keypad/amount")!;
        Host.Until(() => window.Find("tai/enter") is { ActiveInTree: true } side && side.Get<Button>().AcceptsInput, 90, "the bets");
        Host.Click("taixiu/window/tai/enter");
        Host.Advance(0.5);
        Host.Engine.Input.Type("1");
        Host.ClickAt(TestHost.MiddleOf(amount));
        Host.Engine.Input.Type("2");
        Host.ClickAt(TestHost.MiddleOf(window.Find("clock")!));
        Host.Engine.Input.Type("3");
        Host.Frame();
        Assert.Equal("123", amount.Get<Label>().PlainText);

        Host.ClickAt(new(850, 60)); // the table
        Host.Engine.Input.Type("4");
        Host.Frame();
        Assert.Equal("123", amount.Get<Label>().PlainText);
    }

    [Fact]
    public void A_list_that_has_dropped_down_gives_way_to_a_question_and_Enter_answers_it()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Recharge);
        Host.Advance(1);
        Dropdown value = Host.Find("card form/value").Get<Dropdown>();
        Host.Click("card form/value");
        Assert.True(value.IsOpen);
        bool isAnswered = false;
        Host.Engine.Get<IAppPanels>().ShowConfirm("Mua?", () => isAnswered = true);
        Host.Advance(0.5);
        Host.PressKey(Key.Enter);
        Assert.Equal((false, true), (value.IsOpen, isAnswered));
    }

    [Fact]
    public void A_small_game_over_a_page_dims_it_and_keeps_presses_from_it()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Recharge);
        Host.Advance(1);
        Node page = Host.Find("Windows/recharge"), back = page.Find("top/back")!;
        Assert.True(Host.Engine.Input.CanReach(back));
        client.Games.OpenWindow("minipoker");
        Host.Advance(0.5);
        Assert.Equal(Host.Find("game windows/scrim"), Host.Engine.Input.NodeAt(TestHost.MiddleOf(back)));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.True(Host.Engine.Input.CanReach(back));
    }

    [Fact]
    public void His_turn_is_seen_over_what_lies_on_the_table()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Settings);
        Node call = Host.Find("turn call/call");
        Host.Until(() => call.Active, 200, "his turn");
        Assert.True(call.Visibility > 0);
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(call.Active);

        Host.Engine.Get<ScreenOpener>().Open(Door.Settings);
        Host.Until(() => call.Active, 200, "his turn");
        client.Cut();
        Host.Advance(0.5);
        Assert.False(call.Active); // he cannot play it
    }
}
