namespace Korval.Net;

/// <summary>The requests that can still receive a reply. Decides whether a message is a reply, and to which request.</summary>
internal sealed class PendingRequests
{
    /// <summary>If a reply takes longer than this, the next reply is assumed to belong to a newer request of the same command.</summary>
    private const double OverdueSeconds = 8;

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

    /// <summary>
    /// The requests of each command number, in the order in which replies are expected. This is the order of sending, except that new
    /// requests are placed before overdue ones.
    /// </summary>
    private readonly Dictionary<int, List<PendingRequest>> requestsByCommand = [];

    public bool HasAny(int commandNumber) => requestsByCommand.GetValueOrDefault(commandNumber) is { Count: > 0 };

    /// <summary>Whether the server has to reply to a pending request of this command.</summary>
    public bool IsAwaitingReply(int commandNumber) =>
        requestsByCommand.TryGetValue(commandNumber, out List<PendingRequest>? requests)
        && requests.Exists(static request => request.ExpectedReply == ExpectedReply.Required);

    public void PresumeGranted(int commandNumber) =>
        requestsByCommand.GetValueOrDefault(commandNumber)?.ForEach(static request => request.PresumeGranted());

    /// <param name="lastReceivedFrameTime">When the server sent its latest message, of any command.</param>
    public void Add(int commandNumber, PendingRequest request, double lastReceivedFrameTime)
    {
        if (!requestsByCommand.TryGetValue(commandNumber, out List<PendingRequest>? requests))
        {
            requests = [];
            requestsByCommand[commandNumber] = requests;
        }

        requests.ForEach(static earlier => earlier.OnNextRequestSent());
        requests.RemoveAll(earlier => earlier.ExpectedReply switch
        {
            ExpectedReply.Ignored => true,
            ExpectedReply.OnlyRefusal => earlier.IsKnownToBeGranted != null || earlier.HasTimedOut(request.SentTime),
            _ => false,
        });

        // A request is overdue only if the server has sent other messages in the meantime. A server that sends nothing at all is probably
        // just slow, and will still reply in the order of the requests.
        int firstOverdueIndex = requests.FindIndex(earlier => lastReceivedFrameTime - earlier.SentTime > OverdueSeconds);
        requests.Insert(firstOverdueIndex < 0 ? requests.Count : firstOverdueIndex, request);
    }

    /// <summary>Removes and returns the request to which a message is the reply. Returns null if the message is an event.</summary>
    /// <param name="command">The name of the message's command.</param>
    /// <param name="canBeEvent">Whether the client handles events of this command. Otherwise any message counts as a reply.</param>
    public PendingRequest? TakeRequest(IncomingMessage message, string command, bool canBeEvent)
    {
        if (requestsByCommand.GetValueOrDefault(message.CommandNumber) is not { Count: > 0 } requests)
        {
            return null;
        }

        PendingRequest request = requests.Find(static request => request.ExpectedReply != ExpectedReply.OnlyRefusal) ?? requests[^1];
        if (canBeEvent && !IsReply(message, command, request))
        {
            return null;
        }

        requests.Remove(request);
        return request;
    }

    /// <summary>Adds a request again whose reply may have belonged to an earlier request. The next reply belongs to this request.</summary>
    public void Restore(int commandNumber, PendingRequest request) => requestsByCommand[commandNumber].Insert(0, request);

    /// <summary>Returns a request whose reply is missing, or null if there is none.</summary>
    public PendingRequest? FindTimedOut(double now)
    {
        foreach (List<PendingRequest> requests in requestsByCommand.Values)
        {
            foreach (PendingRequest request in requests)
            {
                if (request.HasTimedOut(now) && request.ExpectedReply == ExpectedReply.Required)
                {
                    return request;
                }
            }
        }

        return null;
    }

    public PendingRequest[] RemoveAll()
    {
        PendingRequest[] requests = [.. requestsByCommand.Values.SelectMany(static requests => requests)];
        requestsByCommand.Clear();
        return requests;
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
                return request.ExpectedReply != ExpectedReply.OnlyRefusal || eventFormat != null;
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
