using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net.WebSockets;
using System.Threading.Channels;
using Korval.Engine;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;

namespace Korval.Practice;

/// <summary>
/// Makes the practice server available on this computer: a WebSocket for the game, and web pages, version files and data bundles over
/// HTTP. One loop advances the server's clock and handles the requests of all clients.
/// </summary>
public sealed class WebServer : IAsyncDisposable
{
    /// <summary>
    /// The clock advances by no more than this time in one step. Otherwise it would jump ahead after the computer was suspended.
    /// </summary>
    private const double MaxClockStepSeconds = 1;

    /// <summary>How long the server waits for its first client. The window that has started the server may need a while to open.</summary>
    private const int FirstClientTimeoutSeconds = 30;

    private static readonly TimeSpan step = TimeSpan.FromMilliseconds(10);

    private readonly PracticeServer server;
    private readonly WebApplication web;
    private readonly ConcurrentQueue<Client> newClients = [];
    private readonly CancellationTokenSource shutdownSource = new();
    private Task loopTask = Task.CompletedTask;
    private double idleSeconds = -FirstClientTimeoutSeconds;
    private int port;

    private WebServer(PracticeServer server, WebApplication web) => (this.server, this.web) = (server, web);

    public Uri WebSocketAddress => GetWebSocketAddress(WebAddress);
    public string WebAddress => $"http://127.0.0.1:{port}/";

    /// <summary>
    /// How long nobody has used the server: no client was connected, and no absent player had Gold at stake. Negative while the server waits
    /// for its first client. The time during which the computer is suspended does not count.
    /// </summary>
    public TimeSpan IdleTime => TimeSpan.FromSeconds(Volatile.Read(ref idleSeconds));

    /// <summary>Returns the WebSocket address that belongs to a server's web address.</summary>
    public static Uri GetWebSocketAddress(string webAddress) => new(webAddress.Replace("http:", "ws:") + "ws/gameServer");

