/*
 * Checks the calculation of wins without a server or a clock. CreateMatch places the same six bets
 * for most tests and can then sell a gate and name its buyer, in this order. FormatNetWins turns
 * the result for a number of red coins into a text such as "0:40 1:-110", sorted by player, and
 * checks on the way that no Gold appears or disappears.
 */
using Korval.Practice.XocDia;

namespace Korval.Tests.XocDia;

/// <summary>Tests how much each player wins or loses for each result of the four coins. Player 0 is the dealer.</summary>
public sealed class XocDiaRulesTests
{
    private static readonly (int Player, int Gate, long Gold)[] bets =
        [(1, Match.EvenGate, 100), (2, Match.OddGate, 60), (1, Match.FourWhiteGate, 10), (3, Match.FourRedGate, 10), (3, Match.ThreeWhiteGate, 10), (2, Match.ThreeRedGate, 10)];

    private static Match CreateMatch(int? soldGate = null, int? buyer = null)
    {
        Match match = new(dealer: 0);
        foreach ((int player, int gate, long gold) in bets)
        {
            match.Bet(player, gate, gold);
        }

        if (soldGate is { } gateToSell)
        {
            match.SellGate(gateToSell);
        }

        if (buyer is { } buyingPlayer)
        {
            match.BuyGate(buyingPlayer);
        }

        return match;
    }

    private static string FormatNetWins(Match match, int redCount)
    {
        IReadOnlyDictionary<int, long> results = match.CalculateNetWins(redCount);
        // What one player wins, another must lose, so the sum is zero for any result.
        Assert.Equal(0, results.Values.Sum());
        return string.Join(' ', results.OrderBy(result => result.Key).Select(result => $"{result.Key}:{result.Value}"));
    }

    /// <summary>
    /// With no red coin, player 1 wins 100 on even and 15 times 10 on four white, 250 in all.
    /// Player 2 loses 60 + 10 and player 3 loses 10 + 10, so the dealer pays 250 - 90 = 160.
    /// </summary>
    [Theory]
    [InlineData(0, "0:-160 1:250 2:-70 3:-20")]
    [InlineData(1, "0:40 1:-110 2:50 3:20")]
    [InlineData(2, "0:0 1:90 2:-70 3:-20")]
    [InlineData(3, "0:40 1:-110 2:90 3:-20")]
    [InlineData(4, "0:-160 1:90 2:-70 3:140")]
    public void Each_result_pays_the_bets_on_its_winning_gates(int redCount, string expected) => Assert.Equal(expected, FormatNetWins(CreateMatch(), redCount));

    /// <summary>
    /// A sale also refunds the side gates of the sold gate. In the third case, player 3 collects
    /// 100 from player 1 and wins 3 times 10 on three white, 130 in all, while the bet on four red
    /// is returned.
    /// </summary>
    [Theory]
    [InlineData(null, 2, "0:80 1:0 2:-70 3:-10")] // without a buyer, the bets on the gate are refunded
    [InlineData(3, 2, "0:80 1:100 2:-70 3:-110")]
    [InlineData(3, 1, "0:-80 1:-100 2:50 3:130")]
    [InlineData(1, 2, "0:80 1:0 2:-70 3:-10")] // the buyer is the only player who has bet there
    public void The_buyer_of_a_gate_takes_over_the_dealers_wins_and_losses(int? buyer, int redCount, string expected) =>
        Assert.Equal(expected, FormatNetWins(CreateMatch(Match.EvenGate, buyer), redCount));

    [Fact]
    public void Refunds_are_listed_by_player_and_gate()
    {
        Match match = CreateMatch();
        match.Bet(1, Match.EvenGate, 40);
        Assert.Equal([new(1, Match.EvenGate, 140), new(1, Match.FourWhiteGate, 10)], match.WithdrawBets(1));
        Assert.Equal([new(3, Match.ThreeWhiteGate, 10), new(2, Match.ThreeRedGate, 10)], match.SellGate(Match.OddGate));
        // Only the 60 on odd and the 10 on four red are left: a sale refunds the side gates but
        // keeps the bets on the sold gate itself.
        Assert.Equal([0, 60, 0, 10, 0, 0], Enumerable.Range(0, Match.GateCount).Select(match.GetTotalBet));
    }

    [Fact]
    public void The_maximum_payout_covers_the_most_expensive_result()
    {
        Match match = CreateMatch();
        // Even costs 100 plus the more expensive of its side gates, 15 times 10. Odd would cost
        // only 60 + 30.
        Assert.Equal(100 + 150, match.MaxPayout);
        match.Bet(2, Match.ThreeRedGate, 80);
        // Three red now holds 90 and pays three times as much, so odd becomes the more expensive
        // side with 330.
        Assert.Equal(60 + 270, match.MaxPayout);
    }

    [Fact]
    public void A_side_bet_affects_only_its_two_players()
    {
        Match match = new(0);
        match.AddSideBet(new(1, 2, Match.OddGate, 50));
        // The dealer is missing from the result, because the two players settle the bet between
        // themselves.
        Assert.Equal("1:50 2:-50", FormatNetWins(match, 3));
        Assert.Equal("1:-50 2:50", FormatNetWins(match, 4));
    }
}
