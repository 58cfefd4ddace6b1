/*
 * Checks the betting tables from the server's side: test players send requests directly, and the
 * simulated clock moves only when a test advances it. Most tests follow one pattern: join a table,
 * request its data, advance in steps of 0.25 seconds until a certain message or seat state
 * appears, then act and check the replies or the Gold. Received messages pile up until they are
 * cleared, so the places where ClearReceived is called decide which turn or match a later check
 * refers to. Each waiting loop has a limit in simulated seconds, which turns a stuck match into a
 * failure instead of an endless loop.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Tests.Practice;

namespace Korval.Tests.Bets;

/// <summary>Tests of Xì Tố and Poker on the practice server, with players who exchange messages with it directly.</summary>
public sealed class BettingTableTests() : ServerFixture(4)
{
    private static readonly string[] actions = ["FOLD", "CALL", "CHECK", "OPEN", "RAISE"];

    private static void PlayRandomAction(TestPlayer player, Random random)
    {
        // The latest ENTER_STATE decides what may be pressed. Without one the state counts as 0,
        // which allows nothing, so the method returns without a request.
        int state = player.GetReceived("ENTER_STATE") is [.., var last] ? last.ReadByte() : 0;
        // CALL is listed twice for state 3 so that it is drawn half of the time, and FOLD and
        // RAISE a quarter each. This lets more matches reach a showdown.
        string[] allowed = state switch { 2 => ["CHECK", "RAISE"], 3 => ["FOLD", "CALL", "CALL", "RAISE"], 4 => ["FOLD", "OPEN"], 5 => ["FOLD", "CALL"], _ => [] };
        if (allowed.Length == 0)
        {
            return;
        }

        // Clearing has two effects: the first action received afterwards must be the reply to this
        // request, and the old ENTER_STATE cannot trigger a second action in the same turn.
        player.ClearReceived();
        string action = allowed[random.Next(allowed.Length)];
        player.Request(action, action == "RAISE" ? request => request.WriteInt(100) : null);
        string[] receivedActions = [.. player.ReceivedCommands.Where(actions.Contains)];
        Assert.Equal(action, receivedActions[0]); // the reply must arrive before the events
    }

    [Theory]
    [InlineData("xito")]
    [InlineData("poker")]
    public void Wins_and_losses_add_up_to_zero_in_many_matches_against_bots(string game)
    {
        TestPlayer firstPlayer = new(server, "maytrang", gold: 60_000), secondPlayer = new(server, "haiau", gold: 9_000);
        Random random = new(7);
        string path = firstPlayer.JoinTable(game);
        firstPlayer.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Assert.Equal(path, secondPlayer.JoinTable(game));
        int matchCount = 0, drawCount = 0, showdownCount = 0;
        for (double seconds = 0; matchCount < 30; seconds += 0.25)
        {
            Assert.True(seconds < 9_000, "The matches do not end.");
            server.Advance(0.25);
            PlayRandomAction(firstPlayer, random);
            // The second player may have lost the seat in the meantime, and then just sits out
            // while the first one plays on with the bots.
            if (server.TableManager.TableOf(secondPlayer.Session) != null)
            {
                PlayRandomAction(secondPlayer, random);
            }

            foreach (IncomingMessage message in firstPlayer.GetReceived("GAMEOVER"))
            {
                List<MatchResult> results = MatchResult.ReadAll(message);
                Assert.Equal(0, results.Sum(static result => result.Money));
                // A winner has grade 1, or 10 for a draw; a result of exactly zero must be a draw;
                // a loser has grade 4.
                Assert.All(results, static result => Assert.Contains(result.Grade, result.Money > 0 ? [1, 10] : result.Money == 0 ? [10] : (int[])[4]));
                matchCount++;
                drawCount += results.Exists(static result => result.Grade == 10) ? 1 : 0;
                // This has to be counted before the messages are cleared on the next line, because
                // the shown cards arrive ahead of the end of the match.
                showdownCount += firstPlayer.ReceivedCommands.Contains("SHOW_PLAYER_CARD") ? 1 : 0;
                firstPlayer.ClearReceived();
                // Both accounts are refilled to at least 5,000, so that a run of losses does not
                // end the series before 30 matches.
                firstPlayer.Account.Gold = Math.Max(firstPlayer.Account.Gold, 5_000);
                secondPlayer.Account.Gold = Math.Max(secondPlayer.Account.Gold, 5_000);
            }
        }

        Assert.True(showdownCount > 5, $"Only {showdownCount} of {matchCount} matches ended with a showdown.");
    }

    /// <summary>
    /// Returns as soon as the latest state is 2 or 3, the two states in which PlayRandomAction may
    /// raise. The turn is still unused then, so the caller can act at once or let it run out.
    /// </summary>
    private TestPlayer JoinAndWaitForTurn(long gold, int bet)
    {
        TestPlayer player = new(server, "maytrang", gold: gold);
        player.JoinTable("poker", bet: bet);
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        for (double seconds = 0; player.GetReceived("ENTER_STATE") is not [.., var last] || last.ReadByte() is not (2 or 3); seconds += 0.25)
        {
            Assert.True(seconds < 200, "The player never gets a turn.");
            server.Advance(0.25);
        }

        return player;
    }

    [Fact]
    public void An_action_after_the_end_of_the_turn_is_refused()
    {
        TestPlayer player = JoinAndWaitForTurn(gold: 60_000, bet: 0);
        // This drops the ENTER_STATE that began the turn. The next one to arrive therefore marks
        // its end.
        player.ClearReceived();
        for (double seconds = 0; player.GetReceived("ENTER_STATE").Length == 0; seconds += 0.25)
        {
            Assert.True(seconds < 30, "The player's turn never ends.");
            server.Advance(0.25);
        }

        Assert.Equal("Hết giờ.", player.GetRefusal("CALL"));
    }

    [Fact]
    public void A_very_large_raise_is_reduced_to_the_maximum()
    {
        TestPlayer player = JoinAndWaitForTurn(gold: 2_000_000_000, bet: 11);
        player.Request("RAISE", static request => request.WriteInt(1_500_000_000));
        // Paying the full raise would leave about 500 million of the 2 billion. A remainder of 1.7
        // to 1.8 billion shows that only 200 to 300 million were taken.
        Assert.InRange(player.Account.Gold, 1_700_000_000, 1_800_000_000); // higher amounts do not fit into the messages of a match
    }

    /// <summary>The player has lost Gold in another game since the deal.</summary>
    [Theory]
    [InlineData("xito", 50)]
    [InlineData("poker", 50)]
    [InlineData("poker", 0)]
    public void A_player_with_too_little_gold_can_go_all_in(string game, int remainingGold)
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable(game);
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        // Three calls are tested, each in a match of its own. The counter goes up only after a
        // call, so matches without a bet to answer do not count.
        for (int calls = 0; calls < 3;)
        {
            player.ClearReceived();
            // States 3 to 5 are those in which a bet has to be answered. State 2 is passed with a
            // check further down, and the wait goes on.
            for (double seconds = 0; player.GetReceived("ENTER_STATE") is not [.., var last] || last.ReadByte() is not (>= 3 and <= 5); seconds += 0.25)
            {
                Assert.True(seconds < 900, "The player never has to respond to a bet.");
                server.Advance(0.25);
                if (player.GetReceived("START_MATCH").Length > 0)
                {
                    // The Gold is taken away after the match has started, because the player must
                    // first be dealt in with enough of it.
                    player.Account.Gold = remainingGold;
                }

                if (player.GetReceived("GAMEOVER").Length > 0)
                {
                    // This match ended before the player had to answer a bet. The Gold is restored
                    // for the next deal, and clearing keeps the old START_MATCH from taking it
                    // away again.
                    player.Account.Gold = 2_000_000;
                    player.ClearReceived();
                }

                if (player.GetReceived("ENTER_STATE") is [.., var stateMessage] && stateMessage.ReadByte() == 2)
                {
                    player.Request("CHECK");
                    player.ClearReceived();
                }
            }

            player.Request("CALL");
            // With 50 Gold the call takes all of it, and with 0 it must still be accepted and not
            // push the account below zero.
            Assert.Equal(0, player.Account.Gold);
            calls++;
            for (double seconds = 0; player.GetReceived("GAMEOVER").Length == 0; seconds += 0.25)
            {
                Assert.True(seconds < 200, "The match does not end.");
                server.Advance(0.25);
            }

            IncomingMessage message = player.GetReceived("GAMEOVER").Single();
            // Each row holds two bytes and then the Gold won or lost. The total must be zero
            // although the player paid less than the full bet.
            Assert.Equal(0, message.ReadList(static row => (row.ReadByte(), row.ReadByte(), Gold: row.ReadLong())).Sum(static row => row.Gold));
            player.Account.Gold = 2_000_000;
        }
    }

    /// <summary>Joins a table, and checks or calls until it is the player's turn and the condition is met.</summary>
    private Korval.Practice.Seat PlayUntil(TestPlayer player, string game, Func<Korval.Practice.Seat, bool> condition)
    {
        player.JoinTable(game);
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        // The seat object is taken from the server itself, so the loop sees turn and state
        // directly instead of reading them from messages.
        Korval.Practice.Seat seat = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!;
        // The condition is tested before acting, so the seat is returned with its turn still open.
        for (double seconds = 0; !(seat.HasTurn && condition(seat)); seconds += 0.25)
        {
            Assert.True(seconds < 900, "The condition does not become true.");
            if (seat.HasTurn)
            {
                player.Request(seat.State == "checkTurn" ? "CHECK" : "CALL");
            }

            // A condition that looks at received messages sees just those of the last 0.25
            // seconds, not a raise from an earlier turn.
            player.ClearReceived();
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
        TestPlayer player = new(server, "maytrang");
        // The elements of the tuple are read from left to right, so the leading byte is consumed
        // before the text that is compared.
        PlayUntil(player, game, _ => player.GetReceived("RAISE").Any(static message => (message.ReadByte(), message.ReadAsciiString()).Item2 == "raise"));
        // The amount is read from the account each time a request is written, so the transfer
        // after the fold asks for whatever the player has then.
        void WriteTransferOfAllGold(OutgoingRequest request) => request.WriteAsciiString("havy").WriteLong(player.Account.Gold);
        Assert.Equal("Gold này đang được giữ cho ván bài của bạn.", player.GetRefusal("TRANSFER", WriteTransferOfAllGold));
        player.Request("FOLD");
        player.Request("TRANSFER", WriteTransferOfAllGold);
    }

    [Theory]
    [InlineData("xito", "checkTurn", "CHECK")]
    [InlineData("poker", "checkTurn", "CHECK")]
    [InlineData("poker", "callTurn", "FOLD")]
    public void A_timed_out_player_checks_if_possible_and_otherwise_folds(string game, string state, string expectedAction)
    {
        TestPlayer player = new(server, "maytrang");
        Korval.Practice.Seat seat = PlayUntil(player, game, seat => seat.State == state);
        player.ClearReceived();
        server.Advance(21);
        // Filtering by slot ignores the checks and folds of the other players. Comparing with a
        // list of one also fails if the player did both.
        Assert.Equal([expectedAction], ((string[])["CHECK", "FOLD"]).Where(command => player.GetReceived(command).Any(message => message.ReadByte() == seat.Slot)));
    }

    [Fact]
    public void The_table_data_contain_the_raise_limit()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("poker");
        IncomingMessage table = player.GetReceived("GET_TABLE_DATA").Single();
        table.ReadByte();
        table.ReadAsciiString();
        // The rows are read and thrown away, because the fields of a message can be reached only
        // in their order and the options follow the player list.
        table.ReadList(static row => (row.ReadLong(), row.ReadAsciiString(), row.ReadAsciiString(), row.ReadShort(), row.ReadLong(), row.ReadLong(), row.ReadLong(), row.ReadByte()));
        Assert.Equal([("maxBet", "1000")], table.ReadList(static row => (row.ReadAsciiString(), row.ReadString())));
    }
}
