/*
 * Tests the lobby as guests and logged-in players see it: the game shelf, jackpots, menu entries,
 * notice bar and the way to other screens and back. The fixture builds a fresh lobby with a
 * practice server for each test and leaves it open as a guest. A test usually sets the server's
 * answers first, then logs in, advances simulated time and reads nodes by their path. Answers set
 * after LogIn come too late for the requests made during the login, because LogIn itself advances
 * half a second.
 */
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
    public void Clicking_a_game_or_menu_entry_as_a_guest_opens_the_login(string entry)
    {
        Host.Click(entry);
        Assert.Equal(["login: log"], ShownMessages);
        // Leaves the lobby and compares the count with the one taken before the first visit, so
        // the refused click must leave nothing behind.
        AssertNothingKeepsRunning();
    }

    [Fact]
    public void Guests_see_rising_jackpots()
    {
        Host.Advance(10);
        long shownAmount = AppUtil.ParseThousands(GetText("shelf/fish/jackpot/amount"));
        // After ten seconds the amount may have risen by 350 to 500. The range leaves room for
        // steps that have not yet been shown.
        Assert.InRange(shownAmount, 117_320_110 + 50 * 7, 117_320_110 + 50 * 10);
    }

    [Fact]
    public void The_lobby_shows_the_data_of_the_logged_in_player()
    {
        LogIn(gold: 3_000_000_000);
        Host.Advance(5);
        Assert.Equal("maytrang", GetText("player/name"));
        Assert.Equal("3,000,000,000", GetText("player/gold/amount"));
        Assert.Equal("QUAY : 3", GetText("wheel/plate/text"));
        Assert.False(Host.Find("guest").Active);
        // The display counts up to the server's amount, so the test waits until both are equal.
        Host.AdvanceUntil(() => GetText("shelf/bird/jackpot/amount") == $"{Client.Server.Jackpots["vazazaro", 10000]:N0}", 20);
        Assert.Empty(ShownMessages);
    }

    [Fact]
    public void Logging_in_replaces_the_simulated_jackpots()
    {
        const int HighAmount = 1_000_000_000;
        // A billion is far above the simulated amount of about 117 million, so the size of the
        // shown number tells where it comes from.
        Client.Server.Jackpots.AddToJackpot("rozorez", 10000, HighAmount);
        Host.Engine.Get<Jackpots>().Update("rozorez", 10000, Client.Server.Jackpots["rozorez", 10000]); // the jackpot can arrive before the lobby is informed of the login
        LogIn();
        Assert.InRange(AppUtil.ParseThousands(GetText("shelf/fish/jackpot/amount")), HighAmount, long.MaxValue);
    }

    [Fact]
    public void Setting_a_jackpot_amount_stops_the_counting_animation()
    {
        JackpotText jackpot = Host.Show(JackpotText.MakeCapsule(Box.OnCanvas(600, 400, 300, 50), 30)).Get<JackpotText>("amount");
        Label text = jackpot.Node.Get<Label>();
        jackpot.ShowImmediately(1_000);
        jackpot.Show(9_000_000, startsSoon: true);
        Host.AdvanceUntil(() => text.Text != "1,000");
        // This interrupts the count towards 9,000,000. If the count went on, the next two seconds
        // would change the text or leave the label enlarged.
        jackpot.ShowImmediately(5_000);
        Host.Advance(2);
        Assert.Equal(("5,000", 1), (text.Text, jackpot.Node.Scale.X));
    }

    [Fact]
    public void The_rewards_menu_entry_is_hidden_unless_the_server_offers_rewards()
    {
        int rewards = 0;
        // The handler reads the variable at each request, so changing rewards later changes the
        // server's next answer.
        Client.Server.On("BONUS_BUTTON.SHOW", (session, _) => session.Reply("BONUS_BUTTON.SHOW", reply => reply.WriteByte(rewards)));
        LogIn();
        Host.Advance(0.5);
        Assert.False(Host.Find("entries/Exchange").Active);
        rewards = 1;
        Host.Engine.GetLobby()!.RefreshMenuEntries(); // as after the player has verified their phone
        Host.Advance(0.1);
        Assert.True(Host.Find("entries/Exchange").Active);
    }

    [Fact]
    public void A_jackpot_of_zero_is_shown_as_zero()
    {
        LogIn();
        // The last number is the amount. Zero is a real value here and must not be treated like a
        // missing jackpot, which would be hidden.
        Client.Connection!.Session!.SendEvent("MINIGAME.POT_CHANGED", static message => message.WriteByte(0).WriteByte(1).WriteString("war").WriteByte(1).WriteInt(10000).WriteInt(0));
        Host.Advance(0.1);
        Assert.Equal("0", GetText("shelf/war/jackpot/amount"));
    }

    [Fact]
    public void Jackpots_unknown_to_the_server_are_hidden_after_the_login()
    {
        // The answer names only one jackpot, the one on the fish tile. The bird's is visible
        // before the login and has to disappear because the server does not list it.
        Client.Server.OnPlayerCommand("MINIGAME.GET_POT_ALL", static (session, _) => session.Reply("MINIGAME.GET_POT_ALL", static reply =>
            reply.WriteByte(1).WriteString("rozorez").WriteByte(1).WriteInt(10_000).WriteInt(7_000)));
        Assert.True(Host.Find("shelf/bird/jackpot").Active);
        LogIn();
        Assert.Equal((false, "7,000"), (Host.Find("shelf/bird/jackpot").Active, GetText("shelf/fish/jackpot/amount")));
    }

    [Theory]
    [InlineData("floating/chat")]
    [InlineData("floating/wheel")]
    [InlineData("shelf/fish/jackpot")]
    public void Buttons_and_jackpots_that_appear_after_the_login_fade_in(string path)
    {
        Node node = Host.Find(path);
        Client.LogIn();
        Host.AdvanceUntil(() => node.Active);
        // In the first active frame the node must still be almost transparent. A node that appears
        // at once would have an opacity of 1 here.
        Assert.InRange(node.EffectiveOpacity, 0, 0.2f);
        Host.Advance(0.3);
        Assert.Equal(1, node.EffectiveOpacity);
    }

    [Fact]
    public void Headlines_stay_first_when_other_notices_arrive_later()
    {
        // The delay of 0.3 seconds makes these names arrive after the headline, which is answered
        // at once.
        Client.Server.OnPlayerCommand("HONOUR", (session, _) => Client.Server.Clock.After(0.3, () => session.Reply("HONOUR", static reply => reply.WriteShort(2).WriteString("An").WriteString("Ba"))));
        Client.Server.OnPlayerCommand("UTIL.GET_HEADLINES", static (session, _) => session.Reply("UTIL.GET_HEADLINES", static reply => reply.WriteByte(1).WriteString("Tin")));
        LogIn();
        Host.Advance(0.5);
        // The smallest X is the leftmost item in the bar, whatever the order of the children. The
        // drawer is closed, so its labels are found only with includeHidden.
        Assert.Equal("Tin", Host.Find("notices/line").Children.MinBy(static item => item.X)!.Find("text")!.Get<Label>().Text);
        Assert.Equal(["Tin", "An", "Ba"], Host.Find("drawer/panel/news").FindAll<Label>(includeHidden: true).Select(static notice => notice.Text));
    }

    [Fact]
    public void Adjacent_texts_in_the_notice_bar_differ_right_after_the_login()
    {
        Client.Server.OnPlayerCommand("HONOUR", static (session, _) => session.Reply("HONOUR", static reply => reply.WriteShort(2).WriteString("An").WriteString("Ba")));
        Client.Server.OnPlayerCommand("UTIL.GET_HEADLINES", static (session, _) => session.Reply("UTIL.GET_HEADLINES", static reply => reply.WriteByte(1).WriteString("Tin")));
        LogIn();
        Host.Advance(0.5);
        string[] texts = [.. Host.Find("notices/line").Children.OrderBy(static item => item.X).Select(static item => item.Find("text")!.Get<Label>().Text)];
        // Zipping the list with itself shifted by one gives the neighbours: Tin, An, Ba become the
        // pairs Tin-An and An-Ba.
        Assert.All(texts.Zip(texts.Skip(1)), static pair => Assert.NotEqual(pair.First, pair.Second));
    }

    [Fact]
    public void The_wheel_button_is_visible_after_closing_the_ranking()
    {
        Client.LogIn();
        Host.Advance(0.1);
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
        Host.Click("chart/top/back");
        Host.Advance(1);
        Node wheelButton = Host.Find("floating/wheel");
        // Opacity alone is not enough, because an invisible cover left by the ranking could still
        // catch the clicks.
        Assert.Equal((1, true), (wheelButton.EffectiveOpacity, Host.Engine.Input.IsReachable(wheelButton)));
    }

    [Fact]
    public void Adjacent_texts_in_the_notice_bar_always_differ()
    {
        LogIn();
        // Sixty steps of two seconds watch the bar for two minutes, so texts that are added or
        // reused while it moves are checked too.
        for (int i = 0; i < 60; i++)
        {
            Host.Advance(2);
            string[] texts = [.. Host.Find("notices/line").Children.OrderBy(static item => item.X).Select(static item => item.Find("text")!.Get<Label>().PlainText)];
            Assert.All(texts.Zip(texts.Skip(1)), static pair => Assert.NotEqual(pair.First, pair.Second));
        }
    }

    [Fact]
    public void Opening_a_card_game_shows_its_table_list()
    {
        LogIn();
        Host.Click("shelf/phom");
        Assert.Equal(("TableList", "phom"), (Host.Engine.Scenes.CurrentName, Client.Session.table?.Game.Id));
    }

    [Fact]
    public void Menu_entries_without_a_screen_show_a_coming_soon_message()
    {
        LogIn();
        foreach (string entry in (string[])["entries/Exchange", "entries/GiftCode", "entries/FreeChips", "entries/Transfer", "player/profile", "player/recharge", "player/inbox"])
        {
            // Each entry must show the message itself. After the loop one message remains, which
            // is why the last check skips the first.
            ShownMessages.Clear();
            Host.Click(entry);
            Assert.Equal(["Sắp ra mắt"], ShownMessages);
        }

        Host.Click("entries/Events");
        Host.Click("floating/chat");
        Host.Click("player/settings");
        Assert.Equal(["events", "chat 1", "settings"], ShownMessages.Skip(1));
    }

    [Fact]
    public void Hidden_game_tiles_appear_after_scrolling_or_dragging()
    {
        Assert.False(Host.Engine.Input.IsReachable(Host.Find("shelf/war")));
        // The war tile starts outside the visible part of the shelf. Scrolling to it moves the
        // fish tile out, and dragging to the right brings that one back.
        Host.Engine.Input.TurnWheel(new(800, 500), -9);
        Host.Advance(0.5);
        Assert.True(Host.Engine.Input.IsReachable(Host.Find("shelf/war")));
        Assert.False(Host.Engine.Input.IsReachable(Host.Find("shelf/fish")));

        Host.Drag(new(200, 500), new(1500, 500));
        Host.Advance(1);
        Host.Drag(new(200, 500), new(1500, 500));
        Host.Advance(1);
        Assert.True(Host.Engine.Input.IsReachable(Host.Find("shelf/fish")));
        Assert.Empty(ShownMessages); // dragging does not click a tile
    }

    [Fact]
    public void A_touchpad_scrolls_the_game_tiles_with_many_small_steps()
    {
        // Sixty steps of 0.15 add up to 9, the same distance as one large turn of the wheel. Steps
        // rounded to whole numbers would not move the shelf at all.
        for (int i = 0; i < 60; i++)
        {
            Host.Engine.Input.TurnWheel(new(800, 500), -0.15f);
            Host.RunFrame();
        }

        Host.Advance(0.5);
        Assert.True(Host.Engine.Input.IsReachable(Host.Find("shelf/war")));
    }

    [Fact]
    public void The_lobby_slides_away_for_another_screen_and_returns()
    {
        LogIn();
        ScreenSlideOut lobby = Host.Engine.Scenes.Current!.Get<ScreenSlideOut>();
        bool isNextScreenOpen = false;
        lobby.SlideOut(() => isNextScreenOpen = true);
        // The lobby is already sliding, so this second request has to be dropped without running
        // its action.
        lobby.SlideOut(() => Assert.Fail("Something else is on its way already."));
        Host.Advance(0.6);
        Assert.True(isNextScreenOpen);
        Assert.Null(Host.Engine.Input.FindNodeAt(new(500, 450)));

        // The lobby is already away, so the action runs at once, without an animation. The call
        // still counts as a second screen.
        lobby.SlideOut(() => isNextScreenOpen = false); // the first screen opens another one and then closes
        Assert.False(isNextScreenOpen);
        // One of the two screens is still open, so the lobby must stay away. Only the second
        // SlideBack brings it in again.
        lobby.SlideBack();
        Host.Advance(0.6);
        Assert.Null(Host.Engine.Input.FindNodeAt(new(500, 450)));

        lobby.SlideBack();
        Host.Advance(0.6);
        Host.Click("floating/chat");
        Host.Click("shelf/tlmn");
    }

    [Fact]
    public void Panels_can_hide_the_round_buttons_of_the_lobby()
    {
        LogIn();
        Node panel = Host.Show(new("panel", Box.FillParent));
        Lifetime panelLifetime = new(panel);
        // The lifetime belongs to the panel, which ties the hiding to the panel and not to the
        // lobby.
        Host.Engine.GetLobby()!.HideChatAndWheelButtons(panelLifetime);
        Host.RunFrame();
        Assert.False(Host.Find("floating/chat").Active || Host.Find("floating/wheel").Active);
        panel.Destroy();
    }

    [Fact]
    public void The_lobby_shows_the_known_data_immediately_after_a_return()
    {
        Client.Server.OnPlayerCommand("UTIL.GET_HEADLINES", static (session, _) => session.Reply("UTIL.GET_HEADLINES", static reply => reply.WriteByte(1).WriteString("Tin")));
        Client.Server.OnPlayerCommand("BONUS_BUTTON.SHOW", static (session, _) => session.Reply("BONUS_BUTTON.SHOW", static reply => reply.WriteByte(0)));
        LogIn();
        Client.Session.avatarSprite = "avatars/fox";
        Assert.Equal(("avatars/fox", true, false), ReadLobby());
        GoTo("Elsewhere");
        // Loads the scene directly because GoTo would advance another 0.1 seconds. After a single
        // frame the lobby can show only what was already known.
        Host.Engine.Scenes.Load(SceneNames.Lobby);
        Host.RunFrame();
        Assert.Equal(("avatars/fox", true, false), ReadLobby());
        Host.Advance(0.5);
        // By now new answers have had time to arrive, and they must not change what is shown.
        Assert.Equal(("avatars/fox", true, false), ReadLobby());

        (string, bool, bool) ReadLobby() => (
            Host.Find("player/face/face").Get<Picture>().Name,
            Host.Find("notices").FindAll<Label>().Any(static notice => notice.Text == "Tin"),
            Host.Find("entries/Exchange").Active);
    }

    [Fact]
    public void The_lobby_stays_usable_when_requests_are_refused()
    {
        // Only the login and the profile are answered, so everything else the lobby asks for
        // fails.
        Client.Server.Options.ShouldRefuseCommand = static command => command is not ("LOGIN_EX" or "PLAYER_PROFILE");
        LogIn();
        Host.Advance(1);
        Assert.NotEmpty(ShownMessages);
        ShownMessages.Clear();
        GoTo("Elsewhere");
        GoTo(SceneNames.Lobby);
        Host.Advance(1);
        Assert.Empty(ShownMessages); // the errors are not shown again
        // The drawer, the ranking and a game tile are opened in turn to show that failed requests
        // leave none of them blocked.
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
    public void A_lost_connection_is_reported_once()
    {
        LogIn();
        Client.BreakConnection();
        // Twenty seconds leave room for a repeated report, which would add a second message.
        Host.Advance(20);
        Assert.Equal(["disconnected"], ShownMessages);
    }

    [Fact]
    public void No_animation_continues_after_leaving_the_lobby()
    {
        GoTo("Elsewhere");
        LogIn();
        // The baseline is taken after the login but outside the lobby, so it includes what belongs
        // to the player and stays.
        int itemCount = Host.OwnedObjectAndTweenCount;
        GoTo(SceneNames.Lobby);
        Host.Click("floating/jackpots");
        // The drawer has been opening for only 0.2 seconds, so the lobby is left in the middle of
        // its animation.
        Host.Advance(0.2);
        GoTo("Elsewhere");
        Host.Advance(3);
        Assert.Equal(itemCount, Host.OwnedObjectAndTweenCount);
    }
}
