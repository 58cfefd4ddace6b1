/*
 * Tests the ways from the table back to the table list: at once between matches, by a registration
 * during a match, by removal, and after a refused or missing answer from the server. It builds on
 * Open, Deal and the fields that the match tests of the same class declare. Where the timing of an
 * answer matters, a test replaces the server's handler with one that does nothing and sends the
 * reply or refusal itself later. The scene name tells whether the player has left, and regQuit
 * whether they are registered to leave.
 */
using Korval.Practice;

namespace Korval.Tests.TienLen;

/// <summary>Leaving a table.</summary>
public sealed partial class TienLenMatchTests
{
    [Fact]
    public void A_player_without_enough_Gold_leaves_before_the_next_match()
    {
        Open();
        table.HandleNotEnoughGold();
        // Slot -2 begins the countdown to the next match, by which the player has to be gone.
        script.SetTurn(-2, 5);
        Host.Advance(0.1);
        Assert.Equal("TableList", Scene);
    }

    [Fact]
    public void Leaving_the_table_between_matches_releases_all_its_resources()
    {
        client.LogIn();
        Host.Engine.Scenes.Add("empty", () => new("empty", Box.FillParent));
        Host.Engine.Scenes.Load("empty");
        Host.Advance(1);
        // The baseline is taken in an empty scene after a second, so that whatever the login
        // leaves behind has time to end and is not counted.
        int activeItemsBefore = Host.OwnedObjectAndTweenCount;
        Open();
        Host.Click("back");
        Host.Advance(0.1);
        Assert.Equal(("TableList", 0), (Scene, client.Session.table!.ServerPlacesToEnter));
        Assert.Equal(activeItemsBefore, Host.OwnedObjectAndTweenCount);
        Assert.Null(client.Games.Table);
    }

