/*
 * Checks how the client's Xì Dách table shows what a server tells it and which requests its
 * buttons send. Open logs in, registers answers for BET, HIT and STAY and lets the script load the
 * scene, so it must come first in each test. After that the script pushes messages, Host.Advance
 * lets the animations run, and the small helpers read rows, bets, points and clocks from the
 * scene. Seats are counted from the player's own seat 0, which equals the slot as long as he sits
 * in slot 0.
 */
using Korval.CardTable;
using Korval.Games.XiDach;

namespace Korval.Tests.XiDach;

/// <summary>The Xì Dách table of a client, with a script in place of the server.</summary>
public sealed class TableTests : IDisposable
{
    /// <summary>
    /// Code of a card that lies face down; the open cards in these tests have codes below it.
    /// </summary>
    private const int Closed = 52;
    private readonly TestClient client = new();
    /// <summary>
    /// The requests in the order of their arrival: a bet as its number of units, HIT as -1, STAY as
    /// -2.
    /// </summary>
    private readonly List<int> sent = [];
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up on each use, because a test can load the scene again and then has a new
    /// controller.
    /// </summary>
    private XiDachController Table => Host.Engine.Scenes.Current!.Get<XiDachController>();
    private CardRow Row(int seat) => Host.Find("cards" + seat).Get<CardRow>();
    private Bet Bet(int seat) => Host.Find("bet" + seat).Get<Bet>();
    private string Points(int seat) => Host.Find("points" + seat).Get<HandPoints>().Text;
    private bool IsShown(string node) => Host.Find(node).ActiveInTree;
    /// <summary>
    /// One sign for each seat, starting with the own one: "xx...." means that a clock runs at seats
    /// 0 and 1.
    /// </summary>
    private string Clocks => string.Concat(Table.Seats.Select(seat => seat.HasClock ? 'x' : '.'));

    /// <summary>
    /// Slots 0 to 4 are taken and the sixth stays empty. The owner is the dealer, by default in
    /// slot 3.
    /// </summary>
    private void Open(int mySlot = 0, int owner = 3, long gold = 100_000)
    {
        client.LogIn();
        XiDachGame.Add(Host.Engine);
        script = new(client, mySlot, [.. Enumerable.Range(0, 5).Select(slot => new Guest(slot, slot == mySlot ? "maytrang" : "p" + slot, 5_000, Owner: slot == owner))])
        {
            States = [("bet", 0), ("prepare", 0), ("wait", 0)],
        };
        // A test that needs another answer registers it after Open, which would otherwise put this
        // one in its place.
        foreach (string command in (string[])["BET", "HIT", "STAY"])
        {
            client.Server.OnPlayerCommand(command, (session, request) =>
            {
                sent.Add(command == "BET" ? request.ReadShort() : command == "HIT" ? -1 : -2);
                session.Reply(command);
            });
        }

        // Set before the scene loads. The bet panel is limited by this balance, not by the 5,000
        // chips of the guests.
        client.Session.chipBalance = gold;
        script.Open("XiDach");
    }

    /// <summary>
    /// Starts a match and goes on until the cards lie there. The points are always given as 12,
    /// whatever cards are passed, since the client shows what it is told. Slot 3 bets 0 because it
    /// deals.
    /// </summary>
    private void Deal(params int[] own)
    {
        script.Deal(new(0, 2_000, "point-3", 12, own), new(1, 1_000), new(2, 1_000), new(3, 0), new(4, 3_000));
        script.SetTurn(-1, 20);
        script.EnterState("prepare");
        Host.Advance(1);
    }

    [Fact]
    public void The_countdown_stands_where_the_deck_lies_between_matches()
    {
        Open();
        Node deck = Host.Find("deck");
        // Here -2 starts the countdown between two matches and -1 the time that runs for several
        // players at once.
        script.SetTurn(-2, 5);
        Host.Advance(2.3);
        Assert.Equal(0, deck.Alpha);
        script.SetTurn(-1, 15); // the bets begin: it has come late
        Host.Advance(0.3);
        Assert.Equal((1f, false), (deck.Alpha, Host.Find("countdown").Active));
        script.SetTurn(-2, 5);
        Host.Advance(2.3);
        // Cards that are dealt must end the countdown too, without a new turn for the bets before
        // them.
        Deal(1, 2);
        Assert.Equal(1, deck.Alpha);
    }

