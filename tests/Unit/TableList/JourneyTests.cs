/*
 * Plays the whole client from the login through the lobby to the bets and the cards, with clicks
 * on named controls and a practice server behind it. Each test makes its own client, logs in and
 * lets two seconds pass before it touches the shelf. Since answers take time, Until waits for a
 * state, such as a usable quick button, before the next click. The server's Options refuse
 * commands or alter frames; they have to be set back to null before the step that is meant to
 * succeed. Where the player really is, is read from the path of the server's session.
 */
using Korval.Common;

namespace Korval.Tests.TableList;

public sealed class JourneyTests
{
    [Fact]
    public void The_whole_client_goes_from_the_lobby_to_the_bets_and_back()
    {
        using TestClient client = TestClient.Whole();
        client.Games.AddTable(BlankGames.Of("1"), static () => new("table"));
        client.LogIn();
        client.Host.Advance(2);
        client.Host.Click("shelf/tlmn");
        // Find gives null until the list has been loaded, and the button is usable only once the
        // bets are there; the pattern covers both.
        client.Host.Until(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, what: "the bets");
        Assert.Equal("Lobby.1.0", client.Link!.Session!.Path);

        client.Host.Advance(1);
        client.Host.Click("TableList/back");
        client.Host.Until(() => client.Host.Engine.Scenes.CurrentName == "Lobby", what: "the lobby");
        client.Host.Advance(1);
        Assert.Equal("Lobby", client.Link!.Session!.Path);
    }

    [Theory]
    [InlineData("ENTER_SIBLING_PLACE")]
    [InlineData("LIST_ZONE_TABLE")]
    [InlineData("GET_TABLE_DATA")]
    [InlineData("ENTER_PLACE")]
    [InlineData("")] // the link is cut again
    public void Whose_link_is_cut_at_a_table_is_led_back_to_his_cards_though_the_first_try_fails(string refused)
    {
        using TestClient client = TestClient.Whole();
        client.LogIn();
        client.Host.Advance(2);
        OpenList();
        client.Host.Click("TableList/bet1"); // not the one that is proposed
        // The path names the very table, so the same path at the end means the same cards and not
        // merely the same bet.
        string path = WaitForCards();
        ComeBack();
        client.Server.Options.ShouldRefuse = command => command == refused;
        client.Host.Click("TableList/quick");
        if (refused.Length == 0)
        {
            ComeBack();
        }
        else
        {
            // The message has to be up before the key is pressed, for on the bare list Escape
            // leads back to the lobby.
            client.Host.Advance(2);
            client.Host.PressKey(Key.Escape); // he has read it
            client.Host.Advance(0.5);
        }

        // Lifted before the second try, which alone has to succeed.
        client.Server.Options.ShouldRefuse = null;
        client.Host.Click("TableList/quick");
        Assert.Equal(path, WaitForCards());

        void ComeBack()
        {
            // The order matters: the notice of the cut has to be there to be pressed, and the new
            // login can begin only after it.
            client.Cut();
            client.Host.Advance(1);
            client.Host.Click("disconnected/act");
            client.Host.Advance(1);
            client.LogIn();
            client.Host.Advance(2);
            OpenList();
        }

        void OpenList()
        {
            client.Host.Click("shelf/phom");
            client.Host.Until(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, what: "the bets");
            client.Host.Advance(0.5);
        }

        string WaitForCards()
        {
            // Two waits, because the table opens before the cards are dealt. The deal gets a limit
            // of 60 seconds; a missing hand counts as no cards, since a comparison with null is
            // false.
            client.Host.Until(() => client.Games.Table != null, what: "the table");
            client.Host.Until(() => client.Host.Root.Find("hand")?.Get<CardTable.OwnHand>().Cards.Count > 0, limit: 60, what: "the deal");
            return client.Link!.Session!.Path;
        }
    }

