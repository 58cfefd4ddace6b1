namespace Korval.Tests.TaiXiu;

/// <summary>What the player bets, and what comes back of it.</summary>
public sealed partial class TaiXiuTests
{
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

    /// <param name="told">When the server tells of it.</param>
    /// <param name="paid">At the card table, since the bets were closed.</param>
    [Theory]
    [InlineData("before the bets are closed")]
    [InlineData("before the bets are closed", 500)]
    [InlineData("before the refund")]
    [InlineData("before the refund", 500)]
    [InlineData("before the refund", 50_000)] // as a late bet is
    [InlineData("after it")]
    [InlineData("never")]
    [InlineData("never", 500)]
    public void What_comes_back_is_counted_once_whenever_the_balance_is_told(string told, int paid = 0)
    {
        SpokenTable table = new();
        if (paid > 0)
        {
            Host.Show(new("table", Box.FillParent, table)).SendToBack();
        }

        own = (50_000, 0);
        Open();
        List<string> heard = [];
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        Tell("before the bets are closed", 2_020_000);
        Push("SELL_GATE", static note => note.WriteByte(5));
        client.Session.UpdateBalance("chip", client.Session.chipBalance - paid);
        Tell("before the refund", 2_020_000 - paid);
        Push("REFUND", static note => note.WriteLong(30_000).WriteByte(0));
        Tell("after it", 2_020_000);
        Host.Advance(2.2);
        Assert.Equal($"{2_020_000 - paid:N0}", Text("balance/amount"));
        Assert.Equal((told, paid) is ("never", > 0) ? [$"-1: {2_020_000 - paid} {client.Session.manBalance}"] : [], table.Said);
        Assert.Single(heard, "CountDown");

        void Tell(string now, long balance)
        {
            if (now == told)
            {
                client.Session.UpdateBalance("chip", balance);
                client.Session.UpdateBalance("chip", balance);
            }
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_comes_back_before_the_bets_are_closed_is_counted_once(bool told)
    {
        own = (50_000, 0);
        Open();
        Push("SELL_GATE", static note => note.WriteByte(5)); // the round before
        Push("START", static note => note.WriteByte(50).WriteInt(128_405));
        client.Session.UpdateBalance("chip", 1_500_000);
        Host.Advance(5);
        client.Session.UpdateBalance("chip", told ? 1_520_000 : 1_500_000);
        Push("REFUND", static note => note.WriteLong(30_000).WriteByte(0));
        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(2.2);
        Assert.Equal(1_520_000, client.Session.chipBalance);
    }

    [Fact]
    public void Bets_that_are_closed_and_never_decided_hide_no_Gold_for_ever()
    {
        own = (50_000, 0);
        Open();
        Push("SELL_GATE", static note => note.WriteByte(5));
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(10);
        Assert.NotEqual("3,000,000", Text("balance/amount")); // the dice can be late
        Host.Advance(10);
        Assert.Equal("3,000,000", Text("balance/amount"));
    }

    [Theory]
    [InlineData(0, "Bạn chưa đặt cược phiên nào.")]
    [InlineData(50_000, "Phiên bạn đặt cược chưa kết thúc.")]
    public void An_empty_list_of_bets_does_not_deny_the_one_that_is_running(int bet, string expected)
    {
        client.Server.OnPlayerCommand("TAIXIU.GET_INFO", static (session, _) => session.Reply("TAIXIU.GET_INFO", static reply => reply.WriteByte(0)));
        own = (0, bet);
        Open();
        Host.Click("Windows/taixiu/window/history button");
        Host.Advance(0.5);
        Assert.Equal((true, expected), (Shown("history/empty/text"), Text("history/empty/text")));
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
    private void AnswerBetsLate() => client.Server.OnPlayerCommand("TAIXIU.BET", (session, request) =>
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

    /// <summary>The state of the round is asked for again after a sleep, and is told before the bet is answered.</summary>
    /// <param name="told">The server has taken the bet by then.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_bet_that_is_told_before_it_is_answered_counts_once(bool told)
    {
        AnswerBetsLate();
        Open();
        Bet("tai", "1000");
        Host.Advance(1);
        Host.Click("Windows/taixiu/window/tai/half"); // it waits as the button below it does
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/taixiu/keypad").ActiveInTree);
        own = (told ? 1_000 : 0, 0);
        Host.Engine.Resumed.Raise(10);
        Host.Advance(1);
        Assert.Equal(told ? "1,000" : "0", Text("tai/own/gold"));
        Host.Advance(12);
        Assert.Equal("1,000", Text("tai/own/gold"));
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
        client.Server.OnPlayerCommand("TAIXIU.ENTER", (session, _) => client.Server.Clock.After(5, () => session.Reply("TAIXIU.ENTER", static reply => reply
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
        Assert.Equal(shown != "0", Window.Find("toast") != null); // nobody thinks that it was taken
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // where the keypad lies in the window
    public void A_chip_taken_before_the_side_is_its_amount(bool overTable)
    {
        if (overTable)
        {
            Host.Show(new("table", Box.FillParent, new SpokenTable())).SendToBack();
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
}
