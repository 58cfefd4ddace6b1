using System.Net.Sockets;
using System.Net.WebSockets;
using System.Threading.Channels;
using Korval.Engine;

namespace Korval.Net;

/// <summary>The link over the network: one frame in each binary message.</summary>
public sealed class WebSocketConnection : IConnection
{
    private const int MaxFrameBytes = 4 << 20;

    /// <summary>A server that says nothing is asked for a sign of life, and has as long again to give it.</summary>
    private static readonly TimeSpan keepAliveInterval = TimeSpan.FromSeconds(10);

    /// <summary>How long the last frames and the goodbye have on their way out.</summary>
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(1);

    private readonly Task<Uri> endpoint;
    private readonly ClientWebSocket socket = new();
    private readonly CancellationTokenSource closing = new();
    private readonly Channel<byte[]> outbox = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    private Socket? connection;
    private int closeReported;

    public WebSocketConnection(Uri endpoint) : this(Task.FromResult(endpoint))
    {
        if (endpoint.Scheme is not ("ws" or "wss"))
        {
            throw new ArgumentException($"Unsupported protocol: {endpoint.Scheme}", nameof(endpoint));
        }
    }

    /// <param name="endpoint">The address of a server that is still starting.</param>
    public WebSocketConnection(Task<Uri> endpoint)
    {
        this.endpoint = endpoint;
        socket.Options.KeepAliveInterval = socket.Options.KeepAliveTimeout = keepAliveInterval;
    }

    public event Action? Opened;
    public event Action<byte[]>? Received;
    public event Action<string>? Closed;

    /// <summary>A program that ends waits for it: so the server hears a goodbye.</summary>
    public Task Completion { get; private set; } = Task.CompletedTask;

    public bool IsServerStarting => !endpoint.IsCompleted;

    public void Open() => Completion = Task.Run(RunAsync);

    public void Send(byte[] frame) => outbox.Writer.TryWrite(frame);

    private async Task RunAsync()
    {
        try
        {
            Uri address = await endpoint.WaitAsync(closing.Token).ConfigureAwait(false);
            using HttpMessageInvoker way = new(new SocketsHttpHandler
            {
                UseProxy = !address.IsLoopback, // from there no way leads back to this computer
                ConnectCallback = async (context, stop) =>
                {
                    NetworkStream stream = await TcpConnector.ConnectAsync(context.DnsEndPoint, stop).ConfigureAwait(false);
                    connection = stream.Socket;
                    connection.LingerState = new(true, 0); // what has not left when the link breaks never does: the player is told that it is lost
                    return stream;
                },
            });
            await socket.ConnectAsync(address, way, closing.Token).ConfigureAwait(false);
            Opened?.Invoke();
            Task sending = SendAllAsync();
            await ReceiveAllAsync().ConfigureAwait(false);
            string reason = string.Concat((socket.CloseStatusDescription ?? "").Where(static letter => !char.IsControl(letter)));
            ReportClosed($"the server has closed it: {(int?)socket.CloseStatus} {reason}");
            Dispose();
            await sending.ConfigureAwait(false);
        }
        catch (Exception fault) // whatever it was, the link is gone
        {
            socket.Abort(); // first: whoever hears of it says goodbye, which would still send what waits
            ReportClosed(fault.GetBaseException().Message);
        }

        socket.Dispose();
    }

    private async Task SendAllAsync()
    {
        try
        {
            await foreach (byte[] frame in outbox.Reader.ReadAllAsync(closing.Token).ConfigureAwait(false))
            {
                await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, closing.Token).ConfigureAwait(false);
            }

            connection!.LingerState = new(false, 0); // before a goodbye everything still arrives
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, closing.Token).ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is WebSocketException or IOException or OperationCanceledException or ObjectDisposedException)
        {
            ReportClosed(fault.GetBaseException().Message);
            await closing.CancelAsync().ConfigureAwait(false);
        }
    }

    private async Task ReceiveAllAsync()
    {
        byte[] buffer = new byte[16 << 10];
        int length = 0;
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(length), closing.Token).ConfigureAwait(false);
            if (part.MessageType == WebSocketMessageType.Close)
            {
                return;
            }

            length += part.Count;
            if (part.EndOfMessage)
            {
                Received?.Invoke(buffer.AsSpan(0, length).ToArray());
                length = 0;
            }
            else if (length == buffer.Length)
            {
                if (length >= MaxFrameBytes)
                {
                    throw new IOException("A frame is too long.");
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

    /// <summary>What waits is still sent, then a goodbye.</summary>
    public void Dispose()
    {
        outbox.Writer.TryComplete();
        closing.CancelAfter(closeTimeout);
    }
}
