/*
 * Checks the rules of the practice server's Xì Dách table through two players who exchange plain
 * messages with it, without a client. The constructor seats "maytrang" first, which makes him the
 * first dealer, and then "trangtron". Tests move the server's time with Until, act with Ask, Try
 * or Refused, and read what a player has heard since his last Forget. The other seats belong to
 * the server's own players.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Practice.XiDach;
using Korval.Tests.Practice;
using MatchResult = Korval.CardTable.MatchResult;
using Turn = Korval.CardTable.Turn;

namespace Korval.Tests.XiDach;

/// <summary>The practice server's table, in bare frames.</summary>
public sealed class PracticeTests : ServerFixture
{
    private const int Bet = 1_000;
    private readonly XiDachTable table;
    private readonly WirePlayer dealer, player;

    public PracticeTests() : base(3)
    {
        table = (XiDachTable)server.TableManager.OpenTable(XiDachTable.Info, 2);
        (dealer, player) = (new(server, "maytrang"), new(server, "trangtron"));
        Array.ForEach([dealer, player], one => one.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.Path).WriteString("")));
        dealer.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
    }

    /// <summary>
    /// Moves the server on in steps of 0.1 seconds until the condition holds, and fails after 120
    /// seconds. The condition is tested first, so one that already holds costs no time; one that
    /// sends requests is run again at each step.
    /// </summary>
    private void Until(Func<bool> condition)
    {
        for (double waited = 0; !condition(); waited += 0.1)
        {
            Assert.True(waited < 120, "It does not come.");
            server.Advance(0.1);
        }
    }

    private Seat SeatOf(WirePlayer one) => table.SeatOf(one.Account)!;
    private void AwaitTurn(WirePlayer one, string state) => Until(() => SeatOf(one) is { HasTurn: true } seat && seat.State == state);
    /// <summary>
    /// The amount is in units of the table's bet: 2 units are 2,000 gold.
    /// </summary>
    private static void Stake(WirePlayer one, int units) => one.Ask("BET", request => request.WriteShort(units));

    /// <summary>
    /// Returns the money of each result, with the slots in the same order, so that one index fits
    /// both arrays. On the way it checks that the grade agrees with the money: 11 for a gain, 10
    /// for none, 1 for a loss.
    /// </summary>
    private static long[] Changes(IncomingMessage gameOver, out int[] slots)
    {
        List<MatchResult> results = MatchResult.ReadAll(gameOver);
        Assert.All(results, static result => Assert.Equal(result.Money switch { > 0 => 11, 0 => 10, _ => 1 }, result.Grade));
        slots = [.. results.Select(static result => result.Slot)];
        return [.. results.Select(static result => result.Money)];
    }

    [Fact]
    public void What_chips_and_results_say_is_what_the_balances_do()
    {
        HashSet<int> dealers = [];
        for (int match = 0; match < 40; match++)
        {
            // Without this, the calls of Single below would also find the messages of earlier
            // matches.
            Array.ForEach([dealer, player], static one => one.Forget());
            Until(() => SeatOf(player).State == "bet" || SeatOf(dealer).State == "bet");
            // Taken before the two place their stakes, so that the change over the whole match can
            // be checked.
            Dictionary<Account, long> before = table.Seats.ToDictionary(static seat => seat.Player, static seat => seat.Player.Gold + 0L);
            // The list is complete before the first stake, since a stake changes the state by
            // which the players are chosen.
            foreach (WirePlayer one in (WirePlayer[])[.. ((WirePlayer[])[dealer, player]).Where(one => SeatOf(one).State == "bet")])
            {
                // The stakes go round from 1 to 5 units: match 7 stakes 3 units, which is 3,000
                // gold, taken from the balance at once.
                Stake(one, 1 + match % 5);
                Assert.Equal(before[one.Account] - Bet * (1 + match % 5), one.Account.Gold);
            }

            Until(() => player.Heard("GAMEOVER").Length > 0);

            long[] changes = Changes(player.Heard("GAMEOVER").Single(), out int[] slots);
            // What the winners get is exactly what the others lose; the table keeps nothing.
            Assert.Equal(0, changes.Sum());
            Assert.All(slots.Zip(changes), result =>
            {
                Account paid = table.Seats.Single(seat => seat.Slot == result.First).Player;
                // The result is the net change. Who staked 2,000 and wins 2,000 ends 2,000 above
                // his balance before the stake.
                Assert.Equal(before[paid] + result.Second, paid.Gold);
            });

            IncomingMessage chips = dealer.Heard("DIVIDE_CHIP").Single();
            int slot = chips.ReadByte();
            dealers.Add(slot);
            Assert.False(table.Seats.Single(seat => seat.Slot == slot).IsBot && PointsOf(slot) is 15 or 16, "Who stops at 17 earns by it.");
            // The chips that are moved on the table must be the same amounts as the results in
            // GAMEOVER.
            Assert.All(chips.ReadList(static row => (row.ReadByte(), row.ReadInt())), paid => Assert.Equal(changes[Array.IndexOf(slots, paid.Item1)], paid.Item2));
        }

        Assert.True(dealers.Count > 2);
    }

    /// <summary>With which somebody has stopped; none if he had no choice.</summary>
    private int? PointsOf(int slot)
    {
        // Kept as an array because reading uses up a message: a second pass over the query would
        // read on behind the content.
        var told = player.Heard("SET_PLAYER_ATTR").Select(static note => (Slot: note.ReadByte(), What: note.ReadAsciiString(), Content: note.ReadAsciiString())).Where(note => note.Slot == slot).ToArray();
        // The search has already read the slot, so the next read gives the cards of this hand.
        IncomingMessage shown = player.Heard("SHOW_PLAYER_CARD").First(note => note.ReadByte() == slot);
        _ = (shown.ReadByteList(), shown.ReadAsciiString());
        // Points told later stand behind the ones shown with the cards, so the last entry is the
        // newest.
        string[] points = [shown.ReadAsciiString(), .. told.Where(static note => note.What.StartsWith("point", StringComparison.Ordinal)).Select(static note => note.Content)];
        return told.Any(static note => note.What == "done") ? int.Parse(points[^1]) : null;
    }

    [Fact]
    public void Nobody_bets_what_the_dealer_cannot_pay_or_out_of_turn()
    {
        AwaitTurn(player, "bet");
        Assert.Equal("Chưa đến lượt của bạn.", dealer.Refused("BET", static request => request.WriteShort(1)));
        Assert.Equal("Chưa đến lượt của bạn.", player.Refused("HIT"));
        foreach (int units in (int[])[0, -3])
        {
            player.Refused("BET", request => request.WriteShort(units));
        }

        Assert.StartsWith("Nhà cái chỉ còn nhận cược đến", player.Refused("BET", static request => request.WriteShort(101))); // he has not founded the table
        dealer.Account.Gold = 12 * Bet;
        // 13 units are 13,000 gold, more than the 12,000 that the dealer has left.
        Assert.StartsWith("Nhà cái chỉ còn nhận cược đến", player.Refused("BET", static request => request.WriteShort(13)));
        Assert.Equal(Accounts.InitialGold, player.Account.Gold);
        Stake(player, 2);
        // A stake ends his turn, so it can be neither raised nor replaced.
        Assert.Equal("Chưa đến lượt của bạn.", player.Refused("BET", static request => request.WriteShort(1)));
    }

    [Fact]
    public void The_dealer_cannot_spend_elsewhere_what_the_others_want_to_bet_against()
    {
        // The transfer would leave the dealer only 2,000 gold while the others can still bet
        // against him.
        void Give(OutgoingRequest request) => request.WriteAsciiString("havy").WriteLong(Accounts.InitialGold - 2 * Bet);
        AwaitTurn(player, "bet");
        Assert.Equal("Gold này đang được giữ cho ván bài của bạn.", dealer.Refused("TRANSFER", Give));
        Stake(player, 1);
        Until(() => player.Heard("START_MATCH").Length > 0);
        // Once the bets are made, only what is needed against them stays held: at least the
        // player's 1,000 gold.
        Assert.InRange(server.GetFreeGold(dealer.Account), Accounts.InitialGold - 40 * Bet, Accounts.InitialGold - Bet); // all have bet
    }

    [Fact]
    public void Who_does_not_bet_looks_on_and_keeps_his_gold()
    {
        AwaitTurn(player, "bet");
        Until(() => player.Heard("START_MATCH").Length > 0);
        Assert.False(SeatOf(player).IsPlaying);
        Assert.Equal("Bạn chưa tham gia ván này.", player.Refused("HIT"));
        Until(() => player.Heard("GAMEOVER").Length > 0);
        Assert.Equal(Accounts.InitialGold, player.Account.Gold);
    }

    [Fact]
    public void Who_draws_until_nothing_is_left_to_decide_has_missed_no_turn()
    {
        // Each step first lets the dealer draw, then tries to bet. The wait ends when the bet is
        // refused although it is the player's turn, so he has bet already and may now draw.
        Until(() => !dealer.Try("HIT") && !player.Try("BET", static request => request.WriteShort(1)) && SeatOf(player).HasTurn); // a hand can be decided as it is
        while (player.Try("HIT")) { }

        Until(() => !SeatOf(player).HasTurn); // the house has finished his hand
        AwaitBet();
        Until(() => !SeatOf(player).HasTurn); // one turn that he does miss
        player.Forget();
        AwaitBet();
        // The pattern always matches and only names the turn that was read. All 15 seconds must be
        // left, although the player has let one betting turn pass.
        Assert.Equal(15, Turn.Read(player.Heard("SET_TURN")[^1]) is var turn ? turn.Seconds - turn.ElapsedSeconds : 0);

        // A dealer who sleeps would hand him the crown.
        void AwaitBet() => Until(() => !dealer.Try("HIT") && SeatOf(player) is { HasTurn: true, State: "bet" });
    }

    /// <summary>
    /// Each press comes 0.5 seconds after the last: 5 presses take 2.5 seconds, 42 take 21.
    /// </summary>
    [Theory]
    [InlineData(false, 5)]
    [InlineData(true, 42)] // until his time is up
    public void Who_presses_on_or_comes_and_goes_when_his_hand_is_full_holds_nobody_up(bool comesAndGoes, int presses)
    {
        AwaitTurn(player, "bet");
        Stake(player, 1);
        AwaitTurn(player, "prepare");
        while (player.Try("HIT"))
        {
        }

        // A full hand does not end the turn at once, which is what makes the presses below
        // possible.
        Assert.True(SeatOf(player).HasTurn);
        for (int press = 0; press < presses; press++)
        {
            server.Advance(0.5);
            if (comesAndGoes)
            {
                player.GoUp();
                player.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.Path).WriteString(""));
            }

            player.Try("HIT");
        }

        Assert.False(SeatOf(player) is { HasTurn: true, State: "prepare" });
    }

    /// <summary>The first has founded the table and then sleeps; the other one bets.</summary>
    [Fact]
    public void A_dealer_who_sleeps_deals_no_more_and_nobody_deals_who_does_not_play()
    {
        List<string> dealers = [];
        while (dealers.Count < 40)
        {
            Until(() => table.Seats.Any(static seat => seat.State == "bet"));
            // During the bets, the one seat that plays without being asked for a bet is the
            // dealer's. Single fails if there are none or several.
            dealers.Add(table.Seats.Single(static seat => seat.IsPlaying && seat.State != "bet").Player.Name);
            // When the player deals himself he has nothing to stake.
            if (SeatOf(player).State == "bet")
            {
                Stake(player, 1);
            }

            Until(() => player.Heard("GAMEOVER").Length > 0);
            player.Forget();
        }

        Assert.InRange(dealers.Count(static name => name == "maytrang"), 1, 4); // unless he had nothing to decide
        Assert.Contains("trangtron", dealers);
    }

    /// <summary>While nobody else is there the table is his; that does not mean that he wants to deal.</summary>
    [Fact]
    public void A_friend_of_the_founder_does_not_deal_when_he_is_left_alone()
    {
        dealer.GoUp();
        player.Look();
        Until(() => table.Seats.Any(static seat => seat.State == "bet"));
        // He is asked for a bet, so somebody else deals.
        Assert.Equal("bet", SeatOf(player).State);
    }

    [Fact]
    public void Everybody_is_dealt_closed_cards_but_sees_his_own()
    {
        AwaitTurn(player, "bet");
        Stake(player, 1);
        Until(() => player.Heard("START_MATCH").Length > 0);
        foreach (WirePlayer one in (WirePlayer[])[dealer, player])
        {
            IncomingMessage start = one.Heard("START_MATCH").Single();
            start.ReadByte();
            var hands = start.ReadList(static row => (Slot: row.ReadByte(), Cards: row.ReadByteList(), Kind: row.ReadAsciiString(), Points: row.ReadAsciiString(), row.ReadAsciiString()));
            // A hand shows points and only codes below 52 exactly when it is the reader's own. For
            // the others at least one of the two must be missing.
            Assert.All(hands, hand => Assert.Equal(hand.Slot == SeatOf(one).Slot, hand.Points.Length > 0 && hand.Cards.All(static card => card < 52)));
            Assert.Equal(table.Seats.Count(), hands.Count);
        }
    }
}
