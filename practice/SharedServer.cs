using System.Diagnostics;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// A window's way to the practice server of its data folder: it joins the one that runs, or starts one. Only where the folder
/// cannot be written it has a server of its own, within this program.
/// </summary>
/// <param name="start">Starts a <see cref="StandingServer"/> as another process.</param>
/// <param name="makeOwn">Makes a server that keeps nothing.</param>
public sealed class SharedServer(string folder, Log log, Func<Process?> start, Func<PracticeServer> makeOwn) : IAsyncDisposable
{
    private const int MostStarts = 3;
    private static readonly TimeSpan pause = TimeSpan.FromMilliseconds(50);
    private readonly Doorplate door = new(folder);
    private readonly SemaphoreSlim one = new(1);
    private Process? started;
    private WebServer? own;

    /// <summary>A server of another build runs here: it has to end before this program can play.</summary>
    public bool IsOccupied { get; private set; }

    /// <summary>The web address of the server that runs, as soon as there is one.</summary>
    public async Task<string> GetAddressAsync()
    {
        await one.WaitAsync().ConfigureAwait(false);
        try
        {
            for (int starts = 0; own == null;)
            {
                bool? claimed = IsClaimed();
                bool isStarting = claimed == true || started is { HasExited: false };
                if (claimed == null || (!isStarting && starts == MostStarts))
                {
                    log.Warning("The data folder cannot be written: this window plays alone, and nothing is kept.");
                    own = await WebServer.StartAsync(makeOwn()).ConfigureAwait(false);
                    break;
                }

                if (!isStarting)
                {
                    starts++;
                    started?.Dispose();
                    started = start();
                }

                (string Address, bool IsOurs)? found = claimed == true ? await door.ReadAsync().ConfigureAwait(false) : null;
                IsOccupied = found is { IsOurs: false };
                if (found is { IsOurs: true })
                {
                    return found.Value.Address;
                }

                await Task.Delay(pause).ConfigureAwait(false);
            }

            return own.DataAddress;
        }
        finally
        {
            one.Release();
        }
    }

    /// <summary>None where the folder cannot be written.</summary>
    private bool? IsClaimed()
    {
        try
        {
            return door.IsClaimed;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public async ValueTask DisposeAsync()
    {
        started?.Dispose(); // it runs on
        if (own != null)
        {
            await own.DisposeAsync().ConfigureAwait(false);
        }
    }
}
