namespace Korval.CardTable;

/// <summary>The sign over the table, the corner buttons, talk, and the cards of the players.</summary>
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

    private void ShowUnreadCount(int messages) => unreadBadge.Text = messages.ToString(System.Globalization.CultureInfo.InvariantCulture);

    // ---- the bet on the sign

    private void ShowBet() =>
        signLabel.Text = Table.Bet > 0 ? $"{Game.TableSignText} - {AppUtil.FormatThousands(Table.Bet)} Gold" : Game.TableSignText;

    // ---- talk

    /// <summary>Shows what a player says, or the mood that he picked, at his seat; who does not sit here is not heard.</summary>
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

    // ---- the players' cards

    /// <summary>Opens the card of whoever sits there; an empty seat invites.</summary>
    public void showPlayerInfo(int seat)
    {
        if (Seating.FindBySeat(seat) is not { } player)
        {
            Host.Get<IInvites>().sendInvite(seats[seat].avatar);
        }
        else if (player.slotId == MySlot)
        {
            Host.Get<IPlayerInfoPanel>().showPlayerInfo(new(Session.nickname, seats[seat].Gold, Session.manBalance, Session.userId, IsFriend: true, "me"));
        }
        else
        {
            this.SendAndWait(PlayerProfile.CreateRequest(player.userId), message =>
            {
                SeatPlayer now = Seating.FindByName(player.userName) ?? player;
                long gold = SeatOf(now.slotId)?.Gold ?? now.chips; // what his plate says by then
                Host.Get<IPlayerInfoPanel>().showPlayerInfo(new(now.userName, gold, now.man, now.userId, PlayerProfile.ReadIsFriend(message), OtherPlayerCardMode));
            }, pressed: seats[seat].avatar);
        }
    }

    /// <summary>"kick" where the table's owner may send players away.</summary>
    protected virtual string OtherPlayerCardMode => "";
}
