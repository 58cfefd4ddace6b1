/*
 * Drives the client's table with scripted server messages and checks what appears on screen:
 * cards, clocks, texts, balances and sounds. Each test first calls OpenTable, which logs in and
 * opens a table in the middle of a match with known cards. It then sends events through the
 * script, advances the time so that animations can finish, and reads the scene through the
 * helpers. The expected values build on the cards dealt in OpenTable, so a change there affects
 * many tests.
 */
using Korval.CardTable;
using Korval.Games.Chan;

namespace Korval.Tests.Chan;

/// <summary>Tests the Chắn table of the client with a scripted server.</summary>
public sealed class ChanTableTests : IDisposable
{
    private readonly TestClient client = new();
    /// <summary>
    /// Assigned in OpenTable, so a test must call that before it uses the script.
    /// </summary>
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up in the current scene on each access, so it works only while the table scene is
    /// open.
    /// </summary>
    private ChanController Table => Host.Engine.Scenes.Current!.Get<ChanController>();
    private IReadOnlyList<int> GetEatenCards(int seat) => Host.Find("pairs" + seat).Get<CardRow>().Codes;
    private IReadOnlyList<int> GetDiscards(int seat) => Host.Find("free" + seat).Get<CardRow>().Codes;
    private int GetHandSize(int seat) => Host.Find("stack" + seat).Get<HandStack>().Count;
    /// <summary>
    /// Gives one character per seat: ".x.." means that seat 1 alone has a clock.
    /// </summary>
    private string SeatsWithClock => string.Concat(Table.Seats.Select(seat => seat.HasClock ? 'x' : '.'));

    /// <summary>
    /// The cards and the turn are set before the table opens, so that the client finds a match
    /// already in progress.
    /// </summary>
    private void OpenTable(int mySlot = 0)
    {
        client.LogIn();
        ChanGame.Add(Host.Engine);
        script = new(client, mySlot, [.. Enumerable.Range(0, 4).Select(slot => new ScriptedPlayer(slot, slot == mySlot ? "maytrang" : "p" + slot, 5_000))]) { States = [("play", 0)] };
        // The lists are the hand, the eaten cards and the discards. Slot 0 thus holds three cards,
        // has eaten the pair 1 1 and has discarded 2, while slot 1 holds 17 cards whose faces are
        // unknown.
        script.PrepareRunningChanMatch(
            new(0, [5, 35, 7], [1, 1], [2]), new(1, [], [], [3, 34]) { FaceDownCardCount = 17 }, new(2, [], [], []), new(3, [], [8, 18, 9, 9], []),
            new(-1, [4], [6, 6], [6]), new(9, [4], [4], [4])); // the face-up card next to the deck, and a slot that does not exist
        script.Turn = (2, 20, 5);
        script.OpenTable("Chan");
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(2)]
    public void Cards_are_shown_at_the_seat_of_their_player(int mySlot)
    {
        OpenTable(mySlot);
        // Someone without a slot sees slot numbers as seat numbers. Otherwise the own slot is seat
        // 0: for mySlot 2, slot 3 is seat (3 - 2 + 4) % 4 = 1.
        int GetSeat(int slot) => mySlot < 0 ? slot : (slot - mySlot + 4) % 4;
        Assert.Equal([1, 1], GetEatenCards(GetSeat(0)));
        Assert.Equal([8, 18, 9, 9], GetEatenCards(GetSeat(3)));
        Assert.Equal([3, 4], GetDiscards(GetSeat(1))); // 34 becomes 4, because card codes repeat after 30
        Assert.Equal((3, 17), (GetHandSize(GetSeat(0)), GetHandSize(GetSeat(1))));
        Assert.Equal([4], Host.Find("table").Get<CardRow>().Codes);
        Assert.True(Table.Seats[GetSeat(2)].HasClock);
    }

