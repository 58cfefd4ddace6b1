namespace Korval.Tests.Practice;

public sealed class RareHandsTests() : ServerFixture(4)
{
    [Theory]
    [InlineData("0", 100)]
    [InlineData("1", 100)]
    [InlineData("xocdia", 100)]
    [InlineData("maubinh", 100)]
    [InlineData("xito", 100)]
    [InlineData("blackjack", 100)]
    [InlineData("chan", 100)]
    [InlineData("poker", 40)]
    public void No_hand_is_so_rare_that_it_calls_a_match_off_or_loses_a_coin(string game, int matches) => new Marathon(server, game, new(1)).Play(matches);
}
