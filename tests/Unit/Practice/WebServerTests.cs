using System.Diagnostics;
using System.Net.WebSockets;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>The server as programs find it, over real sockets.</summary>
public sealed class WebServerTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-server").FullName;
    private readonly Log log = new();

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private PracticeServer Make() => new(new() { DataFolder = folder, Log = log });

    private static OutgoingRequest WrongLogin() => new OutgoingRequest("LOGIN_EX")
        .WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteAsciiString("maytrang").WriteString("sai rồi");

    [Fact]
    public async Task Nobody_waits_for_somebody_elses_requests()
    {
        const int Requests = 400;
        int served = 0;
        PracticeServer server = Make();
        server.Accounts.Create("maytrang", "matkhau1");
        server.Options.ShouldRefuse = command =>
        {
            served += command == "LOGIN_EX" ? 1 : 0;
            return false;
        };
        await using WebServer web = await WebServer.StartAsync(server);
        using SocketPlayer greedy = await SocketPlayer.Connect(web.DataAddress), player = await SocketPlayer.Connect(web.DataAddress);
        await player.PlayNow();
        for (int i = 0; i < Requests; i++)
        {
            await greedy.Send(WrongLogin()); // to look at each password takes a while
        }

        await player.Ask(new("GET_CURRENT_PATH"));
        Assert.InRange(Volatile.Read(ref served), 0, Requests / 2);
    }

    [Fact]
    public async Task Who_never_reads_is_cut_off()
    {
        PracticeServer server = Make();
        await using WebServer web = await WebServer.StartAsync(server);
        using SocketPlayer deaf = await SocketPlayer.Connect(web.DataAddress);
        await deaf.PlayNow();
        await Assert.ThrowsAnyAsync<Exception>(async () =>
        {
            for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 30;)
            {
                await deaf.Send(new OutgoingRequest("CHAT.LOAD").WriteByte(1).WriteByte(0).WriteByte(100));
            }
        });
        for (int i = 0; i < 100 && server.Sessions.Count > 0; i++)
        {
            await Task.Delay(20);
        }

        Assert.Empty(server.Sessions);
    }

    /// <summary>A browser lets any page of the web open a socket to this computer, and names that page.</summary>
    [Fact]
    public async Task No_web_page_can_play_here()
    {
        await using WebServer web = await WebServer.StartAsync(Make());
        using ClientWebSocket page = new() { Options = { Proxy = null } };
        page.Options.SetRequestHeader("Origin", "https://example.com");
        await Assert.ThrowsAsync<WebSocketException>(() => page.ConnectAsync(web.GameAddress, default));
    }

    /// <summary>A computer that sleeps: its clock jumps.</summary>
    private sealed class Sleeper : TimeProvider
    {
        public long Slept { get; set; }

        public override long GetTimestamp() => Stopwatch.GetTimestamp() + Slept * Stopwatch.Frequency;
    }

    [Fact]
    public async Task Time_that_the_program_slept_through_does_not_run()
    {
        Sleeper time = new();
        PracticeServer server = new(new() { Time = time });
        await using WebServer web = await WebServer.StartAsync(server);
        await Task.Delay(100);
        time.Slept = 300;
        await Task.Delay(100);
        Assert.InRange(server.Clock.Now, 0.05, 20);
        Assert.InRange(web.IdleTime.TotalSeconds, -30, 0); // the first window is still awaited
    }
}
