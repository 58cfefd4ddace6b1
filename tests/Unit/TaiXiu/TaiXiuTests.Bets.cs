/*
 * Checks how bets, refunds and balance updates combine when they arrive early, late, twice or not
 * at all. A test sets the state the fake server will report, such as ownBets, then opens the
 * window, which loads that state, and from there sends server events and advances the clock.
 * Expectations are read from the window's labels, from requestedBets, which records what the
 * client asked for, and from the session's balance. Sides are numbered 0 for tai and 1 for xiu
 * throughout.
 */
namespace Korval.Tests.TaiXiu;

/// <summary>Bets and refunds.</summary>
public sealed partial class TaiXiuTests
{
    [Fact]
    public void A_refund_is_correct_for_a_bet_placed_before_the_window_opened()
    {
        // This must be set before the window opens, because the state loaded then is where the
        // client learns of the earlier stake.
        ownBets = (50_000, 0);
        OpenWindow();
        Assert.Equal(("5,000,000,000", "50,000", "1,234"), (GetText("tai/pot/gold"), GetText("tai/own/gold"), GetText("xiu/players")));
        Bet("xiu", "7000");
        Host.Advance(1);
        Assert.Equal(("50,000", "7,000"), (GetText("tai/own/gold"), GetText("xiu/own/gold")));

        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        // The event carries the stake that remains, not the sum returned: 50,000 becomes 30,000,
        // so 20,000 goes back and the balance rises from 2,000,000 to 2,020,000.
        SendEvent("REFUND", static message => message.WriteLong(30_000).WriteByte(0));
        Host.Advance(2.2);
        Assert.Equal("Trả lại 20,000 Gold cửa TÀI", GetText("told/note/text"));
        Assert.Equal(("30,000", "2,020,000"), (GetText("tai/own/gold"), GetText("balance/amount")));
        client.Session.UpdateBalance("chip", 2_020_000); // a late update that already includes the refund
        // This refund lowers the stake by another 5,000, yet the label must still read 2,020,000
        // one second later.
        SendEvent("REFUND", static message => message.WriteLong(25_000).WriteByte(0));
        Host.Advance(1);
        Assert.Equal("2,020,000", GetText("balance/amount"));
    }

    /// <param name="balanceArrives">When the server sends the balance that includes the refund.</param>
    /// <param name="paidAtTable">The Gold that the player has paid at a card table since betting closed.</param>
    [Theory]
    [InlineData("before the bets are closed")]
    [InlineData("before the bets are closed", 500)]
    [InlineData("before the refund")]
    [InlineData("before the refund", 500)]
    [InlineData("before the refund", 50_000)] // the server deducts a bet late
    [InlineData("after it")]
    [InlineData("never")]
    [InlineData("never", 500)]
    public void A_refund_is_counted_once_no_matter_when_the_new_balance_arrives(string balanceArrives, int paidAtTable = 0)
    {
        // The table records the balance changes it is told about, and is only shown in the cases
        // where something is paid at it.
        RecordingCardTable table = new();
        if (paidAtTable > 0)
        {
            Host.Show(new("table", Box.FillParent, table)).SendToBack();
        }

        ownBets = (50_000, 0);
        OpenWindow();
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        SendBalanceIf("before the bets are closed", 2_020_000);
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        // A payment changes the balance between the closing of bets and the refund, so the client
        // cannot recognise an included refund by comparing with one fixed number.
        client.Session.UpdateBalance("chip", client.Session.chipBalance - paidAtTable);
        SendBalanceIf("before the refund", 2_020_000 - paidAtTable);
        SendEvent("REFUND", static message => message.WriteLong(30_000).WriteByte(0));
        SendBalanceIf("after it", 2_020_000);
        Host.Advance(2.2);
        Assert.Equal($"{2_020_000 - paidAtTable:N0}", GetText("balance/amount"));
        // The table is called only where the client has to add the refund itself. With "never" and
        // 500 the balance goes 2,000,000, 1,999,500, 2,019,500, and the last step is the one call.
        // In the other cases the server's own update already contains the refund.
        Assert.Equal((balanceArrives, paidAtTable) is ("never", > 0) ? [$"-1: {2_020_000 - paidAtTable} {client.Session.manBalance}"] : [], table.Calls);
        // The countdown sound must play exactly once, however the updates are ordered.
        Assert.Single(playedSounds, "CountDown");

        void SendBalanceIf(string moment, long balance)
        {
            if (moment == balanceArrives)
            {
                // Sent twice on purpose: an identical repeated update must not be mistaken for
                // another change.
                client.Session.UpdateBalance("chip", balance);
                client.Session.UpdateBalance("chip", balance);
            }
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_refund_that_arrives_during_betting_is_counted_once(bool isBalanceSent)
    {
        ownBets = (50_000, 0);
        OpenWindow();
        SendEvent("SELL_GATE", static message => message.WriteByte(5)); // this event belongs to the previous round
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_405));
        client.Session.UpdateBalance("chip", 1_500_000);
        Host.Advance(5);
        // Without the refund the same 1,500,000 is repeated. The client must then add the 20,000
        // itself, while in the other case it must not, so both end at 1,520,000.
        client.Session.UpdateBalance("chip", isBalanceSent ? 1_520_000 : 1_500_000);
        SendEvent("REFUND", static message => message.WriteLong(30_000).WriteByte(0));
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Host.Advance(2.2);
        Assert.Equal(1_520_000, client.Session.chipBalance);
    }

