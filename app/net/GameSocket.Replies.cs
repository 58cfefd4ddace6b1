namespace Korval.Net;

/// <summary>Matches replies to pending requests, and ends requests that get no reply.</summary>
public sealed partial class GameSocket
{
    /// <summary>
    /// Some commands are used for both requests and events. For such commands, this table contains the fields of the event, so that an event
    /// is not mistaken for a reply. The format is described at <see cref="IncomingMessage.Skip"/>.
    /// </summary>
    private static readonly Dictionary<string, string> eventFormats = new()
    {
        ["PM.CREATE"] = "8au",
        ["INVITE"] = "a12u11",
        ["BROADCAST"] = "aua1",
        ["RAISE"] = "1a44",
        ["SIDE_BET"] = "1121",
    };

    /// <summary>A request that has been sent and can still receive a reply.</summary>
    private sealed class PendingRequest(Action<IncomingMessage>? callback, Action? onFailed, double sentTime)
    {
        public Action<IncomingMessage>? ReplyCallback => callback;
        public Action? FailureCallback { get; set; } = onFailed;
        public double SentTime => sentTime;

        /// <summary>Whether the server may leave out the reply if it grants the request.</summary>
        public bool IsReplyOptional { get; init; }

        /// <summary>Whether no message box appears if the request fails. The failure callback is called in any case.</summary>
        public bool HidesErrors { get; init; }

        /// <summary>Returns true if the caller already knows that the server has granted this request. Null if the caller never knows.</summary>
        public Func<bool>? IsKnownToBeGranted { get; init; }

        /// <summary>Whether the server has probably granted the request. In this case, only a refusal is still treated as the reply.</summary>
        public bool IsPresumedGranted { get => field || IsKnownToBeGranted?.Invoke() == true; set; }

        /// <summary>Whether the caller no longer waits for the reply.</summary>
        public bool IsAbandoned { get; set; }
    }

    /// <summary>
    /// The pending requests of each command number, in the order in which replies are expected. This is the order of sending,
    /// except that new requests are placed before overdue ones.
    /// </summary>
    private readonly Dictionary<int, List<PendingRequest>> pendingRequests = [];

    internal bool IsAwaitingReply(int commandNumber) =>
        pendingRequests.TryGetValue(commandNumber, out List<PendingRequest>? requests)
        && requests.Exists(static request => !request.IsAbandoned && !request.IsReplyOptional);

    internal void PresumeGranted(int commandNumber) =>
        pendingRequests.GetValueOrDefault(commandNumber)?.ForEach(static request => request.IsPresumedGranted = true);

    /// <summary>Stops waiting for the reply to the oldest pending request of this command.</summary>
    internal void Abandon(int commandNumber)
    {
        List<PendingRequest>? requests = pendingRequests.GetValueOrDefault(commandNumber);
        PendingRequest? oldestRequest = requests?.Find(static request => !request.IsAbandoned && !request.IsReplyOptional);
        oldestRequest?.IsAbandoned = true;
    }

    // The server may leave out the reply to some requests. When the next request of the same command is sent, such an earlier request
    // counts as granted, unless its caller checks this with IsKnownToBeGranted. If the server refuses the earlier request after all, the
    // message box still appears.
    private void AddPendingRequest(int commandNumber, PendingRequest request)
    {
        if (!pendingRequests.TryGetValue(commandNumber, out List<PendingRequest>? requests))
        {
            requests = [];
            pendingRequests[commandNumber] = requests;
        }

        foreach (PendingRequest earlier in requests.Where(static earlier => earlier.IsReplyOptional && earlier.IsKnownToBeGranted == null))
        {
            earlier.IsPresumedGranted = true;
            earlier.FailureCallback = null;
        }

        requests.RemoveAll(earlier =>
        {
            if (earlier.IsAbandoned)
            {
                return true;
            }

            bool hasTimedOut = Host.Now - earlier.SentTime > ReplyTimeoutSeconds;
            return earlier.IsReplyOptional && earlier.IsPresumedGranted && (earlier.IsKnownToBeGranted != null || hasTimedOut);
        });

        // The new request goes before the overdue ones. A request is overdue only if the server has sent other frames in the meantime: a
        // server that sends nothing at all is probably just slow, and will still reply in the order of the requests.
        int firstOverdueIndex = requests.FindIndex(earlier => lastReceivedFrameTime - earlier.SentTime > ReplyOverdueSeconds);
        requests.Insert(firstOverdueIndex < 0 ? requests.Count : firstOverdueIndex, request);
    }

