using System.Text.Json.Serialization;

namespace Korval.Practice;

/// <summary>
/// An account of the practice server. If a property marked as required is missing in the file, the account counts as damaged
/// and is read from the backup.
/// </summary>
public sealed class Account
{
    [JsonRequired] public long Id { get; set; }
    [JsonRequired] public string Name { get; set; } = "";
    public string DisplayName { get; set; } = "";
    [JsonRequired] public string Password { get; set; } = "";

    /// <summary>
    /// The hash of a guest's device id; empty for a player with a password. The id itself is not stored, because it gives access to
    /// the guest's account on every server.
    /// </summary>
    public string DeviceHash { get; set; } = "";

    /// <summary>Receives the device id from files of earlier versions, and stores only its hash.</summary>
    public string Device { set => DeviceHash = value.Length == 0 ? "" : Accounts.GetHash(value); }

    public string Phone { get; set; } = "";
    public int Avatar { get; set; }
    [JsonRequired] public long Gold { get; set; }
    /// <summary>The balance in the portal's second currency. No game of the practice server uses it.</summary>
    public long Man { get; set; }

    /// <summary>The ids of the store purchases that have been credited.</summary>
    public HashSet<string> Purchases { get; set; } = [];

    /// <summary>The account ids of the player's friends.</summary>
    public HashSet<long> Friends { get; init; } = [];

    /// <summary>The data that is stored for the player. To read or change it, use <see cref="Accounts.GetData{T}(Account)"/>.</summary>
    [JsonRequired] public Keepsakes Kept { get; init; } = new();

    /// <summary>Returns the avatar of a new account. Clients that know only the player's id show the same one.</summary>
    internal static int GetInitialAvatar(long id) => (int)(id % 30);

    /// <summary>Returns a copy with another balance. Both share the stored data.</summary>
    internal Account CopyWithGold(long gold)
    {
        Account copy = (Account)MemberwiseClone();
        copy.Gold = gold;
        return copy;
    }
}
