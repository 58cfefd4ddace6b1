namespace Korval.Boot.Overlays;

/// <summary>The card of a player at the table, with what may be done about him.</summary>
internal sealed class PlayerInfoPanel : Component, IPlayerInfoPanel
{
    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label name = null!, status = null!, gold = null!, man = null!;
    internal Picture avatar = null!;
    internal Button report = null!, kick = null!;

    protected override void OnCreated() => popup.AutoClose = AutoClose.OnScreenChange; // elsewhere nobody can be sent away

    public void showPlayerInfo(PlayerCardInfo player)
    {
        bool own = player.Mode == "me", canKick = player.Mode == "kick";
        PlayerInfoPanelLook.Arrange(this, own, canKick);

        name.Text = player.Name;
        status.Text = SessionData.GetStatusLine(player.Id);
        gold.Text = AppUtil.FormatThousands(player.Gold);
        man.Text = AppUtil.FormatThousands(player.ManBalance);
        avatar.Name = Host.Get<SessionData>().GetAvatar(player.Id);

        // Both buttons belong to this player from now on: neither keeps what it did for the one before.
        report.Clicked = own ? null : () => Report(player);
        kick.Clicked = canKick ? () => Kick(player) : null;
        popup.Open();
    }

    private void Report(PlayerCardInfo player)
    {
        popup.Close();
        Host.Get<IReports>().openReportPanel(player.Id, report: true, player: player.Name);
    }

    private void Kick(PlayerCardInfo player)
    {
        this.Send(new OutgoingRequest("KICK_PLAYER").WriteAsciiString(player.Name));
        popup.Close();
    }
}
