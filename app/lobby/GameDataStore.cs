namespace Korval.Lobby;

/// <summary>
/// Keeps the data of the downloadable games: which version the server has, and the files on this computer.
/// </summary>
public sealed class GameDataStore : Component
{
    private readonly Dictionary<GameInfo, (int Version, int Size)> serverVersions = [];
    private Routine versionCheckRoutine = null!;

    /// <summary>What is longer is something else.</summary>
    private const long MaxBytes = 1L << 30;

    private static string GetFileName(GameInfo game) => $"data-release-android-{game.Id}.dlc";

    /// <summary>Without an address of such data, or a folder for it, the games live on what the program brings along.</summary>
    private bool CanDownloadData => Host.Get<AppUtil>().bundleBaseUrl.Length > 0 && Host.Preferences.DataFolder != null;

    /// <summary>The version file and the preferences call a game by its screen.</summary>
    private static string GetVersionKey(GameInfo game) => "Version" + game.Scene;

    public string GetPath(GameInfo game) => Path.Combine(Host.Preferences.DataFolder!, "DLC", GetFileName(game));

    /// <summary>Reads the server's version file and drops data that is older.</summary>
    public void StartDataVersionCheck()
    {
        if (CanDownloadData && versionCheckRoutine is not { Done: false })
        {
            versionCheckRoutine = UntilDestroyed.Run(CheckDataVersions());
        }
    }

    private IEnumerator<Wait> CheckDataVersions()
    {
        using Download file = Host.Get<Downloader>().Get(Host.Get<AppUtil>().versionBaseUrl + "version.txt", timeoutSeconds: 5, maxBytes: 64 << 10);
        yield return file;
        if (file.Text is not { } text)
        {
            Host.Log.Warning("Load text check data error.....");
            yield break;
        }

        foreach (string entry in text.Split(','))
        {
            string[] fields = entry.Split('|');
            if (fields.Length < 3 || !int.TryParse(fields[1], out int version) || !int.TryParse(fields[2], out int size))
            {
                continue;
            }

            foreach (GameInfo game in Host.Get<GameRegistry>().Games.Where(static game => game.HasDownloadableData))
            {
                if (entry.Contains(game.Scene, StringComparison.Ordinal))
                {
                    serverVersions[game] = (version, size);
                    if (Host.Preferences.GetNumber(GetVersionKey(game)) < version)
                    {
                        DeleteBundleFile(game);
                    }
                }
            }
        }
    }

    private void DeleteBundleFile(GameInfo game)
    {
        try
        {
            if (File.Exists(GetPath(game)))
            {
                File.Delete(GetPath(game));
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Host.Log.Warning($"The old data of '{game.Id}' cannot be removed: {fault.Message}");
        }
    }

    /// <summary>Fetches a game's data if it is not there yet.</summary>
    /// <param name="progress">From 0 to 1, below 0 while the length is not known; none when there is nothing more to wait for.</param>
    /// <param name="onReady">Called when all is there.</param>
    public IEnumerator<Wait> Fetch(GameInfo game, Action<float?> progress, Action onReady)
    {
        if (!CanDownloadData)
        {
            progress(null);
            onReady();
            yield break;
        }

        if (!File.Exists(GetPath(game)) && !serverVersions.ContainsKey(game))
        {
            StartDataVersionCheck(); // it has failed before; without its version the data would have to come once more
        }

        if (!versionCheckRoutine.Done)
        {
            progress(-1);
            yield return versionCheckRoutine;
        }

        if (!File.Exists(GetPath(game)))
        {
            (int version, int size) = serverVersions.GetValueOrDefault(game);
            using Download bundle = Host.Get<Downloader>().Get(Host.Get<AppUtil>().bundleBaseUrl + GetFileName(game), timeoutSeconds: 0, MaxBytes, GetPath(game), size);
            while (!bundle.Task.IsCompleted)
            {
                progress(bundle.Progress > 0 ? bundle.Progress : size > 0 ? Math.Min(1, (float)bundle.ReceivedBytes / size) : -1);
                yield return Wait.NextFrame;
            }

            if (bundle.HasDiskError)
            {
                Host.Log.Warning($"The data of '{game.Id}' cannot be kept: {bundle.Error}"); // the game lives on what the program brings along
            }
            else if (bundle.Error != null)
            {
                progress(null);
                Host.Get<AppUtil>().ShowMessage("Đã xảy ra lỗi từ máy chủ.");
                yield break;
            }
            else
            {
                progress(1);
                yield return 0.5; // the full bar is seen
                Host.Preferences.Set(GetVersionKey(game), version);
            }
        }

        progress(null);
        onReady();
    }
}
