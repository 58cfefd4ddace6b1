/*
 * Runs the practice server behind a WebServer and connects through real sockets to test fairness
 * between clients, overload, the Origin header and a suspended computer. Each test starts its own
 * server and uses the address that it reports. The server works in parallel with the test in real
 * time, so the assertions use ranges and time limits instead of exact moments. Tests that use
 * CreateServer keep their data in a temporary folder, which Dispose deletes.
 */
using System.Diagnostics;
using System.Net.WebSockets;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>The practice server with clients that connect through real sockets.</summary>
public sealed class WebServerTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-server").FullName;
    private readonly Log log = new();

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private PracticeServer CreateServer() => new(new() { DataFolder = folder, Log = log });

    /// <summary>
    /// The password differs from the one of the created account, so the server has to check it
    /// before it refuses.
    /// </summary>
    private static OutgoingRequest CreateWrongLogin() => new OutgoingRequest("LOGIN_EX")
        .WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteAsciiString("maytrang").WriteString("sai rồi");

    [Fact]
    public async Task Many_requests_of_one_client_do_not_delay_other_clients()
    {
        const int RequestCount = 400;
        int handledLogins = 0;
        PracticeServer server = CreateServer();
        server.Accounts.Create("maytrang", "matkhau1");
        // Serves only as a counter: returning false lets each command through.
        server.Options.ShouldRefuseCommand = command =>
        {
            handledLogins += command == "LOGIN_EX" ? 1 : 0;
            return false;
        };
        await using WebServer web = await WebServer.StartAsync(server);
        using SocketPlayer busyPlayer = await SocketPlayer.Connect(web.WebAddress), player = await SocketPlayer.Connect(web.WebAddress);
        await player.LogInAsGuest();
        for (int i = 0; i < RequestCount; i++)
        {
            // Does not wait for a reply, so the requests pile up at the server.
            await busyPlayer.Send(CreateWrongLogin()); // checking a password takes a while
        }

        await player.Request(new("GET_CURRENT_PATH"));
        // The other client's reply must arrive while at least 200 of the 400 logins are still
        // unhandled. The counter changes on another thread, hence the volatile read.
        Assert.InRange(Volatile.Read(ref handledLogins), 0, RequestCount / 2);
    }

    [Fact]
    public async Task Clients_with_too_many_unread_messages_are_disconnected()
    {
        PracticeServer server = CreateServer();
        await using WebServer web = await WebServer.StartAsync(server);
        using SocketPlayer player = await SocketPlayer.Connect(web.WebAddress);
        await player.LogInAsGuest();
        await Assert.ThrowsAnyAsync<Exception>(async () =>
        {
            // The replies are never read. Sending fails once the server has closed the connection;
            // if that takes 30 seconds, the loop ends without an exception and the test fails.
            for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 30;)
            {
                await player.Send(new OutgoingRequest("CHAT.LOAD").WriteByte(1).WriteByte(0).WriteByte(100));
            }
        });
        // The server may remove the session slightly later than the client notices, so this waits
        // for up to two seconds.
        for (int i = 0; i < 100 && server.Sessions.Count > 0; i++)
        {
            await Task.Delay(20);
        }

        Assert.Empty(server.Sessions);
    }

    /// <summary>Browsers let any web page open a socket to this computer. The server recognises such a connection by its Origin header.</summary>
    [Fact]
    public async Task Web_pages_cannot_connect_to_the_server()
    {
        await using WebServer web = await WebServer.StartAsync(CreateServer());
        using ClientWebSocket page = new() { Options = { Proxy = null } };
        page.Options.SetRequestHeader("Origin", "https://example.com");
        await Assert.ThrowsAsync<WebSocketException>(() => page.ConnectAsync(web.WebSocketAddress, default));
    }

    /// <summary>A clock that jumps forward, as after the computer has been suspended.</summary>
    private sealed class SuspendableTime : TimeProvider
    {
        public long SuspendedSeconds { get; set; }

        /// <summary>
        /// Timestamps count ticks, so the seconds are multiplied by the tick frequency.
        /// </summary>
        public override long GetTimestamp() => Stopwatch.GetTimestamp() + SuspendedSeconds * Stopwatch.Frequency;
    }

    [Fact]
    public async Task The_server_clock_stops_while_the_computer_is_suspended()
    {
        SuspendableTime time = new();
        PracticeServer server = new(new() { Time = time });
        await using WebServer web = await WebServer.StartAsync(server);
        await Task.Delay(100);
        time.SuspendedSeconds = 300;
        await Task.Delay(100);
        // Far below the 300 seconds of the jump, which therefore must not have been counted.
        Assert.InRange(server.Clock.Now, 0.05, 20);
        Assert.InRange(web.IdleTime.TotalSeconds, -30, 0); // negative: the server still waits for its first client
    }
}
