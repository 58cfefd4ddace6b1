namespace Korval.Engine;

/// <summary>
/// What one window remembers on this computer: texts and whole numbers, and secrets that only this user's account can read.
/// Without a data folder all stays in memory.
/// </summary>
public sealed class Preferences : IDisposable
{
    private readonly string? folder;
    private readonly Log log;
    private readonly KeyValueFile? file;
    private readonly Dictionary<string, string> values;
    private readonly SecretStore? secrets;

    /// <summary>Secrets as they are known now. A key that cannot be had costs them only the next start.</summary>
    private readonly Dictionary<string, string?> open = [];

    private Task writeTask = Task.CompletedTask;
    private bool hasWriteFailed;

    /// <param name="keyFolder">The key to the secrets lies here, apart from the data. Without it they are not kept.</param>
    /// <param name="log">Hears of what cannot be read or written.</param>
    public Preferences(string? folder, string? keyFolder, Log log)
    {
        this.folder = folder;
        this.log = log;
        file = folder == null ? null : new(Path.Combine(folder, "preferences.json"), log);
        values = file?.Values ?? [];
        secrets = folder == null || keyFolder == null ? null : new(folder, keyFolder, log);
    }

    /// <summary>Where downloads and other files of the game lie, if any are kept.</summary>
    public string? DataFolder => folder;

    public string GetText(string key) => values.GetValueOrDefault(key, "");
    public int GetNumber(string key) => int.TryParse(GetText(key), out int number) ? number : 0;

    public void Set(string key, string value)
    {
        if (values.GetValueOrDefault(key) != value)
        {
            values[key] = value;
            Write();
        }
    }

    public void Set(string key, int value) => Set(key, value.ToString());

    public void Remove(string key)
    {
        if (values.Remove(key))
        {
            Write();
        }
    }

    private void Write() => QueueWrite(file?.PrepareSave());

    /// <summary>A secret, or none when it was never kept or cannot be read any more.</summary>
    public string? GetSecret(string key)
    {
        if (!open.TryGetValue(key, out string? value))
        {
            open[key] = value = secrets?.Read(key);
        }

        return value;
    }

    public void SetSecret(string key, string? value)
    {
        open[key] = value;
        QueueWrite(secrets?.Store(key, value));
    }

    /// <summary>Makes ready for the first secret beside the main thread: that takes a while.</summary>
    public void UnlockSecrets() => secrets?.Unlock();

    // The disk takes its time, and the picture does not wait for it.
    private void QueueWrite(Action? write) => writeTask = writeTask.ContinueWith(_ =>
    {
        try
        {
            write?.Invoke();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            hasWriteFailed = true;
            log.Warning($"What should be remembered cannot be written: {fault.Message}");
        }
    }, TaskScheduler.Default);

    /// <summary>Waits until all is written. What something stood in the way of before is tried once more.</summary>
    public void Dispose()
    {
        secrets?.Dispose();
        writeTask.GetAwaiter().GetResult();
        if (hasWriteFailed)
        {
            Write();
            QueueWrite(secrets?.PrepareSave());
            writeTask.GetAwaiter().GetResult();
        }
    }
}
