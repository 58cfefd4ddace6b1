/*
 * Drives the small TestGame through requests and simulated time to check what its base class and
 * the server provide: jackpots, history, refunds and new play money. TestGame handles single spins
 * in Spin and runs its rounds as the iterator PlayRound, which continues after each yielded number
 * of seconds. FailingPart makes either of them throw after Gold has moved, so that tests can check
 * that everything is restored. The second player mostly observes what others are told.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Uses a simple game to test what all games in windows have in common.</summary>
public sealed class WindowGameTests : ServerFixture
{
    private readonly TestGame game;
    private readonly TestPlayer firstPlayer, secondPlayer;

    public WindowGameTests() : base(3)
    {
        game = server.Add(new TestGame(server));
        (firstPlayer, secondPlayer) = (new(server, "maytrang", gold: 10_000), new(server, "trangtron", gold: 10_000));
    }

    /// <summary>A game with spins, and with rounds in which all players can bet for ten seconds.</summary>
    private sealed class TestGame : RoundGame
    {
        /// <summary>
        /// Kept per session through GetState, so each player's spins are counted separately.
        /// </summary>
        private sealed class Spins
        {
            public int Count { get; set; }
        }

        /// <summary>
        /// Keyed by account and not by session, so a bet outlives the connection of its player.
        /// </summary>
        private readonly Dictionary<Account, long> bets = [];

        public TestGame(PracticeServer server) : base(server, new("minipoker", "Mini Poker"))
        {
            // Only entering subscribes to the round's broadcasts. Betting works without it, which
            // the refund test uses for a player who has left.
            On("BAUCUA.ENTER", (session, _) =>
            {
                SubscribeToEvents(session);
                session.Reply("BAUCUA.ENTER");
            });
            RegisterExitCommand("BAUCUA.EXIT");
            On("BAUCUA.BET", Bet);
            On("MINIPOKER.START", Spin);
            RegisterBigWinsCommand("GUMMY.GLORY_BOARD");
            PlayRounds(PlayRound);
        }

        /// <summary>The part of the game that throws an exception: "spin", "round" or none.</summary>
        public string FailingPart { get; set; } = "";

        private void Bet(Session session, IncomingMessage request)
        {
            int bet = request.ReadInt();
            // Paid before the bet is recorded, so a bet that the player cannot afford leaves no
            // entry behind.
            Take(session.Player, bet);
            // Further bets in a round add up: 3,000 and then 1,000 count as 4,000.
            bets[session.Player] = bets.GetValueOrDefault(session.Player) + bet;
            session.Reply("BAUCUA.BET");
        }

        private void Spin(Session session, IncomingMessage request)
        {
            int bet = request.ReadInt();
            Take(session.Player, bet);
            // The contribution comes before the payout, so the winner also gets their own share: a
            // bet of 100 adds 10 to the jackpot.
            ContributeToJackpot(bet, 10);
            long winAmount = PayJackpot(bet, session.Player);
            AddToHistory(session.Player, bet, winAmount - bet);
            AddBigWin(session.Player, bet, winAmount);
            // Throws only after the bet, jackpot, history and big win have been handled, so a
            // failure here has the most to undo.
            if (FailingPart == "spin")
            {
                throw new InvalidOperationException("spin");
            }

            session.Reply("MINIPOKER.START", reply => reply.WriteInt(++session.GetState<Spins>().Count).WriteLong(winAmount));
        }

        private IEnumerator<double> PlayRound()
        {
            bets.Clear();
            Broadcast("BAUCUA.START");
            // Leaves ten seconds for bets before the payout.
            yield return 10;
            foreach ((Account player, long bet) in bets)
            {
                // Pays twice the bet: with 10,000 Gold and a bet of 3,000, the player ends with
                // 13,000.
                Pay(player, 2 * bet);
                // Fails after the first payout, so a refund must also take back Gold that has
                // already been paid.
                if (FailingPart == "round")
                {
                    throw new InvalidOperationException("round");
                }
            }

            Broadcast("BAUCUA.GAMEOVER");
            yield return 5;
        }
    }

    [Fact]
    public void A_jackpot_win_is_announced_only_after_the_reels_have_stopped()
    {
        server.Jackpots.AddToJackpot("minipoker", 100, 10_000); // a jackpot that somebody has just won would be too small for this test
        long jackpot = server.Jackpots["minipoker", 100];
        IncomingMessage result = firstPlayer.Request("MINIPOKER.START", static request => request.WriteInt(100));
        Assert.Equal((1, jackpot + 10), (result.ReadInt(), result.ReadLong()));
        Assert.Equal(10_000 - 100 + jackpot + 10, firstPlayer.Account.Gold);
        Assert.Equal(10_000 - 100, GetReportedBalance(firstPlayer)); // the balance with the win is sent after the reply
        server.Advance(0.01);
        Assert.Equal(firstPlayer.Account.Gold, GetReportedBalance(firstPlayer));
        Assert.Empty(secondPlayer.GetReceived("NOTIFY_ALL")); // the reels are still turning
        // The jackpot must not drop yet either, as that would reveal the win early.
        Assert.Equal(jackpot + 10, server.Jackpots["minipoker", 100]);
        server.Advance(7);
        Assert.Single(secondPlayer.GetReceived("NOTIFY_ALL"));
        Assert.True(server.Jackpots["minipoker", 100] < jackpot);

        IncomingMessage winnersReply = secondPlayer.Request("GUMMY.GLORY_BOARD");
        List<string> wins = winnersReply.ReadList(static row => row.ReadString());
        // The same win fills two rows, which differ in their last two flags.
        Assert.EndsWith($"|maytrang|100|{jackpot + 10}|true|false", wins[0]);
        Assert.EndsWith($"|maytrang|100|{jackpot + 10}|false|true", wins[1]);

        // The first player's second spin and the second player's first spin show that the counts
        // are separate.
        Assert.Equal(2, firstPlayer.Request("MINIPOKER.START", static request => request.WriteInt(100)).ReadInt());
        Assert.Equal(1, secondPlayer.Request("MINIPOKER.START", static request => request.WriteInt(100)).ReadInt());
        string today = server.Options.Time.GetLocalNow().ToString("dd-MM-yyyy"), threeDaysAgo = server.Options.Time.GetLocalNow().AddDays(-3).ToString("dd-MM-yyyy");
        // Only the first player's two spins are listed, although the second player has also
        // played. Empty dates do not limit the result.
        Assert.Equal(2, CheckHistory("minipoker", "", ""));
        Assert.Equal(2, CheckHistory("all", threeDaysAgo, today));
        Assert.Equal(0, CheckHistory("all", threeDaysAgo, threeDaysAgo));
        Assert.Equal(0, CheckHistory("taixiu", "", ""));
    }

    /// <summary>
    /// Reads the latest balance message, so at least one must have arrived. The byte before the
    /// balance has to be skipped.
    /// </summary>
    private static long GetReportedBalance(TestPlayer player)
    {
        IncomingMessage message = player.GetReceived("BALANCE_CHANGED")[^1];
        message.ReadByte();
        return message.ReadLong();
    }

    /// <summary>
    /// Returns the number of rows after checking that each has a bet of 100 and that higher row
    /// numbers come first.
    /// </summary>
    private int CheckHistory(string game, string from, string to)
    {
        IncomingMessage reply = firstPlayer.Request("MATCH.HISTORY", request => request.WriteString(game).WriteByte(1).WriteString(from).WriteString(to));
        // Columns without a name are read only to reach the next one.
        var rows = reply.ReadList(static row => (Number: row.ReadLong(), row.ReadString(), row.ReadString(), Bet: row.ReadString(), Change: row.ReadString(), row.ReadString()));
        Assert.All(rows, row => Assert.Equal("100", row.Bet));
        Assert.Equal(rows.OrderByDescending(row => row.Number), rows);
        // These filter labels and keys follow the rows in the message, so they can be read only
        // after the list.
        Assert.Equal(("Tất cả,Mini Poker,Bầu Cua,Tài Xỉu", "all,minipoker,baucua,taixiu"), (reply.ReadString(), reply.ReadString()));
        return rows.Count;
    }

    [Fact]
    public void Failed_requests_do_not_change_balances_or_jackpots()
    {
        AllowsInvalidRequests = true;
        long jackpot = server.Jackpots["minipoker", 100];
        Assert.Equal("Bạn không đủ Gold.", firstPlayer.GetRefusal("BAUCUA.BET", static request => request.WriteInt(10_001)));
        Assert.NotEmpty(firstPlayer.GetRefusal("BAUCUA.BET", static request => request.WriteInt(-500)));
        // Without the bet in the request, there is no number for Spin to read.
        Assert.NotEmpty(firstPlayer.GetRefusal("MINIPOKER.START"));

        game.FailingPart = "spin";
        Assert.Equal("Hệ thống gặp lỗi, vui lòng thử lại.", firstPlayer.GetRefusal("MINIPOKER.START", static request => request.WriteInt(100)));
        RemoveExpectedError();
        // Spin had already changed all three values when it threw, so they must have been
        // restored, and the client must have been told the right balance.
        Assert.Equal((10_000, 10_000, jackpot), (firstPlayer.Account.Gold, GetReportedBalance(firstPlayer), server.Jackpots["minipoker", 100]));
        server.Advance(3);
        Assert.Empty(secondPlayer.GetReceived("NOTIFY_ALL"));

        // The first two bytes form the command number: 0x7F01 is 32513, which appears in the name
        // of the refusal.
        firstPlayer.Session.Receive([0x7F, 0x01, 9]); // an unknown command is only refused
        Assert.Equal("#32513", firstPlayer.ReceivedCommands.Last(static name => name.StartsWith('#')));
    }

    [Fact]
    public void Bots_at_tables_do_not_win_jackpots()
    {
        string[] seatedBots = [.. Enumerable.Range(0, 20).Select(_ => server.Bots.Acquire(100, excludedBots: []).Name)];
        server.Advance(3_000);
        string[] winners = [.. secondPlayer.GetReceived("NOTIFY_ALL").Select(static message => (message.ReadByte(), message.ReadString()).Item2)];
        // Proves that jackpots were won at all; otherwise the check below would pass with no
        // winners.
        Assert.NotEmpty(winners);
        Assert.Empty(winners.Intersect(seatedBots));
    }

    [Fact]
    public void A_failed_round_refunds_all_bets()
    {
        firstPlayer.Request("BAUCUA.ENTER");
        secondPlayer.Request("BAUCUA.ENTER");
        secondPlayer.Request("BAUCUA.EXIT");
        firstPlayer.Request("BAUCUA.BET", static request => request.WriteInt(3_000));
        secondPlayer.Request("BAUCUA.BET", static request => request.WriteInt(4_000));
        // This player has left the game and the server, but must still get the bet back.
        secondPlayer.Session.Disconnect();
        game.FailingPart = "round";
        // Passes the ten seconds of betting, so the payout starts and fails.
        server.Advance(11);
        RemoveExpectedError();
        Assert.Equal((10_000, 10_000), (firstPlayer.Account.Gold, secondPlayer.Account.Gold));

        game.FailingPart = "";
        server.Advance(5);
        firstPlayer.Request("BAUCUA.BET", static request => request.WriteInt(3_000));
        server.Advance(15);
        Assert.Equal(13_000, firstPlayer.Account.Gold);
        // The failed round adds no GAMEOVER. The list holds the round after it and the start of
        // the next one.
        Assert.Equal(["BAUCUA.START", "BAUCUA.GAMEOVER", "BAUCUA.START"], firstPlayer.ReceivedCommands.Where(static name => name is "BAUCUA.START" or "BAUCUA.GAMEOVER"));
        Assert.DoesNotContain("BAUCUA.START", secondPlayer.ReceivedCommands);
    }

    [Fact]
    public void Bets_placed_during_the_pause_after_a_failed_round_are_refunded()
    {
        firstPlayer.Request("BAUCUA.BET", static request => request.WriteInt(3_000));
        game.FailingPart = "round";
        server.Advance(11);
        RemoveExpectedError();

        game.FailingPart = "";
        firstPlayer.Request("BAUCUA.BET", static request => request.WriteInt(3_000)); // during the pause after the failed round
        // Covers the rest of the pause and a whole round. A lost bet would leave 7,000 Gold and a
        // paid one 13,000.
        server.Advance(20);
        Assert.Equal(10_000, firstPlayer.Account.Gold);
    }

    [Fact]
    public void Players_without_Gold_get_new_play_money_in_the_lobby()
    {
        firstPlayer.JoinTable("1");
        firstPlayer.Account.Gold = 999;
        server.Advance(20);
        Assert.Equal(999, firstPlayer.Account.Gold); // players at a table get nothing
        // Each call goes up only one level, so several are needed to get from the table to the
        // lobby.
        firstPlayer.LeaveTableOrRoom();
        firstPlayer.LeaveTableOrRoom();
        firstPlayer.LeaveTableOrRoom();
        server.Advance(3);
        Assert.Equal(Accounts.InitialGold, firstPlayer.Account.Gold);
        Assert.Contains("2,000,000 Gold", firstPlayer.GetReceived("ALERT")[^1].ReadString());

        secondPlayer.Account.Gold = 0;
        secondPlayer.Session.Disconnect();
        // Nothing is given while the player is away; the new login below fills the account. Its
        // gold argument is null, so that the test does not set a balance itself.
        Assert.Equal(0, secondPlayer.Account.Gold);
        TestPlayer returning = new(server, "trangtron", gold: null);
        Assert.Equal(Accounts.InitialGold, returning.Account.Gold);
    }
}
