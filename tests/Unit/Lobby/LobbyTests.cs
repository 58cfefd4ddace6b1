using Korval.Common;
using Korval.Lobby;

namespace Korval.Tests.Lobby;

public sealed class LobbyTests : LobbyFixture
{
    [Theory]
    [InlineData("shelf/tlmn")]
    [InlineData("shelf/fish")]
    [InlineData("entries/Exchange")]
    [InlineData("entries/TopPlayers")]
    [InlineData("guest/inbox")]
    public void A_guest_is_led_to_the_login(string press)
    {
        Host.Click(press);
        Assert.Equal(["login: log"], Said);
        LeavesNothing();
    }

    [Fact]
    public void Jackpots_climb_for_a_guest_too()
    {
        Host.Advance(10);
        long shown = AppUtil.ParseThousands(TextOf("shelf/fish/jackpot/amount"));
        Assert.InRange(shown, 117_320_110 + 50 * 7, 117_320_110 + 50 * 10);
    }

    [Fact]
    public void A_player_finds_his_name_his_Gold_and_the_servers_jackpots()
    {
        LogIn(gold: 3_000_000_000);
        Host.Advance(5);
        Assert.Equal("maytrang", TextOf("player/name"));
        Assert.Equal("3,000,000,000", TextOf("player/gold/amount"));
        Assert.Equal("QUAY : 3", TextOf("wheel/plate/text"));
        Assert.False(Host.Find("guest").Active);
        Host.Until(() => TextOf("shelf/bird/jackpot/amount") == $"{Client.Server.Jackpots["vazazaro", 10000]:N0}", 20);
        Assert.Empty(Said);
    }

    [Fact]
    public void Who_comes_in_is_shown_no_jackpot_that_was_made_up_for_guests()
    {
        const int Far = 1_000_000_000;
        Client.Server.Jackpots.AddToPot("rozorez", 10000, Far);
        Host.Engine.Get<Jackpots>().Update("rozorez", 10000, Client.Server.Jackpots["rozorez", 10000]); // it can come before the lobby hears of the player
        LogIn();
        Assert.InRange(AppUtil.ParseThousands(TextOf("shelf/fish/jackpot/amount")), Far, long.MaxValue);
    }

    [Fact]
    public void A_jackpot_ends_on_the_sum_that_came_last_also_in_the_middle_of_a_climb()
    {
        JackpotText jackpot = Host.Show(GameTile.JackpotCapsule(Box.On(600, 400, 300, 50), 30)).Get<JackpotText>("amount");
        Label text = jackpot.Node.Get<Label>();
        jackpot.Set(1_000);
        jackpot.Show(9_000_000, startsSoon: true);
        Host.Until(() => text.Text != "1,000");
        jackpot.Set(5_000);
        Host.Advance(2);
        Assert.Equal(("5,000", 1), (text.Text, jackpot.Node.Scale.X));
    }

    [Fact]
    public void Rewards_are_offered_to_whom_the_server_has_some_for()
    {
        int rewards = 0;
        Client.Server.On("BONUS_BUTTON.SHOW", (session, _) => session.Reply("BONUS_BUTTON.SHOW", reply => reply.WriteByte(rewards)));
        LogIn();
        Host.Advance(0.5);
        Assert.False(Host.Find("entries/Exchange").Active);
        rewards = 1;
        Host.Engine.GetLobby()!.RefreshMenuEntries(); // as when he has verified his phone
        Host.Advance(0.1);
        Assert.True(Host.Find("entries/Exchange").Active);
    }

    [Fact]
    public void A_jackpot_of_nothing_is_shown_as_such()
    {
        LogIn();
        Client.Link!.Session!.Push("MINIGAME.POT_CHANGED", static note => note.WriteByte(0).WriteByte(1).WriteString("war").WriteByte(1).WriteInt(10000).WriteInt(0));
        Host.Advance(0.1);
        Assert.Equal("0", TextOf("shelf/war/jackpot/amount"));
    }

