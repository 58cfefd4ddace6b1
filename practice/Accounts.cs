using System.Security.Cryptography;
using System.Text;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// All accounts, and the data that belongs to the whole portal, such as the jackpots. Both are saved in a file. Passwords and device
/// ids are stored as hashes.
/// </summary>
public sealed class Accounts
{
    public const long InitialGold = 2_000_000;
    private readonly Log log;
    private readonly AccountFile? file;
    private readonly Keepsakes portalData;
    private readonly Dictionary<string, Account> byName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<long, Account> byId = [];
    private bool hasUnsavedChanges = true; // initially true, so that the first save rewrites a file that is damaged or in an older format
    private bool isSaveRequired, isFlushedToDisk;

    /// <param name="folder">The folder of the file. If null, accounts exist only in memory.</param>
    /// <param name="log">Receives a warning if the file cannot be read or written.</param>
    /// <param name="isReadOnly">True if the file must never be written.</param>
    public Accounts(string? folder, Log log, bool isReadOnly = false)
    {
        this.log = log;
        file = folder == null ? null : new(Path.Combine(folder, "practice-accounts.json"), log, isReadOnly);
        AccountFile.Content content = file?.Read() ?? new([], new());
        content.Accounts.ForEach(Add);
        portalData = content.Kept;
    }

    /// <summary>See <see cref="PracticeOptions.PasswordHashRounds"/>.</summary>
    internal int PasswordHashRounds { get; init; }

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
            Password = password.Length == 0 ? "" : HashPassword(password, RandomNumberGenerator.GetBytes(16)),
            DeviceHash = deviceHash,
            Avatar = (int)(id % 30),
            Gold = InitialGold,
        };
        Add(account);
        RequireSave();
        return account;
    }

    /// <summary>Returns the guest account of a device, or creates one. Each window of a computer has a device id of its own.</summary>
    public Account GetOrCreateGuest(string device)
    {
        string hash = GetHash(device);
        if (byId.Values.FirstOrDefault(account => account.DeviceHash == hash && account.Password.Length == 0) is { } existingGuest)
        {
            return existingGuest;
        }

        int number = 1001 + byId.Count;
        while (Find($"khach{number}") != null)
        {
            number++;
        }

        return Create($"khach{number}", "", hash);
    }

    internal static string GetHash(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    private void Add(Account account)
    {
        byName[account.Name] = account;
        byId[account.Id] = account;
    }

    public void SetPassword(Account account, string password)
    {
        account.Password = HashPassword(password, RandomNumberGenerator.GetBytes(16));
        RequireSave();
    }

    public bool IsPasswordCorrect(Account account, string password)
    {
        string[] parts = account.Password.Split(':');
        Span<byte> salt = stackalloc byte[16];
        Span<byte> hash = stackalloc byte[32];
        return parts.Length == 2
            && Convert.TryFromBase64String(parts[0], salt, out int saltLength)
            && Convert.TryFromBase64String(parts[1], hash, out int hashLength)
            && CryptographicOperations.FixedTimeEquals(hash[..hashLength], DeriveKey(password, salt[..saltLength]));
    }

    private string HashPassword(string password, byte[] salt) =>
        $"{Convert.ToBase64String(salt)}:{Convert.ToBase64String(DeriveKey(password, salt))}";

    private byte[] DeriveKey(string password, ReadOnlySpan<byte> salt) =>
        Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, PasswordHashRounds, HashAlgorithmName.SHA256, 32);

    // ---- stored data

    /// <summary>
    /// Returns the data of type T that is stored for a player, for example by a game. The data is created at the first call and saved with
    /// the account. Call this method again before each change, because it also marks the accounts as changed.
    /// </summary>
    public T GetData<T>(Account player) where T : class, new() => GetDataFrom<T>(player.Kept);

    /// <summary>Returns the data of type T that is stored for the whole portal instead of one player.</summary>
    public T GetPortalData<T>() where T : class, new() => GetDataFrom<T>(portalData);

    private T GetDataFrom<T>(Keepsakes data) where T : class, new()
    {
        hasUnsavedChanges = true;
        return data.Get<T>(log);
    }

    /// <summary>Call this after changing an account, so that the next automatic save includes the change.</summary>
    public void MarkChanged() => hasUnsavedChanges = true;

    /// <summary>
    /// Makes the server save the accounts before it sends any message about the current change. Call this after a change that must not get
    /// lost if the server crashes, for example when Gold has been won or spent.
    /// </summary>
    public void RequireSave() => hasUnsavedChanges = isSaveRequired = true;

    /// <summary>Whether the last save failed. If so, players lose their latest winnings when the server ends.</summary>
    internal bool HasSaveFailed => file is { HasSaveFailed: true };

    internal void SaveIfRequired()
    {
        if (isSaveRequired)
        {
            Save();
        }
    }

    /// <summary>Returns how much Gold a player has won or lost so far in matches that are still running. A bet counts as a loss.</summary>
    internal Func<Account, long> GetUnsettledGoldChange { get; set; } = static _ => 0;

    /// <summary>
    /// Writes the accounts if they have changed since the last save. After a failure, the next call tries again. The saved balances do not
    /// include the bets and winnings of running matches, because these matches cannot be finished if the server crashes.
    /// </summary>
    /// <param name="flushToDisk">True to write the backup as well, and to wait until the disk has stored it.</param>
    public void Save(bool flushToDisk = false)
    {
        isSaveRequired = false;
        if ((hasUnsavedChanges || (flushToDisk && !isFlushedToDisk)) && file != null)
        {
            portalData.UpdateEntries(log);
            Dictionary<Account, long> goldBeforeSave = [];
            try
            {
                foreach (Account account in byId.Values)
                {
                    account.Kept.UpdateEntries(log);
                    if (GetUnsettledGoldChange(account) is not 0 and var change)
                    {
                        goldBeforeSave[account] = account.Gold;
                        account.Gold = Math.Max(0, account.Gold - change);
                    }
                }

                hasUnsavedChanges = !file.Write(new([.. byId.Values], portalData), flushToDisk);
                isFlushedToDisk = flushToDisk && !hasUnsavedChanges;
            }
            finally
            {
                foreach ((Account account, long gold) in goldBeforeSave)
                {
                    account.Gold = gold;
                }
            }
        }
    }
}