    /// <summary>Returns the request to which the next reply of this command belongs, or null if none is pending.</summary>
    private PendingRequest? FindNextPendingRequest(int commandNumber)
    {
        List<PendingRequest>? requests = pendingRequests.GetValueOrDefault(commandNumber);
        return requests?.Find(static request => !request.IsPresumedGranted) ?? requests?.LastOrDefault();
    }

    // Calls the failure callbacks, so that screens that wait for a reply enable their controls again.
    private void FailPendingRequests()
    {
        LastRefusal = "";
        PendingRequest[] failedRequests = [.. pendingRequests.Values
            .SelectMany(static requests => requests)
            .Where(static request => !request.IsAbandoned)];
        pendingRequests.Clear();
        foreach (PendingRequest request in failedRequests)
        {
            if (request.FailureCallback != null)
            {
                Host.RunSafely(Node, request.FailureCallback);
            }
        }
    }

    private void TimeOutRequests()
    {
        foreach ((int commandNumber, List<PendingRequest> requests) in pendingRequests)
        {
            foreach (PendingRequest request in requests)
            {
                if (!request.IsReplyOptional && !request.IsAbandoned && Host.Now - request.SentTime > ReplyTimeoutSeconds)
                {
                    request.IsAbandoned = true;
                    string command = commands.GetName(commandNumber);
                    Host.Log.Warning($"The server has not replied to '{command}'.");
                    ReportNoReply(command, request);
                    return; // a callback may have sent new requests, so the other requests are checked in the next frame
                }
            }
        }
    }

    private void ReportNoReply(string command, PendingRequest request)
    {
        LastRefusal = "";
        if (request.FailureCallback != null) // otherwise no caller waits for the reply
        {
            if (!request.HidesErrors)
            {
                Host.RunSafely(Node, () => RequestRefused?.Invoke(command, NoReplyError));
            }

            Host.RunSafely(Node, request.FailureCallback);
        }
    }

    private void StopReplyTimer(int commandNumber)
    {
        if (commandNumber == awaitedCommand)
        {
            awaitedCommand = -1;
            SilenceSeconds = -1;
        }
    }

    private void HandleReply(IncomingMessage message, string command, PendingRequest request)
    {
        LastRefusal = "";
        // If the player has clicked or typed since the request, a window that opens now must not take the focus.
        Host.Panes.OpensWithoutFocus = Host.Input.LastPressOrKeyTime > request.SentTime;
        try
        {
            if (message.ReadByte() == 0)
            {
                if (request is { IsReplyOptional: true, ReplyCallback: null })
                {
                    // This reply may belong to an earlier request. The server can then still refuse the current request, which
                    // therefore stays pending.
                    pendingRequests[message.CommandNumber].Insert(0, request);
                }

                request.ReplyCallback?.Invoke(message);
                return;
            }

            LastRefusal = message.ReadString();
            if (!request.HidesErrors)
            {
                RequestRefused?.Invoke(command, LastRefusal);
            }
        }
        catch
        {
            ReportNoReply(command, request); // an unreadable reply is treated like a missing reply
            throw;
        }

        request.FailureCallback?.Invoke();
    }

    /// <summary>
    /// Returns whether a message is the reply to a request. Some commands are used for both replies and events, and only
    /// replies begin with a status byte. The message is an event if it has the fields of an event, or if its fields do not
    /// form a valid reply.
    /// </summary>
    private static bool IsReply(IncomingMessage message, string command, PendingRequest request)
    {
        const int RemovedFromTable = 2;
        if (eventFormats.TryGetValue(command, out string? eventFormat) && message.MatchesFormat(eventFormat))
        {
            return false;
        }

        try
        {
            int status = message.ReadByte();
            if (status == 0)
            {
                // If eventFormat is set, the comparison above has already shown that this message is not the event.
                return !request.IsPresumedGranted || eventFormat != null;
            }

            message.ReadString();
            // With status 2, KICK_PLAYER is not a refusal, but the event that removes this player from the table.
            return message.RemainingBytes == 0 && (command, status) != ("KICK_PLAYER", RemovedFromTable);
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