    /// <summary>
    /// A maximum of 0 leaves the panel at 50 units, though 100 could be paid. Otherwise the
    /// smallest limit counts: 7,900 gold gives 7 whole units of 1,000.
    /// </summary>
    [Theory]
    [InlineData(100_000, 0, 50)]
    [InlineData(100_000, 20, 20)]
    [InlineData(7_900, 0, 7)]
    [InlineData(900_000_000_000, 1_000_000, 32_767)] // more does not fit into the request
    public void A_player_bets_in_units_of_the_table_up_to_what_he_has(long gold, int maximum, int most)
    {
        Open(gold: gold);
        // The table exists in the session only after Open, so its limit is changed here.
        client.Session.table = client.Session.table! with { BetLimitInBets = maximum };
        script.SetTurn(-1, 15);
        script.EnterState("bet");
        Assert.Equal("xxx.x.", Clocks); // all but the dealer
        BetPanel panel = Host.Find("bet panel").Get<BetPanel>();
        Assert.Equal(1_000, panel.Amount);
        Host.Find("bet panel/slider").Get<Slider>().Value = 1;
        Host.Advance(0.5);
        Assert.Equal(most * 1_000, panel.Amount);
        Host.Click("bet panel/send");
        Host.Advance(0.5);
        Assert.Equal((most, false), (Assert.Single(sent), panel.IsOpen));
    }

    [Fact]
    public void A_refused_bet_can_be_made_again_and_one_that_was_taken_cannot()
    {
        Open();
        client.Server.OnPlayerCommand("BET", (session, _) => session.Refuse("BET", "Nhà cái không nhận."));
        script.SetTurn(-1, 15);
        script.EnterState("bet");
        Host.Advance(0.5);
        Host.Click("bet panel/send");
        Host.Advance(0.5);
        Assert.True(IsShown("bet panel"));
        // The server can report a bet even after a refusal. That closes the panel, and a repeated
        // "bet" state must not open it again.
        script.Tell(0, "bet", "2000");
        script.Tell(1, "bet", "much"); // no number
        Host.Advance(0.5);
        Assert.Equal((false, 2_000L, 0L), (IsShown("bet panel"), Bet(0).Amount, Bet(1).Amount));
        script.EnterState("bet");
        Assert.False(IsShown("bet panel"));
    }

    [Fact]
    public void Cards_join_their_hands_and_the_next_one_waits_until_this_one_has_been_seen()
    {
        Open();
        Deal(45, 30);
        Assert.Equal("Non - 12 điểm", Points(0));
        Host.Click("hit");
        // The second click comes before the card and sends nothing, so the three clicks in this
        // test leave only two requests.
        Host.Click("hit");
        script.Draw(0, 3, "point0", 16);
        script.Draw(1, Closed);
        Host.Advance(1);
        Assert.Equal([45, 30, 3], Row(0).Codes);
        Assert.Equal([Closed, Closed, Closed], Row(1).Codes);
        Assert.Equal(("Đủ - 16 điểm", ""), (Points(0), Points(1)));
        Host.Click("hit");
        script.Draw(0, 12, "point-2", 26);
        Host.Advance(1);
        // Above 21 he can draw no more, but has to end his turn himself, so one button goes and
        // the other stays.
        Assert.Equal(("Quắc - 26 điểm", false, true), (Points(0), IsShown("hit"), IsShown("stay")));
        script.Tell(0, "done");
        Assert.False(IsShown("stay"));
        Assert.Equal([-1, -1], sent);
        // The hand that is shown replaces the closed cards, while the cards of MOVE are added to
        // those that lie in the row.
        script.Open(1, "point5", 20, 14, 28, 3, 17, 18);
        script.Push("MOVE", note => note.WriteByteList([7, 8]).WriteShort(0).WriteByte(2).WriteShort(0));
        script.Draw(5, 9); // nobody sits there, and there is no such slot
        script.Draw(9, 9);
        Host.Advance(1);
        Assert.Equal([14, 28, 3, 17, 18], Row(1).Codes);
        Assert.Equal([Closed, Closed, 7, 8], Row(2).Codes);
        Assert.Equal(4, Row(0).Count);
    }

