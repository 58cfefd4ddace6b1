using System.Security.Cryptography;
using System.Text;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// All players and what the portal keeps of them, in a file, so that a restart loses nothing. What opens an account is
/// stored hashed.
/// </summary>
public sealed class Accounts
{
    public const long InitialGold = 2_000_000;
    private readonly Log log;
    private readonly AccountFile? file;
    private readonly Keepsakes portalData;
    private readonly Dictionary<string, Account> byName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<long, Account> byId = [];
    private bool hasChanges = true; // the first save brings an old or mended file into order
    private bool isSaveRequired, isOnDisk;

    /// <param name="folder">None keeps them in memory.</param>
    /// <param name="log">Hears of files that cannot be read or written.</param>
    /// <param name="isReadOnly">They are never written.</param>
    public Accounts(string? folder, Log log, bool isReadOnly = false)
    {
        this.log = log;
        file = folder == null ? null : new(Path.Combine(folder, "practice-accounts.json"), log, isReadOnly);
        AccountFile.Content content = file?.Read() ?? new([], new());
        content.Accounts.ForEach(Add);
        portalData = content.Kept;
    }

    /// <summary>See <see cref="PracticeOptions.HashRounds"/>.</summary>
    internal int HashRounds { get; init; }

    public IEnumerable<Account> All => byId.Values;

    public Account? Find(string name) => byName.GetValueOrDefault(name.Trim());
    public Account? Find(long id) => byId.GetValueOrDefault(id);

    public Account Create(string name, string password, string deviceHash = "")
    {
        long id = byId.Count == 0 ? 204_815 : byId.Keys.Max() + 1;
        Account account = new()
        {
            Id = id,
            Name = name,
            Password = password.Length == 0 ? "" : Hash(password, RandomNumberGenerator.GetBytes(16)),
            DeviceHash = deviceHash,
            Avatar = (int)(id % 30),
            Gold = InitialGold,
        };
        Add(account);
        RequireSave();
        return account;
    }

    /// <summary>Each window of a computer is a device of its own, and has one guest; a new one is called by the first number that is free.</summary>
    public Account GetOrCreateGuest(string device)
    {
        string hash = HashOf(device);
        if (byId.Values.FirstOrDefault(account => account.DeviceHash == hash && account.Password.Length == 0) is { } known)
        {
            return known;
        }

        int number = 1001 + byId.Count;
        while (Find($"khach{number}") != null)
        {
            number++;
        }

        return Create($"khach{number}", "", hash);
    }

    internal static string HashOf(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    private void Add(Account account)
    {
        byName[account.Name] = account;
        byId[account.Id] = account;
    }

    public void SetPassword(Account account, string password)
    {
        account.Password = Hash(password, RandomNumberGenerator.GetBytes(16));
        RequireSave();
    }

    public bool IsPasswordCorrect(Account account, string password)
    {
        string[] parts = account.Password.Split(':');
        Span<byte> salt = stackalloc byte[16], hash = stackalloc byte[32];
        return parts.Length == 2
            && Convert.TryFromBase64String(parts[0], salt, out int saltLength) && Convert.TryFromBase64String(parts[1], hash, out int hashLength)
            && CryptographicOperations.FixedTimeEquals(hash[..hashLength], DeriveKey(password, salt[..saltLength]));
    }

    private string Hash(string password, byte[] salt) => $"{Convert.ToBase64String(salt)}:{Convert.ToBase64String(DeriveKey(password, salt))}";

    private byte[] DeriveKey(string password, ReadOnlySpan<byte> salt) => Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, HashRounds, HashAlgorithmName.SHA256, 32);

    // ---- keeping

    /// <summary>
    /// What a game or a screen keeps of a player: a plain class with properties, made at the first call, saved and restored
    /// with his account. Ask for it each time: that also tells that it may change.
    /// </summary>
    public T GetData<T>(Account player) where T : class, new() => GetDataFrom<T>(player.Kept);

    /// <summary>As for a player, but of the portal as a whole.</summary>
    public T GetData<T>() where T : class, new() => GetDataFrom<T>(portalData);

    private T GetDataFrom<T>(Keepsakes from) where T : class, new()
    {
        hasChanges = true;
        return from.Get<T>(log);
    }

    /// <summary>Something of an account has changed and should be kept.</summary>
    public void MarkChanged() => hasChanges = true;

    /// <summary>Gold has changed hands for good, or something else that nobody may undo: it is saved before anybody hears of it.</summary>
    public void RequireSave() => hasChanges = isSaveRequired = true;

    /// <summary>They can't be written at present: what players win now would be lost with the server.</summary>
    internal bool HasSaveFailed => file is { IsFailing: true };

    internal void SaveIfRequired()
    {
        if (isSaveRequired)
        {
            Save();
        }
    }

    /// <summary>What matches that are still played have brought a player up to now.</summary>
    internal Func<Account, long> GetOpenMatchChange { get; set; } = static _ => 0;

    /// <summary>
    /// Writes what has changed since the last time. What cannot be written now is written the next time. Matches that are
    /// still played are written as if they had been called off: should the server be killed, nobody plays them to their end.
    /// </summary>
    /// <param name="toDisk">Waits until the disk has it, for the day when the power fails. A killed server needs no such care.</param>
    public void Save(bool toDisk = false)
    {
        isSaveRequired = false;
        if ((hasChanges || (toDisk && !isOnDisk)) && file != null)
        {
            portalData.UpdateEntries(log);
            Dictionary<Account, long> playing = [];
            try
            {
                foreach (Account account in byId.Values)
                {
                    account.Kept.UpdateEntries(log);
                    if (GetOpenMatchChange(account) is not 0 and var change)
                    {
                        playing[account] = account.Gold;
                        account.Gold = Math.Max(0, account.Gold - change);
                    }
                }

                hasChanges = !file.Write(new([.. byId.Values], portalData), toDisk);
                isOnDisk = toDisk && !hasChanges;
            }
            finally
            {
                foreach ((Account account, long gold) in playing)
                {
                    account.Gold = gold;
                }
            }
        }
    }
}