    [Fact]
    public void An_answer_that_is_lost_on_the_way_into_a_game_bars_it_until_the_next_try_alone()
    {
        using TestClient client = TestClient.Whole();
        client.LogIn();
        client.Host.Advance(2);
        client.Host.OddFrames = true;
        int entering = client.Server.Commands.GetNumber("ENTER_CHILD_PLACE");
        // The first two bytes of a frame are the command number, high byte first: 1 and 35 give 1
        // × 256 + 35 = 291. The answer to ENTER_CHILD_PLACE is cut down to them, so it arrives
        // without its content.
        client.Server.Options.AlterFrame = frame => (frame[0] << 8 | frame[1]) == entering ? frame[..2] : null;
        client.Host.Click("shelf/xito");
        client.Host.Until(() => client.Host.Root.Find("TableList/again") is { ActiveInTree: true }, what: "the failure");
        client.Server.Options.AlterFrame = null;
        client.Host.Advance(0.5);
        client.Host.Click("message/act"); // it is told like one that never came
        client.Host.Advance(0.5);
        client.Host.Click("TableList/again");
        client.Host.Until(() => client.Host.Find("TableList/quick").Get<Button>().Usable, what: "the bets");
    }

    [Fact]
    public void A_way_back_that_was_refused_bars_no_other_game()
    {
        using TestClient client = TestClient.Whole();
        client.LogIn();
        client.Host.Advance(2);
        Enter("tlmn");

        // The client shows the lobby although the server has not let him out, so the two disagree
        // about where he is.
        client.Server.Options.ShouldRefuse = static command => command == "ENTER_PARENT_PLACE";
        client.Host.Click("TableList/back");
        client.Host.Until(() => client.Host.Engine.Scenes.CurrentName == "Lobby", what: "the lobby");
        client.Host.Advance(1);
        client.Host.PressKey(Key.Escape); // he has read it
        client.Server.Options.ShouldRefuse = null;
        client.Host.Advance(1);
        Enter("xito");
        // Getting here from Lobby.1.0 means that the places of the first game were left after all
        // before xito was entered.
        Assert.Equal("Lobby.xito.0", client.Link!.Session!.Path);

        void Enter(string game)
        {
            client.Host.Click("shelf/" + game);
            client.Host.Until(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, what: "the bets");
        }
    }

    [Fact]
    public void The_latest_invitation_counts_but_not_for_a_press_that_was_meant_for_the_one_before()
    {
        using TestClient client = TestClient.Whole();
        client.LogIn();
        client.Host.Advance(2);
        client.Host.Click("shelf/tlmn");
        client.Host.Until(() => client.Host.Root.Find("TableList/quick") is { } quick && quick.Get<Button>().Usable, what: "the bets");
        Invite(1, "500 Gold");
        client.Host.Advance(1);
        // Replaces the first invitation in the open dialog; Invite checks that the new bet is
        // shown.
        Invite(7, "100,000 Gold");
        client.Host.Advance(0.7);
        // About 0.8 seconds after the text has changed, a press still counts as meant for the old
        // one and accepts nothing. So the dialog is open for the third invitation, which can be
        // turned down more than a second after it came.
        client.Host.Click("confirm dialog/act");
        client.Host.Advance(1);
        Invite(0, "100 Gold");
        client.Host.Advance(1);
        client.Host.Click("confirm dialog/back");
        client.Host.Advance(1);

        client.Host.Engine.Get<IAppPanels>().showError("Bạn được mời ra khỏi bàn.", hasToBeRead: true);
        client.Session.InvitationReceived.Raise(new("haiau", 0, 17, "", 1));
        client.Host.Advance(0.5);
        // An error that has to be read is open, so this invitation is not shown over it.
        Assert.False(client.Host.Find("confirm dialog").Active);
        client.Host.PressKey(Key.Enter);

        client.Host.Engine.Get<IAppPanels>().showConfirmDialog("Thoát?", "Thoát", static () => { });
        // The text looked for is that of the other question: the invitation must not take its
        // place.
        Invite(1, "Thoát?"); // he is asked something else

        void Invite(int level, string shown)
        {
            // Four bets share a room, so level 7 belongs to room 7 / 4 = 1 and level 1 to room 0.
            client.Session.InvitationReceived.Raise(new("haiau", level / 4, 17, "", level));
            client.Host.Advance(0.1);
            Assert.Contains(client.Host.Find("confirm dialog").FindAll<Label>(), text => text.PlainText.Contains(shown, StringComparison.Ordinal));
        }
    }
}
