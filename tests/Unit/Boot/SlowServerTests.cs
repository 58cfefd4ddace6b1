/*
 * Checks screens, mini-games and card tables while replies are late, refused or overtaken by a
 * suspended computer. The constructor wraps the connection so that incoming data are held back by
 * the number of seconds that getDelaySeconds returns, and tests replace that function midway,
 * usually after an undelayed login. With a delay of one second, a test looks after 0.8 seconds,
 * when nothing can have arrived, and again after 1.6 seconds. OpenScreen is the shared way to the
 * screens named in the test data, and SuspendComputer simulates the sleeping machine.
 */
using Korval.CardTable;
using Korval.Common;
using Korval.Games.MauBinh;
using Korval.Games.TienLen;
using Korval.Look;
using Korval.Practice;

namespace Korval.Tests.Boot;

/// <summary>Tests of the texts and buttons that players see before the server's reply has arrived.</summary>
public sealed class SlowServerTests : IDisposable
{
    private readonly TestClient client = TestClient.CreateFullClient();

    /// <summary>Returns the delay of the connection, in seconds.</summary>
    private Func<double> getDelaySeconds = static () => 0;

    public SlowServerTests()
    {
        // The lambda reads the field at each call, so a test that assigns a new function changes
        // the delay of a connection that is already open. Passing the field itself would fix the
        // delay at zero.
        NetworkConditions networkConditions = new() { GetReceiveDelaySeconds = () => getDelaySeconds() };
        // Has to be in place before a test logs in, so that the connection of that login is
        // wrapped.
        client.WrapConnection = connection => new UnreliableConnection(connection, client.Server.Clock, networkConditions);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private Button GetButton(string path) => Host.Find(path).Get<Button>();

    private string GetText(string path) => Host.Find(path).Get<Label>().PlainText;

    [Theory]
    [InlineData("minipoker", "spin")]
    [InlineData("minipoker", "automatic")]
    [InlineData("hoaqua", "spin")]
    [InlineData("war", "spin")]
    [InlineData("caothap", "start")]
    [InlineData("daptrung", "egg0/shell")]
    public void Mini_games_cannot_be_played_until_the_server_has_sent_the_bet_amounts(string game, string button)
    {
        client.LogIn();
        getDelaySeconds = static () => 1;
        client.Games.OpenWindow(game);
        Host.Advance(0.8);
        Button playButton = GetButton($"Windows/{game}/window/{button}");
        // Either state is enough: games differ in whether they show the button as waiting or as
        // unusable.
        Assert.True(playButton.Waiting || !playButton.Usable);
        Host.Advance(0.8);
        Assert.True(playButton.AcceptsInput);
    }

    /// <summary>
    /// Each row names a screen, the command that is refused there, an optional button that triggers
    /// the request, and how many requests of that command are granted before the refusals begin.
    /// </summary>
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
    [InlineData("chat", "PM.LIST", "box/tab1", 1)] // the server grants the list of conversations, but refuses the messages of the first one
    [InlineData("TLMN", "GET_TABLE_DATA_EX")]
    public void A_screen_shows_a_retry_button_after_a_refused_request(string screen, string command, string buttonPath = "", int grantedCount = 0)
    {
        client.LogIn();
        // The counter goes down just for the matching command, because && skips the right side
        // otherwise. With grantedCount 1, the first request compares 1 <= 0 and passes, and the
        // second compares 0 <= 0 and is refused; with 0, the first one is refused already.
        client.Server.Options.ShouldRefuseCommand = requestCommand => requestCommand == command && grantedCount-- <= 0;
        OpenScreen(screen);
        Host.Advance(1);
        if (buttonPath.Length > 0)
        {
            Host.Click(buttonPath);
            Host.Advance(1);
        }

        Host.PressKey(Key.Escape); // closes the message box with the error
        Host.Advance(0.5);
        // Counted after the message box has closed, so that its texts do not raise the number that
        // the reloaded screen has to exceed.
        int textCount = CountTexts();

        client.Server.Options.ShouldRefuseCommand = null;
        // Single makes the test fail if no retry button is active, or if several are, so one
        // refused request may not leave two of them on the screen.
        Host.Click(Host.Root.FindAll<LoadingIndicator>().Select(static indicator => indicator.Node.Find("again")!).Single(static retryButton => retryButton.ActiveInTree));
        Host.Advance(1);
        Assert.True(CountTexts() > textCount);

        // Leaves out invisible labels, empty ones and the caption of the retry button, so a higher
        // count means that real content has appeared.
        int CountTexts() => Host.Root.FindAll<Label>().Count(static label => label.Node.EffectiveOpacity > 0 && label.PlainText is not ("" or "Thử lại"));
    }

    [Theory]
    [InlineData("table list", "TableList/bet0")]
    [InlineData("table list", "TableList/chat/line0")]
    [InlineData("TLMN", "TLMN/seat1")]
    [InlineData("baucua", "Windows/baucua/window/crab/pot")]
    [InlineData("baucua", "Windows/baucua/window/clock/seconds")]
    [InlineData("Events", "events/scroll/text")]
    public void Data_that_arrive_after_their_screen_fade_in(string screen, string part)
    {
        client.LogIn();
        getDelaySeconds = static () => 0.1;
        OpenScreen(screen);
        // Stops at the first moment when the part is active and has content. A part without a
        // label counts as filled, because null also satisfies the negated pattern.
        Host.AdvanceUntil(() => Host.Root.Find(part) is { ActiveInTree: true } node && node.TryGet<Label>() is not { Text: "" }, conditionDescription: "the data");
        // The part must still be nearly transparent on arrival, which tells a fade from a sudden
        // appearance; 0.3 seconds later it must be fully opaque.
        Assert.InRange(Host.Find(part).EffectiveOpacity, 0, 0.2f);
        Host.Advance(0.3);
        Assert.Equal(1, Host.Find(part).EffectiveOpacity);
    }

    /// <summary>
    /// Leads to a screen by the route that it needs. Names without a case of their own must be
    /// members of Door, or Enum.Parse throws.
    /// </summary>
    private void OpenScreen(string screen)
    {
        switch (screen)
        {
            case "table list":
                Host.Click("shelf/tlmn");
                break;
            case "chat":
                // Sent before the chat opens, so that the list of conversations has an entry whose
                // messages can be requested, and refused.
                client.Server.PrivateMessages.Send(BotAccounts.Find("havy")!, client.Account!, "chào");
                Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
                break;
            case "baucua" or "taixiu":
                client.Games.OpenWindow(screen);
                break;
            case "TLMN":
                // The table list takes its game from the session, so this is set before the scene
                // loads.
                client.Session.table = new(TienLenGame.Info);
                Host.Engine.Scenes.Load("TableList");
                Host.RunFrame();
                Host.AdvanceUntil(() => GetButton("TableList/quick").AcceptsInput, conditionDescription: "the bets");
                Host.Click("TableList/quick");
                Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "a table");
                break;
            default:
                Host.Engine.Get<ScreenOpener>().Open(Enum.Parse<Door>(screen));
                break;
        }
    }

