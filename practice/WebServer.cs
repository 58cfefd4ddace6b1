using System.Net.WebSockets;
using System.Threading.Channels;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;

namespace Korval.Practice;

/// <summary>
/// The practice server on the loopback address: a WebSocket for the game, and the version files and data bundles over
/// HTTP. One loop advances its clock and handles all frames.
/// </summary>
public sealed class WebServer : IAsyncDisposable
{
    private readonly PracticeServer server;
    private readonly WebApplication web;
    private readonly Channel<Action> inbox = Channel.CreateUnbounded<Action>(new() { SingleReader = true });
    private readonly CancellationTokenSource closing = new();
    private Task loop = Task.CompletedTask;

    private WebServer(PracticeServer server, WebApplication web) => (this.server, this.web) = (server, web);

    public int Port { get; private set; }
    public Uri GameAddress => new($"ws://127.0.0.1:{Port}/ws/gameServer");
    public string DataAddress => $"http://127.0.0.1:{Port}/";

    /// <summary>Serves on a port that is free.</summary>
    public static async Task<WebServer> StartAsync(PracticeServer server)
    {
        WebApplicationBuilder builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.UseUrls("http://127.0.0.1:0");
        WebServer made = new(server, builder.Build());
        made.web.UseWebSockets();
        made.web.Map("/ws/gameServer", made.ServeAsync);
        made.web.MapGet("/{file}", (string file) => server.Page(file) is { } page ? Results.Text(page) : Results.NotFound());
        await made.web.StartAsync().ConfigureAwait(false);
        made.Port = new Uri(made.web.Urls.First()).Port;
        server.Options.WebAddress = made.DataAddress;
        made.loop = Task.Run(made.LoopAsync);
        return made;
    }

    private async Task LoopAsync()
    {
        using PeriodicTimer timer = new(TimeSpan.FromMilliseconds(10));
        long last = server.Options.Time.GetTimestamp();
        try
        {
            while (await timer.WaitForNextTickAsync(closing.Token).ConfigureAwait(false))
            {
                while (inbox.Reader.TryRead(out Action? call))
                {
                    Guard(call);
                }

                long now = server.Options.Time.GetTimestamp();
                double seconds = server.Options.Time.GetElapsedTime(last, now).TotalSeconds;
                last = now;
                Guard(() => server.Advance(seconds));
            }
        }
        catch (OperationCanceledException)
        {
            server.Dispose();
        }
    }

    private void Guard(Action call)
    {
        try
        {
            call();
        }
        catch (Exception fault)
        {
            server.Log.Error("The practice server stumbled.", fault);
        }
    }

    private async Task ServeAsync(HttpContext context)
    {
        if (!context.WebSockets.IsWebSocketRequest || !server.IsUp)
        {
            context.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }

        using WebSocket socket = await context.WebSockets.AcceptWebSocketAsync().ConfigureAwait(false);
        using CancellationTokenSource end = CancellationTokenSource.CreateLinkedTokenSource(closing.Token);
        Channel<byte[]> outbox = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
        TaskCompletionSource<Session> opened = new(TaskCreationOptions.RunContinuationsAsynchronously);
        inbox.Writer.TryWrite(() => opened.SetResult(server.Connect(frame => outbox.Writer.TryWrite(frame), () => outbox.Writer.TryComplete())));
        Session session = await opened.Task.ConfigureAwait(false);

        Task sending = SendAsync(socket, outbox.Reader, end);
        try
        {
            await ReceiveAsync(socket, session, end.Token).ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or IOException)
        {
            server.Log.Debug($"A client has gone: {fault.Message}");
        }

        inbox.Writer.TryWrite(session.Closed);
        outbox.Writer.TryComplete();
        await end.CancelAsync().ConfigureAwait(false);
        await sending.ConfigureAwait(false);
    }

    private async Task ReceiveAsync(WebSocket socket, Session session, CancellationToken end)
    {
        byte[] buffer = new byte[64 << 10]; // no request is longer
        int length = 0;
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(length), end).ConfigureAwait(false);
            length += part.Count;
            if (part.MessageType == WebSocketMessageType.Close || length == buffer.Length)
            {
                return;
            }

            if (part.EndOfMessage)
            {
                byte[] frame = buffer.AsSpan(0, length).ToArray();
                inbox.Writer.TryWrite(() => session.Receive(frame));
                length = 0;
            }
        }
    }

    private static async Task SendAsync(WebSocket socket, ChannelReader<byte[]> outbox, CancellationTokenSource end)
    {
        try
        {
            await foreach (byte[] frame in outbox.ReadAllAsync(end.Token).ConfigureAwait(false))
            {
                await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, end.Token).ConfigureAwait(false);
            }

            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, end.Token).ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException or IOException)
        {
            await end.CancelAsync().ConfigureAwait(false);
        }
    }

    public async ValueTask DisposeAsync()
    {
        await closing.CancelAsync().ConfigureAwait(false);
        await loop.ConfigureAwait(false);
        await web.DisposeAsync().ConfigureAwait(false);
    }
}
