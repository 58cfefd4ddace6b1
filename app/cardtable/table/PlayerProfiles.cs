namespace Korval.CardTable;

/// <summary>Opens the profiles of the players at a table.</summary>
internal sealed class PlayerProfiles(TablePlayers players, bool canOwnerRemovePlayers) : Component
{
    /// <summary>Opens the profile of the player at a seat. If the seat is free, invites other players to the table.</summary>
    public void Open(int seat)
    {
        Seating seating = players.Seating;
        Seat pressedSeat = players.Seats[seat];
        SessionData session = Host.Get<SessionData>();
        if (seating.FindBySeat(seat) is not { } player)
        {
            Host.Get<IInvites>().sendInvite(pressedSeat.avatar);
        }
        else if (player.slotId == seating.MySlot)
        {
            Host.Get<IPlayerInfoPanel>().showPlayerInfo(
                new(session.nickname, pressedSeat.Gold, session.manBalance, session.userId, IsFriend: true, PlayerInfoMode.Own));
        }
        else
        {
            this.SendAndWait(PlayerProfile.CreateRequest(player.userId), message =>
            {
                // The player's seat and Gold may have changed since the request.
                SeatPlayer currentPlayer = seating.FindByName(player.userName) ?? player;
                long gold = players.SeatOf(currentPlayer.slotId)?.Gold ?? currentPlayer.chips;
                bool isFriend = PlayerProfile.ReadIsFriend(message);
                PlayerInfoMode mode = canOwnerRemovePlayers && seating.IsOwner ? PlayerInfoMode.Removable : PlayerInfoMode.Other;
                Host.Get<IPlayerInfoPanel>().showPlayerInfo(
                    new(currentPlayer.userName, gold, currentPlayer.man, currentPlayer.userId, isFriend, mode));
            }, pressedControl: pressedSeat.avatar);
        }
    }
}