    [Fact]
    public void An_invented_jackpot_is_for_guests_alone()
    {
        Client.Server.OnPlayerCommand("MINIGAME.GET_POT_ALL", static (session, _) => session.Reply("MINIGAME.GET_POT_ALL", static reply =>
            reply.WriteByte(1).WriteString("rozorez").WriteByte(1).WriteInt(10_000).WriteInt(7_000)));
        Assert.True(Host.Find("shelf/bird/jackpot").Active);
        LogIn();
        Assert.Equal((false, "7,000"), (Host.Find("shelf/bird/jackpot").Active, TextOf("shelf/fish/jackpot/amount")));
    }

    [Fact]
    public void The_headlines_come_first_whenever_the_honours_are_told()
    {
        Client.Server.OnPlayerCommand("HONOUR", (session, _) => Client.Server.Clock.After(0.3, () => session.Reply("HONOUR", static reply => reply.WriteShort(2).WriteString("An").WriteString("Ba"))));
        Client.Server.OnPlayerCommand("UTIL.GET_HEADLINES", static (session, _) => session.Reply("UTIL.GET_HEADLINES", static reply => reply.WriteByte(1).WriteString("Tin")));
        LogIn();
        Host.Advance(0.5);
        Assert.Equal("Tin", Host.Find("notices/line").Children.MinBy(static item => item.X)!.Find("text")!.Get<Label>().Text);
    }

    [Fact]
    public void Notices_that_come_one_after_the_other_stand_side_by_side()
    {
        Client.Server.OnPlayerCommand("HONOUR", static (session, _) => session.Reply("HONOUR", static reply => reply.WriteShort(2).WriteString("An").WriteString("Ba")));
        Client.Server.OnPlayerCommand("UTIL.GET_HEADLINES", static (session, _) => session.Reply("UTIL.GET_HEADLINES", static reply => reply.WriteByte(1).WriteString("Tin")));
        LogIn();
        Host.Advance(0.5);
        string[] strip = [.. Host.Find("notices/line").Children.OrderBy(static item => item.X).Select(static item => item.Find("text")!.Get<Label>().Text)];
        Assert.All(strip.Zip(strip.Skip(1)), static pair => Assert.NotEqual(pair.First, pair.Second));
    }

    [Fact]
    public void The_wheel_that_opens_while_another_screen_shows_is_there_afterwards()
    {
        Client.LogIn();
        Host.Advance(0.1);
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
        Host.Click("chart/top/back");
        Host.Advance(1);
        Assert.True(Host.Find("floating/wheel").ActiveInTree);
    }

    [Fact]
    public void No_notice_follows_itself()
    {
        LogIn();
        for (int i = 0; i < 60; i++)
        {
            Host.Advance(2);
            string[] strip = [.. Host.Find("notices/line").Children.OrderBy(static item => item.X).Select(static item => item.Find("text")!.Get<Label>().PlainText)];
            Assert.All(strip.Zip(strip.Skip(1)), static pair => Assert.NotEqual(pair.First, pair.Second));
        }
    }

    [Fact]
    public void A_card_game_is_entered_by_way_of_its_tables()
    {
        LogIn();
        Host.Click("shelf/phom");
        Assert.Equal(("TableList", "phom"), (Host.Engine.Scenes.CurrentName, Client.Session.table?.Game.Id));
    }

    [Fact]
    public void Doors_without_a_screen_say_that_it_is_to_come()
    {
        LogIn();
        foreach (string entry in (string[])["entries/Exchange", "entries/GiftCode", "entries/FreeChips", "entries/Transfer", "player/profile", "player/recharge", "player/inbox"])
        {
            Said.Clear();
            Host.Click(entry);
            Assert.Equal(["Sắp ra mắt"], Said);
        }

        Host.Click("entries/Events");
        Host.Click("floating/chat");
        Host.Click("player/settings");
        Assert.Equal(["events", "chat 1", "settings"], Said.Skip(1));
    }

