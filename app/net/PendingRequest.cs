namespace Korval.Net;

/// <summary>Which replies still belong to a request.</summary>
internal enum ExpectedReply
{
    /// <summary>Any reply. If none arrives in time, the request has failed.</summary>
    Required,

    /// <summary>Any reply, but the server may leave it out if it grants the request.</summary>
    Optional,

    /// <summary>A refusal, because the server has probably granted the request.</summary>
    OnlyRefusal,

    /// <summary>The next reply, which is ignored, because the caller has stopped waiting.</summary>
    Ignored,
}

/// <summary>A request that has been sent and can still receive a reply.</summary>
internal sealed class PendingRequest(
    OutgoingRequest request, Action<IncomingMessage>? onReply, Action? onFailed, double sentTime, bool isReplyOptional = false)
{
    public const double TimeoutSeconds = 60;

    public OutgoingRequest Message => request;
    public string Command => request.Command;
    public Action<IncomingMessage>? ReplyCallback => onReply;

    /// <summary>Called if the request is refused or lost. Null if no caller waits for this.</summary>
    public Action? FailureCallback { get; private set; } = onFailed;
    public double SentTime => sentTime;

    /// <summary>Whether no message box appears if the request fails.</summary>
    public bool HidesErrors { get; init; }

    /// <summary>Returns true if the caller already knows that the server has granted this request. Null if the caller never knows.</summary>
    public Func<bool>? IsKnownToBeGranted { get; init; }

    public ExpectedReply ExpectedReply
    {
        get => IsKnownToBeGranted?.Invoke() == true ? ExpectedReply.OnlyRefusal : field;
        private set;
    } = isReplyOptional ? ExpectedReply.Optional : ExpectedReply.Required;

    public bool HasTimedOut(double now) => now - sentTime > TimeoutSeconds;

    /// <summary>From now on, only a refusal counts as the reply. Has no effect if the caller has already stopped waiting.</summary>
    public void PresumeGranted()
    {
        if (ExpectedReply != ExpectedReply.Ignored)
        {
            ExpectedReply = ExpectedReply.OnlyRefusal;
        }
    }

    /// <summary>Called when the caller stops waiting for the reply, so that the next request of this command can be sent.</summary>
    public void Abandon() => ExpectedReply = ExpectedReply.Ignored;

    /// <summary>
    /// Called when the next request of the same command is sent. If the server may have left out the reply to this request, the request now
    /// counts as granted, unless the caller checks this itself. A refusal that still arrives only shows the message box.
    /// </summary>
    public void OnNextRequestSent()
    {
        if (ExpectedReply is ExpectedReply.Optional or ExpectedReply.OnlyRefusal && IsKnownToBeGranted == null)
        {
            PresumeGranted();
            FailureCallback = null;
        }
    }
}
