using System.Text.Json;

namespace Korval.Engine;

/// <summary>
/// Texts by name, stored in a JSON file. Unreadable data is never lost: a damaged file is copied before it is overwritten,
/// and a file that cannot be opened is not written at all.
/// </summary>
internal sealed class KeyValueFile
{
    private readonly string path;
    private readonly bool readableByOwnerOnly;
    private readonly Log log;
    private bool hasBackup;

    public KeyValueFile(string path, Log log, bool readableByOwnerOnly = false)
    {
        (this.path, this.log, this.readableByOwnerOnly) = (path, log, readableByOwnerOnly);
        try
        {
            Files.RetryWhileLocked(Read, useLongTimeout: readableByOwnerOnly);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            log.Warning($"{Path.GetFileName(path)} cannot be read: {fault.Message}");
            BackUp();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            DisableSaving(fault);
        }
    }

    public Dictionary<string, string> Values { get; } = [];

    /// <summary>True if the file cannot be opened or backed up. It then stays unchanged, and new values are not saved.</summary>
    public bool IsSavingDisabled { get; private set; }

    private void DisableSaving(Exception fault)
    {
        log.Warning($"{Path.GetFileName(path)} will not be changed, so new values will not be saved: {fault.Message}");
        IsSavingDisabled = true;
    }

    private void Read()
    {
        using JsonDocument? document = File.Exists(path) ? JsonDocument.Parse(File.ReadAllBytes(path)) : null;
        foreach (JsonProperty entry in document?.RootElement.EnumerateObject() ?? default)
        {
            if (entry.Value.ValueKind == JsonValueKind.String)
            {
                Values[entry.Name] = entry.Value.GetString()!;
            }
            else
            {
                BackUp();
            }
        }
    }

    /// <summary>Copies the damaged file, so that somebody can repair it later.</summary>
    public void BackUp()
    {
        if (hasBackup)
        {
            return;
        }

        try
        {
            hasBackup = true;
            Files.RetryWhileLocked(() => File.Copy(path, path + ".broken", overwrite: true));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            DisableSaving(fault);
        }
    }

    /// <summary>Returns an action that writes the current texts to the file, or null if saving is disabled.</summary>
    public Action? CreateSaveAction()
    {
        if (IsSavingDisabled)
        {
            return null;
        }

        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(Values);
        return () => Files.WriteAtomically(path, bytes, readableByOwnerOnly);
    }
}
