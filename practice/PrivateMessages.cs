/*
 * Keeps one conversation per pair of accounts in the account store's portal data, with an unread
 * count for each side. Player messages, bot replies and the welcome all go through Send, which
 * moves the conversation to the end of the shared list, so the end of that list is the newest and
 * pages are read backwards. Bots answer through delayed clock callbacks, which look everything up
 * again when they run because the player may have left meanwhile. Each change to a player's unread
 * messages here is followed by a new total, which also includes the system messages.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>Private messages between players. Bots reply to them, and one of them welcomes each new player.</summary>
public sealed class PrivateMessages
{
    /// <summary>
    /// The lists that a client can request. The personal list leaves out messages from the portal; the friends list shows only friends.
    /// </summary>
    private const int PersonalListKind = 0, GeneralListKind = 2, MessageListKind = 3, SystemMessageListKind = 4, FriendsListKind = 5;

    private const int MaxMessages = 300;

    /// <param name="Sender">The sender's account id.</param>
    private sealed record Message(long Time, long Sender, string Text);

    /// <summary>
    /// One is the sender of the first message, but lookups treat both ids alike, so a pair shares
    /// one conversation whoever starts it.
    /// </summary>
    private sealed class Conversation
    {
        /// <summary>The account id of one player. The id of the other player is <see cref="Other"/>.</summary>
        public long One { get; init; }
        public long Other { get; init; }
        public List<Message> Messages { get; init; } = [];

        /// <summary>The number of unread messages by the receiver's account id.</summary>
        public Dictionary<long, int> Unread { get; init; } = [];

        public bool Includes(Account player) => player.Id == One || player.Id == Other;
        /// <summary>
        /// Only meaningful if the player is part of the conversation: for anyone else it returns
        /// One. Callers therefore check Includes first.
        /// </summary>
        public long GetPartnerId(Account player) => player.Id == One ? Other : One;
        /// <summary>
        /// A player without an entry has nothing unread. The count grows by one per message and is
        /// not limited by MaxMessages.
        /// </summary>
        public int GetUnreadCount(Account player) => Unread.GetValueOrDefault(player.Id);
        public void MarkAsRead(Account player) => Unread[player.Id] = 0;
    }

    private sealed class Letters
    {
        /// <summary>All conversations, the latest one last.</summary>
        public List<Conversation> All { get; init; } = [];
    }

    /// <summary>Stores whether a client has requested an event for each new message.</summary>
    private sealed class NewMessageSubscription
    {
        public bool IsActive { get; set; }
    }

    private readonly PracticeServer server;
    private readonly HouseMail systemMessages;
    private readonly Random random;

    internal PrivateMessages(PracticeServer server, HouseMail systemMessages)
    {
        this.server = server;
        this.systemMessages = systemMessages;
        random = server.Options.MakeRandom();
        systemMessages.UnreadCountChanged += SendUnreadCount;
        server.OnPlayerCommand("PM.SUBS", static (session, _) =>
        {
            session.GetState<NewMessageSubscription>().IsActive = true;
            session.Reply("PM.SUBS");
        });
        server.OnPlayerCommand("PM.LIST", HandleListRequest);
        server.OnPlayerCommand("PM.CREATE", HandleSendRequest);
        // The callbacks hold the account, not the session. If the player has logged out by then,
        // nothing is sent; if they are back on another connection, that one gets the messages.
        server.LoggedIn += session =>
        {
            Account player = session.Player;
            server.Clock.After(1, () => SendUnreadCount(player));
            server.Clock.After(40, () => SendWelcome(player));
        };
    }

    /// <summary>
    /// Send changes this list in place and writes nothing back, so it relies on GetPortalData
    /// returning the same stored object each time.
    /// </summary>
    private List<Conversation> Conversations => server.Accounts.GetPortalData<Letters>().All;

    private void SendWelcome(Account player)
    {
        // A player with any conversation, even one they started within the 40 seconds, gets no
        // welcome. This also stops a second welcome when two logins in quick succession have both
        // set a timer.
        if (server.FindSession(player) != null && !Conversations.Exists(conversation => conversation.Includes(player)))
        {
            Account bot = BotAccounts.PickRandom(random);
            string text = BotPhrases.WelcomeMessages[random.Next(BotPhrases.WelcomeMessages.Length)];
            Send(bot, player, text);
        }
    }

    /// <summary>Sends a message to a player, who may be offline.</summary>
    public void Send(Account sender, Account receiver, string text)
    {
        List<Conversation> conversations = Conversations;
        // The two accounts must differ: with the same account twice, the search would match any
        // conversation of that player.
        Conversation conversation = conversations.Find(existing => existing.Includes(sender) && existing.Includes(receiver))
            ?? new() { One = sender.Id, Other = receiver.Id };
        // Removing and adding again keeps the latest conversation last. For a new conversation,
        // Remove finds nothing and does no harm.
        conversations.Remove(conversation);
        conversations.Add(conversation);
        conversation.Messages.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), sender.Id, text), MaxMessages);
        conversation.Unread[receiver.Id] = conversation.GetUnreadCount(receiver) + 1;
        // The message itself goes only to a client that has sent PM.SUBS in this session; the
        // unread count below is sent either way.
        if (server.FindSession(receiver) is { } session && session.GetState<NewMessageSubscription>().IsActive)
        {
            session.SendEvent("PM.CREATE", message => message.WriteLong(sender.Id).WriteAsciiString(sender.Name).WriteString(text));
        }

        SendUnreadCount(receiver);
    }

    /// <summary>Sends the number of unread messages from other players and from the portal.</summary>
    private void SendUnreadCount(Account player)
    {
        int unreadMessages = Conversations
            .Where(conversation => conversation.Includes(player))
            .Sum(conversation => conversation.GetUnreadCount(player));
        server.FindSession(player)?.SendEvent("PM.UNREAD", message =>
            message.WriteInt(unreadMessages + systemMessages.GetUnreadCount(player)));
    }

    private void HandleSendRequest(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        string text = request.ReadString();
        Account sender = session.Player;
        // Accounts of players are searched before bots, so a name that exists in both reaches the
        // player.
        Account receiver = server.Accounts.Find(name) ?? BotAccounts.Find(name) ?? throw new RefusedException("Không tìm thấy người chơi.");
        if (receiver == sender)
        {
            throw new RefusedException("Bạn không thể nhắn tin cho chính mình.");
        }

        // All checks come before the reply, because a refusal after it can no longer reach the
        // client and is only logged.
        server.Chat.RequireValidMessage(session, text);
        session.Reply("PM.CREATE");
        Send(sender, receiver, text);
        if (BotAccounts.Includes(receiver))
        {
            // The delay is 2 to 6 seconds for a bot that is online and 30 to 34 for one that is
            // offline. Each message sets its own timer, so three quick messages get three replies.
            server.Clock.After((IsOnline(receiver) ? 2 : 30) + random.NextDouble() * 4, () => ReplyAsBot(receiver, sender, text));
        }
    }

    private void ReplyAsBot(Account bot, Account player, string text)
    {
        // The conversation must exist: Send has created it before the timer was set, and nothing
        // here deletes one.
        Conversation conversation = Conversations.First(existing => existing.Includes(bot) && existing.Includes(player));
        conversation.MarkAsRead(bot);
        // Null if the bot has not written in this conversation yet. The welcome counts as a
        // previous reply.
        string? previousReply = conversation.Messages.FindLast(message => message.Sender == bot.Id)?.Text;
        Send(bot, player, BotPhrases.GetReply(text, previousReply, random));
    }

    // ---- lists

    private Account? FindPlayer(long id) => BotAccounts.Find(id) ?? server.Accounts.Find(id);

    /// <summary>
    /// Players are online while they have a session; bots have none, so their state is made up from
    /// their id. Bot 7 is online (7 % 3 = 1), but bot 9 only if it is a lobby bot or sits at a
    /// table.
    /// </summary>
    internal bool IsOnline(Account player) =>
        BotAccounts.Includes(player) ? IsBotOnline(player) : server.FindSession(player) != null;

    // The bots in the lobby are always chatting. Of the others, a third are offline unless they play. Offline bots reply later.
    private bool IsBotOnline(Account bot) =>
        bot.Id % 3 != 0 || BotAccounts.LobbyBots.Contains(bot) || server.Bots.IsAtTable(bot.Id);

    private void HandleListRequest(Session session, IncomingMessage request)
    {
        int kind = request.ReadByte();
        switch (kind)
        {
            case GeneralListKind or PersonalListKind or FriendsListKind:
                // Arguments are evaluated from left to right, so the offset is read before the
                // count. Negative values become 0, and a count of 0 gives an empty list.
                ListConversations(session, kind, Math.Max(0, request.ReadByte()), Math.Max(0, request.ReadByte()));
                break;
            case SystemMessageListKind:
                systemMessages.SendMessages(session, request.ReadShort());
                break;
            case MessageListKind:
                SendMessages(session, request.ReadLong(), Math.Max(0, request.ReadByte()), Math.Max(0, request.ReadByte()));
                break;
            default:
                throw new RefusedException("Sắp ra mắt");
        }
    }

    private void ListConversations(Session session, int kind, int offset, int count)
    {
        Account player = session.Player;
        (Conversation, Account)[] conversations =
        [
            .. from conversation in Enumerable.Reverse(Conversations)
               where conversation.Includes(player) && conversation.Messages.Count > 0
               let partner = FindPlayer(conversation.GetPartnerId(player))
               where partner != null
               where kind != PersonalListKind || partner != BotAccounts.Admin
               where kind != FriendsListKind || player.Friends.Contains(partner.Id)
               select (conversation, partner),
        ];
        // The page is cut after filtering, so the offset counts only rows of the requested list.
        // Offset 2 and count 2 send the third and fourth latest conversations.
        session.Reply("PM.LIST", reply => reply.WriteList([.. conversations.Skip(offset).Take(count)], (row, entry) =>
        {
            (Conversation conversation, Account partner) = entry;
            // There is a last message because the query leaves out empty conversations.
            Message lastMessage = conversation.Messages[^1];
            row.WriteLong(lastMessage.Time).WriteLong(partner.Id).WriteAsciiString(partner.Name).WriteShort(partner.Avatar)
                .WriteAsciiString("").WriteLong(0).WriteString(lastMessage.Text)
                .WriteBool(conversation.GetUnreadCount(player) == 0).WriteBool(IsOnline(partner));
        }));
    }

    private void SendMessages(Session session, long partnerId, int offset, int count)
    {
        Account player = session.Player;
        Conversation? conversation = Conversations.Find(existing =>
            existing.Includes(player) && existing.GetPartnerId(player) == partnerId);
        // The type matters: on IEnumerable, Reverse yields a reversed copy, while the list's own
        // Reverse would turn the stored messages around. Without a conversation, the client gets
        // an empty list instead of a refusal.
        IEnumerable<Message> messages = conversation?.Messages ?? [];
        session.Reply("PM.LIST", reply => reply.WriteList(
            [.. messages.Reverse().Skip(offset).Take(count)],
            (row, message) => row
                .WriteLong(message.Time).WriteAsciiString(FindPlayer(message.Sender)?.Name ?? "").WriteString(message.Text)));
        // False without a conversation, since a comparison with null is false. Loading any page,
        // even an older one, clears the whole count.
        if (conversation?.GetUnreadCount(player) > 0)
        {
            conversation.MarkAsRead(player); // loading the messages counts as reading them
            SendUnreadCount(player);
        }
    }
}
