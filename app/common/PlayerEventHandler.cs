namespace Korval.Common;

/// <summary>Handles the server's events that concern the player on every screen.</summary>
public sealed class PlayerEventHandler : Component
{
    private SessionData session = null!;

    /// <summary>Adds the components that every screen needs for the player: their balance, the jackpots and these events.</summary>
    public static void AddComponents(Host host)
    {
        host.Get<Layers>()[Layer.Notices].Add(new Node("player", Box.InParent(0, 0, 0, 0),
            host.Add(new MoneyManager()),
            host.Add(new Jackpots()),
            new PlayerEventHandler()));
    }

    protected override void OnCreated()
    {
        session = Host.Get<SessionData>();
        this.Listen("BALANCE_CHANGED", OnBalanceChanged);
        this.Listen("MINIGAME.POT_CHANGED", OnPotChanged);
        this.Listen("GAME.EXIT", OnGameExit);
        this.Listen("INVITE", OnInvited);
        this.Listen("PM.UNREAD", OnUnreadCountChanged);
        this.Listen("ALERT", OnAlert);
    }

    private void OnBalanceChanged(IncomingMessage message)
    {
        (int slot, long chip, long man) = (message.ReadByte(), message.ReadLong(), message.ReadLong());
        if (slot < 0)
        {
            session.UpdateBalance("chip", chip);
            session.UpdateBalance("man", man);
        }

        Host.Get<GameRegistry>().Table?.balanceChanged(slot, chip, man);
    }

    private void OnPotChanged(IncomingMessage message)
    {
        message.ReadByte();
        Host.Get<Jackpots>().Read(message);
    }

    private void OnGameExit(IncomingMessage message)
    {
        message.ReadByte();
        message.ReadLong();
        session.GameExitAllowed.Raise(message.ReadString());
    }

    private void OnInvited(IncomingMessage message)
    {
        string inviter = message.ReadAsciiString();
        (int zone, int table, string password) = (message.ReadByte(), message.ReadShort(), message.ReadString());
        message.ReadByte();
        Invitation invitation = new(inviter, zone, table, password, message.ReadByte());
        if (Host.Preferences.GetNumber("invite") != 1) // 1: the player has switched invitations off
        {
            session.InvitationReceived.Raise(invitation);
        }
    }

    private void OnUnreadCountChanged(IncomingMessage message)
    {
        session.SetUnreadMessages(Math.Max(0, message.ReadInt()));
        if (session.unreadMessages == 0)
        {
            session.SetUnreadPrivateMessages(0); // the player may have read these messages outside the chat
        }
    }

    // The server sends this event mainly to keep the connection alive. If it contains a text, the player has to see it.
    private void OnAlert(IncomingMessage message)
    {
        if (message.RemainingBytes > 2 && message.ReadString() is { Length: > 0 } text)
        {
            session.LastServerMessage = (AppUtil.StripRichText(text), Host.Now);
            Host.Get<AppUtil>().ShowMessage(session.LastServerMessage.Text);
        }
    }
}
