using Korval.Boot.Overlays;
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class SettingsTests : OverlayTest
{
    private void Open()
    {
        Host.Host.Get<ISettings>().openSettingPanel();
        Host.Advance(0.4);
    }

    [Fact]
    public void Switches_work_at_once_and_are_remembered()
    {
        Open();
        Host.Click("settings/sound/switch");
        Host.Click("settings/music");
        Host.Click("settings/invitations/switch");
        Host.Advance(0.2);
        Assert.Equal((1, 1, 1), (Host.Host.Preferences.Number("mute"), Host.Host.Preferences.Number("mute_bg"), Host.Host.Preferences.Number("invite")));
        Assert.True(Host.Host.Sounds.IsMuted(SoundChannel.Effects) && Host.Host.Sounds.IsMuted(SoundChannel.Music));
        Assert.Equal("icons/sound-off", Host.Find("settings/sound/icon").Get<Picture>().Name);

        Host.Click("settings/music/switch");
        OverlayScreens.Add(Host.Host); // as at the next start
        Assert.Equal((true, false), (Host.Host.Sounds.IsMuted(SoundChannel.Interface), Host.Host.Sounds.IsMuted(SoundChannel.Music)));
    }

    [Fact]
    public void Feedback_can_be_given_anywhere_and_only_the_lobby_has_a_way_out()
    {
        Open();
        Assert.False(Host.Find("settings/logout").Active);
        Host.Click("settings/reply");
        Host.Advance(0.4);
        Assert.Equal("ADMIN", Text("report panel/recipient"));
    }

    private sealed class Reset : IAppReset
    {
        public int Times { get; private set; }
        public void ResetApp() => Times++;
    }

    [Fact]
    public void Logging_out_ends_the_link_without_a_complaint_and_starts_anew()
    {
        IAppReset reset = Host.Host.Add<IAppReset>(new Reset());
        Host.Host.Scenes.Add("Lobby", static () => new("lobby"));
        Host.Host.Scenes.Load("Lobby");
        Host.Frame();
        Assert.Equal("background", Host.Host.Sounds.MusicName);
        Open();
        Host.Click("settings/logout");
        Host.Advance(0.2);
        Assert.Equal((1, false, ""), (((Reset)reset).Times, Client.Session.loggedIn, Client.Session.nickname));
        Assert.Empty(Client.Server.Sessions);
        Assert.Empty(Said);
    }
}
