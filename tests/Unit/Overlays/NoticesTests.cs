/*
 * Covers the jackpot banner and its sound, the events panel, and the links made from addresses in
 * texts. Jackpots come in either as a NOTIFY_ALL broadcast or directly through
 * IBanners.showNotifyAll, and the tests then look for a node named "banner". Event lists and texts
 * come from the practice server, whose handlers must be set before OpenEvents. Tests that need the
 * lobby or game windows create their own full client instead of using the one from the base class.
 */
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class NoticesTests : OverlayTest
{
    /// <summary>
    /// Waits after opening, so that the list has arrived and FindRow can find its rows.
    /// </summary>
    private void OpenEvents()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Events);
        Host.Advance(0.5);
    }

    /// <summary>
    /// Goes from the label with this title to its parent node, which takes the click. First throws
    /// if no row has the title.
    /// </summary>
    private Node FindRow(string title) => Host.Find("events/rows").FindAll<Label>().First(label => label.Text == title).Node.Parent!;

    [Fact]
    public void A_new_jackpot_replaces_the_previous_jackpot_on_the_banner()
    {
        // The winner's name contains tags on purpose: they must appear on the banner as plain
        // characters.
        Client.Server.Broadcast("NOTIFY_ALL", message => message.WriteByte(0).WriteString("<b>haiau</b>").WriteString("10,000").WriteString("35,208,400").WriteString("Ngọc rồng"));
        Host.Advance(6);
        Assert.Equal("Chúc mừng người chơi <b>haiau</b> nổ hũ game Ngọc rồng", GetText("banner/who"));

        // Comes 6 seconds into the first jackpot. The check 4 seconds later falls 10 seconds after
        // the first one, so the new jackpot must get its full time from its own start.
        Host.Engine.Get<IBanners>().showNotifyAll("havy", "War", "100", "500,000");
        Assert.Equal("mức cược 100 nhận được 500,000 Gold", GetText("banner/what"));
        Host.Advance(4); // the first jackpot alone would have disappeared by now
        Assert.Equal("mức cược 100 nhận được 500,000 Gold", GetText("banner/what"));

        // An empty bet leaves out the part "mức cược ..." instead of showing a gap.
        Host.Engine.Get<IBanners>().showNotifyAll("havy", "Đập trứng", "", "500,000");
        Assert.Equal("nhận được 500,000 Gold", GetText("banner/what"));
        Host.AdvanceUntil(() => Host.Root.Find("banner") == null, maxSeconds: 60, conditionDescription: "the banner to disappear");

        Host.Engine.Get<IBanners>().showNotifyAll("haiau", "War", "100", "500,000");
        Assert.NotNull(Host.Root.Find("banner"));
    }

    /// <summary>
    /// Only the player's own jackpot, here that of "maytrang", plays at full volume. A win sound
    /// that is already playing or a minimised window keeps the jackpot silent.
    /// </summary>
    [Theory]
    [InlineData("havy", 0.3f, false)]
    [InlineData("maytrang", 1, false)]
    [InlineData("havy", 0, true)]
    [InlineData("havy", 0, false, true)]
    public void Jackpots_of_other_players_have_a_quieter_sound(string winner, float expectedVolume, bool isWinSoundPlaying, bool isMinimised = false)
    {
        Host.Engine.IsWindowMinimised = isMinimised;
        SoundPlayer sounds = Host.Engine.Sounds;
        sounds.HasDevice = true;
        Voice? winSound = isWinSoundPlaying ? sounds.Play(null, "win_line_1") : null;
        Host.Engine.Get<IBanners>().showNotifyAll(winner, "War", "100", "500,000");
        // The sum is 0 when no such voice is playing, so the silent cases need no separate check.
        Assert.Equal(expectedVolume, sounds.Mixer.FindPlaying(static voice => voice.Name == "congratulations").Sum(static voice => voice.Gain));
        // Passes with null where no win sound was started; otherwise the jackpot must not have cut
        // it off.
        Assert.NotEqual(true, winSound?.IsStopping);
    }

    [Fact]
    public void Win_sounds_stop_when_the_client_restarts()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Games.OpenWindow("minipoker");
        client.Host.Advance(1);
        SoundPlayer sounds = client.Host.Engine.Sounds;
        sounds.HasDevice = true;
        // One voice belongs to the lobby and one to a game window, as both must end with the
        // restart.
        Voice[] winSounds = [sounds.Play(client.Host.Find("lobby"), "big_win_3"), sounds.Play(client.Host.Find("Windows/minipoker/window"), "taxiu_shake")];
        client.BreakConnection();
        client.Host.Advance(0.4);
        client.Host.Click("disconnected/act");
        client.Host.RunFrame();
        // A voice may still be fading out or may already have ended, and either counts as stopped.
        Assert.All(winSounds, static voice => Assert.True(voice.IsStopping || voice.Done));
    }

    [Fact]
    public void A_banner_over_another_screen_ends_with_the_return_to_the_lobby()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(1);
        client.Host.Click("player/profile");
        client.Host.Advance(1);
        client.Host.Engine.Get<IBanners>().showNotifyAll("havy", "War", "100", "500,000");
        // The banner must not sit below the lobby while the profile covers it, so the next check
        // searches from the root.
        Assert.Null(client.Host.Find("lobby").Find("banner"));
        client.Host.Advance(1);
        Assert.NotNull(client.Host.Root.Find("banner"));
        // The banner is gone about 2 seconds after it appeared, long before it would end by
        // itself, so its end must come from the return to the lobby.
        client.Host.PressKey(Key.Escape);
        client.Host.Advance(1);
        Assert.Null(client.Host.Root.Find("banner"));
    }

    /// <summary>
    /// In the first two rows the same button opens and closes the list. With 7.9 seconds, the
    /// banner's own end falls into the time when the list opens.
    /// </summary>
    [Theory]
    [InlineData(0, "floating/jackpots", "floating/jackpots")]
    [InlineData(7.9, "floating/jackpots", "floating/jackpots")] // shortly before the banner disappears by itself
    [InlineData(0, "entries/TopPlayers", "chart/top/back")]
    public void Lists_with_tabs_at_the_top_hide_the_banner(double shownSeconds, string openButton, string closeButton)
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(1);
        Assert.True(TryShowBanner());
        client.Host.Advance(shownSeconds);
        client.Host.Click(openButton);
        client.Host.Advance(1.5);
        Assert.Null(client.Host.Root.Find("banner"));
        // While the list is open, a new jackpot must not bring the banner back either.
        Assert.False(TryShowBanner());
        client.Host.Click(closeButton);
        client.Host.Advance(1.5);
        Assert.True(TryShowBanner());

        // Also returns true for a banner that was there before, so the result only means something
        // once the old one is known to be gone.
        bool TryShowBanner()
        {
            client.Host.Engine.Get<IBanners>().showNotifyAll("havy", "War", "100", "500,000");
            return client.Host.Root.Find("banner") != null;
        }
    }

    [Fact]
    public void No_banner_appears_over_an_open_web_page()
    {
        Host.Engine.Get<IWebPages>().openWebview("https://korval.example/verify");
        Host.Engine.Get<IBanners>().showNotifyAll("havy", "War", "100", "500,000");
        Assert.Null(Host.Root.Find("banner"));

        // Changes the account behind the client's back while the page is open. Closing the page
        // must fetch it again: the stale 50 becomes the previous balance and the account's gold
        // the current one.
        Client.Account!.Phone = "0912345678";
        (Client.Session.previousChipBalance, Client.Session.chipBalance) = (Client.Account.Gold, 50);
        Host.Engine.Get<IWebPages>().closeWebview();
        Host.Advance(0.5);
        Assert.Equal("0912345678", Client.Session.phoneNumber);
        Assert.Equal((50, Client.Account.Gold), (Client.Session.previousChipBalance, Client.Session.chipBalance)); // the balance on the screen counts up from the previous amount
        Host.Engine.Get<IBanners>().showNotifyAll("havy", "War", "100", "500,000");
        Assert.NotNull(Host.Root.Find("banner"));
    }

    [Fact]
    public void A_slow_reply_does_not_replace_the_text_of_the_selected_portal_event()
    {
        // Echoes the requested id and puts it into the text, so that the test can tell which event
        // a late reply belongs to.
        Client.Server.OnPlayerCommand("EVENT.DETAIL", (session, request) =>
        {
            int id = request.ReadInt();
            Client.Server.Clock.After(0.8, () => session.Reply("EVENT.DETAIL", reply => reply.WriteInt(id).WriteString("").WriteString("").WriteString($"Text {id}")));
        });
        OpenEvents();
        // The selection goes away and back before any of these replies arrive. Three replies are
        // then on their way after the one from opening, and only the text of event 2 may end up on
        // the panel.
        Host.Click(FindRow("Nổ hũ mỗi ngày"));
        Host.Click(FindRow("Vòng quay may mắn"));
        Host.Click(FindRow("Nổ hũ mỗi ngày"));
        Host.Advance(0.4); // the text of the first event arrives, which was selected when the panel opened
        Assert.Equal("", GetText("events/scroll/text"));
        Host.Advance(2);
        Assert.Equal(("Nổ hũ mỗi ngày", "Text 2"), (GetText("events/head/title"), GetText("events/scroll/text")));
        Host.Click(FindRow("Nổ hũ mỗi ngày"));
        Assert.Equal("Text 2", GetText("events/scroll/text")); // the selected event is not loaded again
    }

    [Fact]
    public void The_events_panel_opens_only_valid_web_links()
    {
        // Two of the three events share the id 5, and only two rows are expected. The addresses
        // are a script, an empty one and one without a scheme.
        Client.Server.OnPlayerCommand("EVENT.LIST", static (session, _) => session.Reply("EVENT.LIST", reply => reply.WriteByte(3)
            .WriteInt(5).WriteString("Một").WriteString("").WriteString("javascript:alert(1)")
            .WriteInt(5).WriteString("Hai").WriteString("").WriteString("")
            .WriteInt(6).WriteString("Ba").WriteString("").WriteString("www.korval.example/ba")));
        OpenEvents();
        Assert.Equal(2, Host.Find("events/rows").FindAll<Button>().Count());
        // The event selected at the start has no usable web address, so the link button stays
        // hidden.
        Assert.False(Host.Find("events/link").Active);
        Host.Click(FindRow("Ba"));
        Host.Click("events/link");
        Assert.Equal("https://www.korval.example/ba", Host.Engine.Get<Browser>().LastOpenedAddress);

        Host.Click("events/close");
        Host.Advance(0.5);
        Assert.False(Host.Find("events").Active);
    }

    [Fact]
    public void The_events_panel_can_be_closed_after_a_refused_request()
    {
        RecordRequests("EVENT.LIST", static _ => "", refusal: "Đang bận.");
        OpenEvents();
        // After the refusal, neither the note for an empty list nor the ring may stay visible.
        Assert.Equal((false, 0f), (Host.Find("events/empty").Active, Host.Find("events/ring").Alpha));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("events").Active);
    }

    /// <summary>
    /// A final full stop and a following tag are not part of the address. There is no link when a
    /// letter stands directly before "http" or when the scheme is in capitals.
    /// </summary>
    [Theory]
    [InlineData("Xem https://korval.example/a?b=1.", "https://korval.example/a?b=1")]
    [InlineData("www.korval.example và nữa", "www.korval.example")]
    [InlineData("<b>http://korval.example</b>", "http://korval.example")]
    [InlineData("xhttp://korval.example", null)]
    [InlineData("HTTP://korval.example", null)]
    public void Web_addresses_in_a_text_become_links(string text, string? address)
    {
        string linkedText = LinkedText.AddLinkTags(text);
        // Without an address the text must come back unchanged.
        Assert.Equal(address != null, linkedText != text);
        Assert.Contains(address == null ? text : $"<link={address}><i>{address}</i></link>", linkedText);
    }
}
