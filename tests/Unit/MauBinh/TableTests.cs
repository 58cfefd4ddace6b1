/*
 * Plays the Mau Binh table against a scripted server and checks what the player would see and what
 * his client sends. A test calls Open, which logs in, adds the game, answers SUBMIT and creates
 * the script; then Deal or the script brings news, Host.Drag and Host.Click act as the player, and
 * Host.Advance moves the time on. Results are read from named nodes by the small properties at the
 * top, and from sent, which keeps the rows of the hands that reached the SUBMIT handler. Several
 * tests build the script themselves instead of calling Open, because they start from a board on
 * which cards already lie.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.MauBinh;
using Korval.Look;

namespace Korval.Tests.MauBinh;

/// <summary>The table on the screen, whatever the server says.</summary>
public sealed class TableTests : IDisposable
{
    // 10♠ 10♣ 10♦ Q♠ Q♦, 7♣ 6♠ 5♥ 4♦ 3♠, K♦ K♥ J♥
    private static readonly int[] hand = [9, 22, 35, 11, 37, 19, 5, 43, 29, 2, 38, 51, 49];
    /// <summary>
    /// A♦ A♣ A♥ 6♥ 6♦, K♠ K♣ 9♠ 9♥ J♣, 2♣ 9♦ 8♦. A code is 13 times the suit (♠ ♣ ♦ ♥) plus the
    /// rank counted from the ace as 0, so 44 = 39 + 5 is the 6♥. No code occurs in both hands, so
    /// they can lie on one table.
    /// </summary>
    private static readonly int[] other = [26, 13, 39, 44, 31, 12, 25, 8, 47, 23, 14, 34, 33];
    private readonly TestClient client = new();
    private readonly List<int[][]> sent = [];
    /// <summary>
    /// Null until Open or the test itself sets it, so Deal and Show must come later.
    /// </summary>
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private OwnHand Hand => Host.Find("hand").Get<OwnHand>();
    /// <summary>
    /// Band 0 is the back row and band 2 the front row of three cards, the same order in which a
    /// hand is dealt and sent.
    /// </summary>
    private string[] Rows => [.. Enumerable.Range(0, 3).Select(band => Host.Find("band" + band).Get<BandLabel>().Text)];
    private string Tag(int seat, string name) => Host.Find($"tags{seat}/{name}").Get<TextTag>().Text;
    /// <summary>
    /// A hidden label counts as empty here, whatever text it still holds.
    /// </summary>
    private string OwnPoints => Host.Find("tags0/points") is { Active: true } points ? points.Get<Label>().Text : "";

    /// <summary>
    /// With mySlot 0 the player has the first chair. With -1 another guest gets it and the client
    /// only watches. At most four guests can be asked for.
    /// </summary>
    private void Open(int mySlot = 0, int players = 3)
    {
        client.LogIn();
        MauBinhGame.Add(Host.Engine);
        // Keeps the rows and answers at once. Tests that need a late answer or a refusal register
        // a silent handler after calling Open.
        client.Server.OnPlayerCommand("SUBMIT", (session, request) =>
        {
            sent.Add([.. request.ReadList(static row => row.ReadByteList().ToArray())]);
            Assert.Equal(0, request.RemainingBytes);
            session.Reply("SUBMIT");
        });
        Guest[] guests = [new(0, mySlot == 0 ? "maytrang" : "ca", 1_000), new(1, "tom", 2_000), new(2, "cua", 3_000), new(3, "oc", 4_000)];
        script = new(client, mySlot, guests[..players]) { States = [] };
        script.Open("MauBinh");
    }

    /// <summary>
    /// Gives the open cards to slot 0 and closed ones to slots 1 and 2, then starts a clock of 120
    /// seconds that belongs to nobody (-1). The two seconds that pass here are already taken from
    /// that clock, which matters wherever a test counts down to the automatic sending.
    /// </summary>
    private void Deal(params int[] cards)
    {
        script.Start([.. MauBinhScript.Rows(0, cards), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)]);
        script.SetTurn(-1, 120);
        Host.Advance(2);
    }

    /// <summary>
    /// Both places are looked up by code at the moment of the call, so the cards are found wherever
    /// earlier swaps have left them. Swap(19, 9) therefore undoes Swap(9, 19).
    /// </summary>
    private void Swap(int card, int with)
    {
        Host.Drag(Grip(card), Grip(with));
        Host.Advance(0.4);
    }

    // The left part of a card is seen though others lie over it.
    private System.Numerics.Vector2 Grip(int code) => TestHost.MiddleOf(Hand.Cards.First(held => held.Code == code).Node) + new System.Numerics.Vector2(-45, 60);

    [Fact]
    public void Cards_change_places_between_the_rows_until_they_are_sent()
    {
        Open();
        Deal(hand);
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], Rows);

        Swap(9, 19); // 10♠ and 7♣: the middle row is now the stronger one
        // The back row is now 7 10 10 Q Q, two pairs, and the middle row 10 6 5 4 3, no more than
        // a high card. The pair of kings in front beats the middle row, so the order of strength
        // is broken and the three labels say so together.
        Assert.Equal(["Binh lủng", "Binh lủng", "Binh lủng"], [.. Rows]);
        Host.Click("send");
        Assert.Equal(["Bài lủng. Vui lòng xếp lại bài"], client.Panels.Said);
        Assert.Empty(sent);

        Swap(19, 9);
        Swap(9, 22); // within a row
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], Rows);
        // The refusal comes before the handler, so this attempt leaves nothing in sent; the
        // Assert.Single further down relies on that.
        client.Server.Options.ShouldRefuse = static command => command == "SUBMIT";
        Host.Click("send");
        Host.Advance(0.5);
        Assert.Equal(("", "", true), (Rows[0], Tag(0, "status"), Host.Find("send").Active)); // put together, but not sent
        client.Server.Options.ShouldRefuse = null;
        Host.Click("again");
        Host.Advance(0.5);
        Host.Click("send");
        Host.Advance(0.5);
        Assert.Equal("Xếp Xong", Tag(0, "status"));
        // The back row goes out first, and 22 stands before 9 because the swap within the row is
        // kept.
        Assert.Equal([[22, 9, 35, 11, 37], [19, 5, 43, 29, 2], [38, 51, 49]], Assert.Single(sent));

        Swap(9, 38);
        // Hand.Cards runs the other way from what is sent: three front cards, five middle ones,
        // then the back row. The front row is unchanged, so a hand that has been sent can no
        // longer be rearranged.
        Assert.Equal([38, 51, 49], Hand.Cards.Take(3).Select(card => card.Code));
        Assert.DoesNotContain(true, ((string[])["again", "send"]).Select(button => Host.Find(button).Active));
    }

    /// <summary>
    /// The hand goes out by itself when between six and four seconds are left: for 120 seconds
    /// nothing is sent after 114, and one hand after 116. The third number of the clock must not
    /// move that moment, and the 30 seconds afterwards show that no second hand follows.
    /// </summary>
    [Theory]
    [InlineData(120, 0)]
    [InlineData(120, 100)] // a number without a meaning
    [InlineData(60, 0)]
    public void A_forgotten_hand_sends_itself_once_and_in_time(int seconds, int nothing)
    {
        Open();
        Deal(hand);
        script.SetTurn(-1, seconds, nothing);
        Host.Advance(seconds - 6);
        Assert.Empty(sent);
        Host.Advance(2);
        Assert.Single(sent);
        Host.Advance(30);
        Assert.Single(sent);
    }

    [Fact]
    public void A_forgotten_hand_sends_itself_though_no_clock_has_been_told()
    {
        Open();
        script.Start([.. MauBinhScript.Rows(0, hand), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)]);
        // Without a SetTurn the time is counted from the start of the match as if 120 seconds had
        // been given: nothing after 114, one hand by 117.
        Host.Advance(114);
        Assert.Empty(sent);
        Host.Advance(3);
        Assert.Single(sent);
    }

    [Fact]
    public void The_hand_that_goes_out_is_the_one_that_is_seen_though_he_still_holds_a_card()
    {
        Open();
        Deal(hand);
        Host.Drag(Grip(9), Grip(22), release: false); // within a row
        // The first pointer still holds the card, so the button is pressed by a second one; a drag
        // that ends where it began works as a click.
        Vector2 send = TestHost.MiddleOf(Host.Find("send"));
        Host.Drag(send, send, pointer: 1); // with another finger
        Host.Advance(0.5);
        Assert.Equal([22, 9, 35, 11, 37], Assert.Single(sent)[0]);
        // Skip(8) passes the front and middle rows, so these are the first two cards of the back
        // row, in the order that was sent.
        Assert.Equal([22, 9], Hand.Cards.Skip(8).Take(2).Select(card => card.Code));
    }

    /// <summary>
    /// Both cases must send the same back row. In a sound hand, dropping 10♠ on 7♣ would foul it,
    /// so the held card goes back to its place. In a hand already fouled by that exchange, the same
    /// drop repairs it, so the card is taken where it is held.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // then the card that he holds mends the hand
    public void The_clock_takes_a_held_card_where_it_fouls_no_hand(bool isFouled)
    {
        Open();
        Deal(hand);
        if (isFouled)
        {
            Swap(9, 19);
        }

        Host.Drag(Grip(9), Grip(19), release: false);
        Host.Advance(115);
        Assert.Equal(hand[..5], Assert.Single(sent)[0]);
        Assert.Equal(hand[..5], Hand.Cards.Skip(8).Select(static card => card.Code));
    }

    [Fact]
    public void Who_watches_and_sits_down_sees_each_hand_at_its_player()
    {
        client.LogIn();
        MauBinhGame.Add(Host.Engine);
        script = new(client, -1, new Guest(1, "tom", 1), new Guest(2, "cua", 1))
        {
            Board = [.. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)],
            TakesPart = false,
        };
        script.Open("MauBinh");
        // For a watcher slots 1 and 2 lie at seats 1 and 2. From slot 3 the table turns so that
        // the player is at seat 0: slot 1 moves to (1 - 3 + 4) % 4 = 2 and slot 2 to seat 3. His
        // own seat stays empty, since he was dealt nothing.
        Assert.Equal([false, true, true, false], Taken());
        (script.MySlot, script.Turn) = (3, (-1, 60, 0));
        script.Guests.Add(new(3, "maytrang", 1));
        script.SitDown(new(3, "maytrang", 1));
        Host.Advance(0.5);
        Assert.Equal([false, false, true, true], Taken());
        Assert.True(Host.Find("watching").Active); // until the next match

        (script.MySlot, script.Turn) = (-1, (-1, 50, 0));
        script.Guests.RemoveAll(static guest => guest.Slot == 3);
        script.Leave(3);
        Host.Advance(0.5);
        Assert.Equal([false, true, true, false], Taken());

        IEnumerable<bool> Taken() => Enumerable.Range(0, 4).Select(seat => !Host.Find("hand" + seat).Get<SeatHand>().IsEmpty);
    }

    [Fact]
    public void Who_comes_back_finds_his_hand_as_he_left_it()
    {
        client.LogIn();
        MauBinhGame.Add(Host.Engine);
        script = new(client, 0, new Guest(0, "maytrang", 1), new Guest(1, "tom", 1))
        {
            Board = [.. MauBinhScript.Rows(0, hand), .. MauBinhScript.Closed(1)],
            Turn = (-1, 60, 0),
        };
        Node table = script.Open("MauBinh");
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], Rows);
        Assert.Equal((true, false), (table.Get<MauBinhController>().Seats[0].HasClock, Host.Find("watching").Active)); // whatever his state is called
        script.Done(0);
        script.Done(1);
        Host.Advance(0.5);
        Assert.Equal((false, "Xếp Xong", "Xếp Xong"), (Host.Find("send").Active, Tag(0, "status"), Tag(1, "status")));
    }

    [Fact]
    public void Who_wakes_over_a_fouled_hand_still_sees_what_is_wrong_with_it()
    {
        Open();
        Deal(hand);
        Swap(9, 19);
        // The board still has the cards as they were dealt, which would read "Cù lũ" in the back
        // row. The foul must survive the return, so the player's own arrangement wins over the
        // order on the board.
        script.Board = [.. MauBinhScript.Rows(0, hand), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)];
        script.Turn = (-1, 60, 0);
        Host.Engine.Resumed.Raise(10);
        Host.Advance(1);
        Assert.Equal(("Binh lủng", true), (Rows[0], Host.Find("foul").Active));
    }

    // ---- the comparison

    private void Show(params Side[] sides)
    {
        script.SetTurn(-1, 0);
        script.ShowHand(0, hand);
        script.ShowHand(1, other);
        script.Drop(sides);
    }

    /// <summary>
    /// Points are listed from the back row to the front; extra counts only in the total, not in a
    /// single round.
    /// </summary>
    private static Side Of(int slot, string title, int extra, params int[] points) =>
        new(slot, title, [.. points.Select((point, band) => ($"Chi {band}", point))]) { Extra = extra };

    /// <summary>
    /// The rounds show just the duels of the own player: in round 1 he has 1 - 2 = -1, and slot 1
    /// shows -1 although it also lost to slot 2. The totals hold all three duels: slot 1 gets -1 -
    /// 3 - 3 = -7, slot 2 gets 1 + 3 + 3 = 7, and the own player 0, which reads "Hòa".
    /// </summary>
    [Fact]
    public void Rows_are_compared_from_the_back_and_the_sum_holds_what_others_won_from_each_other()
    {
        Open();
        Deal(hand);
        Show(Of(0, "", 0, 1, -1, 1), Of(1, "", 0, -1, 1, -1), Of(2, "", 0, 2, 0, -1), Of(0, "", 0, -2, 0, 1), Of(1, "lost3band", -3, -1, -1, -1), Of(2, "win3band", 3, 1, 1, 1));
        List<string> told = [];
        foreach (double wait in (double[])[2, 2.4, 2.4])
        {
            Host.Advance(wait);
            told.Add($"{Host.Find("round").Get<Label>("title").Text}: {OwnPoints} | {Tag(1, "called")} {Tag(1, "points")} | {Tag(2, "points")}");
        }

        Assert.Equal(
        [
            "SO CHI 1: -1 Chi | Chi 0 -1 Chi | + 2 Chi",
            "SO CHI 2: -1 Chi | Chi 1 + 1 Chi | Hòa",
            "SO CHI 3: + 2 Chi | Chi 2 -1 Chi | -1 Chi",
        ], told);
        Host.Advance(2.5);
        Assert.Equal(("Hòa", "-7 Chi", "+ 7 Chi"), (OwnPoints, Tag(1, "total"), Tag(2, "total")));
    }

    /// <summary>
    /// Slot 1 sweeps two opponents, so its total is twice 3 + 3, that is 12. Its sweep must stay
    /// visible while the collapse of slot 2 is shown, and be gone when the totals come.
    /// </summary>
    [Fact]
    public void A_collapse_hides_no_other_sweep()
    {
        Open();
        Deal(hand);
        Show(Of(0, "lost3band", -3, -1, -1, -1), Of(1, "win3band", 3, 1, 1, 1), Of(0, "win3band", 3, 1, 1, 1), Of(2, "lost3band", -3, -1, -1, -1), Of(1, "win3band", 3, 1, 1, 1), Of(2, "lost3band", -3, -1, -1, -1));
        Host.Advance(8.9);
        Assert.Equal("SẬP 3 CHI", Host.Find("collapse/seal").Get<Label>("text").Text); // the player in slot 2, who has lost to both
        Assert.Equal(("THẮNG 3 CHI", ""), (Tag(1, "sweep"), Tag(2, "sweep")));
        Host.Advance(2.5);
        Assert.Equal(("", "+ 12 Chi"), (Tag(1, "sweep"), Tag(1, "total")));
    }

    /// <summary>
    /// The share is the seconds divided by 120, so 90 gives 0.75. An elapsed time of 60 leaves the
    /// ring full, and a clock in the name of slot 1 still runs at the three occupied seats.
    /// </summary>
    [Theory]
    [InlineData(-1, 120, 0, 1)]
    [InlineData(1, 90, 0, 0.75)] // all arrange, whomever the server names
    [InlineData(-1, 120, 60, 1)]
    public void The_clock_of_all_runs_from_two_minutes_down(int slot, int seconds, int elapsed, float share)
    {
        Open();
        script.Start([.. MauBinhScript.Rows(0, hand), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)]);
        script.SetTurn(slot, seconds, elapsed);
        Assert.All((int[])[0, 1, 2], seat => Assert.Equal(share, Host.Find($"seat{seat}/ring").Get<ProgressRing>().RemainingFraction, 0.01));
    }

    [Fact]
    public void The_owner_of_the_table_can_send_players_away()
    {
        Open();
        script.SitDown(new(1, "tom", 2_000, Id: client.Account!.Id)); // somebody whom the server knows
        // The card offers "kick" only while the own slot 0 is the owner, and the latest
        // OWNER_CHANGED decides.
        foreach ((int owner, string mode) in ((int, string)[])[(1, ""), (0, "kick")])
        {
            script.Push("OWNER_CHANGED", note => note.WriteByte(owner));
            Host.Click("seat1/avatar");
            Host.Advance(0.2);
            Assert.Equal(("tom", mode), (client.Panels.Card?.Name, client.Panels.Card?.Mode));
        }
    }

    [Fact]
    public void Special_hands_are_seen_one_after_the_other_and_bind_their_players_until_they_are_paid()
    {
        Open();
        Deal(hand);
        // The ribbon follows the name that is told, not the cards: neither hand is really what it
        // is called here.
        script.ShowHand(0, other, "SixPair");
        script.ShowHand(1, hand, "AllFlush");
        script.GameOver((0, 1, 600), (1, 2, 0), (2, 4, -600));
        Host.Click("back");
        Assert.True(Host.Engine.Scenes.Current!.Get<MauBinhController>().regQuit);
        Host.Click("back");
        List<string> told = [];
        // The two hands are shown for about three seconds each. The third look finds the title
        // unchanged, but the change of money is now visible, which has to wait for the last
        // special hand.
        foreach (double wait in (double[])[1.5, 3, 3])
        {
            Host.Advance(wait);
            told.Add($"{Host.Find("special hand/ribbon").Get<Label>("title").Text} {Host.Find("seat0/change").Active}");
        }

        Assert.Equal(["LỤC PHÉ BÔN False", "3 CÁI THÙNG False", "3 CÁI THÙNG True"], told);
        Assert.Equal(["LỤC PHÉ BÔN", "3 CÁI THÙNG"], ((int[])[0, 1]).Select(seat => Tag(seat, "special"))); // each at its player again
        Assert.Equal([13, 13], ((int[])[0, 1]).Select(seat => Host.Find("hand" + seat).Get<SeatHand>().Codes.Count));
    }

    [Fact]
    public void A_hand_that_is_refused_when_all_lie_open_does_not_come_back()
    {
        Open();
        client.Server.OnPlayerCommand("SUBMIT", static (_, _) => { });
        Deal(hand);
        Host.Click("send");
        // The hands are opened while the answer is still due. A refusal would otherwise bring the
        // send button back, as in the first test, but now there is nothing left to arrange.
        script.ShowHand(0, hand);
        Host.Advance(0.5);
        client.Link!.Session!.Refuse("SUBMIT", "Hết giờ");
        Host.Advance(0.5);
        Assert.Equal((false, false), (Host.Find("send").Active, Host.Find("again").Active));
    }

    [Fact]
    public void The_others_are_compared_when_a_special_hand_has_been_seen()
    {
        Open();
        Deal(hand);
        script.ShowHand(0, hand, "SixPair");
        script.Drop(Of(1, "", 0, 1, 1, -1), Of(2, "", 0, -1, -1, 1));
        script.ShowHand(1, other); // told after the comparison, and seen in it
        // About three seconds go to the special hand, and the rest reaches the first round between
        // slots 1 and 2. The opacity of 1 shows that the hand is no longer dimmed.
        Host.Advance(4.5);
        Assert.Equal((false, "+ 1 Chi", 1f), (Host.Find("special hand").Active, Tag(1, "points"), Host.Find("hand1").Alpha));
        Assert.Contains(other[0], Host.Find("hand1").Get<SeatHand>().Codes);
    }

    [Fact]
    public void A_hand_that_the_house_has_arranged_is_compared_as_it_counts()
    {
        Open();
        Deal(hand);
        script.Drop(Of(0, "", 0, 1, 1, -1), Of(1, "", 0, -1, -1, 1));
        int[] counts = [.. hand.Reverse()];
        script.ShowHand(0, counts); // told after the comparison
        Host.Advance(1);
        // Cards are told from the back row on, while SeatHand.Codes begins with the front row, so
        // the three parts are turned round. Here the front is 35, 22, 9.
        Assert.Equal([.. counts[10..], .. counts[5..10], .. counts[..5]], Host.Find("hand0").Get<SeatHand>().Codes);
    }

    [Fact]
    public void Others_hold_cards_though_only_the_own_ones_are_told()
    {
        Open();
        script.Start(MauBinhScript.Rows(0, hand));
        Host.Advance(2);
        Assert.Equal(("Đang Xếp...", "Đang Xếp..."), (Tag(1, "status"), Tag(2, "status")));
        Show(Of(0, "", 0, 1, 1, -1), Of(1, "", 0, -1, -1, 1));
        Host.Advance(1);
        Assert.Contains(other[0], Host.Find("hand1").Get<SeatHand>().Codes);
    }

    [Fact]
    public void A_match_that_is_decided_early_shows_its_results_before_the_next_deal()
    {
        Open();
        Deal(hand);
        Show(Of(0, "", 0, 1, -1, 1), Of(1, "", 0, -1, 1, -1), Of(0, "", 0, -2, 0, 1), Of(2, "", 0, 2, 0, -1));
        Host.Advance(1);
        script.GameOver((0, 1, 600), (1, 2, 0), (2, 4, -600));
        // Three rounds of about 2.4 seconds could not have finished by now, so the end of the
        // match cuts the comparison short.
        Host.Advance(3);
        Assert.Equal(("TỔNG KẾT", "NHẤT"), (Host.Find("round").Get<Label>("title").Text, Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats[0].StatusTag.Text));

        script.ShowHand(2, other); // too late to be compared
        Host.Advance(0.1);
        Assert.Contains(other[0], Host.Find("hand2").Get<SeatHand>().Codes);
    }

    [Fact]
    public void An_answer_to_the_last_hand_neither_locks_nor_sends_the_next_one()
    {
        Open();
        client.Server.OnPlayerCommand("SUBMIT", static (_, _) => { });
        Deal(hand);
        Host.Click("send");
        Host.Advance(1);
        Deal(hand); // though it has not come
        // This answers the hand of the match before. If it were taken for the new one, the cards
        // would be locked and the swap below would change nothing.
        client.Link!.Session!.Reply("SUBMIT");
        Host.Advance(1);
        Swap(9, 19);
        Assert.Equal("Binh lủng", Rows[0]);
    }

    [Fact]
    public void Whoever_watches_sees_the_table_from_the_first_player_named()
    {
        Open(mySlot: -1);
        script.Start([.. MauBinhScript.Closed(0), .. MauBinhScript.Closed(1)]);
        Host.Advance(2);
        Assert.Equal("Đang Xếp...", Tag(0, "status"));
        Assert.False(Host.Find("send").Active);
        Show(Of(1, "", 0, 1, 1, -1), Of(0, "", 0, -1, -1, 1));
        Host.Advance(1.7);
        // With no own player in the duel, the points of both sides are shown, slot 0 appearing at
        // seat 0.
        Assert.Equal(("+ 1 Chi", "-1 Chi"), (Tag(1, "points"), OwnPoints));
    }

    /// <summary>Each of these has once been seen from some server, or will be.</summary>
    [Fact]
    public void Odd_news_costs_no_more_than_itself()
    {
        Open();
        script.Drop(Of(0, "", 0, 1, 1, 1), Of(1, "", 0, -1, -1, -1)); // without any cards
        Host.Advance(1);
        Deal(hand);
        // Bad news in turn: a slot that does not exist, too few cards, a code beyond 51, a
        // comparison without sides, with one side, and with a single row. After that a player
        // leaves and is still named in a comparison.
        script.ShowHand(7, hand);
        script.ShowHand(1, [1, 2]);
        script.ShowHand(1, [1, 2, 99]);
        script.Drop();
        script.Drop(Of(0, "", 0, 1, 1, 1));
        script.Drop(Of(0, "", 0, 1), Of(1, "", 0, -1));
        script.Leave(2);
        script.Drop(Of(0, "", 0, 1, 1, 1), Of(2, "", 0, -1, -1, -1), Of(0, "", 0, 1, 1, 1), Of(1, "", 0, -1, -1, -1));
        Host.Advance(3);
        script.Drop(Of(0, "win3band", 3, 1, 1, 1), Of(1, "lost3band", -3, -1, -1, -1)); // waits for its turn
        Host.Advance(18);
        // The last comparison gives 1 + 1 + 1 and 3 extra. The one before it also makes 6, from
        // two opponents at 3 each, so the label would read more if they were added together.
        Assert.Equal("+ 6 Chi", OwnPoints);
        script.GameOver((0, 1, 600), (1, 4, -400), (2, 4, -200), (3, 7, 0));
        Host.Advance(1);
        // Place 1 reads "NHẤT" and place 4 "BÉT". Slot 2 has left and slot 3 was never taken, so
        // their seats stay blank although the result names them.
        Assert.Equal(["NHẤT", "BÉT", "", ""], Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats.Select(seat => seat.StatusTag.Text));
        Assert.Equal("+600", Host.Find("seat0/change").Get<Label>().Text);
    }

    /// <summary>
    /// Deals three times into something unfinished: while the other hands are dimmed, while the
    /// ribbon is shown, and during a collapse. The last wait of eight seconds gives leftovers of
    /// the old match time to appear, and the rows must still be readable then.
    /// </summary>
    [Fact]
    public void A_new_match_begins_with_a_clear_table()
    {
        Open();
        Deal(hand);
        script.ShowHand(1, other, "SixPair");
        Host.Advance(0.1);
        Deal(hand); // while the others make room for it
        Assert.Equal(1, Host.Find("hand2").Alpha);
        script.ShowHand(1, other, "SixPair");
        Host.Advance(1.2);
        Assert.Equal("LỤC PHÉ BÔN", Host.Find("special hand/ribbon").Get<Label>("title").Text);
        Deal(other);
        Assert.False(Host.Find("special hand").Active);
        Assert.Equal("Đang Xếp...", Tag(1, "status"));

        Show(Of(0, "lost3band", -3, -1, -1, -1), Of(1, "win3band", 3, 1, 1, 1));
        Host.Advance(7);
        Assert.True(Host.Find("collapse").Active);
        script.GameOver((1, 1, 600), (0, 4, -600));
        Deal(hand);
        Assert.Equal((false, "", 13), (Host.Find("collapse").Active, OwnPoints, Hand.Cards.Count));
        Host.Advance(8);
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], Rows);
    }

    /// <summary>
    /// The limit agrees with the automatic sending: with 60 seconds left he gets his 13 cards and
    /// the clock, with 4 left neither. In both cases coming in sends nothing, and the cards told
    /// later are still shown.
    /// </summary>
    [Theory]
    [InlineData(60, 13, true)]
    [InlineData(4, 0, false)] // the hands are on their way already
    public void Who_comes_while_hands_are_arranged_finds_his_own_and_when_they_are_sent_none(int seconds, int cards, bool clock)
    {
        Open();
        script.Board = [.. MauBinhScript.Rows(0, hand), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)];
        script.Turn = (-1, seconds, 0);
        script.Open("MauBinh");
        Host.Advance(0.5);
        Assert.Equal((cards, clock, ""), (Hand.Cards.Count, Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats[1].HasClock, Tag(1, "status"))); // he may have finished
        Assert.Empty(sent);
        script.ShowHand(1, other);
        script.GameOver((1, 1, 600), (0, 4, -600));
        Host.Advance(1);
        // Compared as sorted lists, because the codes at a seat are not in the order in which they
        // were told.
        Assert.Equal(other.Order(), Host.Find("hand1").Get<SeatHand>().Codes.Order());
    }

    /// <summary>
    /// Asking to leave only notes the wish in regQuit when cards were dealt to him, even if he no
    /// longer sees them; without cards it takes him to the table list at once.
    /// </summary>
    [Theory]
    [InlineData(4, true)]
    [InlineData(0, true)] // they are compared, or the clock is still to begin
    [InlineData(4, false)]
    public void Who_was_dealt_a_hand_is_bound_though_he_comes_too_late_to_see_it(int seconds, bool isDealt)
    {
        Open();
        script.Board = [.. MauBinhScript.Rows(0, isDealt ? hand : []), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)];
        script.Turn = (-1, seconds, 0);
        MauBinhController table = script.Open("MauBinh").Get<MauBinhController>();
        table.showNoti();
        Host.Advance(0.5);
        Assert.Equal((isDealt, isDealt ? "MauBinh" : "TableList"), (table.regQuit, Host.Engine.Scenes.CurrentName));
    }

    /// <summary>
    /// The cards are dealt at slot 0 and taken up again at slot 3, which becomes seat 0 on his
    /// screen. With 116.5 of the 120 seconds gone exactly one hand may have been sent, so the first
    /// deal must not send one of its own.
    /// </summary>
    [Fact]
    public void Who_is_given_another_seat_before_the_clock_begins_arranges_his_cards_there()
    {
        Open();
        script.Start([.. MauBinhScript.Rows(0, hand), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)]);
        script.Guests[0] = new(3, "maytrang", 1_000);
        (script.MySlot, script.Board) = (3, [.. MauBinhScript.Rows(3, hand), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2)]);
        script.Leave(0);
        script.SitDown(new(3, "maytrang", 1_000));
        Host.Advance(0.5);
        script.Turn = (-1, 120, 0);
        script.SetTurn(-1, 120);
        Host.Advance(0.5);
        Assert.Equal((13, true, true), (Hand.Cards.Count, Host.Find("send").Active, Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats[0].HasClock));
        Host.Advance(116);
        Assert.Single(sent);
    }
}
