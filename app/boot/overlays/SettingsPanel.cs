namespace Korval.Boot.Overlays;

/// <summary>The player's switches, kept from one start to the next, and the way out.</summary>
internal sealed class SettingsPanel : Component
{
    private const string MuteKey = "mute", MuteMusicKey = "mute_bg", NoInvitesKey = "invite";

    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Toggle sound = null!, music = null!, invitations = null!;
    internal Button close = null!, topPlayers = null!, reply = null!, logout = null!;

    private SoundManager Sounds => Host.Get<SoundManager>();

    protected override void OnCreated()
    {
        BindToggle(sound, MuteKey, on => Sounds.isEnableMusic = on);
        BindToggle(music, MuteMusicKey, on => Sounds.isEnableBGM = on);
        BindToggle(invitations, NoInvitesKey, static _ => { }); // whoever gets an invitation looks at the preference
        foreach (Button way in (Button[])[close, topPlayers, reply, logout])
        {
            way.ClickSound = "sl7_click"; // whatever closes the panel sounds the same
        }

        popup.Scrim.Get<InputBlocker>().Clicked = close.Click;
        topPlayers.Clicked = () => CloseAndRun(() => Host.Get<ScreenOpener>().Open(Door.TopPlayers));
        reply.Clicked = () => CloseAndRun(() => Host.Get<IReports>().openReportPanel(0, report: false, feedback: true));
        logout.Clicked = LogOut;
    }

    public void openSettingPanel()
    {
        SettingsLook.Arrange(this, inLobby: Host.Scenes.CurrentName == SceneNames.Lobby);
        popup.Open();
    }

    // A preference says what is switched off.
    private void BindToggle(Toggle toggle, string preferenceKey, Action<bool> apply)
    {
        toggle.Checked = Host.Preferences.GetNumber(preferenceKey) == 0;
        SettingsLook.ShowIcon(toggle);
        apply(toggle.Checked);
        toggle.Changed = on =>
        {
            Host.Preferences.Set(preferenceKey, on ? 0 : 1);
            apply(on);
        };
    }

    private void CloseAndRun(Action action)
    {
        popup.Close();
        action();
    }

    private void LogOut()
    {
        Host.Get<AppUtil>().requestSender?.Socket.Close();
        Host.Get<SessionData>().ClearSession();
        Host.Get<IAppReset>().ResetApp();
    }
}