    [Fact]
    public void Who_reads_the_rules_is_called_as_long_as_he_can_draw_on_the_clock_of_all()
    {
        Open();
        Deal(45, 30);
        // No call is needed while he looks at the table; the open rules bring it up.
        Assert.Equal("", Call());
        Host.Click("help");
        Host.Advance(0.5);
        Assert.Equal("Đến lượt bạn", Call());
        script.Tell(0, "done");
        Host.Advance(0.5);
        Assert.Equal("", Call()); // the others still draw

        string Call() => Host.Find("turn call/call").Get<TextTag>().Text;
    }

    [Fact]
    public void Who_gets_the_crown_reads_that_he_deals()
    {
        Open();
        // Only the change from 2 to 0 makes him the dealer. The repeated 0 changes nothing and
        // must not be said again.
        foreach (int owner in (int[])[2, 0, 0])
        {
            script.Push("OWNER_CHANGED", note => note.WriteByte(owner));
        }

        Assert.Equal(["Đến lượt bạn làm cái."], client.Panels.Said);
    }

    [Fact]
    public void The_dealer_draws_alone_when_all_others_have_done()
    {
        Open(owner: 0);
        script.SetTurn(-1, 15);
        script.EnterState("bet"); // said to all
        Assert.Equal((".xxxx.", false), (Clocks, IsShown("bet panel")));
        Deal(45, 30);
        Assert.Equal((".xxxx.", false), (Clocks, IsShown("hit")));
        // A turn for a single slot means that the others are through, so the dealer's clock runs
        // and his button appears.
        script.SetTurn(2, 20); // whatever slot it names
        Assert.Equal(("x.....", true), (Clocks, IsShown("hit")));
        script.Draw(0, 3, "point0", 16);
        Host.Advance(2);
        Assert.Equal([45, 30, 3], Row(0).Codes);
        script.Tell(0, "done");
        Host.Advance(1);
        Assert.Equal(("XONG", false), (Table.Seats[0].StatusTag.Text, IsShown("hit")));
    }

    [Fact]
    public void Losers_pay_the_dealer_at_once_and_he_pays_the_winners_later()
    {
        Open();
        Deal(45, 30);
        // Slot 4 is listed twice but paid once, and slot 5 is empty.
        script.DivideChips(3, (0, 2_000), (1, -1_000), (2, -1_000), (4, 3_000), (4, 3_000), (5, 0));
        Host.Advance(0.7);
        // The losers' 1,000 each are now with the dealer, who has 2,000.
        Assert.Equal([2_000, 0, 0, 2_000, 3_000], Enumerable.Range(0, 5).Select(seat => Bet(seat).Amount));
        Host.Advance(0.7);
        // The winners have their stake and the same again: 2,000 + 2,000 and 3,000 + 3,000.
        Assert.Equal([4_000, 0, 0, 0, 6_000], Enumerable.Range(0, 5).Select(seat => Bet(seat).Amount));
    }

    [Fact]
    public void The_points_of_who_has_left_do_not_stay_in_a_match_that_begins_at_once()
    {
        Open();
        Deal(45, 30);
        script.Tell(1, "point0", "18");
        Host.Advance(0.5);
        Assert.True(IsShown("points1"));
        script.Leave(1);
        // Follows without any time in between, so nothing but the new match itself can remove the
        // old points.
        script.Deal(new(0, 2_000, "point-3", 12, 45, 30), new(3, 0));
        Host.Advance(1);
        Assert.False(IsShown("points1"));
    }

    [Fact]
    public void A_match_that_begins_while_results_still_show_keeps_its_cards()
    {
        Open();
        Deal(45, 30);
        script.DivideChips(3, (0, 2_000));
        script.GameOver((0, 11, 2_000), (1, 10, 0), (3, 1, -2_000));
        Host.Advance(0.2);
        // Seat 2 was not in the results and shows nothing.
        Assert.Equal(["Thắng", "Hòa", "", "Thua"], Table.Seats.Take(4).Select(seat => seat.StatusTag.Text));
        Host.Advance(2);
        Deal(7, 8);
        // Long enough for the clearing that belongs to the finished match. It must not take the
        // new cards away.
        Host.Advance(8);
        Assert.Equal([7, 8], Row(0).Codes);
        Assert.Equal((2_000L, ""), (Bet(0).Amount, Table.Seats[0].StatusTag.Text));
        Assert.True(Table.isPlaying);
        script.GameOver();
        Host.Advance(6);
        // With no match following, the same wait clears the table.
        Assert.Equal((0, 0L, false), (Row(0).Count, Bet(0).Amount, Table.isPlaying));
    }

