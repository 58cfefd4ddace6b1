namespace Korval.Net;

/// <summary>Which frame answers which request, and what becomes of those that nothing answers.</summary>
public sealed partial class GameSocket
{
    /// <summary>The fields of events that could pass for the answer to a request of the same name.</summary>
    private static readonly Dictionary<string, string> eventFields = new()
    {
        ["PM.CREATE"] = "8au",
        ["INVITE"] = "a12u11",
        ["BROADCAST"] = "aua1",
        ["RAISE"] = "1a44",
        ["SIDE_BET"] = "1121",
    };

    /// <summary>A request that has been sent, and what its answer is for.</summary>
    private sealed class Reply(Action<IncomingMessage>? callback, Action? lost, double asked)
    {
        public Action<IncomingMessage>? Callback => callback;
        public Action? Lost { get; set; } = lost;
        public double Asked => asked;

        /// <summary>The server can also leave it unanswered, unless it refuses.</summary>
        public bool Optional { get; init; }

        /// <summary>A refusal is told to the caller alone.</summary>
        public bool Quiet { get; init; }

        /// <summary>Where the caller follows each of its requests: whether what this one asked for has been seen.</summary>
        public Func<bool>? Settled { get; init; }

        /// <summary>What was asked for has been seen: only a refusal can still be its answer.</summary>
        public bool Seen { get => field || Settled?.Invoke() == true; set; }

        /// <summary>Its caller does not wait any more.</summary>
        public bool GivenUp { get; set; }
    }

    /// <summary>By commands, in the order in which the answers are expected: that of the requests, but for overdue ones.</summary>
    private readonly Dictionary<int, List<Reply>> awaited = [];

    internal bool Awaits(int command) => awaited.TryGetValue(command, out List<Reply>? sent) && sent.Exists(static reply => !reply.GivenUp && !reply.Optional);

    internal void MarkSeen(int command) => awaited.GetValueOrDefault(command)?.ForEach(static reply => reply.Seen = true);

    /// <summary>Whoever has asked goes on without an answer.</summary>
    internal void StopAwaiting(int command) => awaited.GetValueOrDefault(command)?.Find(static reply => !reply.GivenUp && !reply.Optional)?.GivenUp = true;

    // An answer that can be left out is not waited for when the next request has gone, unless the caller follows each of them.
    // A refusal is still told to the player.
    private void Await(int command, Reply reply)
    {
        if (!awaited.TryGetValue(command, out List<Reply>? sent))
        {
            awaited[command] = sent = [];
        }

        foreach (Reply before in sent.Where(static before => before.Optional && before.Settled == null))
        {
            (before.Seen, before.Lost) = (true, null);
        }

        sent.RemoveAll(before => before.GivenUp || (before.Optional && before.Seen && (before.Settled != null || Host.Now - before.Asked > LongestAnswer)));
        int overdue = sent.FindIndex(before => heard - before.Asked > Overdue); // while nothing at all comes, its answer can still be the next
        sent.Insert(overdue < 0 ? sent.Count : overdue, reply);
    }

    /// <summary>Whose answer comes next.</summary>
    private Reply? Next(int command)
    {
        List<Reply>? sent = awaited.GetValueOrDefault(command);
        return sent?.Find(static reply => !reply.Seen) ?? sent?.LastOrDefault();
    }

    // Whoever still waits gets its controls back.
    private void ForgetCallers()
    {
        LastRefusal = "";
        Reply[] waiting = [.. awaited.Values.SelectMany(static sent => sent).Where(static reply => !reply.GivenUp)];
        awaited.Clear();
        foreach (Reply reply in waiting)
        {
            if (reply.Lost != null)
            {
                Host.Guard(Node, reply.Lost);
            }
        }
    }

    private void GiveUp()
    {
        foreach ((int number, List<Reply> sent) in awaited)
        {
            foreach (Reply reply in sent)
            {
                if (!reply.Optional && !reply.GivenUp && Host.Now - reply.Asked > LongestAnswer)
                {
                    reply.GivenUp = true;
                    string command = commands.NameOf(number);
                    Host.Log.Warning($"'{command}' has not been answered.");
                    TellUnanswered(command, reply);
                    return; // the others in the next frame: each can have asked anew
                }
            }
        }
    }

    private void TellUnanswered(string command, Reply reply)
    {
        LastRefusal = "";
        if (reply.Lost != null) // else nobody waits
        {
            if (!reply.Quiet)
            {
                Host.Guard(Node, () => Refused?.Invoke(command, NoAnswer));
            }

            Host.Guard(Node, reply.Lost);
        }
    }

    private void StopWaiting(int command)
    {
        if (command == awaitedCommand)
        {
            (awaitedCommand, CurrMessTime) = (-1, -1);
        }
    }

    private void Answer(IncomingMessage message, string command, Reply reply)
    {
        LastRefusal = "";
        Host.Panes.IsUnasked = Host.Input.LastDeed > reply.Asked; // he has gone on to something else
        try
        {
            if (message.ReadByte() == 0)
            {
                if (reply is { Optional: true, Callback: null })
                {
                    awaited[message.CommandNumber].Insert(0, reply); // only a refusal is news, and this may have been for the request before
                }

                reply.Callback?.Invoke(message);
                return;
            }

            LastRefusal = message.ReadString();
            if (!reply.Quiet)
            {
                Refused?.Invoke(command, LastRefusal);
            }
        }
        catch
        {
            TellUnanswered(command, reply); // an answer that cannot be read is no answer
            throw;
        }

        reply.Lost?.Invoke();
    }

    /// <summary>
    /// Some commands are both replies and events, and only replies begin with a status byte. What does not read as a
    /// reply to the end, or does as an event, is one that came while a reply was awaited.
    /// </summary>
    private static bool IsReply(IncomingMessage message, string command, Reply reply)
    {
        const int Removed = 2;
        if (eventFields.TryGetValue(command, out string? fields) && message.Holds(fields))
        {
            return false;
        }

        try
        {
            int status = message.ReadByte();
            if (status == 0)
            {
                return !reply.Seen || fields != null; // what its event would hold is known, and this is none
            }

            message.ReadString();
            return message.Left == 0 && (command, status) != ("KICK_PLAYER", Removed); // who sends others away can be sent away himself
        }
        catch (ShortFrameException)
        {
            return false;
        }
        finally
        {
            message.Rewind();
        }
    }
}
