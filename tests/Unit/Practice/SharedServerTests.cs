/*
 * Tests how SharedServer lets several windows find, start and replace one server process.
 * OpenWindow creates a window whose callbacks start a real process or build a server inside the
 * window, and serverProcesses records each process started, so that tests can count, kill or await
 * them. The windows meet through the data folder, where a lock and an address file show that a
 * server is running. Each test has a folder of its own.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Windows that share a practice server. The server runs as a real process.</summary>
public sealed class SharedServerTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-shared").FullName;
    private readonly List<Process> serverProcesses = [];

    public void Dispose()
    {
        // The processes must be gone before the folder is deleted, since they work in it and may
        // hold files open.
        KillServers();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// The last callback builds the server that a window runs itself when it cannot use a shared
    /// one.
    /// </summary>
    private SharedServer OpenWindow(string? otherFolder = null) => new(otherFolder ?? folder, new(), StartServerProcess, () => new(new() { DataFolder = otherFolder ?? folder, AreAccountsReadOnly = true }));

    private Process StartServerProcess()
    {
        string program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Korval.exe" : "Korval");
        Process process = Process.Start(new ProcessStartInfo(program, ["practice-server", $"--DataFolder={folder}"])
        {
            Environment = { ["DOTNET_EnableDiagnostics"] = "0" }, // otherwise a killed process leaves its diagnostic pipes in the folder for temporary files
        })!;
        // Windows ask for an address concurrently, so two calls could add to the list at the same
        // time.
        lock (serverProcesses)
        {
            serverProcesses.Add(Process.GetProcessById(process.Id)); // a separate object, because the window disposes its own
        }

        return process;
    }

    private void KillServers() => serverProcesses.ForEach(static process =>
    {
        process.Kill();
        // Kill only asks for the end of the process, so the wait is needed before anything relies
        // on it.
        process.WaitForExit();
    });

    [Fact]
    public async Task Several_windows_share_one_server_and_start_another_after_a_crash()
    {
        await using SharedServer firstWindow = OpenWindow(), secondWindow = OpenWindow();
        // Both windows start at once on an empty folder, and equal addresses show that they agreed
        // on one server.
        string[] addresses = await Task.WhenAll(firstWindow.GetAddressAsync(), secondWindow.GetAddressAsync());
        Assert.Equal(addresses[0], addresses[1]);
        long firstId, secondId;
        using (SocketPlayer first = await SocketPlayer.Connect(addresses[0]), second = await SocketPlayer.Connect(addresses[0]))
        {
            (firstId, secondId) = (await first.LogInAsGuest("1"), await second.LogInAsGuest("2"));
            Assert.NotEqual(firstId, secondId);
            KillServers();
        }

        string newAddress = await secondWindow.GetAddressAsync();
        Assert.Equal(newAddress, await firstWindow.GetAddressAsync());
        using (SocketPlayer first = await SocketPlayer.Connect(newAddress), second = await SocketPlayer.Connect(newAddress))
        {
            // The guests log in in the opposite order this time. Ids given out by order of arrival
            // would be swapped, so this proves that they were saved before the crash.
            Assert.Equal((secondId, firstId), (await second.LogInAsGuest("2"), await first.LogInAsGuest("1")));
        }

        // The server ends by itself after the last window has closed.
        using CancellationTokenSource timeout = new(TimeSpan.FromSeconds(60));
        // Killed processes count as ended at once; the replacement has 60 seconds before the token
        // cancels the wait and fails the test.
        await Task.WhenAll(serverProcesses.Select(process => process.WaitForExitAsync(timeout.Token)));
        Assert.False(File.Exists(Path.Combine(folder, "practice-server.address")));
    }

    [Fact]
    public async Task A_window_waits_until_the_server_of_another_program_version_has_ended()
    {
        using TcpListener oldServer = new(IPAddress.Loopback, 0);
        // Stands in for the other version's server: it accepts connections on a free port, but
        // never answers a request.
        oldServer.Start();
        ServerRegistration registration = new(folder);
        await using SharedServer window = OpenWindow();
        Task<string> address;
        // Holding the lock makes the server look alive. The address is requested inside this block
        // but awaited only after it, because the window waits for the lock to be released.
        using (registration.TryTakeLock())
        {
            File.WriteAllText(Path.Combine(folder, "practice-server.address"), $"http://127.0.0.1:{((IPEndPoint)oldServer.LocalEndpoint).Port}/");
            address = window.GetAddressAsync();
            while (!window.IsOtherBuildRunning)
            {
                await Task.Delay(10);
            }

            Assert.Empty(serverProcesses);
        }

        using SocketPlayer player = await SocketPlayer.Connect(await address);
        Assert.False(window.IsOtherBuildRunning);
    }

    [Fact]
    public async Task A_window_uses_its_own_server_if_the_data_folder_is_not_writable()
    {
        string file = Path.Combine(folder, "file");
        File.WriteAllText(file, "");
        // The path leads through a regular file, so the folder cannot be created, whatever rights
        // the user has.
        await using SharedServer window = OpenWindow(Path.Combine(file, "folder"));
        using SocketPlayer player = await SocketPlayer.Connect(await window.GetAddressAsync());
        Assert.NotEqual(0, await player.LogInAsGuest());
        // The login worked without a separate process, so the window's own server answered it.
        Assert.Empty(serverProcesses);
    }
}
