using System.Text.Json;

namespace Korval.Engine;

/// <summary>
/// Texts by name, and the file that keeps them. Nothing in it is lost unread: what is damaged is put aside, and a file that
/// could not be opened stays as it is.
/// </summary>
internal sealed class KeyValueFile
{
    private readonly string path;
    private readonly bool ownerOnly;
    private readonly Log log;
    private bool hasBackup;

    public KeyValueFile(string path, Log log, bool ownerOnly = false)
    {
        (this.path, this.log, this.ownerOnly) = (path, log, ownerOnly);
        try
        {
            Files.Retry(Read, waitLonger: ownerOnly);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            log.Warning($"{Path.GetFileName(path)} cannot be read: {fault.Message}");
            BackUp();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Close(fault);
        }
    }

    public Dictionary<string, string> Values { get; } = [];

    /// <summary>What is new lasts until the end of the program, and what is in the file is not touched.</summary>
    public bool IsSavingDisabled { get; private set; }

    private void Close(Exception fault)
    {
        log.Warning($"{Path.GetFileName(path)} stays as it is, since nobody can read it: {fault.Message}");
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

    /// <summary>Keeps a copy of the file as it was found, for whoever wants to mend it.</summary>
    public void BackUp()
    {
        if (hasBackup)
        {
            return;
        }

        try
        {
            hasBackup = true;
            Files.Retry(() => File.Copy(path, path + ".broken", overwrite: true));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Close(fault);
        }
    }

    /// <summary>Takes the texts as they are now, and tells how to write them.</summary>
    public Action? PrepareSave()
    {
        if (IsSavingDisabled)
        {
            return null;
        }

        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(Values);
        return () => Files.WriteAtomically(path, bytes, ownerOnly);
    }
}
