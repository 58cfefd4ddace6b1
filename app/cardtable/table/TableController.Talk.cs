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

        ShowNews(Session.privateNews);
        Session.PrivateNewsChanged.Listen(UntilDestroyed, ShowNews);
    }

    private void ShowNews(int messages) => news.Text = messages.ToString(System.Globalization.CultureInfo.InvariantCulture);

    // ---- the bet on the sign

    private void ShowBet() =>
        sign.Text = Place.Bet > 0 ? $"{Game.Sign} - {AppUtil.FormatThousands(Place.Bet)} Gold" : Game.Sign;

    // ---- talk

    /// <summary>Shows what a player says, or the mood that he picked, at his seat; who does not sit here is not heard.</summary>
    public void showChatPanels(string sender, string text, string emoticon)
    {
        if (Seating.Named(sender) is { } player && SeatOf(player.slotId) is { } seat)
        {
            if (emoticon.Length > 0)
            {
                seat.Emote(emoticon);
            }
            else
            {
                seat.Say(text);
            }
        }
    }

    public void showChatBox() => Host.Get<IChat>().openChatBox(ChatChannel.Table);
    public void showSettingPanel() => Host.Get<Doors>().Open(Door.Settings);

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
        if (Seating.AtSeat(seat) is not { } player)
        {
            Host.Get<IInvites>().sendInvite(seats[seat].avatar);
        }
        else if (player.slotId == MySlot)
        {
            Host.Get<IPlayerCards>().showPlayerInfo(new(Session.nickname, seats[seat].Gold, Session.manBalance, Session.userId, IsFriend: true, "me"));
        }
        else
        {
            this.Ask(PlayerProfile.Question(player.userId), message =>
            {
                SeatPlayer now = Seating.Named(player.userName) ?? player;
                long gold = SeatOf(now.slotId)?.Gold ?? now.chips; // what his plate says by then
                Host.Get<IPlayerCards>().showPlayerInfo(new(now.userName, gold, now.man, now.userId, PlayerProfile.ReadFriend(message), OtherCardMode));
            }, pressed: seats[seat].avatar);
        }
    }

    /// <summary>"kick" where the table's owner may send players away.</summary>
    protected virtual string OtherCardMode => "";
}
