using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class SettingsLook
{
    private const float Width = 480, Height = 434, HeightElsewhere = 358;

    public static Node Make()
    {
        Settings settings = new();
        Node window = Ui.Window("window", On(1210, 84, Width, Height), "Cài đặt", null,
            Row("sound", 50, "sound", "Âm thanh").As(out settings.sound),
            Row("music", 116, "music", "Nhạc nền").As(out settings.music),
            Row("invitations", 182, "invitation", "Nhận lời mời").As(out settings.invitations),
            Ui.Button("top", In(34, 262, 198, 56), "Xếp hạng", ButtonColour.Blue, icon: "trophy").As(out settings.top),
            Ui.Button("reply", In(248, 262, 198, 56), "Góp ý", ButtonColour.Blue, icon: "mail").As(out settings.reply),
            Ui.Button("logout", In(34, 338, 412, 56), "Đăng xuất", ButtonColour.Red, size: 23).As(out settings.logout));
        window.Pivot = new(0.5f, 1); // its height changes downwards
        return Ui.Dialog("settings panel", window, close: true, pressBeside: true, from: new(520, 0)).CloseAs(out settings.close).As(out settings.popup).With(settings);
    }

    private static Node Row(string name, float y, string icon, string text)
    {
        Node row = Ui.Group(name, In(34, y, 412, 54),
            Ui.Picture("icon", InDisc(20, 27, 17.5f), "icons/" + icon + "-on"),
            Ui.Text("label", Left(56, 35).Inside, text, Texts.Name),
            Ui.Switch("switch", In(304, 0, 108, 54)));
        Toggle toggle = row.Get<Toggle>("switch");
        row.Get<SwitchLook>("switch").Arrived = () => ShowIcon(toggle);
        return row.With(new Touch { Clicked = toggle.Click });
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
    public static void Arrange(Settings settings, bool inLobby)
    {
        settings.popup.Window.Height = inLobby ? Height : HeightElsewhere;
        settings.top.Node.Active = settings.logout.Node.Active = inLobby;
        settings.reply.Node.Box = inLobby ? In(248, 262, 198, 56) : In(34, 262, 412, 56);
    }
}
