using Korval.Common;
using Korval.Games.TaiXiu;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Tests.TaiXiu;

/// <summary>The window against a server that says what the test wants.</summary>
public sealed class TaiXiuTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly Weather weather = new();
    private readonly List<string> requests = [];
    private readonly List<(long Gold, int Side)> bets = [];
    private string phase = "bet";
    private int seconds = 40;
    private (long Tai, long Xiu) own;

    public TaiXiuTests()
    {
        client.Road = link => new RoughLink(link, client.Server.Clock, weather);
        client.LogIn();
        client.Server.OnPlayer("TAIXIU.ENTER", (session, _) =>
        {
            requests.Add("enter");
            session.Reply("TAIXIU.ENTER", reply => reply.WriteString(phase).WriteByte(seconds).WriteInt(12).WriteInt(1234).WriteLong(5_000_000_000).WriteLong(70)
                .WriteLong(own.Tai).WriteLong(own.Xiu).WriteByte(3).WriteByte(0).WriteByte(1).WriteByte(1).WriteInt(128_405));
        });
        client.Server.OnPlayer("TAIXIU.EXIT", (session, _) =>
        {
            requests.Add("exit");
            session.Reply("TAIXIU.EXIT");
        });
        client.Server.OnPlayer("TAIXIU.BET", (session, request) =>
        {
            bets.Add((request.ReadLong(), request.ReadByte()));
            client.Server.Clock.After(0.3, () => session.Reply("TAIXIU.BET"));
        });
        Host.Engine.Add(new SoundManager(Host.Engine));
        MiniGameScreens.Add(Host.Engine);
        TaiXiuGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Node Window => Host.Find("Windows/taixiu/window");
    private string Text(string path) => Window.Find(path) is { } node ? node.Get<Label>().PlainText : throw new InvalidOperationException(path);
    private bool Shown(string path) => Window.Find(path)!.ActiveInTree;

    /// <summary>From now on the server is as far away as the real one.</summary>
    private void MoveAway(int seed = 1)
    {
        Weather far = Weather.Far(seed);
        (weather.Delay, weather.DelayThere) = (far.Delay, far.DelayThere);
    }

    private void Open()
    {
        client.Games.Open(TaiXiuGame.Info.Id);
        Host.Advance(0.6);
    }

    private void Push(string command, Action<OutgoingRequest> write)
    {
        client.Link!.Session!.Push("TAIXIU." + command, note => write(note.WriteByte(0)));
        Host.Frame();
    }

    private void ShowResult(int side, params int[] dice) =>
        Push("SHOW_RESULT", note => note.WriteByte(dice[0]).WriteByte(dice[1]).WriteByte(dice[2]).WriteByte(side).WriteInt(15));

    private void Bet(string side, string amount)
    {
        Host.Click($"Windows/taixiu/window/{side}/enter");
        Host.Advance(0.3);
        Host.Engine.Input.Type(amount);
        Host.PressKey(Key.Enter);
    }

    [Fact]
    public void Button_and_window_follow_one_round_whoever_is_open()
    {
        HouseRound house = Host.Engine.Get<HouseRound>();
        Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        Host.Advance(1.5);
        Assert.Equal((40, true), (house.SecondsAt(Host.Now), house.Betting));

        Open();
        Assert.True(house.InSight);
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(0.5);
        Assert.Equal(["enter", "enter", "exit", "enter"], requests);
        Push("SELL_GATE", static note => note.WriteByte(5));
        Assert.Equal((5, false, false), (house.SecondsAt(Host.Now), house.Betting, house.InSight));
        ShowResult(1, 1, 2, 3);
        Assert.Equal(1, house.Winner);
        Push("PREPARE", static note => note.WriteByte(5));
        Assert.Null(house.Winner);
    }

    [Fact]
    public void Who_comes_back_finds_his_bets_adds_to_them_and_gets_the_right_sum_back()
    {
        own = (50_000, 0);
        Open();
        Assert.Equal(("5,000,000,000", "50,000", "1,234"), (Text("tai/pot/gold"), Text("tai/own/gold"), Text("xiu/players")));
        Bet("xiu", "7000");
        Host.Advance(1);
        Assert.Equal(("50,000", "7,000"), (Text("tai/own/gold"), Text("xiu/own/gold")));

        Push("SELL_GATE", static note => note.WriteByte(5));
        Push("REFUND", static note => note.WriteLong(30_000).WriteByte(0));
        Host.Advance(2.2);
        Assert.Equal("Trả lại 20,000 Gold cửa TÀI", Text("told/note/text"));
        Assert.Equal(("30,000", "2,020,000"), (Text("tai/own/gold"), Text("balance/amount")));
        client.Session.UpdateBalance("chip", 2_020_000); // told later, it is the same money
        Push("REFUND", static note => note.WriteLong(25_000).WriteByte(0));
        Host.Advance(1);
        Assert.Equal("2,020,000", Text("balance/amount"));
    }

    [Theory]
    [InlineData("before the bets are closed")]
    [InlineData("before the refund")]
    [InlineData("after it")]
    [InlineData("never")]
    public void What_comes_back_is_counted_once_whenever_the_balance_is_told(string told)
    {
        own = (50_000, 0);
        Open();
        Tell("before the bets are closed");
        Push("SELL_GATE", static note => note.WriteByte(5));
        Tell("before the refund");
        Push("REFUND", static note => note.WriteLong(30_000).WriteByte(0));
        Tell("after it");
        Host.Advance(2.2);
        Assert.Equal("2,020,000", Text("balance/amount"));

        void Tell(string now)
        {
            if (now == told)
            {
                client.Session.UpdateBalance("chip", 2_020_000);
                client.Session.UpdateBalance("chip", 2_020_000);
            }
        }
    }

    [Fact]
    public void Two_quick_bets_are_each_counted_on_their_side()
    {
        Open();
        Bet("tai", "1000");
        Bet("xiu", "500");
        Host.Advance(2);
        Assert.Equal([(1000, 0), (500, 1)], bets);
        Assert.Equal(("1,000", "500"), (Text("tai/own/gold"), Text("xiu/own/gold")));
    }

    /// <summary>After ten seconds.</summary>
    private void AnswerBetsLate() => client.Server.OnPlayer("TAIXIU.BET", (session, request) =>
    {
        bets.Add((request.ReadLong(), request.ReadByte()));
        client.Server.Clock.After(10, () => session.Reply("TAIXIU.BET"));
    });

    [Fact]
    public void A_bet_belongs_to_its_round_however_late_it_is_answered()
    {
        AnswerBetsLate();
        Open();
        Bet("tai", "1000");
        Bet("xiu", "500");
        Push("PREPARE", static note => note.WriteByte(5));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Host.Advance(1);
        Assert.False(Window.Get<Button>("tai/enter").Waiting);
        Host.Advance(12);
        Assert.Equal([(1000, 0), (500, 1)], bets);
        Assert.Equal(("0", "0"), (Text("tai/own/gold"), Text("xiu/own/gold")));
    }

    [Fact]
    public void What_a_refund_leaves_of_a_bet_is_all_of_it_however_late_that_is_answered()
    {
        AnswerBetsLate();
        Open();
        Bet("tai", "1000");
        Push("SELL_GATE", static note => note.WriteByte(5));
        Push("REFUND", static note => note.WriteLong(400).WriteByte(0));
        Host.Advance(12);
        Assert.Equal("400", Text("tai/own/gold"));
    }

    [Fact]
    public void How_the_last_round_stood_does_not_undo_the_bets_of_the_next()
    {
        Open();
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(0.5);
        client.Server.OnPlayer("TAIXIU.ENTER", (session, _) => client.Server.Clock.After(5, () => session.Reply("TAIXIU.ENTER", static reply => reply
            .WriteString("prepare").WriteByte(2).WriteInt(0).WriteInt(0).WriteLong(0).WriteLong(0).WriteLong(0).WriteLong(0).WriteByte(0).WriteInt(128_405))));
        Open();
        Push("PREPARE", static note => note.WriteByte(5));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Bet("tai", "1000");
        Host.Advance(6);
        Assert.Equal(("1,000", "Phiên 128406"), (Text("tai/own/gold"), Text("session")));
    }

    [Fact]
    public void After_a_double_press_on_a_side_the_keys_still_type_the_bet()
    {
        Open();
        System.Numerics.Vector2 button = TestHost.MiddleOf(Window.Find("xiu/enter")!);
        Host.ClickAt(button);
        Host.Advance(0.15); // the keypad comes to lie there
        Host.ClickAt(button);
        Host.Advance(0.3);
        Host.Engine.Input.Type("2000");
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Assert.Equal([(2000, 1)], bets);
    }

    [Theory]
    [InlineData("1234", "1,234")]
    [InlineData("1234<", "123")]
    [InlineData("999999000", "999,999,000")]
    [InlineData("9999999999", "999,999,999")]
    [InlineData("5<", "0")]
    public void Amounts_are_typed_in_groups_and_stop_at_nine_digits(string typed, string shown)
    {
        Open();
        Host.Click("Windows/taixiu/window/tai/enter");
        Host.Advance(0.3);
        foreach (char key in typed)
        {
            Host.Click("keypad/key" + (key == '<' ? "-1" : key.ToString()));
        }

        Assert.Equal((shown, shown), (Text("typing/gold"), Text("keypad/amount")));
        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(0.5);
        Assert.False(Shown("keypad"));
        Assert.Empty(bets);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // where the keypad lies in the window
    public void A_chip_taken_before_the_side_is_its_amount(bool overTable)
    {
        if (overTable)
        {
            Host.Show(new("table", Box.All, new SpokenTable())).ToBack();
        }

        Open();
        Host.Click("chip2");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.3);
        Assert.All((string[])["chip8", "close", "tai/enter"], part => Assert.Equal(part != "tai/enter" || !overTable, Host.Engine.Input.CanReach(Window.Find(part)!)));
        Assert.Equal("10,000", Text("keypad/amount"));
        Host.Click("chip0");
        Host.PressKey(Key.Enter); // as with a typed amount
        Host.Advance(0.5);
        Assert.Equal([(1000, 1)], bets);
    }

    [Theory]
    [InlineData("hand")]
    [InlineData("time")]
    [InlineData("game over")]
    public void A_covered_result_is_told_once_and_not_before(string way)
    {
        Open();
        Host.Click("molding");
        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Push("DIVIDE_CHIP", static note => note.WriteInt(280_000));
        Host.Advance(4);
        Assert.Equal(("?", false, false), (Text("sign/number"), Shown("wins"), Shown("told/won")));

        switch (way)
        {
            case "hand":
                System.Numerics.Vector2 bowl = TestHost.MiddleOf(Window.Find("bowl")!);
                Host.Drag(bowl, bowl + new System.Numerics.Vector2(40, 0), steps: 20);
                Assert.False(Shown("wins"));
                Host.Drag(bowl + new System.Numerics.Vector2(40, 0), bowl + new System.Numerics.Vector2(250, 0), steps: 20);
                break;
            case "time":
                Host.Advance(6.5);
                break;
            default:
                Push("GAMEOVER", static note => note.WriteByte(1).WriteByte(0));
                break;
        }

        Host.Advance(2);
        Assert.Equal(("14", true, "+ 280,000"), (Text("sign/number"), Shown("wins"), Text("told/won/gold")));
        Assert.Equal("taixiu/big-wins", Window.Get<Picture>("wins").Name);
        Push("PREPARE", static note => note.WriteByte(5));
        Assert.False(Shown("wins") || Shown("bowl") || Shown("dice"));
    }

    [Fact]
    public void A_newer_message_outlives_the_time_of_the_one_before()
    {
        own = (50_000, 50_000);
        Open();
        Push("SELL_GATE", static note => note.WriteByte(5));
        Push("REFUND", static note => note.WriteLong(30_000).WriteByte(0));
        Host.Advance(3);
        Push("REFUND", static note => note.WriteLong(10_000).WriteByte(1));
        Host.Advance(2);
        Assert.True(Shown("told/note"));
        Host.Advance(2.5);
        Assert.False(Shown("told/note"));
    }

    /// <summary>The strip has big, small, small.</summary>
    [Theory]
    [InlineData("sssssssbss", 0, 8)]
    [InlineData("bss", 2, 3)]
    [InlineData("ss", 0, 0)]
    [InlineData("bssb", 0, 1)] // the report has the newest round first
    [InlineData("bssb", 2, 3)]
    [InlineData("ssbs", 0, 3)] // or the strip
    [InlineData("ssbs", 2, 0)]
    public void A_result_in_the_strip_leads_to_its_round(string reported, int cell, int expected)
    {
        int asked = 0;
        client.Server.OnPlayer("TAIXIU.REPORT", (session, _) => session.Reply("TAIXIU.REPORT", reply =>
        {
            reply.WriteInt(reported.Length);
            for (int i = 0; i < reported.Length; i++)
            {
                reply.WriteInt(i + 1).WriteInt(1).WriteInt(2).WriteInt(3).WriteInt(reported[i] == 'b' ? 11 : 6);
            }
        }));
        client.Server.OnPlayer("TAIXIU.MATCH_INFO", (session, request) =>
        {
            asked = request.ReadInt();
            session.Reply("TAIXIU.MATCH_INFO", static reply => reply.WriteByte(1).WriteByte(2).WriteByte(3).WriteByte(1));
        });
        Open();
        MoveAway();
        Host.Click("cell" + cell);
        Host.Advance(3);
        Assert.Equal((expected, expected > 0), (asked, Shown("detail")));
    }

    [Theory]
    [InlineData(98_000, "won/gold", "+ 98,000")]
    [InlineData(-50_000, "note/text", "- 50,000")]
    public void Who_has_come_too_late_for_the_dice_still_hears_what_they_have_brought(int change, string place, string expected)
    {
        phase = "showResult";
        MoveAway();
        Open();
        Push("DIVIDE_CHIP", note => note.WriteInt(change)); // right behind the answer
        Host.Advance(2.4);
        Assert.Equal((true, expected), (Shown("told/" + place), Text("told/" + place)));
    }

    [Fact]
    public void A_game_that_the_house_has_switched_off_says_so_to_who_opens_it_and_not_to_who_leaves()
    {
        foreach (string command in (string[])["TAIXIU.ENTER", "TAIXIU.EXIT"])
        {
            client.Server.OnPlayer(command, static (_, _) => throw new Korval.Practice.RefusedException("Trò chơi đang đóng."));
        }

        MoveAway();
        Open();
        Host.Advance(2);
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(60);
        Assert.Equal(["Trò chơi đang đóng."], client.Panels.Said);
    }

    [Fact]
    public void A_round_that_is_called_off_gives_the_stakes_back_and_shows_it()
    {
        own = (50_000, 0);
        Open();
        ShowResult(1, 1, 2, 3);
        client.Session.UpdateBalance("chip", 3_000_000); // nothing may tell it before the dice
        Host.Advance(1);
        Assert.NotEqual("3,000,000", Text("balance/amount"));
        Push("PREPARE", static note => note.WriteByte(5));
        Host.Advance(2.2);
        Assert.Equal("3,000,000", Text("balance/amount"));
    }

    [Fact]
    public void A_round_that_begins_at_once_begins_without_old_bets_and_dice()
    {
        own = (50_000, 0);
        Open();
        ShowResult(1, 1, 2, 3);
        Host.Advance(5);
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Host.Advance(1);
        Assert.Equal(("0", false), (Text("tai/own/gold"), Shown("dice")));
    }

    [Fact]
    public void Gold_from_elsewhere_does_not_wait_for_a_loss_that_is_never_told()
    {
        own = (50_000, 0);
        Open();
        ShowResult(1, 1, 2, 3);
        Host.Advance(9);
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(2.2);
        Assert.Equal("3,000,000", Text("balance/amount"));
    }

    [Theory]
    [InlineData("showResult", 7, "VUI LÒNG CHỜ", false)]
    [InlineData("bet", 10, "ĐẶT CỬA", true)]
    public void Who_comes_late_sees_what_he_can_do_and_how_far_the_round_is(string state, int left, string said, bool canBet)
    {
        (phase, seconds, own) = (state, left, (50_000, 0));
        Open();
        Assert.Equal((said, "50,000", canBet), (Text("clock/phase"), Text("tai/own/gold"), !Window.Find("stakes")!.Locked));
        if (canBet)
        {
            Assert.Equal(0.2f, Window.Get<Ring>("clock/ring").Share, 0.02f); // of fifty seconds
        }
    }

    /// <summary>The link has stood still, and all comes at once.</summary>
    [Theory]
    [InlineData(0, "Phiên trước: +98,000 Gold")]
    [InlineData(6, null)]
    public void Whose_next_round_begins_before_he_has_seen_the_dice_reads_what_they_have_brought(double seen, string? told)
    {
        own = (50_000, 0);
        Open();
        ShowResult(0, 6, 3, 5);
        Push("DIVIDE_CHIP", static note => note.WriteInt(98_000));
        Host.Advance(seen);
        Push("PREPARE", static note => note.WriteByte(5));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Assert.Equal(told, Window.Find("toast/text") is { ActiveInTree: true } toast ? toast.Get<Label>().PlainText : null);
    }

    [Fact]
    public void A_win_that_comes_late_is_not_that_of_the_next_round()
    {
        own = (50_000, 0);
        Open();
        ShowResult(0, 6, 3, 5);
        Push("PREPARE", static note => note.WriteByte(5));
        Push("DIVIDE_CHIP", static note => note.WriteInt(98_000));
        Assert.Equal("Phiên trước: +98,000 Gold", Text("toast/text"));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Push("SELL_GATE", static note => note.WriteByte(5));
        ShowResult(1, 1, 1, 1);
        Host.Advance(4);
        Assert.Equal((true, false), (Shown("wins"), Shown("told/won")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_round_that_is_over_as_soon_as_it_is_decided_tells_nothing_before_the_dice(bool byHand)
    {
        Open();
        if (byHand)
        {
            Host.Click("molding");
        }

        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Push("GAMEOVER", static note => note.WriteByte(4).WriteByte(0).WriteByte(1).WriteByte(1).WriteByte(0));
        Host.Advance(1);
        Assert.Equal((false, false), (Shown("wins"), Shown("cell3")));
        Host.Advance(byHand ? 10 : 2);
        Assert.Equal(("14", true, true, "taixiu/die-6"), (Text("sign/number"), Shown("wins"), Shown("cell3"), Window.Get<Picture>("dice/die0").Name));
        Assert.True(Shown("dice"));
    }

    [Fact]
    public void No_list_tells_of_a_covered_result()
    {
        client.Server.OnPlayer("TAIXIU.GET_INFO", static (session, _) => session.Reply("TAIXIU.GET_INFO", static reply => reply.WriteList([5, 4], static (row, last) =>
            row.WriteString($"#12840{last}").WriteString("").WriteString("1,000").WriteString("Tài").WriteString("6-3-5").WriteString("14").WriteString("2,000").WriteString(""))));
        client.Server.OnPlayer("TAIXIU.REPORT", static (session, _) => session.Reply("TAIXIU.REPORT", static reply =>
            reply.WriteInt(2).WriteInt(128_404).WriteInt(1).WriteInt(1).WriteInt(1).WriteInt(3).WriteInt(128_405).WriteInt(6).WriteInt(3).WriteInt(5).WriteInt(14)));
        Open();
        Host.Click("molding");
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        Assert.Equal((1, "Phiên gần nhất (#128404)"), Read());
        Push("GAMEOVER", static note => note.WriteByte(1).WriteByte(0));
        Host.Advance(1);
        Assert.Equal((2, "Phiên gần nhất (#128405)"), Read());

        (int Bets, string Latest) Read()
        {
            Host.Click("Windows/taixiu/window/history button");
            Host.Advance(0.5);
            int bets = Window.Find("history")!.All<Label>().Count(static label => label.PlainText.StartsWith("#1284", StringComparison.Ordinal));
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
            Host.Click("trend");
            Host.Advance(0.5);
            string latest = Text("trend board/panel/latest");
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
            return (bets, latest);
        }
    }

    [Fact]
    public void Who_comes_back_to_a_covered_result_does_not_read_it_in_the_strip()
    {
        phase = "showResult"; // by then the server's list has the new one
        Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        Host.Advance(1.5);
        Push("GAMEOVER", static note => note.WriteByte(1).WriteByte(0));
        ShowResult(1, 1, 2, 3);
        client.Games.Open(TaiXiuGame.Info.Id);
        Host.Click("molding");
        Host.Advance(0.6);
        Assert.False(Shown("cell2"));
    }

    [Fact]
    public void A_result_that_is_told_twice_is_uncovered_once()
    {
        Open();
        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        ShowResult(0, 6, 3, 5);
        Host.Advance(2);
        Assert.Equal((true, false, "14"), (Shown("wins"), Shown("bowl"), Text("sign/number")));
    }

    [Fact]
    public void Odd_news_cost_only_themselves()
    {
        Host.OddFrames = true;
        Open();
        ShowResult(2, 7, 0, 3);
        Push("REFUND", static note => note.WriteLong(5).WriteByte(9));
        Push("PREPARE", static _ => { }); // ends before its seconds
        Host.Advance(3);
        Assert.False(Shown("dice"));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Assert.Equal(("50", "Phiên 128406"), (Text("clock/seconds"), Text("session")));
    }
}
