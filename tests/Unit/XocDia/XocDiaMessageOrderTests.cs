/*
 * Feeds table events to the client by hand, in orders a real connection could produce, and checks
 * the balances, gate lights, bets and messages on the screen. Every test goes through
 * OpenInBetting, which leaves BET and UNBET unanswered, so the test itself decides when an
 * announcement, a balance or a refusal arrives. Clicks create pending requests, SetTextAttribute
 * announces the decisions, and SendBalance delivers the account balance separately. Host.Advance
 * moves the time on, so the seconds of successive calls add up, including the 0.1 seconds inside
 * SendBalance.
 */
using Korval.Common;
using Korval.Games.XocDia;
using Korval.Look;

namespace Korval.Tests.XocDia;

/// <summary>Tests the table with late, missing or reordered server messages. The player has slot 0, the dealer has slot 4.</summary>
public sealed class XocDiaMessageOrderTests : IDisposable
{
    /// <summary>
    /// Gold is the balance before any bet. Bet is the amount announced for one unit: a click
    /// requests 1 unit, and the tests announce it as 10,000.
    /// </summary>
    private const long Gold = 12_345_678, Bet = 10_000;
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private long DisplayedBalance => Host.Find("purse/amount").Get<CountUp>().Amount;
    private long SeatBalance => Host.Find("seat0/amount").Get<CountUp>().Amount;

    private XocDiaScript OpenInBetting(int mySlot = 0)
    {
        // With handlers that do nothing, a click on a gate or on "unbet" gets no answer. Tests
        // that need to see the requests register their own BET handler afterwards.
        foreach (string command in (string[])["BET", "UNBET"])
        {
            client.Server.OnPlayerCommand(command, static (_, _) => { });
        }

        XocDiaScript table = new(client, mySlot);
        Host.Engine.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        table.StartMatch();
        table.EnterState("bet", 20);
        return table;
    }

    private void SendBalance(XocDiaScript table, long gold)
    {
        // The session gets the balance before the event is raised, so that whoever handles the
        // event and reads the session finds the new value. Slot -1 names no seat.
        client.Session.UpdateBalance("chip", gold);
        table.Table.balanceChanged(-1, gold, 0);
        Host.Advance(0.1);
    }

    [Fact]
    public void The_clock_starts_at_the_remaining_seconds_sent_by_the_server()
    {
        // The two numbers differ to show which one the clock uses: 20 is displayed, not 15.
        OpenInBetting().Script.SetTurn(0, 20, 15);
        Assert.Equal("20", Host.Find("status/seconds").Get<Label>().Text);
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(false, false)] // the server sends no balances
    public void A_bet_or_refund_changes_the_balance_only_once(bool isBalanceFirst, bool sendsBalance)
    {
        // The display must go from 12,345,678 to 12,335,678 and back. If the balance comes first,
        // it already contains the bet, and the announcement must not subtract 10,000 again; if it
        // comes second or not at all, the announcement alone must change the display.
        XocDiaScript table = OpenInBetting();
        table.Table.DelayBalance(); // as if a mini game next to the table were still showing its result
        Host.Click("gate0");
        Host.Advance(0.1);
        ReceiveEvent(Gold - Bet, "bet");
        Host.Click("unbet");
        Host.Advance(0.1);
        ReceiveEvent(Gold, "unbet");

        void ReceiveEvent(long newBalance, string attribute)
        {
            if (sendsBalance && isBalanceFirst)
            {
                SendBalance(table, newBalance);
            }

            table.SetTextAttribute(0, attribute, $"{Bet}-0");
            Assert.Equal(newBalance, DisplayedBalance);
            if (sendsBalance && !isBalanceFirst)
            {
                SendBalance(table, newBalance);
            }

            Assert.Equal(newBalance, DisplayedBalance);
        }
    }

