namespace Korval.Boot.Overlays;

/// <summary>The player's switches, kept from one start to the next, and the way out.</summary>
internal sealed class Settings : Component
{
    private const string Mute = "mute", MuteMusic = "mute_bg", NoInvites = "invite";

    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Toggle sound = null!, music = null!, invitations = null!;
    internal Button close = null!, top = null!, reply = null!, logout = null!;

    private SoundManager Sounds => Host.Get<SoundManager>();

    protected override void OnCreated()
    {
        Bind(sound, Mute, on => Sounds.isEnableMusic = on);
        Bind(music, MuteMusic, on => Sounds.isEnableBGM = on);
        Bind(invitations, NoInvites, static _ => { }); // whoever gets an invitation looks at the preference
        foreach (Button way in (Button[])[close, top, reply, logout])
        {
            way.Sound = "sl7_click"; // whatever closes the panel sounds the same
        }

        popup.Scrim.Get<Cover>().Clicked = close.Click;
        top.Clicked = () => Leave(() => Host.Get<Doors>().Open(Door.TopPlayers));
        reply.Clicked = () => Leave(() => Host.Get<IReports>().openReportPanel(0, report: false, feedback: true));
        logout.Clicked = LogOut;
    }

    public void openSettingPanel()
    {
        SettingsLook.Arrange(this, inLobby: Host.Scenes.Name == SceneNames.Lobby);
        popup.Open();
    }

    // A preference says what is switched off.
    private void Bind(Toggle toggle, string preference, Action<bool> apply)
    {
        toggle.Checked = Host.Preferences.Number(preference) == 0;
        SettingsLook.ShowIcon(toggle);
        apply(toggle.Checked);
        toggle.Changed = on =>
        {
            Host.Preferences.Set(preference, on ? 0 : 1);
            apply(on);
        };
    }

    private void Leave(Action then)
    {
        popup.Close();
        then();
    }

    private void LogOut()
    {
        Host.Get<AppUtil>().requestSender?.Socket.Close();
        Host.Get<SessionData>().ClearSession();
        Host.Get<IAppReset>().ResetApp();
    }
}
