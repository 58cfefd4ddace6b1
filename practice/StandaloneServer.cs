using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// The server as a process of its own, which all windows of a data folder share. It outlives each of them, and ends by itself
/// when nobody needs it any more.
/// </summary>
public static class StandaloneServer
{
    private static readonly TimeSpan maxIdleTime = TimeSpan.FromSeconds(5), claimTimeout = TimeSpan.FromSeconds(2), retryDelay = TimeSpan.FromMilliseconds(50), second = TimeSpan.FromSeconds(1);

    /// <summary>Runs until the last window has gone and no match is played for anybody. With another server here it ends at once.</summary>
    /// <param name="makeServer">Makes the server, with the accounts as they were saved last.</param>
    /// <param name="stop">Ends it at once: all running stakes go back.</param>
    public static async Task RunAsync(string folder, Log log, Func<PracticeServer> makeServer, CancellationToken stop)
    {
        ServerRegistration registration = new(folder);
        using LockFile? claim = await ClaimAsync(registration, stop).ConfigureAwait(false);
        if (claim == null)
        {
            return; // another one runs
        }

        registration.RemoveAddress(); // a killed one has left it
        await using WebServer web = await WebServer.StartAsync(makeServer()).ConfigureAwait(false);
        log.Info($"The practice server runs at {web.DataAddress}");
        try
        {
            while (web.IdleTime < maxIdleTime)
            {
                registration.WriteAddress(web.DataAddress);
                while (web.IdleTime < maxIdleTime)
                {
                    await Task.Delay(second, stop).ConfigureAwait(false);
                }

                registration.RemoveAddress();
                await Task.Delay(second, stop).ConfigureAwait(false); // who has just read it comes in
            }

            log.Info("The last window has gone.");
        }
        catch (OperationCanceledException)
        {
            log.Info("The practice server has been told to end.");
        }

        registration.RemoveAddress();
    }

    // A window that looks whether a server runs holds the lock for a blink.
    private static async Task<LockFile?> ClaimAsync(ServerRegistration registration, CancellationToken stop)
    {
        for (TimeSpan waited = default; ; waited += retryDelay)
        {
            if (registration.TryClaim() is { } claim)
            {
                return claim;
            }

            if (waited >= claimTimeout)
            {
                return null;
            }

            await Task.Delay(retryDelay, stop).ConfigureAwait(false);
        }
    }
}
