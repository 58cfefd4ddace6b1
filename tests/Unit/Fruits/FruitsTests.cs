using Korval.Games.Fruits;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.Practice;
using Korval.Tests.Reels;

namespace Korval.Tests.Fruits;

public sealed class FruitsTests : IDisposable
{
    private const string Oranges = "banana orange coconut banana orange durian banana orange watermelon dragon-fruit orange banana coconut pineapple mangosteen";

    private readonly SlotWindow slot = new("hoaqua", "KEOHOLO.START", Battle(5_000, "1-4-7", "2-5-8", "7-8-9", "?"));

    private static Action<OutgoingRequest> Battle(int won, params string[] lines) => Battle(won, false, false, lines);

    private static Action<OutgoingRequest> Battle(int won, bool big, bool jackpot, params string[] lines) => reply =>
    {
        reply.WriteInt(15);
        Array.ForEach(Oranges.Split(' '), fruit => reply.WriteString(fruit));
        reply.WriteInt(0).WriteInt(won).WriteInt(lines.Length);
        Array.ForEach(lines, line => reply.WriteString(line));
        reply.WriteBool(big).WriteBool(jackpot);
    };

    public void Dispose() => slot.Dispose();

    [Fact]
    public void Lines_light_up_while_the_small_reels_still_turn_and_the_sum_follows()
    {
        slot.Click("bets/tab1");
        slot.Click("spin", 2.1);
        Assert.Equal([0, 1, 3, 4, 6, 7], slot.Lit);
        Assert.False(slot.Reels.IsStopped);
        slot.Host.Advance(1.2);
        Assert.Equal("+5,000", slot.Text("result/gold"));
        Assert.Equal([1_000], slot.Bets);
        Assert.False(slot.IsWaiting);
    }

    [Theory]
    [InlineData(true, false, "THẮNG LỚN", true)]
    [InlineData(true, true, "NỔ HŨ", false)]
    public void A_big_win_lets_the_automatic_play_go_on_and_a_jackpot_ends_it(bool big, bool jackpot, string title, bool goesOn)
    {
        slot.Answer = Battle(1_000_000, big, jackpot, "1-4-7");
        slot.Click("automatic", 3.5);
        Assert.Equal((true, title), (slot["win"].Active, slot.Text("win/title")));
        slot.Host.Advance(6);
        Assert.Equal((goesOn, goesOn ? 2 : 1), (slot.IsAutomatic, slot.Bets.Count));
    }

    [Fact]
    public void A_big_win_is_heard_before_it_is_seen()
    {
        List<string> heard = [];
        slot.Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        slot.Answer = Battle(1_000_000, true, false, "1-4-7");
        slot.Click("spin", 1.2);
        Assert.False(slot.Reels.IsStopped);
        Assert.Contains(heard, static name => name.StartsWith("big_win_"));
        slot.Host.Until(() => slot["win"].Active);
        slot.Host.Advance(1);
        Assert.Single(heard, static name => name.StartsWith("big_win_"));
    }

    [Fact]
    public void A_refusal_ends_the_turn_and_the_window_can_be_closed()
    {
        slot.Refuses = true;
        slot.Click("automatic", 3);
        Assert.Equal((true, false, false), (slot.Reels.IsStopped, slot.IsWaiting, slot.IsAutomatic));
        slot.Host.PressKey(Key.Escape); // the message box
        slot.Host.Advance(0.3);
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);
    }

    [Theory]
    [InlineData(100, 1)]
    [InlineData(99, 0)]
    [InlineData(3_000_000_000, 1)]
    public void It_spins_for_what_the_player_has(long gold, int spins)
    {
        slot.Client.Session.UpdateBalance("chip", gold);
        slot.Click("automatic", 1.5);
        Assert.Equal((spins, spins > 0), (slot.Bets.Count, slot.IsAutomatic));
    }

    [Fact]
    public void What_he_has_just_won_pays_for_the_next_turn_before_the_purse_shows_it()
    {
        Action<OutgoingRequest> won = slot.Answer;
        slot.Answer = reply =>
        {
            slot.Client.Session.UpdateBalance("chip", 0); // the stake has been taken
            won(reply);
        };
        slot.Client.Session.UpdateBalance("chip", 100);
        slot.Click("automatic", 6);
        Assert.Equal(2, slot.Bets.Count);
    }

    [Fact]
    public void A_fruit_with_a_name_of_the_servers_own_has_a_picture_of_its_own()
    {
        FruitPictures pictures = new(new Dictionary<string, string> { ["Sầu riêng"] = "durian" });
        string[] names = ["banana", "1", "2", "Sầu riêng", "1", "banana"];
        Assert.Equal(["banana", "orange", "coconut", "durian", "orange", "banana"], names.Select(name => FruitSymbols.Names[pictures.IndexOf(name)]));
    }

    // ---- its server

    [Fact]
    public void The_server_has_the_fruits_the_lines_and_the_prizes_that_the_guide_shows()
    {
        Assert.Equal(FruitSpin.Fruits.Select(static fruit => fruit.Name), FruitSymbols.Names);
        Assert.Equal(FruitSpin.Lines, FruitSymbols.Lines.Select(static line => line.Select(static cell => cell + 1)));
        Assert.Equal(["Nổ hũ", .. FruitSpin.Fruits.Skip(1).Select(static fruit => $"× {fruit.Multiplier}")],
            slot["guide/prizes"].Children.Select(static prize => prize.Get<Label>("times").Text));
    }

    [Fact]
    public void Less_than_the_stakes_comes_back_and_as_much_as_the_reels_promise()
    {
        double promised = FruitSpin.Fruits.Select(static (fruit, number) => FruitSpin.Lines.Length * Math.Pow(FruitSpin.Reel.Chance(number), 3) * fruit.Multiplier).Sum();
        double jackpot = FruitSpin.Lines.Length * Math.Pow(FruitSpin.Reel.Chance(0), 3) * slot.Client.Server.Jackpots["hoaqua", 100] / 100;
        Assert.InRange(promised + jackpot, 0.85, 0.99);
        Random random = new(5);
        Assert.Equal(promised, Enumerable.Range(0, 100_000).Average(_ => FruitSpin.Draw(random).Multiplier), 0.04);
    }

    [Fact]
    public void What_the_server_pays_is_what_lies_on_the_lines()
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        WirePlayer player = new(server, "maytrang", gold: 1_000_000);
        long gold = player.Account.Gold;
        int wins = 0;
        for (int i = 0; i < 200; i++)
        {
            IncomingMessage answer = player.Ask("KEOHOLO.START", static request => request.WriteInt(100).WriteString("hoaqua"));
            FruitSpinResult turn = Games.Fruits.FruitSpinResult.Read(answer, new(null));
            int paid = turn.WinningLines.Sum(line => 100 * FruitSpin.Fruits[Assert.Single(line.Select(cell => turn.Fruits[cell]).Distinct())].Multiplier);
            Assert.Equal((paid, gold += paid - 100), (turn.WinAmount, player.Account.Gold));
            wins += paid > 0 ? 1 : 0;
        }

        Assert.InRange(wins, 20, 60);
        Assert.Equal("Mức cược không hợp lệ.", player.Refused("KEOHOLO.START", static request => request.WriteInt(7).WriteString("hoaqua")));
    }
}
