namespace Korval.Lobby;

/// <summary>The data of the game that was opened last.</summary>
/// <param name="Key">The game: "chest", "fish" or "bird".</param>
/// <param name="Bytes">The whole bundle.</param>
public sealed record DataBundle(string Key, byte[] Bytes);

/// <summary>
/// Keeps the data of the downloadable games: which version the server has, and the files on this computer.
/// </summary>
public sealed class GameData : Component
{
    private static readonly (string Key, string Word)[] kinds = [("chest", "Chest"), ("fish", "Fish"), ("bird", "Bird")];
    private readonly Dictionary<string, (int Version, int Size)> server = [];
    private Routine check = null!;

    /// <summary>The data of the game on screen.</summary>
    public DataBundle? Open { get; private set; }

    /// <summary>Its player has left that game.</summary>
    public void Close() => Open = null;

    public string PathOf(string key) => Path.Combine(Host.Preferences.DataFolder, "DLC", AppUtil.BundleFileName(key));

    /// <summary>Reads the server's version file and drops data that is older.</summary>
    public void StartDataVersionCheck()
    {
        if (check is not { Done: false })
        {
            check = UntilDestroyed.Run(DataVersionCheck());
        }
    }

    private IEnumerator<Wait> DataVersionCheck()
    {
        using Download file = Host.Get<Web>().Get(Host.Get<AppUtil>().versionBaseUrl + "version.txt", limit: 5, mostBytes: 64 << 10);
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

            foreach ((string key, string word) in kinds)
            {
                if (entry.Contains(word, StringComparison.Ordinal))
                {
                    server[key] = (version, size);
                    if (Host.Preferences.Number("Version" + word) < version)
                    {
                        DeleteBundleFile(key);
                    }
                }
            }
        }
    }

    private void DeleteBundleFile(string key)
    {
        try
        {
            if (File.Exists(PathOf(key)))
            {
                File.Delete(PathOf(key));
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Host.Log.Warning($"The old data of '{key}' cannot be removed: {fault.Message}");
        }
    }

    /// <summary>Fetches a game's data if it is not there yet, and opens it.</summary>
    /// <param name="progress">From 0 to 1, below 0 while the length is not known; none when there is nothing more to wait for.</param>
    /// <param name="opened">Called when all is there.</param>
    public IEnumerator<Wait> Fetch(string key, Action<float?> progress, Action opened)
    {
        if (!check.Done)
        {
            progress(-1);
            yield return check;
        }

        if (!File.Exists(PathOf(key)))
        {
            (int version, int size) = server.GetValueOrDefault(key);
            long most = size > 0 ? 2L * size : int.MaxValue; // what is longer is something else
            using Download bundle = Host.Get<Web>().Get(Host.Get<AppUtil>().bundleBaseUrl + AppUtil.BundleFileName(key), limit: 600, most);
            while (!bundle.Task.IsCompleted)
            {
                progress(size > 0 ? Math.Min(1, (float)bundle.Received / size) : bundle.Progress > 0 ? bundle.Progress : -1);
                yield return Wait.NextFrame;
            }

            if (bundle.Bytes is not { } bytes || bytes.Length < size || !Keep(key, bytes))
            {
                progress(null);
                Host.Get<AppUtil>().ShowMessage("Đã xảy ra lỗi từ máy chủ.");
                yield break;
            }

            progress(1);
            yield return 0.5; // the full bar is seen
            Host.Preferences.Set("Version" + kinds.First(kind => kind.Key == key).Word, version);
        }

        progress(null);
        if (Load(key) is { } data)
        {
            Open = data;
            opened();
        }
        else
        {
            Host.Get<AppUtil>().ShowMessage("Lỗi không xác định");
        }
    }

    private bool Keep(string key, byte[] bytes)
    {
        try
        {
            Files.WriteWhole(PathOf(key), bytes);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Host.Log.Warning($"The data of '{key}' cannot be kept: {fault.Message}");
            return false;
        }
    }

    private DataBundle? Load(string key)
    {
        try
        {
            return new(key, File.ReadAllBytes(PathOf(key)));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Host.Log.Warning($"The data of '{key}' cannot be read: {fault.Message}");
            return null;
        }
    }
}
