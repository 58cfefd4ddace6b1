using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// The server as a process of its own, which all windows of a data folder share. It outlives each of them, and ends by itself
/// when nobody needs it any more.
/// </summary>
public static class StandingServer
{
    private static readonly TimeSpan rest = TimeSpan.FromSeconds(5), patience = TimeSpan.FromSeconds(2), moment = TimeSpan.FromMilliseconds(50), second = TimeSpan.FromSeconds(1);

    /// <summary>Runs until the last window has gone and no match is played for anybody. With another server here it ends at once.</summary>
    /// <param name="make">Makes the server, with the accounts as they were saved last.</param>
    /// <param name="stop">Ends it at once: all running stakes go back.</param>
    public static async Task RunAsync(string folder, Log log, Func<PracticeServer> make, CancellationToken stop)
    {
        Doorplate door = new(folder);
        using LockFile? claim = await ClaimAsync(door, stop).ConfigureAwait(false);
        if (claim == null)
        {
            return; // another one runs
        }

        door.Remove(); // a killed one has left it
        await using WebServer web = await WebServer.StartAsync(make()).ConfigureAwait(false);
        log.Info($"The practice server runs at {web.DataAddress}");
        try
        {
            while (web.Unused < rest)
            {
                door.Put(web.DataAddress);
                while (web.Unused < rest)
                {
                    await Task.Delay(second, stop).ConfigureAwait(false);
                }

                door.Remove();
                await Task.Delay(second, stop).ConfigureAwait(false); // who has just read it comes in
            }

            log.Info("The last window has gone.");
        }
        catch (OperationCanceledException)
        {
            log.Info("The practice server has been told to end.");
        }

        door.Remove();
    }

    // A window that looks whether a server runs holds the lock for a blink.
    private static async Task<LockFile?> ClaimAsync(Doorplate door, CancellationToken stop)
    {
        for (TimeSpan waited = default; ; waited += moment)
        {
            if (door.TryClaim() is { } claim)
            {
                return claim;
            }

            if (waited >= patience)
            {
                return null;
            }

            await Task.Delay(moment, stop).ConfigureAwait(false);
        }
    }
}
