/*
 * Exercises the settings panel and the mute switches behind it, down to the saved preferences and
 * the SoundPlayer's channels. Most tests open the panel on the empty screen of the base class,
 * where there is no lobby; logging out needs a full client. SoundManager is also tested directly,
 * because its switches act at different times.
 */
using Korval.Boot.Overlays;
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class SettingsPanelTests : OverlayTest
{
    private void OpenSettings()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Settings);
        Host.Advance(0.4);
    }

    [Fact]
    public void Settings_apply_immediately_and_are_saved()
    {
        OpenSettings();
        Host.Click("settings panel/sound/switch");
        // Clicks the row instead of its switch, as both must work.
        Host.Click("settings panel/music");
        Host.Click("settings panel/invitations/switch");
        Host.Advance(0.2);
        // For mute and mute_bg, 1 means that the sound is off.
        Assert.Equal((1, 1, 1), (Host.Engine.Preferences.GetNumber("mute"), Host.Engine.Preferences.GetNumber("mute_bg"), Host.Engine.Preferences.GetNumber("invite")));
        Assert.True(Host.Engine.Sounds.IsMuted(SoundChannel.Effects) && Host.Engine.Sounds.IsMuted(SoundChannel.Music));
        Assert.Equal("icons/sound-off", Host.Find("settings panel/sound/icon").Get<Picture>().Name);

        // The music is switched on again through the panel, then the channels are set to the
        // opposite of what is saved. The final check can only pass if the preferences were read
        // again.
        Host.Click("settings panel/music/switch");
        Host.Engine.Sounds.SetMuted(SoundChannel.Interface, false);
        Host.Engine.Sounds.SetMuted(SoundChannel.Music, true);
        OverlayScreens.Add(Host.Engine); // applies the saved preferences, as at the next start
        Assert.Equal((true, false), (Host.Engine.Sounds.IsMuted(SoundChannel.Interface), Host.Engine.Sounds.IsMuted(SoundChannel.Music)));
    }

    /// <summary>
    /// Turning isEnableMusic off leaves the current track audible until the next
    /// PlayBackgroundSound, whereas turning it on works at once.
    /// </summary>
    [Fact]
    public void Switching_off_the_sound_mutes_the_music_only_when_the_next_track_starts()
    {
        SoundManager sounds = Host.Engine.Get<SoundManager>();
        bool IsMusicAudible() => !Host.Engine.Sounds.IsMuted(SoundChannel.Music);
        sounds.PlayBackgroundSound("background");
        sounds.isEnableMusic = false;
        Assert.True(IsMusicAudible());
        sounds.PlayBackgroundSound("background_1");
        Assert.False(IsMusicAudible());
        sounds.isEnableMusic = true;
        Assert.True(IsMusicAudible());
        sounds.isEnableMusic = false;
        sounds.PlayBackgroundSound("background");
        // This switch also brings the music back at once, though isEnableMusic is still off.
        sounds.isEnableBGM = true;
        Assert.True(IsMusicAudible());
    }

    [Fact]
    public void The_settings_panel_always_plays_the_same_sound_when_it_closes()
    {
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        OpenSettings();
        // A click beside the panel closes it.
        Host.ClickAt(new(300, 300));
        Host.Advance(0.4);
        Assert.False(Host.Find("settings panel").Active);
        OpenSettings();
        Host.Click("settings panel/reply");
        // Exactly two entries: one for each way of closing and none for opening.
        Assert.Equal(["sl7_click", "sl7_click"], playedSounds);
    }

    [Fact]
    public void Outside_the_lobby_players_can_give_feedback_but_not_log_out()
    {
        OpenSettings();
        // Logging out is offered only in the lobby, which this screen lacks.
        Assert.False(Host.Find("settings panel/logout").Active);
        Host.Click("settings panel/reply");
        Host.Advance(0.4);
        Assert.Equal("ADMIN", GetText("report panel/recipient"));
    }

    [Fact]
    public void A_player_can_log_in_again_after_logging_out()
    {
        using TestClient client = TestClient.CreateFullClient();
        client.LogIn();
        client.Host.Advance(1);
        Assert.Equal("background", client.Host.Engine.Sounds.MusicName);
        client.Host.Click("top/settings");
        client.Host.Advance(0.4);
        client.Host.Click("settings panel/logout");
        client.Host.Advance(0.2);
        Assert.Equal("", client.Host.Engine.Sounds.MusicName);
        Assert.False(client.Session.loggedIn);
        // The server must have let go of the account too, not just the client.
        Assert.DoesNotContain(client.Server.Sessions, static session => session.Account != null);
        // Logs in under a different name, so nothing of the first player may be left in the way.
        Assert.Equal("haiau", client.LogIn("haiau").Name);
    }
}