    [Fact]
    public void Drawn_and_discarded_cards_stay_on_the_table_until_a_player_takes_them()
    {
        OpenTable();
        // The arguments are the cards, the source slot and group, and the target slot and group.
        // Slot -1 is the deck, and group 3 holds the discards.
        script.MoveCards([12], -1, 0, 1, 3);
        script.MoveCards([7], 0, 1, 0, 3);
        Host.Advance(2);
        Assert.Equal([3, 4, 12], GetDiscards(1));
        Assert.Equal([2, 7], GetDiscards(0));
        Assert.Equal(2, GetHandSize(0));

        // Card 12 leaves the discards of slot 1. Its partner 22 is not among them, so it comes
        // from the hand of slot 2.
        script.MoveCards([12, 22], 1, 3, 2, 2);
        script.MoveCards([5, 5, 5, 5], 3, 3, 2, 2); // ignored: seat 3 has no discard
        // Ignored as well: a discard does not move on to the discards of another seat.
        script.MoveCards([7], 0, 3, 1, 3);
        Host.Advance(2);
        Assert.Equal([12, 22], GetEatenCards(2));
        Assert.Equal([3, 4], GetDiscards(1));
        Assert.Equal([2, 7], GetDiscards(0));
        Assert.Equal([1, 1], GetEatenCards(0));
        script.MoveCards([7, 7], 0, 3, 0, 2); // players can also eat a card that they have drawn
        Host.Advance(1);
        Assert.Equal([2], GetDiscards(0));
        Assert.Equal([1, 1, 7, 7], GetEatenCards(0));

        script.MoveCards([5], 0, 1, 3, 3); // a player who has eaten a card out of turn discards at the seat of that card
        Host.Advance(1);
        Assert.Equal([5], GetDiscards(3));
        // Three cards minus the discarded 7, the partner of the eaten 7 and the discarded 5 leave
        // none.
        Assert.Equal(0, GetHandSize(0));

        // This 4 was sent as 34 when the table opened. Its partner 24 has the same number, because
        // the suits are ten codes apart.
        script.MoveCards([4], 1, 3, 2, 2); // the partner of an eaten card can follow in a separate message
        script.MoveCards([24], 2, 1, 2, 2);
        Host.Advance(2);
        Assert.Equal([12, 22, 4, 24], GetEatenCards(2));
    }

    [Fact]
    public void A_taken_card_starts_a_new_pair_even_if_the_last_pair_is_incomplete()
    {
        OpenTable();
        // Card 34, shown as 4, is left without a partner. The 3 comes from the discards and must
        // not fill that gap, whereas 13 comes from the hand and completes the pair of the 3.
        script.MoveCards([34], 1, 3, 2, 2);
        script.MoveCards([3], 1, 3, 2, 2);
        script.MoveCards([13], 2, 1, 2, 2);
        Host.Advance(3);
        // The row can also contain inactive nodes, which would distort the codes and positions.
        Node[] visibleCards = [.. Host.Find("pairs2").Get<CardRow>().Cards.Where(static card => card.Active)];
        Assert.Equal([4, 3, 13], visibleCards.Select(static card => card.Get<CardView>().Code));
        // Neighbouring pairs are 48 apart, and the two cards of a pair share the same X.
        Assert.Equal((48, 0), (visibleCards[1].X - visibleCards[0].X, visibleCards[2].X - visibleCards[1].X));
    }

    [Fact]
    public void A_turn_event_without_a_time_limit_does_not_stop_the_clock()
    {
        OpenTable();
        script.SetTurn(1, 20);
        // A time limit of 0 neither moves the clock to seat 3 nor removes it from seat 1.
        script.SetTurn(3, 0);
        Assert.Equal(".x..", SeatsWithClock);
        script.EndMatch("");
        Host.Advance(0.2);
        Assert.Equal("....", SeatsWithClock);
    }

