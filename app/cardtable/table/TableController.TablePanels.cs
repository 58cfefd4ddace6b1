namespace Korval.CardTable;

/// <summary>The table's sign, the corner buttons, chat, and the players' profiles.</summary>
public abstract partial class TableController
{
    private void SetUpButtons()
    {
        for (int i = 0; i < seats.Length; i++)
        {
            int seat = i;
            seats[seat].Pressed = () => showPlayerInfo(seat);
        }

        ShowUnreadCount(Session.unreadPrivateMessages);
        Session.UnreadPrivateMessagesChanged.Listen(UntilDestroyed, ShowUnreadCount);
    }

    private void ShowUnreadCount(int messageCount) =>
        unreadBadge.Text = messageCount.ToString(System.Globalization.CultureInfo.InvariantCulture);

    // ---- table sign

    private void ShowBet() =>
        tableSignLabel.Text = Table.Bet > 0 ? $"{Game.TableSignText} - {AppUtil.FormatThousands(Table.Bet)} Gold" : Game.TableSignText;

    // ---- chat

    /// <summary>
    /// Shows a chat message or an emoticon at the sender's seat. Senders without a seat at this table are ignored.
    /// </summary>
    public void showChatPanels(string sender, string text, string emoticon)
    {
        if (Seating.FindByName(sender) is { } player && SeatOf(player.slotId) is { } seat)
        {
            if (emoticon.Length > 0)
            {
                seat.ShowEmoticon(emoticon);
            }
            else
            {
                seat.ShowChatMessage(text);
            }
        }
    }

    public void showChatBox() => Host.Get<IChat>().openChatBox(ChatChannel.Table);
    public void showSettingPanel() => Host.Get<ScreenOpener>().Open(Door.Settings);

    public void showHelpPanel(bool show)
    {
        if (show)
        {
            rules.Open();
        }
        else
        {
            rules.Close();
        }
    }

    // ---- player profiles

    /// <summary>Opens the profile of the player at a seat. If the seat is free, invites other players to the table.</summary>
    public void showPlayerInfo(int seat)
    {
        if (Seating.FindBySeat(seat) is not { } player)
        {
            Host.Get<IInvites>().sendInvite(seats[seat].avatar);
        }
        else if (player.slotId == MySlot)
        {
            PlayerInfo profile = new(Session.nickname, seats[seat].Gold, Session.manBalance, Session.userId, IsFriend: true, "me");
            Host.Get<IPlayerInfoPanel>().showPlayerInfo(profile);
        }
        else
        {
            this.SendAndWait(PlayerProfile.CreateRequest(player.userId), message =>
            {
                SeatPlayer currentPlayer = Seating.FindByName(player.userName) ?? player;

                // The player's Gold may have changed since the request.
                long gold = SeatOf(currentPlayer.slotId)?.Gold ?? currentPlayer.chips;
                bool isFriend = PlayerProfile.ReadIsFriend(message);
                Host.Get<IPlayerInfoPanel>().showPlayerInfo(
                    new(currentPlayer.userName, gold, currentPlayer.man, currentPlayer.userId, isFriend, OtherPlayerProfileMode));
            }, pressedControl: seats[seat].avatar);
        }
    }

    /// <summary>
    /// The mode in which another player's profile opens: "kick" if the local player can remove others from the table.
    /// </summary>
    protected virtual string OtherPlayerProfileMode => "";
}