    [Fact]
    public void Who_comes_back_finds_everything_as_it_was()
    {
        Open();
        // This is what the server tells somebody who enters during a match, so loading the scene
        // again has to restore it all.
        script.InHand(new(0, 2_000, "point0", 17, 45, 34), new(3, 0), new(1, 1_000, "point-2", 24, 48, 7, 31) { IsDone = true });
        script.Turn = (-1, 20, 5);
        script.State = "prepare";
        script.Open("XiDach");
        Assert.Equal([45, 34], Row(0).Codes);
        Assert.Equal(("Đủ - 17 điểm", "Quắc - 24 điểm", "XONG"), (Points(0), Points(1), Table.Seats[1].StatusTag.Text));
        // Only hands in the match have clocks, even one that is done; slot 3 deals, and slots 2
        // and 4 are not in it.
        Assert.Equal((2_000L, true, "xx...."), (Bet(0).Amount, IsShown("hit"), Clocks));
        Host.Click("back");
        // Leaving is only noted while the match runs, so the scene stays.
        Assert.Equal(("XiDach", true), (Host.Engine.Scenes.CurrentName, Table.regQuit));
    }

    [Fact]
    public void Without_a_clock_the_state_alone_lets_players_draw()
    {
        Open();
        // Dealt by the script directly, because the helper would also start a clock.
        script.Deal(new(0, 2_000, "point-3", 12, 3, 8), new(1, 1_000), new(3, 0));
        script.EnterState("prepare");
        Host.Advance(1);
        Assert.Equal((true, true), (IsShown("hit"), IsShown("stay")));
        script.Draw(0, 4, "point0", 17);
        Host.Advance(1);
        Assert.True(IsShown("hit"));
        script.GameOver((0, 11, 2_000), (3, 1, -2_000));
        Host.Advance(1);
        Assert.Equal((false, false), (IsShown("hit"), IsShown("stay")));
    }

