namespace Korval.Boot.Chat;

/// <summary>The twenty emoticons, in the order in which they are offered. Their codes name their pictures.</summary>
internal static class Emoticons
{
    public static readonly IReadOnlyList<string> All =
    [
        "happy", "laughing", "in-love", "cool", "surprised", "crying", "angry", "sleepy", "sad", "shy",
        "cheeky", "thoughtful", "nervous", "greedy", "dizzy", "scared", "festive", "pleading", "bored", "proud",
    ];

    public static bool Has(string code) => All.Contains(code);
    public static string Picture(string code) => "emoticons/" + code;
}
