/*
 * Checks the fruit slot from both ends: the client window against scripted replies, and the
 * practice server's odds and payouts. A window test may replace the reply writer or change the
 * balance, then clicks controls by path, lets the host's clock advance and reads cells, texts,
 * bets and autoplay. xUnit creates a new instance for each test case, so no window is shared
 * between cases. The server tests compare its tables with the client's, compute the expected
 * return and play seeded spins.
 */
using Korval.Games.Fruits;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.Practice;
using Korval.Tests.Reels;

namespace Korval.Tests.Fruits;

public sealed class FruitsTests : IDisposable
{
    private const string FruitsOnReels = "banana orange coconut banana orange durian banana orange watermelon dragon-fruit orange banana coconut pineapple mangosteen";

    /// <summary>
    /// Lines in a reply count positions from 1. Here 1-4-7 holds three bananas and 2-5-8 three
    /// oranges, but 7-8-9 holds three different fruits and ? is no line, so the last two test what
    /// the window ignores.
    /// </summary>
    private readonly SlotWindow slot = new("hoaqua", "KEOHOLO.START", WriteSpinResult(5_000, "1-4-7", "2-5-8", "7-8-9", "?"));

    private static Action<OutgoingRequest> WriteSpinResult(int winAmount, params string[] lines) => WriteSpinResult(winAmount, false, false, lines);

    /// <summary>
    /// Nothing is written until the returned delegate runs for a reply. The order of the writes is
    /// the message format, with each count in front of its list.
    /// </summary>
    private static Action<OutgoingRequest> WriteSpinResult(int winAmount, bool isBigWin, bool isJackpot, params string[] lines) => reply =>
    {
        // Must equal the number of names in FruitsOnReels.
        reply.WriteInt(15);
        Array.ForEach(FruitsOnReels.Split(' '), fruit => reply.WriteString(fruit));
        reply.WriteInt(0).WriteInt(winAmount).WriteInt(lines.Length);
        Array.ForEach(lines, line => reply.WriteString(line));
        reply.WriteBool(isBigWin).WriteBool(isJackpot);
    };

    public void Dispose() => slot.Dispose();

    [Fact]
    public void Winning_lines_light_up_before_the_small_reels_stop()
    {
        slot.Click("bets/tab1");
        slot.Click("spin", 2.1);
        Assert.Equal([0, 1, 3, 4, 6, 7], slot.WinningCells);
        Assert.False(slot.Reels.IsStopped);
        slot.Host.Advance(1.2);
        Assert.Equal("+5,000", slot.GetText("result/gold"));
        Assert.Equal([1_000], slot.Bets);
        Assert.False(slot.IsSpinPending);
    }

    /// <summary>
    /// The jackpot case sets both flags, so it also shows that the jackpot title takes precedence
    /// over the one for a big win.
    /// </summary>
    [Theory]
    [InlineData(true, false, "THẮNG LỚN", true)]
    [InlineData(true, true, "NỔ HŨ", false)]
    public void A_jackpot_ends_autoplay_but_a_big_win_does_not(bool isBigWin, bool isJackpot, string title, bool continuesAutoplay)
    {
        slot.WriteReply = WriteSpinResult(1_000_000, isBigWin, isJackpot, "1-4-7");
        slot.Click("automatic", 3.5);
        Assert.Equal((true, title), (slot["win"].Active, slot.GetText("win/title")));
        slot.Host.Advance(6);
        Assert.Equal((continuesAutoplay, continuesAutoplay ? 2 : 1), (slot.IsAutoplayOn, slot.Bets.Count));
    }

    [Fact]
    public void The_fanfare_starts_before_the_big_win_banner_appears()
    {
        List<string> playedSounds = [];
        slot.Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        slot.WriteReply = WriteSpinResult(1_000_000, true, false, "1-4-7");
        slot.Click("spin", 1.2);
        Assert.False(slot.Reels.IsStopped);
        Assert.Contains(playedSounds, static name => name.StartsWith("big_win_"));
        slot.Host.AdvanceUntil(() => slot["win"].Active);
        slot.Host.Advance(1);
        // Still a single fanfare after the banner has appeared, so the banner does not start it
        // again.
        Assert.Single(playedSounds, static name => name.StartsWith("big_win_"));
    }

