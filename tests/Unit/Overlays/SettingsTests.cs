/*
 * Drives the settings panel through simulated clicks and checks the stored preferences, the muted
 * sound channels and the screens that follow. Open shows the panel on the host inherited from
 * OverlayTest and lets 0.4 seconds pass, so that the next click meets an open panel. The logout
 * test builds a whole client with its own server instead, because it needs a real login on both
 * sides.
 */
using Korval.Boot.Overlays;
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class SettingsTests : OverlayTest
{
    private void Open()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Settings);
        Host.Advance(0.4);
    }

    [Fact]
    public void Switches_work_at_once_and_are_remembered()
    {
        Open();
        Host.Click("settings panel/sound/switch");
        // Music is pressed on its row and the other two on the switch itself; both places must
        // work.
        Host.Click("settings panel/music");
        Host.Click("settings panel/invitations/switch");
        Host.Advance(0.2);
        Assert.Equal((1, 1, 1), (Host.Engine.Preferences.GetNumber("mute"), Host.Engine.Preferences.GetNumber("mute_bg"), Host.Engine.Preferences.GetNumber("invite")));
        Assert.True(Host.Engine.Sounds.IsMuted(SoundChannel.Effects) && Host.Engine.Sounds.IsMuted(SoundChannel.Music));
        Assert.Equal("icons/sound-off", Host.Find("settings panel/sound/icon").Get<Picture>().Name);

        // Only music is switched on again, so the two channels must differ after the restart,
        // which shows that each state is restored from its own preference.
        Host.Click("settings panel/music/switch");
        OverlayScreens.Add(Host.Engine); // as at the next start
        Assert.Equal((true, false), (Host.Engine.Sounds.IsMuted(SoundChannel.Interface), Host.Engine.Sounds.IsMuted(SoundChannel.Music)));
    }

    [Fact]
    public void Without_sounds_a_tune_goes_on_but_no_new_one_is_heard()
    {
        SoundManager sounds = Host.Engine.Get<SoundManager>();
        bool IsHeard() => !Host.Engine.Sounds.IsMuted(SoundChannel.Music);
        sounds.PlayBackgroundSound("background");
        // The running tune stays audible; the mute takes effect with the next PlayBackgroundSound
        // call.
        sounds.isEnableMusic = false;
        Assert.True(IsHeard());
        sounds.PlayBackgroundSound("background_1");
        Assert.False(IsHeard());
        sounds.isEnableMusic = true;
        Assert.True(IsHeard());
        sounds.isEnableMusic = false;
        sounds.PlayBackgroundSound("background");
        // This makes the music audible although isEnableMusic is still false.
        sounds.isEnableBGM = true;
        Assert.True(IsHeard());
    }

    [Fact]
    public void The_panel_sounds_the_same_however_it_is_closed()
    {
        List<string> heard = [];
        // Two openings and two closings give two entries, so a closing makes one sound and Open
        // adds none.
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        Open();
        Host.ClickAt(new(300, 300));
        Host.Advance(0.4);
        Assert.False(Host.Find("settings panel").Active);
        Open();
        Host.Click("settings panel/reply");
        Assert.Equal(["sl7_click", "sl7_click"], heard);
    }

    [Fact]
    public void Feedback_can_be_given_anywhere_and_only_the_lobby_has_a_way_out()
    {
        Open();
        Assert.False(Host.Find("settings panel/logout").Active);
        Host.Click("settings panel/reply");
        Host.Advance(0.4);
        Assert.Equal("ADMIN", Text("report panel/recipient"));
    }

    [Fact]
    public void Logging_out_leads_to_the_gate_without_a_complaint_and_in_again()
    {
        using TestClient client = TestClient.Whole();
        client.LogIn();
        client.Host.Advance(1);
        Assert.Equal("background", client.Host.Engine.Sounds.MusicName);
        client.Host.Click("top/settings");
        client.Host.Advance(0.4);
        client.Host.Click("settings panel/logout");
        client.Host.Advance(0.2);
        Assert.Equal("", client.Host.Engine.Sounds.MusicName);
        Assert.False(client.Session.loggedIn);
        // The server must have let go of the account too, not only the client.
        Assert.DoesNotContain(client.Server.Sessions, static session => session.Account != null);
        Assert.Equal("haiau", client.LogIn("haiau").Name);
    }
}
