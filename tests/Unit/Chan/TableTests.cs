/*
 * Feeds a client's table with scripted frames and checks what its nodes show. Open logs in,
 * registers the game, lays a fixed position and enters the table; each test then acts on it,
 * mostly by sending moves, turns or the end of a hand through the script, and lets time pass where
 * cards, fan and plates need it. Slots number the server's places and seats those on screen; they
 * coincide when the player has slot 0, as in all tests but the one about seats.
 */
using Korval.CardTable;
using Korval.Games.Chan;

namespace Korval.Tests.Chan;

/// <summary>The Chắn table of a client, with a script in place of the server.</summary>
public sealed class TableTests : IDisposable
{
    private readonly TestClient client = new();
    /// <summary>
    /// Set by Open, which a test has to call before it uses the script or reads the table.
    /// </summary>
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private ChanController Table => Host.Engine.Scenes.Current!.Get<ChanController>();
    private IReadOnlyList<int> Pairs(int seat) => Host.Find("pairs" + seat).Get<CardRow>().Codes;
    private IReadOnlyList<int> Free(int seat) => Host.Find("free" + seat).Get<CardRow>().Codes;
    private int InHand(int seat) => Host.Find("stack" + seat).Get<HandStack>().Count;
    /// <summary>
    /// One character for each seat in order, x where a clock runs: ".x.." means seat 1 alone.
    /// </summary>
    private string Clocks => string.Concat(Table.Seats.Select(seat => seat.HasClock ? 'x' : '.'));

    /// <summary>
    /// Guests, lines and turn are set before script.Open, so that the table finds them on entering.
    /// With mySlot -1 no guest is called maytrang, and the player has no seat of his own.
    /// </summary>
    private void Open(int mySlot = 0)
    {
        client.LogIn();
        ChanGame.Add(Host.Engine);
        script = new(client, mySlot, [.. Enumerable.Range(0, 4).Select(slot => new Guest(slot, slot == mySlot ? "maytrang" : "p" + slot, 5_000))]) { States = [("play", 0)] };
        // Each entry gives slot, cards in hand, eaten pairs and free cards. Closed counts hand
        // cards whose faces are not told, so slot 1 has 17 in hand.
        script.LayLines(
            new(0, [5, 35, 7], [1, 1], [2]), new(1, [], [], [3, 34]) { Closed = 17 }, new(2, [], [], []), new(3, [], [8, 18, 9, 9], []),
            new(-1, [4], [6, 6], [6]), new(9, [4], [4], [4])); // the table's own card, and a slot that there is not
        script.Turn = (2, 20, 5);
        script.Open("Chan");
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(2)]
    public void All_lines_lie_at_the_seats_of_their_slots(int mySlot)
    {
        Open(mySlot);
        // Without a slot of his own the player sees slot n at seat n. From slot 2, slot 1 lies at
        // (1 - 2 + 4) % 4 = 3.
        int At(int slot) => mySlot < 0 ? slot : (slot - mySlot + 4) % 4;
        Assert.Equal([1, 1], Pairs(At(0)));
        Assert.Equal([8, 18, 9, 9], Pairs(At(3)));
        Assert.Equal([3, 4], Free(At(1))); // codes go on after the thirtieth
        Assert.Equal((3, 17), (InHand(At(0)), InHand(At(1))));
        Assert.Equal([4], Host.Find("table").Get<CardRow>().Codes);
        Assert.True(Table.Seats[At(2)].HasClock);
    }

    [Fact]
    public void Cards_go_from_deck_and_hand_to_the_free_ones_and_from_there_to_whoever_eats_them()
    {
        Open();
        script.Move([12], -1, 0, 1, 3);
        script.Move([7], 0, 1, 0, 3);
        Host.Advance(2);
        Assert.Equal([3, 4, 12], Free(1));
        Assert.Equal([2, 7], Free(0));
        Assert.Equal(2, InHand(0));

        // Only 12 lies free at slot 1. Its partner 22 is not to be seen there and still has to
        // appear beside it in the pairs of slot 2.
        script.Move([12, 22], 1, 3, 2, 2);
        script.Move([5, 5, 5, 5], 3, 3, 2, 2); // there is none
        // A free card does not pass to the free cards of another slot: the 7 stays at slot 0.
        script.Move([7], 0, 3, 1, 3);
        Host.Advance(2);
        Assert.Equal([12, 22], Pairs(2));
        Assert.Equal([3, 4], Free(1));
        Assert.Equal([2, 7], Free(0));
        Assert.Equal([1, 1], Pairs(0));
        script.Move([7, 7], 0, 3, 0, 2); // what he drew himself he may eat as well
        Host.Advance(1);
        Assert.Equal([2], Free(0));
        Assert.Equal([1, 1, 7, 7], Pairs(0));

        script.Move([5], 0, 1, 3, 3); // after a claim
        Host.Advance(1);
        Assert.Equal([5], Free(3));
        // Slot 0 began with three cards: it discarded one, gave one as partner for the 7 that it
        // ate, and now the 5, so 3 - 1 - 1 - 1 = 0.
        Assert.Equal(0, InHand(0));

        script.Move([4], 1, 3, 2, 2); // what lies beside it can be told by itself
        script.Move([24], 2, 1, 2, 2);
        Host.Advance(2);
        Assert.Equal([12, 22, 4, 24], Pairs(2));
    }

