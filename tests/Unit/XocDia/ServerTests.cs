/*
 * Plays matches on the practice server through wire clients and checks its replies, its notes and
 * the gold in the accounts. The constructor opens a table with one as its creator, lets all three
 * enter and waits for the bet phase, so each test begins there. Place and SideBet send requests,
 * Until moves the server's clock on to a named state, and Heard gives the notes a player has
 * received. Tests call Forget before a stretch in which they count notes.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Practice.XocDia;
using Korval.Tests.Practice;
using TableSnapshot = Korval.CardTable.TableSnapshot;

namespace Korval.Tests.XocDia;

/// <summary>A match on the practice server, told in bare frames: one deals, two bets, three buys.</summary>
public sealed class ServerTests : ServerFixture
{
    private const int Bet = 100;
    private readonly WirePlayer one, two, three;
    private readonly Korval.Practice.CardTable table;

    public ServerTests() : base(4)
    {
        (one, two, three) = (new(server, "maytrang"), new(server, "trangtron"), new(server, "haiau"));
        table = server.TableManager.OpenTable(XocDiaTable.Info, 0, creator: one.Account);
        foreach (WirePlayer player in (WirePlayer[])[one, two, three])
        {
            player.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.Path).WriteString(""));
        }

        one.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Until("bet");
    }

    private Seat SeatOf(WirePlayer player) => table.SeatOf(player.Account)!;

    private void Until(string state)
    {
        // The state is checked before time moves, so a call returns at once if the table is
        // already there. To get from one bet phase to the next, tests therefore pass through
        // "sellGate" or another state first. After 60 seconds it fails instead of waiting for
        // ever.
        for (double waited = 0; SeatOf(two).State != state; waited += 0.25)
        {
            Assert.True(waited < 60, $"'{state}' does not come.");
            server.Advance(0.25);
        }
    }

    private static void Place(WirePlayer player, int units, int gate) => player.Ask("BET", request => request.WriteShort(units).WriteByte(gate));
    private void SideBet(WirePlayer player, int type, WirePlayer other, int units, int gate) =>
        player.Ask("SIDE_BET", request => request.WriteByte(type).WriteByte(SeatOf(other).Slot).WriteShort(units).WriteByte(gate));

    [Fact]
    public void Bets_are_taken_given_back_and_refused()
    {
        Place(two, 5, Match.EvenGate);
        Place(two, 20, Match.FourRedGate);
        // 5 + 20 units of 100 are 2,500, taken when the bets are placed and not when the match
        // ends. One UNBET gives back both.
        Assert.Equal(Accounts.InitialGold - 25 * Bet, two.Account.Gold);
        two.Ask("UNBET");
        Assert.Equal(Accounts.InitialGold, two.Account.Gold);
        Assert.Equal(["bet", "bet", "unbet"], two.Heard("SET_PLAYER_ATTR").Where(note => note.ReadByte() == SeatOf(two).Slot).Select(static note => note.ReadAsciiString()));

        Assert.Equal("Bây giờ không đặt cược được.", one.Refused("BET", static request => request.WriteShort(1).WriteByte(0)));
        Assert.Equal("Cược không hợp lệ.", two.Refused("BET", static request => request.WriteShort(1).WriteByte(6)));
        Assert.Equal("Cược không hợp lệ.", two.Refused("BET", static request => request.WriteShort(-1).WriteByte(0)));
        Assert.Equal("Bạn không đủ Gold.", two.Refused("BET", static request => request.WriteShort(20_001).WriteByte(0)));
        // 2,000 units are 200,000, and gate 2 pays 15 times as much, so the dealer would have to
        // answer for 3,000,000.
        Assert.StartsWith("Nhà cái không đủ Gold", two.Refused("BET", static request => request.WriteShort(2_000).WriteByte(2)), StringComparison.Ordinal);
        // Type 2 accepts an offer. Player three has made none, so there is nothing to accept.
        Assert.StartsWith("Lời mời", two.Refused("SIDE_BET", request => request.WriteByte(2).WriteByte(SeatOf(three).Slot).WriteShort(3).WriteByte(0)), StringComparison.Ordinal);
    }

    [Fact]
    public void What_is_told_of_a_match_is_what_changes_hands()
    {
        Place(two, 50, Match.EvenGate);
        Place(three, 10, Match.FourWhiteGate);
        Place(three, 10, Match.FourRedGate);
        Place(three, 10, Match.OddGate);
        // Type 1 makes an offer and type 2 accepts it. Player two takes odd for 7 units against
        // three, so 50 + 7 units leave his account.
        SideBet(two, 1, three, 7, 1);
        SideBet(three, 2, two, 7, 1);
        Assert.Equal(Accounts.InitialGold - 57 * Bet, two.Account.Gold);

        Until("sellGate");
        two.Refused("SELL_GATE", static request => request.WriteByte(0));
        one.Ask("SELL_GATE", static request => request.WriteByte(0));
        // The 20 units on four white and four red have come back with the sale of even. Still
        // staked are 10 units on odd and 7 in the side bet.
        Assert.Equal(Accounts.InitialGold - 17 * Bet, three.Account.Gold); // the small gates of that side are closed
        Until("buyGate");
        one.Refused("BUY_GATE", static request => request.WriteByte(0));
        three.Ask("BUY_GATE", static request => request.WriteByte(0));

        two.Forget();
        server.Advance(3);
        IncomingMessage told = two.Heard("DIVIDE_CHIP").Single();
        (int reds, int gate, int _) = (told.ReadByte(), told.ReadByte(), told.ReadByte());
        Dictionary<int, int> changes = told.ReadList(static row => (row.ReadByte(), row.ReadInt())).ToDictionary();
        Assert.Equal((reds % 2, 0), (gate, changes.Values.Sum()));
        // On an even result two wins 50 units on the gate and loses the 7 he has staked on odd
        // against three. On an odd result it is the other way round, so the change is 43 units
        // either way.
        Assert.Equal(reds % 2 == 0 ? 43 * Bet : -43 * Bet, changes[SeatOf(two).Slot]);
        Assert.Empty(two.Heard("BALANCE_CHANGED")); // nobody hears of it before the chips have flown

        foreach (WirePlayer player in (WirePlayer[])[one, two, three])
        {
            Assert.Equal(Accounts.InitialGold + changes.GetValueOrDefault(SeatOf(player).Slot), player.Account.Gold);
        }

        server.Advance(9);
        Assert.Single(two.Heard("GAMEOVER"));
    }

    [Fact]
    public void The_bowl_is_lifted_once_also_when_a_player_buys_the_gate()
    {
        for (int match = 0; match < 4; match++) // so long one deals
        {
            Place(two, 5, Match.EvenGate);
            Until("sellGate");
            one.Ask("SELL_GATE", static request => request.WriteByte(0));
            Until("buyGate");
            two.Forget();
            three.Ask("BUY_GATE", static request => request.WriteByte(0));
            Until("bet");
            // The notes were emptied after the sale, so a second lifting in the same match, after
            // the one that the purchase brings about, would be counted here.
            Assert.Single(two.Heard("DIVIDE_CHIP"));
        }
    }

    /// <summary>
    /// Each reading sends a request to the server. Single throws unless the table data names
    /// exactly one owner.
    /// </summary>
    private int Dealer => TableSnapshot.Read(two.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""))).Players.Single(static player => player.isOwner).slotId;

    /// <summary>One has founded the table, two bets, and three looks on: her Gold is never staked for her.</summary>
    [Fact]
    public void The_crown_goes_round_among_those_who_play()
    {
        HashSet<int> dealers = [];
        for (int match = 0; match < 60; match++)
        {
            dealers.Add(Dealer);
            // The dealer cannot bet, so two stays out when it is his turn. Three lays no bet in
            // all 60 matches, and so must not be given the deal.
            if (Dealer != SeatOf(two).Slot)
            {
                Place(two, 5, Match.EvenGate);
            }

            Until("sellGate");
            Until("bet");
        }

        Assert.Equal((true, true, false), (dealers.Contains(SeatOf(one).Slot), dealers.Contains(SeatOf(two).Slot), dealers.Contains(SeatOf(three).Slot)));
        Assert.Equal(Accounts.InitialGold, three.Account.Gold);
    }

    /// <summary>Each bets on four red coins, which pay 15 times as much.</summary>
    [Fact]
    public void Who_has_not_founded_the_table_answers_for_a_hundred_bets_and_bots_leave_half_of_them_to_people()
    {
        Place(three, 100, Match.FourRedGate); // the founder answers with all that he has
        for (int match = 0; Dealer != SeatOf(two).Slot; match++)
        {
            Assert.True(match < 60, "He never deals.");
            if (SeatOf(two).State == "bet" && Dealer != SeatOf(two).Slot)
            {
                Place(two, 1, Match.EvenGate);
            }

            Until("sellGate");
            Until("bet");
        }

        two.Forget();
        server.Advance(18);
        long[] sums = new long[Match.GateCount];
        foreach (IncomingMessage note in two.Heard("SET_PLAYER_ATTR"))
        {
            _ = (note.ReadByte(), note.ReadAsciiString());
            long[] bet = [.. note.ReadAsciiString().Split('-').Select(long.Parse)];
            // Each bet is weighed by what its gate pays, so one unit of 100 on four red counts as
            // 1,500.
            sums[bet[1]] += bet[0] * Match.Odds((int)bet[1]);
        }

        // Only one of the two small gates of a side can win, so a side costs its main gate plus
        // the dearer small one. Half of a hundred bets is 50 × 100 = 5,000.
        Assert.InRange(sums[Match.EvenGate] + Math.Max(sums[Match.FourWhiteGate], sums[Match.FourRedGate]), 1, 50 * Bet);
        Assert.InRange(sums[Match.OddGate] + Math.Max(sums[Match.ThreeWhiteGate], sums[Match.ThreeRedGate]), 1, 50 * Bet);
        one.GoUp(); // nobody else needs room any more
        Place(three, 3, Match.FourRedGate);
        // The 3 units just placed take 3 × 15 = 45 of the hundred bets. Four more would bring four
        // red alone to 7 × 15 = 105.
        Assert.Equal("Cửa này đã nhận đủ cược.", three.Refused("BET", static request => request.WriteShort(4).WriteByte(Match.FourRedGate)));
    }

    /// <summary>He can take all of it back in the last second.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(18)] // the bots have bet already
    public void Whoever_bets_first_leaves_room_on_every_gate(int after)
    {
        one.Account.Gold = 100 * Bet; // as much as everybody has to have who deals
        server.Advance(after);
        for (int gate = 0; gate < Match.GateCount; gate++)
        {
            Fill(two, gate);
        }

        Assert.Equal("Mức cược vượt quá giới hạn của bạn ở cửa này.", two.Refused("BET", static request => request.WriteShort(1).WriteByte(Match.FourRedGate)));
        // Two has taken what he may on each gate, yet one unit of three must still fit on all six.
        for (int gate = 0; gate < Match.GateCount; gate++)
        {
            Place(three, 1, gate);
        }

        Fill(three, Match.EvenGate);
        Place(three, 1, Match.OddGate); // it cannot win together with what fills the other side
        Assert.Equal(5, Enumerable.Range(0, 20).Count(_ => two.Try("UNBET"))); // all see the chips fly

        static void Fill(WirePlayer player, int gate)
        {
            // The request is sent in the condition itself: one unit after another, until the
            // server refuses.
            while (player.Try("BET", request => request.WriteShort(1).WriteByte(gate)))
            {
            }
        }
    }

    [Fact]
    public void Who_cannot_deal_any_more_for_want_of_gold_reads_why()
    {
        Until("start"); // the bowl has been lifted
        one.Forget();
        // One bet short of the hundred that a dealer has to have.
        one.Account.Gold = 99 * Bet;
        Until("bet");
        Assert.NotEqual(SeatOf(one).Slot, Dealer);
        Assert.Equal("Bạn cần 100 lần mức cược để làm cái.", one.Heard("ALERT").Single(static note => note.RemainingBytes > 0).ReadString());
    }

    [Fact]
    public void A_dealer_who_leaves_is_followed_by_one_who_could_pay_the_others()
    {
        // Half of the hundred bets that a dealer needs, so the deal must not pass to two when one
        // leaves.
        two.Account.Gold = 50 * Bet;
        one.Ask("ENTER_PARENT_PLACE", static request => request.WriteString("").WriteByte(0));
        three.Forget();
        for (double waited = 0; three.Heard("OWNER_CHANGED").Length == 0; waited += 0.25)
        {
            Assert.True(waited < 120, "Nobody follows.");
            server.Advance(0.25);
        }

        Assert.NotEqual(SeatOf(two).Slot, three.Heard("OWNER_CHANGED")[0].ReadByte());
    }

    [Fact]
    public void Who_comes_back_hears_of_a_gate_that_is_sold()
    {
        Place(two, 5, Match.EvenGate);
        Until("sellGate");
        one.Ask("SELL_GATE", static request => request.WriteByte(0));
        Until("buyGate");
        three.Ask("BUY_GATE", static request => request.WriteByte(0));
        two.Forget();
        two.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        // The bet itself comes with the table data, so two notes remain: one for the sale and one
        // for the purchase.
        Assert.Equal(2, two.Heard("SET_PLAYER_ATTR").Length);
    }

    [Fact]
    public void Who_comes_to_watch_hears_what_the_table_waits_for()
    {
        WirePlayer watcher = new(server, "nangmai");
        watcher.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.Path).WriteString(""));
        watcher.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Assert.Equal(4, watcher.Heard("ENTER_STATE").Single().ReadByte()); // "bet"
    }
}
