namespace Korval.Lobby;

/// <summary>Downloads and updates the data files of games, and deletes outdated ones.</summary>
internal sealed class GameDataStore : Component
{
    /// <summary>The maximum size of a download. A larger file cannot be game data, so its download is cancelled.</summary>
    private const long MaxDownloadBytes = 1L << 30;

    private readonly Dictionary<GameInfo, (int Version, int SizeInBytes)> serverVersions = [];
    private Routine? versionCheckRoutine;

    /// <summary>
    /// Whether game data can be downloaded. If there is no server address or data folder, the games use the files of the program.
    /// </summary>
    private bool CanDownloadData => Host.Get<AppUtil>().bundleBaseUrl.Length > 0 && Host.Preferences.DataFolder != null;

    private static string GetFileName(GameInfo game) => $"data-release-android-{game.Id}.dlc";

    /// <summary>
    /// Returns the key of the preference that stores the version of a game's data. The key contains the game's scene name, which
    /// also identifies the game in the server's version file.
    /// </summary>
    private static string GetVersionKey(GameInfo game) => "Version" + game.Scene;

    public string GetPath(GameInfo game) => Path.Combine(Host.Preferences.DataFolder!, "DLC", GetFileName(game));

    // ---- versions

    /// <summary>Reads the server's version file and deletes outdated game data.</summary>
    public void StartDataVersionCheck()
    {
        if (CanDownloadData && versionCheckRoutine is not { Done: false })
        {
            versionCheckRoutine = UntilDestroyed.Run(CheckDataVersions());
        }
    }

    private IEnumerator<Wait> CheckDataVersions()
    {
        using Download file = Host.Get<Downloader>().Get(
            Host.Get<AppUtil>().versionBaseUrl + "version.txt", timeoutSeconds: 5, maxBytes: 64 << 10);
        yield return file;
        if (file.Text is not { } text)
        {
            Host.Log.Warning("Load text check data error.....");
            Host.Log.Warning($"The file with the versions of the game data cannot be loaded: {file.Error}");
            yield break;
        }

        GameInfo[] games = [.. Host.Get<GameRegistry>().Games.Where(static game => game.HasDownloadableData)];
        foreach (string entry in text.Split(','))
        {
            string[] fields = entry.Split('|');
            if (fields.Length < 3 || !int.TryParse(fields[1], out int version) || !int.TryParse(fields[2], out int size))
            {
                continue;
            }

            foreach (GameInfo game in games.Where(game => entry.Contains(game.Scene, StringComparison.Ordinal)))
            {
                serverVersions[game] = (version, size);
                if (Host.Preferences.GetNumber(GetVersionKey(game)) < version)
                {
                    DeleteDataFile(game);
                }
            }
        }
    }

    private void DeleteDataFile(GameInfo game)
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
            Host.Log.Warning($"The outdated data of '{game.Id}' cannot be deleted: {fault.Message}");
        }
    }

    // ---- downloads

    /// <summary>Downloads the data of a game, unless the data is already stored.</summary>
    /// <param name="onProgress">Called with the progress from 0 to 1, or with null while the length is unknown.</param>
    /// <param name="onEnded">Called at the end, with true if the game can be opened.</param>
    public IEnumerator<Wait> DownloadIfMissing(GameInfo game, Action<float?> onProgress, Action<bool> onEnded)
    {
        if (!CanDownloadData)
        {
            onEnded(true);
            yield break;
        }

        string path = GetPath(game);
        if (!File.Exists(path) && !serverVersions.ContainsKey(game))
        {
            StartDataVersionCheck(); // the last check failed; without a version number the data would be downloaded again next time
        }

        if (versionCheckRoutine is { Done: false })
        {
            onProgress(null);
            yield return versionCheckRoutine;
        }

        if (!File.Exists(path))
        {
            (int version, int size) = serverVersions.GetValueOrDefault(game);
            string address = Host.Get<AppUtil>().bundleBaseUrl + GetFileName(game);
            using Download download = Host.Get<Downloader>().Get(address, timeoutSeconds: null, MaxDownloadBytes, path, size);
            while (!download.Task.IsCompleted)
            {
                onProgress(GetProgress(download, size));
                yield return Wait.NextFrame;
            }

            if (download.HasDiskError)
            {
                Host.Log.Warning($"The data of '{game.Id}' cannot be stored: {download.Error}"); // the game uses the files of the program
            }
            else if (download.Error != null)
            {
                Host.Log.Warning($"The data of '{game.Id}' cannot be downloaded: {download.Error}");
                onEnded(false);
                Host.Get<AppUtil>().ShowMessage("Đã xảy ra lỗi từ máy chủ.");
                yield break;
            }
            else
            {
                onProgress(1);
                yield return 0.5; // so that the player sees the full bar
                Host.Preferences.Set(GetVersionKey(game), version);
            }
        }

        onEnded(true);
    }

    /// <param name="download">The running download. Its own progress is 0 if the response does not contain a length.</param>
    /// <param name="size">The size in the server's version file, or 0.</param>
    private static float? GetProgress(Download download, int size)
    {
        if (download.Progress > 0)
        {
            return download.Progress;
        }

        return size > 0 ? Math.Min(1, (float)download.ReceivedBytes / size) : null;
    }
}
