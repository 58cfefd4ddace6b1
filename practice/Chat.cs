using Korval.Net;

namespace Korval.Practice;

/// <summary>The general chat, in which bots talk to each other, and the chat at each table.</summary>
public sealed class Chat
{
    public const int MaxMessageLength = 255;

    private const int GeneralChannel = 1, TableChannel = 4;
    private const int PlainMessageKind = 0, EmoticonMessageKind = 1, QuickMessageKind = 2;
    private const int MaxStoredMessages = 200;

    private readonly record struct StoredMessage(long Time, string Sender, string Text);

    private readonly PracticeServer server;
    private readonly Random random;
    // The messages of the general chat are stored under an empty path.
    private readonly Dictionary<string, List<StoredMessage>> messagesByTablePath = [];
    private readonly Queue<string[]> upcomingConversations = new();

    internal Chat(PracticeServer server)
    {
        this.server = server;
        random = server.Options.MakeRandom();
        server.OnPlayerCommand("CHAT.SUBS", static (session, _) => session.Reply("CHAT.SUBS"));
        server.OnPlayerCommand("CHAT.LOAD", SendEarlierMessages);
        server.OnPlayerCommand("CHAT.SEND", Send);
        server.OnPlayerCommand("BROADCAST", SendToTable);
        for (int i = 0; i < 20; i++)
        {
            foreach ((Account speaker, string text) in TakeNextConversation())
            {
                StoreMessage("", speaker.Name, text);
            }
        }

        server.Clock.RunSteps(RunBotConversation());
    }

    // ---- bot conversations

    private IEnumerator<double> RunBotConversation()
    {
        while (true)
        {
            yield return 2 + random.NextDouble() * 8;
            foreach ((Account speaker, string text) in TakeNextConversation())
            {
                Say(speaker, text);
                yield return 2 + random.NextDouble() * 4;
            }
        }
    }

    private IEnumerable<(Account Speaker, string Text)> TakeNextConversation()
    {
        if (upcomingConversations.Count == 0)
        {
            string[][] shuffledConversations = [.. BotPhrases.Conversations];
            random.Shuffle(shuffledConversations);
            Array.ForEach(shuffledConversations, upcomingConversations.Enqueue);
        }

        Account[] speakers = [.. BotAccounts.LobbyBots];
        random.Shuffle(speakers);
        return upcomingConversations.Dequeue().Select((line, i) => line switch
        {
            _ when line.StartsWith("admin: ", StringComparison.Ordinal) => (BotAccounts.Admin, line[7..]),
            _ when line.StartsWith("1: ", StringComparison.Ordinal) => (speakers[0], line[3..]),
            _ => (speakers[i], line),
        });
    }

    // ---- general chat

    /// <summary>
    /// Sends a chat message to all players, in two different events. Clients need only one of them, and show the message only once.
    /// </summary>
    public void Say(Account speaker, string text)
    {
        StoreMessage("", speaker.Name, text);
        Broadcast("CHAT.MSG", message => message.WriteByte(GeneralChannel).WriteAsciiString(speaker.Name).WriteString(text));
        Broadcast("BROADCAST", CreateMessageWriter(speaker, text, PlainMessageKind));

        void Broadcast(string command, Action<OutgoingRequest> write)
        {
            if (command != server.Options.SuppressedChatEvent)
            {
                server.Broadcast(command, write);
            }
        }
    }

    private static Action<OutgoingRequest> CreateMessageWriter(Account speaker, string text, int kind, string emoticon = "") =>
        message => message.WriteAsciiString(speaker.Name).WriteString(text).WriteAsciiString(emoticon).WriteByte(kind);

    private void Send(Session session, IncomingMessage request)
    {
        string text = request.ReadString();
        if (request.ReadByte() != GeneralChannel)
        {
            throw new RefusedException("Không tìm thấy kênh trò chuyện này.");
        }

        RequireValidMessage(session, text);
        session.Reply("CHAT.SEND");
        Say(session.Account!, text);
        if (random.Next(3) > 0)
        {
            Account bot = BotAccounts.LobbyBots[random.Next(BotAccounts.LobbyBots.Count)];
            server.Clock.After(2 + random.NextDouble() * 4, () => Say(bot, BotPhrases.GetReply(text, null, random)));
        }
    }

