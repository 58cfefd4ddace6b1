namespace Korval.Engine;

/// <summary>
/// The settings and secrets that one running copy of the program saves on this computer. Only the user's own account can read
/// the secrets. Without a data folder, everything stays in memory.
/// </summary>
public sealed class Preferences : IDisposable
{
    private readonly string? folder;
    private readonly Log log;
    private readonly KeyValueFile? file;
    private readonly Dictionary<string, string> values;
    private readonly SecretStore? secretStore;

    // The secrets that have been read or set since the program started. Without an encryption key, secrets are only stored here.
    private readonly Dictionary<string, string?> cachedSecrets = [];

    // Whether the last write of each secret has succeeded.
    private readonly Dictionary<string, Task<bool>> secretWrites = [];

    private Task<bool> writeTask = Task.FromResult(true);
    private bool hasWriteFailed;

    /// <param name="keyFolder">The folder of the encryption key, separate from the data. If null, secrets are not saved.</param>
    /// <param name="log">Gets a warning when something cannot be read or written.</param>
    public Preferences(string? folder, string? keyFolder, Log log)
    {
        this.folder = folder;
        this.log = log;
        file = folder == null ? null : new(Path.Combine(folder, "preferences.json"), log);
        values = file?.Values ?? [];
        secretStore = folder == null || keyFolder == null ? null : new(folder, keyFolder, log);
    }

    /// <summary>The folder for downloads and other files of the game; null if the program stores no files.</summary>
    public string? DataFolder => folder;

    public string GetText(string key) => values.GetValueOrDefault(key, "");
    public int GetNumber(string key) => int.TryParse(GetText(key), out int number) ? number : 0;

    public void Set(string key, string value)
    {
        if (values.GetValueOrDefault(key) != value)
        {
            values[key] = value;
            SaveValues();
        }
    }

    public void Set(string key, int value) => Set(key, value.ToString());

    public void Remove(string key)
    {
        if (values.Remove(key))
        {
            SaveValues();
        }
    }

    private void SaveValues() => QueueWrite(file?.CreateSaveAction());

    /// <summary>Returns a secret, or null if it was never stored or can no longer be read.</summary>
    public string? GetSecret(string key)
    {
        if (!cachedSecrets.TryGetValue(key, out string? value))
        {
            value = secretStore?.Read(key);
            cachedSecrets[key] = value;
        }

        return value;
    }

    public void SetSecret(string key, string? value)
    {
        cachedSecrets[key] = value;
        if (secretStore != null)
        {
            Action? write = secretStore.SetAndCreateSaveAction(key, value);
            secretWrites[key] = write == null ? Task.FromResult(false) : QueueWrite(write);
        }
    }

    /// <summary>Whether a secret could not be saved, for example because the disk is full. It is lost when the program ends.</summary>
    public bool HasSavingFailed(string key) => secretWrites.GetValueOrDefault(key) is { IsCompleted: true, Result: false };

    /// <summary>Starts loading the encryption key on another thread, so that the first access to a secret does not have to wait.</summary>
    public void PreloadEncryptionKey() => secretStore?.PreloadKey();

    // Writes on another thread, so that the disk never delays a frame. The task returns whether that has succeeded.
    private Task<bool> QueueWrite(Action? write) => writeTask = writeTask.ContinueWith(_ =>
    {
        try
        {
            write?.Invoke();
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            hasWriteFailed = true;
            log.Warning($"Preferences or secrets cannot be saved: {fault.Message}");
            return false;
        }
    }, TaskScheduler.Default);

    /// <summary>Waits until everything is written. If an earlier write has failed, everything is written again.</summary>
    public void Dispose()
    {
        secretStore?.Dispose();
        writeTask.GetAwaiter().GetResult();
        if (hasWriteFailed)
        {
            SaveValues();
            QueueWrite(secretStore?.CreateSaveAction());
            writeTask.GetAwaiter().GetResult();
        }
    }
}