    [Theory]
    [InlineData("countdown")]
    [InlineData("deal")]
    [InlineData("drag")]
    [InlineData("play")]
    [InlineData("results")]
    public void Closing_the_table_releases_its_resources_in_any_phase_of_a_match(string phase)
    {
        client.LogIn();
        Host.Engine.Scenes.Add("empty", () => new("empty", Box.FillParent));
        Host.Engine.Scenes.Load("empty");
        Host.Advance(1);
        int activeItemsBefore = Host.OwnedObjectAndTweenCount;
        Open();
        // The countdown and deal cases do not wait, so the table closes while they are still
        // running. The other phases begin with the cards already dealt.
        switch (phase)
        {
            case "countdown":
                script.SetTurn(-2, 10);
                break;
            case "deal":
                script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2, 3), new ScriptedCardGroup(1, 1) { Count = 13 });
                break;
            default:
                Deal(1, 2, 3);
                break;
        }

        switch (phase)
        {
            case "drag":
                Host.Drag(TestHost.GetCentre(Hand.Cards[0].Node), TestHost.GetCentre(Hand.Cards[2].Node), release: false);
                script.PlayCards(0, 1); // the played card is shown after the drag has ended
                break;
            case "play":
                script.PlayCards(0, 1);
                // Several moves and an announcement arrive together, so the table closes while
                // some of them are still waiting to be shown.
                script.PlayCards(1, 7, 8, 9);
                script.SetAttribute(1, "quad_pair");
                break;
            case "results":
                script.ShowCards(1, 20, 21);
                script.EndMatch((0, 1, 10), (1, 4, -10));
                break;
        }

        script.RemoveLocalPlayer(2, "");
        Host.Advance(0.1);
        Assert.Equal(("TableList", activeItemsBefore), (Scene, Host.OwnedObjectAndTweenCount));
        // Long enough for a leftover timer or tween to act on the closed table and log an error.
        Host.Advance(12);
        Assert.DoesNotContain(Host.LogLines, line => line.Level >= LogLevel.Error);
    }

    [Fact]
    public void During_a_match_the_back_button_toggles_the_registration_to_leave()
    {
        Open();
        Deal(1, 2, 3);
        Host.Click("back");
        Host.Advance(0.15);
        Host.Click("back"); // the second click of a double click has no effect
        Assert.Equal("Bạn đã đăng ký rời bàn.", Host.Find("notice/tip").Get<Label>("title").Text);
        Host.Advance(1);
        Host.Click("back");
        Assert.Equal("Bạn đã hủy đăng ký rời bàn.", Host.Find("notice/tip").Get<Label>("title").Text);
        Assert.False(table.regQuit);
        // The notice is still visible 1.5 seconds after the cancellation and gone after 2.5.
        Host.Advance(1.5);
        Assert.True(Host.Find("notice").Active);
        Host.Advance(1);
        Assert.False(Host.Find("notice").Active);

        Host.Click("back");
        script.EndMatch((0, 4, -5), (1, 1, 5));
        // The exit follows a pause after the end of the match: a click at 1.5 seconds still
        // cancels it, and without one the player is gone by 2.2 seconds, as the second half shows.
        Host.Advance(1.5);
        Host.Click("back"); // the player can still cancel the registration
        Host.Advance(2);
        Assert.Equal("TLMN", Scene);

        Deal(1, 2, 3);
        Host.Click("back");
        script.EndMatch((0, 4, -5), (1, 1, 5));
        Host.Advance(2.2);
        Assert.Equal("TableList", Scene);
    }

    [Theory]
    [InlineData(false, "TLMN")] // the player cancels the registration
    [InlineData(true, "TableList")] // the player cannot pay the next match and leaves immediately
    public void A_player_without_enough_Gold_cannot_cancel_the_registration_to_leave(bool lacksGold, string scene)
    {
        Open();
        Deal(1, 2, 3);
        if (lacksGold)
        {
            table.HandleNotEnoughGold();
        }

        Host.Click("back");
        Assert.True(table.regQuit);
        // The player has no cards left, but the end of the match has not arrived. The next click
        // cancels the registration of a player with enough Gold; a player without it goes to the
        // table list and stays registered.
        script.PlayCards(0, 1, 2, 3);
        Host.Advance(1);
        Host.Click("back");
        Host.Advance(0.2);
        Assert.Equal((scene, lacksGold), (Scene, table.regQuit));
    }

    /// <summary>
    /// After the last two refusals the player is no longer at the table, so the client goes to the
    /// table list. After the first one it stays, and the table must still accept a new match.
    /// </summary>
    [Theory]
    [InlineData("Bàn đang bận.", "TLMN")]
    [InlineData("NotInRoom", "TableList")]
    [InlineData("Bạn không ở bàn chơi nào.", "TableList")]
    public void A_refused_request_to_leave_keeps_the_table_usable(string refusal, string scene)
    {
        Open();
        int requestCount = 0;
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", (_, _) =>
        {
            requestCount++;
            throw new RefusedException(refusal);
        });
        table.backToTableList();
        // The second call must not send another request while the first is being dealt with.
        table.backToTableList();
        Host.Advance(0.1);
        Assert.Equal((1, scene), (requestCount, Scene));
        if (scene == "TLMN")
        {
            Deal(1, 2, 3);
            Assert.Equal(3, Hand.Cards.Count);
            table.backToTableList(); // sends nothing during a match
            Assert.Equal(1, requestCount);
        }
    }

    [Fact]
    public void A_late_refusal_does_not_cancel_the_registration_to_leave()
    {
        Open();
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => { });
        Host.Click("back");
        Deal(1, 2, 3); // the match begins before the server replies
        Host.Click("back");
        // Refuses the request made before the match. The registration comes from the later click,
        // so it must survive.
        client.Connection!.Session!.Refuse("ENTER_PARENT_PLACE", "Ván đã bắt đầu.");
        Host.Advance(0.1);
        Assert.True(table.regQuit);
    }

    /// <summary>
    /// The request is sent between matches and answered later. What counts is whether a match is
    /// running when the reply arrives, not whether one was running at the click.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_leaving_during_a_match_is_told_that_a_substitute_continues(bool matchBegins)
    {
        Open();
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => { });
        Host.Click("back");
        if (matchBegins)
        {
            Deal(1, 2, 3);
        }

        client.Connection!.Session!.Reply("ENTER_PARENT_PLACE");
        Host.Advance(0.1);
        Assert.Equal(("TableList", matchBegins), (Scene, client.Session.table!.LeavingMessage.Contains("chơi nốt ván này thay bạn", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_player_can_leave_even_if_the_server_does_not_reply()
    {
        Open();
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => { });
        // The request to leave stays unanswered, but if the client asks for the table, this
        // refusal tells it that the player is no longer there.
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => throw new RefusedException("Bạn không ở bàn chơi nào."));
        Host.Click("back");
        Deal(1, 2, 3); // the match begins before the server replies
        // Allows at most 70 simulated seconds. The turn events keep coming, so the missing reply
        // is not part of a general silence.
        for (int i = 0; i < 7 && Scene == "TLMN"; i++)
        {
            script.SetTurn(1, 20);
            Host.Advance(10);
        }

        Assert.Equal("TableList", Scene);
    }

    [Fact]
    public void The_table_list_shows_why_the_player_was_removed_from_a_table()
    {
        Open();
        Deal(1, 2, 3);
        script.RemoveLocalPlayer(-1, "Bạn không thể làm vậy.");
        Assert.Equal("Bạn không thể làm vậy.", client.Panels.ShownTexts[^1]);
        foreach (string reason in (string[])["Bạn đã bị mời ra.", "Bạn không còn ở bàn chơi này."]) // after a pause, the client may request the table before it reads the first message; the server then adds the second, general one
        {
            client.Connection!.Session!.SendEvent("KICK_PLAYER", message => message.WriteByte(2).WriteString(reason));
        }

        Host.RunFrame();
        // The first reason stays, and the later, general one does not replace it. One server place
        // is left to enter here, against none after a normal exit.
        Assert.Equal(("TableList", 1, "Bạn đã bị mời ra."), (Scene, client.Session.table!.ServerPlacesToEnter, client.Session.table.LeavingMessage));
        Assert.Contains(Host.LogLines, static line => line.Level == LogLevel.Info && line.Text.EndsWith("Bạn đã bị mời ra."));
    }

    [Fact]
    public void The_play_button_is_enabled_again_after_the_connection_is_lost()
    {
        Open();
        Deal(1, 2, 3);
        script.EnterState("turn");
        Host.ClickAt(TestHost.GetCentre(Hand.Cards[1].Node));
        client.BreakConnection();
        // The connection is already gone, so no reply can release the button; the client has to do
        // it without one.
        Host.Click("fire");
        Host.Advance(2);
        Assert.True(client.Panels.IsDisconnectPanelShown);
        Assert.True(Host.Find("fire").Get<Button>().AcceptsInput);
    }
}
