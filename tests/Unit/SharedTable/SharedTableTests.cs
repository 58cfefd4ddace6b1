using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Games.MauBinh;
using Korval.Games.Phom;
using Korval.Look;
using Korval.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>What the base of all card tables offers beyond Tiến Lên: a dealer, clocks and acts for all at once.</summary>
public sealed class SharedTableTests : IDisposable
{
    private readonly TestClient client = new();
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private SampleTable Table => Host.Engine.Scenes.Current!.Get<SampleTable>();
    private string Clocks => string.Concat(Table.Seats.Select(seat => seat.HasClock ? 'x' : '.'));

    private void Open(int mySlot = 0, bool dealerHasHisSeat = false, int owner = 3)
    {
        client.LogIn();
        SampleTable.Add(Host.Engine, dealerHasHisSeat);
        script = new(client, mySlot, [.. Enumerable.Range(0, 5).Select(slot => new Guest(slot, slot == mySlot ? "maytrang" : "p" + slot, 100, Owner: slot == owner))])
        {
            States = [("bet", 0), ("prepare", 0)],
        };
        script.Open(SampleTable.Scene);
    }

    [Fact]
    public void Clocks_run_for_all_who_may_act_until_the_server_ends_them()
    {
        Open();
        script.SetTurn(-1, 20);
        Assert.Equal("xxx.x.", Clocks); // the dealer waits
        script.SitDown(new(5, "late", 1));
        Assert.Equal("xxx.xx", Clocks);
        script.Push("OWNER_CHANGED", note => note.WriteByte(1));
        Assert.Equal("x.xxxx", Clocks);
        script.SetTurn(1, 20);
        Assert.Equal(".x....", Clocks);
        script.SetTurn(0, 0);
        Assert.Equal("......", Clocks);
        script.SetTurn(-1, 20);
        script.Start(); // the first turn can be told before the match
        Assert.Equal("x.xxxx", Clocks);
    }

    [Fact]
    public void A_clock_goes_on_where_it_was_when_a_watcher_sits_down()
    {
        Open(-1);
        script.SetTurn(-1, 20, 5);
        Host.Advance(6);
        script.Leave(2);
        script.SitDown(new(2, "maytrang", 1));
        Assert.Equal("x.x.xx", Clocks);
        Assert.Equal(9, Table.Seats[0].Node.Get<ProgressRing>("ring").RemainingSeconds, 0.1);
    }

    [Fact]
    public void Acts_follow_the_state_the_dealer_and_what_has_been_sent()
    {
        Open();
        List<bool> shown = [];
        foreach (Action step in (Action[])
        [
            () => script.EnterState("bet"),
            () => script.Push("OWNER_CHANGED", note => note.WriteByte(0)),
            () => script.Push("OWNER_CHANGED", note => note.WriteByte(2)),
            () => script.Attribute(0, "bet", 3),
            () => script.EnterState("prepare"),
            () => script.EnterState("bet"),
        ])
        {
            step();
            shown.Add(Host.Find("buttons/bet").Active);
        }

        Assert.Equal([true, false, true, false, false, true], shown);
    }

    [Fact]
    public void Who_is_given_a_seat_that_the_table_does_not_have_watches()
    {
        Seating seating = new(4) { MySlot = 5 };
        Assert.Equal((true, 2), (seating.IsWatching, seating.SlotAt(2)));
    }

    [Fact]
    public void A_dealer_who_is_told_of_again_stays_dealer_and_his_successor_is_none()
    {
        Open(dealerHasHisSeat: true);
        script.SitDown(new(3, "p3", 90));
        Assert.Equal(3, Dealer());
        script.SitDown(new(3, "late", 90));
        Assert.Equal(-1, Dealer());

        int Dealer() => Table.Seats.ToList().FindIndex(static seat => seat.Node.Find("owner")!.Active);
    }

