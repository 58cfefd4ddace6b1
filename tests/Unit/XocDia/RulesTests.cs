/*
 * Checks in plain numbers how a match turns bets into wins and losses. Play lays the same six bets
 * each time and can then sell a gate and let somebody buy it. Told works out the net wins for a
 * number of red coins, checks that they add up to zero, and writes them as "player:amount" in the
 * order of the players.
 */
using Korval.Practice.XocDia;

namespace Korval.Tests.XocDia;

/// <summary>What four coins make of the bets. Player 0 deals.</summary>
public sealed class RulesTests
{
    private static readonly (int Player, int Gate, long Gold)[] bets =
        [(1, Match.EvenGate, 100), (2, Match.OddGate, 60), (1, Match.FourWhiteGate, 10), (3, Match.FourRedGate, 10), (3, Match.ThreeWhiteGate, 10), (2, Match.ThreeRedGate, 10)];

    private static Match Play(int? sold = null, int? buyer = null)
    {
        Match match = new(dealer: 0);
        foreach ((int player, int gate, long gold) in bets)
        {
            match.Bet(player, gate, gold);
        }

        if (sold is { } gate2)
        {
            match.SellGate(gate2);
        }

        if (buyer is { } who)
        {
            match.BuyGate(who);
        }

        return match;
    }

    private static string Told(Match match, int reds)
    {
        IReadOnlyDictionary<int, long> results = match.CalculateNetWins(reds);
        Assert.Equal(0, results.Values.Sum());
        return string.Join(' ', results.OrderBy(result => result.Key).Select(result => $"{result.Key}:{result.Value}"));
    }

    /// <summary>
    /// With 0 reds player 1 wins 100 on even and 10 × 15 on four white, together 250. Player 2
    /// loses 60 + 10, player 3 loses 10 + 10, and the dealer pays 250 - 90 = 160.
    /// </summary>
    [Theory]
    [InlineData(0, "0:-160 1:250 2:-70 3:-20")]
    [InlineData(1, "0:40 1:-110 2:50 3:20")]
    [InlineData(2, "0:0 1:90 2:-70 3:-20")]
    [InlineData(3, "0:40 1:-110 2:90 3:-20")]
    [InlineData(4, "0:-160 1:90 2:-70 3:140")]
    public void Each_result_pays_its_own_gates(int reds, string expected) => Assert.Equal(expected, Told(Play(), reds));

    /// <summary>
    /// Selling even also gives back the bets on four white and four red. With buyer 3 and 2 reds,
    /// player 1 wins his 100 from player 3, who loses 10 on three white as well, while the dealer
    /// keeps the 80 lost on the odd side.
    /// </summary>
    [Theory]
    [InlineData(null, 2, "0:80 1:0 2:-70 3:-10")] // nobody holds the gate: its bets go back
    [InlineData(3, 2, "0:80 1:100 2:-70 3:-110")]
    [InlineData(3, 1, "0:-80 1:-100 2:50 3:130")]
    [InlineData(1, 2, "0:80 1:0 2:-70 3:-10")] // he holds it against himself alone
    public void A_sold_gate_is_between_its_buyer_and_those_who_bet_there(int? buyer, int reds, string expected) =>
        Assert.Equal(expected, Told(Play(Match.EvenGate, buyer), reds));

    [Fact]
    public void What_goes_back_is_told_by_player_and_gate()
    {
        Match match = Play();
        match.Bet(1, Match.EvenGate, 40);
        Assert.Equal([new(1, Match.EvenGate, 140), new(1, Match.FourWhiteGate, 10)], match.WithdrawBets(1));
        Assert.Equal([new(3, Match.ThreeWhiteGate, 10), new(2, Match.ThreeRedGate, 10)], match.SellGate(Match.OddGate));
        Assert.Equal([0, 60, 0, 10, 0, 0], Enumerable.Range(0, Match.GateCount).Select(match.TotalOn));
    }

    [Fact]
    public void The_dealer_is_asked_for_what_the_dearest_result_would_cost()
    {
        Match match = Play();
        // Even with four white costs 100 + 10 × 15 = 250, more than the odd side with 60 + 10 × 3
        // = 90. A further 80 on three red brings that side to 60 + 90 × 3 = 330.
        Assert.Equal(100 + 150, match.MaxPayout);
        match.Bet(2, Match.ThreeRedGate, 80);
        Assert.Equal(60 + 270, match.MaxPayout);
    }

    [Fact]
    public void A_side_bet_is_between_two()
    {
        Match match = new(0);
        match.AddSideBet(new(1, 2, Match.OddGate, 50));
        Assert.Equal("1:50 2:-50", Told(match, 3));
        Assert.Equal("1:-50 2:50", Told(match, 4));
    }
}
