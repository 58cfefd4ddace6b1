namespace Korval.Common;

/// <summary>The thirty built-in avatars, by their numbers.</summary>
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

    /// <summary>Any number has a picture, negative ones too. Only its low 32 bits count, so that a player has one face everywhere.</summary>
    public static string GetPictureName(long number) => "avatars/" + names[((int)number % names.Length + names.Length) % names.Length];

    /// <summary>The picture for a name such as "fake17"; the placeholder for anything else.</summary>
    public static string GetPictureName(string name) =>
        name.StartsWith("fake", StringComparison.Ordinal) && long.TryParse(name.AsSpan(4), out long number) ? GetPictureName(number) : Placeholder;
}
