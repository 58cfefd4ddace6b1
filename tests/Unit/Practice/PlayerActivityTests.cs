/*
 * Tests the rules by which PlayerActivity judges a player idle or idling too long. Each case is a
 * script of event names separated by spaces, which Replay applies in order to a new
 * PlayerActivity. The theories look at a single property after the last event, so the position of
 * that event matters as much as the number of timeouts.
 */
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class PlayerActivityTests
{
    private static PlayerActivity Replay(string events)
    {
        PlayerActivity activity = new();
        foreach (string name in events.Split(' '))
        {
            // Picks the call for one event without running it yet. An unknown name throws, so a
            // typing error in a script fails the test instead of being skipped.
            Action action = name switch
            {
                "match" => activity.BeginMatch,
                "turn" => activity.BeginTurn,
                "timeout" => () => activity.RecordTimeout(isConnected: true, isGoldAtRisk: true),
                "free-timeout" => () => activity.RecordTimeout(isConnected: true, isGoldAtRisk: false),
                "offline-timeout" => () => activity.RecordTimeout(isConnected: false, isGoldAtRisk: true),
                "move" => activity.RecordMove,
                "present" => activity.RecordPresence,
                "end" => activity.EndMatch,
                _ => throw new ArgumentException(name),
            };
            action();
        }

        return activity;
    }

    [Theory]
    [InlineData("turn timeout turn timeout turn", true)]
    [InlineData("turn timeout turn timeout", false)] // the second turn counts when the next one begins
    [InlineData("turn timeout timeout turn", false)] // two steps of one turn
    [InlineData("turn timeout present turn timeout turn", false)]
    [InlineData("turn timeout offline-timeout turn timeout turn", false)]
    public void A_player_is_idle_after_missing_two_turns_in_a_row(string events, bool isIdle) => Assert.Equal(isIdle, Replay(events).IsIdle);

    /// <summary>
    /// A timeout without Gold at risk does not complete the three matches. In the last row,
    /// presence in the third match breaks the run, so the fourth is not a third in a row.
    /// </summary>
    [Theory]
    [InlineData("match timeout end match timeout end match timeout end", true)]
    [InlineData("match timeout end match timeout end", false)]
    [InlineData("match timeout end match timeout end match free-timeout end", false)]
    [InlineData("match timeout end match timeout end match present move timeout end", false)]
    [InlineData("match timeout end match timeout end match present end match timeout end", false)]
    public void A_player_idles_too_long_after_three_matches_without_a_move(string events, bool isTooLong) =>
        Assert.Equal(isTooLong, Replay(events).HasIdledTooLong);
}
