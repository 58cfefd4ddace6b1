/*
 * Checks that the xóc đĩa table comes to the right state whatever the order in which balances,
 * bets, refusals and results reach it. Open gives the server handlers for BET and UNBET that do
 * nothing, so the tests tell the answers themselves through XocDiaScript. TellGold plays the
 * balance message, while Purse and AtSeat read the amounts on the screen. The seconds advanced
 * through Host between two checks are part of what is tested.
 */
using Korval.Common;
using Korval.Games.XocDia;
using Korval.Look;

namespace Korval.Tests.XocDia;

/// <summary>The table against a server that tells things when it likes. The player has slot 0, the dealer slot 4.</summary>
public sealed class OrderTests : IDisposable
{
    private const long Gold = 12_345_678, Bet = 10_000;
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private long Purse => Host.Find("purse/amount").Get<CountUp>().Amount;
    private long AtSeat => Host.Find("seat0/amount").Get<CountUp>().Amount;

    private XocDiaScript Open(int mySlot = 0)
    {
        foreach (string command in (string[])["BET", "UNBET"])
        {
            client.Server.OnPlayerCommand(command, static (_, _) => { });
        }

        XocDiaScript table = new(client, mySlot);
        Host.Engine.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        table.Start();
        table.Enter("bet", 20);
        return table;
    }

    private void TellGold(XocDiaScript table, long gold)
    {
        client.Session.UpdateBalance("chip", gold);
        table.Table.balanceChanged(-1, gold, 0);
        Host.Advance(0.1);
    }

    [Fact]
    public void The_seconds_of_a_turn_are_those_that_are_left()
    {
        Open().Script.SetTurn(0, 20, 15);
        Assert.Equal("20", Host.Find("status/seconds").Get<Label>().Text);
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(false, false)] // and the balances never come
    public void A_stake_leaves_the_purse_once_and_comes_back_once(bool toldFirst, bool told)
    {
        XocDiaScript table = Open();
        table.Table.DelayBalance(); // a game beside the table has covered dice
        Host.Click("gate0");
        Host.Advance(0.1);
        Happen(Gold - Bet, "bet");
        Host.Click("unbet");
        Host.Advance(0.1);
        Happen(Gold, "unbet");

        // The balance is told before the bet, after it, or not at all. The purse has to show the
        // new amount in each case: 12,335,678 after the bet of 10,000, and 12,345,678 again after
        // the withdrawal.
        void Happen(long now, string what)
        {
            if (told && toldFirst)
            {
                TellGold(table, now);
            }

            table.Tell(0, what, $"{Bet}-0");
            Assert.Equal(now, Purse);
            if (told && !toldFirst)
            {
                TellGold(table, now);
            }

            Assert.Equal(now, Purse);
        }
    }

    [Fact]
    public void One_balance_for_two_bets_leaves_the_purse_once()
    {
        XocDiaScript table = Open();
        Host.Click("gate0");
        Host.Click("gate1");
        // This balance already contains both bets, 12,345,678 - 20,000 = 12,325,678, so neither of
        // the two messages below may take its 10,000 off once more.
        TellGold(table, Gold - 2 * Bet);
        foreach (int gate in (int[])[0, 1])
        {
            table.Tell(0, "bet", $"{Bet}-{gate}");
            Assert.Equal(Gold - 2 * Bet, Purse);
        }
    }

    [Fact]
    public void No_balance_gives_the_result_away()
    {
        XocDiaScript table = Open();
        table.Divide(2, (0, 50_000));
        TellGold(table, Gold + 50_000);
        // The balance with the 50,000 is known already, but for 4.5 seconds the old amount has to
        // stand, or the purse would tell the result too early. Half a second later both places
        // show it.
        Host.Advance(4.5);
        Assert.Equal((Gold, Gold), (Purse, AtSeat));
        Host.Advance(0.5);
        Assert.Equal((Gold + 50_000, Gold + 50_000), (Purse, AtSeat));

        table.Divide(2, (0, 1));
        TellGold(table, Gold);
        table.Start(); // and nobody waits any more
        Host.Advance(1);
        Assert.Equal((Gold, Gold), (Purse, AtSeat));
    }