    [Fact]
    public void Two_bets_can_share_one_balance_update()
    {
        XocDiaScript table = OpenInBetting();
        Host.Click("gate0");
        Host.Click("gate1");
        // This balance of 12,325,678 already covers both bets, so neither of the two announcements
        // may lower the display further, for example to 12,315,678.
        SendBalance(table, Gold - 2 * Bet);
        foreach (int gate in (int[])[0, 1])
        {
            table.SetTextAttribute(0, "bet", $"{Bet}-{gate}");
            Assert.Equal(Gold - 2 * Bet, DisplayedBalance);
        }
    }

    [Fact]
    public void Balances_do_not_reveal_the_result_early()
    {
        XocDiaScript table = OpenInBetting();
        table.SendResult(2, (0, 50_000));
        SendBalance(table, Gold + 50_000);
        // Together with the 0.1 seconds in SendBalance, 4.6 seconds have passed and the old
        // balance must still be visible. After 5.1 seconds both displays must have reached the new
        // one.
        Host.Advance(4.5);
        Assert.Equal((Gold, Gold), (DisplayedBalance, SeatBalance));
        Host.Advance(0.5);
        Assert.Equal((Gold + 50_000, Gold + 50_000), (DisplayedBalance, SeatBalance));

        table.SendResult(2, (0, 1));
        SendBalance(table, Gold);
        table.StartMatch(); // a new match ends the delay of the balance
        Host.Advance(1);
        Assert.Equal((Gold, Gold), (DisplayedBalance, SeatBalance));
    }

    [Fact]
    public void The_displayed_balance_follows_the_player_to_a_new_seat()
    {
        XocDiaScript table = OpenInBetting();
        // Slot 0 is the player's own seat here, so a balance for this seat also changes the purse.
        table.Table.balanceChanged(0, Gold - 3 * Bet, 0);
        Host.Advance(0.1);
        Assert.Equal(Gold - 3 * Bet, DisplayedBalance);

        table.SendResult(2, (0, 50_000));
        table.EndMatch();
        // The player moves from slot 0 to slot 3 while the result is still being shown, and a
        // stranger takes slot 0. The 7 sent for slot 0 must therefore not reach the purse. "seat0"
        // on the screen still shows the player, whose slot is now 3.
        table.Script.RemovePlayer(0);
        table.Script.SeatPlayer(new(0, "late", 1, Id: 99));
        table.Script.SeatPlayer(new(3, "maytrang", Gold));
        table.Table.balanceChanged(0, 7, 0);
        table.Table.balanceChanged(3, Gold + 50_000, 0);
        Host.Advance(8);
        Assert.Equal((3, Gold + 50_000, Gold + 50_000), (table.Table.MySlot, DisplayedBalance, SeatBalance));
        client.Session.UpdateBalance("chip", Gold + 50_000);
        table.Table.balanceChanged(-1, Gold + 50_000, 0); // the same balance again must not change the display
        // Checking each frame also catches a short counting animation that would have ended at the
        // right amount by the time of a single later check.
        for (int i = 0; i < 10; i++)
        {
            Host.RunFrame();
            Assert.Equal((Gold + 50_000, Gold + 50_000), (DisplayedBalance, SeatBalance));
        }
    }

    [Fact]
    public void Equal_bets_on_even_and_odd_leave_the_balance_unchanged()
    {
        XocDiaScript table = OpenInBetting();
        table.PlaceBets((0, $"{Bet}-0"), (0, $"{Bet}-1"));
        Assert.Equal(Gold - 2 * Bet, DisplayedBalance);
        // The net result is 0, yet the display has to rise by 20,000, because both bets were
        // subtracted when they were announced.
        table.SendResult(2, (0, 0));
        SendBalance(table, Gold);
        Host.Advance(5);
        Assert.Equal(Gold, DisplayedBalance);
    }

    [Fact]
    public void Winning_gates_stay_lit_until_the_payout_has_ended()
    {
        XocDiaScript table = OpenInBetting();
        Gate gate = table.Table.Node.Get<XocDiaControler>().board.Gates[0];
        table.SetTextAttribute(1, "bet", $"{Bet}-0");
        table.SendResult(2, (1, 10_000));
        Host.Advance(1.5);
        table.EndMatch();
        // Now 4.5 seconds have passed since the result. The end of the match at 1.5 seconds must
        // not have cleared the gate; one second later it must be cleared.
        Host.Advance(3);
        Assert.Equal((true, Bet), (gate.HasWon, gate.TotalBet));
        Assert.False(Host.Find("dish/bowl").Active);
        Host.Advance(1);
        Assert.Equal((false, 0), (gate.HasWon, gate.TotalBet));
    }

