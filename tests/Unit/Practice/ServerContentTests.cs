/*
 * Reads lists and reports as a client does and compares them with each other, with the server's
 * settings or with their state before a restart. The server has a fixed seed, a temporary data
 * folder and a ManualTime. Two clocks matter: server.Advance runs the server forward in seconds,
 * while the calendar date moves only when a test sets time.Now. Restart replaces both server and
 * player, so helpers must use the fields and not keep old references.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Tests that histories, names, rankings and prizes of the practice server are plausible, also after a restart.</summary>
public sealed class ServerContentTests : ServerFixture
{
    private readonly ManualTime time;
    private TestPlayer player;

    /// <summary>
    /// The clock is created inside the base call, where no instance field can be used yet, so it is
    /// fetched back from the server's options afterwards.
    /// </summary>
    public ServerContentTests() : base(new PracticeOptions { RandomSeed = 4, DataFolder = Directory.CreateTempSubdirectory("korval-house").FullName, Time = new ManualTime() }) =>
        (time, player) = ((ManualTime)server.Options.Time, new(server, "maytrang"));

    /// <summary>
    /// Using UTC as the local zone keeps the limits of days independent of the machine that runs
    /// the tests.
    /// </summary>
    private sealed class ManualTime : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2026, 3, 1, 15, 0, 0, TimeSpan.Zero);
        public override DateTimeOffset GetUtcNow() => Now;
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    }

    private void Restart()
    {
        // Unlike a crash, this shuts the old server down first, before the new one opens the same
        // data folder. The player must be replaced too, because the old one is tied to the old
        // server.
        server.Dispose();
        RestartAfterCrash();
        player = new(server, "maytrang", gold: null);
    }

    [Fact]
    public void Round_history_continues_after_a_server_restart()
    {
        server.Advance(200);
        List<(int Number, int Sum)> previousReport = ReadReport();
        int previousDice = ReadDiceHash();
        Restart();
        Assert.Equal(previousReport, ReadReport());
        Assert.Equal(previousDice, ReadDiceHash());
        server.Advance(100);
        // The numbers must go on from the saved ones: 100 seconds add one to three rounds.
        Assert.InRange(ReadReport()[^1].Number - previousReport[^1].Number, 1, 3);

        List<(int Number, int Sum)> ReadReport()
        {
            IncomingMessage report = player.Request("TAIXIU.REPORT");
            // A row has five numbers: the round, three values that are skipped and the sum. Tuple
            // elements are evaluated from left to right, so the skipped ones must still be read to
            // reach the sum and the next row.
            return report.ReadList(report.ReadInt(), static row => (row.ReadInt(), (row.ReadInt(), row.ReadInt(), row.ReadInt(), row.ReadInt()).Item4));
        }

        int ReadDiceHash()
        {
            IncomingMessage report = player.Request("BAUCUA.REPORT");
            // Folds the counts into one number that depends on their order: 1, 2 gives 33, but 2,
            // 1 gives 63.
            return report.ReadList(report.ReadInt(), static face => face.ReadInt()).Aggregate(0, static (hash, count) => hash * 31 + count);
        }
    }

    /// <summary>Players' friend lists store the ids of bots, so an id must always belong to a bot of the same name.</summary>
    [Fact]
    public void Bot_names_repeat_only_when_all_names_are_taken()
    {
        // Takes exactly as many bots as the two lists contain, so each name can be used once and
        // none needs a number at its end.
        Account[] bots = [.. Enumerable.Range(0, BotAccounts.LobbyBots.Count + BotAccounts.TableOnlyBots.Count).Select(_ => server.Bots.Acquire(100, excludedBots: []))];
        Assert.Equal(bots.Length, bots.Select(static bot => bot.Name).Distinct().Count());
        Assert.DoesNotContain(bots, static bot => char.IsDigit(bot.Name[^1]));
        // One bot more than there are names. Now a name repeats with a number added, under an id
        // of its own.
        server.Bots.Acquire(100, excludedBots: []);
        Assert.Equal([("havy", 1_001), ("havy2", 1_031)], ((long[])[1_001, 1_031]).Select(id => (server.Bots.Find(id)!.Name, id)));
    }

    private List<(long Id, string Name, long Gold)> ReadRanking(string game, int type)
    {
        IncomingMessage reply = player.Request("UTIL.TOP_GAME_PLAYER", request => request.WriteString(game).WriteByte(type));
        return reply.ReadList(static row => (row.ReadLong(), row.ReadString(), (row.ReadString(), row.ReadLong()).Item2));
    }

    [Fact]
    public void Rankings_add_up_the_winnings_of_a_day_week_or_month()
    {
        foreach (string game in (string[])["minipoker", "diduv", "caothap", "vongquay", "daptrung", "xengfull", "slotmachine", "slotmachine2", "slotmachine4"])
        {
            // Type 0 is the day, 1 the week and 2 the month. The lookups below throw if a winner
            // of the shorter period is missing from the longer one, so they check membership as
            // well as amounts.
            Dictionary<long, long> week = ReadRanking(game, 1).ToDictionary(static entry => entry.Id, static entry => entry.Gold), month = ReadRanking(game, 2).ToDictionary(static entry => entry.Id, static entry => entry.Gold);
            Assert.Equal(30, month.Count);
            Assert.All(ReadRanking(game, 0), entry => Assert.InRange(entry.Gold, 1, week[entry.Id]));
            Assert.All(week, entry => Assert.InRange(entry.Value, 1, month[entry.Key]));
        }

        long thirdHighest = ReadRanking("minipoker", 0)[2].Gold;
        // A large gift must not bring the player into the ranking, which counts winnings only.
        server.Cashier.Credit(player.Account, PaymentKind.Gift, 100 * thirdHighest);
        Assert.DoesNotContain(ReadRanking("minipoker", 0), static entry => entry.Name == "maytrang");
        server.History.AddEntry(player.Account, "minipoker", "Mini Poker", 100, thirdHighest);
        // The ranking below still shows the full win, so a loss is not subtracted.
        server.History.AddEntry(player.Account, "minipoker", "Mini Poker", 100, -200);
        // A hidden result does not count until the game has shown it.
        server.History.HideEntry(server.History.AddEntry(player.Account, "minipoker", "Mini Poker", 100, 1), 15);
        Assert.Equal(thirdHighest, ReadRanking("minipoker", 0).Single(static entry => entry.Name == "maytrang").Gold);
        Restart();
        // The hidden win of 1 counts by now. It lifts the total just above the former third, which
        // makes the place in the list certain.
        Assert.Equal((player.Account.Id, "maytrang", thirdHighest + 1), ReadRanking("minipoker", 0)[2]);
        // The clock starts on a Sunday, so the weekly ranking must still include a win from the
        // day before on a Monday.
        time.Now += TimeSpan.FromDays(1);
        Assert.DoesNotContain(ReadRanking("minipoker", 0), static entry => entry.Name == "maytrang");
        Assert.Contains(ReadRanking("minipoker", 1), static entry => entry.Name == "maytrang");
    }

    [Fact]
    public void Lists_of_big_wins_contain_only_prizes_that_the_game_can_pay()
    {
        foreach ((string command, string game) in ((string, string)[])[("GUMMY", "war"), ("KEOHOLO", "hoaqua"), ("PIGS", "autochess"), ("69C", "rozorez"), ("RIDERIR", "dazederevuz"), ("EGYPT", "vazazaro")])
        {
            IncomingMessage board = player.Request(command + ".GLORY_BOARD");
            WindowGameInfo slotGame = server.WindowGames.First(candidate => candidate.Code == game);
            List<string[]> wins = board.ReadList(static row => row.ReadString().Split('|'));
            Assert.True(wins.Count >= 14);
            Assert.All(wins, win =>
            {
                (int bet, long gold, bool isJackpot) = (int.Parse(win[2]), long.Parse(win[3]), win[4] == "true");
                Assert.Contains(bet, slotGame.Bets);
                if (isJackpot)
                {
                    // Multiplies as long, because a high bet times the jackpot could exceed an
                    // int. With a bet of 100 and an initial jackpot of 1,000 bets, 100,000 to
                    // 200,000 would be accepted.
                    Assert.InRange(gold, (long)bet * slotGame.InitialJackpotInBets, 2L * bet * slotGame.InitialJackpotInBets);
                }
                else
                {
                    // The division must be in floating point: a prize of 50 for a bet of 100 is
                    // the multiplier 0.5, not 0.
                    Assert.Contains((double)gold / bet, slotGame.PrizeMultipliers);
                }
            });
        }
    }

    /// <summary>Jackpots must be as rare in the other eggs as in the egg that the player breaks.</summary>
    [Fact]
    public void The_egg_game_shows_realistic_prizes_in_the_eggs_left_unbroken()
    {
        player.Account.Gold = 100_000_000;
        int jackpots = 0;
        double payoutRatio = 0;
        for (int i = 0; i < 1_000; i++)
        {
            IncomingMessage egg = player.Request("EGGY.START", static request => request.WriteInt(1_000));
            // Skips the result of the player's own egg, which precedes the list of the others.
            _ = (egg.ReadInt(), egg.ReadBool());
            var otherEggs = egg.ReadList(static prize => (Gold: prize.ReadInt(), IsJackpot: prize.ReadBool()));
            Assert.Equal(5, otherEggs.Count);
            jackpots += otherEggs.Count(static prize => prize.IsJackpot);
            // The divisor is 1,000 rounds times 5 eggs times a bet of 1,000, so the sum becomes
            // the average payout per Gold bet, without jackpots.
            payoutRatio += otherEggs.Where(static prize => !prize.IsJackpot).Sum(static prize => prize.Gold / 5_000_000.0);
        }

        Assert.InRange(jackpots, 0, 2);
        Assert.InRange(payoutRatio, 0.6, 1.1);
    }

    [Fact]
    public void An_event_link_opens_an_existing_page()
    {
        IncomingMessage reply = player.Request("EVENT.LIST");
        List<string> links = reply.ReadList(static row => (row.ReadInt(), row.ReadString(), row.ReadString(), Link: row.ReadString()).Link);
        Assert.True(links.Count >= 2);
        // Single also requires that exactly one event has a link; the others send an empty string.
        Assert.Contains("Gold", server.OpenPage(links.Single(static link => link.Length > 0)));
    }

    [Theory]
    [InlineData("war", "10,000")]
    [InlineData("vongquay", "")]
    [InlineData("daptrung", "")]
    public void A_jackpot_that_belongs_to_no_bet_is_announced_without_one(string game, string expectedBet)
    {
        server.Jackpots.ClaimJackpot(game, 10_000, player.Account);
        server.Advance(7);
        // The query is lazy and reading advances through a message, so it is evaluated only once,
        // by Single below.
        var announcements = player.GetReceived("NOTIFY_ALL").Select(static message => (message.ReadByte(), Winner: message.ReadString(), Bet: message.ReadString()));
        Assert.Equal(expectedBet, announcements.Single(static announcement => announcement.Winner == "maytrang").Bet);
    }

    [Fact]
    public void News_about_jackpots_are_kept_after_a_server_restart()
    {
        server.Jackpots.ClaimJackpot("war", 100, player.Account);
        server.Advance(7);
        string[] news = ReadNews();
        Assert.Contains("maytrang", news[0]);
        Restart();
        Assert.Equal(news, ReadNews());

        string[] ReadNews()
        {
            IncomingMessage reply = player.Request("HONOUR");
            return [.. reply.ReadList(reply.ReadShort(), static text => text.ReadString())];
        }
    }

    [Fact]
    public void The_list_of_all_reward_orders_begins_with_the_latest()
    {
        for (int month = 0; month < 2; month++)
        {
            // The date moves before each order, so the two orders have different times, both later
            // than the start of the test.
            time.Now += TimeSpan.FromDays(30);
            player.Request("CASH_OUT.EXCHANGE_ITEM", static request => request.WriteAsciiString("VTT").WriteInt(10_000));
        }

        var orders = player.Request("CASH_OUT.GET_HISTORY_ALL", static request => request.WriteByte(1))
            .ReadList(static row => (Player: row.ReadString(), row.ReadString(), Time: DateTime.ParseExact(row.ReadString(), "dd-MM-yyyy HH:mm", null), row.ReadString()));
        // The name is masked after three letters. The player's own order comes first because it is
        // the latest.
        Assert.Equal("may***", orders[0].Player);
        // The sort is stable, so orders within the same minute keep their places and cannot fail
        // the comparison.
        Assert.Equal(orders.OrderByDescending(static order => order.Time), orders);
    }
}
