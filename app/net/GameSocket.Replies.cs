namespace Korval.Net;

/// <summary>Which frame answers which request, and what becomes of those that nothing answers.</summary>
public sealed partial class GameSocket
{
    /// <summary>The fields of events that could pass for the answer to a request of the same name.</summary>
    private static readonly Dictionary<string, string> eventFields = new()
    {
        ["PM.CREATE"] = "8au",
        ["RAISE"] = "1a44",
    };

    private readonly record struct Reply(Action<IncomingMessage>? Callback, Action? Lost, double Asked)
    {
        public static readonly Reply GivenUp = new(null, null, double.PositiveInfinity);

        /// <summary>The server can also leave it unanswered, unless it refuses.</summary>
        public bool Optional { get; init; }

        /// <summary>A refusal is told to the caller alone.</summary>
        public bool Quiet { get; init; }

        /// <summary>What was asked for has been seen: only a refusal can still be its answer.</summary>
        public bool Seen { get; init; }
    }

    private readonly Dictionary<int, Reply> replyCallbacks = [];

    internal bool Awaits(int command) => replyCallbacks.TryGetValue(command, out Reply reply) && reply != Reply.GivenUp && !reply.Optional;

    internal void MarkSeen(int command)
    {
        if (replyCallbacks.TryGetValue(command, out Reply reply))
        {
            replyCallbacks[command] = reply with { Seen = true };
        }
    }

    // Whoever still waits gets its controls back.
    private void ForgetCallers()
    {
        LastRefusal = "";
        Reply[] waiting = [.. replyCallbacks.Values];
        replyCallbacks.Clear();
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
        foreach ((int number, Reply reply) in replyCallbacks)
        {
            if (!reply.Optional && Host.Now - reply.Asked > LongestAnswer)
            {
                replyCallbacks[number] = Reply.GivenUp;
                string command = commands.NameOf(number);
                Host.Log.Warning($"'{command}' has not been answered.");
                TellUnanswered(command, reply);
                return; // the others in the next frame: each can have asked anew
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
                    replyCallbacks[message.CommandNumber] = reply; // only a refusal is news, and this may have been for the request before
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
                return !reply.Seen;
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