    [Fact]
    public void The_balance_is_updated_even_if_the_server_never_sends_the_dice()
    {
        ownBets = (50_000, 0);
        OpenWindow();
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(10);
        // The new balance could give away the result, so it is held back while dice may still
        // come. The client has to give up waiting somewhere between 10 and 20 seconds after the
        // bets closed.
        Assert.NotEqual("3,000,000", GetText("balance/amount")); // the dice may just be late
        Host.Advance(10);
        Assert.Equal("3,000,000", GetText("balance/amount"));
    }

    [Theory]
    [InlineData(0, "Bạn chưa đặt cược phiên nào.")]
    [InlineData(50_000, "Phiên bạn đặt cược chưa kết thúc.")]
    public void An_empty_bet_history_explains_that_the_current_round_is_still_running(int bet, string expected)
    {
        // The zero byte makes the history list empty, so the message can depend only on whether
        // the player has a stake in the running round.
        client.Server.OnPlayerCommand("TAIXIU.GET_INFO", static (session, _) => session.Reply("TAIXIU.GET_INFO", static reply => reply.WriteByte(0)));
        ownBets = (0, bet);
        OpenWindow();
        Host.Click("Windows/taixiu/window/history button");
        Host.Advance(0.5);
        Assert.Equal((true, expected), (IsShown("history/empty/text"), GetText("history/empty/text")));
    }

    [Fact]
    public void Two_bets_in_quick_succession_count_for_the_right_sides()
    {
        OpenWindow();
        Bet("tai", "1000");
        // There is no pause after the first bet, so the two replies must each be credited to their
        // own side.
        Bet("xiu", "500");
        Host.Advance(2);
        Assert.Equal([(1000, 0), (500, 1)], requestedBets);
        Assert.Equal(("1,000", "500"), (GetText("tai/own/gold"), GetText("xiu/own/gold")));
    }

    /// <summary>Makes the server reply to bets after ten seconds.</summary>
    private void DelayBetReplies() => client.Server.OnPlayerCommand("TAIXIU.BET", (session, request) =>
    {
        // The request is recorded on arrival, amount first and then side, so a test can check it
        // long before the reply is due.
        requestedBets.Add((request.ReadLong(), request.ReadByte()));
        client.Server.Clock.After(10, () => session.Reply("TAIXIU.BET"));
    });

