using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// The file of all players. Beside it lies a spare, a few seconds older, that has reached the disk for certain: what is
/// damaged in the newer one comes from there.
/// </summary>
/// <param name="isReadOnly">Another server may write it: this one only begins with what is there.</param>
internal sealed class AccountFile(string path, Log log, bool isReadOnly)
{
    internal sealed record Content(List<Account> Accounts, Keepsakes Kept);

    private static readonly JsonSerializerOptions strictOptions = new() { RespectNullableAnnotations = true };
    private readonly string sparePath = path + ".spare", damagedPath = path + ".broken";
    private Exception? accessError; // another program holds one of the files

    /// <summary>What happens now would be lost with the server.</summary>
    public bool IsFailing { get; private set; }

    /// <exception cref="IOException">Nobody can be read now: to begin without them would write over all.</exception>
    public Content Read()
    {
        Content content = new([], new());
        // The spare is the newer one where only that could be written in the end.
        (string newer, string older) = File.Exists(sparePath) && File.GetLastWriteTimeUtc(sparePath) > File.GetLastWriteTimeUtc(path) ? (sparePath, path) : (path, sparePath);
        bool isWhole = ReadInto(content, newer);
        if (!isWhole)
        {
            log.Warning("The accounts are damaged; what is missing comes from the older copy.");
            ReadInto(content, older);
        }

        if (!isReadOnly)
        {
            if (accessError != null && content.Accounts.Count == 0)
            {
                throw new IOException("The accounts cannot be opened.", accessError);
            }

            MoveDamagedFileAside(isWhole ? null : newer);
        }

        return content;
    }

    // What is damaged is kept for whoever wants to mend it, and never becomes the spare.
    private void MoveDamagedFileAside(string? damagedFile)
    {
        try
        {
            if (damagedFile != null)
            {
                File.Move(damagedFile, damagedPath, overwrite: true);
            }

            // Earlier versions wrote the numbers of devices, which open accounts elsewhere too.
            string text = File.Exists(damagedPath) ? File.ReadAllText(damagedPath, Encoding.Latin1) : "", clean = Regex.Replace(text, "(\"Device\":\")[^\"]*", "$1");
            if (clean.Length < text.Length)
            {
                File.WriteAllText(damagedPath, clean, Encoding.Latin1);
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Debug($"Nothing has been set aside: {fault.Message}");
        }
    }

    /// <summary>Adds what is not there yet. False when something could not be read.</summary>
    private bool ReadInto(Content content, string from)
    {
        if (!File.Exists(from))
        {
            return !File.Exists(sparePath); // without one nobody has played here yet
        }

        try
        {
            byte[] bytes = [];
            Files.Retry(() => bytes = File.ReadAllBytes(from));
            using JsonDocument document = JsonDocument.Parse(bytes);
            bool isWhole = ReadPortalData(content, document.RootElement);
            foreach (JsonElement entry in document.RootElement.GetProperty(nameof(Content.Accounts)).EnumerateArray())
            {
                isWhole &= ReadAccount(content, entry);
            }

            return isWhole;
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException or IOException or UnauthorizedAccessException)
        {
            log.Warning($"{Path.GetFileName(from)} cannot be read: {fault.Message}");
            accessError = fault is IOException or UnauthorizedAccessException ? fault : accessError;
            return false;
        }
    }

    private static bool ReadPortalData(Content content, JsonElement root)
    {
        if (TryDeserialize<Keepsakes>(root.GetProperty(nameof(Content.Kept))) is not { } kept)
        {
            return false;
        }

        foreach ((string name, JsonElement entry) in kept.Entries)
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

    /// <summary>False when there was no way to; the log has told why.</summary>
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
