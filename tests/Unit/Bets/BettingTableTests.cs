using Korval.CardTable;
using Korval.Net;
using Korval.Tests.Practice;

namespace Korval.Tests.Bets;

/// <summary>Tests of Xì Tố and Poker on the practice server, with players who exchange messages with it directly.</summary>
public sealed class BettingTableTests() : ServerFixture(4)
{
    private static readonly string[] actions = ["FOLD", "CALL", "CHECK", "OPEN", "RAISE"];

    private static void PlayRandomAction(WirePlayer player, Random random)
    {
        int state = player.Heard("ENTER_STATE") is [.., var last] ? last.ReadByte() : 0;
        string[] allowed = state switch { 2 => ["CHECK", "RAISE"], 3 => ["FOLD", "CALL", "CALL", "RAISE"], 4 => ["FOLD", "OPEN"], 5 => ["FOLD", "CALL"], _ => [] };
        if (allowed.Length == 0)
        {
            return;
        }

        player.Forget();
        string action = allowed[random.Next(allowed.Length)];
        player.Ask(action, action == "RAISE" ? request => request.WriteInt(100) : null);
        string[] receivedActions = [.. player.Names.Where(actions.Contains)];
        Assert.Equal(action, receivedActions[0]); // the reply must arrive before the events
    }

    [Theory]
    [InlineData("xito")]
    [InlineData("poker")]
    public void No_gold_is_lost_in_many_matches_against_bots(string game)
    {
        WirePlayer firstPlayer = new(server, "maytrang", gold: 60_000), secondPlayer = new(server, "haiau", gold: 9_000);
        Random random = new(7);
        string path = firstPlayer.Join(game);
        firstPlayer.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Assert.Equal(path, secondPlayer.Join(game));
        int matchCount = 0, drawCount = 0, showdownCount = 0;
        for (double seconds = 0; matchCount < 30; seconds += 0.25)
        {
            Assert.True(seconds < 9_000, "The matches do not end.");
            server.Advance(0.25);
            PlayRandomAction(firstPlayer, random);
            if (server.TableManager.TableOf(secondPlayer.Session) != null)
            {
                PlayRandomAction(secondPlayer, random);
            }

            foreach (IncomingMessage message in firstPlayer.Heard("GAMEOVER"))
            {
                List<MatchResult> results = MatchResult.ReadAll(message);
                Assert.Equal(0, results.Sum(static result => result.Money));
                Assert.All(results, static result => Assert.Contains(result.Grade, result.Money > 0 ? [1, 10] : result.Money == 0 ? [10] : (int[])[4]));
                matchCount++;
                drawCount += results.Exists(static result => result.Grade == 10) ? 1 : 0;
                showdownCount += firstPlayer.Names.Contains("SHOW_PLAYER_CARD") ? 1 : 0;
                firstPlayer.Forget();
                firstPlayer.Account.Gold = Math.Max(firstPlayer.Account.Gold, 5_000);
                secondPlayer.Account.Gold = Math.Max(secondPlayer.Account.Gold, 5_000);
            }
        }

        Assert.True(showdownCount > 5, $"Only {showdownCount} of {matchCount} matches were shown down.");
    }

    private WirePlayer JoinAndWaitForTurn(long gold, int bet)
    {
        WirePlayer player = new(server, "maytrang", gold: gold);
        player.Join("poker", bet: bet);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        for (double seconds = 0; player.Heard("ENTER_STATE") is not [.., var last] || last.ReadByte() is not (2 or 3); seconds += 0.25)
        {
            Assert.True(seconds < 200, "He never has the turn.");
            server.Advance(0.25);
        }

        return player;
    }

    [Fact]
    public void An_action_after_the_end_of_the_turn_is_refused()
    {
        WirePlayer player = JoinAndWaitForTurn(gold: 60_000, bet: 0);
        player.Forget();
        for (double seconds = 0; player.Heard("ENTER_STATE").Length == 0; seconds += 0.25)
        {
            Assert.True(seconds < 30, "His turn never ends.");
            server.Advance(0.25);
        }

        Assert.Equal("Hết giờ.", player.Refused("CALL"));
    }

    [Fact]
    public void A_very_large_raise_is_reduced_to_the_maximum()
    {
        WirePlayer player = JoinAndWaitForTurn(gold: 2_000_000_000, bet: 11);
        player.Ask("RAISE", static request => request.WriteInt(1_500_000_000));
        Assert.InRange(player.Account.Gold, 1_700_000_000, 1_800_000_000); // higher amounts do not fit into the messages of a match
    }

