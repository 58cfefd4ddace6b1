/*
 * Carries the general chat and one chat per table, with bots filling both. The constructor
 * registers the commands, fills the general log with bot conversations and starts a loop on the
 * server's clock that keeps adding more. General messages go through Say and table messages
 * through SayAtTable; both record the message before sending it, so CHAT.LOAD can return it later.
 * Player messages are validated and acknowledged first, and may then schedule a bot's answer on
 * the clock.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>The general chat, in which bots talk to each other, and the chat at each table.</summary>
public sealed class Chat
{
    private const int MaxMessageLength = 255;

    /// <summary>
    /// CHAT.LOAD accepts both channels, but CHAT.SEND takes just the general one: table messages
    /// arrive through BROADCAST instead.
    /// </summary>
    private const int GeneralChannel = 1, TableChannel = 4;
    private const int PlainMessageKind = 0, EmoticonMessageKind = 1, QuickMessageKind = 2;
    private const int InitialConversationCount = 20, MaxLoadedMessages = 100;

    private readonly PracticeServer server;
    private readonly Random random;
    private readonly BotConversations botConversations;
    private readonly ChatLog generalLog;
    /// <summary>
    /// A table's log is created by its first message and stays until DeleteTableMessages removes
    /// it.
    /// </summary>
    private readonly Dictionary<string, ChatLog> logsByTablePath = [];

    internal Chat(PracticeServer server)
    {
        this.server = server;
        random = server.Options.MakeRandom();
        botConversations = new(random);
        generalLog = new(server.Options.Time);
        server.OnPlayerCommand("CHAT.SUBS", static (session, _) => session.Reply("CHAT.SUBS"));
        server.OnPlayerCommand("CHAT.LOAD", SendEarlierMessages);
        server.OnPlayerCommand("CHAT.SEND", Send);
        server.OnPlayerCommand("BROADCAST", SendToTable);
        // These messages go straight into the log instead of through Say, so nothing is broadcast
        // for them.
        for (int i = 0; i < InitialConversationCount; i++)
        {
            Array.ForEach(botConversations.TakeNext(), message => generalLog.Add(message.Speaker, message.Text));
        }

        // The first step runs at once but only reaches the first pause, so no bot speaks during
        // construction.
        server.Clock.RunSteps(RunBotConversations());
    }

    private IEnumerator<double> RunBotConversations()
    {
        while (true)
        {
            // Waits 2 to just under 10 seconds. After a conversation this adds to the pause behind
            // its last message, so the next one starts 4 to 16 seconds later.
            yield return 2 + random.NextDouble() * 8;
            foreach ((Account speaker, string text) in botConversations.TakeNext())
            {
                Say(speaker, text);
                yield return 2 + random.NextDouble() * 4;
            }
        }
    }

    // ---- general chat

    /// <summary>
    /// Sends a chat message to all players, in two different events. Clients need only one of them, and show the message only once.
    /// </summary>
    public void Say(Account speaker, string text)
    {
        // The log gets the message once, whichever of the two events is suppressed below.
        generalLog.Add(speaker, text);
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

    /// <summary>
    /// Both chats share this writer, so a change in the order of its fields alters the BROADCAST
    /// event for general and table messages alike.
    /// </summary>
    private static Action<OutgoingRequest> CreateMessageWriter(Account speaker, string text, int kind, string emoticon = "") =>
        message => message.WriteAsciiString(speaker.Name).WriteString(text).WriteAsciiString(emoticon).WriteByte(kind);

    private void Send(Session session, IncomingMessage request)
    {
        string text = request.ReadString();
        if (request.ReadByte() != GeneralChannel)
        {
            throw new RefusedException("Không tìm thấy kênh trò chuyện này.");
        }

        // Validation comes before the reply, so a refused message is neither acknowledged, logged
        // nor broadcast.
        RequireValidMessage(session, text);
        session.Reply("CHAT.SEND");
        Say(session.Player, text);
        // Next(3) gives 0, 1 or 2, so a bot answers in two of three cases. The bot is picked now,
        // but its text is chosen when the timer fires.
        if (random.Next(3) > 0)
        {
            Account bot = BotAccounts.PickRandom(random);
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

        // The limit counts UTF-16 units: 255 pass, 256 are refused.
        if (text.Length > MaxMessageLength)
        {
            throw new RefusedException("Tin nhắn quá dài.");
        }

        // Comes last, so a message refused above never reaches the rate limiter.
        server.RateLimiter.RecordOrRefuse(session.Player, "nhắn");
    }

    // ---- table chat

    /// <summary>Sends a message or an emoticon to all players at a table.</summary>
    public void SayAtTable(string tablePath, Account speaker, string text, string emoticon = "")
    {
        if (!logsByTablePath.TryGetValue(tablePath, out ChatLog? log))
        {
            logsByTablePath[tablePath] = log = new(server.Options.Time);
        }

        log.Add(speaker, text);
        // Receivers are found by location, not by seat, and copied into an array so that sending
        // does not iterate over the live sessions.
        Session[] receivers = [.. server.Sessions.Where(session => session.Account != null && session.LocationPath == tablePath)];
        foreach (Session receiver in receivers)
        {
            receiver.SendEvent("BROADCAST", CreateMessageWriter(speaker, text, GetTableMessageKind(emoticon), emoticon));
        }
    }

    /// <summary>
    /// Table messages are never of the plain kind; an empty emoticon makes them quick messages.
    /// </summary>
    private static int GetTableMessageKind(string emoticon) => emoticon.Length > 0 ? EmoticonMessageKind : QuickMessageKind;

    private void SendToTable(Session session, IncomingMessage request)
    {
        string text = request.ReadString();
        string emoticon = request.ReadAsciiString();
        int kind = request.ReadByte();
        if (!session.IsAtTable)
        {
            throw new RefusedException("Bạn không ở bàn chơi.");
        }

        // The kind the client sends must agree with its emoticon: without an emoticon, kind 2
        // passes while 0 and 1 are refused.
        if (kind != GetTableMessageKind(emoticon))
        {
            throw new RefusedException("Yêu cầu không hợp lệ.");
        }

        // The text is required even when an emoticon is sent.
        RequireValidMessage(session, text);
        session.Reply("BROADCAST");
        SayAtTable(session.LocationPath, session.Player, text, emoticon);
        if (server.TableManager.TableOf(session) is { } table)
        {
            server.Clock.After(2 + random.NextDouble() * 3, () => ReplyAsBotAtTable(table, text, emoticon));
        }
    }

    // In two of three cases, a bot at the table replies: to an emoticon with the same emoticon, to a message with a text.
    private void ReplyAsBotAtTable(CardTable table, string text, string emoticon)
    {
        // Looks up the bots when the timer fires, so one that left the table during the delay is
        // not picked.
        Account[] bots = [.. table.Seats.Where(seat => seat.IsBot).Select(seat => seat.Player)];
        if (bots.Length > 0 && random.Next(3) > 0)
        {
            string reply = emoticon.Length > 0 ? emoticon : BotPhrases.GetReply(text, null, random, isAtTable: true);
            // Calls SayAtTable directly, so a bot's reply skips the validation and does not
            // trigger another reply.
            SayAtTable(table.Settings.TablePath, bots[random.Next(bots.Length)], reply, emoticon);
        }
    }

    // ---- earlier messages

    /// <summary>Called when a table has closed.</summary>
    internal void DeleteTableMessages(string tablePath) => logsByTablePath.Remove(tablePath);

    private void SendEarlierMessages(Session session, IncomingMessage request)
    {
        int channel = request.ReadByte();
        // A negative offset counts as 0, and a count of 120 is cut to 100.
        int offset = Math.Max(0, request.ReadByte());
        int count = Math.Clamp(request.ReadByte(), 0, MaxLoadedMessages);
        // An unknown channel, a player away from a table and a table without messages all give
        // null, which is answered with an empty list instead of a refusal.
        ChatLog? log = channel switch
        {
            GeneralChannel => generalLog,
            TableChannel when session.IsAtTable => logsByTablePath.GetValueOrDefault(session.LocationPath),
            _ => null,
        };
        session.Reply("CHAT.LOAD", reply => reply.WriteList(
            log?.GetPage(offset, count) ?? [],
            static (row, message) => row.WriteLong(message.Time).WriteAsciiString(message.Sender).WriteString(message.Text)));
    }
}
