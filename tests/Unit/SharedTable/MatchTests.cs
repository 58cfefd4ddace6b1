/*
 * Checks the match logic of a table without a client or a server. A Match is driven through its
 * begin, results and end steps, and holds back changes that move seats while results are unread.
 * TableStates is loaded with two states, then entered, ended and resumed. The test framework
 * creates a new instance of the class for each case, so no phase carries over from one case to
 * another.
 */
using Korval.CardTable;

namespace Korval.Tests.SharedTable;

/// <summary>Tests of the phases of a match and of what the player can do in it.</summary>
public sealed class MatchTests
{
    private static readonly MatchResult[] results = [new(0, 1, 500), new(1, 4, -500)];
    private readonly Match match = new();

    [Theory]
    [InlineData("begin", true, false)]
    [InlineData("begin results", true, true)]
    [InlineData("begin results end", false, true)]
    [InlineData("begin results end remove", false, false)]
    [InlineData("begin end", false, false)] // the match was cancelled
    [InlineData("results", false, true)] // the match began before the player opened the table
    [InlineData("begin results begin", true, false)]
    [InlineData("begin results end load", true, false)]
    public void A_match_goes_through_its_phases(string steps, bool isPlaying, bool hasResults)
    {
        foreach (string step in steps.Split(' '))
        {
            // Any other word, here only "load", loads a match that is already running. After
            // "begin results end" this makes IsPlaying true and clears the results, just as a
            // second "begin" does.
            Action action = step switch
            {
                "begin" => match.Begin,
                "results" => () => match.AddResults(results),
                "end" => match.End,
                "remove" => match.RemoveResults,
                _ => () => match.Load(isRunning: true),
            };
            action();
        }

        Assert.Equal((isPlaying, hasResults), (match.IsPlaying, match.HasResults));
    }

    [Fact]
    public void Seat_changes_wait_in_order_until_the_results_have_been_read()
    {
        List<string> changes = [];
        match.Begin();
        match.AddResults(results);
        // Nothing is waiting yet, so this balance change applies at once. The seat change has to
        // wait for the results, and the later balance change then queues behind it although it
        // moves no seats itself.
        match.ApplySeatChange(movesSeats: false, () => changes.Add("balance"));
        match.ApplySeatChange(movesSeats: true, () => changes.Add("seat"));
        match.ApplySeatChange(movesSeats: false, () => changes.Add("later balance"));
        Assert.Equal(["balance"], changes);
        match.MarkResultsAsRead();
        Assert.Equal(["balance", "seat", "later balance"], changes);
    }

    /// <summary>The server sends a state only when it changes, and possibly just before the turn to which it belongs.</summary>
    [Theory]
    [InlineData(true, false, "turn", true)]
    [InlineData(false, false, "turn", false)] // the state has just been shown
    [InlineData(false, true, "waitStart", true)]
    public void The_last_state_applies_again_on_the_next_turn(bool isOwnTurn, bool hasActed, string stateBeforeTurn, bool isShownAgain)
    {
        TableStates states = new();
        states.Load(new()
        {
            States = new() { [0] = new(0, "waitStart", 1), [2] = new(2, "turn", 0) },
            FirstStateId = 0,
            MySlot = 0,
            IsPlaying = true,
            Players = [],
            Turn = default,
            CurrentStateId = 2,
        });
        states.Enter(2, isOwnTurn);
        // Ending the state falls back to FirstStateId, so "waitStart" is current until Resume
        // returns to "turn".
        if (hasActed)
        {
            states.End();
        }

        Assert.Equal(stateBeforeTurn, states.Current!.name);
        // Tuple elements are evaluated from left to right, so Resume runs before the name is read.
        Assert.Equal((isShownAgain, "turn"), (states.Resume(), states.Current!.name));
    }
}
