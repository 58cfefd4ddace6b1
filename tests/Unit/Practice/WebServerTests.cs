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

    private static byte[] Frame(OutgoingRequest request) => request.ToBytes(CommandTable.Standard);

    private static async Task<ClientWebSocket> Connect(string address)
    {
        ClientWebSocket socket = new();
        await socket.ConnectAsync(WebServer.GameAddressOf(address), default);
        return socket;
    }

    private static Task Send(ClientWebSocket socket, OutgoingRequest request) =>
        socket.SendAsync(Frame(request), WebSocketMessageType.Binary, endOfMessage: true, default);

    /// <summary>Asks and waits for the answer.</summary>
    private static async Task<IncomingMessage> Ask(ClientWebSocket socket, OutgoingRequest request)
    {
        await Send(socket, request);
        byte[] buffer = new byte[1 << 20];
        while (true)
        {
            WebSocketReceiveResult part = await socket.ReceiveAsync(buffer, default);
            IncomingMessage message = new(buffer[..part.Count]);
            if (message.CommandNumber == CommandTable.Standard.GetNumber(request.Command))
            {
                Assert.Equal(0, message.ReadByte());
                return message;
            }
        }
    }

    private static OutgoingRequest EnterAsGuest() => new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString("máy");

    private static OutgoingRequest WrongLogin() => new OutgoingRequest("LOGIN_EX")
        .WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteAsciiString("maytrang").WriteString("sai rồi");

    [Fact]
    public async Task Two_programs_share_one_server_and_the_second_runs_it_on()
    {
        SharedServer first = new(folder, log, Make);
        await using SharedServer second = new(folder, log, Make);
        string address = await first.GetAddressAsync();
        Assert.Equal(address, await second.GetAddressAsync());

        using ClientWebSocket one = await Connect(address), two = await Connect(address);
        long guest = (await Ask(one, EnterAsGuest())).ReadLong(), other = (await Ask(two, EnterAsGuest())).ReadLong();
        Assert.NotEqual(guest, other);

        await first.DisposeAsync();
        string next = await second.GetAddressAsync();
        Assert.NotEqual(address, next);
        using ClientWebSocket back = await Connect(next), again = await Connect(next);
        long[] returned = [(await Ask(back, EnterAsGuest())).ReadLong(), (await Ask(again, EnterAsGuest())).ReadLong()];
        Assert.Equal([.. new[] { guest, other }.Order()], returned.Order()); // who was cut off last may be either
    }

    [Fact]
    public async Task Nobody_waits_for_somebody_elses_requests()
    {
        PracticeServer server = Make();
        server.Accounts.Create("maytrang", "matkhau1");
        await using WebServer web = await WebServer.StartAsync(server);
        using ClientWebSocket greedy = await Connect(web.DataAddress), player = await Connect(web.DataAddress);
        await Ask(player, EnterAsGuest());
        for (int i = 0; i < 400; i++)
        {
            await Send(greedy, WrongLogin()); // to look at each password takes a while
        }

        long start = Stopwatch.GetTimestamp();
        await Ask(player, new("GET_CURRENT_PATH"));
        Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 2);
    }

    [Fact]
    public async Task Who_never_reads_is_cut_off()
    {
        PracticeServer server = Make();
        await using WebServer web = await WebServer.StartAsync(server);
        using ClientWebSocket deaf = await Connect(web.DataAddress);
        await Send(deaf, EnterAsGuest());
        await Assert.ThrowsAnyAsync<Exception>(async () =>
        {
            for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 30;)
            {
                await Send(deaf, new OutgoingRequest("CHAT.LOAD").WriteByte(1).WriteByte(0).WriteByte(100));
            }
        });
        for (int i = 0; i < 100 && server.Sessions.Count > 0; i++)
        {
            await Task.Delay(20);
        }

        Assert.Empty(server.Sessions);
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
    }
}
