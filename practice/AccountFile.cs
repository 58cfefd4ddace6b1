using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// The file with all accounts, and a backup of it. The server does not wait until the disk has stored the main file, so a power failure
/// can damage it. Damaged accounts are then read from the backup.
/// </summary>
/// <param name="isReadOnly">True if another server may be using the files. They are then read but never written.</param>
internal sealed class AccountFile(string path, Log log, bool isReadOnly)
{
    internal sealed record Content(List<Account> Accounts, Keepsakes Kept);

    private static readonly JsonSerializerOptions strictOptions = new() { RespectNullableAnnotations = true };
    private readonly string backupPath = path + ".spare", damagedPath = path + ".broken";
    private Exception? accessError; // set if one of the files could not be opened

    /// <summary>Whether the last save failed. If the server ends now, all changes since the last successful save are lost.</summary>
    public bool HasSaveFailed { get; private set; }

    /// <exception cref="IOException">The files cannot be opened. A server that started without accounts would later overwrite them.</exception>
    public Content Read()
    {
        Content content = new([], new());
        // The backup can be the newer file: it is written first, and then writing the main file may have failed.
        bool isBackupNewer = File.Exists(backupPath) && File.GetLastWriteTimeUtc(backupPath) > File.GetLastWriteTimeUtc(path);
        (string newerFile, string olderFile) = isBackupNewer ? (backupPath, path) : (path, backupPath);
        bool isComplete = ReadFileInto(content, newerFile);
        if (!isComplete)
        {
            log.Warning("The account file cannot be read completely. Accounts that are missing in it are read from the older copy.");
            ReadFileInto(content, olderFile);
        }

        if (!isReadOnly)
        {
            if (accessError != null && content.Accounts.Count == 0)
            {
                throw new IOException("The account files cannot be opened.", accessError);
            }

            MoveDamagedFileAside(isComplete ? null : newerFile);
        }

        return content;
    }

    // Renames a damaged file, so that it is not read again but can still be repaired by hand.
    private void MoveDamagedFileAside(string? damagedFile)
    {
        try
        {
            if (damagedFile != null)
            {
                File.Move(damagedFile, damagedPath, overwrite: true);
            }

            // Damaged files of earlier versions can contain device ids. Remove the ids, because they also give access to accounts on
            // other servers.
            string text = File.Exists(damagedPath) ? File.ReadAllText(damagedPath, Encoding.Latin1) : "";
            string cleanText = Regex.Replace(text, "(\"Device\":\")[^\"]*", "$1");
            if (cleanText.Length < text.Length)
            {
                File.WriteAllText(damagedPath, cleanText, Encoding.Latin1);
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Debug($"The damaged account file cannot be renamed or rewritten: {fault.Message}");
        }
    }

    /// <summary>
    /// Adds the accounts and data of a file to the content, but replaces none that it already has. Returns false if something could
    /// not be read.
    /// </summary>
    private bool ReadFileInto(Content content, string file)
    {
        if (!File.Exists(file))
        {
            return !File.Exists(backupPath); // if there is no backup either, this is the first start
        }

        try
        {
            byte[] bytes = [];
            Files.RetryWhileLocked(() => bytes = File.ReadAllBytes(file), useLongTimeout: true);
            using JsonDocument document = JsonDocument.Parse(bytes);
            bool isComplete = ReadPortalData(content, document.RootElement);
            foreach (JsonElement entry in document.RootElement.GetProperty(nameof(Content.Accounts)).EnumerateArray())
            {
                isComplete &= ReadAccount(content, entry);
            }

            return isComplete;
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException
            or IOException or UnauthorizedAccessException)
        {
            log.Warning($"{Path.GetFileName(file)} cannot be read: {fault.Message}");
            accessError = fault is IOException or UnauthorizedAccessException ? fault : accessError;
            return false;
        }
    }

    private static bool ReadPortalData(Content content, JsonElement root)
    {
        if (TryDeserialize<Keepsakes>(root.GetProperty(nameof(Content.Kept))) is not { } portalData)
        {
            return false;
        }

        foreach ((string name, JsonElement entry) in portalData.Entries)
        {
            content.Kept.Entries.TryAdd(name, entry);
        }

        return true;
    }

    private static bool ReadAccount(Content content, JsonElement entry)
    {
        if (TryDeserialize<Account>(entry) is not { Name.Length: > 0, Gold: >= 0 } account)
        {
            return false;
        }

        bool isKnown = content.Accounts.Exists(other =>
            other.Id == account.Id || other.Name.Equals(account.Name, StringComparison.OrdinalIgnoreCase));
        if (!isKnown)
        {
            content.Accounts.Add(account);
        }

        return true;
    }

    private static T? TryDeserialize<T>(JsonElement entry) where T : class
    {
        try
        {
            return entry.Deserialize<T>(strictOptions);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Writes the accounts. Returns false if that failed. Of several failures in a row, only the first is logged.</summary>
    /// <param name="flushToDisk">True to write the backup as well, and to wait until the disk has stored it.</param>
    public bool Write(Content content, bool flushToDisk)
    {
        try
        {
            if (isReadOnly)
            {
                throw new IOException("this server can read the account files but not write them.");
            }

            byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(content);
            if (flushToDisk)
            {
                Files.WriteAtomically(backupPath, bytes, readableByOwnerOnly: true);
            }

            Files.WriteAtomically(path, bytes, readableByOwnerOnly: true, flushToDisk: false);
            HasSaveFailed = false;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            if (!HasSaveFailed)
            {
                log.Warning($"The accounts cannot be saved: {fault.Message}");
            }

            HasSaveFailed = true;
        }

        return !HasSaveFailed;
    }
}
