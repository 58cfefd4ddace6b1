using System.Net.Sockets;
using System.Net.WebSockets;
using System.Threading.Channels;
using Korval.Engine;

namespace Korval.Net;

/// <summary>A connection over the network. Each binary WebSocket message contains one frame.</summary>
public sealed class WebSocketConnection : IConnection
{
    private const int MaxFrameBytes = 4 << 20;

    /// <summary>
    /// If no data arrives for this time, the client pings the server. If the server does not reply within the same time, the connection
    /// ends.
    /// </summary>
    private static readonly TimeSpan keepAliveInterval = TimeSpan.FromSeconds(10);

    /// <summary>The time that <see cref="Dispose"/> allows for sending the remaining frames and the close message.</summary>
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(1);

    private readonly Task<Uri> endpoint;
    private readonly ClientWebSocket socket = new();
    private readonly CancellationTokenSource cancellation = new();
    private readonly Channel<byte[]> sendQueue = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    private Socket? tcpSocket;
    // 1 after Closed has been raised, otherwise 0.
    private int closeReported;

    public WebSocketConnection(Uri endpoint) : this(Task.FromResult(endpoint))
    {
        if (endpoint.Scheme is not ("ws" or "wss"))
        {
            throw new ArgumentException($"Unsupported protocol: {endpoint.Scheme}", nameof(endpoint));
        }
    }

    /// <param name="endpoint">Completes with the server's address when the server has started.</param>
    public WebSocketConnection(Task<Uri> endpoint)
    {
        this.endpoint = endpoint;
        socket.Options.KeepAliveInterval = socket.Options.KeepAliveTimeout = keepAliveInterval;
    }

    public event Action? Opened;
    public event Action<byte[]>? Received;
    public event Action<string>? Closed;

    /// <summary>
    /// Completes when the connection has ended. The program waits for this task before it exits, so that the remaining frames and the
    /// close message are sent.
    /// </summary>
    public Task Completion { get; private set; } = Task.CompletedTask;

    public bool IsServerStarting => !endpoint.IsCompleted;

    public void Open() => Completion = Task.Run(RunAsync);

    public void Send(byte[] frame) => sendQueue.Writer.TryWrite(frame);

    private async Task RunAsync()
    {
        try
        {
            Uri address = await endpoint.WaitAsync(cancellation.Token).ConfigureAwait(false);
            using HttpMessageInvoker httpInvoker = new(new SocketsHttpHandler
            {
                UseProxy = !address.IsLoopback, // a proxy cannot reach a server on this computer
                ConnectCallback = async (context, cancellationToken) =>
                {
                    NetworkStream stream = await TcpConnector.ConnectAsync(context.DnsEndPoint, cancellationToken).ConfigureAwait(false);
                    tcpSocket = stream.Socket;
                    // If the connection breaks, unsent frames must be discarded, because the player is told that these requests were lost.
                    tcpSocket.LingerState = new(true, 0);
                    return stream;
                },
            });
            await socket.ConnectAsync(address, httpInvoker, cancellation.Token).ConfigureAwait(false);
            Opened?.Invoke();
            Task sendTask = SendQueuedFramesAsync();
            await ReceiveFramesAsync().ConfigureAwait(false);
            string reason = string.Concat((socket.CloseStatusDescription ?? "").Where(static character => !char.IsControl(character)));
            ReportClosed($"the server has closed the connection: {(int?)socket.CloseStatus} {reason}");
            Dispose();
            await sendTask.ConfigureAwait(false);
        }
        catch (Exception fault) // any error ends the connection
        {
            socket.Abort(); // before ReportClosed: its handlers call Dispose, which would still send the waiting frames
            ReportClosed(fault.GetBaseException().Message);
        }

        socket.Dispose();
    }

    private async Task SendQueuedFramesAsync()
    {
        try
        {
            await foreach (byte[] frame in sendQueue.Reader.ReadAllAsync(cancellation.Token).ConfigureAwait(false))
            {
                await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, cancellation.Token).ConfigureAwait(false);
            }

            tcpSocket!.LingerState = new(false, 0); // after a normal close, the operating system still delivers all frames
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, cancellation.Token).ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is WebSocketException or IOException or OperationCanceledException or ObjectDisposedException)
        {
            ReportClosed(fault.GetBaseException().Message);
            await cancellation.CancelAsync().ConfigureAwait(false);
        }
    }

    private async Task ReceiveFramesAsync()
    {
        byte[] buffer = new byte[16 << 10];
        int length = 0;
        while (true)
        {
            ValueWebSocketReceiveResult result = await socket.ReceiveAsync(buffer.AsMemory(length), cancellation.Token).ConfigureAwait(false);
            if (result.MessageType == WebSocketMessageType.Close)
            {
                return;
            }

            length += result.Count;
            if (result.EndOfMessage)
            {
                Received?.Invoke(buffer.AsSpan(0, length).ToArray());
                length = 0;
            }
            else if (length == buffer.Length)
            {
                if (length >= MaxFrameBytes)
                {
                    throw new IOException("The server has sent a frame that is too long.");
                }

                Array.Resize(ref buffer, length * 2);
            }
        }
    }

    private void ReportClosed(string reason)
    {
        if (Interlocked.Exchange(ref closeReported, 1) == 0)
        {
            Closed?.Invoke(reason);
        }
    }

    /// <summary>Sends the waiting frames and a close message, then closes the connection.</summary>
    public void Dispose()
    {
        sendQueue.Writer.TryComplete();
        cancellation.CancelAfter(closeTimeout);
    }
}
