using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Windows that share a server, which is a real process of the program.</summary>
public sealed class SharedServerTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-shared").FullName;
    private readonly List<Process> started = [];

    public void Dispose()
    {
        KillServers();
        Directory.Delete(folder, recursive: true);
    }

    private SharedServer Open(string? elsewhere = null) => new(elsewhere ?? folder, new(), Start, () => new(new() { DataFolder = elsewhere ?? folder, AreAccountsReadOnly = true }));

    private Process Start()
    {
        string program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Korval.exe" : "Korval");
        Process process = Process.Start(new ProcessStartInfo(program, ["practice-server", $"--DataFolder={folder}"])
        {
            Environment = { ["DOTNET_EnableDiagnostics"] = "0" }, // a killed one would leave its pipes in the folder for temporary files
        })!;
        lock (started)
        {
            started.Add(Process.GetProcessById(process.Id)); // the window lets go of its own
        }

        return process;
    }

    private void KillServers() => started.ForEach(static process =>
    {
        process.Kill();
        process.WaitForExit();
    });

    [Fact]
    public async Task Windows_that_open_at_once_share_one_server_and_another_takes_over_when_it_is_killed()
    {
        await using SharedServer one = Open(), two = Open();
        string[] addresses = await Task.WhenAll(one.GetAddressAsync(), two.GetAddressAsync());
        Assert.Equal(addresses[0], addresses[1]);
        long guest, friend;
        using (SocketPlayer first = await SocketPlayer.Connect(addresses[0]), second = await SocketPlayer.Connect(addresses[0]))
        {
            (guest, friend) = (await first.PlayNow("1"), await second.PlayNow("2"));
            Assert.NotEqual(guest, friend);
            KillServers();
        }

        string next = await two.GetAddressAsync();
        Assert.Equal(next, await one.GetAddressAsync());
        using (SocketPlayer first = await SocketPlayer.Connect(next), second = await SocketPlayer.Connect(next))
        {
            Assert.Equal((friend, guest), (await second.PlayNow("2"), await first.PlayNow("1")));
        }

        // The last window has gone: so does the server.
        using CancellationTokenSource patience = new(TimeSpan.FromSeconds(60));
        await Task.WhenAll(started.Select(process => process.WaitForExitAsync(patience.Token)));
        Assert.False(File.Exists(Path.Combine(folder, "practice-server.address")));
    }

    [Fact]
    public async Task A_server_of_another_build_has_to_end_first()
    {
        using TcpListener old = new(IPAddress.Loopback, 0);
        old.Start();
        ServerRegistration door = new(folder);
        await using SharedServer window = Open();
        Task<string> address;
        using (door.TryClaim())
        {
            File.WriteAllText(Path.Combine(folder, "practice-server.address"), $"http://127.0.0.1:{((IPEndPoint)old.LocalEndpoint).Port}/");
            address = window.GetAddressAsync();
            while (!window.IsOtherBuildRunning)
            {
                await Task.Delay(10);
            }

            Assert.Empty(started);
        }

        using SocketPlayer player = await SocketPlayer.Connect(await address);
        Assert.False(window.IsOtherBuildRunning);
    }

    [Fact]
    public async Task Where_nothing_can_be_written_a_window_plays_alone()
    {
        string file = Path.Combine(folder, "file");
        File.WriteAllText(file, "");
        await using SharedServer window = Open(Path.Combine(file, "folder"));
        using SocketPlayer player = await SocketPlayer.Connect(await window.GetAddressAsync());
        Assert.NotEqual(0, await player.PlayNow());
        Assert.Empty(started);
    }
}