    /// <summary>Refuses a message that is empty or too long, or that follows too quickly on the previous ones.</summary>
    internal void RequireValidMessage(Session session, string text)
    {
        if (string.IsNullOrWhiteSpace(text))
        {
            throw new RefusedException("Vui lòng nhập tin nhắn");
        }

        if (text.Length > MaxMessageLength)
        {
            throw new RefusedException("Tin nhắn quá dài.");
        }

        server.RateLimiter.RecordOrRefuse(session.Player, "nhắn");
    }

    // ---- table chat

    /// <summary>Sends a message or an emoticon to all players at a table.</summary>
    public void SayAtTable(string tablePath, Account speaker, string text, string emoticon = "")
    {
        StoreMessage(tablePath, speaker.Name, text);
        int kind = emoticon.Length > 0 ? EmoticonMessageKind : QuickMessageKind;
        Session[] receivers = [.. server.Sessions.Where(session => session.Account != null && session.LocationPath == tablePath)];
        foreach (Session receiver in receivers)
        {
            receiver.SendEvent("BROADCAST", CreateMessageWriter(speaker, text, kind, emoticon));
        }
    }

    private static bool IsTablePath(string path) => path.Count(character => character == '.') == 3;

    private void SendToTable(Session session, IncomingMessage request)
    {
        string text = request.ReadString();
        string emoticon = request.ReadAsciiString();
        int kind = request.ReadByte();
        if (!IsTablePath(session.LocationPath))
        {
            throw new RefusedException("Bạn không ở bàn chơi.");
        }

        if (kind is not (EmoticonMessageKind or QuickMessageKind) || (kind == EmoticonMessageKind) != (emoticon.Length > 0))
        {
            throw new RefusedException("Yêu cầu không hợp lệ.");
        }

        RequireValidMessage(session, text);
        session.Reply("BROADCAST");
        SayAtTable(session.LocationPath, session.Account!, text, emoticon);
        if (server.TableManager.TableOf(session) is { } table)
        {
            server.Clock.After(2 + random.NextDouble() * 3, () => ReplyAsBotAtTable(table, text, emoticon));
        }
    }

    // In two of three cases, a bot at the table replies: to an emoticon with the same emoticon, to a message with a text.
    private void ReplyAsBotAtTable(CardTable table, string text, string emoticon)
    {
        Account[] bots = [.. table.Seats.Where(seat => seat.IsBot).Select(seat => seat.Player)];
        if (bots.Length > 0 && random.Next(3) > 0)
        {
            string reply = emoticon.Length > 0 ? emoticon : BotPhrases.GetReply(text, null, random, isAtTable: true);
            SayAtTable(table.Settings.TablePath, bots[random.Next(bots.Length)], reply, emoticon);
        }
    }

    // ---- earlier messages

    private void StoreMessage(string tablePath, string sender, string text)
    {
        if (!messagesByTablePath.TryGetValue(tablePath, out List<StoredMessage>? messages))
        {
            messagesByTablePath[tablePath] = messages = [];
        }

        messages.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), sender, text), MaxStoredMessages);
    }

    /// <summary>Called when a table has closed.</summary>
    internal void DeleteTableMessages(string tablePath) => messagesByTablePath.Remove(tablePath);

    private void SendEarlierMessages(Session session, IncomingMessage request)
    {
        int channel = request.ReadByte();
        int offset = request.ReadByte();
        int count = request.ReadByte();
        string? tablePath = channel switch
        {
            GeneralChannel => "",
            TableChannel when IsTablePath(session.LocationPath) => session.LocationPath,
            _ => null,
        };
        IEnumerable<StoredMessage> messages = tablePath == null ? [] : messagesByTablePath.GetValueOrDefault(tablePath, []);
        session.Reply("CHAT.LOAD", reply => reply.WriteList(
            [.. messages.Reverse().Skip(Math.Max(0, offset)).Take(Math.Clamp(count, 0, 100))],
            static (row, message) => row.WriteLong(message.Time).WriteAsciiString(message.Sender).WriteString(message.Text)));
    }
}
