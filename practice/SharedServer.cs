using System.Diagnostics;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// Gives a window access to the practice server of its data folder, and starts that server if none is running. If that
/// fails, the window gets a server of its own within this process.
/// </summary>
/// <param name="startServer">Starts a <see cref="StandaloneServer"/> as another process.</param>
/// <param name="makeInProcessServer">Creates a server that saves nothing.</param>
public sealed class SharedServer(string folder, Log log, Func<Process?> startServer, Func<PracticeServer> makeInProcessServer)
    : IAsyncDisposable
{
    private const int MaxStartAttempts = 3;
    private static readonly TimeSpan pollInterval = TimeSpan.FromMilliseconds(50);
    private readonly ServerRegistration registration = new(folder);
    private readonly SemaphoreSlim addressLock = new(1);
    private Process? serverProcess;
    private WebServer? inProcessServer;

    /// <summary>Whether a server of another build is running. This window can play only after that server has ended.</summary>
    public bool IsOtherBuildRunning { get; private set; }

    /// <summary>Waits until the server accepts clients, and returns its web address.</summary>
    public async Task<string> GetAddressAsync()
    {
        await addressLock.WaitAsync().ConfigureAwait(false);
        try
        {
            return inProcessServer?.WebAddress ?? await FindOrStartServerAsync().ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Warning($"The shared practice server cannot be used. This window starts its own, which saves nothing. {fault.Message}");
            inProcessServer = await WebServer.StartAsync(makeInProcessServer()).ConfigureAwait(false);
            return inProcessServer.WebAddress;
        }
        finally
        {
            addressLock.Release();
        }
    }

    /// <summary>Waits until the folder's server accepts clients. Starts the server if none is running.</summary>
    /// <exception cref="IOException">The folder cannot be written, or each server that was started has ended.</exception>
    private async Task<string> FindOrStartServerAsync()
    {
        int startCount = 0;
        while (true)
        {
            bool isLockTaken = registration.IsLockTaken;
            if (!isLockTaken && serverProcess is not { HasExited: false })
            {
                if (startCount == MaxStartAttempts)
                {
                    throw new IOException("The practice server does not stay running.");
                }

                startCount++;
                serverProcess?.Dispose();
                serverProcess = startServer();
            }

            (string Address, bool IsSameBuild)? registeredServer = isLockTaken
                ? await registration.FindServerAsync().ConfigureAwait(false)
                : null;
            bool wasOtherBuildRunning = IsOtherBuildRunning;
            IsOtherBuildRunning = registeredServer is { IsSameBuild: false };
            if (IsOtherBuildRunning && !wasOtherBuildRunning)
            {
                log.Warning("The practice server of another Korval version is running. This window waits until that server has ended.");
            }

            if (registeredServer is { IsSameBuild: true })
            {
                return registeredServer.Value.Address;
            }

            await Task.Delay(pollInterval).ConfigureAwait(false);
        }
    }

    public async ValueTask DisposeAsync()
    {
        serverProcess?.Dispose(); // the server keeps running for other windows
        if (inProcessServer != null)
        {
            await inProcessServer.DisposeAsync().ConfigureAwait(false);
        }
    }
}