    [Fact]
    public void The_deck_stays_hidden_until_the_countdown_ends()
    {
        OpenTable();
        script.EndMatch("", (3, 80), (1, -80));
        Host.Advance(1);
        // Slot -2 belongs to no player: this turn event starts the countdown to the next match.
        script.SetTurn(-2, 10);
        Host.AdvanceUntil(() => !Table.IsMatchOver);
        Host.Advance(0.5);
        Assert.Equal(0, Host.Find("deck").Alpha);
        Host.Advance(8);
        Assert.Equal((true, 1), (Host.Find("deck").Active, Host.Find("deck").Alpha));
    }

    [Theory]
    [InlineData("spread show over")]
    [InlineData("show spread over")]
    [InlineData("spread over show")]
    public void The_winning_hand_is_shown_as_a_fan_until_the_next_deal(string order)
    {
        OpenTable();
        // The events are stored as actions so that each order in the test data can be replayed.
        // The result must be the same whether the cards arrive before or after the end of the
        // match.
        Dictionary<string, Action> events = new()
        {
            ["spread"] = () => script.AnnounceWinningCall(3, "Thông, có chíu"),
            ["show"] = () => script.ShowCards(3, 2, 2, 33, 3),
            ["over"] = () => script.EndMatch("3 + 1 = 4 điểm", (3, 80), (1, -40), (2, -40)),
        };
        List<string> playedSounds = [];
        // Subscribed before the events are sent, because a sound played earlier would be missed.
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        Array.ForEach(order.Split(' '), name => events[name]());
        Host.Advance(2.5);
        Assert.Contains("phom_win", playedSounds); // the sound is played although the local player has neither won nor lost
        // The eaten cards come first, then the shown ones, with 33 reduced to 3.
        Assert.Equal([8, 18, 9, 9, 2, 2, 3, 3], Host.Find("fan cards").Children.Select(card => card.Get<CardView>().Code));
        Assert.Equal(("Thông, có chíu", "3 + 1 = 4 điểm", "Ù"), (Host.Find("call").Get<Label>("title").Text, Host.Find("sum").Get<TextTag>().Text, Table.Seats[3].StatusTag.Text));
        // The cards in the usual places are cleared while the fan is on screen.
        Assert.Equal((0, 0, 0), (GetHandSize(0), GetEatenCards(3).Count, GetDiscards(1).Count));
        script.SetTurn(-2, 5);
        Assert.True(Host.Find("fan").Active); // the fan stays until the next deal
        script.StartChanMatch(new(0, [5], [], []), new ChanPlayer(1, [], [], []) { FaceDownCardCount = 19 });
        Host.Advance(0.3);
        Assert.False(Host.Find("fan").Active);
        // The hands reach their full size only after the deal has been animated.
        Host.Advance(8);
        Assert.Equal((1, 19), (GetHandSize(0), GetHandSize(1)));
    }

    [Theory]
    [InlineData(16, 20)] // the other four cards have been eaten
    [InlineData(20, 20)]
    public void The_fan_shows_each_card_of_the_winner_once(int sentCount, int expectedCount)
    {
        OpenTable();
        script.AnnounceWinningCall(3, "Thông");
        // Slot 3 has already eaten four cards. With 16 sent cards the fan adds them, 16 + 4 = 20;
        // with 20 sent cards the hand is complete, and adding them would give 24.
        script.ShowCards(3, [.. Enumerable.Range(0, sentCount)]);
        script.EndMatch("", (3, 80));
        Host.Advance(2.5);
        Assert.Equal(expectedCount, Host.Find("fan cards").Children.Count);
    }