    [Fact]
    public void A_balance_told_for_the_own_seat_is_that_of_the_purse_also_while_he_changes_it()
    {
        XocDiaScript table = Open();
        table.Table.balanceChanged(0, Gold - 3 * Bet, 0);
        Host.Advance(0.1);
        Assert.Equal(Gold - 3 * Bet, Purse);

        table.Divide(2, (0, 50_000));
        table.End();
        table.Script.Leave(0);
        // Slot 0 goes to somebody else and the player returns in slot 3 while the result is still
        // being shown. The 7 told for slot 0 must not reach his purse, though that slot was his a
        // moment ago.
        table.Script.SitDown(new(0, "late", 1, Id: 99));
        table.Script.SitDown(new(3, "maytrang", Gold));
        table.Table.balanceChanged(0, 7, 0);
        table.Table.balanceChanged(3, Gold + 50_000, 0);
        Host.Advance(8);
        Assert.Equal((3, Gold + 50_000, Gold + 50_000), (table.Table.MySlot, Purse, AtSeat));
        client.Session.UpdateBalance("chip", Gold + 50_000);
        table.Table.balanceChanged(-1, Gold + 50_000, 0); // once more: it neither falls nor rises again
        for (int i = 0; i < 10; i++)
        {
            Host.Frame();
            Assert.Equal((Gold + 50_000, Gold + 50_000), (Purse, AtSeat));
        }
    }

    [Fact]
    public void After_equal_bets_on_both_sides_the_purse_is_whole_when_the_server_says_so()
    {
        XocDiaScript table = Open();
        // The two bets cancel out in the result, so the change is 0 although 20,000 have to come
        // back to the purse. The balance told by the server brings them.
        table.Bets((0, $"{Bet}-0"), (0, $"{Bet}-1"));
        Assert.Equal(Gold - 2 * Bet, Purse);
        table.Divide(2, (0, 0));
        TellGold(table, Gold);
        Host.Advance(5);
        Assert.Equal(Gold, Purse);
    }

    [Fact]
    public void The_gates_stay_lit_until_all_is_paid_however_early_the_match_ends()
    {
        XocDiaScript table = Open();
        Gate gate = table.Table.Node.Get<XocDiaControler>().gates[0];
        table.Tell(1, "bet", $"{Bet}-0");
        table.Divide(2, (1, 10_000));
        Host.Advance(1.5);
        table.End();
        Host.Advance(3);
        // At 4.5 seconds gate 0 still counts as won and holds its 10,000, though the match was
        // ended at 1.5. At 5.5 both are gone.
        Assert.Equal((true, Bet), (gate.HasWon, gate.TotalBet));
        Assert.False(Host.Find("dish/bowl").Active);
        Host.Advance(1);
        Assert.Equal((false, 0), (gate.HasWon, gate.TotalBet));
    }

    [Fact]
    public void Who_has_won_reads_it_in_the_next_match_if_that_begins_at_once()
    {
        XocDiaScript table = Open();
        table.Divide(2, (0, 50_000), (1, 0));
        table.End();
        table.Start();
        Host.Advance(1);
        // A change of 0 shows nothing at seat 1. The 50,000 at seat 0 outlast the start of the
        // next match: seen after one second, gone after three.
        Assert.Equal((true, false), (Host.Find("seat0/change").Active, Host.Find("seat1/change").Active));
        Host.Advance(2);
        Assert.False(Host.Find("seat0/change").Active);
    }

    [Fact]
    public void A_bet_that_is_passed_over_in_silence_is_missed_when_the_next_one_lies_there()
    {
        XocDiaScript table = Open();
        List<int> gates = [];
        // Units times ten plus the gate: one unit on gate 0 is 10, one on gate 1 is 11.
        client.Server.OnPlayerCommand("BET", (_, request) => gates.Add(request.ReadShort() * 10 + request.ReadByte()));
        Host.Click("gate0");
        Host.Click("gate1");
        Host.Click("chip0");
        Assert.Equal((true, true), (IsLit(0), IsLit(1)));
        // Gate 0 was asked for first, so news of gate 1 means that gate 0 was passed over. Both
        // lights go out, the player is told, and "betx2" repeats gate 1 alone, which is the second
        // 11 in the list.
        table.Tell(0, "bet", $"{Bet}-1");
        Assert.Equal((false, false), (IsLit(0), IsLit(1)));
        Assert.Equal(["Nhà cái không nhận hết cược của bạn."], client.Panels.Said);
        Host.Click("betx2");
        Host.Advance(0.1);
        Assert.Equal([10, 11, 11], gates);

        bool IsLit(int gate)
        {
            // Each reading lets 0.2 seconds pass, so a pair of them looks at the two gates at
            // different moments.
            Host.Advance(0.2);
            return Host.Find($"gate{gate}/light").Alpha > 0;
        }
    }