    [Fact]
    public void Round_information_stays_blank_until_the_server_replies()
    {
        const string TaiXiu = "Windows/taixiu/window/", BauCua = "Windows/baucua/window/";
        string[] textPaths = [TaiXiu + "session", TaiXiu + "clock/seconds", TaiXiu + "tai/players", TaiXiu + "tai/own/gold", TaiXiu + "xiu/pot/gold", BauCua + "clock/seconds", BauCua + "crab/pot"];
        // No delay until the login is complete, then one second for everything that follows it.
        getDelaySeconds = () => client.Session.loggedIn ? 1 : 0;
        // The test opens baucua itself but not taixiu, whose texts it also reads, so the window
        // that the login leaves open must be kept.
        client.LogIn(keepsGameWindow: true);
        client.Games.OpenWindow("baucua");
        Host.Advance(0.8);
        // The path is part of both tuples, so a failure tells which text was wrong.
        Assert.All(textPaths, part => Assert.Equal((part, ""), (part, GetText(part))));
        Host.Advance(0.8);
        Assert.All(textPaths, part => Assert.NotEqual((part, ""), (part, GetText(part))));

        // The trend board sends a request of its own when it opens, so the blank phase is checked
        // a second time.
        Host.Click(TaiXiu + "results/trend");
        Host.Advance(0.8);
        Assert.Equal("", GetText(TaiXiu + "trend board/latest"));
        Host.Advance(0.8);
        Assert.NotEqual("", GetText(TaiXiu + "trend board/latest"));
    }

    [Fact]
    public void A_slot_machine_shows_no_bet_until_the_server_replies()
    {
        client.LogIn();
        getDelaySeconds = static () => 1;
        Host.Engine.Scenes.Load("Fish");
        Host.Advance(0.8);
        Assert.Equal(("", ""), (GetText("fish/strip/bet/open/number"), GetText("fish/strip/total")));
        Host.Advance(0.8);
        Assert.Equal(("100", "2,000"), (GetText("fish/strip/bet/open/number"), GetText("fish/strip/total")));
    }

