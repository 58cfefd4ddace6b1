namespace Korval.Common;

/// <summary>The thirty built-in avatars.</summary>
public static class Avatars
{
    public const string Placeholder = "avatars/unknown";

    private static readonly string[] names =
    [
        "mouse", "buffalo", "tiger", "cat", "dragon", "snake", "horse", "goat", "monkey", "rooster", "dog", "pig",
        "boy", "fisher-girl", "farmer", "grandmother", "scholar", "singer", "cook", "warrior", "grandfather", "drummer",
        "lion-dancer", "panda", "fox", "owl", "frog", "rabbit", "parrot", "elephant",
    ];

    public static int Count => names.Length;

    /// <summary>
    /// Returns the avatar for a player's id or an avatar number. Any number is valid, even a negative one. Only its low 32 bits are used.
    /// </summary>
    public static string GetPictureName(long avatarNumber) =>
        "avatars/" + names[((int)avatarNumber % names.Length + names.Length) % names.Length];

    /// <summary>Returns the avatar for a name such as "fake17", or the placeholder for any other name.</summary>
    public static string GetPictureName(string avatarName) =>
        avatarName.StartsWith("fake", StringComparison.Ordinal) && long.TryParse(avatarName.AsSpan(4), out long number)
            ? GetPictureName(number)
            : Placeholder;
}
