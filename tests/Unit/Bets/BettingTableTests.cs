using Korval.CardTable;
using Korval.Net;
using Korval.Tests.Practice;

namespace Korval.Tests.Bets;

/// <summary>Xì Tố and Poker on the practice server, seen by clients who speak in bare frames.</summary>
public sealed class BettingTableTests() : ServerFixture(4)
{
    private static readonly string[] acts = ["FOLD", "CALL", "CHECK", "OPEN", "RAISE"];

    private static void Act(WirePlayer player, Random random)
    {
        int state = player.Heard("ENTER_STATE") is [.., var last] ? last.ReadByte() : 0;
        string[] allowed = state switch { 2 => ["CHECK", "RAISE"], 3 => ["FOLD", "CALL", "CALL", "RAISE"], 4 => ["FOLD", "OPEN"], 5 => ["FOLD", "CALL"], _ => [] };
        if (allowed.Length == 0)
        {
            return;
        }

        player.Forget();
        string act = allowed[random.Next(allowed.Length)];
        player.Ask(act, act == "RAISE" ? request => request.WriteInt(100) : null);
        string[] told = [.. player.Names.Where(acts.Contains)];
        Assert.Equal(act, told[0]); // the answer comes before the event
    }

    [Theory]
    [InlineData("xito")]
    [InlineData("poker")]
    public void People_and_bots_play_for_hours_and_no_coin_is_lost(string game)
    {
        WirePlayer one = new(server, "maytrang", gold: 60_000), two = new(server, "haiau", gold: 9_000);
        Random random = new(7);
        string path = one.Join(game);
        one.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Assert.Equal(path, two.Join(game));
        int matches = 0, draws = 0, shown = 0;
        for (double waited = 0; matches < 30; waited += 0.25)
        {
            Assert.True(waited < 9_000, "The matches do not end.");
            server.Advance(0.25);
            Act(one, random);
            if (server.TableManager.TableOf(two.Session) != null)
            {
                Act(two, random);
            }

            foreach (IncomingMessage over in one.Heard("GAMEOVER"))
            {
                List<MatchResult> results = MatchResult.ReadAll(over);
                Assert.Equal(0, results.Sum(static result => result.Money));
                Assert.All(results, static result => Assert.Contains(result.Grade, result.Money > 0 ? [1, 10] : result.Money == 0 ? [10] : (int[])[4]));
                matches++;
                draws += results.Exists(static result => result.Grade == 10) ? 1 : 0;
                shown += one.Names.Contains("SHOW_PLAYER_CARD") ? 1 : 0;
                one.Forget();
                one.Account.Gold = Math.Max(one.Account.Gold, 5_000);
                two.Account.Gold = Math.Max(two.Account.Gold, 5_000);
            }
        }

        Assert.True(shown > 5, $"Only {shown} of {matches} matches were shown down.");
    }

    private WirePlayer HaveTurn(long gold, int bet)
    {
        WirePlayer player = new(server, "maytrang", gold: gold);
        player.Join("poker", bet: bet);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        for (double waited = 0; player.Heard("ENTER_STATE") is not [.., var last] || last.ReadByte() is not (2 or 3); waited += 0.25)
        {
            Assert.True(waited < 200, "He never has the turn.");
            server.Advance(0.25);
        }

        return player;
    }

    [Fact]
    public void Who_acts_when_his_time_is_over_reads_that_it_is()
    {
        WirePlayer player = HaveTurn(gold: 60_000, bet: 0);
        player.Forget();
        for (double waited = 0; player.Heard("ENTER_STATE").Length == 0; waited += 0.25)
        {
            Assert.True(waited < 30, "His turn never ends.");
            server.Advance(0.25);
        }

        Assert.Equal("Hết giờ.", player.Refused("CALL"));
    }

    [Fact]
    public void Who_is_rich_can_raise_by_all_that_his_client_offers()
    {
        WirePlayer player = HaveTurn(gold: 2_000_000_000, bet: 11);
        player.Ask("RAISE", static request => request.WriteInt(1_500_000_000));
        Assert.InRange(player.Account.Gold, 1_700_000_000, 1_800_000_000); // more does not fit into the amounts of a match
    }