    [Fact]
    public void A_late_reply_to_a_bet_does_not_affect_the_next_round()
    {
        DelayBetReplies();
        OpenWindow();
        Bet("tai", "1000");
        Bet("xiu", "500");
        // Both bets are still unanswered when the next round starts. Its buttons must not wait for
        // the old replies, and those replies, due after ten seconds, must leave the new stakes at
        // zero.
        SendEvent("PREPARE", static message => message.WriteByte(5));
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_406));
        Host.Advance(1);
        Assert.False(Window.Get<Button>("tai/enter").Waiting);
        Host.Advance(12);
        Assert.Equal([(1000, 0), (500, 1)], requestedBets);
        Assert.Equal(("0", "0"), (GetText("tai/own/gold"), GetText("xiu/own/gold")));
    }

    /// <summary>
    /// After the computer has been suspended, the client requests the state of the round again. That reply arrives before the
    /// reply to the bet.
    /// </summary>
    /// <param name="isBetIncluded">Whether the state of the round already includes the bet.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_pending_bet_is_counted_once_when_the_round_state_is_reloaded(bool isBetIncluded)
    {
        DelayBetReplies();
        OpenWindow();
        Bet("tai", "1000");
        Host.Advance(1);
        Host.Click("Windows/taixiu/window/tai/half"); // the click is ignored while the bet is pending
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/taixiu/keypad").ActiveInTree);
        // From here on the server reports the round with or without the pending bet. If it is
        // included, the later reply must not turn 1,000 into 2,000; if not, the label shows 0
        // until the reply adds the 1,000.
        ownBets = (isBetIncluded ? 1_000 : 0, 0);
        Host.Engine.Resumed.Raise(10);
        Host.Advance(1);
        Assert.Equal(isBetIncluded ? "1,000" : "0", GetText("tai/own/gold"));
        Host.Advance(12);
        Assert.Equal("1,000", GetText("tai/own/gold"));
    }

    [Fact]
    public void A_late_reply_does_not_increase_a_partly_refunded_bet()
    {
        DelayBetReplies();
        OpenWindow();
        Bet("tai", "1000");
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        SendEvent("REFUND", static message => message.WriteLong(400).WriteByte(0));
        Host.Advance(12);
        // The reply comes after the refund has cut the stake to 400. Adding the bet then would
        // show 1,400 instead.
        Assert.Equal("400", GetText("tai/own/gold"));
    }

    [Fact]
    public void New_bets_are_kept_when_the_state_of_the_previous_round_arrives_late()
    {
        OpenWindow();
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(0.5);
        // Replaced only after the first opening, so that just the second one gets the slow answer.
        // The answer describes round 128,405 with no stakes and lands five seconds later, when
        // 128,406 is already taking bets. The client must ignore it because of its round number,
        // or the bet of 1,000 would vanish.
        client.Server.OnPlayerCommand("TAIXIU.ENTER", (session, _) => client.Server.Clock.After(5, () => session.Reply("TAIXIU.ENTER", static reply => reply
            .WriteString("prepare").WriteByte(2).WriteInt(0).WriteInt(0).WriteLong(0).WriteLong(0).WriteLong(0).WriteLong(0).WriteByte(0).WriteInt(128_405))));
        OpenWindow();
        SendEvent("PREPARE", static message => message.WriteByte(5));
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_406));
        Bet("tai", "1000");
        Host.Advance(6);
        Assert.Equal(("1,000", "Phiên 128406"), (GetText("tai/own/gold"), GetText("session")));
    }

    [Fact]
    public void The_player_can_type_a_bet_after_double_clicking_a_side()
    {
        OpenWindow();
        System.Numerics.Vector2 button = TestHost.GetCentre(Window.Find("xiu/enter")!);
        Host.ClickAt(button);
        Host.Advance(0.15); // meanwhile the keypad opens under the pointer
        // The second click hits whatever the keypad has put at this point. It must neither enter a
        // digit nor close the keypad, which the request for exactly 2,000 proves.
        Host.ClickAt(button);
        Host.Advance(0.3);
        Host.Engine.Input.TypeText("2000");
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Assert.Equal([(2000, 1)], requestedBets);
    }

    [Theory]
    [InlineData("1234", "1,234")]
    [InlineData("1234<", "123")]
    [InlineData("999999000", "999,999,000")]
    [InlineData("9999999999", "999,999,999")]
    [InlineData("5<", "0")]
    public void Typed_amounts_have_thousands_separators_and_at_most_nine_digits(string typed, string shown)
    {
        OpenWindow();
        Host.Click("Windows/taixiu/window/tai/enter");
        Host.Advance(0.3);
        foreach (char key in typed)
        {
            // The character < stands for the delete key, named key-1.
            Host.Click("keypad/key" + (key == '<' ? "-1" : key.ToString()));
        }

        Assert.Equal((shown, shown), (GetText("typing/gold"), GetText("keypad/amount")));
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Host.Advance(0.5);
        // Closing the bets also closes the keypad, and the amount typed so far is dropped without
        // a request. The player is told so unless the amount was 0, as with "5<".
        Assert.False(IsShown("keypad"));
        Assert.Empty(requestedBets);
        Assert.Equal(shown != "0", Window.Find("toast") != null); // a message says that the bet was not placed
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the keypad then lies inside the window
    public void A_chip_clicked_before_selecting_a_side_becomes_the_bet_amount(bool isOverTable)
    {
        if (isOverTable)
        {
            Host.Show(new("table", Box.FillParent, new RecordingCardTable())).SendToBack();
        }

        OpenWindow();
        Host.Click("chip2");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.3);
        // Expects the other chips and the close button to stay clickable while the keypad is open.
        // The tai button is covered only when the window is over a table.
        Assert.All((string[])["chip8", "close", "tai/enter"], part => Assert.Equal(part != "tai/enter" || !isOverTable, Host.Engine.Input.IsReachable(Window.Find(part)!)));
        Assert.Equal("10,000", GetText("keypad/amount"));
        // The second chip replaces the 10,000 instead of adding to it, so 1,000 is sent and not
        // 11,000.
        Host.Click("chip0");
        Host.PressKey(Key.Enter); // Enter confirms the value of a chip like a typed amount
        Host.Advance(0.5);
        Assert.Equal([(1000, 1)], requestedBets);
    }

    [Fact]
    public void The_returned_bets_of_a_cancelled_round_appear_in_the_balance()
    {
        ownBets = (50_000, 0);
        OpenWindow();
        // The dice total 6, so the stake on tai would normally be lost. No win or loss event
        // follows; the returned money shows up only in the balance.
        ShowResult(1, 1, 2, 3);
        client.Session.UpdateBalance("chip", 3_000_000); // the new balance must stay hidden until the dice are revealed
        Host.Advance(1);
        Assert.NotEqual("3,000,000", GetText("balance/amount"));
        SendEvent("PREPARE", static message => message.WriteByte(5));
        Host.Advance(2.2);
        Assert.Equal("3,000,000", GetText("balance/amount"));
    }
}
