using System.Security.Cryptography;
using System.Text.Json;
using Microsoft.AspNetCore.DataProtection;
using Microsoft.Extensions.DependencyInjection;

namespace Korval.Engine;

/// <summary>
/// What the program remembers on this computer: texts and whole numbers, and secrets that only this user's account can
/// read. Without a data folder all stays in memory. Several windows can share a folder: each writes only what has changed
/// in it, and a secret is always the latest of them all.
/// </summary>
public sealed class Preferences : IDisposable
{
    private readonly string? folder;
    private readonly Log log;
    private readonly Dictionary<string, string> values;
    private Dictionary<string, string> secrets;

    // In memory nothing needs protection.
    private readonly Lazy<IDataProtector>? protector;
    private Task? unlocking;

    public Preferences(string? folder, Log log)
    {
        this.folder = folder;
        this.log = log;
        protector = folder == null ? null : new(() => MakeProtector(folder));
        values = Read("preferences.json", otherwise: []);
        secrets = Read("secrets.json", otherwise: []);
    }

    /// <summary>Where downloads and other files of the game lie.</summary>
    public string DataFolder => folder ?? Path.Combine(Path.GetTempPath(), "korval");

    public bool Has(string key) => values.ContainsKey(key);
    public string Text(string key) => values.GetValueOrDefault(key, "");
    public int Number(string key) => int.TryParse(Text(key), out int number) ? number : 0;

    public void Set(string key, string value)
    {
        if (values.GetValueOrDefault(key) != value)
        {
            values[key] = value;
            Write("preferences.json", values, key);
        }
    }

    public void Set(string key, int value) => Set(key, value.ToString());

    public void Remove(string key)
    {
        if (values.Remove(key))
        {
            Write("preferences.json", values, key);
        }
    }

    /// <summary>A secret, or none when it was never kept or cannot be read any more.</summary>
    public string? Secret(string key)
    {
        secrets = Read("secrets.json", otherwise: secrets);
        if (!secrets.TryGetValue(key, out string? kept))
        {
            return null;
        }

        try
        {
            return protector?.Value.Unprotect(kept) ?? kept;
        }
        catch (Exception fault) when (IsLocked(fault))
        {
            log.Warning($"The secret '{key}' can no longer be read; it has been forgotten.");
            SetSecret(key, null);
            return null;
        }
    }

    public void SetSecret(string key, string? value)
    {
        secrets.Remove(key);
        if (value != null)
        {
            try
            {
                secrets[key] = protector?.Value.Protect(value) ?? value;
            }
            catch (Exception fault) when (IsLocked(fault))
            {
                log.Warning($"The secret '{key}' cannot be kept on this computer: {fault.Message}");
            }
        }

        Write("secrets.json", secrets, key);
    }

    // The key is gone, or there is no place for one.
    private static bool IsLocked(Exception fault) => fault is CryptographicException or IOException or UnauthorizedAccessException;

    /// <summary>Makes ready for the first secret beside the main thread: that takes a while.</summary>
    public void UnlockSecrets() => unlocking ??= protector == null ? null : Task.Run(() => protector.Value);

    private static IDataProtector MakeProtector(string folder)
    {
        IDataProtector made = new ServiceCollection()
            .AddDataProtection()
            .SetApplicationName("Korval")
            .PersistKeysToFileSystem(Directory.CreateDirectory(Path.Combine(folder, "keys")))
            .Services.BuildServiceProvider()
            .GetRequiredService<IDataProtectionProvider>()
            .CreateProtector("Korval.Secrets");
        made.Protect(""); // finds or makes the key
        return made;
    }

    private Dictionary<string, string> Read(string file, Dictionary<string, string> otherwise)
    {
        if (folder == null || !File.Exists(Path.Combine(folder, file)))
        {
            return otherwise;
        }

        try
        {
            using FileStream stream = File.OpenRead(Path.Combine(folder, file));
            return JsonSerializer.Deserialize<Dictionary<string, string>>(stream) ?? otherwise;
        }
        catch (Exception fault) when (fault is IOException or JsonException or UnauthorizedAccessException)
        {
            log.Warning($"{file} cannot be read: {fault.Message}");
            return otherwise;
        }
    }

    private void Write(string file, Dictionary<string, string> from, string changed)
    {
        if (folder == null)
        {
            return;
        }

        try
        {
            Dictionary<string, string> whole = new(Read(file, otherwise: from));
            whole.Remove(changed);
            if (from.TryGetValue(changed, out string? value))
            {
                whole[changed] = value;
            }

            Files.WriteWhole(Path.Combine(folder, file), JsonSerializer.SerializeToUtf8Bytes(whole), ownerOnly: file == "secrets.json");
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Warning($"{file} cannot be written: {fault.Message}");
        }
    }

    /// <summary>Afterwards nothing is written any more.</summary>
    public void Dispose() => (unlocking as IAsyncResult)?.AsyncWaitHandle.WaitOne();
}

public static class Files
{
    /// <summary>Writes beside the file and then takes its place, so that a half file never counts as whole.</summary>
    /// <param name="toDisk">Waits until the disk has it.</param>
    public static void WriteWhole(string path, ReadOnlySpan<byte> bytes, bool ownerOnly = false, bool toDisk = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        string beside = path + ".new";
        using (FileStream file = File.Create(beside))
        {
            file.Write(bytes);
            file.Flush(flushToDisk: toDisk);
        }

        if (ownerOnly && !OperatingSystem.IsWindows())
        {
            File.SetUnixFileMode(beside, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }

        File.Move(beside, path, overwrite: true);
    }
}
