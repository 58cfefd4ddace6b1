using System.Security.Cryptography;
using System.Text.Json;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>A player whom the practice server knows.</summary>
public sealed class Account
{
    public long Id { get; set; }
    public string Name { get; set; } = "";
    public string DisplayName { get; set; } = "";
    public string Password { get; set; } = "";

    /// <summary>Guests come back by their device.</summary>
    public string Device { get; set; } = "";
    public string Phone { get; set; } = "";
    public int Avatar { get; set; }
    public long Gold { get; set; }
    public long Man { get; set; }

    /// <summary>Purchases in the store that have been credited.</summary>
    public HashSet<string> Purchases { get; set; } = [];

    /// <summary>The numbers of his friends.</summary>
    public HashSet<long> Friends { get; init; } = [];
}

/// <summary>All players, kept in a file so that a restart loses nothing. Passwords are stored hashed.</summary>
public sealed class Accounts
{
    public const long FirstGold = 2_000_000;
    private const int HashRounds = 60_000;
    private readonly string? file;
    private readonly Dictionary<string, Account> byName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<long, Account> byId = [];
    private bool changed;

    /// <param name="folder">None keeps them in memory.</param>
    public Accounts(string? folder)
    {
        file = folder == null ? null : Path.Combine(folder, "practice-accounts.json");
        if (File.Exists(file))
        {
            try
            {
                using FileStream stream = File.OpenRead(file);
                foreach (Account account in JsonSerializer.Deserialize<List<Account>>(stream) ?? [])
                {
                    Add(account);
                }
            }
            catch (JsonException)
            {
                File.Move(file, file + ".broken", overwrite: true); // kept for whoever wants to mend it
            }
        }
    }

    public IEnumerable<Account> All => byId.Values;

    public Account? Find(string name) => byName.GetValueOrDefault(name);
    public Account? Find(long id) => byId.GetValueOrDefault(id);
    public Account? FindGuest(string device) => byId.Values.FirstOrDefault(account => account.Device == device && account.Password.Length == 0);

    public Account Create(string name, string password, string device = "")
    {
        long id = byId.Count == 0 ? 204_815 : byId.Keys.Max() + 1;
        Account account = new()
        {
            Id = id,
            Name = name,
            Password = password.Length == 0 ? "" : Hash(password, RandomNumberGenerator.GetBytes(16)),
            Device = device,
            Avatar = (int)(id % 30),
            Gold = FirstGold,
        };
        Add(account);
        changed = true;
        return account;
    }

    private void Add(Account account)
    {
        byName[account.Name] = account;
        byId[account.Id] = account;
    }

    public static bool Fits(Account account, string password)
    {
        string[] parts = account.Password.Split(':');
        return parts.Length == 2
            && CryptographicOperations.FixedTimeEquals(Convert.FromBase64String(parts[1]), Derive(password, Convert.FromBase64String(parts[0])));
    }

    private static string Hash(string password, byte[] salt) => $"{Convert.ToBase64String(salt)}:{Convert.ToBase64String(Derive(password, salt))}";

    private static byte[] Derive(string password, byte[] salt) => Rfc2898DeriveBytes.Pbkdf2(password, salt, HashRounds, HashAlgorithmName.SHA256, 32);

    /// <summary>Something of an account has changed and should be kept.</summary>
    public void Touch() => changed = true;

    /// <summary>Writes what has changed since the last time.</summary>
    public void Save()
    {
        if (changed && file != null)
        {
            Files.WriteWhole(file, JsonSerializer.SerializeToUtf8Bytes(byId.Values), ownerOnly: true);
            changed = false;
        }
    }
}
