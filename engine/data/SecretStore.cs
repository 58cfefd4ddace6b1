using System.Security.Cryptography;
using System.Xml;
using System.Xml.Linq;
using Microsoft.AspNetCore.DataProtection;
using Microsoft.Extensions.DependencyInjection;

namespace Korval.Engine;

/// <summary>
/// The file of secrets, and the key to it. The key lies elsewhere and belongs to this user alone, so that a copy of the data
/// folder tells nothing.
/// </summary>
internal sealed class SecretStore : IDisposable
{
    private readonly string keyFolder, previousKeyFolder;
    private readonly Log log;
    private readonly Lazy<IDataProtector?> key;
    private readonly KeyValueFile encryptedFile;
    private Task unlockTask = Task.CompletedTask;

    public SecretStore(string folder, string keyFolder, Log log)
    {
        (this.keyFolder, previousKeyFolder) = (keyFolder, Path.Combine(folder, "keys"));
        this.log = log;
        encryptedFile = new(Path.Combine(folder, "secrets.json"), log, ownerOnly: true);
        key = new(FindKey);
    }

    public void Unlock() => unlockTask = Task.Run(() => key.Value);

    public string? Read(string name)
    {
        if (key.Value is not { } found || !encryptedFile.Values.TryGetValue(name, out string? kept))
        {
            return null;
        }

        try
        {
            return found.Unprotect(kept);
        }
        catch (CryptographicException)
        {
            log.Warning($"The secret '{name}' can no longer be read; it has been put aside.");
            encryptedFile.BackUp();
            encryptedFile.Values.Remove(name);
            return null;
        }
    }

    /// <summary>Takes a new value, or none, and tells how to save it. Without a key all stays as it was.</summary>
    public Action? Store(string name, string? value)
    {
        if (key.Value is not { } found)
        {
            return null;
        }

        encryptedFile.Values.Remove(name);
        if (value != null)
        {
            encryptedFile.Values[name] = found.Protect(value);
        }

        return PrepareSave();
    }

    public Action? PrepareSave() => encryptedFile.PrepareSave();

    private IDataProtector? FindKey()
    {
        try
        {
            IDataProtector found = OpenKeys(keyFolder);
            if (!encryptedFile.IsSavingDisabled && Directory.Exists(previousKeyFolder))
            {
                Reencrypt(OpenKeys(previousKeyFolder), found);
            }

            return found;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or CryptographicException)
        {
            log.Warning($"Secrets cannot be kept on this computer: {fault.Message}");
            return null;
        }
    }

    // An earlier version kept the key beside the secrets: whoever has a copy of both must not read the new ones.
    private void Reencrypt(IDataProtector oldKey, IDataProtector newKey)
    {
        foreach ((string name, string kept) in encryptedFile.Values.ToArray())
        {
            try
            {
                encryptedFile.Values[name] = newKey.Protect(oldKey.Unprotect(kept));
            }
            catch (CryptographicException)
            {
                // It has the new key already: the program was ended in the middle of it.
            }
        }

        encryptedFile.PrepareSave()?.Invoke();
        Directory.Delete(previousKeyFolder, recursive: true);
    }

    private static IDataProtector OpenKeys(string folder)
    {
        DirectoryInfo place = Directory.CreateDirectory(folder);
        foreach (FileInfo file in place.GetFiles("*.xml").Where(IsDamaged))
        {
            file.MoveTo(file.FullName + ".broken", overwrite: true); // one of them would stand in the way of all others
        }

        IDataProtectionBuilder builder = new ServiceCollection().AddDataProtection().SetApplicationName("Korval").PersistKeysToFileSystem(place);
        if (OperatingSystem.IsWindows())
        {
            builder.ProtectKeysWithDpapi();
        }
        else
        {
            File.SetUnixFileMode(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }

        IDataProtector made = builder.Services.BuildServiceProvider().GetRequiredService<IDataProtectionProvider>().CreateProtector("Korval.Secrets");
        made.Protect(""); // finds or makes the key
        return made;
    }

    private static bool IsDamaged(FileInfo file)
    {
        try
        {
            Files.Retry(() => XDocument.Load(file.FullName), waitLonger: true);
            return false;
        }
        catch (XmlException)
        {
            return true;
        }
    }

    public void Dispose() => unlockTask.GetAwaiter().GetResult();
}
