/*
 * Builds the settings dialog, with three switch rows above three buttons, and adapts it to the
 * current screen. MakeNode stores the parts in a new SettingsPanel, and Arrange later resizes,
 * hides or moves them. MakeRow connects each switch to ShowIcon, so the row's icon follows its
 * toggle.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

internal static class SettingsLook
{
    /// <summary>
    /// The difference of 76 is the space of the logout button's row, from Y 262 to Y 338.
    /// </summary>
    private const float Width = 480, Height = 434, HeightOutsideLobby = 358;

    public static Node MakeNode()
    {
        SettingsPanel settings = new();
        Node window = Ui.Window("window", OnCanvas(1210, 84, Width, Height), "Cài đặt", null,
            MakeRow("sound", 50, "sound", "Âm thanh").AssignTo(out settings.soundSwitch),
            MakeRow("music", 116, "music", "Nhạc nền").AssignTo(out settings.musicSwitch),
            MakeRow("invitations", 182, "invitation", "Nhận lời mời").AssignTo(out settings.invitationsSwitch),
            Ui.Button("top", InParent(34, 262, 198, 56), "Xếp hạng", ButtonColour.Blue, icon: "trophy")
                .AssignTo(out settings.topPlayersButton),
            Ui.Button("reply", InParent(248, 262, 198, 56), "Góp ý", ButtonColour.Blue, icon: "mail")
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
        // Updates the icon when the switch reports that it has finished, not at the click itself.
        row.Get<SwitchLook>("switch").SwitchFinished = () => ShowIcon(toggle);
        // Makes the whole row clickable, not just the switch.
        return row.With(new PointerListener { Clicked = toggle.Click });
    }

    /// <summary>Shows the icon in gold if the setting is on, greyed out and crossed out if it is off.</summary>
    public static void ShowIcon(Toggle toggle)
    {
        // Relies on the toggle's node being a direct child of the row that contains the icon.
        Picture icon = toggle.Node.Parent!.Get<Picture>("icon");
        // Cuts the state off at the last hyphen: "icons/sound-on" becomes "icons/sound" and then
        // "icons/sound-off". A name without a hyphen would throw, so MakeRow starts with "-on".
        string name = icon.Name[..icon.Name.LastIndexOf('-')];
        icon.Name = name + (toggle.Checked ? "-on" : "-off");
        icon.Colour = toggle.Checked ? Palette.Gold2 : Palette.Placeholder;
    }

    /// <summary>Shows the buttons for the ranking and for logging out only in the lobby.</summary>
    public static void Arrange(SettingsPanel settings, bool isInLobby)
    {
        settings.popup.Window.Height = isInLobby ? Height : HeightOutsideLobby;
        settings.topPlayersButton.Node.Active = settings.logoutButton.Node.Active = isInLobby;
        // Outside the lobby, the button fills the row that it otherwise shares: 198 + 16 + 198 =
        // 412. Both cases set every value, so Arrange can be called repeatedly in any order.
        settings.feedbackButton.Node.Box = isInLobby ? InParent(248, 262, 198, 56) : InParent(34, 262, 412, 56);
    }
}
