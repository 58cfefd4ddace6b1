using System.Text.Json;

namespace Korval.Engine;

public static class Files
{
    /// <summary>Writes beside the file and then takes its place, so that a half file never counts as whole.</summary>
    /// <param name="toDisk">Waits until the disk has it, for the day when the power fails.</param>
    public static void WriteWhole(string path, ReadOnlySpan<byte> bytes, bool ownerOnly = false, bool toDisk = true)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        string beside = path + ".new";
        using (FileStream file = File.Create(beside))
        {
            if (ownerOnly && !OperatingSystem.IsWindows())
            {
                File.SetUnixFileMode(file.SafeFileHandle, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            }

            file.Write(bytes);
            file.Flush(flushToDisk: toDisk);
        }

        File.Move(beside, path, overwrite: true);
    }

    /// <summary>Texts by name; none where there is no file, or none that can be read.</summary>
    public static Dictionary<string, string> ReadTexts(string path, Log log)
    {
        try
        {
            return File.Exists(path) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(path)) ?? [] : [];
        }
        catch (Exception fault) when (fault is IOException or JsonException or UnauthorizedAccessException)
        {
            log.Warning($"{Path.GetFileName(path)} cannot be read: {fault.Message}");
            return [];
        }
    }
}