    [Fact]
    public void Results_are_still_shown_if_the_next_match_starts_immediately()
    {
        XocDiaScript table = OpenInBetting();
        table.SendResult(2, (0, 50_000), (1, 0));
        table.EndMatch();
        table.StartMatch();
        Host.Advance(1);
        // Seat 1 has a change of 0 and therefore shows none.
        Assert.Equal((true, false), (Host.Find("seat0/change").Active, Host.Find("seat1/change").Active));
        Host.Advance(2);
        Assert.False(Host.Find("seat0/change").Active);
    }

    [Fact]
    public void A_bet_ignored_by_the_server_is_reported_to_the_player()
    {
        XocDiaScript table = OpenInBetting();
        List<int> sentBets = [];
        // Encodes units and gate in one number: 10 is 1 unit on gate 0, and 11 is 1 unit on gate
        // 1.
        client.Server.OnPlayerCommand("BET", (_, request) => sentBets.Add(request.ReadShort() * 10 + request.ReadByte()));
        Host.Click("gate0");
        Host.Click("gate1");
        // Takes the pointer off the gates, as the gate under it is lit even without a pending bet.
        Host.Click("chip0");
        Assert.Equal((true, true), (IsLit(0), IsLit(1)));
        // Decisions follow the order of the requests, so announcing gate 1 also settles gate 0 as
        // ignored. Neither bet is pending any more, and doubling then sends 11 but not 10.
        table.SetTextAttribute(0, "bet", $"{Bet}-1");
        Assert.Equal((false, false), (IsLit(0), IsLit(1)));
        Assert.Equal(["Nhà cái không nhận hết cược của bạn."], client.Panels.ShownTexts);
        Host.Click("betx2");
        Host.Advance(0.1);
        Assert.Equal([10, 11, 11], sentBets);

        bool IsLit(int gate)
        {
            Host.Advance(0.2);
            return Host.Find($"gate{gate}/light").Alpha > 0;
        }
    }

