using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// Runs the practice server as a separate process, which all windows with the same data folder share. It outlives each window and ends
/// by itself when it is no longer needed.
/// </summary>
public static class StandaloneServer
{
    private static readonly TimeSpan maxIdleTime = TimeSpan.FromSeconds(5), lockTimeout = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan retryDelay = TimeSpan.FromMilliseconds(50), oneSecond = TimeSpan.FromSeconds(1);

    /// <summary>Runs until the last window has closed and no player's match is left. Does nothing if the folder already has a server.</summary>
    /// <param name="makeServer">Creates the server. Called after the lock has been taken, so the saved accounts are up to date.</param>
    /// <param name="stop">Ends the server immediately. All bets of running matches are refunded.</param>
    public static async Task RunAsync(string folder, Log log, Func<PracticeServer> makeServer, CancellationToken stop)
    {
        ServerRegistration registration = new(folder);
        using LockFile? serverLock = await TakeLockAsync(registration, stop).ConfigureAwait(false);
        if (serverLock == null)
        {
            return; // another server is running
        }

        registration.RemoveAddress(); // a server that was killed has not removed its address
        await using WebServer web = await WebServer.StartAsync(makeServer()).ConfigureAwait(false);
        log.Info($"The practice server runs at {web.WebAddress}");
        try
        {
            while (web.IdleTime < maxIdleTime)
            {
                registration.WriteAddress(web.WebAddress);
                while (web.IdleTime < maxIdleTime)
                {
                    await Task.Delay(oneSecond, stop).ConfigureAwait(false);
                }

                registration.RemoveAddress();
                await Task.Delay(oneSecond, stop).ConfigureAwait(false); // a window that has just read the address needs time to connect
            }

            log.Info("The practice server ends because no window uses it any more.");
        }
        catch (OperationCanceledException)
        {
            log.Info("The practice server ends because it has been asked to stop.");
        }

        registration.RemoveAddress();
    }

    // Tries for a while, because windows also hold the lock for a moment when they check whether a server is running.
    private static async Task<LockFile?> TakeLockAsync(ServerRegistration registration, CancellationToken stop)
    {
        for (TimeSpan waited = default; ; waited += retryDelay)
        {
            if (registration.TryTakeLock() is { } serverLock)
            {
                return serverLock;
            }

            if (waited >= lockTimeout)
            {
                return null;
            }

            await Task.Delay(retryDelay, stop).ConfigureAwait(false);
        }
    }
}
