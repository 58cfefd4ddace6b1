/*
 * Builds the node tree of the panel about a player and lays it out for the kind of player shown.
 * MakeNode creates the PlayerInfoPanel, stores the parts that change later in its fields and
 * attaches it to the dialog. Arrange works on those fields, so it needs a panel whose tree has
 * been built.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

internal static class PlayerInfoPanelLook
{
    private const float WindowX = 601, Width = 504, Height = 338, OwnInfoHeight = 250;

    public static Node MakeNode()
    {
        PlayerInfoPanel panel = new();
        Node window = Ui.Window("window", OnCanvas(WindowX, 311, Width, Height), " ", null,
            Ui.Avatar("face", InParent(38, 70, 124, 124)).AssignTo(out panel.avatar),
            new Node("status", InParent(184, 49, 286, 60),
                new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 2 }.AssignTo(out panel.status)),
            MakeAmount("gold", InParent(184, 118, 286, 44), "effects/coin-1", 49, TextStyles.Balance.WithSize(25)).AssignTo(out panel.gold),
            MakeAmount("man", InParent(184, 172, 286, 44), "chips/chip-plain", 48, TextStyles.Balance.WithSize(23).WithFill(Palette.Cream))
                .AssignTo(out panel.man),
            Ui.Button("report", InParent(34, 238, 210, 60), "Tố cáo", ButtonColour.Blue, icon: "flag").AssignTo(out panel.reportButton),
            Ui.Button("kick", InParent(260, 238, 210, 60), "Mời ra", ButtonColour.Red, icon: "x").AssignTo(out panel.kickButton))
            .AssignTitleTo(out panel.name);
        panel.name.UsesMarkup = false;
        return Ui.Dialog("player card", window, hasCloseButton: true, closesOnOutsidePress: true).AssignTo(out panel.popup).With(panel);
    }

    /// <summary>
    /// The text's Y lies below the middle of the area (22 of 44) by 0.36 of the font size, so that
    /// larger text sits lower: size 25 gives 31, size 23 about 30.3.
    /// </summary>
    private static Node MakeAmount(string name, Box box, string iconName, float iconSize, TextStyle style) => Ui.SunkenArea(name, box, 22, 0.62f,
        Ui.Picture("token", AroundPointInParent(24, 22, iconSize / 2), iconName),
        Ui.Text("amount", Right(266, 22 + 0.36f * style.Size, 206).InParent, "", style));

    /// <summary>
    /// The panel about the local player has no buttons and is not as tall.
    /// If only the report button is shown, it takes the whole width.
    /// </summary>
    public static void Arrange(PlayerInfoPanel panel, bool isOwnInfo, bool canKick)
    {
        float height = isOwnInfo ? OwnInfoHeight : Height;
        // A window of 250 starts 44 lower than one of 338, so both have the same centre.
        panel.popup.Window.Box = OnCanvas(WindowX, (Host.CanvasHeight - height) / 2, Width, height);
        panel.reportButton.Node.Active = !isOwnInfo;
        // The width of 436 covers both button places and the gap between them: 210 + 16 + 210.
        panel.reportButton.Node.Box = InParent(34, 238, canKick ? 210 : 436, 60);
        panel.kickButton.Node.Active = canKick;
    }
}
