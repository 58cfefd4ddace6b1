/*
 * Tests Mau Binh from single hands up to whole matches. The first tests compare, recognise, rank
 * and arrange hands without a table. The later ones join a table, let AdvanceUntil move the server
 * clock until an expected message has come, take the dealt cards from START_MATCH with
 * ReadOwnCards and send them back in SUBMIT with WriteRows. Everywhere a hand is thirteen cards in
 * a fixed order: five for the back row, five for the middle row and three for the front row.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Practice;
using Korval.Practice.MauBinh;

namespace Korval.Tests.Practice;

public sealed class MauBinhTests() : ServerFixture(4)
{
    /// <summary>
    /// The order of the text is kept, because the position of a card decides its row.
    /// </summary>
    private static Hand ParseHand(string cards) => new(cards.Split(' ').Select(Card.Parse));

    /// <summary>
    /// The expected text lists the back, middle and front rows and then the sweep bonus. In the
    /// second case the flush wins 1, the lower two pairs lose 1 and the equal front rows give 0, so
    /// there is no sweep. In the third case four of a kind, a full house in the middle and three of
    /// a kind in front earn 4, 2 and 3, and winning all three rows adds their sum of 9 again.
    /// </summary>
    [Theory]
    [InlineData("A♠ K♠ 9♠ 5♠ 3♠ 7♥ 7♦ 5♦ 5♣ 8♥ 2♥ 3♣ 9♥", "K♦ K♥ K♣ 2♦ 2♠ 8♠ 8♦ 4♥ 4♦ 6♥ Q♥ Q♦ J♥", "-1 -1 -1 -3")]
    [InlineData("A♠ K♠ 9♠ 5♠ 3♠ 7♥ 7♦ 5♦ 5♣ 8♥ A♥ 3♣ 9♥", "A♦ K♦ 9♦ 5♥ 4♠ 8♠ 8♦ 4♥ 4♦ 6♥ A♣ 3♥ 9♣", "1 -1 0 0")]
    [InlineData("8♥ 8♠ 8♦ 8♣ 2♥ 7♥ 7♦ 7♠ 5♣ 5♥ 3♥ 3♣ 3♠", "A♠ K♠ 9♠ 5♠ 4♠ 9♥ 9♦ 5♦ 4♣ J♥ Q♥ Q♣ 9♣", "4 2 3 9")]
    public void Rare_hands_and_winning_all_three_rows_earn_extra_points(string one, string other, string expectedPoints)
    {
        HandComparison comparison = new(ParseHand(one), ParseHand(other));
        Assert.Equal(expectedPoints, $"{string.Join(' ', comparison.RowPoints)} {comparison.SweepBonus}");
        // Seen from the other side, the same comparison must give the opposite total, or the
        // points of two players would not cancel out.
        Assert.Equal(-comparison.TotalPoints, comparison.Reversed.TotalPoints);
    }

    /// <summary>
    /// In the six-pair case the four eights count as two pairs. The all-straight case uses the ace
    /// as the lowest card, which is why the last case fails: A to 5 in the back row is weaker than
    /// 8 to Q in the middle.
    /// </summary>
    [Theory]
    [InlineData("2♥ 3♠ 4♦ 5♠ 6♥ 7♠ 8♥ 9♦ 10♥ J♠ Q♦ K♥ A♠", SpecialHand.FullStraight)]
    [InlineData("2♥ 3♥ 4♥ 5♥ 6♥ 7♥ 8♥ 9♥ 10♥ J♥ Q♥ K♥ A♥", SpecialHand.FullStraightFlush)]
    [InlineData("2♥ 2♠ 4♦ 4♠ 6♥ 6♠ 8♥ 8♦ 8♠ 8♣ Q♦ Q♥ A♠", SpecialHand.SixPair)]
    [InlineData("2♥ 2♠ 4♦ 4♠ 6♥ 6♠ 8♥ 8♦ 9♠ 9♣ Q♦ Q♥ Q♠", SpecialHand.FivePairAndATriple)]
    [InlineData("A♥ 9♥ 8♥ 4♥ 2♥ K♠ 9♠ 8♠ 4♠ 2♠ 3♦ 7♦ J♦", SpecialHand.AllFlush)]
    [InlineData("8♥ 9♠ 10♥ J♦ Q♥ A♠ 2♦ 3♠ 4♠ 5♠ 6♦ 7♥ 8♦", SpecialHand.AllStraight)]
    [InlineData("A♥ 2♠ 3♥ 4♦ 5♥ 8♠ 9♦ 10♠ J♠ Q♠ 6♦ 7♥ 8♦", SpecialHand.None)] // the middle row is stronger than the back row
    public void Special_hands_are_recognised(string cards, SpecialHand special) => Assert.Equal(special, ParseHand(cards).Special);

    /// <summary>
    /// Ties the help pages to the rules. Single throws if a name is missing or appears twice, so a
    /// renamed example fails here too.
    /// </summary>
    [Theory]
    [InlineData("Sảnh rồng", SpecialHand.FullStraight)]
    [InlineData("5 đôi 1 sám cô", SpecialHand.FivePairAndATriple)]
    [InlineData("Lục phé bôn", SpecialHand.SixPair)]
    [InlineData("3 cái thùng", SpecialHand.AllFlush)]
    [InlineData("3 cái sảnh", SpecialHand.AllStraight)]
    public void Each_example_of_a_special_hand_in_the_help_matches_its_name(string name, SpecialHand special)
    {
        int[] cards = Games.MauBinh.MauBinhRules.Pages.SelectMany(page => page.Rules).Single(rule => rule.Name == name).Cards;
        Assert.Equal(special, new Hand(cards.Select(code => new Card(code))).Special);
    }

    /// <summary>
    /// The best result gets rank 1 and the lowest gets 4, even with two players. In "20 20 -10 -30"
    /// both winners share 1 and the next player is 3, because two are ahead of him. When all are
    /// equal, everybody gets 1.
    /// </summary>
    [Theory]
    [InlineData("10 -10", "1 4")]
    [InlineData("30 -10 -10 -10", "1 4 4 4")]
    [InlineData("20 20 -10 -30", "1 1 3 4")]
    [InlineData("0 0", "1 1")]
    public void Players_with_equal_results_share_the_better_rank(string gold, string ranks) => Assert.Equal(ranks, string.Join(' ', MauBinhTable.RankResults([.. gold.Split(' ').Select(long.Parse)])));

    [Fact]
    public void Bots_arrange_legal_hands_that_beat_randomly_arranged_hands()
    {
        // The fixed seed deals the same hands in every run, so the limits below do not fail by
        // chance.
        Random random = new(1);
        int pointsAgainstRandom = 0, pointsAgainstCareless = 0;
        for (int i = 0; i < 60; i++)
        {
            Card[] deck = Card.CreateShuffledDeck(random);
            // Each deck is cut into four hands of thirteen. The first two set the arranger against
            // a random legal hand, the last two set it against its careless form.
            Hand arranged = HandArranger.Arrange(deck[..13]), dealt = Korval.Practice.MauBinh.Hand.CreateValidHand(deck[13..26], random);
            // A special hand may break the order of the rows, so an invalid arrangement is a
            // mistake only when there is none.
            Assert.False(arranged.IsInvalid && arranged.Special == SpecialHand.None);
            Assert.False(dealt.IsInvalid);
            // Sorting both sides by code shows that the arranger has only moved the cards and
            // neither lost nor doubled one.
            Assert.Equal(deck[..13].Order(Comparer<Card>.Create((one, other) => one.Code - other.Code)), arranged.Cards.OrderBy(card => card.Code));
            pointsAgainstRandom += new HandComparison(arranged, dealt).TotalPoints;
            pointsAgainstCareless += new HandComparison(HandArranger.Arrange(deck[26..39]), HandArranger.Arrange(deck[39..], () => random.Next(30) == 0)).TotalPoints;
        }

        // Over 60 deals this demands more than two points a deal on average.
        Assert.True(pointsAgainstRandom > 120, $"{pointsAgainstRandom} chi");
        Assert.InRange(pointsAgainstCareless, 30, 180); // a player who overlooks most arrangements loses some points
    }

    /// <summary>
    /// The condition is tested before the clock moves, so if it already holds no time passes.
    /// Received messages pile up, and a test that waits for a repeated one has to clear or count
    /// them. The wait fails after 300 seconds of server time.
    /// </summary>
    private void AdvanceUntil(Func<bool> condition)
    {
        for (double waitedSeconds = 0; !condition(); waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < 300, "The condition does not become true.");
            server.Advance(0.25);
        }
    }

    /// <summary>
    /// Reads START_MATCH to its last byte and returns the player's thirteen card codes, back row
    /// first.
    /// </summary>
    private static int[] ReadOwnCards(IncomingMessage start, int slot)
    {
        TableSnapshot.SkipPoints(start);
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(start);
        Assert.Equal(0, start.RemainingBytes);
        // Only the player's own groups may show their cards. For the others just the number is
        // sent, five for the rows with a kind below 3 and three for the front row.
        Assert.All(board, group => Assert.Equal((group.Slot == slot, group.Kind < 3 ? 5 : 3), (group.Cards != null, group.Count)));
        return [.. board.Where(group => group.Slot == slot).OrderBy(group => group.Kind).SelectMany(group => group.Cards!)];
    }

    /// <summary>
    /// Writes the rows without checking them, so that the tests can also send too few rows or rows
    /// of the wrong length.
    /// </summary>
    private static void WriteRows(OutgoingRequest request, params int[][] rows)
    {
        request.WriteByte(rows.Length);
        Array.ForEach(rows, row => request.WriteByteList(row));
    }

    /// <summary>The server must announce the shorter time, because clients submit the hand by themselves just before the announced time ends.</summary>
    [Fact]
    public void A_player_idle_for_two_matches_gets_only_thirty_seconds_to_arrange_cards()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("maubinh", 2);
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        List<int> arrangeSeconds = [];
        while (arrangeSeconds.Count < 3)
        {
            // Without this, the GAMEOVER of the last match would end the next wait at once.
            player.ClearReceived();
            AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"));
            // A turn for slot -1 with time on it belongs to the whole table. If there was none,
            // the default turn has 0 seconds and the match is skipped.
            Turn lastTurn = player.GetReceived("SET_TURN").Select(Turn.Read).LastOrDefault(static turn => turn.Slot == -1 && turn.Seconds > 0);
            // Skips matches that a special hand has won, because nobody arranges cards in them.
            arrangeSeconds.AddRange(lastTurn.Seconds > 0 ? [lastTurn.Seconds - lastTurn.ElapsedSeconds] : []);
        }

        // The player never submits a hand. Two matches pass with the full time, and the third has
        // the short one.
        Assert.Equal([120, 120, 30], arrangeSeconds);
    }

    /// <summary>Clients submit a hand by themselves five seconds before the time is up.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_server_arranges_a_late_hand_unless_the_player_moved_a_card(bool hasMoved)
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("maubinh");
        int slot = player.GetTable().MySlot;
        AdvanceUntil(() => player.GetReceived("SET_TURN").Any(static message => Turn.Read(message) is { Slot: -1, Seconds: 120 }));
        // The last START_MATCH is used, because earlier matches may have ended before anyone could
        // arrange cards.
        int[] cards = ReadOwnCards(player.GetReceived("START_MATCH")[^1], slot);
        // Swapping two cards of the same row changes the order but not the value, so the hand
        // stays legal and can still be told apart from the dealt one.
        if (hasMoved)
        {
            (cards[0], cards[1]) = (cards[1], cards[0]);
        }

        // Of 120 seconds about 4 are left, which is inside the last five seconds, when clients
        // submit by themselves.
        server.Advance(116);
        player.Request("SUBMIT", request => WriteRows(request, cards[..5], cards[5..10], cards[10..]));
        AdvanceUntil(() => player.ReceivedCommands.Contains("SHOW_PLAYER_CARD"));
        List<int> shownCards = player.GetReceived("SHOW_PLAYER_CARD").Select(static message => (Slot: message.ReadByte(), Cards: message.ReadByteList())).First(hand => hand.Slot == slot).Cards;
        // A moved hand must be shown exactly as it was sent. An unmoved one must come back in a
        // different order, arranged by the server.
        Assert.Equal(hasMoved, cards.SequenceEqual(shownCards));
    }

    [Fact]
    public void Each_player_can_submit_one_legal_hand_and_is_paid_for_its_points()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("maubinh", 2);
        int slot = TableSnapshot.Read(player.Request("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""))).MySlot;
        // Nothing has been dealt yet, so even this empty hand comes too early.
        player.GetRefusal("SUBMIT", request => WriteRows(request));
        AdvanceUntil(() => player.ReceivedCommands.Contains("START_MATCH"));
        int[] cards = ReadOwnCards(player.GetReceived("START_MATCH")[0], slot);

        // Four broken hands follow: one row missing, rows of 3, 5 and 5 cards, one card used twice
        // while another is left out, and a card that was not dealt. None of them may use up the
        // player's one submission.
        player.GetRefusal("SUBMIT", request => WriteRows(request, cards[..5], cards[5..10]));
        player.GetRefusal("SUBMIT", request => WriteRows(request, cards[..3], cards[3..8], cards[8..]));
        player.GetRefusal("SUBMIT", request => WriteRows(request, [.. cards[..4], cards[5]], cards[5..10], cards[10..]));
        player.GetRefusal("SUBMIT", request => WriteRows(request, [.. cards[..4], 99], cards[5..10], cards[10..]));
        Hand swappedHand = new([.. cards[5..10].Concat(cards[..5]).Concat(cards[10..]).Select(code => new Card(code))]);
        // Exchanging the back and the middle row does not always break the order, for example when
        // both are equally strong, so the refusal is expected only if the hand really became
        // invalid.
        if (swappedHand.IsInvalid)
        {
            Assert.Equal("Bài lủng. Vui lòng xếp lại bài", player.GetRefusal("SUBMIT", request => WriteRows(request, cards[5..10], cards[..5], cards[10..])));
        }

        player.Request("SUBMIT", request => WriteRows(request, cards[..5], cards[5..10], cards[10..]));
        // Even the same hand is refused the second time.
        player.GetRefusal("SUBMIT", request => WriteRows(request, cards[..5], cards[5..10], cards[10..]));
        AdvanceUntil(() => player.ReceivedCommands.Contains("DROP"));
        server.Cashier.SendBalance(player.Account); // as if the player had won or lost in another game while the hands are being compared
        // The balance sent at this moment must still be the old one, or it would give away the
        // result before the comparison has been shown.
        Assert.Equal(Accounts.InitialGold, player.GetReceived("BALANCE_CHANGED").Select(static message => (message.ReadByte(), message.ReadLong()).Item2).Last());
        AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"));

        string[] expectedEvents = ["SHOW_PLAYER_CARD", "DROP", "BALANCE_CHANGED", "GAMEOVER"];
        // Distinct keeps the first appearance of each message, so this is the order in which the
        // kinds of message first arrived.
        string[] receivedEvents = [.. player.ReceivedCommands.Where(expectedEvents.Contains).Distinct()];
        // The last two events can arrive in either order, but both reveal the result.
        Assert.Equal(expectedEvents, receivedEvents[..2].Concat(receivedEvents[2..].Order()));
        Dictionary<int, int> pointsBySlot = [];
        IncomingMessage drop = player.GetReceived("DROP")[0];
        drop.ReadByte();
        // The fields of a row must be read in this order, including the two texts that are not
        // used.
        foreach ((int playerSlot, int total) in drop.ReadList(static row =>
        {
            int playerSlot = row.ReadByte();
            row.ReadAsciiString();
            row.ReadAsciiString();
            int sweepBonus = row.ReadByte();
            return (playerSlot, sweepBonus + row.ReadList(static result => (result.ReadByte(), result.ReadString(), result.ReadByte())).Sum(static result => result.Item3));
        }))
        {
            // A slot can have several rows, so its points are added up before they are compared.
            pointsBySlot[playerSlot] = pointsBySlot.GetValueOrDefault(playerSlot) + total;
        }

        List<MatchResult> results = MatchResult.ReadAll(player.GetReceived("GAMEOVER")[0]);
        Assert.Equal(0, results.Sum(result => result.Money));
        // One point is worth 1,000 Gold: a player with 6 points must receive 6,000.
        Assert.Equal(pointsBySlot, results.ToDictionary(result => result.Slot, result => (int)(result.Money / 1_000)));
        Assert.Equal(Accounts.InitialGold + results.Find(result => result.Slot == slot).Money, player.Account.Gold);
    }

    [Fact]
    public void A_match_continues_without_idle_or_absent_players()
    {
        TestPlayer idlePlayer = new(server, "maytrang"), leavingPlayer = new(server, "haiau");
        idlePlayer.JoinTable("maubinh");
        leavingPlayer.JoinTable("maubinh");
        idlePlayer.Request("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""));
        AdvanceUntil(() => idlePlayer.ReceivedCommands.Contains("START_MATCH"));
        // The path has to be taken before leaving, because it is needed to find the same table
        // again.
        string path = leavingPlayer.Session.LocationPath;
        leavingPlayer.LeaveTableOrRoom();
        // Gives the server time to arrange the absent player's hand before he looks in again.
        server.Advance(5);
        leavingPlayer.ClearReceived();
        leavingPlayer.Request("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString("").WriteByte(1));
        int slot = TableSnapshot.Read(leavingPlayer.Request("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""))).MySlot;
        Assert.Contains(leavingPlayer.GetReceived("SET_PLAYER_ATTR"), message => message.ReadByte() == slot); // the server has arranged the player's hand
        leavingPlayer.LeaveTableOrRoom();
        // The second GAMEOVER shows that the table also starts and finishes a match after the
        // player has left for good.
        AdvanceUntil(() => idlePlayer.GetReceived("GAMEOVER").Length == 2);
        // Each of the two matches must have ended in one of two ways: with a DROP, or with a shown
        // hand whose text is not empty.
        Assert.Equal(2, idlePlayer.GetReceived("DROP").Length + idlePlayer.GetReceived("SHOW_PLAYER_CARD").Count(static message =>
        {
            message.ReadByte();
            message.ReadByteList();
            return message.ReadAsciiString().Length > 0;
        }));
    }
}
