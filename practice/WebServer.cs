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
/// The practice server on the loopback address: a WebSocket for the game, and the version files and data bundles over
/// HTTP. One loop advances its clock and serves all clients in turn.
/// </summary>
public sealed class WebServer : IAsyncDisposable
{
    /// <summary>More than this passes in one step only while the program sleeps: under a debugger, or with the computer.</summary>
    private const double MaxStepSeconds = 1;

    /// <summary>The window that has started the server may take a while to open.</summary>
    private const int FirstClientTimeoutSeconds = 30;

    private static readonly TimeSpan step = TimeSpan.FromMilliseconds(10);

    private readonly PracticeServer server;
    private readonly WebApplication web;
    private readonly ConcurrentQueue<Client> newClients = [];
    private readonly CancellationTokenSource closing = new();
    private Task loopTask = Task.CompletedTask;
    private double idleSeconds = -FirstClientTimeoutSeconds;

    private WebServer(PracticeServer server, WebApplication web) => (this.server, this.web) = (server, web);

    public int Port { get; private set; }
    public Uri GameAddress => GameAddressOf(DataAddress);
    public string DataAddress => $"http://127.0.0.1:{Port}/";

    /// <summary>
    /// How long nobody has been here, and no match has been played for anybody who has gone. Below zero the first is still awaited.
    /// A busy disk or a computer that sleeps stops the loop, but that is nobody's absence.
    /// </summary>
    public TimeSpan IdleTime => TimeSpan.FromSeconds(Volatile.Read(ref idleSeconds));

    /// <summary>Where the game is played on a server of this kind, by its web address.</summary>
    public static Uri GameAddressOf(string dataAddress) => new(dataAddress.Replace("http:", "ws:") + "ws/gameServer");

    /// <summary>Serves on a port that is free.</summary>
    public static async Task<WebServer> StartAsync(PracticeServer server)
    {
        // An empty one reads no settings and watches no folders: the program can be started from a large one.
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new() { ContentRootPath = AppContext.BaseDirectory });
        builder.WebHost.UseKestrelCore().UseUrls("http://127.0.0.1:0");
        builder.Services.AddRoutingCore();
        WebServer made = new(server, builder.Build());
        made.web.UseWebSockets();
        made.web.Map("/ws/gameServer", made.ServeAsync);
        made.web.MapGet("/{file}", (string file) => server.GetPageText(file) is { } page ? Results.Text(page) : Results.NotFound());
        await made.web.StartAsync().ConfigureAwait(false);
        made.Port = new Uri(made.web.Urls.First()).Port;
        server.Options.WebAddress = made.DataAddress;
        made.loopTask = Task.Factory.StartNew(made.RunLoop, TaskCreationOptions.LongRunning);
        return made;
    }

    // On a thread of its own: those of the pool take three times as much of a processor while nothing happens.
    private void RunLoop()
    {
        List<Client> clients = [];
        long last = server.Options.Time.GetTimestamp();
        while (!closing.Token.WaitHandle.WaitOne(step))
        {
            while (newClients.TryDequeue(out Client? client))
            {
                client.Connect(server);
                clients.Add(client);
            }

            clients.RemoveAll(client => !client.HandleRequests());
            long now = server.Options.Time.GetTimestamp();
            double passed = Math.Min(MaxStepSeconds, server.Options.Time.GetElapsedTime(last, now).TotalSeconds);
            server.Advance(passed);
            last = now;
            Volatile.Write(ref idleSeconds, server.IsInUse ? 0 : idleSeconds + passed);
        }

        server.Dispose();
    }

    private async Task ServeAsync(HttpContext context)
    {
        bool isWebPage = context.Request.Headers.Origin.Count > 0; // any page that a browser here shows could log in
        if (!context.WebSockets.IsWebSocketRequest || !server.AcceptsClients || isWebPage)
        {
            context.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }

        using WebSocket socket = await context.WebSockets.AcceptWebSocketAsync().ConfigureAwait(false);
        using CancellationTokenSource end = CancellationTokenSource.CreateLinkedTokenSource(closing.Token);
        Client client = new(socket, end);
        newClients.Enqueue(client);
        await client.RunAsync(server.Log).ConfigureAwait(false);
    }

    public async ValueTask DisposeAsync()
    {
        await closing.CancelAsync().ConfigureAwait(false);
        await loopTask.ConfigureAwait(false);
        await web.DisposeAsync().ConfigureAwait(false);
    }

    /// <summary>One client's socket, and what waits in both directions. It can never hold up the others.</summary>
    private sealed class Client(WebSocket socket, CancellationTokenSource end)
    {
        private const int MaxRequestBytes = 64 << 10, MaxQueuedRequests = 100, MaxUnreadBytes = 8 << 20;
        private static readonly TimeSpan timeSlice = TimeSpan.FromMilliseconds(4);

        // Who sends faster than he is served waits; who does not read is cut off.
        private readonly Channel<byte[]> requests = Channel.CreateBounded<byte[]>(new BoundedChannelOptions(MaxQueuedRequests) { SingleReader = true, SingleWriter = true });
        private readonly Channel<byte[]> outgoingFrames = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
        private int unreadBytes;
        private Session session = null!;

        // ---- on the server's loop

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

        /// <summary>Answers requests for as long as his share of a step lasts. False when he has gone.</summary>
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

        // ---- on the socket's own tasks

        public async Task RunAsync(Log log)
        {
            Task sending = SendAsync();
            try
            {
                await ReceiveAsync().ConfigureAwait(false);
            }
            catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or IOException or ChannelClosedException)
            {
                log.Debug($"A client has gone: {fault.Message}");
            }

            requests.Writer.TryComplete();
            outgoingFrames.Writer.TryComplete();
            await end.CancelAsync().ConfigureAwait(false);
            await sending.ConfigureAwait(false);
        }

        private async Task ReceiveAsync()
        {
            byte[] buffer = new byte[MaxRequestBytes];
            int length = 0;
            while (true)
            {
                ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(length), end.Token).ConfigureAwait(false);
                length += part.Count;
                if (part.MessageType == WebSocketMessageType.Close || length == buffer.Length)
                {
                    return;
                }

                if (part.EndOfMessage)
                {
                    await requests.Writer.WriteAsync(buffer.AsSpan(0, length).ToArray(), end.Token).ConfigureAwait(false);
                    length = 0;
                }
            }
        }

        private async Task SendAsync()
        {
            try
            {
                await foreach (byte[] frame in outgoingFrames.Reader.ReadAllAsync(end.Token).ConfigureAwait(false))
                {
                    await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, end.Token).ConfigureAwait(false);
                    Interlocked.Add(ref unreadBytes, -frame.Length);
                }

                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, end.Token).ConfigureAwait(false);
            }
            catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or IOException)
            {
                await end.CancelAsync().ConfigureAwait(false);
            }
        }
    }
}
