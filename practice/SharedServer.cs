using System.Net.Sockets;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// One practice server for all programs that keep their data in the same folder. The first program runs it and the others
/// join; when it ends, the next one that asks runs it on.
/// </summary>
/// <param name="folder">Where its accounts lie.</param>
/// <param name="make">Makes the server, with the accounts as they were saved last.</param>
public sealed class SharedServer(string folder, Log log, Func<PracticeServer> make) : IAsyncDisposable
{
    private const int MostTries = 50;
    private static readonly TimeSpan pause = TimeSpan.FromMilliseconds(100);
    private readonly SemaphoreSlim one = new(1);
    private readonly string addressFile = Path.Combine(folder, "practice-server.address");

    // Held as long as the server runs; the system lets go of it even when the program is killed.
    private FileStream? claim;
    private WebServer? own;

    /// <summary>The web address of the server that runs, after starting it if there is none.</summary>
    public async Task<string> GetAddressAsync()
    {
        await one.WaitAsync().ConfigureAwait(false);
        try
        {
            for (int tries = 1; own == null; tries++)
            {
                if (TryClaim() || tries == MostTries) // in a folder that cannot be written each plays alone
                {
                    await StartAsync().ConfigureAwait(false);
                }
                else if (await FindOtherAsync().ConfigureAwait(false) is { } other)
                {
                    return other;
                }
                else
                {
                    await Task.Delay(pause).ConfigureAwait(false); // it is starting or ending
                }
            }

            return own.DataAddress;
        }
        finally
        {
            one.Release();
        }
    }

    private bool TryClaim()
    {
        try
        {
            Directory.CreateDirectory(folder);
            claim ??= new(Path.Combine(folder, "practice-server.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    private async Task StartAsync()
    {
        own = await WebServer.StartAsync(make()).ConfigureAwait(false);
        log.Info($"The practice server runs at {own.DataAddress}");
        try
        {
            Files.WriteWhole(addressFile, System.Text.Encoding.ASCII.GetBytes(own.DataAddress));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Warning($"Another window cannot join this one: {fault.Message}");
        }
    }

    private async Task<string?> FindOtherAsync()
    {
        try
        {
            string address = await File.ReadAllTextAsync(addressFile).ConfigureAwait(false);
            using TcpClient probe = new();
            await probe.ConnectAsync("127.0.0.1", new Uri(address).Port).ConfigureAwait(false);
            log.Info("Another window runs the practice server; this one joins it.");
            return address;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or UriFormatException or SocketException)
        {
            return null;
        }
    }

    public async ValueTask DisposeAsync()
    {
        await one.WaitAsync().ConfigureAwait(false); // it may be starting
        if (own != null)
        {
            await own.DisposeAsync().ConfigureAwait(false); // saves, and only then lets go
        }

        claim?.Dispose();
    }
}
