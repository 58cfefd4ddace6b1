/*
 * Tests a slot machine with three reels from both sides. The first tests drive its window with
 * prepared replies and check reels, highlights, bets, closing and autoplay. The later ones compare
 * the guide with the server's prize table, calculate the average return and play against a
 * practice server. The window tests share one slot window per test, whose WriteReply and
 * IgnoresSpins decide how the next spin is answered.
 */
using Korval.Games.War;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.Practice;
using Korval.Tests.Reels;

namespace Korval.Tests.War;

public sealed class WarTests : IDisposable
{
    private readonly SlotWindow slot = new("war", "GUMMY.START", CreateReply("b-e-b", 400, "0-2"));

    /// <summary>
    /// The fields are written in the order in which the client reads them, so their order and types
    /// must not change.
    /// </summary>
    private static Action<OutgoingRequest> CreateReply(string symbols, int winAmount, string winningReels) =>
        reply => reply.WriteString(symbols).WriteInt(winAmount).WriteString(winningReels).WriteBool(false).WriteBool(false);

    public void Dispose() => slot.Dispose();

    /// <summary>
    /// Letters count from a = 0 in either case, and the unknown x becomes 0. Reels are numbered 0
    /// to 2, so the list 1-3 is dropped as a whole, including its valid 1, and so is text that is
    /// not a number.
    /// </summary>
    [Theory]
    [InlineData("b-e-b", "0-2", 400, "+400", new[] { 1, 4, 1 }, new[] { 0, 2 })]
    [InlineData("A-a-A", "0-1-2", 500, "+500", new[] { 0, 0, 0 }, new[] { 0, 1, 2 })]
    [InlineData("c-d-x", "", 0, "", new[] { 2, 3, 0 }, new int[0])]
    [InlineData("h-h-h", "1-3", 0, "", new[] { 7, 7, 7 }, new int[0])]
    [InlineData("h-h-h", "thắng", 0, "", new[] { 7, 7, 7 }, new int[0])]
    public void Only_valid_winning_reels_are_highlighted(string symbols, string winningReels, int winAmount, string expectedText, int[] expectedSymbols, int[] highlightedReels)
    {
        slot.WriteReply = CreateReply(symbols, winAmount, winningReels);
        slot.Click("spin", 4);
        Assert.Equal(expectedSymbols, slot.Reels.Symbols);
        Assert.Equal(highlightedReels, slot.WinningCells);
        Assert.Equal(expectedText, slot["result/gold"].Active ? slot.GetText("result/gold") : "");
    }