    [Theory]
    [InlineData("Thông, có chíu", "Thông, có chíu")]
    [InlineData("Bạch thủ chi, có lèo, có tôm", "Bạch thủ chi,\ncó lèo, có tôm")]
    [InlineData("Bạch thủ chi có lèo có tôm", "Bạch thủ chi\ncó lèo có tôm")]
    [InlineData("KínhTứChiCóThậpThànhVàLèo", "KínhTứChiCóThậpThànhVàLèo")]
    public void Long_titles_of_a_winning_hand_are_split_into_two_lines(string title, string expectedText)
    {
        OpenTable();
        // A short title stays on one line, and a long one is broken at a space. A title without
        // spaces is left whole, however long it is.
        script.AnnounceWinningCall(3, title);
        script.EndMatch("", (3, 80), (1, -80));
        Host.Advance(2.5);
        Assert.Equal((expectedText, "Ù"), (Host.Find("call").Get<Label>("title").Text, Table.Seats[3].StatusTag.Text));
    }

    [Theory]
    [InlineData(false, "Hết ván", "Thắng", 80)]
    [InlineData(false, "Hòa", "", 0)]
    [InlineData(true, "Thông", "", 80)]
    public void A_tie_is_reported_only_if_nobody_has_won(bool hasWinnerLeft, string banner, string statusText, long gold)
    {
        OpenTable();
        // The winner leaves before the match ends, so the seat can no longer show a status, and
        // the banner has to name the winning hand instead.
        if (hasWinnerLeft)
        {
            script.AnnounceWinningCall(3, "Thông");
            script.RemovePlayer(3);
        }

        // If no winning call was announced, the gold decides: 80 gives a normal end, and 0 for
        // both players gives a tie.
        script.EndMatch("", (3, gold), (1, -gold));
        Host.Advance(1);
        Assert.Equal((banner, statusText), (Host.Find("banner/title").Get<Label>().Text, Table.Seats[3].StatusTag.Text));
    }

    [Fact]
    public void Balances_change_only_after_the_winning_hand_has_been_shown()
    {
        OpenTable();
        script.AnnounceWinningCall(3, "Thông, có chíu");
        script.EndMatch("", (3, 80), (1, -80));
        // The new balance, 5,000 - 80 = 4,920, arrives at once, but the plate must keep the old
        // amount until the winning hand has been shown.
        Table.balanceChanged(1, 4_920, 0);
        Host.Advance(1.2);
        Assert.Equal("5,000", GetSeatBalance());
        Host.Advance(2);
        Assert.Equal("4,920", GetSeatBalance());

        string GetSeatBalance() => Table.Seats[1].Node.Get<Label>("plate/money/amount").Text;
    }

    [Fact]
    public void Drawn_and_discarded_cards_do_not_cover_the_text_in_the_centre()
    {
        OpenTable();
        int[] tenCards = [.. Enumerable.Range(1, 10)];
        // Ten discards each make the rows at seats 1 and 3 long enough to come near the hint in
        // the centre.
        script.StartChanMatch(new(1, [], [], tenCards), new(3, [], [], tenCards));
        Host.Advance(3);
        Node hint = Host.Find("hint");
        float hintHalfWidth = hint.Get<Label>().PreferredWidth / 2, hintCentreX = TestHost.GetCentre(hint).X;
        foreach (Node card in (Node[])[.. Host.Find("free1").Children, .. Host.Find("free3").Children])
        {
            // Two boxes do not overlap horizontally if their centres are further apart than the
            // sum of their half widths.
            Assert.True(Math.Abs(TestHost.GetCentre(card).X - hintCentreX) > hintHalfWidth + card.Width / 2);
        }
    }

    [Fact]
    public void A_spectator_can_leave_at_any_time()
    {
        OpenTable();
        Host.Click("back");
        Host.Advance(0.5);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void The_next_match_starts_even_if_the_server_does_not_announce_it()
    {
        OpenTable();
        script.EndMatch("", (3, 80), (1, -80));
        Host.Advance(3);
        // No countdown or deal has been sent, so this drawn card is the first sign of a new match.
        // The client must clear the old cards and still show the 12, which leaves [12] instead of
        // [3, 4, 12].
        script.MoveCards([12], -1, 0, 1, 3);
        Host.Advance(4);
        Assert.Equal([12], GetDiscards(1));
        Assert.Empty(GetEatenCards(3));
    }
}
