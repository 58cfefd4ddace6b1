namespace Korval.Boot.Overlays;

/// <summary>The settings panel: switches that are saved in the preferences, and buttons for the ranking, feedback and logging out.</summary>
internal sealed class SettingsPanel : Component
{
    private const string MutePreference = "mute", MuteMusicPreference = "mute_bg", NoInvitesPreference = "invite";

    // Set by SettingsLook.
    internal Popup popup = null!;
    internal Toggle soundSwitch = null!, musicSwitch = null!, invitationsSwitch = null!;
    internal Button closeButton = null!, topPlayersButton = null!, feedbackButton = null!, logoutButton = null!;

    private SoundManager Sounds => Host.Get<SoundManager>();

    protected override void OnCreated()
    {
        BindToggle(soundSwitch, MutePreference, on => Sounds.isEnableMusic = on);
        BindToggle(musicSwitch, MuteMusicPreference, on => Sounds.isEnableBGM = on);

        // There is nothing to apply: the preference is read whenever an invitation arrives.
        BindToggle(invitationsSwitch, NoInvitesPreference, static _ => { });

        foreach (Button button in (Button[])[closeButton, topPlayersButton, feedbackButton, logoutButton])
        {
            button.ClickSound = "sl7_click"; // all buttons that close the panel have the same sound
        }

        popup.Scrim.Get<InputBlocker>().Clicked = closeButton.Click;
        topPlayersButton.Clicked = () => CloseAndRun(() => Host.Get<ScreenOpener>().Open(Door.TopPlayers));
        feedbackButton.Clicked = () => CloseAndRun(() => Host.Get<IReports>().openReportPanel(0, reportsPlayer: false, isFeedback: true));
        logoutButton.Clicked = LogOut;
    }

    public void openSettingPanel()
    {
        SettingsLook.Arrange(this, isInLobby: Host.Scenes.CurrentName == SceneNames.Lobby);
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
