using Korval.Net;

namespace Korval.Practice;

/// <summary>Messages from one player to another. Regulars write back, and one of them welcomes who is new.</summary>
public sealed class PrivateMessages
{
    private const int Conversations = 2, Messages = 3;

    private readonly record struct Message(long Time, Account Sender, string Text);

    private sealed class Conversation(Account one, Account other)
    {
        public List<Message> Messages { get; } = [];

        /// <summary>Who has how many messages to read.</summary>
        public Dictionary<Account, int> Unread { get; } = new() { [one] = 0, [other] = 0 };

        public bool Includes(Account player) => player == one || player == other;
        public Account PartnerOf(Account player) => player == one ? other : one;
    }

    private readonly PracticeServer server;
    private readonly Random random;
    private readonly List<Conversation> conversations = []; // the latest last

    internal PrivateMessages(PracticeServer server)
    {
        this.server = server;
        random = server.Options.Seed is { } seed ? new(seed) : new();
        server.OnPlayer("PM.SUBS", static (session, _) => session.Reply("PM.SUBS"));
        server.OnPlayer("PM.LIST", List);
        server.OnPlayer("PM.CREATE", Create);
        server.LoggedIn += session =>
        {
            Account player = session.Account!;
            server.Clock.After(1, () => TellUnread(player));
            server.Clock.After(40, () => Welcome(player));
        };
    }

    private void Welcome(Account player)
    {
        if (server.SessionOf(player) != null && !conversations.Exists(conversation => conversation.Includes(player)))
        {
            Write(Regulars.All[random.Next(Regulars.All.Count)], player, SmallTalk.Welcomes[random.Next(SmallTalk.Welcomes.Length)]);
        }
    }

    /// <summary>Brings a message to a player, who may be away.</summary>
    public void Write(Account sender, Account receiver, string text)
    {
        Conversation conversation = conversations.Find(known => known.Includes(sender) && known.Includes(receiver)) ?? new(sender, receiver);
        conversations.Remove(conversation);
        conversations.Add(conversation);
        conversation.Messages.Add(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), sender, text));
        conversation.Unread[receiver]++;
        server.SessionOf(receiver)?.Push("PM.CREATE", note => note.WriteLong(sender.Id).WriteAsciiString(sender.Name).WriteString(text));
        TellUnread(receiver);
    }

    private void TellUnread(Account player)
    {
        int unread = conversations.Where(conversation => conversation.Includes(player)).Sum(conversation => conversation.Unread[player]);
        server.SessionOf(player)?.Push("PM.UNREAD", note => note.WriteInt(unread));
    }

    private void Create(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString(), text = request.ReadString();
        Account sender = session.Account!;
        Account receiver = Regulars.Find(name) ?? server.Accounts.Find(name) ?? throw new RefusedException("Không tìm thấy người chơi.");
        if (receiver == sender)
        {
            throw new RefusedException("Bạn không thể nhắn tin cho chính mình.");
        }

        server.Chat.Check(session, text);
        session.Reply("PM.CREATE");
        Write(sender, receiver, text);
        if (Regulars.Includes(receiver))
        {
            server.Clock.After((IsOnline(receiver) ? 2 : 30) + random.NextDouble() * 4, () => WriteBack(receiver, sender, text));
        }
    }

    private void WriteBack(Account regular, Account player, string text)
    {
        Conversation conversation = conversations.First(known => known.Includes(regular) && known.Includes(player));
        conversation.Unread[regular] = 0;
        string? before = conversation.Messages.FindLast(message => message.Sender == regular).Text;
        Write(regular, player, SmallTalk.Answer(text, before, random));
    }

    // ---- lists

    // Every third regular is away; he answers, but later.
    private bool IsOnline(Account player) => Regulars.Includes(player) ? player.Id % 3 != 0 : server.SessionOf(player) != null;

    private void List(Session session, IncomingMessage request)
    {
        switch (request.ReadByte())
        {
            case Conversations:
                ListConversations(session, Math.Max(0, request.ReadByte()), Math.Max(0, request.ReadByte()));
                break;
            case Messages:
                ListMessages(session, request.ReadLong(), Math.Max(0, request.ReadByte()), Math.Max(0, request.ReadByte()));
                break;
            default:
                throw new RefusedException("Sắp ra mắt");
        }
    }

    private void ListConversations(Session session, int offset, int count)
    {
        Account player = session.Account!;
        Conversation[] page = [.. conversations.Where(conversation => conversation.Includes(player)).Reverse().Skip(offset).Take(count)];
        session.Reply("PM.LIST", reply => reply.WriteList(page, (row, conversation) =>
        {
            Account partner = conversation.PartnerOf(player);
            Message last = conversation.Messages[^1];
            row.WriteLong(last.Time).WriteLong(partner.Id).WriteAsciiString(partner.Name).WriteShort(partner.Avatar).WriteAsciiString("").WriteLong(0)
                .WriteString(last.Text).WriteBool(conversation.Unread[player] == 0).WriteBool(IsOnline(partner));
        }));
    }

    private void ListMessages(Session session, long partner, int offset, int count)
    {
        Account player = session.Account!;
        Conversation? conversation = conversations.Find(known => known.Includes(player) && known.PartnerOf(player).Id == partner);
        IEnumerable<Message> messages = conversation?.Messages ?? [];
        session.Reply("PM.LIST", reply => reply.WriteList(
            [.. messages.Reverse().Skip(offset).Take(count)],
            static (row, message) => row.WriteLong(message.Time).WriteAsciiString(message.Sender.Name).WriteString(message.Text)));
        if (conversation?.Unread[player] > 0)
        {
            conversation.Unread[player] = 0; // whoever loads them reads them
            TellUnread(player);
        }
    }
}