    [Fact]
    public void The_window_can_be_closed_after_a_refused_spin()
    {
        slot.RefusesSpins = true;
        slot.Click("automatic", 3);
        Assert.Equal((true, false, false), (slot.Reels.IsStopped, slot.IsSpinPending, slot.IsAutoplayOn));
        slot.Host.PressKey(Key.Escape); // closes the message box
        slot.Host.Advance(0.3);
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);
    }

    /// <summary>
    /// The bet is 100. The last balance exceeds int.MaxValue (2,147,483,647) and would turn
    /// negative if it were cut to 32 bits.
    /// </summary>
    [Theory]
    [InlineData(100, 1)]
    [InlineData(99, 0)]
    [InlineData(3_000_000_000, 1)]
    public void A_spin_requires_a_balance_that_covers_the_bet(long gold, int expectedSpinCount)
    {
        slot.Client.Session.UpdateBalance("chip", gold);
        slot.Click("automatic", 1.5);
        Assert.Equal((expectedSpinCount, expectedSpinCount > 0), (slot.Bets.Count, slot.IsAutoplayOn));
    }

    [Fact]
    public void A_win_pays_for_the_next_spin_before_the_balance_is_updated()
    {
        // Kept in a local because the property is replaced next; calling slot.WriteReply inside
        // the lambda would make it call itself endlessly.
        Action<OutgoingRequest> writeWin = slot.WriteReply;
        slot.WriteReply = reply =>
        {
            slot.Client.Session.UpdateBalance("chip", 0); // the bet has been paid
            writeWin(reply);
        };
        slot.Client.Session.UpdateBalance("chip", 100);
        slot.Click("automatic", 6);
        // The balance is 0 when the reply is written, so only the 5,000 just won can cover the
        // second bet.
        Assert.Equal(2, slot.Bets.Count);
    }

    [Fact]
    public void Each_unknown_fruit_name_gets_its_own_picture()
    {
        FruitPictures pictures = new(new Dictionary<string, string> { ["Sầu riêng"] = "durian" });
        string[] names = ["banana", "1", "2", "Sầu riêng", "1", "banana"];
        // The name 1 becomes orange, not the banana already in use, and gets orange again when it
        // is repeated.
        Assert.Equal(["banana", "orange", "coconut", "durian", "orange", "banana"], names.Select(name => FruitSymbols.Names[pictures.GetFruitIndex(name)]));
    }

    // ---- practice server

    [Fact]
    public void The_client_shows_the_prizes_and_lines_of_the_practice_server()
    {
        Assert.Equal(FruitSpin.Fruits.Select(static fruit => fruit.Name), FruitSymbols.Names);
        // The server counts positions from 1 and the client counts cells from 0, hence the + 1.
        Assert.Equal(FruitSpin.PositionsByLine, FruitSymbols.Lines.Select(static line => line.Select(static cell => cell + 1)));
        Assert.Equal(["Nổ hũ", .. FruitSpin.Fruits.Skip(1).Select(static fruit => $"× {fruit.Multiplier}")],
            slot["guide/prizes"].Children.Select(static prize => prize.Get<Label>("times").Text));
    }

    [Fact]
    public void The_practice_server_returns_85_to_99_percent_of_all_bets()
    {
        double expectedMultiplier = FruitSpin.Fruits.Select(static (fruit, index) => FruitSpin.PositionsByLine.Length * Math.Pow(FruitSpin.Reel.GetChance(index), 3) * fruit.Multiplier).Sum();
        // The jackpot divided by the bet of 100 acts as the multiplier of fruit 0. The product is
        // already a double, so the division keeps its fraction.
        double expectedJackpotMultiplier = FruitSpin.PositionsByLine.Length * Math.Pow(FruitSpin.Reel.GetChance(0), 3) * slot.Client.Server.Jackpots["hoaqua", 100] / 100;
        Assert.InRange(expectedMultiplier + expectedJackpotMultiplier, 0.85, 0.99);
        Random random = new(5);
        // The jackpot share is left out here, because the average of the drawn multipliers is
        // compared with the fixed prizes alone.
        Assert.Equal(expectedMultiplier, Enumerable.Range(0, 100_000).Average(_ => FruitSpin.Draw(random).Multiplier), 0.04);
    }

    [Fact]
    public void The_practice_server_pays_the_prizes_of_the_winning_lines()
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        TestPlayer player = new(server, "maytrang", gold: 1_000_000);
        long gold = player.Account.Gold;
        int wins = 0;
        for (int i = 0; i < 200; i++)
        {
            IncomingMessage reply = player.Request("KEOHOLO.START", static request => request.WriteInt(100).WriteString("hoaqua"));
            FruitSpinResult spin = Games.Fruits.FruitSpinResult.Read(reply, new(null));
            // Assert.Single fails unless all cells of a winning line show the same fruit, and
            // returns that fruit's index.
            int prize = spin.WinningLines.Sum(line => 100 * FruitSpin.Fruits[Assert.Single(line.Select(cell => spin.Fruits[cell]).Distinct())].Multiplier);
            // The running balance changes inside the tuple: a losing spin takes 100 from it, a
            // winning one adds the prize minus 100.
            Assert.Equal((prize, gold += prize - 100), (spin.WinAmount, player.Account.Gold));
            wins += prize > 0 ? 1 : 0;
        }

        Assert.InRange(wins, 20, 60);
        Assert.Equal("Mức cược không hợp lệ.", player.GetRefusal("KEOHOLO.START", static request => request.WriteInt(7).WriteString("hoaqua")));
    }
}
