/*
 * Plays betting turns at a scripted card table and checks which commands reach the server when a
 * player clicks too often or too late. OpenTable must run first, because it creates the script and
 * registers handlers that record the commands in sentActions. StartOwnTurn then leads the table to
 * a new turn of the local player. The tests remember the centre of a button and click that point
 * again after the buttons have changed, as a hand that has not moved would do.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.Poker;
using Korval.Games.XiTo;

namespace Korval.Tests.Bets;

/// <summary>Tests that accidental clicks in Xì Tố and Poker cost no Gold.</summary>
public sealed class AccidentalClickTests : IDisposable
{
    private readonly TestClient client = new();
    /// <summary>
    /// Holds the commands in the order in which they reached the server, so a click that the client
    /// ignores leaves no entry.
    /// </summary>
    private readonly List<string> sentActions = [];
    /// <summary>
    /// Stays null until OpenTable has run, so StartOwnTurn cannot be called before it.
    /// </summary>
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Vector2 CentreOf(string button) => TestHost.GetCentre(Host.Find(button));
    private Button CallButton => Host.Find("buttons/call").Get<Button>();

    /// <summary>Opens a table in the middle of a match. The local player has bet 1,000.</summary>
    private void OpenTable(string scene)
    {
        client.LogIn();
        (scene == "Poker" ? PokerGame.Add : (Action<Host>)XiToGame.Add)(Host.Engine);
        script = new(client, 0, new(0, "maytrang", 90_000), new(1, "p1", 90_000)) { States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("wait", 0)] };
        script.PrepareRunningBettingMatch(1_000, [new(0, 1_000, 1_000, 8, 21), new(1, 1_000, 1_000, 52, 5)], scene == "Poker" ? [0, 1, 0] : []);
        script.OpenTable(scene);
        client.Session.chipBalance = 90_000;
        // The loop variable is new in each pass, so each handler records and answers its own
        // command.
        foreach (string action in (string[])["CHECK", "CALL", "RAISE", "OPEN"])
        {
            client.Server.OnPlayerCommand(action, (session, _) =>
            {
                sentActions.Add(action);
                session.Reply(action);
            });
        }
    }

    /// <summary>
    /// Passes through the opponent's turn first, so that the local player's turn really begins
    /// anew. No time passes after the state is entered: the caller sees the buttons at the very
    /// start of the turn.
    /// </summary>
    private void StartOwnTurn(string state)
    {
        script.EnterState("wait");
        script.SetTurn(1, 20);
        Host.Advance(2);
        script.SetTurn(0, 20);
        script.EnterState(state);
    }

    [Theory]
    [InlineData("Poker")]
    [InlineData("XiTo")]
    public void Repeated_clicks_on_the_raise_panel_send_only_one_bet(string scene)
    {
        OpenTable(scene);
        script.SendRaise(1, 3_000, 1_000);
        StartOwnTurn("callTurn");
        Host.Advance(1);
        Vector2 raiseButtonCentre = CentreOf("buttons/raise");
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        // The second click is ignored after 0.08 and 0.2 seconds but closes the panel after 0.5
        // and 1, so the limit must lie between 0.2 and 0.5.
        foreach (double pause in (double[])[0.08, 0.2, 0.5, 1])
        {
            Host.ClickAt(raiseButtonCentre);
            Assert.True(panel.IsOpen);
            Host.Advance(pause);
            Host.ClickAt(raiseButtonCentre);
            Host.Advance(1);
            Assert.Equal(pause < 0.4, panel.IsOpen); // a double click only opens the panel
            // Each pass has to begin with a closed panel, or its first click would not open it.
            panel.Close();
            Host.Advance(0.5);
        }

        Host.ClickAt(raiseButtonCentre);
        Host.Advance(0.5);
        Assert.Equal("Tố 3K", Host.Find("raise panel/send/label").Get<Label>().Text); // the amount on the button includes the Gold for the call
        Vector2 sendButtonCentre = CentreOf("raise panel/send");
        Host.ClickAt(sendButtonCentre);
        StartOwnTurn("callTurn");
        Host.Advance(1);
        // In the new turn the panel is closed, so a click where its send button was must not bet
        // again. The single RAISE also shows that the clicks in the loop sent nothing.
        Host.ClickAt(sendButtonCentre);
        Host.Advance(0.5);
        Assert.Equal(["RAISE"], sentActions);
    }

    [Theory]
    [InlineData("Poker", "callTurn", "call")]
    [InlineData("XiTo", "lastTurn", "open")]
    public void A_second_click_on_the_check_button_does_not_become_a_call(string scene, string state, string action)
    {
        OpenTable(scene);
        StartOwnTurn("checkTurn");
        Host.Advance(0.5);
        Vector2 checkButtonCentre = CentreOf("buttons/check");
        Host.ClickAt(checkButtonCentre);
        script.SendRaise(1, 3_000, 1_000);
        StartOwnTurn(state);
        Button button = Host.Find("buttons/" + action).Get<Button>();
        // Two seconds have passed since the check, yet the button is still disabled: the delay
        // counts from the start of the new turn. It still holds after 0.6 seconds and is over
        // after 1.6.
        Assert.Equal(ControlState.Disabled, button.State);
        Host.Advance(0.6);
        Host.ClickAt(checkButtonCentre);
        Assert.Equal(["CHECK"], sentActions);
        Host.Advance(1);
        Host.ClickAt(checkButtonCentre); // after this time the player has noticed the new button
        Assert.Equal(["CHECK", action.ToUpperInvariant()], sentActions);

        StartOwnTurn(state); // the last action was not a check this time
        Assert.NotEqual(ControlState.Disabled, button.State);
    }

    [Fact]
    public void Moving_the_pointer_after_a_check_allows_an_immediate_call()
    {
        OpenTable("Poker");
        StartOwnTurn("checkTurn");
        Host.Advance(0.5);
        Host.Click("buttons/check");
        // Moving the pointer away shows that the next click is deliberate, so the delay after a
        // check does not apply and the button is usable at once.
        Host.Engine.Input.Move(new(600, 600));
        script.SendRaise(1, 3_000, 1_000);
        StartOwnTurn("callTurn");
        Assert.Equal(ControlState.Normal, CallButton.State);
        Host.Advance(0.3);
        Host.Click("buttons/call");
        Assert.Equal(["CHECK", "CALL"], sentActions);
    }
}
