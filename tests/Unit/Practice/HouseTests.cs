/*
 * Tests the reports, leaderboards, boards of honour, bots and event pages that the house shows:
 * their figures must be possible in the games and survive a restart. The tests ask as a WirePlayer
 * and check the replies against the games, the bots and the history of the server. The date comes
 * from a Day object that a test moves by hand. Restart ends the server and logs the player in
 * anew, so that saved data have to supply the answers.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>What the house says of itself is possible, and true from one day to the next.</summary>
public sealed class HouseTests : ServerFixture
{
    private readonly Day time;
    private WirePlayer player;

    /// <summary>
    /// The clock is created inside the options and fetched back from them with a cast, because a
    /// base call cannot store it in a field.
    /// </summary>
    public HouseTests() : base(new PracticeOptions { RandomSeed = 4, DataFolder = Directory.CreateTempSubdirectory("korval-house").FullName, Time = new Day() }) =>
        (time, player) = ((Day)server.Options.Time, new(server, "maytrang"));

    /// <summary>
    /// Stands still until a test sets Now; the fixed UTC zone makes days change at the same moment
    /// on each machine.
    /// </summary>
    private sealed class Day : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2026, 3, 1, 15, 0, 0, TimeSpan.Zero);
        public override DateTimeOffset GetUtcNow() => Now;
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    }

    private void Restart()
    {
        server.Dispose();
        Kill();
        player = new(server, "maytrang", gold: null);
    }

    [Fact]
    public void Rounds_are_counted_on_after_a_restart()
    {
        server.Advance(200);
        List<(int Number, int Sum)> before = Report();
        int dice = Dice();
        Restart();
        Assert.Equal(before, Report());
        Assert.Equal(dice, Dice());
        server.Advance(100);
        Assert.InRange(Report()[^1].Number - before[^1].Number, 1, 3);

        List<(int Number, int Sum)> Report()
        {
            IncomingMessage report = player.Ask("TAIXIU.REPORT");
            // Keeps the round number and the last of the four numbers that follow it.
            return report.ReadList(report.ReadInt(), static row => (row.ReadInt(), (row.ReadInt(), row.ReadInt(), row.ReadInt(), row.ReadInt()).Item4));
        }

        int Dice()
        {
            IncomingMessage report = player.Ask("BAUCUA.REPORT");
            // The factor 31 makes the order count: 2, 5 gives 67, but 5, 2 gives 157.
            return report.ReadList(report.ReadInt(), static face => face.ReadInt()).Aggregate(0, static (all, count) => all * 31 + count);
        }
    }

    /// <summary>Friends are kept by their numbers.</summary>
    [Fact]
    public void Only_when_all_names_are_taken_somebody_is_called_like_another()
    {
        // Takes as many bots as there are names, so the one hired after the checks has to share a
        // name and gets a digit.
        Account[] hired = [.. Enumerable.Range(0, BotAccounts.All.Count + BotAccounts.TableOnly.Count).Select(_ => server.Bots.Acquire(100, excluded: []))];
        Assert.Equal(hired.Length, hired.Select(static bot => bot.Name).Distinct().Count());
        Assert.DoesNotContain(hired, static bot => char.IsDigit(bot.Name[^1]));
        server.Bots.Acquire(100, excluded: []);
        Assert.Equal([("havy", 1_001), ("havy2", 1_031)], ((long[])[1_001, 1_031]).Select(id => (server.Bots.Find(id)!.Name, id)));
    }

    /// <summary>
    /// Type 0 asks for the day, 1 for the week and 2 for the month.
    /// </summary>
    private List<(long Id, string Name, long Gold)> Best(string game, int type)
    {
        IncomingMessage reply = player.Ask("UTIL.TOP_GAME_PLAYER", request => request.WriteString(game).WriteByte(type));
        return reply.ReadList(static row => (row.ReadLong(), row.ReadString(), (row.ReadString(), row.ReadLong()).Item2));
    }

    [Fact]
    public void The_best_are_those_who_have_won_most_and_a_day_is_part_of_its_week()
    {
        foreach (string game in (string[])["minipoker", "diduv", "caothap", "vongquay", "daptrung", "xengfull", "slotmachine", "slotmachine2", "slotmachine4"])
        {
            Dictionary<long, long> week = Best(game, 1).ToDictionary(static one => one.Id, static one => one.Gold), month = Best(game, 2).ToDictionary(static one => one.Id, static one => one.Gold);
            Assert.Equal(30, month.Count);
            // The lookup also fails if one of the best of the day is missing from the week, and
            // the next one does the same for week and month.
            Assert.All(Best(game, 0), one => Assert.InRange(one.Gold, 1, week[one.Id]));
            Assert.All(week, one => Assert.InRange(one.Value, 1, month[one.Key]));
        }

        // The third place is the mark: gifts must not count, losses are not subtracted, and a
        // hidden play of 1 Gold stays out as yet.
        long third = Best("minipoker", 0)[2].Gold;
        server.Credit(player.Account, History.Gift, 100 * third);
        Assert.DoesNotContain(Best("minipoker", 0), static one => one.Name == "maytrang");
        server.History.AddPlay(player.Account, "minipoker", "Mini Poker", 100, third);
        server.History.AddPlay(player.Account, "minipoker", "Mini Poker", 100, -200);
        server.History.HidePlay(server.History.AddPlay(player.Account, "minipoker", "Mini Poker", 100, 1), 15); // under the bowl
        Assert.Equal(third, Best("minipoker", 0).Single(static one => one.Name == "maytrang").Gold);
        Restart();
        // The hidden win counts now, so third + 1 displaces the former third.
        Assert.Equal((player.Account.Id, "maytrang", third + 1), Best("minipoker", 0)[2]);
        time.Now += TimeSpan.FromDays(1);
        Assert.DoesNotContain(Best("minipoker", 0), static one => one.Name == "maytrang");
        Assert.Contains(Best("minipoker", 1), static one => one.Name == "maytrang");
    }

    [Fact]
    public void Boards_of_honour_name_wins_that_the_game_can_pay()
    {
        foreach ((string command, string game) in ((string, string)[])[("GUMMY", "war"), ("KEOHOLO", "hoaqua"), ("PIGS", "autochess"), ("69C", "rozorez"), ("RIDERIR", "dazederevuz"), ("EGYPT", "vazazaro")])
        {
            IncomingMessage board = player.Ask(command + ".GLORY_BOARD");
            HouseGame house = server.Games.First(one => one.Code == game);
            List<string[]> wins = board.ReadList(static row => row.ReadString().Split('|'));
            Assert.True(wins.Count >= 14);
            Assert.All(wins, win =>
            {
                (int bet, long gold, bool isJackpot) = (int.Parse(win[2]), long.Parse(win[3]), win[4] == "true");
                Assert.Contains(bet, house.Bets);
                if (isJackpot)
                {
                    // A jackpot is between one and two times bet * multiplier, computed as long
                    // because the product can exceed int.
                    Assert.InRange(gold, (long)bet * house.JackpotMultiplier, 2L * bet * house.JackpotMultiplier);
                }
                else
                {
                    // 2,500 Gold for a bet of 1,000 has to match a multiplier of 2.5.
                    Assert.Contains((double)gold / bet, house.PrizeMultipliers);
                }
            });
        }
    }

    /// <summary>The jackpot would have been there as rarely as it is won.</summary>
    [Fact]
    public void The_other_eggs_hold_what_the_own_one_could_have_held()
    {
        player.Account.Gold = 100_000_000;
        int jackpots = 0;
        double others = 0;
        for (int i = 0; i < 1_000; i++)
        {
            IncomingMessage egg = player.Ask("EGGY.START", static request => request.WriteInt(1_000));
            // Skips the result of the opened egg, which stands before the other five.
            _ = (egg.ReadInt(), egg.ReadBool());
            var held = egg.ReadList(static prize => (Gold: prize.ReadInt(), IsJackpot: prize.ReadBool()));
            Assert.Equal(5, held.Count);
            jackpots += held.Count(static prize => prize.IsJackpot);
            // 1,000 eggs with five others each at a bet of 1,000 make 5,000,000 Gold, so the sum
            // is the mean return: 0.9 means 90 percent of the bet.
            others += held.Where(static prize => !prize.IsJackpot).Sum(static prize => prize.Gold / 5_000_000.0);
        }

        Assert.InRange(jackpots, 0, 2);
        Assert.InRange(others, 0.6, 1.1);
    }

    [Fact]
    public void An_event_leads_to_a_page_that_is_there()
    {
        IncomingMessage reply = player.Ask("EVENT.LIST");
        List<string> links = reply.ReadList(static row => (row.ReadInt(), row.ReadString(), row.ReadString(), Link: row.ReadString()).Link);
        Assert.True(links.Count >= 2);
        // Single also demands that exactly one event has a link.
        Assert.Contains("Gold", server.GetPageText(links.Single(static link => link.Length > 0)));
    }
}
