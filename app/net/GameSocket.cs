using System.Text.RegularExpressions;
using Korval.Engine;

namespace Korval.Net;

/// <summary>
/// The connection to the game server. Handles each message on the main thread: a reply goes to the callback of its request, any
/// other message to the event handler of its command. If the connection is lost, <see cref="ConnectionLost"/> is called. The
/// connection is not restored automatically.
/// </summary>
public sealed class GameSocket(Func<IConnection> createConnection, CommandTable commands) : Component
{
    /// <summary>The connection counts as lost if the server sends neither the awaited reply nor an event for this time.</summary>
    public const double SilenceTimeoutSeconds = 300;
    private const double ConnectTimeoutSeconds = 15;

    /// <summary>
    /// If the reply to a request takes longer than this, the request counts as failed, even if the connection still works. A later reply is
    /// ignored.
    /// </summary>
    public const double ReplyTimeoutSeconds = PendingRequest.TimeoutSeconds;

    /// <summary>The error text that <see cref="RequestRefused"/> receives if the server does not reply.</summary>
    public const string NoReplyError = "NoAnswer";

    private readonly Dictionary<int, Action<IncomingMessage>> eventHandlers = [];
    private readonly SilenceTimer silenceTimer = new();
    private double lastReceivedFrameTime;

    /// <summary>The current connection, which may still be opening. Null after it has been closed or lost.</summary>
    private MainThreadConnection? connection;

    public bool IsConnected => connection is { IsOpen: true };

    internal PendingRequests PendingRequests { get; } = new();

    /// <summary>How long the server has sent nothing. Null while no message is expected.</summary>
    public double? SilenceSeconds => silenceTimer.Seconds;

    /// <summary>Called when the connection is lost or cannot be opened, and when a request is sent without one.</summary>
    public Action? ConnectionLost { get; set; }

    /// <summary>
    /// Called when a request is refused, before the failure callback of the request. Receives the command's name and the
    /// server's error text.
    /// </summary>
    public Action<string, string>? RequestRefused { get; set; }

    /// <summary>The server's error text if the request that ended most recently was refused. Otherwise an empty string.</summary>
    public string LastRefusal { get; private set; } = "";

    // ---- connection

    /// <summary>Opens the connection and waits until it is open or has failed. A failure calls <see cref="ConnectionLost"/>.</summary>
    public IEnumerator<Wait> Connect(Action? onConnected = null)
    {
        if (connection == null)
        {
            connection = new(Host, createConnection(), OnBinary, HandleConnectionLost);
            connection.Open();
        }

        double deadline = Host.Now + ConnectTimeoutSeconds;
        while (connection is { IsOpen: false })
        {
            if (connection.IsServerStarting)
            {
                deadline = Host.Now + ConnectTimeoutSeconds;
            }

            if (Host.Now >= deadline)
            {
                HandleConnectionLost("the server could not be reached in time");
                yield break;
            }

            yield return Wait.NextFrame;
        }

        if (IsConnected)
        {
            onConnected?.Invoke();
        }
    }

    /// <summary>Closes the connection without calling <see cref="ConnectionLost"/>.</summary>
    public void Close()
    {
        CloseConnection();
        FailPendingRequests();
    }

    protected override void OnDestroyed() => CloseConnection();

    private void CloseConnection()
    {
        silenceTimer.Stop();
        connection?.Dispose();
        connection = null;
    }

    private void HandleConnectionLost(string reason)
    {
        Host.Log.Warning($"Connection lost: {reason}");
        CloseConnection();
        Host.Panes.OpenWithoutFocus(() =>
        {
            ConnectionLost?.Invoke();
            FailPendingRequests();
        });
    }

    protected override void OnUpdate(double seconds)
    {
        silenceTimer.Advance(seconds);
        if (silenceTimer.Seconds > SilenceTimeoutSeconds)
        {
            HandleConnectionLost("the server has sent nothing for too long");
        }

        // Only one request in each frame, because the callbacks may send new requests.
        if (PendingRequests.FindTimedOut(Host.Now) is { } request)
        {
            Abandon(request);
            ReportNoReply(request);
        }
    }

    // ---- requests

    /// <param name="canReceiveReply">If false, the event handler receives the reply.</param>
    internal void Send(PendingRequest request, bool canReceiveReply)
    {
        if (!IsConnected)
        {
            request.FailureCallback?.Invoke();
            HandleConnectionLost($"the request '{request.Command}' cannot be sent without a connection");
            return;
        }

        byte[] frame = request.Message.ToBytes(commands);
        int commandNumber = commands.GetNumber(request.Command);
        if (canReceiveReply)
        {
            PendingRequests.Add(commandNumber, request, lastReceivedFrameTime);
        }

        connection!.Send(frame);
        if (Host.Log.IsVerbose)
        {
            Host.Log.Debug($"[SEND] {request.Command}");
        }

        if (request.ExpectedReply == ExpectedReply.Required)
        {
            silenceTimer.OnRequestSent(commandNumber);
        }
    }

