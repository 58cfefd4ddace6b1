using System.Security.Cryptography;
using System.Xml;
using System.Xml.Linq;
using Microsoft.AspNetCore.DataProtection;
using Microsoft.Extensions.DependencyInjection;

namespace Korval.Engine;

/// <summary>
/// An encrypted file of secrets. The encryption key lies in another folder that only this user can read, so a copy of the data
/// folder reveals nothing.
/// </summary>
internal sealed class SecretStore : IDisposable
{
    private readonly string keyFolder, previousKeyFolder;
    private readonly Log log;
    private readonly Lazy<IDataProtector?> key;
    private readonly KeyValueFile encryptedFile;
    private Task keyLoadTask = Task.CompletedTask;

    public SecretStore(string folder, string keyFolder, Log log)
    {
        this.keyFolder = keyFolder;
        previousKeyFolder = Path.Combine(folder, "keys");
        this.log = log;
        encryptedFile = new(Path.Combine(folder, "secrets.json"), log, readableByOwnerOnly: true);
        key = new(InitialiseKey);
    }

    public void PreloadKey() => keyLoadTask = Task.Run(() => key.Value);

    public string? Read(string name)
    {
        if (key.Value is not { } protector || !encryptedFile.Values.TryGetValue(name, out string? encrypted))
        {
            return null;
        }

        try
        {
            return protector.Unprotect(encrypted);
        }
        catch (CryptographicException)
        {
            log.Warning($"The secret '{name}' can no longer be decrypted. It is ignored, and its file is backed up.");
            encryptedFile.BackUp();
            encryptedFile.Values.Remove(name);
            return null;
        }
    }

    /// <summary>
    /// Sets a secret, or removes it if the value is null. Returns an action that saves the file. Without an encryption key,
    /// nothing changes and the result is null.
    /// </summary>
    public Action? SetAndCreateSaveAction(string name, string? value)
    {
        if (key.Value is not { } protector)
        {
            return null;
        }

        encryptedFile.Values.Remove(name);
        if (value != null)
        {
            encryptedFile.Values[name] = protector.Protect(value);
        }

        return CreateSaveAction();
    }

    public Action? CreateSaveAction() => encryptedFile.CreateSaveAction();

    private IDataProtector? InitialiseKey()
    {
        try
        {
            IDataProtector protector = LoadKey(keyFolder);
            if (!encryptedFile.IsSavingDisabled && Directory.Exists(previousKeyFolder))
            {
                Reencrypt(LoadKey(previousKeyFolder), protector);
            }

            return protector;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or CryptographicException)
        {
            log.Warning($"Secrets cannot be stored on this computer: {fault.Message}");
            return null;
        }
    }

    // An earlier version stored the key next to the secrets. The secrets are encrypted with a new key, so that somebody who has
    // copied the old folder cannot read later secrets.
    private void Reencrypt(IDataProtector oldKey, IDataProtector newKey)
    {
        foreach ((string name, string encrypted) in encryptedFile.Values.ToArray())
        {
            try
            {
                encryptedFile.Values[name] = newKey.Protect(oldKey.Unprotect(encrypted));
            }
            catch (CryptographicException)
            {
                // This secret is already encrypted with the new key: the program ended during an earlier attempt.
            }
        }

        encryptedFile.CreateSaveAction()?.Invoke();
        Directory.Delete(previousKeyFolder, recursive: true);
    }

    private static IDataProtector LoadKey(string folder)
    {
        DirectoryInfo directory = Directory.CreateDirectory(folder);
        foreach (FileInfo file in directory.GetFiles("*.xml").Where(IsDamaged))
        {
            file.MoveTo(file.FullName + ".broken", overwrite: true); // a damaged file would prevent the other keys from being loaded
        }

        IDataProtectionBuilder builder = new ServiceCollection()
            .AddDataProtection()
            .SetApplicationName("Korval")
            .PersistKeysToFileSystem(directory);
        if (OperatingSystem.IsWindows())
        {
            builder.ProtectKeysWithDpapi();
        }
        else
        {
            File.SetUnixFileMode(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }

        IDataProtector protector = builder.Services
            .BuildServiceProvider()
            .GetRequiredService<IDataProtectionProvider>()
            .CreateProtector("Korval.Secrets");
        protector.Protect(""); // loads the key, or creates it
        return protector;
    }

    private static bool IsDamaged(FileInfo file)
    {
        try
        {
            Files.RetryWhileLocked(() => XDocument.Load(file.FullName), useLongTimeout: true);
            return false;
        }
        catch (XmlException)
        {
            return true;
        }
    }

    public void Dispose() => keyLoadTask.GetAwaiter().GetResult();
}
