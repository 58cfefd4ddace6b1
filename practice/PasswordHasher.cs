using System.Security.Cryptography;
using System.Text;

namespace Korval.Practice;

/// <summary>Turns passwords into hashes that can be stored. A hash is a text with the random salt and the derived key.</summary>
/// <param name="rounds">See <see cref="PracticeOptions.PasswordHashRounds"/>.</param>
internal sealed class PasswordHasher(int rounds)
{
    public const int DefaultRounds = 60_000;
    private const int SaltLength = 16, KeyLength = 32;

    public string Hash(string password)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(SaltLength);
        return $"{Convert.ToBase64String(salt)}:{Convert.ToBase64String(DeriveKey(password, salt))}";
    }

    /// <summary>Whether a password belongs to a hash. An empty or damaged hash matches no password.</summary>
    public bool Matches(string password, string hash)
    {
        string[] parts = hash.Split(':');
        Span<byte> salt = stackalloc byte[SaltLength];
        Span<byte> key = stackalloc byte[KeyLength];
        return parts.Length == 2
            && Convert.TryFromBase64String(parts[0], salt, out int saltLength)
            && Convert.TryFromBase64String(parts[1], key, out int keyLength)
            && CryptographicOperations.FixedTimeEquals(key[..keyLength], DeriveKey(password, salt[..saltLength]));
    }

    private byte[] DeriveKey(string password, ReadOnlySpan<byte> salt) =>
        Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, rounds, HashAlgorithmName.SHA256, KeyLength);
}
