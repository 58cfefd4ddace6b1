/*
 * Drives the practice server's table with requests from two accounts and checks its replies, seat
 * states and balances; bots fill other seats. The constructor opens the table and seats both
 * accounts. Tests then move the server's time forward in small steps with AdvanceUntil, whose
 * condition may itself send requests. A match goes from the "bet" state through START_MATCH and
 * "prepare" to GAMEOVER. Received messages are kept until ClearReceived, so tests that span
 * several matches have to clear them.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Practice.XiDach;
using Korval.Tests.Practice;
using MatchResult = Korval.CardTable.MatchResult;
using Turn = Korval.CardTable.Turn;

namespace Korval.Tests.XiDach;

/// <summary>The practice server's table, tested with protocol messages instead of a client.</summary>
public sealed class XiDachServerTests : ServerFixture
{
    /// <summary>
    /// Gold per betting unit. BET requests carry units, so a request for 3 units costs 3,000 Gold.
    /// </summary>
    private const int Bet = 1_000;
    private readonly XiDachTable table;
    private readonly TestPlayer dealer, player;

    public XiDachServerTests() : base(3)
    {
        table = (XiDachTable)server.TableManager.OpenTable(XiDachTable.Info, 2);
        (dealer, player) = (new(server, "maytrang"), new(server, "trangtron"));
        // The order matters: the dealer enters first, and the tests expect this account to be the
        // dealer of the first match.
        Array.ForEach([dealer, player], participant => participant.Request("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.TablePath).WriteString("")));
        dealer.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
    }

    /// <summary>
    /// Checks the condition before each step of 0.1 seconds, so nothing advances if it is already
    /// true. A condition that sends requests sends them again in each step. The limit of 120
    /// simulated seconds turns an endless wait into a failure.
    /// </summary>
    private void AdvanceUntil(Func<bool> condition)
    {
        for (double waitedSeconds = 0; !condition(); waitedSeconds += 0.1)
        {
            Assert.True(waitedSeconds < 120, "The condition does not become true.");
            server.Advance(0.1);
        }
    }

    private Seat SeatOf(TestPlayer participant) => table.SeatOf(participant.Account)!;
    /// <summary>
    /// Both checks are needed, because a seat can have the turn in the "bet" state as well as in
    /// "prepare".
    /// </summary>
    private void AwaitTurn(TestPlayer participant, string state) => AdvanceUntil(() => SeatOf(participant) is { HasTurn: true } seat && seat.State == state);
    private static void PlaceBet(TestPlayer participant, int units) => participant.Request("BET", request => request.WriteShort(units));

    /// <summary>
    /// Returns the net amounts and, at the same indexes, the slots they belong to. On the way it
    /// checks that the grade agrees with the money: 2,000 needs grade 11, 0 needs 10 and -1,000
    /// needs 1.
    /// </summary>
    private static long[] GetWinAmounts(IncomingMessage gameOver, out int[] slots)
    {
        List<MatchResult> results = MatchResult.ReadAll(gameOver);
        Assert.All(results, static result => Assert.Equal(result.Money switch { > 0 => 11, 0 => 10, _ => 1 }, result.Grade));
        slots = [.. results.Select(static result => result.Slot)];
        return [.. results.Select(static result => result.Money)];
    }

    [Fact]
    public void Results_and_payments_match_the_balance_changes()
    {
        HashSet<int> dealerSlots = [];
        for (int matchNumber = 0; matchNumber < 40; matchNumber++)
        {
            // Without this, the wait for GAMEOVER would end at once with the previous match's
            // message, and Single would find two.
            Array.ForEach([dealer, player], static participant => participant.ClearReceived());
            // The role of the dealer moves between seats and the dealer does not bet, so either
            // account may be the one that is asked.
            AdvanceUntil(() => SeatOf(player).State == "bet" || SeatOf(dealer).State == "bet");
            // Recorded before the two accounts bet, because the results are net amounts relative
            // to this balance.
            Dictionary<Account, long> initialBalances = table.Seats.ToDictionary(static seat => seat.Player, static seat => seat.Player.Gold + 0L);
            // The filter is evaluated into an array before the first bet, so that a bet cannot
            // change who else is in the loop.
            foreach (TestPlayer participant in (TestPlayer[])[.. ((TestPlayer[])[dealer, player]).Where(participant => SeatOf(participant).State == "bet")])
            {
                PlaceBet(participant, 1 + matchNumber % 5);
                // The stake leaves the account as soon as the bet is placed. In match 7 it is 1 +
                // 7 % 5 = 3 units, or 3,000 Gold.
                Assert.Equal(initialBalances[participant.Account] - Bet * (1 + matchNumber % 5), participant.Account.Gold);
            }

            AdvanceUntil(() => player.GetReceived("GAMEOVER").Length > 0);

            long[] winAmounts = GetWinAmounts(player.GetReceived("GAMEOVER").Single(), out int[] slots);
            // The dealer's result is included, so what some win is exactly what others lose.
            Assert.Equal(0, winAmounts.Sum());
            Assert.All(slots.Zip(winAmounts), result =>
            {
                Account account = table.Seats.Single(seat => seat.Slot == result.First).Player;
                // A winner of 2,000 who staked 2,000 ends 2,000 above the initial balance, so the
                // server has paid out 4,000.
                Assert.Equal(initialBalances[account] + result.Second, account.Gold);
            });

            IncomingMessage payments = dealer.GetReceived("DIVIDE_CHIP").Single();
            // The message starts with the dealer's slot; the rows of slot and amount follow.
            int slot = payments.ReadByte();
            dealerSlots.Add(slot);
            // This looks at the dealer's seat. A null from GetFinalPoints does not match the
            // pattern, so a hand that ended without a decision passes.
            Assert.False(table.Seats.Single(seat => seat.Slot == slot).IsBot && GetFinalPoints(slot) is 15 or 16, "A bot has stopped at 15 or 16 points.");
            // A payment to a slot without a result gives index -1, and the array access fails the
            // test.
            Assert.All(payments.ReadList(static row => (row.ReadByte(), row.ReadInt())), payment => Assert.Equal(winAmounts[Array.IndexOf(slots, payment.Item1)], payment.Item2));
        }

        // Over 40 matches, at least three different slots must have been the dealer.
        Assert.True(dealerSlots.Count > 2);
    }

    /// <summary>Returns the points with which a player stopped drawing, or null if they did not decide it themselves.</summary>
    private int? GetFinalPoints(int slot)
    {
        // The tuple's parts are evaluated from left to right, which matches the order of the
        // fields in the message.
        var attributes = player.GetReceived("SET_PLAYER_ATTR").Select(static message => (Slot: message.ReadByte(), Key: message.ReadAsciiString(), Value: message.ReadAsciiString())).Where(message => message.Slot == slot).ToArray();
        // The search itself consumes the slot byte, so reading continues with the cards of the
        // message that was found.
        IncomingMessage shownHand = player.GetReceived("SHOW_PLAYER_CARD").First(message => message.ReadByte() == slot);
        // Skips the cards and one string to reach the points.
        _ = (shownHand.ReadByteList(), shownHand.ReadAsciiString());
        // The shown points come first and later changes follow, so the last element is the newest
        // total; without changes it is the shown one.
        string[] points = [shownHand.ReadAsciiString(), .. attributes.Where(static message => message.Key.StartsWith("point", StringComparison.Ordinal)).Select(static message => message.Value)];
        return attributes.Any(static message => message.Key == "done") ? int.Parse(points[^1]) : null;
    }

    [Fact]
    public void Bets_are_refused_out_of_turn_or_above_the_dealers_limit()
    {
        AwaitTurn(player, "bet");
        Assert.Equal("Chưa đến lượt của bạn.", dealer.GetRefusal("BET", static request => request.WriteShort(1)));
        Assert.Equal("Chưa đến lượt của bạn.", player.GetRefusal("HIT"));
        // Zero and negative numbers of units must be refused too; the text of the refusal is not
        // compared.
        foreach (int units in (int[])[0, -3])
        {
            player.GetRefusal("BET", request => request.WriteShort(units));
        }

        Assert.StartsWith("Nhà cái chỉ còn nhận cược đến", player.GetRefusal("BET", static request => request.WriteShort(101))); // a dealer who did not create the table risks only part of their Gold
        // With 12,000 Gold the dealer cannot cover 13 units, so the limit follows the dealer's
        // current balance.
        dealer.Account.Gold = 12 * Bet;
        Assert.StartsWith("Nhà cái chỉ còn nhận cược đến", player.GetRefusal("BET", static request => request.WriteShort(13)));
        // Refused bets must not have cost anything. This has to be checked before the accepted bet
        // below.
        Assert.Equal(Accounts.InitialGold, player.Account.Gold);
        PlaceBet(player, 2);
        Assert.Equal("Chưa đến lượt của bạn.", player.GetRefusal("BET", static request => request.WriteShort(1)));
    }

    [Fact]
    public void The_dealer_cannot_spend_Gold_that_other_players_can_win()
    {
        // The transfer would leave the dealer 2,000 Gold while bets are still being placed.
        void WriteTransfer(OutgoingRequest request) => request.WriteAsciiString("havy").WriteLong(Accounts.InitialGold - 2 * Bet);
        AwaitTurn(player, "bet");
        Assert.Equal("Gold này đang được giữ cho ván bài của bạn.", dealer.GetRefusal("TRANSFER", WriteTransfer));
        PlaceBet(player, 1);
        AdvanceUntil(() => player.GetReceived("START_MATCH").Length > 0);
        // Between 1,000 and 40,000 Gold must be held back once the match has started.
        Assert.InRange(server.Cashier.GetFreeGold(dealer.Account), Accounts.InitialGold - 40 * Bet, Accounts.InitialGold - Bet); // all players have bet
    }

    [Fact]
    public void A_player_without_a_bet_watches_the_match_for_free()
    {
        AwaitTurn(player, "bet");
        // The player lets the betting time run out without sending a request.
        AdvanceUntil(() => player.GetReceived("START_MATCH").Length > 0);
        Assert.False(SeatOf(player).IsPlaying);
        Assert.Equal("Bạn chưa tham gia ván này.", player.GetRefusal("HIT"));
        AdvanceUntil(() => player.GetReceived("GAMEOVER").Length > 0);
        Assert.Equal(Accounts.InitialGold, player.Account.Gold);
    }

    [Fact]
    public void A_player_who_draws_until_no_card_can_help_has_not_missed_the_turn()
    {
        // In each step the dealer tries to draw, then the player tries to bet. The wait ends when
        // both are refused although the player has the turn, which means that the player's drawing
        // turn has come. If a hand is final at once, the same steps carry on into the next match.
        AdvanceUntil(() => !dealer.TryRequest("HIT") && !player.TryRequest("BET", static request => request.WriteShort(1)) && SeatOf(player).HasTurn); // a hand can be final as soon as it is dealt
        while (player.TryRequest("HIT")) { }

        AdvanceUntil(() => !SeatOf(player).HasTurn); // the server has finished the player's hand
        AwaitBettingTurn();
        AdvanceUntil(() => !SeatOf(player).HasTurn); // this turn is missed
        // Makes sure that the last SET_TURN read below belongs to the new betting turn and not to
        // the missed one.
        player.ClearReceived();
        AwaitBettingTurn();
        // One turn was missed by now, and the next must still last 15 seconds. Counting the
        // drawing turn as missed would make it two. The var pattern only gives the value a name
        // and matches in every case.
        Assert.Equal(15, Turn.Read(player.GetReceived("SET_TURN")[^1]) is var turn ? turn.Seconds - turn.ElapsedSeconds : 0);

        // Keeps the dealer active, because an idle dealer would be replaced by this player.
        void AwaitBettingTurn() => AdvanceUntil(() => !dealer.TryRequest("HIT") && SeatOf(player) is { HasTurn: true, State: "bet" });
    }

    [Fact]
    public void A_player_with_five_cards_can_stop_with_few_points()
    {
        // Each player is dealt two of these cards. Together with the next three, they have less than 16 points.
        Card[] lowCards = [.. "4♠ 2♠ 4♣ 2♣ 4♦ 2♦ 4♥ 2♥ 3♠ 3♣ 3♦ 3♥ A♠ A♣ A♦".Split(' ').Select(Card.Parse)];
        // Replaces the first 15 places of the deck. A hand of 4 and 2 that draws 3, 3 and 3, for
        // example, has 15 points.
        server.Options.ArrangeDeck = deck => lowCards.CopyTo(deck, 0);
        AwaitTurn(player, "bet");
        PlaceBet(player, 1);
        AwaitTurn(player, "prepare");
        Assert.Equal("Bạn phải có ít nhất 16 điểm mới được dừng.", player.GetRefusal("STAY"));
        // Draws until the server refuses. The hand then has five cards, and the STAY that was
        // refused before is accepted.
        while (player.TryRequest("HIT"))
        {
        }

        player.Request("STAY");
        Assert.False(SeatOf(player).HasTurn);
    }

    /// <summary>
    /// The steps last 0.5 seconds: 5 clicks take 2.5 seconds, 42 take 21. In the second case the
    /// player also leaves and returns before each click, which must not prolong the turn.
    /// </summary>
    [Theory]
    [InlineData(false, 5)]
    [InlineData(true, 42)] // 42 clicks last until the turn has ended
    public void A_player_who_can_draw_no_more_cards_cannot_delay_the_others(bool rejoinsTable, int pressCount)
    {
        AwaitTurn(player, "bet");
        PlaceBet(player, 1);
        AwaitTurn(player, "prepare");
        while (player.TryRequest("HIT"))
        {
        }

        // Drawing the last possible card does not end the turn at once; the server ends it a
        // little later.
        Assert.True(SeatOf(player).HasTurn);
        for (int press = 0; press < pressCount; press++)
        {
            server.Advance(0.5);
            if (rejoinsTable)
            {
                player.LeaveTableOrRoom();
                player.Request("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.TablePath).WriteString(""));
            }

            player.TryRequest("HIT");
        }

        // A turn in the "bet" state would be allowed, because the next match may have begun by
        // now.
        Assert.False(SeatOf(player) is { HasTurn: true, State: "prepare" });
    }

    /// <summary>The player "maytrang" has created the table and then does nothing; "trangtron" bets.</summary>
    [Fact]
    public void An_idle_dealer_is_replaced_by_an_active_player()
    {
        List<string> dealers = [];
        while (dealers.Count < 40)
        {
            AdvanceUntil(() => table.Seats.Any(static seat => seat.State == "bet"));
            // The dealer is the one playing seat that is not asked to bet. This must be read
            // before the player bets, because a bet changes that state.
            dealers.Add(table.Seats.Single(static seat => seat.IsPlaying && seat.State != "bet").Player.Name);
            if (SeatOf(player).State == "bet")
            {
                PlaceBet(player, 1);
            }

            AdvanceUntil(() => player.GetReceived("GAMEOVER").Length > 0);
            // A leftover GAMEOVER would end the next wait at once, and the loop would count one
            // match twice.
            player.ClearReceived();
        }

        Assert.InRange(dealers.Count(static name => name == "maytrang"), 1, 4); // an idle dealer is noticed only when their hand needs a decision
        Assert.Contains("trangtron", dealers);
    }

    /// <summary>A player who is alone owns the table, but has not chosen to be the dealer.</summary>
    [Fact]
    public void A_player_left_alone_at_the_table_does_not_become_the_dealer()
    {
        dealer.LeaveTableOrRoom();
        player.GetTable();
        AdvanceUntil(() => table.Seats.Any(static seat => seat.State == "bet"));
        // The dealer is not asked to bet, so this state proves that a bot has the role.
        Assert.Equal("bet", SeatOf(player).State);
    }

    [Fact]
    public void Players_see_only_their_own_cards_after_the_deal()
    {
        AwaitTurn(player, "bet");
        PlaceBet(player, 1);
        AdvanceUntil(() => player.GetReceived("START_MATCH").Length > 0);
        foreach (TestPlayer participant in (TestPlayer[])[dealer, player])
        {
            IncomingMessage start = participant.GetReceived("START_MATCH").Single();
            start.ReadByte();
            var hands = start.ReadList(static row => (Slot: row.ReadByte(), Cards: row.ReadByteList(), Kind: row.ReadAsciiString(), Points: row.ReadAsciiString(), row.ReadAsciiString()));
            // The player's own hand must have points and real card codes below 52. Another hand
            // must lack points or contain a hidden card.
            Assert.All(hands, hand => Assert.Equal(hand.Slot == SeatOf(participant).Slot, hand.Points.Length > 0 && hand.Cards.All(static card => card < 52)));
            Assert.Equal(table.Seats.Count(), hands.Count);
        }
    }
}
