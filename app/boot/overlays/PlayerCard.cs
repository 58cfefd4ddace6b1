namespace Korval.Boot.Overlays;

/// <summary>The card of a player at the table, with what may be done about him.</summary>
internal sealed class PlayerCard : Component, IPlayerCards
{
    private Popup Popup => Node.Get<Popup>();

    protected override void OnCreated() => Popup.Stays = Stays.WithScreen; // elsewhere nobody can be sent away

    public void showPlayerInfo(PlayerCardInfo player)
    {
        bool own = player.Mode == "me", kick = player.Mode == "kick";
        PlayerCardLook.Arrange(Node, own, kick);

        Node.Get<Label>("plaque/title").Text = player.Name;
        Node.Get<Label>("status").Text = SessionData.StatusLine(player.Id);
        Node.Get<Label>("gold/amount").Text = AppUtil.FormatThousands(player.Chip);
        Node.Get<Label>("man/amount").Text = AppUtil.FormatThousands(player.Man);
        Node.Get<Picture>("face/face").Name = Host.Get<SessionData>().FaceOf(player.Id);

        // Both buttons belong to this player from now on: neither keeps what it did for the one before.
        Node.Get<Button>("report").Clicked = own ? null : () => Report(player);
        Node.Get<Button>("kick").Clicked = kick ? () => Kick(player) : null;
        Popup.Open();
    }

    private void Report(PlayerCardInfo player)
    {
        Popup.Close();
        Host.Get<IReports>().openReportPanel(player.Id, report: true, player: player.Name);
    }

    private void Kick(PlayerCardInfo player)
    {
        this.Send(new OutgoingRequest("KICK_PLAYER").WriteAsciiString(player.Name));
        Popup.Close();
    }
}