    [Fact]
    public void A_card_table_reacts_to_clicks_before_the_server_replies()
    {
        client.LogIn();
        client.Session.table = new(TienLenGame.Info);
        Host.Engine.Scenes.Load("TableList");
        Host.RunFrame();
        Assert.Equal(("TIẾN LÊN MIỀN NAM", "2,000,000"), (GetText("TableList/game/title"), GetText("TableList/gold/amount")));
        Host.AdvanceUntil(() => GetButton("TableList/quick").AcceptsInput, conditionDescription: "the bets");
        Host.Click("TableList/quick");
        // Joining the table stays quick; the delay begins once the client has a table, so that
        // just the data about its players are late.
        getDelaySeconds = () => client.Games.Table == null ? 0 : 1;
        Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "a table");
        Host.Advance(0.8);
        Assert.False(Host.Find("TLMN/seat0").Active);
        Host.AdvanceUntil(() => Host.Find("TLMN/seat1").Active, conditionDescription: "the players");
        foreach (string button in (string[])["TLMN/seat1/avatar", "TLMN/back"])
        {
            Host.Click(button);
            // Checked without advancing the time after the click, so the reaction cannot come from
            // a reply.
            Assert.True(GetButton(button).Waiting);
        }
    }

    // Advances only the server, as if the player had closed the lid of a laptop.
    private void SuspendComputer(double seconds)
    {
        client.Server.Advance(seconds);
        // The client receives the whole gap as one long frame, as on waking up. The half second
        // after it lets late messages and the display settle, and the tests allow for it in their
        // ranges.
        Host.Engine.RunFrame(seconds);
        Host.Advance(0.5);
    }

    [Fact]
    public void Countdowns_are_correct_after_the_computer_was_suspended()
    {
        client.LogIn();
        client.Games.OpenWindow("taixiu");
        client.Games.OpenWindow("baucua");
        // More than 40 seconds must be left, so that 30.5 seconds later the same countdown is
        // still running: 45 would become 15 or 14.
        Host.AdvanceUntil(() => int.Parse(GetText("Windows/taixiu/window/clock/seconds")) > 40 && GetText("Windows/taixiu/window/clock/phase") == "ĐẶT CỬA", 200, "the bets");
        int secondsBefore = int.Parse(GetText("Windows/taixiu/window/clock/seconds"));
        SuspendComputer(30);
        Assert.InRange(int.Parse(GetText("Windows/taixiu/window/clock/seconds")), secondsBefore - 31, secondsBefore - 30);

        // From 25 seconds, 15 of sleep and half a second of settling leave 9.5, which may be
        // displayed as 9 or 10.
        Host.AdvanceUntil(() => GetText("Windows/baucua/window/clock/seconds") == "00:25" && GetText("Windows/baucua/window/clock/caption") == "Đặt cược", 200, "the bets on animals");
        SuspendComputer(15);
        Assert.Contains(GetText("Windows/baucua/window/clock/seconds"), (string[])["00:09", "00:10"]);
    }

    [Fact]
    public void Rearranged_cards_stay_in_place_when_the_computer_is_suspended()
    {
        client.LogIn();
        client.Session.table = new(MauBinhGame.Info);
        Host.Engine.Scenes.Load("TableList");
        Host.AdvanceUntil(() => Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().AcceptsInput, conditionDescription: "the bets");
        Host.Click("TableList/quick");
        Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "a table");
        OwnHand hand = Host.Find("MauBinh/hand layer").Get<OwnHand>("hand");
        ProgressRing ring = Host.Find("MauBinh/seat0/ring").Get<ProgressRing>();
        // The hand is complete with 13 cards, and the ring must be running because its remaining
        // time is compared later.
        Host.AdvanceUntil(() => hand.Cards.Count == 13 && ring.RemainingSeconds > 0, 60, "the cards");
        Host.Advance(3);
        Host.Drag(TestHost.GetCentre(hand.Cards[0].Node), TestHost.GetCentre(hand.Cards[12].Node));
        // Recorded after the drag, so it is the player's own order that has to survive, not the
        // order in which the cards were dealt.
        int[] order = [.. hand.Cards.Select(static card => card.Code)];
        double secondsBefore = ring.RemainingSeconds;
        SuspendComputer(20);
        Assert.Equal(order, hand.Cards.Select(static card => card.Code));
        // About 20.5 seconds pass, 20 of them asleep, so the ring must have lost between 20 and
        // 22.
        Assert.InRange(ring.RemainingSeconds, secondsBefore - 22, secondsBefore - 20);
    }
}
