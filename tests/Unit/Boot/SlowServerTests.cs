using Korval.CardTable;
using Korval.Common;
using Korval.Games.MauBinh;
using Korval.Games.TienLen;
using Korval.Look;
using Korval.Practice;

namespace Korval.Tests.Boot;

/// <summary>What a player sees and can press while the server's answer is still on its way.</summary>
public sealed class FarTests : IDisposable
{
    private readonly TestClient client = TestClient.Whole();

    /// <summary>Seconds until a frame from the server is here.</summary>
    private Func<double> delay = static () => 0;

    public FarTests()
    {
        Weather weather = new() { Delay = () => delay() };
        client.Road = link => new RoughLink(link, client.Server.Clock, weather);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private Button Button(string path) => Host.Find(path).Get<Button>();

    private string Text(string path) => Host.Find(path).Get<Label>().PlainText;

    [Theory]
    [InlineData("minipoker", "spin")]
    [InlineData("minipoker", "automatic")]
    [InlineData("hoaqua", "spin")]
    [InlineData("war", "spin")]
    [InlineData("caothap", "start")]
    [InlineData("daptrung", "egg0/shell")]
    public void Nothing_looks_ready_before_its_stakes_have_come(string game, string button)
    {
        client.LogIn();
        delay = static () => 1;
        client.Games.OpenWindow(game);
        Host.Advance(0.8);
        Button plays = Button($"Windows/{game}/window/{button}");
        Assert.True(plays.Waiting || !plays.Usable);
        Host.Advance(0.8);
        Assert.True(plays.AcceptsInput);
    }

    [Theory]
    [InlineData("Recharge", "PAYMENT.LIST_EX")]
    [InlineData("Exchange", "CASH_OUT.GET_DATA")]
    [InlineData("Exchange", "GET_SC_RECHARGE_DATA", "tab4")]
    [InlineData("Inbox", "PM.LIST")]
    [InlineData("Events", "EVENT.LIST")]
    [InlineData("Events", "EVENT.DETAIL")]
    [InlineData("TopPlayers", "UTIL.TOP_GAME_PLAYER")]
    [InlineData("baucua", "BAUCUA.REPORT", "Windows/baucua/window/hundred rounds button")]
    [InlineData("baucua", "CHAT.LOAD", "Windows/baucua/window/chat")]
    [InlineData("taixiu", "TAIXIU.REPORT", "Windows/taixiu/window/results/trend")]
    [InlineData("Profile", "MATCH.HISTORY", "menu/history")]
    [InlineData("chat", "CHAT.SUBS")]
    [InlineData("chat", "CHAT.LOAD")]
    [InlineData("chat", "PM.LIST", "box/tab1")]
    [InlineData("chat", "PM.LIST", "box/tab1", 1)] // who has written is known, but not what
    [InlineData("TLMN", "GET_TABLE_DATA_EX")]
    public void A_screen_that_has_got_no_answer_can_ask_again(string screen, string command, string press = "", int granted = 0)
    {
        client.LogIn();
        client.Server.Options.ShouldRefuse = refused => refused == command && granted-- <= 0;
        Open(screen);
        Host.Advance(1);
        if (press.Length > 0)
        {
            Host.Click(press);
            Host.Advance(1);
        }

        Host.PressKey(Key.Escape); // he has read why
        Host.Advance(0.5);
        int before = Written();

        client.Server.Options.ShouldRefuse = null;
        Host.Click(Host.Root.FindAll<LoadingIndicator>().Select(static waiting => waiting.Node.Find("again")!).Single(static again => again.ActiveInTree));
        Host.Advance(1);
        Assert.True(Written() > before);

        int Written() => Host.Root.FindAll<Label>().Count(static label => label.Node.Visibility > 0 && label.PlainText is not ("" or "Thử lại"));
    }

    private void Open(string screen)
    {
        switch (screen)
        {
            case "chat":
                client.Server.PrivateMessages.Write(BotAccounts.Find("havy")!, client.Account!, "chào");
                Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
                break;
            case "baucua" or "taixiu":
                client.Games.OpenWindow(screen);
                break;
            case "TLMN":
                client.Session.table = new(TienLenGame.Info);
                Host.Engine.Scenes.Load("TableList");
                Host.Frame();
                Host.Until(() => Button("TableList/quick").AcceptsInput, what: "the bets");
                Host.Click("TableList/quick");
                Host.Until(() => client.Games.Table != null, what: "a table");
                break;
            default:
                Host.Engine.Get<ScreenOpener>().Open(Enum.Parse<Door>(screen));
                break;
        }
    }

    [Fact]
    public void A_round_that_nobody_has_told_of_is_blank()
    {
        const string TaiXiu = "Windows/taixiu/window/", BauCua = "Windows/baucua/window/";
        string[] shown = [TaiXiu + "session", TaiXiu + "clock/seconds", TaiXiu + "tai/players", TaiXiu + "tai/own/gold", TaiXiu + "xiu/pot/gold", BauCua + "clock/seconds", BauCua + "crab/pot"];
        delay = () => client.Session.loggedIn ? 1 : 0;
        client.LogIn(withWindow: true);
        client.Games.OpenWindow("baucua");
        Host.Advance(0.8);
        Assert.All(shown, part => Assert.Equal((part, ""), (part, Text(part))));
        Host.Advance(0.8);
        Assert.All(shown, part => Assert.NotEqual((part, ""), (part, Text(part))));

        Host.Click(TaiXiu + "results/trend");
        Host.Advance(0.8);
        Assert.Equal("", Text(TaiXiu + "trend board/latest"));
        Host.Advance(0.8);
        Assert.NotEqual("", Text(TaiXiu + "trend board/latest"));
    }

    [Fact]
    public void A_machine_names_no_stake_before_the_server_does()
    {
        client.LogIn();
        delay = static () => 1;
        Host.Engine.Scenes.Load("Fish");
        Host.Advance(0.8);
        Assert.Equal(("", ""), (Text("fish/strip/bet/open/number"), Text("fish/strip/total")));
        Host.Advance(0.8);
        Assert.Equal(("100", "2,000"), (Text("fish/strip/bet/open/number"), Text("fish/strip/total")));
    }

    [Fact]
    public void At_a_table_nobody_sits_before_it_is_known_who_and_each_press_is_seen_at_once()
    {
        client.LogIn();
        client.Session.table = new(TienLenGame.Info);
        Host.Engine.Scenes.Load("TableList");
        Host.Frame();
        Assert.Equal(("TIẾN LÊN MIỀN NAM", "2,000,000"), (Text("TableList/game/title"), Text("TableList/gold/amount")));
        Host.Until(() => Button("TableList/quick").AcceptsInput, what: "the bets");
        Host.Click("TableList/quick");
        delay = () => client.Games.Table == null ? 0 : 1;
        Host.Until(() => client.Games.Table != null, what: "a table");
        Host.Advance(0.8);
        Assert.False(Host.Find("TLMN/seat0").Active);
        Host.Until(() => Host.Find("TLMN/seat1").Active, what: "the players");
        foreach (string button in (string[])["TLMN/seat1/avatar", "TLMN/back"])
        {
            Host.Click(button);
            Assert.True(Button(button).Waiting);
        }
    }

    // The server goes on, as behind a closed lid.
    private void Sleep(double seconds)
    {
        client.Server.Advance(seconds);
        Host.Engine.Step(seconds);
        Host.Advance(0.5);
    }

    [Fact]
    public void After_a_sleep_the_clocks_of_the_house_are_right()
    {
        client.LogIn();
        client.Games.OpenWindow("taixiu");
        client.Games.OpenWindow("baucua");
        Host.Until(() => int.Parse(Text("Windows/taixiu/window/clock/seconds")) > 40 && Text("Windows/taixiu/window/clock/phase") == "ĐẶT CỬA", 200, "the bets");
        int left = int.Parse(Text("Windows/taixiu/window/clock/seconds"));
        Sleep(30);
        Assert.InRange(int.Parse(Text("Windows/taixiu/window/clock/seconds")), left - 31, left - 30);

        Host.Until(() => Text("Windows/baucua/window/clock/seconds") == "00:25" && Text("Windows/baucua/window/clock/caption") == "Đặt cược", 200, "the bets on animals");
        Sleep(15);
        Assert.Contains(Text("Windows/baucua/window/clock/seconds"), (string[])["00:09", "00:10"]);
    }

    [Fact]
    public void After_a_sleep_a_hand_is_arranged_as_before_and_its_ring_shows_what_is_left()
    {
        client.LogIn();
        client.Session.table = new(MauBinhGame.Info);
        Host.Engine.Scenes.Load("TableList");
        Host.Until(() => Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().AcceptsInput, what: "the bets");
        Host.Click("TableList/quick");
        Host.Until(() => client.Games.Table != null, what: "a table");
        OwnHand hand = Host.Find("MauBinh/hand layer").Get<OwnHand>("hand");
        ProgressRing ring = Host.Find("MauBinh/seat0/ring").Get<ProgressRing>();
        Host.Until(() => hand.Cards.Count == 13 && ring.RemainingSeconds > 0, 60, "the cards");
        Host.Advance(3);
        Host.Drag(TestHost.MiddleOf(hand.Cards[0].Node), TestHost.MiddleOf(hand.Cards[12].Node));
        int[] order = [.. hand.Cards.Select(static card => card.Code)];
        double left = ring.RemainingSeconds;
        Sleep(20);
        Assert.Equal(order, hand.Cards.Select(static card => card.Code));
        Assert.InRange(ring.RemainingSeconds, left - 22, left - 20);
    }
}
