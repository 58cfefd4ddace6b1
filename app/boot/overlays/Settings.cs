namespace Korval.Boot.Overlays;

/// <summary>The player's switches, kept from one start to the next, and the way out.</summary>
internal sealed class Settings : Component
{
    private const string Mute = "mute", MuteMusic = "mute_bg", NoInvites = "invite";

    private SoundManager Sounds => Host.Get<SoundManager>();

    protected override void OnCreated()
    {
        Bind("sound", Mute, on => Sounds.isEnableMusic = on);
        Bind("music", MuteMusic, on => Sounds.isEnableBGM = on);
        Bind("invitations", NoInvites, static _ => { }); // whoever gets an invitation looks at the preference
        foreach (string way in (string[])["close", "top", "reply", "logout"])
        {
            Node.Get<Button>(way).Sound = "sl7_click"; // whatever closes the panel sounds the same
        }

        Node.Get<Cover>("scrim").Clicked = Node.Get<Button>("close").Click;
        Node.Get<Button>("top").Clicked = () => Leave(() => Host.Get<Doors>().Open(Door.TopPlayers));
        Node.Get<Button>("reply").Clicked = () => Leave(() => Host.Get<IReports>().openReportPanel(0, report: false, feedback: true));
        Node.Get<Button>("logout").Clicked = LogOut;
    }

    public void openSettingPanel()
    {
        SettingsLook.Arrange(Node, inLobby: Host.Scenes.Name == SceneNames.Lobby);
        Node.Get<Popup>().Open();
    }

    // A preference says what is switched off.
    private void Bind(string row, string preference, Action<bool> apply)
    {
        Toggle toggle = Node.Get<Toggle>(row + "/switch");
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
        Node.Get<Popup>().Close();
        then();
    }

    private void LogOut()
    {
        Host.Get<AppUtil>().requestSender?.Socket.Close();
        Host.Get<SessionData>().ClearSession();
        Host.Get<IAppReset>().ResetApp();
    }
}