    /// <summary>He has lost it in another game since the deal, before anybody has raised.</summary>
    [Theory]
    [InlineData("xito", 50)]
    [InlineData("poker", 50)]
    [InlineData("poker", 0)]
    public void Who_has_less_than_the_bet_stays_in_with_all_that_he_has(string game, int left)
    {
        WirePlayer player = new(server, "maytrang");
        player.Join(game);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        for (int calls = 0; calls < 3;)
        {
            player.Forget();
            for (double waited = 0; player.Heard("ENTER_STATE") is not [.., var last] || last.ReadByte() is not (>= 3 and <= 5); waited += 0.25)
            {
                Assert.True(waited < 900, "He never has to answer a bet.");
                server.Advance(0.25);
                if (player.Heard("START_MATCH").Length > 0)
                {
                    player.Account.Gold = left;
                }

                if (player.Heard("GAMEOVER").Length > 0)
                {
                    player.Account.Gold = 2_000_000;
                    player.Forget();
                }

                if (player.Heard("ENTER_STATE") is [.., var free] && free.ReadByte() == 2)
                {
                    player.Ask("CHECK");
                    player.Forget();
                }
            }

            player.Ask("CALL");
            Assert.Equal(0, player.Account.Gold);
            calls++;
            for (double waited = 0; player.Heard("GAMEOVER").Length == 0; waited += 0.25)
            {
                Assert.True(waited < 200, "The match does not end.");
                server.Advance(0.25);
            }

            IncomingMessage over = player.Heard("GAMEOVER").Single();
            Assert.Equal(0, over.ReadList(static row => (row.ReadByte(), row.ReadByte(), Gold: row.ReadLong())).Sum(static row => row.Gold));
            player.Account.Gold = 2_000_000;
        }
    }

    /// <summary>Checks and calls until he has the turn at such a moment.</summary>
    private Korval.Practice.Seat PlayUntil(WirePlayer player, string game, Func<Korval.Practice.Seat, bool> moment)
    {
        player.Join(game);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Korval.Practice.Seat seat = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!;
        for (double waited = 0; !(seat.HasTurn && moment(seat)); waited += 0.25)
        {
            Assert.True(waited < 900, "It does not come to that.");
            if (seat.HasTurn)
            {
                player.Ask(seat.State == "checkTurn" ? "CHECK" : "CALL");
            }

            player.Forget();
            server.Advance(0.25);
        }

        return seat;
    }

    /// <summary>Else he could send it to a friend, call for nothing and see who wins.</summary>
    [Theory]
    [InlineData("xito")]
    [InlineData("poker")]
    public void What_a_raise_asks_of_a_player_is_held_until_he_folds(string game)
    {
        WirePlayer player = new(server, "maytrang");
        PlayUntil(player, game, _ => player.Heard("RAISE").Any(static note => (note.ReadByte(), note.ReadAsciiString()).Item2 == "raise"));
        void GiveAll(OutgoingRequest request) => request.WriteAsciiString("havy").WriteLong(player.Account.Gold);
        Assert.Equal("Gold này đang được giữ cho ván bài của bạn.", player.Refused("TRANSFER", GiveAll));
        player.Ask("FOLD");
        player.Ask("TRANSFER", GiveAll);
    }

    [Theory]
    [InlineData("xito", "checkTurn", "CHECK")]
    [InlineData("poker", "checkTurn", "CHECK")]
    [InlineData("poker", "callTurn", "FOLD")]
    public void Who_is_late_stays_in_as_long_as_it_costs_nothing(string game, string state, string act)
    {
        WirePlayer player = new(server, "maytrang");
        Korval.Practice.Seat seat = PlayUntil(player, game, seat => seat.State == state);
        player.Forget();
        server.Advance(21);
        Assert.Equal([act], ((string[])["CHECK", "FOLD"]).Where(command => player.Heard(command).Any(note => note.ReadByte() == seat.Slot)));
    }

    [Fact]
    public void People_are_told_that_they_can_raise_as_far_as_the_bots()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("poker");
        IncomingMessage table = player.Heard("GET_TABLE_DATA").Single();
        table.ReadByte();
        table.ReadAsciiString();
        table.ReadList(static row => (row.ReadLong(), row.ReadAsciiString(), row.ReadAsciiString(), row.ReadShort(), row.ReadLong(), row.ReadLong(), row.ReadLong(), row.ReadByte()));
        Assert.Equal([("maxBet", "1000")], table.ReadList(static row => (row.ReadAsciiString(), row.ReadString())));
    }
}