    /// <summary>
    /// The player sits in slot 1. With owner 0 he has bet against the dealer, with owner 1 he deals
    /// himself and others may bet against him.
    /// </summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Nobody_leaves_before_his_bet_or_those_against_him_are_played_for(int owner, bool beginsWithBets)
    {
        Open(mySlot: 1, owner);
        if (beginsWithBets)
        {
            script.Deal();
        }

        script.SetTurn(-1, 15);
        script.EnterState("bet");
        if (owner == 0)
        {
            script.Tell(1, "bet", "2000");
        }

        Host.Click("back");
        Host.Advance(0.5);
        Assert.Equal(("XiDach", true), (Host.Engine.Scenes.CurrentName, Table.regQuit));
        // 1 - owner is the slot opposite the dealer: the player's own when 0 deals, otherwise slot
        // 0.
        script.DivideChips(owner, (1 - owner, -2_000));
        script.GameOver((1 - owner, 1, -2_000), (owner, 11, 2_000));
        Host.Advance(4);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Who_sits_down_in_a_match_and_bets_gets_his_cards()
    {
        Open();
        Deal(45, 30);
        script.SitDown(new(1, "late", 5_000, Id: 99));
        script.Draw(1, 52); // that is still his predecessor's
        Host.Advance(1);
        Assert.Equal(0, Row(1).Count);
        // The bet makes the newcomer a part of the match, so from here on cards for slot 1 are
        // his.
        script.Tell(1, "bet", "2000");
        script.Draw(1, 52);
        script.GameOver((0, 1, -2_000), (1, 11, 2_000));
        Host.Advance(2);
        Assert.Equal((1, "Thắng"), (Row(1).Count, Table.Seats[1].StatusTag.Text));
    }

    [Fact]
    public void Whose_own_clock_runs_may_draw()
    {
        Open();
        Deal(45, 30);
        // Slot 3 is the dealer's, so the player's time is over until a turn names his own slot.
        script.SetTurn(3, 20);
        Assert.False(IsShown("hit"));
        script.SetTurn(0, 20);
        Assert.True(IsShown("hit"));
    }

    [Fact]
    public void A_card_that_comes_before_the_answer_never_locks_the_buttons()
    {
        Open();
        // No answer comes by itself, so the test can send the card first and the answers later.
        client.Server.OnPlayerCommand("HIT", static (_, _) => { });
        Deal(3, 8);
        Host.Click("hit");
        script.Draw(0, 1, "point-3", 13);
        Host.Advance(1);
        Host.Click("hit");
        // Answers belong to the requests in their order: this one to the first click, the refusal
        // to the second. Neither may leave the button locked.
        client.Link!.Session!.Reply("HIT"); // for the first one
        client.Link.Session.Refuse("HIT", "Chưa đến lượt.");
        Host.Advance(0.5);
        Assert.Equal("Chưa đến lượt.", client.Panels.Said[^1]);
        Assert.True(Host.Find("hit").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void What_is_refused_in_the_next_match_changes_nothing_there()
    {
        Open();
        // These commands stay unanswered, so that their refusals can arrive in the middle of the
        // next match.
        client.Server.OnPlayerCommand("BET", static (_, _) => { });
        client.Server.OnPlayerCommand("HIT", static (_, _) => { });
        client.Server.OnPlayerCommand("STAY", static (_, _) => { });
        script.EnterState("bet");
        Host.Advance(0.5);
        Host.Click("bet panel/send");
        Deal(3, 8);
        Host.Click("hit");
        script.EnterState("wait");
        script.GameOver((0, 10, 0));
        Host.Advance(7);

        script.EnterState("bet");
        Host.Advance(0.5);
        Host.Click("bet panel/more");
        client.Link!.Session!.Refuse("BET", "Hết giờ.");
        Host.Advance(0.1);
        // One press on "more" has raised the bet from 1,000 to 2,000, and the late refusal must
        // not reset it.
        Assert.Equal(2_000, Host.Find("bet panel").Get<BetPanel>().Amount);
        Deal(3, 8);
        Host.Click("stay");
        client.Link.Session.Refuse("HIT", "Hết giờ.");
        Host.Advance(0.1);
        // The refusal belongs to an old HIT. The STAY just sent is still unanswered, so its button
        // has to stay locked.
        Assert.False(Host.Find("stay").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void Points_are_told_as_they_came()
    {
        Open();
        Deal(0, 4);
        // The points are text, not a number, so a hand that counts in two ways can be told as
        // well.
        script.Tell(0, "point-3", "5/15");
        Host.Advance(1);
        Assert.Equal("Non - 5/15 điểm", Points(0));
        Assert.True(IsShown("hit"));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void The_next_bets_are_made_while_the_last_results_are_read(double later)
    {
        Open();
        Deal(45, 30);
        script.DivideChips(3, (0, 2_000));
        script.GameOver((0, 11, 2_000), (1, 10, 0), (3, 1, -2_000));
        Host.Advance(later);
        // With 0 the bets begin in the same moment as the results, with 3 while they are being
        // read.
        script.EnterState("bet");
        script.SetTurn(-1, 15);
        Host.Advance(1);
        Assert.Equal(("Thắng", "xxx.x.", true), (Table.Seats[0].StatusTag.Text, Clocks, IsShown("bet panel")));
        Host.Advance(5);
        Assert.True(IsShown("bet panel"));
        script.Tell(0, "bet", "3000");
        Host.Advance(5);
        // The old cards and bets are cleared, but the new bet made meanwhile must survive.
        Assert.Equal((0, 3_000L, 0L), (Row(0).Count, Bet(0).Amount, Bet(1).Amount));
    }

    [Fact]
    public void Whose_first_card_comes_late_has_a_clock_too()
    {
        Open();
        // The match begins without hands, so a seat joins in only when its first card arrives.
        script.Deal();
        script.EnterState("prepare");
        script.Draw(0, 3);
        script.Draw(1, Closed);
        script.SetTurn(-1, 20);
        Host.Advance(1);
        Assert.Equal("xx....", Clocks);
    }

    [Fact]
    public void The_payment_of_each_player_can_have_a_message_of_its_own()
    {
        Open();
        Deal(45, 30);
        script.DivideChips(3, (0, 2_000));
        script.DivideChips(3, (1, -1_000));
        script.DivideChips(3, (4, 3_000));
        Host.Advance(1.4);
        // Seat 2 keeps its 1,000 because no payment has named it yet.
        Assert.Equal([4_000, 0, 1_000, 0, 6_000], Enumerable.Range(0, 5).Select(seat => Bet(seat).Amount));
    }

    /// <summary>
    /// The grade decides, not the money: grade 1 is a loss even with a gain of 500. A draw shares
    /// the sound of a loss.
    /// </summary>
    [Theory]
    [InlineData(11, 0, "phom_win", "Thắng")]
    [InlineData(10, 0, "lost", "Hòa")]
    [InlineData(1, 500, "lost", "Thua")] // his side bet has brought more
    public void Word_and_sound_of_a_result_say_the_same(int grade, long money, string sound, string word)
    {
        Open();
        Deal(45, 30);
        List<string> heard = [];
        // Added before the results, since the sound is played while they are shown.
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        script.GameOver((0, grade, money));
        Host.Advance(0.5);
        Assert.Equal((sound, word), (heard.Single(static name => name is "phom_win" or "lost"), Table.Seats[0].StatusTag.Text));
    }

    [Fact]
    public void A_turn_of_less_than_no_time_lets_the_clocks_stand()
    {
        Open();
        Deal(45, 30);
        Korval.Look.ProgressRing ring = Table.Seats[1].Node.Get<Korval.Look.ProgressRing>("ring");
        script.SetTurn(3, -1);
        // Read after the turn of -1, so an equal share 3 seconds later proves that the clock
        // stands. A turn of 0 removes the clocks instead.
        float share = ring.RemainingFraction;
        Host.Advance(3);
        Assert.Equal(("xxx.x.", share), (Clocks, ring.RemainingFraction));
        script.SetTurn(3, 0);
        Assert.Equal("......", Clocks);
    }

    [Fact]
    public void Who_presses_on_until_he_sees_his_card_has_drawn_one()
    {
        const double CardComes = 0.8, Reacts = 0.5;
        Open();
        Deal(45, 30);
        client.Server.Clock.After(CardComes, () => script.Draw(0, 0, "point-3", 13));
        // Clicks every 0.1 seconds for 1.3 seconds, thus also for half a second after the card has
        // come. A press within that half second must not draw again, but one 0.3 seconds later
        // does.
        for (double end = Host.Engine.Now + CardComes + Reacts; Host.Engine.Now < end; Host.Advance(0.1))
        {
            Host.Click("hit");
        }

        Assert.Equal([-1], sent);
        Host.Advance(0.3);
        Host.Click("hit");
        Assert.Equal([-1, -1], sent);
    }

    [Fact]
    public void A_card_that_is_granted_and_never_comes_is_not_waited_for_for_ever()
    {
        Open();
        Deal(45, 30);
        Host.Click("hit");
        Host.Advance(3);
        Host.Click("hit");
        Host.Advance(3);
        Host.Click("hit");
        Host.Advance(0.1);
        // Clicks come at 0, 3 and 6 seconds. The second still falls into the wait for the first
        // card, the third does not.
        Assert.Equal([-1, -1], sent);
    }

    [Fact]
    public void Who_has_not_bet_reads_why_he_waits_whatever_his_state_is_called()
    {
        Open();
        script.States = [("bet", 0), ("prepare", 0), ("rest", 0)];
        // Opened again so that the table takes over the renamed state.
        script.Open("XiDach");
        script.EnterState("bet");
        // He can still bet, so there is nothing to explain yet.
        Assert.False(IsShown("hint"));
        script.Deal(new(1, 1_000), new(3, 0));
        script.EnterState("rest");
        Assert.Equal((true, "Bạn chưa đặt cược, chờ ván sau để chơi"), (IsShown("hint"), Host.Find("hint").Get<Label>().Text));
        script.Tell(0, "bet", "1000"); // the server does it for him
        Assert.False(IsShown("hint"));
    }
}
