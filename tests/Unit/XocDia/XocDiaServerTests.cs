/*
 * Runs complete matches on the practice server and checks its replies, events and accounts. The
 * constructor opens a table, brings in three players and advances the server's clock to the first
 * betting phase, so each test starts there with the creator as the dealer. Tests send requests
 * through the players and move from phase to phase with AdvanceUntilState, which watches the seat
 * of the bettor. Time passes only when a test advances the clock. Received messages pile up, so
 * tests call ClearReceived before the step whose messages they want to count.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Practice.XocDia;
using Korval.Tests.Practice;
using TableSnapshot = Korval.CardTable.TableSnapshot;

namespace Korval.Tests.XocDia;

/// <summary>Tests the Xóc Đĩa table of the practice server without a client. The creator of the table is the first dealer.</summary>
public sealed class XocDiaServerTests : ServerFixture
{
    /// <summary>
    /// The Gold value of one unit. Requests contain units, while accounts and results contain Gold,
    /// so a bet of 5 units takes 500 Gold.
    /// </summary>
    private const int Bet = 100;
    private readonly TestPlayer creator, bettor, otherPlayer;
    private readonly Korval.Practice.CardTable table;

    public XocDiaServerTests() : base(4)
    {
        (creator, bettor, otherPlayer) = (new(server, "maytrang"), new(server, "trangtron"), new(server, "haiau"));
        table = server.TableManager.OpenTable(XocDiaTable.Info, 0, creator: creator.Account);
        foreach (TestPlayer player in (TestPlayer[])[creator, bettor, otherPlayer])
        {
            player.Request("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.TablePath).WriteString(""));
        }

        creator.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        AdvanceUntilState("bet");
    }

    /// <summary>
    /// Valid only while the player sits at the table, since a missing seat is not checked here.
    /// </summary>
    private Seat SeatOf(TestPlayer player) => table.SeatOf(player.Account)!;

    /// <summary>
    /// Returns at once if the state has already been reached. To get to the next betting phase, a
    /// test must therefore first advance to another state, such as "sellGate".
    /// </summary>
    private void AdvanceUntilState(string state)
    {
        for (double waitedSeconds = 0; SeatOf(bettor).State != state; waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < 60, $"'{state}' does not begin.");
            server.Advance(0.25);
        }
    }

    private static void PlaceBet(TestPlayer player, int units, int gate) => player.Request("BET", request => request.WriteShort(units).WriteByte(gate));
    /// <summary>
    /// Type 1 offers a side bet to the other player, and type 2 accepts an offer from that player.
    /// </summary>
    private void SendSideBet(TestPlayer player, int type, TestPlayer other, int units, int gate) =>
        player.Request("SIDE_BET", request => request.WriteByte(type).WriteByte(SeatOf(other).Slot).WriteShort(units).WriteByte(gate));

    [Fact]
    public void Valid_bets_are_accepted_and_invalid_bets_refused()
    {
        PlaceBet(bettor, 5, Match.EvenGate);
        PlaceBet(bettor, 20, Match.FourRedGate);
        // The stakes leave the account as soon as the bets are accepted, not when the result is
        // known.
        Assert.Equal(Accounts.InitialGold - 25 * Bet, bettor.Account.Gold);
        bettor.Request("UNBET");
        Assert.Equal(Accounts.InitialGold, bettor.Account.Gold);
        // The filter reads the slot and the selection then reads the attribute name from the same
        // message. This works because each message passes through both steps in turn.
        Assert.Equal(["bet", "bet", "unbet"], bettor.GetReceived("SET_PLAYER_ATTR").Where(note => note.ReadByte() == SeatOf(bettor).Slot).Select(static note => note.ReadAsciiString()));

        // The creator is the dealer and so cannot bet, even though the betting phase is running.
        Assert.Equal("Bây giờ không đặt cược được.", creator.GetRefusal("BET", static request => request.WriteShort(1).WriteByte(0)));
        // Gates are numbered from 0 to 5, so 6 is the first invalid number.
        Assert.Equal("Cược không hợp lệ.", bettor.GetRefusal("BET", static request => request.WriteShort(1).WriteByte(6)));
        Assert.Equal("Cược không hợp lệ.", bettor.GetRefusal("BET", static request => request.WriteShort(-1).WriteByte(0)));
        Assert.Equal("Bạn không đủ Gold.", bettor.GetRefusal("BET", static request => request.WriteShort(20_001).WriteByte(0)));
        // Gate 2 pays 15 times the bet. The dealer would have to cover 2,000 x 100 x 15 =
        // 3,000,000 Gold.
        Assert.StartsWith("Nhà cái không đủ Gold", bettor.GetRefusal("BET", static request => request.WriteShort(2_000).WriteByte(2)), StringComparison.Ordinal);
        // Type 2 accepts an offer, but the other player has not made one.
        Assert.StartsWith("Lời mời", bettor.GetRefusal("SIDE_BET", request => request.WriteByte(2).WriteByte(SeatOf(otherPlayer).Slot).WriteShort(3).WriteByte(0)), StringComparison.Ordinal);
    }

    [Fact]
    public void Balances_change_by_exactly_the_announced_results()
    {
        PlaceBet(bettor, 50, Match.EvenGate);
        PlaceBet(otherPlayer, 10, Match.FourWhiteGate);
        PlaceBet(otherPlayer, 10, Match.FourRedGate);
        PlaceBet(otherPlayer, 10, Match.OddGate);
        SendSideBet(bettor, 1, otherPlayer, 7, 1);
        SendSideBet(otherPlayer, 2, bettor, 7, 1);
        // 50 units are on even and 7 in the side bet, which both sides pay in advance.
        Assert.Equal(Accounts.InitialGold - 57 * Bet, bettor.Account.Gold);

        AdvanceUntilState("sellGate");
        // Only the dealer may sell a gate, so the same request is refused for the bettor and
        // granted to the creator.
        bettor.GetRefusal("SELL_GATE", static request => request.WriteByte(0));
        creator.Request("SELL_GATE", static request => request.WriteByte(0));
        Assert.Equal(Accounts.InitialGold - 17 * Bet, otherPlayer.Account.Gold); // the bets on the side gates of even have been refunded
        AdvanceUntilState("buyGate");
        // The dealer cannot buy the gate that they have just sold.
        creator.GetRefusal("BUY_GATE", static request => request.WriteByte(0));
        otherPlayer.Request("BUY_GATE", static request => request.WriteByte(0));

        bettor.ClearReceived();
        server.Advance(3);
        IncomingMessage result = bettor.GetReceived("DIVIDE_CHIP").Single();
        (int redCount, int gate, int _) = (result.ReadByte(), result.ReadByte(), result.ReadByte());
        Dictionary<int, int> changes = result.ReadList(static row => (row.ReadByte(), row.ReadInt())).ToDictionary();
        // The announced gate is 0 for an even and 1 for an odd number of red coins, and the
        // changes of all players cancel out.
        Assert.Equal((redCount % 2, 0), (gate, changes.Values.Sum()));
        // An even result wins 50 units on the gate and loses 7 in the side bet on odd, which makes
        // 43. An odd result reverses both signs.
        Assert.Equal(redCount % 2 == 0 ? 43 * Bet : -43 * Bet, changes[SeatOf(bettor).Slot]);
        Assert.Empty(bettor.GetReceived("BALANCE_CHANGED")); // new balances are sent only after the time that clients need to show the result

        foreach (TestPlayer player in (TestPlayer[])[creator, bettor, otherPlayer])
        {
            // The accounts already hold the final amounts here, although no message has announced
            // them yet. A player who is not listed has won and lost nothing.
            Assert.Equal(Accounts.InitialGold + changes.GetValueOrDefault(SeatOf(player).Slot), player.Account.Gold);
        }

        server.Advance(9);
        Assert.Single(bettor.GetReceived("GAMEOVER"));
    }

    [Fact]
    public void The_result_is_sent_only_once_if_the_dealer_sells_the_bets_of_a_gate()
    {
        for (int match = 0; match < 4; match++) // the first dealer stays for four matches
        {
            PlaceBet(bettor, 5, Match.EvenGate);
            AdvanceUntilState("sellGate");
            creator.Request("SELL_GATE", static request => request.WriteByte(0));
            AdvanceUntilState("buyGate");
            // Cleared after the sale and before the purchase, so that the messages of the previous
            // match are not counted.
            bettor.ClearReceived();
            otherPlayer.Request("BUY_GATE", static request => request.WriteByte(0));
            // Advancing to the next match gives a second result time to arrive, which the
            // following check would then find.
            AdvanceUntilState("bet");
            Assert.Single(bettor.GetReceived("DIVIDE_CHIP"));
        }
    }

    /// <summary>
    /// Sends a request in the name of the bettor on each use, and the reply adds to nothing but the
    /// current view of the table. Single also fails if the table has no dealer or more than one.
    /// </summary>
    private int DealerSlot => TableSnapshot.Read(bettor.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""))).Players.Single(static player => player.isOwner).slotId;

    /// <summary>The player "haiau" never bets, so the server must not make them the dealer and risk their Gold.</summary>
    [Fact]
    public void Only_players_who_bet_take_turns_as_the_dealer()
    {
        HashSet<int> dealerSlots = [];
        for (int match = 0; match < 60; match++)
        {
            dealerSlots.Add(DealerSlot);
            // The dealer cannot bet, so the bettor skips the matches in which they hold this role.
            if (DealerSlot != SeatOf(bettor).Slot)
            {
                PlaceBet(bettor, 5, Match.EvenGate);
            }

            // Without this step, the next line would return immediately, because the betting phase
            // is still running.
            AdvanceUntilState("sellGate");
            AdvanceUntilState("bet");
        }

        Assert.Equal((true, true, false), (dealerSlots.Contains(SeatOf(creator).Slot), dealerSlots.Contains(SeatOf(bettor).Slot), dealerSlots.Contains(SeatOf(otherPlayer).Slot)));
        Assert.Equal(Accounts.InitialGold, otherPlayer.Account.Gold);
    }

    /// <summary>A dealer who has not created the table pays at most 100 times the table's bet. A bet on four red coins pays 15 times its amount.</summary>
    [Fact]
    public void Bots_leave_half_of_the_dealers_payout_limit_to_human_players()
    {
        // The dealer would have to pay 100 x 15 = 1,500 units, far more than 100.
        PlaceBet(otherPlayer, 100, Match.FourRedGate); // the creator of the table has no such limit
        for (int match = 0; DealerSlot != SeatOf(bettor).Slot; match++)
        {
            Assert.True(match < 60, "The player never becomes the dealer.");
            if (SeatOf(bettor).State == "bet" && DealerSlot != SeatOf(bettor).Slot)
            {
                PlaceBet(bettor, 1, Match.EvenGate);
            }

            AdvanceUntilState("sellGate");
            AdvanceUntilState("bet");
        }

        // Drops the bets of earlier matches, so that the sums below contain only bets made against
        // the new dealer.
        bettor.ClearReceived();
        server.Advance(18);
        long[] payouts = new long[Match.GateCount];
        foreach (IncomingMessage message in bettor.GetReceived("SET_PLAYER_ATTR"))
        {
            _ = (message.ReadByte(), message.ReadAsciiString());
            // The text has the form "amount-gate", with the amount in Gold.
            long[] amountAndGate = [.. message.ReadAsciiString().Split('-').Select(long.Parse)];
            payouts[amountAndGate[1]] += amountAndGate[0] * Match.GetOdds((int)amountAndGate[1]);
        }

        // Only one main gate and one of its side gates can win together, so the larger side gate
        // counts. The lower limit of 1 proves that bets have been placed at all.
        Assert.InRange(payouts[Match.EvenGate] + Math.Max(payouts[Match.FourWhiteGate], payouts[Match.FourRedGate]), 1, 50 * Bet);
        Assert.InRange(payouts[Match.OddGate] + Math.Max(payouts[Match.ThreeWhiteGate], payouts[Match.ThreeRedGate]), 1, 50 * Bet);
        creator.LeaveTableOrRoom(); // the creator leaves: without other bettors, "haiau" can use the whole limit
        // Three units cost 45 units at most and fit beside the 50 that the bots may use. Four more
        // would raise this player's part alone to 7 x 15 = 105, above the limit of 100.
        PlaceBet(otherPlayer, 3, Match.FourRedGate);
        Assert.Equal("Cửa này đã nhận đủ cược.", otherPlayer.GetRefusal("BET", static request => request.WriteShort(4).WriteByte(Match.FourRedGate)));
    }

    /// <summary>Without a limit for each player, one player could block a gate for all others and take the bets back in the last second.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(18)] // the bots have already bet
    public void One_player_cannot_use_up_the_bet_limit_of_a_gate(int waitSeconds)
    {
        creator.Account.Gold = 100 * Bet; // the minimum for a dealer
        server.Advance(waitSeconds);
        for (int gate = 0; gate < Match.GateCount; gate++)
        {
            BetUntilRefused(bettor, gate);
        }

        // The refusal names the player's own limit and not the gate's, so the gate is still open
        // to others.
        Assert.Equal("Mức cược vượt quá giới hạn của bạn ở cửa này.", bettor.GetRefusal("BET", static request => request.WriteShort(1).WriteByte(Match.FourRedGate)));
        // The other player must still find room on each gate, although the first one has bet as
        // much as possible everywhere.
        for (int gate = 0; gate < Match.GateCount; gate++)
        {
            PlaceBet(otherPlayer, 1, gate);
        }

        BetUntilRefused(otherPlayer, Match.EvenGate);
        PlaceBet(otherPlayer, 1, Match.OddGate); // the dealer needs no additional Gold for this bet, because even and odd cannot both win
        Assert.Equal(5, Enumerable.Range(0, 20).Count(_ => bettor.TryRequest("UNBET"))); // the server limits withdrawals, because all players see the chips fly

        static void BetUntilRefused(TestPlayer player, int gate)
        {
            // Bets single units, so the loop stops exactly at the limit. The request itself does
            // the work, which is why the body is empty.
            while (player.TryRequest("BET", request => request.WriteShort(1).WriteByte(gate)))
            {
            }
        }
    }

    [Fact]
    public void A_dealer_without_enough_gold_is_replaced_and_informed()
    {
        AdvanceUntilState("start"); // the bowl has been lifted
        creator.ClearReceived();
        // One unit below the 100 that a dealer needs. The account is changed after the result, so
        // the payout cannot alter it again.
        creator.Account.Gold = 99 * Bet;
        AdvanceUntilState("bet");
        Assert.NotEqual(SeatOf(creator).Slot, DealerSlot);
        // Alerts without content are skipped, and exactly one with a text must remain.
        Assert.Equal("Bạn cần 100 lần mức cược để làm cái.", creator.GetReceived("ALERT").Single(static message => message.RemainingBytes > 0).ReadString());
    }

    [Fact]
    public void A_leaving_dealer_is_replaced_by_a_player_with_enough_gold()
    {
        // Half of what a dealer needs, so the server has to pass over this player.
        bettor.Account.Gold = 50 * Bet;
        creator.Request("ENTER_PARENT_PLACE", static request => request.WriteString("").WriteByte(0));
        otherPlayer.ClearReceived();
        // The selection takes some time, so the test polls in steps of 0.25 seconds and gives up
        // after 120.
        for (double waitedSeconds = 0; otherPlayer.GetReceived("OWNER_CHANGED").Length == 0; waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < 120, "No new dealer is selected.");
            server.Advance(0.25);
        }

        Assert.NotEqual(SeatOf(bettor).Slot, otherPlayer.GetReceived("OWNER_CHANGED")[0].ReadByte());
    }

    [Fact]
    public void A_returning_player_is_informed_about_a_sold_gate()
    {
        PlaceBet(bettor, 5, Match.EvenGate);
        AdvanceUntilState("sellGate");
        creator.Request("SELL_GATE", static request => request.WriteByte(0));
        AdvanceUntilState("buyGate");
        otherPlayer.Request("BUY_GATE", static request => request.WriteByte(0));
        // The bettor has already received the sale and the purchase once. Clearing them leaves
        // only what the server sends again on request.
        bettor.ClearReceived();
        bettor.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        // One attribute is expected for the sale and one for the purchase.
        Assert.Equal(2, bettor.GetReceived("SET_PLAYER_ATTR").Length);
    }

    [Fact]
    public void A_new_spectator_receives_the_current_state_of_the_table()
    {
        TestPlayer spectator = new(server, "nangmai");
        spectator.Request("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.TablePath).WriteString(""));
        spectator.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        // The spectator arrives in the middle of the phase and has missed its start, so the server
        // must send the state to them separately.
        Assert.Equal(4, spectator.GetReceived("ENTER_STATE").Single().ReadByte()); // "bet"
    }
}