    /// <summary>Starts the web server on a free port.</summary>
    public static async Task<WebServer> StartAsync(PracticeServer server)
    {
        // The default builder would read settings and watch the current folder, which can be very large.
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new() { ContentRootPath = AppContext.BaseDirectory });
        builder.WebHost.UseKestrelCore().UseUrls("http://127.0.0.1:0");
        builder.Services.AddRoutingCore();
        WebServer webServer = new(server, builder.Build());
        webServer.web.UseWebSockets();
        webServer.web.Map("/ws/gameServer", webServer.AcceptClientAsync);
        webServer.web.MapGet("/{file}", (string file) => server.OpenPage(file) is { } page ? Results.Text(page) : Results.NotFound());
        await webServer.web.StartAsync().ConfigureAwait(false);
        webServer.port = new Uri(webServer.web.Urls.First()).Port;
        server.Options.WebAddress = webServer.WebAddress;
        webServer.loopTask = Task.Factory.StartNew(webServer.RunServerLoop, TaskCreationOptions.LongRunning);
        return webServer;
    }

    // This loop has its own thread: on a thread of the pool, an idle server uses three times as much processor time.
    private void RunServerLoop()
    {
        List<Client> clients = [];
        long lastTimestamp = server.Options.Time.GetTimestamp();
        while (!shutdownSource.Token.WaitHandle.WaitOne(step))
        {
            while (newClients.TryDequeue(out Client? client))
            {
                client.Connect(server);
                clients.Add(client);
            }

            clients.RemoveAll(client => !client.HandleRequests());
            long now = server.Options.Time.GetTimestamp();
            double elapsedSeconds = Math.Min(MaxClockStepSeconds, server.Options.Time.GetElapsedTime(lastTimestamp, now).TotalSeconds);
            server.Advance(elapsedSeconds);
            lastTimestamp = now;
            Volatile.Write(ref idleSeconds, server.IsInUse ? 0 : idleSeconds + elapsedSeconds);
        }

        server.Dispose();
    }

    private async Task AcceptClientAsync(HttpContext context)
    {
        // Web pages are refused. Otherwise, any page in a browser on this computer could log in.
        bool isWebPage = context.Request.Headers.Origin.Count > 0;
        if (!context.WebSockets.IsWebSocketRequest || !server.AcceptsClients || isWebPage)
        {
            context.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }

        using WebSocket socket = await context.WebSockets.AcceptWebSocketAsync().ConfigureAwait(false);
        using CancellationTokenSource cancellation = CancellationTokenSource.CreateLinkedTokenSource(shutdownSource.Token);
        Client client = new(socket, cancellation);
        newClients.Enqueue(client);
        await client.RunAsync(server.Log).ConfigureAwait(false);
    }

    public async ValueTask DisposeAsync()
    {
        await shutdownSource.CancelAsync().ConfigureAwait(false);
        await loopTask.ConfigureAwait(false);
        await web.DisposeAsync().ConfigureAwait(false);
    }

    /// <summary>The socket of one client, and its queues in both directions. A slow client never delays the others.</summary>
    private sealed class Client(WebSocket socket, CancellationTokenSource cancellation)
    {
        private const int MaxRequestBytes = 64 << 10, MaxQueuedRequests = 100, MaxUnreadBytes = 8 << 20;
        private static readonly TimeSpan timeSlice = TimeSpan.FromMilliseconds(4);

        // If requests arrive faster than they are handled, the socket is read more slowly. A client that does not read its messages is
        // disconnected.
        private readonly Channel<byte[]> requests = Channel.CreateBounded<byte[]>(
            new BoundedChannelOptions(MaxQueuedRequests) { SingleReader = true, SingleWriter = true });
        private readonly Channel<byte[]> outgoingFrames = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
        private int unreadBytes;
        private Session session = null!;

        // ---- called by the server loop

        public void Connect(PracticeServer server) => session = server.Connect(Deliver, () => outgoingFrames.Writer.TryComplete());

        private void Deliver(byte[] frame)
        {
            if (Interlocked.Add(ref unreadBytes, frame.Length) <= MaxUnreadBytes)
            {
                outgoingFrames.Writer.TryWrite(frame);
            }
            else
            {
                socket.Abort();
            }
        }

        /// <summary>Handles waiting requests for a few milliseconds. Returns false if the client has disconnected.</summary>
        public bool HandleRequests()
        {
            long start = Stopwatch.GetTimestamp();
            while (requests.Reader.TryRead(out byte[]? frame))
            {
                session.Receive(frame);
                if (Stopwatch.GetElapsedTime(start) > timeSlice)
                {
                    return true;
                }
            }

            if (requests.Reader.Completion.IsCompleted)
            {
                session.OnDisconnected();
                return false;
            }

            return true;
        }

        // ---- socket tasks

        public async Task RunAsync(Log log)
        {
            Task sendTask = SendAsync();
            try
            {
                await ReceiveAsync().ConfigureAwait(false);
            }
            catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or IOException
                or ChannelClosedException)
            {
                log.Debug($"A client has disconnected: {fault.Message}");
            }

            requests.Writer.TryComplete();
            outgoingFrames.Writer.TryComplete();
            await cancellation.CancelAsync().ConfigureAwait(false);
            await sendTask.ConfigureAwait(false);
        }

        private async Task ReceiveAsync()
        {
            byte[] buffer = new byte[MaxRequestBytes];
            int length = 0;
            while (true)
            {
                ValueWebSocketReceiveResult result = await socket
                    .ReceiveAsync(buffer.AsMemory(length), cancellation.Token)
                    .ConfigureAwait(false);
                length += result.Count;
                if (result.MessageType == WebSocketMessageType.Close || length == buffer.Length)
                {
                    return;
                }

                if (result.EndOfMessage)
                {
                    await requests.Writer.WriteAsync(buffer.AsSpan(0, length).ToArray(), cancellation.Token).ConfigureAwait(false);
                    length = 0;
                }
            }
        }

        private async Task SendAsync()
        {
            try
            {
                await foreach (byte[] frame in outgoingFrames.Reader.ReadAllAsync(cancellation.Token).ConfigureAwait(false))
                {
                    await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, cancellation.Token).ConfigureAwait(false);
                    Interlocked.Add(ref unreadBytes, -frame.Length);
                }

                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, cancellation.Token).ConfigureAwait(false);
            }
            catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or IOException)
            {
                await cancellation.CancelAsync().ConfigureAwait(false);
            }
        }
    }
}
