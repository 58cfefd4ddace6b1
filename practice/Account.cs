using System.Text.Json.Serialization;

namespace Korval.Practice;

/// <summary>
/// A player whom the practice server knows. Without what is required his entry in a file counts as damaged, and the spare
/// copy has a better one.
/// </summary>
public sealed class Account
{
    [JsonRequired] public long Id { get; set; }
    [JsonRequired] public string Name { get; set; } = "";
    public string DisplayName { get; set; } = "";
    [JsonRequired] public string Password { get; set; } = "";

    /// <summary>
    /// Guests come back by their device. Its number opens the guest's account on every server, so nothing but its hash is
    /// kept; none for a player with a password.
    /// </summary>
    public string DeviceHash { get; set; } = "";

    /// <summary>Older files have the number itself. It is never written again.</summary>
    public string Device { set => DeviceHash = value.Length == 0 ? "" : Accounts.HashOf(value); }

    public string Phone { get; set; } = "";
    public int Avatar { get; set; }
    [JsonRequired] public long Gold { get; set; }
    public long Man { get; set; }

    /// <summary>Purchases in the store that have been credited.</summary>
    public HashSet<string> Purchases { get; set; } = [];

    /// <summary>The numbers of his friends.</summary>
    public HashSet<long> Friends { get; init; } = [];

    /// <summary>Read and changed through <see cref="Accounts.GetData{T}(Account)"/>.</summary>
    [JsonRequired] public Keepsakes Kept { get; init; } = new();
}
