/*
 * Tests that a repeated click at the same spot does not spend Gold by accident when the buttons
 * have changed under the pointer. Open sets up a scripted match and server handlers that write
 * each action to the paid list, and HaveTurn passes the turn to the opponent and back. The tests
 * then click at remembered positions, let time pass and compare the list with the actions that
 * should have got through. Timing matters throughout, since the same click is ignored early and
 * accepted later.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.Poker;
using Korval.Games.XiTo;

namespace Korval.Tests.Bets;

/// <summary>What a hand presses without looking, at both tables with rounds of bets.</summary>
public sealed class HabitTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> paid = [];
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Vector2 PlaceOf(string button) => TestHost.MiddleOf(Host.Find(button));
    private Button Call => Host.Find("buttons/call").Get<Button>();

    /// <summary>He has bet 1,000, and another one 3,000.</summary>
    private void Open(string scene)
    {
        client.LogIn();
        (scene == "Poker" ? PokerGame.Add : (Action<Host>)XiToGame.Add)(Host.Engine);
        script = new(client, 0, new(0, "maytrang", 90_000), new(1, "p1", 90_000)) { States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("wait", 0)] };
        script.InMatch(1_000, [new(0, 1_000, 1_000, 8, 21), new(1, 1_000, 1_000, 52, 5)], scene == "Poker" ? [0, 1, 0] : []);
        script.Open(scene);
        client.Session.chipBalance = 90_000;
        foreach (string act in (string[])["CHECK", "CALL", "RAISE", "OPEN"])
        {
            // Each command is recorded in the order of arrival and then answered, so the list
            // shows what reached the server and not what was clicked. It contains checks as well,
            // although they cost nothing.
            client.Server.OnPlayerCommand(act, (session, _) =>
            {
                paid.Add(act);
                session.Reply(act);
            });
        }
    }

    private void HaveTurn(string state)
    {
        // The opponent has the turn for two seconds first, so the player's state begins as a new
        // turn. No time passes after it is entered, which lets the tests look at the buttons in
        // their first moment.
        script.EnterState("wait");
        script.SetTurn(1, 20);
        Host.Advance(2);
        script.SetTurn(0, 20);
        script.EnterState(state);
    }

    [Theory]
    [InlineData("Poker")]
    [InlineData("XiTo")]
    public void The_button_that_opens_the_panel_closes_it_and_no_call_lies_where_the_bet_was_sent(string scene)
    {
        Open(scene);
        script.Raise(1, 3_000, 1_000);
        HaveTurn("callTurn");
        Host.Advance(1);
        Vector2 raise = PlaceOf("buttons/raise");
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        // The second click comes after each of these pauses. At 0.08 and 0.2 seconds it is taken
        // as part of a double press and the panel stays open; at 0.5 and 1 it closes the panel.
        foreach (double pause in (double[])[0.08, 0.2, 0.5, 1])
        {
            Host.ClickAt(raise);
            Assert.True(panel.IsOpen);
            Host.Advance(pause);
            Host.ClickAt(raise);
            Host.Advance(1);
            Assert.Equal(pause < 0.4, panel.IsOpen); // a double press opens it once
            // After the short pauses the panel is still open and has to be closed, or the next
            // round would begin with a click that closes it.
            panel.Close();
            Host.Advance(0.5);
        }

        Host.ClickAt(raise);
        Host.Advance(0.5);
        Assert.Equal("Tố 3K", Host.Find("raise panel/send/label").Get<Label>().Text); // the call comes with it
        Vector2 send = PlaceOf("raise panel/send");
        Host.ClickAt(send);
        HaveTurn("callTurn");
        Host.Advance(1);
        // The next turn has begun and the pointer is where the bet was sent. A single RAISE in the
        // list shows that this click neither raised again nor called.
        Host.ClickAt(send);
        Host.Advance(0.5);
        Assert.Equal(["RAISE"], paid);
    }

    [Theory]
    [InlineData("Poker", "callTurn", "call")]
    [InlineData("XiTo", "lastTurn", "open")]
    public void Whoever_checks_once_more_where_it_costs_something_by_now_pays_nothing(string scene, string state, string act)
    {
        Open(scene);
        HaveTurn("checkTurn");
        Host.Advance(0.5);
        // The position is kept because the later clicks must hit the same spot, whichever button
        // lies there by then.
        Vector2 hand = PlaceOf("buttons/check");
        Host.ClickAt(hand);
        script.Raise(1, 3_000, 1_000);
        HaveTurn(state);
        Button button = Host.Find("buttons/" + act).Get<Button>();
        Assert.Equal(ControlState.Disabled, button.State);
        // The click after 0.6 seconds is still ignored. After one more second, 1.6 in all, the
        // same click is accepted.
        Host.Advance(0.6);
        Host.ClickAt(hand);
        Assert.Equal(["CHECK"], paid);
        Host.Advance(1);
        Host.ClickAt(hand); // he has seen it
        Assert.Equal(["CHECK", act.ToUpperInvariant()], paid);

        HaveTurn(state); // his last act was no check any more
        Assert.NotEqual(ControlState.Disabled, button.State);
    }

    [Fact]
    public void Who_has_moved_away_since_he_checked_can_call_at_once()
    {
        Open("Poker");
        HaveTurn("checkTurn");
        Host.Advance(0.5);
        Host.Click("buttons/check");
        // Moving the pointer off the buttons is the one difference from the test above, and it
        // makes the call button usable at the very start of the turn.
        Host.Engine.Input.Move(new(600, 600));
        script.Raise(1, 3_000, 1_000);
        HaveTurn("callTurn");
        Assert.Equal(ControlState.Normal, Call.State);
        Host.Advance(0.3);
        Host.Click("buttons/call");
        Assert.Equal(["CHECK", "CALL"], paid);
    }
}
