using System.Text.Json;

namespace Korval.Engine;

public static class Files
{
    /// <summary>Writes beside the file and then takes its place, so that a half file never counts as whole.</summary>
    /// <param name="toDisk">Waits until the disk has it, for the day when the power fails.</param>
    public static void WriteWhole(string path, ReadOnlySpan<byte> bytes, bool ownerOnly = false, bool toDisk = true)
    {
        using NewFile file = new(path, ownerOnly);
        file.Stream.Write(bytes);
        file.TakePlace(toDisk);
    }

    public static void Delete(string path) => Insist(() => File.Delete(path));

    // Windows lets nobody replace or delete what another program reads at that moment, such as a guard against viruses.
    internal static void Insist(Action change)
    {
        const int MostTries = 10;
        for (int tries = 1; ; tries++)
        {
            try
            {
                change();
                return;
            }
            catch (Exception fault) when (OperatingSystem.IsWindows() && tries < MostTries && fault is IOException or UnauthorizedAccessException)
            {
                Task.Delay(20).GetAwaiter().GetResult();
            }
        }
    }

    /// <summary>Texts by name; none where there is no file. What is no text is left out.</summary>
    public static Dictionary<string, string> ReadTexts(string path, Log log)
    {
        Dictionary<string, string> texts = [];
        try
        {
            using JsonDocument? document = File.Exists(path) ? JsonDocument.Parse(File.ReadAllBytes(path)) : null;
            foreach (JsonProperty entry in document?.RootElement.EnumerateObject() ?? default)
            {
                if (entry.Value.ValueKind == JsonValueKind.String)
                {
                    texts[entry.Name] = entry.Value.GetString()!;
                }
            }
        }
        catch (Exception fault) when (fault is IOException or JsonException or InvalidOperationException or UnauthorizedAccessException)
        {
            log.Warning($"{Path.GetFileName(path)} cannot be read: {fault.Message}");
        }

        return texts;
    }
}