    [Fact]
    public void A_card_that_is_eaten_makes_no_pair_with_the_one_eaten_before()
    {
        Open();
        script.Move([34], 1, 3, 2, 2);
        script.Move([3], 1, 3, 2, 2);
        script.Move([13], 2, 1, 2, 2);
        Host.Advance(3);
        // Inactive cards are left out, because only what is seen counts here.
        Node[] seen = [.. Host.Find("pairs2").Get<CardRow>().Cards.Where(static card => card.Active)];
        Assert.Equal([4, 3, 13], seen.Select(static card => card.Get<CardView>().Code));
        // The 4, sent as 34, has a column to itself, and the next begins 48 further on. The 13
        // shares the position of the 3, its partner.
        Assert.Equal((48, 0), (seen[1].X - seen[0].X, seen[2].X - seen[1].X));
    }

    [Fact]
    public void One_clock_runs_and_goes_on_when_a_turn_has_no_time()
    {
        Open();
        // The clock moves from slot 2, where Open set it, to slot 1. The turn of 0 seconds for
        // slot 3 starts none and leaves that of slot 1 running.
        script.SetTurn(1, 20);
        script.SetTurn(3, 0);
        Assert.Equal(".x..", Clocks);
        script.GameOver("");
        Host.Advance(0.2);
        Assert.Equal("....", Clocks);
    }

    [Theory]
    [InlineData("spread show over")]
    [InlineData("show spread over")]
    [InlineData("spread over show")]
    public void The_winner_opens_his_fan_and_the_next_hand_finds_an_empty_table(string order)
    {
        Open();
        // Spread brings the name of the win, show the cards left in the hand, over the sum and the
        // money. The same end picture is expected whichever comes first.
        Dictionary<string, Action> news = new()
        {
            ["spread"] = () => script.Spread(3, "Thông, có chíu"),
            ["show"] = () => script.Show(3, 2, 2, 33, 3),
            ["over"] = () => script.GameOver("3 + 1 = 4 điểm", (3, 80), (1, -40), (2, -40)),
        };
        List<string> heard = [];
        // Attached before the news is sent, as a sound played earlier would not be noted.
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        Array.ForEach(order.Split(' '), what => news[what]());
        Host.Advance(2.5);
        Assert.Contains("phom_win", heard); // though the player himself has neither won nor lost
        // The four eaten cards come first, then the four shown, with 33 seen as 3.
        Assert.Equal([8, 18, 9, 9, 2, 2, 3, 3], Host.Find("fan cards").Children.Select(card => card.Get<CardView>().Code));
        Assert.Equal(("Thông, có chíu", "3 + 1 = 4 điểm", "Ù"), (Host.Find("call").Get<Label>("title").Text, Host.Find("sum").Get<TextTag>().Text, Table.Seats[3].StatusTag.Text));
        Assert.Equal((0, 0, 0), (InHand(0), Pairs(3).Count, Free(1).Count));
        // A turn for slot -2 belongs to no seat and must leave the fan open; the dealt lines are
        // what closes it.
        script.SetTurn(-2, 5);
        Assert.True(Host.Find("fan").Active); // until the deal
        script.DealLines(new(0, [5], [], []), new Lines(1, [], [], []) { Closed = 19 });
        Host.Advance(0.3);
        Assert.False(Host.Find("fan").Active);
        Host.Advance(8);
        Assert.Equal((1, 19), (InHand(0), InHand(1)));
    }

