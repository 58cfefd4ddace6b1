using Korval.Games.War;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.Practice;
using Korval.Tests.Reels;

namespace Korval.Tests.War;

public sealed class WarTests : IDisposable
{
    private readonly SlotWindow slot = new("war", "GUMMY.START", Turn("b-e-b", 400, "0-2"));

    private static Action<OutgoingRequest> Turn(string symbols, int won, string places) =>
        reply => reply.WriteString(symbols).WriteInt(won).WriteString(places).WriteBool(false).WriteBool(false);

    public void Dispose() => slot.Dispose();

    [Theory]
    [InlineData("b-e-b", "0-2", 400, "+400", new[] { 1, 4, 1 }, new[] { 0, 2 })]
    [InlineData("A-a-A", "0-1-2", 500, "+500", new[] { 0, 0, 0 }, new[] { 0, 1, 2 })]
    [InlineData("c-d-x", "", 0, "", new[] { 2, 3, 0 }, new int[0])]
    [InlineData("h-h-h", "1-3", 0, "", new[] { 7, 7, 7 }, new int[0])]
    [InlineData("h-h-h", "thắng", 0, "", new[] { 7, 7, 7 }, new int[0])]
    public void The_line_shows_what_has_won(string symbols, string places, int won, string sum, int[] shown, int[] lit)
    {
        slot.Answer = Turn(symbols, won, places);
        slot.Click("spin", 4);
        Assert.Equal(shown, slot.Reels.Symbols);
        Assert.Equal(lit, slot.Lit);
        Assert.Equal(sum, slot["result/gold"].Active ? slot.Text("result/gold") : "");
    }

    [Fact]
    public void Closed_in_mid_turn_it_opens_again_at_rest_and_at_the_first_bet()
    {
        slot.Silent = true;
        slot.Click("bets/tab2");
        slot.Click("spin", 1);
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);
        slot.Open();
        slot.Silent = false;
        Assert.Equal((true, false), (slot.Reels.IsStopped, slot.IsWaiting));
        slot.Client.Link!.Session!.Push("GUMMY.START", static late => Turn("a-a-a", 9_999, "0-1-2")(late.WriteByte(0)));
        slot.Host.Advance(0.5);
        slot.Click("spin", 4);
        Assert.Equal([10_000, 100], slot.Bets);
        Assert.Equal("+400", slot.Text("result/gold"));
    }

    [Fact]
    public void Automatic_play_keeps_the_window_also_between_two_turns()
    {
        slot.Click("automatic");
        slot.Host.Until(() => slot.Bets.Count == 1 && !slot.IsWaiting, what: "a pause");
        slot.Click("close", 0.5);
        Assert.True(slot.IsOpen);
        slot.Click("automatic");
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);
    }

    [Fact]
    public void Let_go_by_the_server_the_player_chooses_his_bet_before_he_plays_on()
    {
        slot.Click("automatic", 1);
        slot.Client.Link!.Session!.Push("GAME.EXIT", static note => note.WriteByte(0).WriteLong(0).WriteString("war"));
        slot.Host.Advance(5);
        slot.Click("spin", 1);
        Assert.Equal((false, 1), (slot.IsAutomatic, slot.Bets.Count));
        slot.Click("bets/tab0");
        slot.Click("spin", 1);
        Assert.Equal(2, slot.Bets.Count);
    }

    // ---- its server

    [Fact]
    public void The_server_has_the_prizes_that_the_guide_shows()
    {
        var prizes = slot["guide/prizes"].Children.Select(static prize => (prize.Get<Label>("three").Text, prize.Get<Label>("two").Text)).ToList();
        Assert.Equal(WarSpin.Prizes.Select(static (prize, symbol) => (symbol == 0 ? "Nổ hũ" : $"× {prize.ForThree}", prize.ForTwo == 0 ? "–" : $"× {prize.ForTwo}")), prizes);
    }

    [Fact]
    public void Less_than_the_stakes_comes_back_and_as_much_as_the_reels_promise()
    {
        double promised = WarSpin.Prizes.Select(static (prize, symbol) =>
        {
            double chance = WarSpin.Reel.Chance(symbol);
            return Math.Pow(chance, 3) * prize.ForThree + 3 * chance * chance * (1 - chance) * prize.ForTwo;
        }).Sum();
        double jackpot = Math.Pow(WarSpin.Reel.Chance(0), 3) * slot.Client.Server.Jackpots["war", 100] / 100;
        Assert.InRange(promised + jackpot, 0.85, 0.99);
        Random random = new(5);
        Assert.Equal(promised, Enumerable.Range(0, 100_000).Average(_ => WarSpin.Draw(random).Multiplier), 0.04);
    }

    [Fact]
    public void What_the_server_pays_is_what_lies_on_the_line()
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        WirePlayer player = new(server, "maytrang", gold: 1_000_000);
        long gold = player.Account.Gold;
        for (int i = 0; i < 200; i++)
        {
            IncomingMessage answer = player.Ask("GUMMY.START", static request => request.WriteInt(100).WriteString("war"));
            (int[] symbols, int won, int[] places) = (WarSymbols.ReadSymbols(answer.ReadString()), answer.ReadInt(), WarSymbols.ReadPositions(answer.ReadString()));
            int paid = places.Length == 0 ? 0 : places.Length == 3 ? WarSpin.Prizes[symbols[0]].ForThree : WarSpin.Prizes[symbols[places[0]]].ForTwo;
            Assert.True(places.Select(place => symbols[place]).Distinct().Count() <= 1);
            Assert.Equal((100 * paid, gold += 100 * paid - 100), (won, player.Account.Gold));
        }
    }
}
