using System.Collections.Concurrent;

namespace Korval.Engine;

/// <summary>
/// Finds and decodes the sound files, on other threads. Short sounds are decoded in advance and stay in memory. Music is only decoded
/// when it is played.
/// </summary>
internal sealed class SoundLibrary(Host host)
{
    // Files of at least this size are music.
    private const long MaxShortFileBytes = 1 << 18;
    private readonly ConcurrentDictionary<string, Task<SoundClip?>> clips = new();

    private string Folder => Path.Combine(host.Options.AssetFolder, "sounds");

    /// <summary>The names of all sound files, in alphabetical order.</summary>
    public IReadOnlyList<string> Names => field ??=
        [
            .. Directory.EnumerateFiles(Folder, "*.ogg")
                .Select(static file => Path.GetFileNameWithoutExtension(file))
                .Order(StringComparer.OrdinalIgnoreCase),
        ];

    public bool Has(string name) => File.Exists(GetPath(name));

    private string GetPath(string name) => Path.Combine(Folder, Path.GetFileName(name) + ".ogg");

    /// <summary>Passes a decoded sound to a callback on the main thread: immediately if it is in memory, otherwise later.</summary>
    /// <param name="onLoaded">Receives null if the file cannot be read.</param>
    public void Load(string name, Action<SoundClip?> onLoaded)
    {
        Task<SoundClip?> loading = clips.GetOrAdd(name, StartLoading);
        if (loading.IsCompletedSuccessfully)
        {
            onLoaded(loading.Result);
        }
        else
        {
            loading.ContinueWith(task => host.Post(() => onLoaded(task.Result)), TaskScheduler.Default);
        }
    }

    /// <summary>Removes a sound from memory.</summary>
    public void Unload(string name) => clips.TryRemove(name, out _);

    /// <summary>
    /// Loads the short files one after another, so that other processors stay free for building the lobby. The shortest files come first.
    /// </summary>
    public async Task LoadShortClips()
    {
        IEnumerable<FileInfo> shortFiles = new DirectoryInfo(Folder)
            .EnumerateFiles("*.ogg")
            .Where(static file => file.Length < MaxShortFileBytes)
            .OrderBy(static file => file.Length);
        foreach (FileInfo file in shortFiles)
        {
            await clips.GetOrAdd(Path.GetFileNameWithoutExtension(file.Name), StartLoading).ConfigureAwait(false);
        }
    }

    private Task<SoundClip?> StartLoading(string name) => Task.Run(() =>
    {
        try
        {
            return SoundClip.Read(File.OpenRead(GetPath(name)));
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or ArgumentException)
        {
            host.Log.Error($"The sound '{name}' cannot be read.", fault);
            return null;
        }
    });
}
