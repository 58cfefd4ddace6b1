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

    /// <summary>How far the current accounts have been saved.</summary>
    private enum SaveState
    {
        /// <summary>The latest change must be saved before anybody is informed of it.</summary>
        SaveRequired,

        /// <summary>The next automatic save will include the latest change.</summary>
        Changed,
        Saved,

        /// <summary>The backup has been saved, too, and the disk has stored it.</summary>
        Flushed,
    }

    private readonly Log log;
    private readonly AccountFile? file;
    private readonly Keepsakes portalData;
    private readonly Dictionary<string, Account> byName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<long, Account> byId = [];
    private SaveState saveState = SaveState.Changed; // the first save rewrites a file that is damaged or in an older format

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

    internal PasswordHasher PasswordHasher { private get; init; } = new(PasswordHasher.DefaultRounds);

    /// <summary>Returns how much Gold a player has won or lost so far in matches that are still running. A bet counts as a loss.</summary>
    internal Func<Account, long> GetUnsettledGoldChange { private get; init; } = static _ => 0;

    // ---- players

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
            Password = password.Length == 0 ? "" : PasswordHasher.Hash(password),
            DeviceHash = deviceHash,
            Avatar = Account.GetInitialAvatar(id),
            Gold = InitialGold,
        };
        Add(account);
        RequireSave();
        return account;
    }

    private void Add(Account account)
    {
        byName[account.Name] = account;
        byId[account.Id] = account;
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

    /// <summary>Returns the hash of a device id or a card code, which is stored instead of it.</summary>
    internal static string GetHash(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    public bool IsPasswordCorrect(Account account, string password) => PasswordHasher.Matches(password, account.Password);

    public void SetPassword(Account account, string password)
    {
        account.Password = PasswordHasher.Hash(password);
        RequireSave();
    }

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
        MarkChanged();
        return data.Get<T>(log);
    }

    // ---- saving

    /// <summary>Call this after changing an account, so that the next automatic save includes the change.</summary>
    public void MarkChanged()
    {
        if (saveState != SaveState.SaveRequired)
        {
            saveState = SaveState.Changed;
        }
    }

    /// <summary>
    /// Makes the server save the accounts before it sends any message about the current change. Call this after a change that must not get
    /// lost if the server crashes, for example when Gold has been won or spent.
    /// </summary>
    public void RequireSave() => saveState = SaveState.SaveRequired;

    internal void SaveIfRequired()
    {
        if (saveState == SaveState.SaveRequired)
        {
            Save();
        }
    }

    /// <summary>Whether the last save failed. If so, players lose their latest winnings when the server ends.</summary>
    internal bool HasSaveFailed => file is { HasSaveFailed: true };

    /// <summary>Writes the accounts if they have changed since the last save. After a failure, the next call tries again.</summary>
    /// <param name="flushToDisk">True to write the backup as well, and to wait until the disk has stored it.</param>
    public void Save(bool flushToDisk = false)
    {
        SaveState newState = flushToDisk ? SaveState.Flushed : SaveState.Saved;
        if (file == null || saveState >= newState)
        {
            return;
        }

        saveState = SaveState.Changed; // in case of a failure
        portalData.UpdateEntries(log);
        foreach (Account account in byId.Values)
        {
            account.Kept.UpdateEntries(log);
        }

        if (file.Write(new([.. byId.Values.Select(CopyWithoutUnsettledGold)], portalData), flushToDisk))
        {
            saveState = newState;
        }
    }

    // If the server crashes, running matches cannot be finished. So saved balances include neither their bets nor their winnings.
    private Account CopyWithoutUnsettledGold(Account account) =>
        account.CopyWithGold(Math.Max(0, account.Gold - GetUnsettledGoldChange(account)));
}
