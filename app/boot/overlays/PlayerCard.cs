namespace Korval.Boot.Overlays;

/// <summary>The card of a player at the table, with what may be done about him.</summary>
internal sealed class PlayerCard : Component, IPlayerCards
{
    // Its parts, filled in by the look.
    internal Popup popup = null!;
    internal Label name = null!, status = null!, gold = null!, man = null!;
    internal Picture face = null!;
    internal Button report = null!, kick = null!;

    protected override void OnCreated() => popup.Stays = Stays.WithScreen; // elsewhere nobody can be sent away

    public void showPlayerInfo(PlayerCardInfo player)
    {
        bool own = player.Mode == "me", canKick = player.Mode == "kick";
        PlayerCardLook.Arrange(this, own, canKick);

        name.Text = player.Name;
        status.Text = SessionData.StatusLine(player.Id);
        gold.Text = AppUtil.FormatThousands(player.Chip);
        man.Text = AppUtil.FormatThousands(player.Man);
        face.Name = Host.Get<SessionData>().FaceOf(player.Id);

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