    /// <summary>The player has lost Gold in another game since the deal.</summary>
    [Theory]
    [InlineData("xito", 50)]
    [InlineData("poker", 50)]
    [InlineData("poker", 0)]
    public void A_player_with_too_little_gold_can_go_all_in(string game, int remainingGold)
    {
        WirePlayer player = new(server, "maytrang");
        player.Join(game);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        for (int calls = 0; calls < 3;)
        {
            player.Forget();
            for (double seconds = 0; player.Heard("ENTER_STATE") is not [.., var last] || last.ReadByte() is not (>= 3 and <= 5); seconds += 0.25)
            {
                Assert.True(seconds < 900, "He never has to answer a bet.");
                server.Advance(0.25);
                if (player.Heard("START_MATCH").Length > 0)
                {
                    player.Account.Gold = remainingGold;
                }

                if (player.Heard("GAMEOVER").Length > 0)
                {
                    player.Account.Gold = 2_000_000;
                    player.Forget();
                }

                if (player.Heard("ENTER_STATE") is [.., var stateMessage] && stateMessage.ReadByte() == 2)
                {
                    player.Ask("CHECK");
                    player.Forget();
                }
            }

            player.Ask("CALL");
            Assert.Equal(0, player.Account.Gold);
            calls++;
            for (double seconds = 0; player.Heard("GAMEOVER").Length == 0; seconds += 0.25)
            {
                Assert.True(seconds < 200, "The match does not end.");
                server.Advance(0.25);
            }

            IncomingMessage message = player.Heard("GAMEOVER").Single();
            Assert.Equal(0, message.ReadList(static row => (row.ReadByte(), row.ReadByte(), Gold: row.ReadLong())).Sum(static row => row.Gold));
            player.Account.Gold = 2_000_000;
        }
    }

    /// <summary>Joins a table, and checks or calls until it is the player's turn and the condition is met.</summary>
    private Korval.Practice.Seat PlayUntil(WirePlayer player, string game, Func<Korval.Practice.Seat, bool> condition)
    {
        player.Join(game);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Korval.Practice.Seat seat = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!;
        for (double seconds = 0; !(seat.HasTurn && condition(seat)); seconds += 0.25)
        {
            Assert.True(seconds < 900, "It does not come to that.");
            if (seat.HasTurn)
            {
                player.Ask(seat.State == "checkTurn" ? "CHECK" : "CALL");
            }

            player.Forget();
            server.Advance(0.25);
        }

        return seat;
    }

    /// <summary>
    /// If the Gold for a call were not reserved, a player could send it to a friend, then call without paying and still see who wins.
    /// </summary>
    [Theory]
    [InlineData("xito")]
    [InlineData("poker")]
    public void Gold_needed_to_call_is_reserved_until_the_player_folds(string game)
    {
        WirePlayer player = new(server, "maytrang");
        PlayUntil(player, game, _ => player.Heard("RAISE").Any(static message => (message.ReadByte(), message.ReadAsciiString()).Item2 == "raise"));
        void WriteTransferOfAllGold(OutgoingRequest request) => request.WriteAsciiString("havy").WriteLong(player.Account.Gold);
        Assert.Equal("Gold này đang được giữ cho ván bài của bạn.", player.Refused("TRANSFER", WriteTransferOfAllGold));
        player.Ask("FOLD");
        player.Ask("TRANSFER", WriteTransferOfAllGold);
    }

    [Theory]
    [InlineData("xito", "checkTurn", "CHECK")]
    [InlineData("poker", "checkTurn", "CHECK")]
    [InlineData("poker", "callTurn", "FOLD")]
    public void A_timed_out_player_checks_if_possible_and_otherwise_folds(string game, string state, string expectedAction)
    {
        WirePlayer player = new(server, "maytrang");
        Korval.Practice.Seat seat = PlayUntil(player, game, seat => seat.State == state);
        player.Forget();
        server.Advance(21);
        Assert.Equal([expectedAction], ((string[])["CHECK", "FOLD"]).Where(command => player.Heard(command).Any(message => message.ReadByte() == seat.Slot)));
    }

    [Fact]
    public void The_table_data_contain_the_raise_limit()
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