    [Fact]
    public void A_withdrawal_is_seen_at_once_and_a_refused_one_gives_back_what_was_laid()
    {
        XocDiaScript table = Open();
        Host.Click("gate0");
        Host.Click("unbet");
        Host.Click("gate1");
        table.Tell(0, "bet", $"{Bet}-0");
        // Gate 0 stays empty because its withdrawal has been pressed already, although the bet is
        // confirmed only now. Once the UNBET is refused it shows again, together with gate 1,
        // whose bet is confirmed after that.
        Assert.Equal((false, false), (Shown(0), Shown(1)));
        client.Link!.Session!.Refuse("UNBET", "Không được.");
        table.Tell(0, "bet", $"{Bet}-1");
        Assert.Equal((true, true), (Shown(0), Shown(1)));

        bool Shown(int gate) => Host.Find($"gate{gate}/own").Active;
    }

    [Fact]
    public void A_match_neither_waits_for_what_was_asked_in_the_last_one_nor_hears_of_it()
    {
        XocDiaScript table = Open();
        List<int> gates = [];
        client.Server.OnPlayerCommand("BET", (_, request) => gates.Add(request.ReadShort() + 100 * request.ReadByte()));
        Host.Click("gate0");
        Host.Advance(0.1);
        table.Tell(0, "bet", $"{Bet}-0");
        Host.Click("unbet"); // and nobody answers that
        Host.Advance(0.1);
        Host.Click("gate1");
        table.End();
        table.Start();
        table.Enter("bet", 20);
        Host.Click("gate2");
        Host.Advance(1);
        // The bet on gate 2 goes out although the "unbet" of the match before was not answered.
        // The 70 seconds that follow show that nothing is sent later either.
        Assert.Equal([1, 101, 201], gates);
        Host.Advance(70);
        Assert.Equal([1, 101, 201], gates);
        Assert.Equal(0, table.Table.Node.Get<XocDiaControler>().gates[0].OwnBet);
    }

    [Fact]
    public void A_bet_needs_no_answer_and_a_late_refusal_is_still_heard()
    {
        XocDiaScript table = Open();
        Host.Click("gate0");
        Host.Advance(70);
        Assert.Empty(client.Panels.Said);

        table.Tell(0, "bet", $"{Bet}-0");
        Host.Click("gate1");
        // Answers are matched to bets in their order: this one settles gate 0, so the refusal
        // belongs to gate 1. "betx2" then repeats only gate 0, which is the 1 in the list.
        client.Link!.Session!.Reply("BET"); // for the first one
        client.Link.Session.Refuse("BET", "Hết giờ.");
        Host.Advance(0.1);
        Assert.Equal(["Hết giờ."], client.Panels.Said);
        List<int> repeated = [];
        client.Server.OnPlayerCommand("BET", (_, request) => repeated.Add(request.ReadShort() + 100 * request.ReadByte()));
        Host.Click("betx2");
        Host.Advance(0.1);
        Assert.Equal([1], repeated); // the refused one is forgotten
    }

    [Fact]
    public void Who_deals_is_told_once_more_and_goes_on_dealing()
    {
        XocDiaScript table = Open();
        // The same player is told for slot 4 again, now without the owner mark, and still deals.
        // Another Id in that slot does not. Slot 4 is found at seat 3, where the dealer is shown.
        table.Script.SitDown(XocDiaScript.Seven[4] with { Owner = false });
        Assert.Equal("Hai Au", table.Table.Seats[3].Player!.userName);
        Assert.True(Host.Find("seat3/owner").Active);

        table.Script.SitDown(new(4, "Moi Den", 1, Id: 99));
        Assert.False(Host.Find("seat3/owner").Active);
    }

    [Fact]
    public void Who_sits_down_while_all_bet_can_bet()
    {
        XocDiaScript table = Open(mySlot: -1);
        table.Script.Leave(2);
        table.Script.SitDown(new(2, "maytrang", Gold));
        Assert.True(Host.Find("gate0").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void A_side_bet_is_between_those_two_and_an_early_answer_settles_it()
    {
        // The reply comes a second after the request, so the acceptance that the test tells right
        // after the click arrives before it.
        client.Server.OnPlayerCommand("SIDE_BET", (session, _) => client.Server.Clock.After(1, () => session.Reply("SIDE_BET")));
        XocDiaScript table = Open();
        table.SideBet(1, 1, 5, 0);
        Assert.True(Host.Find("offer").Active);
        table.Script.Leave(1);
        Assert.False(Host.Find("offer").Active);

        Host.Click("ask2");
        Host.Advance(0.5);
        Host.Click("side bet/odd");
        table.SideBet(2, 2, 1, 1);
        Host.Advance(2);
        Assert.StartsWith("Nhận LẺ", Host.Find("note2/text").Get<Label>().Text, StringComparison.Ordinal);
        Assert.False(Host.Find("ask2").Active);
    }
}
