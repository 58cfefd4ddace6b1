namespace Korval.Boot.Overlays;

/// <summary>Shows information about a player at the table, with buttons to report this player or remove them from the table.</summary>
internal sealed class PlayerInfoPanel : Component, IPlayerInfoPanel
{
    // Set by PlayerInfoPanelLook.
    internal Popup popup = null!;
    internal Label name = null!, status = null!, gold = null!, man = null!;
    internal Picture avatar = null!;
    internal Button reportButton = null!, kickButton = null!;

    // A player can only be removed at the table where the panel was opened.
    protected override void OnCreated() => popup.AutoClose = AutoClose.OnScreenChange;

    public void showPlayerInfo(PlayerInfo player)
    {
        bool isOwnInfo = player.PanelMode == "me";
        bool canKick = player.PanelMode == "kick";
        PlayerInfoPanelLook.Arrange(this, isOwnInfo, canKick);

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
        this.Send(new OutgoingRequest("KICK_PLAYER").WriteAsciiString(player.Name));
        popup.Close();
    }
}
