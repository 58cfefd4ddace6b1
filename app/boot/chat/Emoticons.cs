namespace Korval.Boot.Chat;

/// <summary>
/// The twenty emoticons in the order in which they are shown. In the history of a table, an emoticon can only be recognised by
/// its code, so the codes are texts that no player would type.
/// </summary>
internal static class Emoticons
{
    private static readonly string[] names =
    [
        "happy", "laughing", "in-love", "cool", "surprised", "crying", "angry", "sleepy", "sad", "shy",
        "cheeky", "thoughtful", "nervous", "greedy", "dizzy", "scared", "festive", "pleading", "bored", "proud",
    ];

    public static IReadOnlyList<string> Codes { get; } = [.. names.Select(static name => $":{name}:")];

    public static bool Has(string code) => Codes.Contains(code);
    public static string GetPictureName(string code) => "emoticons/" + code.Trim(':');
}
