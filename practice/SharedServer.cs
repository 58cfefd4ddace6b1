using System.Diagnostics;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// A window's way to the practice server of its data folder: it joins the one that runs, or starts one. Only where the folder
/// cannot be written it has a server of its own, within this program.
/// </summary>
/// <param name="start">Starts a <see cref="StandaloneServer"/> as another process.</param>
/// <param name="makeOwnServer">Makes a server that keeps nothing.</param>
public sealed class SharedServer(string folder, Log log, Func<Process?> start, Func<PracticeServer> makeOwnServer) : IAsyncDisposable
{
    private const int MaxStarts = 3;
    private static readonly TimeSpan pause = TimeSpan.FromMilliseconds(50);
    private readonly ServerRegistration registration = new(folder);
    private readonly SemaphoreSlim addressLock = new(1);
    private Process? serverProcess;
    private WebServer? ownServer;

    /// <summary>A server of another build runs here: it has to end before this program can play.</summary>
    public bool IsOtherBuildRunning { get; private set; }

    /// <summary>The web address of the server that runs, as soon as there is one.</summary>
    public async Task<string> GetAddressAsync()
    {
        await addressLock.WaitAsync().ConfigureAwait(false);
        try
        {
            for (int starts = 0; ownServer == null;)
            {
                bool? claimed = IsClaimed();
                bool isStarting = claimed == true || serverProcess is { HasExited: false };
                if (claimed == null || (!isStarting && starts == MaxStarts))
                {
                    log.Warning("The data folder cannot be written: this window plays alone, and nothing is kept.");
                    ownServer = await WebServer.StartAsync(makeOwnServer()).ConfigureAwait(false);
                    break;
                }

                if (!isStarting)
                {
                    starts++;
                    serverProcess?.Dispose();
                    serverProcess = start();
                }

                (string Address, bool IsSameBuild)? found = claimed == true ? await registration.ReadAsync().ConfigureAwait(false) : null;
                IsOtherBuildRunning = found is { IsSameBuild: false };
                if (found is { IsSameBuild: true })
                {
                    return found.Value.Address;
                }

                await Task.Delay(pause).ConfigureAwait(false);
            }

            return ownServer.DataAddress;
        }
        finally
        {
            addressLock.Release();
        }
    }

    /// <summary>None where the folder cannot be written.</summary>
    private bool? IsClaimed()
    {
        try
        {
            return registration.IsClaimed;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public async ValueTask DisposeAsync()
    {
        serverProcess?.Dispose(); // it runs on
        if (ownServer != null)
        {
            await ownServer.DisposeAsync().ConfigureAwait(false);
        }
    }
}
