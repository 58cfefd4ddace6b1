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
    private sealed class PendingRequest(Action<IncomingMessage>? callback, Action? onFailed, double sentTime)
    {
        public Action<IncomingMessage>? Callback => callback;
        public Action? Failed { get; set; } = onFailed;
        public double SentTime => sentTime;

        /// <summary>The server can also leave it unanswered, unless it refuses.</summary>
        public bool IsReplyOptional { get; init; }

        /// <summary>A refusal is told to the caller alone.</summary>
        public bool HidesErrors { get; init; }

        /// <summary>Where the caller follows each of its requests: whether what this one asked for has been seen.</summary>
        public Func<bool>? CheckGranted { get; init; }

        /// <summary>What was asked for has been seen: only a refusal can still be its answer.</summary>
        public bool IsPresumedGranted { get => field || CheckGranted?.Invoke() == true; set; }

        /// <summary>Its caller does not wait any more.</summary>
        public bool IsAbandoned { get; set; }
    }

    /// <summary>By commands, in the order in which the answers are expected: that of the requests, but for overdue ones.</summary>
    private readonly Dictionary<int, List<PendingRequest>> pendingRequests = [];

    internal bool IsAwaitingReply(int command) => pendingRequests.TryGetValue(command, out List<PendingRequest>? sent) && sent.Exists(static reply => !reply.IsAbandoned && !reply.IsReplyOptional);

    internal void MarkGranted(int command) => pendingRequests.GetValueOrDefault(command)?.ForEach(static reply => reply.IsPresumedGranted = true);

    /// <summary>Whoever has asked goes on without an answer.</summary>
    internal void Abandon(int command) => pendingRequests.GetValueOrDefault(command)?.Find(static reply => !reply.IsAbandoned && !reply.IsReplyOptional)?.IsAbandoned = true;

    // An answer that can be left out is not waited for when the next request has gone, unless the caller follows each of them.
    // A refusal is still told to the player.
    private void AddPendingRequest(int command, PendingRequest reply)
    {
        if (!pendingRequests.TryGetValue(command, out List<PendingRequest>? sent))
        {
            pendingRequests[command] = sent = [];
        }

        foreach (PendingRequest before in sent.Where(static before => before.IsReplyOptional && before.CheckGranted == null))
        {
            (before.IsPresumedGranted, before.Failed) = (true, null);
        }

        sent.RemoveAll(before => before.IsAbandoned || (before.IsReplyOptional && before.IsPresumedGranted && (before.CheckGranted != null || Host.Now - before.SentTime > ReplyTimeoutSeconds)));
        int overdue = sent.FindIndex(before => lastFrameTime - before.SentTime > OverdueSeconds); // while nothing at all comes, its answer can still be the next
        sent.Insert(overdue < 0 ? sent.Count : overdue, reply);
    }

    /// <summary>Whose answer comes next.</summary>
    private PendingRequest? FindNextPending(int command)
    {
        List<PendingRequest>? sent = pendingRequests.GetValueOrDefault(command);
        return sent?.Find(static reply => !reply.IsPresumedGranted) ?? sent?.LastOrDefault();
    }

    // Whoever still waits gets its controls back.
    private void FailPendingRequests()
    {
        LastRefusal = "";
        PendingRequest[] waiting = [.. pendingRequests.Values.SelectMany(static sent => sent).Where(static reply => !reply.IsAbandoned)];
        pendingRequests.Clear();
        foreach (PendingRequest reply in waiting)
        {
            if (reply.Failed != null)
            {
                Host.RunSafely(Node, reply.Failed);
            }
        }
    }

    private void TimeOutRequests()
    {
        foreach ((int number, List<PendingRequest> sent) in pendingRequests)
        {
            foreach (PendingRequest reply in sent)
            {
                if (!reply.IsReplyOptional && !reply.IsAbandoned && Host.Now - reply.SentTime > ReplyTimeoutSeconds)
                {
                    reply.IsAbandoned = true;
                    string command = commands.GetName(number);
                    Host.Log.Warning($"'{command}' has not been answered.");
                    ReportNoReply(command, reply);
                    return; // the others in the next frame: each can have asked anew
                }
            }
        }
    }

    private void ReportNoReply(string command, PendingRequest reply)
    {
        LastRefusal = "";
        if (reply.Failed != null) // else nobody waits
        {
            if (!reply.HidesErrors)
            {
                Host.RunSafely(Node, () => RequestRefused?.Invoke(command, NoReply));
            }

            Host.RunSafely(Node, reply.Failed);
        }
    }

    private void StopReplyTimer(int command)
    {
        if (command == awaitedCommand)
        {
            (awaitedCommand, CurrMessTime) = (-1, -1);
        }
    }

    private void HandleReply(IncomingMessage message, string command, PendingRequest reply)
    {
        LastRefusal = "";
        Host.Panes.OpensWithoutFocus = Host.Input.LastPressOrKeyTime > reply.SentTime; // he has gone on to something else
        try
        {
            if (message.ReadByte() == 0)
            {
                if (reply is { IsReplyOptional: true, Callback: null })
                {
                    pendingRequests[message.CommandNumber].Insert(0, reply); // only a refusal is news, and this may have been for the request before
                }

                reply.Callback?.Invoke(message);
                return;
            }

            LastRefusal = message.ReadString();
            if (!reply.HidesErrors)
            {
                RequestRefused?.Invoke(command, LastRefusal);
            }
        }
        catch
        {
            ReportNoReply(command, reply); // an answer that cannot be read is no answer
            throw;
        }

        reply.Failed?.Invoke();
    }

    /// <summary>
    /// Some commands are both replies and events, and only replies begin with a status byte. What does not read as a
    /// reply to the end, or does as an event, is one that came while a reply was awaited.
    /// </summary>
    private static bool IsReply(IncomingMessage message, string command, PendingRequest reply)
    {
        const int Removed = 2;
        if (eventFields.TryGetValue(command, out string? fields) && message.HasExactFields(fields))
        {
            return false;
        }

        try
        {
            int status = message.ReadByte();
            if (status == 0)
            {
                return !reply.IsPresumedGranted || fields != null; // what its event would hold is known, and this is none
            }

            message.ReadString();
            return message.RemainingBytes == 0 && (command, status) != ("KICK_PLAYER", Removed); // who sends others away can be sent away himself
        }
        catch (InvalidFrameException)
        {
            return false;
        }
        finally
        {
            message.Rewind();
        }
    }
}
