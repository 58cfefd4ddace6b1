namespace Korval.Boot.Chat;

/// <summary>Another player with whom the local player has exchanged private messages.</summary>
internal sealed class ChatPartner(long id, string name, long avatar, bool isOnline, bool hasUnreadMessages)
{
    public long Id { get; } = id;
    public string Name { get; } = name;
    public long Avatar { get; } = avatar;
    public bool IsOnline { get; } = isOnline;

    /// <summary>Whether this partner has sent a message that the local player has not seen.</summary>
    public bool HasUnreadMessages { get; private set; } = hasUnreadMessages;

    public void MarkAsUnread() => HasUnreadMessages = true;
    public void MarkAsRead() => HasUnreadMessages = false;
}
