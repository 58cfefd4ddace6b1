using Korval.Net;

namespace Korval.Practice;

/// <summary>What is said to all, where the regulars keep up a conversation, and what is said at each table.</summary>
public sealed class Chat
{
    public const int MaxLineLength = 255;

    private const int GeneralChannel = 1, TableChannel = 4;
    private const int PlainKind = 0, EmoticonKind = 1, QuickMessageKind = 2;
    private const int MaxLines = 200;

    private readonly record struct Line(long Time, string Sender, string Text);

    private readonly PracticeServer server;
    private readonly Random random;
    private readonly Dictionary<string, List<Line>> linesByPath = [];
    private readonly Queue<string[]> upcomingTopics = new();

    internal Chat(PracticeServer server)
    {
        this.server = server;
        random = server.Options.MakeRandom();
        server.OnPlayerCommand("CHAT.SUBS", static (session, _) => session.Reply("CHAT.SUBS"));
        server.OnPlayerCommand("CHAT.LOAD", ListLines);
        server.OnPlayerCommand("CHAT.SEND", Send);
        server.OnPlayerCommand("BROADCAST", SendToTable);
        for (int i = 0; i < 20; i++)
        {
            foreach ((Account speaker, string text) in TakeNextTopic())
            {
                StoreLine("", speaker.Name, text);
            }
        }

        server.Clock.RunSteps(RunBotConversation());
    }

    // ---- the conversation of the regulars

    private IEnumerator<double> RunBotConversation()
    {
        while (true)
        {
            yield return 2 + random.NextDouble() * 8;
            foreach ((Account speaker, string text) in TakeNextTopic())
            {
                Say(speaker, text);
                yield return 2 + random.NextDouble() * 4;
            }
        }
    }

    private IEnumerable<(Account Speaker, string Text)> TakeNextTopic()
    {
        if (upcomingTopics.Count == 0)
        {
            string[][] mixed = [.. BotPhrases.Topics];
            random.Shuffle(mixed);
            Array.ForEach(mixed, upcomingTopics.Enqueue);
        }

        Account[] speakers = [.. BotAccounts.All];
        random.Shuffle(speakers);
        return upcomingTopics.Dequeue().Select((line, i) =>
            line.StartsWith("admin: ", StringComparison.Ordinal) ? (BotAccounts.Admin, line[7..])
            : line.StartsWith("1: ", StringComparison.Ordinal) ? (speakers[0], line[3..])
            : (speakers[i], line));
    }

    // ---- to all

    /// <summary>Clients know two events for it.</summary>
    public void Say(Account speaker, string text)
    {
        StoreLine("", speaker.Name, text);
        Broadcast("CHAT.MSG", note => note.WriteByte(GeneralChannel).WriteAsciiString(speaker.Name).WriteString(text));
        Broadcast("BROADCAST", CreateMessageWriter(speaker, text, PlainKind));

        void Broadcast(string command, Action<OutgoingRequest> write)
        {
            if (command != server.Options.SuppressedChatEvent)
            {
                server.Broadcast(command, write);
            }
        }
    }

    private static Action<OutgoingRequest> CreateMessageWriter(Account speaker, string text, int kind, string emoticon = "") => note => note
        .WriteAsciiString(speaker.Name).WriteString(text).WriteAsciiString(emoticon).WriteByte(kind);

    private void Send(Session session, IncomingMessage request)
    {
        string text = request.ReadString();
        if (request.ReadByte() != GeneralChannel)
        {
            throw new RefusedException("Không tìm thấy kênh trò chuyện này.");
        }

        CheckMessage(session, text);
        session.Reply("CHAT.SEND");
        Say(session.Account!, text);
        if (random.Next(3) > 0)
        {
            Account friend = BotAccounts.All[random.Next(BotAccounts.All.Count)];
            server.Clock.After(2 + random.NextDouble() * 4, () => Say(friend, BotPhrases.GetReply(text, null, random)));
        }
    }

    /// <summary>Refuses what nobody wants to read.</summary>
    internal void CheckMessage(Session session, string text)
    {
        if (string.IsNullOrWhiteSpace(text))
        {
            throw new RefusedException("Vui lòng nhập tin nhắn");
        }

        if (text.Length > MaxLineLength)
        {
            throw new RefusedException("Tin nhắn quá dài.");
        }

        server.RateLimiter.Check(session.Player, "nhắn");
    }

    // ---- at a table

    /// <summary>Somebody at a table speaks, or shows an emoticon.</summary>
    public void SayAtTable(string path, Account speaker, string text, string emoticon = "")
    {
        StoreLine(path, speaker.Name, text);
        int kind = emoticon.Length > 0 ? EmoticonKind : QuickMessageKind;
        foreach (Session listener in server.Sessions.Where(session => session.Account != null && session.Path == path).ToArray())
        {
            listener.Push("BROADCAST", CreateMessageWriter(speaker, text, kind, emoticon));
        }
    }

    private static bool IsTablePath(string path) => path.Count(letter => letter == '.') == 3;

    private void SendToTable(Session session, IncomingMessage request)
    {
        string text = request.ReadString(), emoticon = request.ReadAsciiString();
        int kind = request.ReadByte();
        if (!IsTablePath(session.Path))
        {
            throw new RefusedException("Bạn không ở bàn chơi.");
        }

        if (kind is not (EmoticonKind or QuickMessageKind) || (kind == EmoticonKind) != (emoticon.Length > 0))
        {
            throw new RefusedException("Yêu cầu không hợp lệ.");
        }

        CheckMessage(session, text);
        session.Reply("BROADCAST");
        SayAtTable(session.Path, session.Account!, text, emoticon);
        if (server.TableManager.TableOf(session) is { } table)
        {
            server.Clock.After(2 + random.NextDouble() * 3, () => ReplyAtTable(table, text, emoticon));
        }
    }

    // One of the house's players there, now and then, in the same kind.
    private void ReplyAtTable(CardTable table, string text, string emoticon)
    {
        Account[] free = [.. table.Seats.Where(seat => seat.IsBot).Select(seat => seat.Player)];
        if (free.Length > 0 && random.Next(3) > 0)
        {
            string answer = emoticon.Length > 0 ? emoticon : BotPhrases.GetReply(text, null, random, isAtTable: true);
            SayAtTable(table.Settings.Path, free[random.Next(free.Length)], answer, emoticon);
        }
    }

    // ---- what was said before

    private void StoreLine(string room, string sender, string text)
    {
        if (!linesByPath.TryGetValue(room, out List<Line>? lines))
        {
            linesByPath[room] = lines = [];
        }

        lines.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), sender, text), MaxLines);
    }

    /// <summary>A table has closed; nobody will ask what was said there.</summary>
    internal void DeleteTableLines(string path) => linesByPath.Remove(path);

    private void ListLines(Session session, IncomingMessage request)
    {
        int channel = request.ReadByte(), offset = request.ReadByte(), count = request.ReadByte();
        string? room = channel == GeneralChannel ? "" : channel == TableChannel && IsTablePath(session.Path) ? session.Path : null;
        IEnumerable<Line> lines = room == null ? [] : linesByPath.GetValueOrDefault(room, []);
        session.Reply("CHAT.LOAD", reply => reply.WriteList(
            [.. lines.Reverse().Skip(Math.Max(0, offset)).Take(Math.Clamp(count, 0, 100))],
            static (row, line) => row.WriteLong(line.Time).WriteAsciiString(line.Sender).WriteString(line.Text)));
    }
}
