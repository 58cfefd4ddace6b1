namespace Korval.CardTable;

/// <summary>The sign over the table, the corner buttons, talk, and the cards of the players.</summary>
public abstract partial class TableController
{
    private void SetUpButtons()
    {
        Press("back", ShowNoti);
        Press("help", () => ShowHelpPanel(true));
        Press("chat", ShowChatBox);
        Press("settings", ShowSettingPanel);
        Press("rules/close", () => ShowHelpPanel(false));
        for (int i = 0; i < seats.Length; i++)
        {
            int seat = i;
            seats[seat].Pressed = () => ShowPlayerInfo(seat);
        }

        ShowNews(Session.PrivateNews);
        Session.PrivateNewsChanged.Listen(UntilDestroyed, ShowNews);
    }

    private void ShowNews(int messages) => Node.Get<Badge>("chat/badge").Text = messages.ToString(System.Globalization.CultureInfo.InvariantCulture);

    protected void Press(string button, Action act) => Node.Get<Button>(button).Clicked = act;

    // ---- the bet on the sign

    private void ShowBet() =>
        Node.Get<Label>("title board/title").Text = Place.Bet > 0 ? $"{Game.Sign} - {AppUtil.FormatThousands(Place.Bet)} Gold" : Game.Sign;

    // ---- talk

    /// <summary>Shows what a player says, or the mood that he picked, at his seat; who does not sit here is not heard.</summary>
    public void ShowChatPanels(string sender, string text, string emoticon)
    {
        if (Seating.Named(sender) is { } player && SeatOf(player.SlotId) is { } seat)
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

    public void ShowChatBox() => Host.Get<IChat>().OpenChatBox(ChatChannel.Table);
    public void ShowSettingPanel() => Host.Get<Doors>().Open(Door.Settings);

    public void ShowHelpPanel(bool show)
    {
        Popup help = Node.Get<Popup>("rules");
        if (show)
        {
            help.Open();
        }
        else
        {
            help.Close();
        }
    }

    // ---- the players' cards

    /// <summary>Opens the card of whoever sits there; an empty seat invites.</summary>
    public void ShowPlayerInfo(int seat)
    {
        if (Seating.AtSeat(seat) is not { } player)
        {
            Host.Get<IInvites>().SendInvite();
        }
        else if (player.SlotId == MySlot)
        {
            Host.Get<IPlayerCards>().ShowPlayerInfo(new(Session.Nickname, seats[seat].Gold, Session.ManBalance, Session.UserId, IsFriend: true, "me"));
        }
        else
        {
            this.Ask(new OutgoingRequest("PLAYER_PROFILE").WriteLong(player.UserId).WriteByte(15).WriteAsciiString(""), message =>
            {
                SeatPlayer now = Seating.Named(player.UserName) ?? player;
                long gold = SeatOf(now.SlotId)?.Gold ?? now.Chips; // what his plate says by then
                Host.Get<IPlayerCards>().ShowPlayerInfo(new(now.UserName, gold, now.Man, now.UserId, ReadFriend(message), OtherCardMode));
            });
        }
    }

    /// <summary>"kick" where the table's owner may send players away.</summary>
    protected virtual string OtherCardMode => "";

    // Whether he is a friend stands at the very end of all that is known of him.
    private static bool ReadFriend(IncomingMessage profile)
    {
        profile.Skip("aua1au88aaaa1auau8");
        SkipList("aa");
        SkipList("auuaua");
        SkipList("auu4442888");
        return profile.ReadBool();

        void SkipList(string fields)
        {
            for (int rows = profile.ReadByte(); rows > 0; rows--)
            {
                profile.Skip(fields);
            }
        }
    }
}
