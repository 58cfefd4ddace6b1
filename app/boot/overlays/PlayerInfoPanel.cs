/*
 * Holds both the layout and the behaviour of the popup about one player at the table. MakeNode
 * builds the tree once and stores its parts in the panel's fields. showPlayerInfo then adapts the
 * popup to each player: size and buttons follow from the mode, texts and avatar from the player
 * and the session, and the click handlers are bound to that player. The report button hands over
 * to IReports, and the kick button sends a request to the server.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

/// <summary>Shows information about a player at the table, with buttons to report this player or remove them from the table.</summary>
internal sealed class PlayerInfoPanel : Component, IPlayerInfoPanel
{
    private const float FullHeight = 338, OwnInfoHeight = 250;

    /// <summary>
    /// These fields are null until MakeNode has built the tree, so a panel must be created through
    /// it.
    /// </summary>
    private Popup popup = null!;
    private Label name = null!, status = null!, gold = null!, man = null!;
    private Picture avatar = null!;
    private Button reportButton = null!, kickButton = null!;

    public static Node MakeNode()
    {
        PlayerInfoPanel panel = new();
        Node window = Ui.Window("window", GetWindowBox(FullHeight), " ", null,
            Ui.Avatar("face", InParent(38, 70, 124, 124)).AssignTo(out panel.avatar),
            new Node("status", InParent(184, 49, 286, 60),
                new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 2 }.AssignTo(out panel.status)),
            MakeAmount("gold", InParent(184, 118, 286, 44), "effects/coin-1", 49, TextStyles.Balance.WithSize(25)).AssignTo(out panel.gold),
            MakeAmount("man", InParent(184, 172, 286, 44), "chips/chip-plain", 48, TextStyles.Balance.WithSize(23).WithFill(Palette.Cream))
                .AssignTo(out panel.man),
            Ui.Button("report", GetReportButtonBox(isOnlyButton: false), "Tố cáo", ButtonColour.Blue, icon: "flag")
                .AssignTo(out panel.reportButton),
            Ui.Button("kick", InParent(260, 238, 210, 60), "Mời ra", ButtonColour.Red, icon: "x").AssignTo(out panel.kickButton))
            .AssignTitleTo(out panel.name);
        // Tags in a player's name appear as plain characters instead of formatting the title.
        panel.name.UsesMarkup = false;
        // The popup must be assigned before With attaches the panel, because OnCreated uses it.
        return Ui.Dialog("player card", window, hasCloseButton: true, closesOnOutsidePress: true).AssignTo(out panel.popup).With(panel);
    }

    /// <summary>
    /// Centres the window vertically for either height: 250 instead of 338 puts the top 44 lower.
    /// </summary>
    private static Box GetWindowBox(float height) => OnCanvas(601, (Host.CanvasHeight - height) / 2, 504, height);
    /// <summary>
    /// Alone, the button spans from 34 to 470, which is where the kick button ends (260 + 210).
    /// </summary>
    private static Box GetReportButtonBox(bool isOnlyButton) => InParent(34, 238, isOnlyButton ? 436 : 210, 60);

    private static Node MakeAmount(string name, Box box, string iconName, float iconSize, TextStyle style) => Ui.SunkenArea(name, box, 22, 0.62f,
        Ui.Picture("token", AroundPointInParent(24, 22, iconSize / 2), iconName),
        Ui.Text("amount", Right(266, 22 + 0.36f * style.Size, 206).InParent, "", style));

    // A player can only be removed at the table where the panel was opened.
    protected override void OnCreated() => popup.AutoClose = AutoClose.OnScreenChange;

    public void showPlayerInfo(PlayerInfo player)
    {
        // The panel about the local player has no buttons and is not as tall.
        bool isOwnInfo = player.Mode == PlayerInfoMode.Own;
        // In a mode other than Own and Removable, the panel has its full height and shows only the
        // report button, widened.
        bool canKick = player.Mode == PlayerInfoMode.Removable;
        popup.Window.Box = GetWindowBox(isOwnInfo ? OwnInfoHeight : FullHeight);
        reportButton.Node.Active = !isOwnInfo;
        reportButton.Node.Box = GetReportButtonBox(isOnlyButton: !canKick);
        kickButton.Node.Active = canKick;

        name.Text = player.Name;
        status.Text = SessionData.GetStatusLine(player.Id);
        gold.Text = AppUtil.FormatThousands(player.Gold);
        man.Text = AppUtil.FormatThousands(player.ManBalance);
        avatar.Name = Host.Get<SessionData>().GetAvatar(player.Id);

        // Both handlers are replaced each time, so that no button acts on the player shown before.
        reportButton.Clicked = isOwnInfo ? null : () => OpenReport(player);
        kickButton.Clicked = canKick ? () => Kick(player) : null;
        popup.Open();
    }

    private void OpenReport(PlayerInfo player)
    {
        popup.Close();
        Host.Get<IReports>().openReportPanel(player.Id, reportsPlayer: true, playerName: player.Name);
    }

    private void Kick(PlayerInfo player)
    {
        // The request identifies the player by name only, whereas a report also carries the ID.
        this.Send(new OutgoingRequest("KICK_PLAYER").WriteAsciiString(player.Name));
        popup.Close();
    }
}
