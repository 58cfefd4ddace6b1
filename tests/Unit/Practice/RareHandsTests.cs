/*
 * Runs RandomMatches with fixed seeds for several games; it checks the Gold, and ServerFixture
 * fails the test on logged errors when it is disposed.
 */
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
    public void Matches_with_rare_hands_end_without_errors_or_missing_Gold(string game, int matches) => new RandomMatches(server, game, new(1)).Play(matches);
}
