using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class SettingsLook
{
    private const float Width = 480, Height = 434, HeightElsewhere = 358;

    public static Node Make()
    {
        Node window = Ui.Window("window", On(1210, 84, Width, Height), "Cài đặt", null,
            Row("sound", 50, "sound", "Âm thanh"),
            Row("music", 116, "music", "Nhạc nền"),
            Row("invitations", 182, "invitation", "Nhận lời mời"),
            Ui.Button("top", In(34, 262, 198, 56), "Xếp hạng", ButtonColour.Blue, icon: "trophy"),
            Ui.Button("reply", In(248, 262, 198, 56), "Góp ý", ButtonColour.Blue, icon: "mail"),
            Ui.Button("logout", In(34, 338, 412, 56), "Đăng xuất", ButtonColour.Red, size: 23));
        window.Pivot = new(0.5f, 1); // its height changes downwards
        return Ui.Dialog("settings panel", window, close: true, pressBeside: true, from: new(520, 0)).With(new Settings());
    }

    private static Node Row(string name, float y, string icon, string text)
    {
        Node row = Ui.Group(name, In(34, y, 412, 54),
            Ui.Picture("icon", InDisc(20, 27, 17.5f), "icons/" + icon + "-on"),
            Ui.Text("label", Left(56, 35).Inside, text, Texts.Name),
            Ui.Switch("switch", In(304, 0, 108, 54)));
        Toggle toggle = row.Get<Toggle>("switch");
        row.Get<SwitchLook>("switch").Arrived = () => ShowIcon(toggle);
        return row.With(new Touch { Clicked = _ => toggle.Click() });
    }

    /// <summary>Gold with sound waves, or pale and crossed out.</summary>
    public static void ShowIcon(Toggle toggle)
    {
        Picture icon = toggle.Node.Parent!.Get<Picture>("icon");
        string name = icon.Name[..icon.Name.LastIndexOf('-')];
        icon.Name = name + (toggle.Checked ? "-on" : "-off");
        icon.Colour = toggle.Checked ? Palette.Gold2 : Palette.Placeholder;
    }

    /// <summary>The ranking and the way out belong to the lobby.</summary>
    public static void Arrange(Node settings, bool inLobby)
    {
        settings.Find("window")!.Height = inLobby ? Height : HeightElsewhere;
        settings.Find("top")!.Active = settings.Find("logout")!.Active = inLobby;
        settings.Find("reply")!.Box = inLobby ? In(248, 262, 198, 56) : In(34, 262, 412, 56);
    }
}
