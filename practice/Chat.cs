using Korval.Net;

namespace Korval.Practice;

/// <summary>What is said to all, where the regulars keep up a conversation, and what is said at each table.</summary>
public sealed class Chat
{
    public const int LongestLine = 255;

    private const int Everywhere = 1, AtTable = 4;
    private const int Plain = 0, Emoticon = 1, QuickMessage = 2;
    private const int Remembered = 200;

    private readonly record struct Line(long Time, string Sender, string Text);

    private readonly PracticeServer server;
    private readonly Random random;
    private readonly Dictionary<string, List<Line>> rooms = [];
    private readonly Queue<string[]> topics = new();

    internal Chat(PracticeServer server)
    {
        this.server = server;
        random = server.Options.MakeRandom();
        server.OnPlayer("CHAT.SUBS", static (session, _) => session.Reply("CHAT.SUBS"));
        server.OnPlayer("CHAT.LOAD", Load);
        server.OnPlayer("CHAT.SEND", Send);
        server.OnPlayer("BROADCAST", SendToTable);
        for (int i = 0; i < 20; i++)
        {
            foreach ((Account speaker, string text) in NextTopic())
            {
                Remember("", speaker.Name, text);
            }
        }

        server.Clock.Run(Talk());
    }

    // ---- the conversation of the regulars

    private IEnumerator<double> Talk()
    {
        while (true)
        {
            yield return 2 + random.NextDouble() * 8;
            foreach ((Account speaker, string text) in NextTopic())
            {
                Say(speaker, text);
                yield return 2 + random.NextDouble() * 4;
            }
        }
    }

    private IEnumerable<(Account Speaker, string Text)> NextTopic()
    {
        if (topics.Count == 0)
        {
            string[][] mixed = [.. SmallTalk.Topics];
            random.Shuffle(mixed);
            Array.ForEach(mixed, topics.Enqueue);
        }

        Account[] speakers = [.. Regulars.All];
        random.Shuffle(speakers);
        return topics.Dequeue().Select((line, i) =>
            line.StartsWith("admin: ", StringComparison.Ordinal) ? (Regulars.Admin, line[7..])
            : line.StartsWith("1: ", StringComparison.Ordinal) ? (speakers[0], line[3..])
            : (speakers[i], line));
    }

    // ---- to all

    /// <summary>Clients know two events for it.</summary>
    public void Say(Account speaker, string text)
    {
        Remember("", speaker.Name, text);
        Tell("CHAT.MSG", note => note.WriteByte(Everywhere).WriteAsciiString(speaker.Name).WriteString(text));
        Tell("BROADCAST", Words(speaker, text, Plain));

        void Tell(string command, Action<OutgoingRequest> words)
        {
            if (command != server.Options.Unsaid)
            {
                server.Everyone(command, words);
            }
        }
    }

    private static Action<OutgoingRequest> Words(Account speaker, string text, int kind, string emoticon = "") => note => note
        .WriteAsciiString(speaker.Name).WriteString(text).WriteAsciiString(emoticon).WriteByte(kind);

    private void Send(Session session, IncomingMessage request)
    {
        string text = request.ReadString();
        if (request.ReadByte() != Everywhere)
        {
            throw new RefusedException("Không tìm thấy kênh trò chuyện này.");
        }

        Check(session, text);
        session.Reply("CHAT.SEND");
        Say(session.Account!, text);
        if (random.Next(3) > 0)
        {
            Account friend = Regulars.All[random.Next(Regulars.All.Count)];
            server.Clock.After(2 + random.NextDouble() * 4, () => Say(friend, SmallTalk.Answer(text, null, random)));
        }
    }

    /// <summary>Refuses what nobody wants to read.</summary>
    internal void Check(Session session, string text)
    {
        if (string.IsNullOrWhiteSpace(text))
        {
            throw new RefusedException("Vui lòng nhập tin nhắn");
        }

        if (text.Length > LongestLine)
        {
            throw new RefusedException("Tin nhắn quá dài.");
        }

        server.Pace.Check(session.Player, "nhắn");
    }

    // ---- at a table

    /// <summary>Somebody at a table speaks, or shows an emoticon.</summary>
    public void SayAtTable(string path, Account speaker, string text, string emoticon = "")
    {
        Remember(path, speaker.Name, text);
        int kind = emoticon.Length > 0 ? Emoticon : QuickMessage;
        foreach (Session listener in server.Sessions.Where(session => session.Account != null && session.Path == path).ToArray())
        {
            listener.Push("BROADCAST", Words(speaker, text, kind, emoticon));
        }
    }

    private static bool IsTable(string path) => path.Count(letter => letter == '.') == 3;

    private void SendToTable(Session session, IncomingMessage request)
    {
        string text = request.ReadString(), emoticon = request.ReadAsciiString();
        int kind = request.ReadByte();
        if (!IsTable(session.Path))
        {
            throw new RefusedException("Bạn không ở bàn chơi.");
        }

        if (kind is not (Emoticon or QuickMessage) || (kind == Emoticon) != (emoticon.Length > 0))
        {
            throw new RefusedException("Yêu cầu không hợp lệ.");
        }

        Check(session, text);
        session.Reply("BROADCAST");
        SayAtTable(session.Path, session.Account!, text, emoticon);
        if (server.Places.TableOf(session) is { } table)
        {
            server.Clock.After(2 + random.NextDouble() * 3, () => AnswerAtTable(table, text, emoticon));
        }
    }

    // One of the house's players there, now and then, in the same kind.
    private void AnswerAtTable(CardTable table, string text, string emoticon)
    {
        Account[] free = [.. table.Seats.Where(seat => seat.IsBot).Select(seat => seat.Player)];
        if (free.Length > 0 && random.Next(3) > 0)
        {
            string answer = emoticon.Length > 0 ? emoticon : SmallTalk.Answer(text, null, random, isAtTable: true);
            SayAtTable(table.Order.Path, free[random.Next(free.Length)], answer, emoticon);
        }
    }

    // ---- what was said before

    private void Remember(string room, string sender, string text)
    {
        if (!rooms.TryGetValue(room, out List<Line>? lines))
        {
            rooms[room] = lines = [];
        }

        lines.AddLast(new(server.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), sender, text), Remembered);
    }

    /// <summary>A table has closed; nobody will ask what was said there.</summary>
    internal void Forget(string path) => rooms.Remove(path);

    private void Load(Session session, IncomingMessage request)
    {
        int channel = request.ReadByte(), offset = request.ReadByte(), count = request.ReadByte();
        string? room = channel == Everywhere ? "" : channel == AtTable && IsTable(session.Path) ? session.Path : null;
        IEnumerable<Line> lines = room == null ? [] : rooms.GetValueOrDefault(room, []);
        session.Reply("CHAT.LOAD", reply => reply.WriteList(
            [.. lines.Reverse().Skip(Math.Max(0, offset)).Take(Math.Clamp(count, 0, 100))],
            static (row, line) => row.WriteLong(line.Time).WriteAsciiString(line.Sender).WriteString(line.Text)));
    }
}