    /// <summary>Called when the reply to a request has taken too long. A later reply is ignored.</summary>
    internal void Abandon(PendingRequest request)
    {
        request.Abandon();
        LogNoReply(request);
    }

    private void HandleReply(IncomingMessage message, PendingRequest request)
    {
        LastRefusal = "";
        // If the player has clicked or typed since the request, a window that opens now must not take the focus.
        Host.Panes.OpensWithoutFocus = Host.Input.LastPressOrKeyTime > request.SentTime;
        try
        {
            if (message.ReadByte() == 0)
            {
                if (request.ReplyCallback != null)
                {
                    request.ReplyCallback(message);
                }
                else if (request.ExpectedReply != ExpectedReply.Required)
                {
                    // This reply may belong to an earlier request. The server can then still refuse the current request.
                    PendingRequests.Restore(message.CommandNumber, request);
                }

                return;
            }

            LastRefusal = message.ReadString();
            LogRefusal(request);
            if (!request.HidesErrors)
            {
                RequestRefused?.Invoke(request.Command, LastRefusal);
            }
        }
        catch
        {
            ReportNoReply(request); // an unreadable reply is treated like a missing reply
            throw;
        }

        request.FailureCallback?.Invoke();
    }

    private void LogRefusal(PendingRequest request)
    {
        string text = Regex.Replace(LastRefusal.ReplaceLineEndings(" "), "[0-9]{9,}", "…"); // long numbers can be card codes or phone numbers
        Host.Log.Info($"The server has refused '{request.Command}': {text}");
    }

    private void ReportNoReply(PendingRequest request)
    {
        LastRefusal = "";
        if (request.FailureCallback != null) // otherwise no caller waits for the reply
        {
            if (!request.HidesErrors)
            {
                Host.RunSafely(Node, () => RequestRefused?.Invoke(request.Command, NoReplyError));
            }

            Host.RunSafely(Node, request.FailureCallback);
        }
    }

    private void LogNoReply(PendingRequest request) => Host.Log.Warning($"The server has not replied to '{request.Command}'.");

    // Calls the failure callbacks, so that screens that wait for a reply enable their controls again.
    private void FailPendingRequests()
    {
        LastRefusal = "";
        foreach (PendingRequest request in PendingRequests.RemoveAll())
        {
            if (request.ExpectedReply == ExpectedReply.Required)
            {
                LogNoReply(request);
            }

            if (request is { ExpectedReply: not ExpectedReply.Ignored, FailureCallback: { } onFailed })
            {
                Host.RunSafely(Node, onFailed);
            }
        }
    }

    // ---- received messages

    /// <summary>Sets the handler of an event until the lifetime ends.</summary>
    internal void AddHandler(int commandNumber, Lifetime lifetime, Action<IncomingMessage> handler)
    {
        eventHandlers[commandNumber] = handler;
        lifetime.AtEnd(() =>
        {
            // Another screen may have replaced the handler meanwhile. The new handler stays.
            if (eventHandlers.GetValueOrDefault(commandNumber) == handler)
            {
                eventHandlers.Remove(commandNumber);
            }
        });
    }

    private void OnBinary(byte[] frame)
    {
        lastReceivedFrameTime = Host.Now;
        string command = "?";
        try
        {
            IncomingMessage message = new(frame);
            command = commands.GetName(message.CommandNumber);
            if (Host.Log.IsVerbose)
            {
                Host.Log.Debug($"[RECV] {command}");
            }

            RouteMessage(message, command);
        }
        catch (InvalidFrameException fault)
        {
            // Handlers read the whole message before they change anything, so an invalid frame has no effect.
            Host.Log.Warning($"An invalid frame of '{command}' with {frame.Length} bytes has been ignored. {fault.Message}", fault);
        }
        catch (Exception fault)
        {
            InvalidOperationException explainedFault = new($"The message '{command}' could not be handled: {fault.Message}", fault);
            Host.RunSafely(Node, () => throw explainedFault);
        }
        finally
        {
            Host.Panes.OpensWithoutFocus = false;
        }
    }

    private void RouteMessage(IncomingMessage message, string command)
    {
        int commandNumber = message.CommandNumber;
        Action<IncomingMessage>? handler = eventHandlers.GetValueOrDefault(commandNumber);
        PendingRequest? request = PendingRequests.TakeRequest(message, command, canBeEvent: handler != null);
        if (request != null || !PendingRequests.HasAny(commandNumber)) // some replies go to the event handler
        {
            silenceTimer.OnReplyReceived(commandNumber);
        }

        if (request != null)
        {
            if (request.ExpectedReply != ExpectedReply.Ignored)
            {
                HandleReply(message, request);
            }
        }
        else if (handler != null)
        {
            silenceTimer.OnEventReceived();
            Host.Panes.OpensWithoutFocus = true;
            handler(message);
        }
        else
        {
            Host.Log.Debug($"There is no handler for the event '{command}'.");
        }
    }
}