    [Fact]
    public void Closing_the_window_during_a_spin_resets_the_reels_and_bet()
    {
        // Without an answer the spin is still pending when the window closes.
        slot.IgnoresSpins = true;
        slot.Click("bets/tab2");
        slot.Click("spin", 1);
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);
        slot.Open();
        slot.IgnoresSpins = false;
        Assert.Equal((true, false), (slot.Reels.IsStopped, slot.IsSpinPending));
        // The late answer to the abandoned spin. The window must ignore it, so the next spin shows
        // 400 and not 9,999.
        slot.Client.Connection!.Session!.SendEvent("GUMMY.START", static message => CreateReply("a-a-a", 9_999, "0-1-2")(message.WriteByte(0)));
        slot.Host.Advance(0.5);
        slot.Click("spin", 4);
        // The first spin used the bet of tab2. Reopening has reset the choice, so the second one
        // costs 100.
        Assert.Equal([10_000, 100], slot.Bets);
        Assert.Equal("+400", slot.GetText("result/gold"));
    }

    [Fact]
    public void The_window_cannot_be_closed_during_autoplay()
    {
        slot.Click("automatic");
        // Waits for the pause between two spins, so that autoplay and not a pending spin is what
        // keeps the window open.
        slot.Host.AdvanceUntil(() => slot.Bets.Count == 1 && !slot.IsSpinPending, conditionDescription: "the end of the first spin");
        slot.Click("close", 0.5);
        Assert.True(slot.IsOpen);
        slot.Click("automatic");
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);
    }

    [Fact]
    public void The_player_must_select_a_bet_again_after_the_permission_to_leave()
    {
        slot.Click("automatic", 1);
        slot.Client.Connection!.Session!.SendEvent("GAME.EXIT", static message => message.WriteByte(0).WriteLong(0).WriteString("war"));
        // Autoplay would spin again in these five seconds. The count of 1 below shows that it has
        // stopped and that the spin button does nothing without a bet.
        slot.Host.Advance(5);
        slot.Click("spin", 1);
        Assert.Equal((false, 1), (slot.IsAutoplayOn, slot.Bets.Count));
        slot.Click("bets/tab0");
        slot.Click("spin", 1);
        Assert.Equal(2, slot.Bets.Count);
    }

    // ---- practice server

    [Fact]
    public void The_guide_shows_the_prizes_of_the_server()
    {
        var prizes = slot["guide/prizes"].Children.Select(static prize => (prize.Get<Label>("three").Text, prize.Get<Label>("two").Text)).ToList();
        // The position in the prize table is the symbol. Symbol 0 shows the jackpot text instead
        // of a multiplier, and a missing prize for two shows a dash.
        Assert.Equal(WarSpin.Prizes.Select(static (prize, symbol) => (symbol == 0 ? "Nổ hũ" : $"× {prize.ForThree}", prize.ForTwo == 0 ? "–" : $"× {prize.ForTwo}")), prizes);
    }

    [Fact]
    public void The_slot_returns_between_85_and_99_percent_of_the_bets()
    {
        double expectedReturn = WarSpin.Prizes.Select(static (prize, symbol) =>
        {
            double chance = WarSpin.Reel.GetChance(symbol);
            // Three equal symbols have the chance p³. Exactly two have 3p²(1 - p), because any of
            // the three reels can be the different one. For p = 0.5 that is 0.125 and 0.375.
            return Math.Pow(chance, 3) * prize.ForThree + 3 * chance * chance * (1 - chance) * prize.ForTwo;
        }).Sum();
        // The jackpot for a bet of 100 is divided by 100 to express it in bets, like the
        // multipliers.
        double jackpot = Math.Pow(WarSpin.Reel.GetChance(0), 3) * slot.Client.Server.Jackpots["war", 100] / 100;
        Assert.InRange(expectedReturn + jackpot, 0.85, 0.99);
        Random random = new(5);
        // The draws are compared without the jackpot amount. The fixed seed makes the average
        // repeatable.
        Assert.Equal(expectedReturn, Enumerable.Range(0, 100_000).Average(_ => WarSpin.Draw(random).Multiplier), 0.04);
    }

    [Fact]
    public void The_server_pays_for_equal_symbols_on_the_line()
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        TestPlayer player = new(server, "maytrang", gold: 1_000_000);
        long gold = player.Account.Gold;
        for (int i = 0; i < 200; i++)
        {
            IncomingMessage reply = player.Request("GUMMY.START", static request => request.WriteInt(100).WriteString("war"));
            (int[] symbols, int winAmount, int[] winningReels) = (WarSymbols.ReadSymbols(reply.ReadString()), reply.ReadInt(), WarSymbols.ReadWinningReels(reply.ReadString()));
            // Takes the symbol that appears most often. For 1, 4, 1 this is symbol 1 on reels 0
            // and 2, which earns its prize for two. Three different symbols give a group of one
            // and no prize.
            IGrouping<int, int> equalReels = Enumerable.Range(0, symbols.Length).GroupBy(reel => symbols[reel]).MaxBy(static reels => reels.Count())!;
            (int forThree, int forTwo) = WarSpin.Prizes[equalReels.Key];
            int multiplier = equalReels.Count() switch { 3 => forThree, 2 => forTwo, _ => 0 };
            Assert.Equal(multiplier > 0 ? equalReels : [], winningReels);
            // The expected balance is carried from spin to spin: with a multiplier of 4 the reply
            // says 400, and the account grows by 300 because the bet is deducted.
            Assert.Equal((100 * multiplier, gold += 100 * multiplier - 100), (winAmount, player.Account.Gold));
        }

        Assert.Equal([0, 1, 2], new WarSpin([0, 0, 0]).WinningPositions); // the jackpot, which is too rare to be won above
    }
}
