using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

/// <summary>The settings panel: switches that are saved in the preferences, and buttons for the ranking, feedback and logging out.</summary>
internal sealed class SettingsPanel : Component
{
    private const string MutePreference = "mute", MuteMusicPreference = "mute_bg", NoInvitesPreference = "invite";

    private Popup popup = null!;
    private Toggle soundSwitch = null!, musicSwitch = null!, invitationsSwitch = null!;
    private Button closeButton = null!, topPlayersButton = null!, feedbackButton = null!, logoutButton = null!;

    public static Node MakeNode()
    {
        SettingsPanel settings = new();
        Node window = Ui.Window("window", OnCanvas(1210, 84, 480, GetHeight(isInLobby: true)), "Cài đặt", null,
            MakeRow("sound", 50, "sound", "Âm thanh").AssignTo(out settings.soundSwitch),
            MakeRow("music", 116, "music", "Nhạc nền").AssignTo(out settings.musicSwitch),
            MakeRow("invitations", 182, "invitation", "Nhận lời mời").AssignTo(out settings.invitationsSwitch),
            Ui.Button("top", InParent(34, 262, 198, 56), "Xếp hạng", ButtonColour.Blue, icon: "trophy")
                .AssignTo(out settings.topPlayersButton),
            Ui.Button("reply", GetFeedbackButtonBox(isInLobby: true), "Góp ý", ButtonColour.Blue, icon: "mail")
                .AssignTo(out settings.feedbackButton),
            Ui.Button("logout", InParent(34, 338, 412, 56), "Đăng xuất", ButtonColour.Red, fontSize: 23)
                .AssignTo(out settings.logoutButton));
        window.Pivot = new(0.5f, 1); // the upper edge keeps its position when the height changes
        return Ui.Dialog("settings panel", window, hasCloseButton: true, closesOnOutsidePress: true, slideOffset: new(520, 0))
            .AssignCloseButtonTo(out settings.closeButton)
            .AssignTo(out settings.popup)
            .With(settings);
    }

    private static Node MakeRow(string name, float y, string icon, string text)
    {
        Node row = Ui.Group(name, InParent(34, y, 412, 54),
            Ui.Picture("icon", AroundPointInParent(20, 27, 17.5f), "icons/" + icon + "-on"),
            Ui.Text("label", Left(56, 35).InParent, text, TextStyles.Name),
            Ui.Switch("switch", InParent(304, 0, 108, 54)));
        Toggle toggle = row.Get<Toggle>("switch");
        row.Get<SwitchLook>("switch").SwitchFinished = () => ShowIcon(toggle);
        return row.With(new PointerListener { Clicked = toggle.Click });
    }

    // Shows the icon in gold if the setting is on, greyed out and crossed out if it is off.
    private static void ShowIcon(Toggle toggle)
    {
        Picture icon = toggle.Node.Parent!.Get<Picture>("icon");
        string name = icon.Name[..icon.Name.LastIndexOf('-')];
        icon.Name = name + (toggle.Checked ? "-on" : "-off");
        icon.Colour = toggle.Checked ? Palette.Gold2 : Palette.Placeholder;
    }

    // The buttons for the ranking and for logging out are visible only in the lobby.
    private static float GetHeight(bool isInLobby) => isInLobby ? 434 : 358;
    private static Box GetFeedbackButtonBox(bool isInLobby) => isInLobby ? InParent(248, 262, 198, 56) : InParent(34, 262, 412, 56);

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
        bool isInLobby = Host.Scenes.CurrentName == SceneNames.Lobby;
        popup.Window.Height = GetHeight(isInLobby);
        topPlayersButton.Node.Active = logoutButton.Node.Active = isInLobby;
        feedbackButton.Node.Box = GetFeedbackButtonBox(isInLobby);
        popup.Open();
    }

    // A preference of 1 means that the sound, the music or the invitations are switched off.
    private void BindToggle(Toggle toggle, string preferenceKey, Action<bool> apply)
    {
        toggle.Checked = Host.Preferences.GetNumber(preferenceKey) == 0;
        ShowIcon(toggle);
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
