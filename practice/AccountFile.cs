using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// The file with all accounts, and an older copy of it. The copy has certainly been written to the disk, so accounts that are
/// damaged in the newer file are read from there.
/// </summary>
/// <param name="isReadOnly">True if another server may be using the file. It is then read but never written.</param>
internal sealed class AccountFile(string path, Log log, bool isReadOnly)
{
    internal sealed record Content(List<Account> Accounts, Keepsakes Kept);

    private static readonly JsonSerializerOptions strictOptions = new() { RespectNullableAnnotations = true };
    private readonly string sparePath = path + ".spare", damagedPath = path + ".broken";
    private Exception? accessError; // set if another program has locked one of the files

    /// <summary>Whether the last attempt to write failed. Changes since then are lost if the server ends.</summary>
    public bool IsFailing { get; private set; }

    /// <exception cref="IOException">Another program has locked the files. Starting without accounts would later overwrite them.</exception>
    public Content Read()
    {
        Content content = new([], new());
        // The copy is the newer file if the main file could not be written any more.
        (string newerFile, string olderFile) = File.Exists(sparePath) && File.GetLastWriteTimeUtc(sparePath) > File.GetLastWriteTimeUtc(path) ? (sparePath, path) : (path, sparePath);
        bool isComplete = ReadInto(content, newerFile);
        if (!isComplete)
        {
            log.Warning("The accounts are damaged; what is missing comes from the older copy.");
            ReadInto(content, olderFile);
        }

        if (!isReadOnly)
        {
            if (accessError != null && content.Accounts.Count == 0)
            {
                throw new IOException("The accounts cannot be opened.", accessError);
            }

            MoveDamagedFileAside(isComplete ? null : newerFile);
        }

        return content;
    }

    // Keeps a damaged file for manual repair, under a name of its own, so that it never replaces the older copy.
    private void MoveDamagedFileAside(string? damagedFile)
    {
        try
        {
            if (damagedFile != null)
            {
                File.Move(damagedFile, damagedPath, overwrite: true);
            }

            // Earlier versions stored device ids, which also give access to accounts on other servers. They are removed here.
            string text = File.Exists(damagedPath) ? File.ReadAllText(damagedPath, Encoding.Latin1) : "", cleanText = Regex.Replace(text, "(\"Device\":\")[^\"]*", "$1");
            if (cleanText.Length < text.Length)
            {
                File.WriteAllText(damagedPath, cleanText, Encoding.Latin1);
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Debug($"Nothing has been set aside: {fault.Message}");
        }
    }

    /// <summary>Reads a file and adds the accounts and data that are missing from the content. Returns false if something could not be read.</summary>
    private bool ReadInto(Content content, string file)
    {
        if (!File.Exists(file))
        {
            return !File.Exists(sparePath); // without an older copy either, this is the first start
        }

        try
        {
            byte[] bytes = [];
            Files.Retry(() => bytes = File.ReadAllBytes(file));
            using JsonDocument document = JsonDocument.Parse(bytes);
            bool isComplete = ReadPortalData(content, document.RootElement);
            foreach (JsonElement entry in document.RootElement.GetProperty(nameof(Content.Accounts)).EnumerateArray())
            {
                isComplete &= ReadAccount(content, entry);
            }

            return isComplete;
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException or IOException or UnauthorizedAccessException)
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

        if (!content.Accounts.Exists(other => other.Id == account.Id || other.Name.Equals(account.Name, StringComparison.OrdinalIgnoreCase)))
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

    /// <summary>Returns false if the files could not be written. The first failure is logged.</summary>
    public bool Write(Content content, bool toDisk)
    {
        try
        {
            if (isReadOnly)
            {
                throw new IOException("this server may only read them.");
            }

            byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(content);
            if (toDisk)
            {
                Files.WriteAtomically(sparePath, bytes, ownerOnly: true);
            }

            Files.WriteAtomically(path, bytes, ownerOnly: true, flushToDisk: false);
            IsFailing = false;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            if (!IsFailing)
            {
                log.Warning($"The accounts cannot be saved at present: {fault.Message}");
            }

            IsFailing = true;
        }

        return !IsFailing;
    }
}
