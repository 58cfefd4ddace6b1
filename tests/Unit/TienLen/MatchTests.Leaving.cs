/*
 * Checks how a player gets away from a Tiến Lên table: by the back button, for lack of Gold, by
 * being removed, or with the link cut. The tests open the table, bring it into a phase through the
 * script, which speaks for the server, and then read the name of the current scene: TLMN while he
 * stays, TableList once he has left. Outside a match leaving asks the server with
 * ENTER_PARENT_PLACE, but during one the back button only switches regQuit, which takes effect
 * after the match. Time moves only through Host, so the order of calls and the lengths of Advance
 * are part of what is tested.
 */
using Korval.Practice;

namespace Korval.Tests.TienLen;

/// <summary>The ways out of a match.</summary>
public sealed partial class MatchTests
{
    [Fact]
    public void Whoever_lacks_Gold_or_has_signed_up_leaves_when_the_next_match_is_announced()
    {
        Open();
        table.HandleNotEnoughGold();
        // A turn for slot -2 belongs to nobody: it starts the countdown to the next match. It has
        // 5 seconds here, but the player is gone after 0.1, so he doesn't wait for its end.
        script.SetTurn(-2, 5);
        Host.Advance(0.1);
        Assert.Equal("TableList", Scene);
    }

    [Fact]
    public void Outside_a_match_one_press_leaves_and_nothing_stays_behind()
    {
        client.LogIn();
        Host.Engine.Scenes.Add("empty", () => new("empty", Box.FillParent));
        Host.Engine.Scenes.Load("empty");
        Host.Advance(1);
        // Counted in an empty scene after the login, so that what the client holds by itself is
        // not blamed on the table. The count after leaving must equal it exactly.
        int held = Host.StillHeld;
        Open();
        Host.Click("back");
        Host.Advance(0.1);
        // PlacesToEnter is 0 after leaving by choice. A player removed by the server gets 1, as
        // the test of the removed player shows.
        Assert.Equal(("TableList", 0), (Scene, client.Session.table!.PlacesToEnter));
        Assert.Equal(held, Host.StillHeld);
        Assert.Null(client.Games.Table);
    }

    [Theory]
    [InlineData("countdown")]
    [InlineData("deal")]
    [InlineData("drag")]
    [InlineData("play")]
    [InlineData("results")]
    public void Whenever_a_table_ends_nothing_of_it_goes_on(string phase)
    {
        client.LogIn();
        Host.Engine.Scenes.Add("empty", () => new("empty", Box.FillParent));
        Host.Engine.Scenes.Load("empty");
        Host.Advance(1);
        int held = Host.StillHeld;
        Open();
        switch (phase)
        {
            case "countdown":
                script.SetTurn(-2, 10);
                break;
            case "deal":
                // No time passes between this start and the kick below, so the table ends while
                // the cards are still on their way.
                script.Start(new Held(0, 1, 1, 2, 3), new Held(1, 1) { Count = 13 });
                break;
            default:
                Deal(1, 2, 3);
                break;
        }

        switch (phase)
        {
            case "drag":
                // The pointer stays down, so the table goes away under an unfinished drag with a
                // move still waiting for it.
                Host.Drag(TestHost.MiddleOf(Hand.Cards[0].Node), TestHost.MiddleOf(Hand.Cards[2].Node), release: false);
                script.Move(0, 1); // waits for the end of the drag
                break;
            case "play":
                script.Move(0, 1);
                script.Move(1, 7, 8, 9);
                script.Attribute(1, "quad_pair");
                break;
            case "results":
                script.Show(1, 20, 21);
                script.GameOver((0, 1, 10), (1, 4, -10));
                break;
        }

        // A 2 here takes the player from the table. The empty text covers a removal without a
        // reason.
        script.Kick(2, "");
        Host.Advance(0.1);
        Assert.Equal(("TableList", held), (Scene, Host.StillHeld));
        // Gives timers and animations that outlived the table time to run. One that touches a
        // destroyed node would show up as an error line.
        Host.Advance(12);
        Assert.DoesNotContain(Host.Lines, line => line.Level >= LogLevel.Error);
    }

    [Fact]
    public void In_a_match_a_player_signs_up_to_leave_and_can_think_better_of_it()
    {
        Open();
        Deal(1, 2, 3);
        Host.Click("back");
        Host.Advance(0.15);
        Host.Click("back"); // a double press says it once
        Assert.Equal("Bạn đã đăng ký rời bàn.", Host.Find("notice/tip").Get<Label>("title").Text);
        Host.Advance(1);
        Host.Click("back");
        Assert.Equal("Bạn đã hủy đăng ký rời bàn.", Host.Find("notice/tip").Get<Label>("title").Text);
        Assert.False(table.regQuit);
        // The tip still stands 1.5 seconds after the last press and is gone after 2.5.
        Host.Advance(1.5);
        Assert.True(Host.Find("notice").Active);
        Host.Advance(1);
        Assert.False(Host.Find("notice").Active);

        Host.Click("back");
        script.GameOver((0, 4, -5), (1, 1, 5));
        // The wish to leave is carried out between 1.5 and 2.2 seconds after the end of a match. A
        // press at 1.5 still withdraws it, and the scene is unchanged at 3.5. In the second round
        // nobody withdraws it, and at 2.2 he is gone.
        Host.Advance(1.5);
        Host.Click("back"); // still in time
        Host.Advance(2);
        Assert.Equal("TLMN", Scene);

        Deal(1, 2, 3);
        Host.Click("back");
        script.GameOver((0, 4, -5), (1, 1, 5));
        Host.Advance(2.2);
        Assert.Equal("TableList", Scene);
    }