    [Fact]
    public void More_games_come_by_the_wheel_and_by_dragging()
    {
        Assert.False(Host.Engine.Input.CanReach(Host.Find("shelf/war")));
        Host.Engine.Input.Wheel(new(800, 500), -9);
        Host.Advance(0.5);
        Assert.True(Host.Engine.Input.CanReach(Host.Find("shelf/war")));
        Assert.False(Host.Engine.Input.CanReach(Host.Find("shelf/fish")));

        Host.Drag(new(200, 500), new(1500, 500));
        Host.Advance(1);
        Host.Drag(new(200, 500), new(1500, 500));
        Host.Advance(1);
        Assert.True(Host.Engine.Input.CanReach(Host.Find("shelf/fish")));
        Assert.Empty(Said); // a drag presses no tile
    }

    [Fact]
    public void It_makes_way_for_a_screen_and_comes_back()
    {
        LogIn();
        ScreenSlideOut lobby = Host.Engine.Scenes.Current!.Get<ScreenSlideOut>();
        bool shown = false;
        lobby.SlideOut(() => shown = true);
        lobby.SlideOut(() => Assert.Fail("Something else is on its way already."));
        Host.Advance(0.6);
        Assert.True(shown);
        Assert.Null(Host.Engine.Input.NodeAt(new(500, 450)));

        lobby.SlideOut(() => shown = false); // that screen leads on to another one, and closes
        Assert.False(shown);
        lobby.SlideBack();
        Host.Advance(0.6);
        Assert.Null(Host.Engine.Input.NodeAt(new(500, 450)));

        lobby.SlideBack();
        Host.Advance(0.6);
        Host.Click("floating/chat");
        Host.Click("shelf/tlmn");
    }

    [Fact]
    public void The_round_buttons_go_while_something_lies_over_them()
    {
        LogIn();
        Node panel = Host.Show(new("panel", Box.FillParent));
        Lifetime open = new(panel);
        Host.Engine.GetLobby()!.HideButtons(open);
        Host.Frame();
        Assert.False(Host.Find("floating/chat").Active || Host.Find("floating/wheel").Active);
        panel.Destroy();
    }

    [Fact]
    public void A_new_avatar_is_seen_at_once_and_stays()
    {
        LogIn();
        Client.Session.avatarSprite = "avatars/fox";
        Assert.Equal("avatars/fox", Host.Find("player/face/face").Get<Picture>().OverrideName);
        GoTo("Elsewhere");
        GoTo(SceneNames.Lobby);
        Host.Advance(0.5);
        Assert.Equal("avatars/fox", Host.Find("player/face/face").Get<Picture>().OverrideName);
    }

    [Fact]
    public void Refusals_and_odd_answers_leave_a_usable_lobby()
    {
        Client.Server.Options.ShouldRefuse = static command => command is not ("LOGIN_EX" or "PLAYER_PROFILE");
        LogIn();
        Host.Advance(1);
        Assert.NotEmpty(Said);
        Said.Clear();
        GoTo("Elsewhere");
        GoTo(SceneNames.Lobby);
        Host.Advance(1);
        Assert.Empty(Said); // he has read it
        Host.Click("floating/jackpots");
        Host.Advance(1);
        Host.Click("drawer/close");
        Host.Advance(1);
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
        Host.Click("chart/top/back");
        Host.Advance(1);
        Host.Click("shelf/tlmn");
    }

    [Fact]
    public void A_cut_link_is_told_once()
    {
        LogIn();
        Client.Cut();
        Host.Advance(20);
        Assert.Equal(["disconnected"], Said);
    }

    [Fact]
    public void Leaving_it_in_the_middle_of_everything_leaves_nothing()
    {
        GoTo("Elsewhere");
        LogIn();
        int held = Host.StillHeld;
        GoTo(SceneNames.Lobby);
        Host.Click("floating/jackpots");
        Host.Advance(0.2);
        GoTo("Elsewhere");
        Host.Advance(3);
        Assert.Equal(held, Host.StillHeld);
    }
}