    [Theory]
    [InlineData(16, 20)] // four that he has eaten
    [InlineData(20, 20)]
    public void The_fan_holds_each_card_of_the_winner_once(int told, int seen)
    {
        // Slot 3 has eaten four cards. When 16 are told the fan adds them, 16 + 4 = 20; when 20
        // are told it must not add them again and end with 24.
        Open();
        script.Spread(3, "Thông");
        script.Show(3, [.. Enumerable.Range(0, told)]);
        script.GameOver("", (3, 80));
        Host.Advance(2.5);
        Assert.Equal(seen, Host.Find("fan cards").Children.Count);
    }

    [Theory]
    [InlineData("Thông, có chíu", "Thông, có chíu")]
    [InlineData("Bạch thủ chi, có lèo, có tôm", "Bạch thủ chi,\ncó lèo, có tôm")]
    [InlineData("Bạch thủ chi có lèo có tôm", "Bạch thủ chi\ncó lèo có tôm")]
    [InlineData("KínhTứChiCóThậpThànhVàLèo", "KínhTứChiCóThậpThànhVàLèo")]
    public void Whatever_a_winner_calls_has_its_place(string call, string shown)
    {
        // The two long calls break before their first "có", with or without commas. The last row
        // has no space to break at and stays whole.
        Open();
        script.Spread(3, call);
        script.GameOver("", (3, 80), (1, -80));
        Host.Advance(2.5);
        Assert.Equal((shown, "Ù"), (Host.Find("call").Get<Label>("title").Text, Table.Seats[3].StatusTag.Text));
    }

    [Theory]
    [InlineData(false, "Hết ván", "Thắng", 80)]
    [InlineData(false, "Hòa", "", 0)]
    [InlineData(true, "Thông", "", 80)]
    public void Nobody_reads_of_a_draw_when_somebody_has_won(bool calledAndLeft, string banner, string word, long gold)
    {
        // With 0 gold nobody wins, and the banner says Hòa. In the last row the winner leaves
        // after his call: the banner keeps the call, while his empty seat shows no word.
        Open();
        if (calledAndLeft)
        {
            script.Spread(3, "Thông");
            script.Leave(3);
        }

        script.GameOver("", (3, gold), (1, -gold));
        Host.Advance(1);
        Assert.Equal((banner, word), (Host.Find("banner/title").Get<Label>().Text, Table.Seats[3].StatusTag.Text));
    }

    [Fact]
    public void No_plate_tells_who_has_won_before_the_fan_does()
    {
        Open();
        script.Spread(3, "Thông, có chíu");
        script.GameOver("", (3, 80), (1, -80));
        // The new balance would give the result away, so the plate holds it back: still 5,000
        // after 1.2 seconds, 4,920 after 3.2.
        Table.balanceChanged(1, 4_920, 0);
        Host.Advance(1.2);
        Assert.Equal("5,000", Plate());
        Host.Advance(2);
        Assert.Equal("4,920", Plate());

        string Plate() => Table.Seats[1].Node.Get<Label>("plate/money/amount").Text;
    }

    [Fact]
    public void No_free_card_lies_on_what_the_table_says()
    {
        Open();
        int[] many = [.. Enumerable.Range(1, 10)];
        script.DealLines(new(1, [], [], many), new(3, [], [], many));
        Host.Advance(3);
        Node hint = Host.Find("hint");
        // Two boxes lie clear of each other sideways when their middles are further apart than
        // half of both widths together. The width of the text is taken for the label, as the ten
        // cards on either side may come near it.
        float half = hint.Get<Label>().PreferredWidth / 2, middle = TestHost.MiddleOf(hint).X;
        foreach (Node card in (Node[])[.. Host.Find("free1").Children, .. Host.Find("free3").Children])
        {
            Assert.True(Math.Abs(TestHost.MiddleOf(card).X - middle) > half + card.Width / 2);
        }
    }

    [Fact]
    public void Who_only_watches_can_leave_at_any_time()
    {
        Open();
        // The click alone has to be enough: half a second later the list of tables is there, with
        // no question to answer first.
        Host.Click("back");
        Host.Advance(0.5);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void The_next_hand_can_begin_without_a_word_and_keeps_its_cards()
    {
        Open();
        script.GameOver("", (3, 80), (1, -80));
        Host.Advance(3);
        // No deal comes before this move. The old hand must be gone, or seat 1 would show 3, 4 and
        // 12, and a late clearing must not take the new 12 along.
        script.Move([12], -1, 0, 1, 3);
        Host.Advance(4);
        Assert.Equal([12], Free(1));
        Assert.Empty(Pairs(3));
    }
}