    [Theory]
    [InlineData(false, "TLMN")] // he thinks better of it
    [InlineData(true, "TableList")] // he has to go, and has nothing more to wait for
    public void Who_has_played_his_last_card_takes_back_only_what_he_has_said_himself(bool lacksGold, string scene)
    {
        Open();
        Deal(1, 2, 3);
        if (lacksGold)
        {
            table.HandleNotEnoughGold();
        }

        Host.Click("back");
        Assert.True(table.regQuit);
        // All three cards go at once, so his hand is empty while the match, without a GameOver,
        // still runs for the others. The next press on back then either clears regQuit or, if he
        // lacks Gold, leaves it set and takes him out immediately.
        script.Move(0, 1, 2, 3);
        Host.Advance(1);
        Host.Click("back");
        Host.Advance(0.2);
        Assert.Equal((scene, lacksGold), (Scene, table.regQuit));
    }

    [Theory]
    [InlineData("Bàn đang bận.", "TLMN")]
    [InlineData("NotInRoom", "TableList")]
    [InlineData("Bạn không ở bàn chơi nào.", "TableList")]
    public void A_refused_leave_keeps_the_table_alive(string reason, string scene)
    {
        Open();
        int asked = 0;
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", (_, _) =>
        {
            asked++;
            throw new RefusedException(reason);
        });
        // The second call must not send a second request, hence the count of 1. A table that is
        // merely busy keeps the player, while the two reasons that say he is at no table send him
        // to the list.
        table.backToTableList();
        table.backToTableList();
        Host.Advance(0.1);
        Assert.Equal((1, scene), (asked, Scene));
        if (scene == "TLMN")
        {
            Deal(1, 2, 3);
            Assert.Equal(3, Hand.Cards.Count);
            // During a match this call sends nothing, so the count stays at 1.
            table.backToTableList(); // bound by the match
            Assert.Equal(1, asked);
        }
    }

    [Fact]
    public void Whoever_signs_up_to_leave_stays_so_though_he_has_just_been_kept()
    {
        Open();
        // An empty handler leaves the request open, so the test itself decides when the answer
        // comes.
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => { });
        Host.Click("back");
        Deal(1, 2, 3); // it came first
        Host.Click("back");
        // This refusal answers the press made before the deal. It must not undo the sign-up made
        // by the second press, which is a wish of its own.
        client.Link!.Session!.Refuse("ENTER_PARENT_PLACE", "Ván đã bắt đầu.");
        Host.Advance(0.1);
        Assert.True(table.regQuit);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_leaves_as_a_match_begins_hears_that_it_is_played_for_him(bool begins)
    {
        Open();
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => { });
        Host.Click("back");
        if (begins)
        {
            Deal(1, 2, 3);
        }

        // The answer is held back until here so that the deal can come between request and answer.
        // Only then does the leaving message say that the match is played on for him.
        client.Link!.Session!.Reply("ENTER_PARENT_PLACE");
        Host.Advance(0.1);
        Assert.Equal(("TableList", begins), (Scene, client.Session.table!.LeavingMessage.Contains("chơi nốt ván này thay bạn", StringComparison.Ordinal)));
    }

    [Fact]
    public void Whoever_leaves_without_an_answer_is_not_bound_to_a_table_that_he_has_left()
    {
        Open();
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => { });
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => throw new RefusedException("Bạn không ở bàn chơi nào."));
        Host.Click("back");
        Deal(1, 2, 3); // it was under way
        // Each turn of 20 seconds is renewed after 10, so none runs out and the table keeps
        // hearing from the server. The player must be out within 70 seconds, though his request to
        // leave is never answered.
        for (int i = 0; i < 7 && Scene == "TLMN"; i++)
        {
            script.SetTurn(1, 20);
            Host.Advance(10);
        }

        Assert.Equal("TableList", Scene);
    }

    [Fact]
    public void A_removed_player_goes_with_the_servers_word()
    {
        Open();
        Deal(1, 2, 3);
        // With -1 the words appear in a panel at once. With 2, as below, they go along to the
        // table list as LeavingMessage, and of two such notes the first one counts.
        script.Kick(-1, "Bạn không thể làm vậy.");
        Assert.Equal("Bạn không thể làm vậy.", client.Panels.Said[^1]);
        foreach (string word in (string[])["Bạn đã bị mời ra.", "Bạn không còn ở bàn chơi này."]) // who wakes up has asked before he hears why
        {
            client.Link!.Session!.Push("KICK_PLAYER", note => note.WriteByte(2).WriteString(word));
        }

        Host.Frame();
        Assert.Equal(("TableList", 1, "Bạn đã bị mời ra."), (Scene, client.Session.table!.PlacesToEnter, client.Session.table.LeavingMessage));
    }

    [Fact]
    public void A_cut_link_in_the_middle_of_a_move_breaks_nothing()
    {
        Open();
        Deal(1, 2, 3);
        script.EnterState("turn");
        Host.ClickAt(TestHost.MiddleOf(Hand.Cards[1].Node));
        client.Cut();
        Host.Click("fire");
        Host.Advance(2);
        Assert.True(client.Panels.Disconnected);
        // The move sent into the dead link gets no answer, yet the button must not stay locked
        // waiting for one.
        Assert.True(Host.Find("fire").Get<Button>().AcceptsInput);
    }
}