    [Fact]
    public void A_table_that_never_shows_its_data_can_be_left()
    {
        client.LogIn();
        SampleTable.Add(Host.Engine);
        script = new(client);
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => throw new RefusedException("Bận"));
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => throw new RefusedException("Bận"));
        script.Open(SampleTable.Scene);
        Host.Advance(20);
        Assert.Equal(["Bận"], client.Panels.Said);
        Host.Click("back");
        Host.Advance(1);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Who_loses_his_seat_just_after_the_result_still_leaves()
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(1);
        Host.Click("back");
        script.GameOver((0, 1, -60), (1, 11, 60));
        Host.Advance(0.2);
        script.MySlot = -1;
        script.Leave(0);
        Host.Advance(2);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(0, 3, "maytrang p1 p2 p3 p4 -")]
    [InlineData(0, 1, "maytrang p3 p2 p1 p4 -")] // he changes seats with whoever would sit there
    [InlineData(0, 0, "maytrang p1 p2 p3 p4 -")] // the player himself stays where he is
    [InlineData(-1, 0, "p3 p1 p2 p0 p4 -")]
    public void A_dealer_can_have_a_seat_of_his_own(int mySlot, int owner, string expected)
    {
        Open(mySlot, dealerHasHisSeat: true, owner: 4);
        script.Push("OWNER_CHANGED", note => note.WriteByte(owner));
        Assert.Equal(expected, string.Join(' ', Table.Seats.Select(seat => seat.Player?.userName ?? "-")));
        Assert.Equal(owner == mySlot ? 0 : 3, Table.Seats.ToList().FindIndex(seat => seat.Node.Find("owner")!.Active));
    }

    [Fact]
    public void The_results_are_shown_when_all_cards_have_come_and_then_the_table_is_clear()
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4), new Held(1, 2) { Count = 5 });
        script.Move(1, 5);
        script.Move(0, 6);
        script.GameOver((0, 11, 500), (1, 1, -500));
        Assert.Equal([3, 4], Table.Rows[0].Codes); // still being dealt
        Host.Advance(1);
        Assert.Equal([3, 4, 5], Table.Rows[0].Codes);
        Assert.Equal([1, 2, 6], Table.Hand.Cards.Select(card => card.Code));
        Assert.Equal(("Thắng", "Thua"), (Table.Seats[0].StatusTag.Text, Table.Seats[1].StatusTag.Text));
        Host.Advance(6);
        Assert.Equal((0, 0, 0L, ""), (Table.Hand.Cards.Count, Table.Rows[0].Count, Table.Bets[1].Amount, Table.Seats[0].StatusTag.Text));
    }

    /// <summary>A watcher gets a seat as soon as the match is over, or a player another one.</summary>
    [Theory]
    [InlineData(-1, false)]
    [InlineData(-1, true)]
    [InlineData(0, false)]
    [InlineData(0, true)]
    public void The_seats_turn_when_the_results_have_been_read(int mySlot, bool isFar)
    {
        const double AreRead = 1;
        if (isFar)
        {
            client.MoveAway(seed: 1);
        }

        Open(mySlot);
        Host.Until(() => Table.Seats[1].Player != null);
        script.Start(new Held(1, 1, 3, 4), new Held(2, 1, 5, 6));
        Host.Advance(3);
        script.GameOver((1, 11, 500), (2, 1, -500));
        script.Leave(mySlot < 0 ? 5 : mySlot);
        script.MySlot = 5;
        script.SitDown(new(5, "maytrang", 100));
        double read = 0;
        for (int i = 0; i < 40; i++)
        {
            Host.Advance(0.1);
            int winner = Table.Seats.ToList().FindIndex(static seat => seat.Player?.userName == "p1");
            read += Table.Seats[winner].Node.Find("change")!.Active && Table.Seats[winner].StatusTag.Text == "Thắng" && Table.Rows[winner - 1].Codes is [3, 4] ? 0.1 : 0;
        }

        Assert.True(read > AreRead, $"They could be read for {read:0.0} s.");
        Assert.Equal(("p1", 0), (Table.Seats[2].Player!.userName, Table.Rows.Sum(static row => row.Count))); // they would lie at other seats
    }

    [Fact]
    public void Gold_that_is_told_while_the_seats_are_still_to_turn_is_that_of_whoever_sits_there_then()
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(1);
        script.GameOver((0, 11, 500), (1, 1, -500));
        script.SitDown(new(5, "maytrang", 100));
        script.SitDown(new(0, "late", 70));
        Table.balanceChanged(-1, 600, 0);
        Table.balanceChanged(0, 40, 0);
        Host.Advance(5);
        Assert.Equal(("maytrang", 600L, "late", 40L), (Table.Seats[0].Player!.userName, Table.Seats[0].Gold, Table.Seats[1].Player!.userName, Table.Seats[1].Gold));
    }

    [Fact]
    public void What_is_read_in_the_next_match_stands_where_its_players_sit_by_then()
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(1);
        script.GameOver((0, 11, 500), (1, 1, -500));
        (script.MySlot, script.Guests[0]) = (5, new(5, "maytrang", 100));
        script.SitDown(script.Guests[0]);
        script.Leave(0);
        script.Start(new Held(5, 1, 5, 6), new Held(1, 1, 7, 8));
        Host.Advance(1);
        Assert.Equal("maytrang +500, p1 -500", string.Join(", ", Table.Seats
            .Where(static seat => seat.Node.Find("change")!.Active).Select(static seat => $"{seat.Player!.userName} {seat.Node.Get<Label>("change").Text}")));
    }

    [Fact]
    public void Gold_at_a_seat_does_not_tell_who_has_won_before_the_cards_do()
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Table.balanceChanged(1, 600, 0);
        Table.balanceChanged(0, 40, 0);
        script.SitDown(new(5, "late", 1));
        script.GameOver((0, 1, -60), (1, 11, 500));
        Host.Advance(0.3);
        Assert.Equal(["100", "100"], Plates()); // still being dealt
        Host.Advance(2.5);
        Assert.Equal(["40", "600"], Plates());

        Table.balanceChanged(1, 700, 0);
        script.GameOver((1, 11, 100)); // a moment later
        Host.Advance(0.3);
        Assert.Equal("600", Plates()[1]);
        script.Start();
        Host.Advance(1.5);
        Assert.Equal("700", Plates()[1]);

        string[] Plates() => [.. Table.Seats.Take(2).Select(static seat => seat.Node.Get<Label>("plate/money/amount").Text)];
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // Gold and result can come in any order
    public void What_a_match_brings_shows_with_its_result_whatever_a_game_beside_the_table_holds_back(bool resultFirst)
    {
        Open();
        Tell(100);
        Host.Advance(3);
        Routine game = Table.Hand.DelayBalance();
        Tell(170);
        Host.Advance(1);
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(2);
        if (!resultFirst)
        {
            Tell(670);
        }

        script.GameOver((0, 11, 500), (1, 1, -500));
        if (resultFirst)
        {
            Tell(670);
        }

        Host.Advance(0.5);
        Assert.Equal((100, 100), Shown);
        Host.Advance(3);
        Assert.Equal((600, 600), Shown);
        game.Stop();
        Host.Advance(3);
        Assert.Equal((670, 670), Shown);

        void Tell(long gold)
        {
            client.Session.UpdateBalance("chip", gold);
            Table.balanceChanged(-1, gold, 0);
        }
    }

    [Theory]
    [InlineData(500, true)] // Gold can come before the result
    [InlineData(450, false)] // and be less than that says
    public void What_a_game_beside_the_table_wins_right_after_a_match_does_not_pass_for_its_prize(int paid, bool isEarly)
    {
        Open();
        client.Session.UpdateBalance("chip", 100);
        Host.Advance(3);
        Routine? game = isEarly ? Table.Hand.DelayBalance() : null;
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(2);
        if (isEarly)
        {
            client.Session.UpdateBalance("chip", 100 + paid);
            Host.Advance(0.5);
        }

        script.GameOver((0, 11, 500), (1, 1, -500));
        client.Session.UpdateBalance("chip", 100 + paid);
        Host.Advance(1);
        game ??= Table.Hand.DelayBalance();
        client.Session.UpdateBalance("chip", 7_000);
        Host.Advance(4);
        Assert.InRange(Shown.Purse, 100, 100 + paid);
        game.Stop();
        Host.Advance(3);
        Assert.Equal(7_000, Shown.Purse);
    }

    private (long Plate, long Purse) Shown => (Table.Seats[0].Node.Get<CountUp>("plate/money/amount").Amount, Host.Engine.Get<MoneyManager>().ShownBalance);

    [Fact]
    public void No_frame_lays_more_cards_than_there_are_and_no_row_grows_without_end()
    {
        Host.OddFrames = true;
        Open();
        script.Start([.. Enumerable.Range(0, 100).Select(static _ => new Held(1, 1, [.. Enumerable.Range(0, 52)]))]);
        script.Start([.. Enumerable.Range(0, 100).Select(static _ => new Held(1, 1) { Count = 100 })]); // closed ones
        Assert.False(Table.isPlaying);
        script.Start(new Held(0, 1, 1), new Held(1, 1, 3));
        Host.Advance(1);
        for (int i = 0; i < 100; i++)
        {
            script.Move(i % 2, 5, 6, 7);
        }

        Assert.True(Table.Rows[0].Count < 70 && Table.Hand.Cards.Count < 70);
    }

    [Fact]
    public void Whoever_has_no_cards_left_can_still_think_better_of_leaving()
    {
        Open();
        script.Start(new Held(0, 1, 1), new Held(1, 1, 3));
        Host.Advance(1);
        Host.Click("back");
        Table.Hand.Take([1]);
        script.GameOver((0, 11, 500), (1, 1, -500));
        Host.Advance(1);
        Host.Click("back");
        Host.Advance(3);
        Assert.Equal((SampleTable.Scene, false), (Host.Engine.Scenes.CurrentName, Table.regQuit));
    }

    [Theory]
    [InlineData(10, 1.5)]
    [InlineData(3, 0.9)]
    public void Who_has_signed_up_reads_the_result_and_leaves_before_the_next_match(int seconds, double isRead)
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(1);
        Host.Click("back");
        script.GameOver((0, 1, -60), (1, 11, 60));
        script.SetTurn(-2, seconds);
        Host.Advance(isRead);
        Assert.Equal((SampleTable.Scene, true), (Host.Engine.Scenes.CurrentName, Table.Seats[0].Node.Find("change")!.Active));
        Host.Advance(seconds - 0.5 - isRead);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(4)]
    [InlineData(0)] // then none begins
    public void Who_thinks_better_of_leaving_while_he_reads_the_result_sees_how_long_it_takes_to_the_next_match(int others)
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(1);
        Host.Click("back");
        script.GameOver((0, 1, -60), (1, 11, 60));
        script.SetTurn(-2, 6);
        for (int slot = 4; slot > others; slot--)
        {
            script.Leave(slot);
        }

        Host.Advance(1);
        Assert.False(Host.Find("countdown").Active);
        Host.Click("back");
        Host.Advance(1.2);
        Assert.Equal((SampleTable.Scene, others > 0 ? "3" : ""), (Host.Engine.Scenes.CurrentName, Host.Find("countdown") is { Active: true } countdown ? countdown.Get<Label>().Text : ""));
    }

    [Fact]
    public void Who_signs_up_to_leave_and_thinks_better_of_it_sees_the_same_countdown_go_on()
    {
        Open();
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        Host.Advance(1);
        script.GameOver((0, 1, -60), (1, 11, 60));
        script.SetTurn(-2, 10);
        Host.Advance(0.4);
        Host.Click("back");
        Host.Advance(0.7);
        Host.Click("back");
        Host.Advance(0.1);
        Assert.Equal("8", Host.Find("countdown").Get<Label>().Text);
    }

    [Fact]
    public void What_he_could_do_on_his_last_turn_he_can_do_on_his_next_and_not_before()
    {
        Open();
        script.EnterState("bet");
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        script.GameOver((0, 1, -60), (1, 11, 60));
        List<bool> shown = [];
        foreach (Action step in (Action[])
        [
            () => Host.Advance(0.2),
            () => script.Push("OWNER_CHANGED", note => note.WriteByte(2)), // asks again who may do what
            () => script.Start(new Held(0, 1, 5, 6), new Held(1, 1, 7, 8)),
            () => script.SetTurn(1, 20),
            () => script.SetTurn(0, 20), // the server tells a state when it is entered, and not again
        ])
        {
            step();
            shown.Add(Host.Find("buttons/bet").Active);
        }

        Assert.Equal([false, false, false, false, true], shown);
    }

    [Fact]
    public void What_players_say_hides_no_word_about_them()
    {
        Open();
        foreach (CardTable.Seat seat in Table.Seats.Where(static seat => seat.Player != null))
        {
            seat.ShowChatMessage("Ván nữa nha!");
            Host.Advance(0.5);
            seat.StatusTag.Show("NHẤT", TagColour.Gold);
        }

        Host.Advance(0.5);
        Assert.DoesNotContain(Table.Seats, static seat => seat.Node.Find("bubble") is { Active: true } bubble && Overlap(bubble, seat.StatusTag.Node));
    }

    [Fact]
    public void What_a_player_says_is_hidden_by_no_plate()
    {
        Open();
        foreach (CardTable.Seat seat in Table.Seats.Where(static seat => seat.Player != null))
        {
            seat.ShowChatMessage("Bài đẹp quá, ván này mình nhất chắc rồi nhé!");
            Assert.DoesNotContain(Table.Seats, other => seat.Node.IsBehind(other.Node) && Overlap(seat.Node.Find("bubble")!, other.Node.Find("plate")!));
        }
    }

    private static bool Overlap(Node one, Node other)
    {
        (Vector2 apart, Vector2 reach) = (Vector2.Abs(TestHost.MiddleOf(one) - TestHost.MiddleOf(other)), (one.Size + other.Size) / 2);
        return apart.X < reach.X && apart.Y < reach.Y;
    }

    [Fact]
    public void The_seconds_in_the_tables_data_start_no_countdown()
    {
        Open();
        script.Turn = (-2, 10, 5);
        script.Open(SampleTable.Scene);
        Assert.False(Host.Find("countdown").Active);
        script.SetTurn(-2, 5);
        Host.Advance(0.1);
        Assert.True(Host.Find("countdown").Active);
    }

    [Fact]
    public void Whoever_gets_a_seat_in_the_middle_of_a_match_reads_that_he_waits_for_the_next()
    {
        Open();
        script.Board = [new(1, 1, 3, 4), new(2, 1, 5, 6)];
        script.Turn = (-1, 20, 5);
        script.Open(SampleTable.Scene);
        Assert.Equal((true, false, ".xx.x."), (Host.Find("watching").Active, Table.IsInMatch, Clocks));
        script.GameOver((1, 11, 60), (2, 1, -60));
        Host.Advance(6);
        script.Start(new Held(0, 1, 1, 2), new Held(1, 1, 3, 4));
        script.SetTurn(-1, 20);
        Assert.Equal((false, true, "xxx.x."), (Host.Find("watching").Active, Table.IsInMatch, Clocks));

        script.SitDown(new(0, "late", 1)); // in his seat: he has none any more
        Assert.Equal((-1, true), (Table.MySlot, Host.Find("watching").Active));
    }

    /// <summary>The clients of both games do something in his place. That does not mean that he is there.</summary>
    [Theory]
    [InlineData("phom")]
    [InlineData("maubinh")]
    public void Who_presses_nothing_for_three_matches_is_sent_away(string game)
    {
        client.MoveAway(seed: 1);
        TableVisitor sleeper = game == "phom" ? new(client, "maytrang", PhomGame.Info, PhomGame.Add) : new(client, "maytrang", MauBinhGame.Info, MauBinhGame.Add);
        sleeper.SitDown();
        Host.Until(() => sleeper.Table == null, limit: 900);
        Assert.Equal("Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn.", client.Session.table!.LeavingMessage);
    }
}
