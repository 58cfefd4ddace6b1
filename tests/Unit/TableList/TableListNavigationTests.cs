/*
 * Runs the way from the lobby into a game and back with the complete client, including
 * reconnecting, retrying and invitations. Unlike the tests based on TableListFixture, these click
 * through the real lobby and read the player's place from LocationPath in the server's session.
 * Most of them wait with AdvanceUntil for a button or a scene, as the requests take a varying
 * number of frames. Faults are injected through Options.ShouldRefuseCommand and
 * Options.AlterFrame, which must be cleared before the step that is expected to succeed.
 */
using Korval.Common;

namespace Korval.Tests.TableList;

public sealed class TableListNavigationTests
{
    [Fact]
    public void The_player_can_open_the_table_list_and_return_to_the_lobby()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.Games.AddScreenGame(PlaceholderGames.GetCardGame("1"), static () => new("table"));
        client.LogIn();
        client.Host.Advance(2);
        client.Host.Click("shelf/tlmn");
        // Find returns null until the screen exists, and the button becomes usable only when the
        // bets are loaded, so the condition covers both.
        client.Host.AdvanceUntil(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, conditionDescription: "the bets");
        Assert.Equal("Lobby.1.0", client.Connection!.Session!.LocationPath);

        client.Host.Advance(1);
        client.Host.Click("TableList/back");
        client.Host.AdvanceUntil(() => client.Host.Engine.Scenes.CurrentName == "Lobby", conditionDescription: "the lobby");
        client.Host.Advance(1);
        // The scene alone would not show whether the server has let the player out, so the place
        // on the server is checked as well.
        Assert.Equal("Lobby", client.Connection!.Session!.LocationPath);
    }

    /// <summary>
    /// Each command is one step on the way back to the table. The player must reach the same table
    /// on the second click, so a failed step must not erase the memory of the interrupted match.
    /// </summary>
    [Theory]
    [InlineData("ENTER_SIBLING_PLACE")]
    [InlineData("LIST_ZONE_TABLE")]
    [InlineData("GET_TABLE_DATA")]
    [InlineData("ENTER_PLACE")]
    [InlineData("")] // the connection is lost again
    public void A_disconnected_player_can_try_again_if_rejoining_the_match_fails(string refusedCommand)
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(2);
        OpenTableList();
        // With the suggested bet, quick play could find the table by the balance alone. Another
        // bet proves that the client remembers the match.
        client.Host.Click("TableList/bet1"); // not the suggested bet
        string path = WaitForCards();
        ReconnectAfterDisconnect();
        // Set only after the list has been opened again, so that the refusal hits the way back to
        // the table and not the loading of the bets.
        client.Server.Options.ShouldRefuseCommand = command => command == refusedCommand;
        client.Host.Click("TableList/quick");
        if (refusedCommand.Length == 0)
        {
            // No time passes between the click and the break, so rejoining is cut off at its
            // start.
            ReconnectAfterDisconnect();
        }
        else
        {
            client.Host.Advance(2);
            client.Host.PressKey(Key.Escape); // closes the message about the refusal
            client.Host.Advance(0.5);
        }

        client.Server.Options.ShouldRefuseCommand = null;
        client.Host.Click("TableList/quick");
        // Equal paths mean the same game, room and table, and the wait for cards shows that the
        // match is really running again.
        Assert.Equal(path, WaitForCards());

        // The order matters: the panel about the lost connection has to be closed before the
        // login, and the lobby needs time to appear before a game is clicked.
        void ReconnectAfterDisconnect()
        {
            client.BreakConnection();
            client.Host.Advance(1);
            client.Host.Click("disconnected/act");
            client.Host.Advance(1);
            client.LogIn();
            client.Host.Advance(2);
            OpenTableList();
        }

        void OpenTableList()
        {
            client.Host.Click("shelf/phom");
            client.Host.AdvanceUntil(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, conditionDescription: "the bets");
            client.Host.Advance(0.5);
        }

        // Returns the path only after the hand holds cards. While there is no hand, the comparison
        // with null is false and the wait goes on, for up to 60 seconds.
        string WaitForCards()
        {
            client.Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "the table");
            client.Host.AdvanceUntil(() => client.Host.Root.Find("hand")?.Get<CardTable.OwnHand>().Cards.Count > 0, maxSeconds: 60, conditionDescription: "the deal");
            return client.Connection!.Session!.LocationPath;
        }
    }

    [Fact]
    public void Entering_a_game_can_be_retried_after_an_invalid_reply()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(2);
        client.Host.AllowsInvalidFrames = true;
        // The command number fills the first two bytes of a frame, high byte first: bytes 1 and 2
        // give 258. Replies to ENTER_CHILD_PLACE are cut to these two bytes, so their content is
        // missing.
        int enterCommandNumber = client.Server.Commands.GetNumber("ENTER_CHILD_PLACE");
        client.Server.Options.AlterFrame = frame => (frame[0] << 8 | frame[1]) == enterCommandNumber ? frame[..2] : null;
        client.Host.Click("shelf/xito");
        // The button must be active and not merely exist, since it is offered only after loading
        // has failed.
        client.Host.AdvanceUntil(() => client.Host.Root.Find("TableList/again") is { ActiveInTree: true }, conditionDescription: "the retry button");
        client.Server.Options.AlterFrame = null;
        client.Host.Advance(0.5);
        // The message covers the screen, so it has to be closed before the retry button is
        // clicked.
        client.Host.Click("message/act"); // closes the message about the missing reply
        client.Host.Advance(0.5);
        client.Host.Click("TableList/again");
        client.Host.AdvanceUntil(() => client.Host.Find("TableList/quick").Get<Button>().Usable, conditionDescription: "the bets");
    }

    /// <summary>
    /// The client goes to the lobby although the server still has the player in the first game.
    /// Opening xito must then resolve this difference, or the path would not become "Lobby.xito.0".
    /// </summary>
    [Fact]
    public void A_refused_request_to_leave_a_game_does_not_block_other_games()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(2);
        EnterGame("tlmn");

        client.Server.Options.ShouldRefuseCommand = static command => command == "ENTER_PARENT_PLACE";
        client.Host.Click("TableList/back");
        client.Host.AdvanceUntil(() => client.Host.Engine.Scenes.CurrentName == "Lobby", conditionDescription: "the lobby");
        client.Host.Advance(1);
        client.Host.PressKey(Key.Escape); // closes the message about the refusal
        // Cleared before the next game is opened, because the client still has to leave the old
        // one.
        client.Server.Options.ShouldRefuseCommand = null;
        client.Host.Advance(1);
        EnterGame("xito");
        Assert.Equal("Lobby.xito.0", client.Connection!.Session!.LocationPath);

        void EnterGame(string game)
        {
            client.Host.Click("shelf/" + game);
            client.Host.AdvanceUntil(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, conditionDescription: "the bets");
        }
    }

    [Fact]
    public void A_new_invitation_replaces_the_previous_one()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(2);
        client.Host.Click("shelf/tlmn");
        client.Host.AdvanceUntil(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, conditionDescription: "the bets");
        // Bet 1 is 500 and bet 7 is 100,000, so the text shows which invitation the dialog
        // currently holds.
        Invite(1, "500 Gold");
        client.Host.Advance(1);
        Invite(7, "100,000 Gold");
        client.Host.Advance(0.7);
        client.Host.Click("confirm dialog/act");
        client.Host.Advance(1);
        // Neither replacing nor accepting an invitation may block later ones, so a third must
        // appear again.
        Invite(0, "100 Gold");
        client.Host.Advance(1);
        client.Host.Click("confirm dialog/back");
        client.Host.Advance(1);

        client.Host.Engine.Get<IAppPanels>().showError("Bạn được mời ra khỏi bàn.", hasToBeRead: true);
        // The open message has to be read first, so this invitation must not show the dialog.
        client.Session.InvitationReceived.Raise(new("haiau", 0, 17, "", 1));
        client.Host.Advance(0.5);
        Assert.False(client.Host.Find("confirm dialog").Active);
        client.Host.PressKey(Key.Enter);

        client.Host.Engine.Get<IAppPanels>().showConfirmDialog("Thoát?", "Thoát", static () => { });
        Invite(1, "Thoát?"); // the invitation does not replace another question

        void Invite(int level, string expectedText)
        {
            // The room follows from the bet by integer division: levels 0 to 3 give room 0 and
            // levels 4 to 7 give room 1.
            client.Session.InvitationReceived.Raise(new("haiau", level / 4, 17, "", level));
            client.Host.Advance(0.1);
            Assert.Contains(client.Host.Find("confirm dialog").FindAll<Label>(), text => text.PlainText.Contains(expectedText, StringComparison.Ordinal));
        }
    }
}
