using System.Text.Json;

namespace Korval.Engine;

/// <summary>
/// Texts by name, and the file that keeps them. Nothing in it is lost unread: what is damaged is put aside, and a file that
/// could not be opened stays as it is.
/// </summary>
internal sealed class TextFile
{
    private readonly string path;
    private readonly bool ownerOnly;
    private readonly Log log;
    private bool isAside;

    public TextFile(string path, Log log, bool ownerOnly = false)
    {
        (this.path, this.log, this.ownerOnly) = (path, log, ownerOnly);
        try
        {
            Files.Insist(Read, patient: ownerOnly);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            log.Warning($"{Path.GetFileName(path)} cannot be read: {fault.Message}");
            PutAside();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Close(fault);
        }
    }

    public Dictionary<string, string> Texts { get; } = [];

    /// <summary>What is new lasts until the end of the program, and what is in the file is not touched.</summary>
    public bool IsClosed { get; private set; }

    private void Close(Exception fault)
    {
        log.Warning($"{Path.GetFileName(path)} stays as it is, since nobody can read it: {fault.Message}");
        IsClosed = true;
    }

    private void Read()
    {
        using JsonDocument? document = File.Exists(path) ? JsonDocument.Parse(File.ReadAllBytes(path)) : null;
        foreach (JsonProperty entry in document?.RootElement.EnumerateObject() ?? default)
        {
            if (entry.Value.ValueKind == JsonValueKind.String)
            {
                Texts[entry.Name] = entry.Value.GetString()!;
            }
            else
            {
                PutAside();
            }
        }
    }

    /// <summary>Keeps a copy of the file as it was found, for whoever wants to mend it.</summary>
    public void PutAside()
    {
        if (isAside)
        {
            return;
        }

        try
        {
            isAside = true;
            Files.Insist(() => File.Copy(path, path + ".broken", overwrite: true));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Close(fault);
        }
    }

    /// <summary>Takes the texts as they are now, and tells how to write them.</summary>
    public Action? Save()
    {
        if (IsClosed)
        {
            return null;
        }

        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(Texts);
        return () => Files.WriteWhole(path, bytes, ownerOnly);
    }
}
