namespace Korval.Boot.Overlays;

/// <summary>The settings panel: switches that are saved in the preferences, and buttons for the ranking, feedback and logging out.</summary>
internal sealed class SettingsPanel : Component
{
    private const string MuteKey = "mute", MuteMusicKey = "mute_bg", NoInvitesKey = "invite";

    // Set by SettingsLook.
    internal Popup popup = null!;
    internal Toggle sound = null!, music = null!, invitations = null!;
    internal Button close = null!, topPlayers = null!, feedback = null!, logout = null!;

    private SoundManager Sounds => Host.Get<SoundManager>();

    protected override void OnCreated()
    {
        BindToggle(sound, MuteKey, on => Sounds.isEnableMusic = on);
        BindToggle(music, MuteMusicKey, on => Sounds.isEnableBGM = on);
        BindToggle(invitations, NoInvitesKey, static _ => { }); // nothing to apply: the preference is read whenever an invitation arrives
        foreach (Button button in (Button[])[close, topPlayers, feedback, logout])
        {
            button.ClickSound = "sl7_click"; // all buttons that close the panel have the same sound
        }

        popup.Scrim.Get<InputBlocker>().Clicked = close.Click;
        topPlayers.Clicked = () => CloseAndRun(() => Host.Get<ScreenOpener>().Open(Door.TopPlayers));
        feedback.Clicked = () => CloseAndRun(() => Host.Get<IReports>().openReportPanel(0, report: false, feedback: true));
        logout.Clicked = LogOut;
    }

    public void openSettingPanel()
    {
        SettingsLook.Arrange(this, inLobby: Host.Scenes.CurrentName == SceneNames.Lobby);
        popup.Open();
    }

    // A preference of 1 means that the sound, the music or the invitations are switched off.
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