    [Fact]
    public void A_refused_withdrawal_shows_the_bets_again()
    {
        XocDiaScript table = OpenInBetting();
        Host.Click("gate0");
        Host.Click("unbet");
        Host.Click("gate1");
        // This bet was requested before the withdrawal, so it stays hidden while the withdrawal is
        // pending. The refusal brings it back, and gate 1 appears once it is announced.
        table.SetTextAttribute(0, "bet", $"{Bet}-0");
        Assert.Equal((false, false), (IsBetShown(0), IsBetShown(1)));
        client.Connection!.Session!.Refuse("UNBET", "Không được.");
        table.SetTextAttribute(0, "bet", $"{Bet}-1");
        Assert.Equal((true, true), (IsBetShown(0), IsBetShown(1)));

        bool IsBetShown(int gate) => Host.Find($"gate{gate}/own").Active;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // the server does not announce the end of the match
    public void Pending_requests_of_the_previous_match_do_not_affect_the_new_match(bool isEndAnnounced)
    {
        XocDiaScript table = OpenInBetting();
        List<int> sentBets = [];
        // The operands are evaluated from left to right, so the units are read before the gate:
        // 101 is 1 unit on gate 1.
        client.Server.OnPlayerCommand("BET", (_, request) => sentBets.Add(request.ReadShort() + 100 * request.ReadByte()));
        Host.Click("gate0");
        Host.Advance(0.1);
        table.SetTextAttribute(0, "bet", $"{Bet}-0");
        Host.Click("unbet"); // the server does not reply to this request
        Host.Advance(0.1);
        Host.Click("gate1");
        if (isEndAnnounced)
        {
            table.EndMatch();
        }

        table.StartMatch();
        table.EnterState("bet", 20);
        // The player has not clicked gate 3 in this match. If the old withdrawal were still
        // pending, it would hide this bet.
        table.SetTextAttribute(0, "bet", $"{Bet}-3");
        Host.Engine.Input.Move(default); // the gate under the pointer is lit, too
        Host.Advance(0.2);
        Assert.Equal((0, true), (Host.Find("gate1/light").Alpha, Host.Find("gate3/own").Active));
        Assert.False(Host.Find("rebet").Get<Button>().Usable); // the player has withdrawn the bets of the previous match
        Host.Click("gate2");
        Host.Advance(1);
        Assert.Equal([1, 101, 201], sentBets);
        Host.Advance(70);
        Assert.Equal([1, 101, 201], sentBets);
        Assert.Equal(0, table.Table.Node.Get<XocDiaControler>().board.Gates[0].OwnBet);
    }

    [Fact]
    public void A_refused_bet_is_reported_but_a_missing_reply_is_not()
    {
        XocDiaScript table = OpenInBetting();
        Host.Click("gate0");
        // Long enough for the client to stop waiting for a reply; the silence must not be reported
        // as a refusal.
        Host.Advance(70);
        Assert.Empty(client.Panels.ShownTexts);

        table.SetTextAttribute(0, "bet", $"{Bet}-0");
        Host.Click("gate1");
        // Replies name just the command, so the first one has to go to gate 0 for the refusal to
        // hit the bet on gate 1.
        client.Connection!.Session!.Reply("BET"); // the reply to the first bet
        client.Connection.Session.Refuse("BET", "Hết giờ.");
        Host.Advance(0.1);
        Assert.Equal(["Hết giờ."], client.Panels.ShownTexts);
        List<int> doubledBets = [];
        client.Server.OnPlayerCommand("BET", (_, request) => doubledBets.Add(request.ReadShort() + 100 * request.ReadByte()));
        Host.Click("betx2");
        Host.Advance(0.1);
        Assert.Equal([1], doubledBets); // the refused bet is not doubled
    }

    [Fact]
    public void A_dealer_keeps_the_role_until_another_player_takes_the_seat()
    {
        XocDiaScript table = OpenInBetting();
        // The same player is seated again without the owner flag, which must not remove the mark.
        // The dealer in slot 4 appears at seat 3 of the screen.
        table.Script.SeatPlayer(XocDiaScript.SevenPlayers[4] with { IsTableOwner = false });
        Assert.Equal("Hai Au", table.Table.Seats[3].Player!.userName);
        Assert.True(Host.Find("seat3/owner").Active);

        table.Script.SeatPlayer(new(4, "Moi Den", 1, Id: 99));
        Assert.False(Host.Find("seat3/owner").Active);
    }

    [Fact]
    public void A_player_can_sit_down_and_bet_during_the_betting_phase()
    {
        // The client starts as a spectator, and the betting phase has already begun when the
        // player gets slot 2. The gates must accept input without another change of state.
        XocDiaScript table = OpenInBetting(mySlot: -1);
        table.Script.RemovePlayer(2);
        table.Script.SeatPlayer(new(2, "maytrang", Gold));
        Assert.True(Host.Find("gate0").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void Another_player_can_accept_a_side_bet_before_the_offer_is_confirmed()
    {
        // The confirmation takes 1 second, so the acceptance sent right after the click overtakes
        // it. The late reply must neither remove the note nor bring the "ask2" button back.
        client.Server.OnPlayerCommand("SIDE_BET", (session, _) => client.Server.Clock.After(1, () => session.Reply("SIDE_BET")));
        XocDiaScript table = OpenInBetting();
        table.SendSideBet(1, 1, 5, 0);
        Assert.True(Host.Find("offer").Active);
        table.Script.RemovePlayer(1);
        Assert.False(Host.Find("offer").Active);

        Host.Click("ask2");
        Host.Advance(0.5);
        Host.Click("side bet/odd");
        table.SendSideBet(2, 2, 1, 1);
        Host.Advance(2);
        Assert.StartsWith("Nhận LẺ", Host.Find("note2/text").Get<Label>().Text, StringComparison.Ordinal);
        Assert.False(Host.Find("ask2").Active);
    }
}
