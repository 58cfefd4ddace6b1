using System.Diagnostics;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// Gives a window access to the practice server of its data folder, and starts that server if none is running. If the folder cannot be
/// written, the window gets a server of its own within this process.
/// </summary>
/// <param name="startServer">Starts a <see cref="StandaloneServer"/> as another process.</param>
/// <param name="makeInProcessServer">Creates a server that saves nothing.</param>
public sealed class SharedServer(string folder, Log log, Func<Process?> startServer, Func<PracticeServer> makeInProcessServer)
    : IAsyncDisposable
{
    private enum FolderState
    {
        Free,

        /// <summary>A server is running, starting or shutting down.</summary>
        HasServer,
        NotWritable,
    }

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
            if (inProcessServer == null)
            {
                if (await FindOrStartServerAsync().ConfigureAwait(false) is { } address)
                {
                    return address;
                }

                log.Warning("The data folder cannot be written. This window starts its own practice server, which saves nothing.");
                inProcessServer = await WebServer.StartAsync(makeInProcessServer()).ConfigureAwait(false);
            }

            return inProcessServer.WebAddress;
        }
        finally
        {
            addressLock.Release();
        }
    }

    /// <summary>Returns the address of the folder's server; null if the folder cannot be written or no server stays running.</summary>
    private async Task<string?> FindOrStartServerAsync()
    {
        int startCount = 0;
        while (GetFolderState() is var state and not FolderState.NotWritable)
        {
            if (state == FolderState.Free && serverProcess is not { HasExited: false })
            {
                if (startCount == MaxStartAttempts)
                {
                    return null;
                }

                startCount++;
                serverProcess?.Dispose();
                serverProcess = startServer();
            }

            (string Address, bool IsSameBuild)? registeredServer = state == FolderState.HasServer
                ? await registration.FindServerAsync().ConfigureAwait(false)
                : null;
            IsOtherBuildRunning = registeredServer is { IsSameBuild: false };
            if (registeredServer is { IsSameBuild: true })
            {
                return registeredServer.Value.Address;
            }

            await Task.Delay(pollInterval).ConfigureAwait(false);
        }

        return null;
    }

    private FolderState GetFolderState()
    {
        try
        {
            return registration.IsLockTaken ? FolderState.HasServer : FolderState.Free;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return FolderState.NotWritable;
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
