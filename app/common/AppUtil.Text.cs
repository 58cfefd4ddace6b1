using System.Text.RegularExpressions;

namespace Korval.Common;

/// <summary>Texts, and what the client says of itself to the server.</summary>
public sealed partial class AppUtil
{
    public const string PlatformTag = "KORVAL_ANDROID";
    public const string PlatformName = "android";

    public static string AppVersion { get; } = typeof(AppUtil).Assembly.GetName().Version?.ToString(3) ?? "1.0.0";

    private static readonly Dictionary<string, string> bundles = new()
    {
        ["event"] = "data-release-android-event.dlc",
        ["mnp"] = "data-release-android-mnp.dlc",
        ["xeng"] = "data-release-android-xeng.dlc",
        ["ctn"] = "data-release-android-avenger.dlc",
        ["zda"] = "data-release-android-zda.dlc",
        ["frt"] = "data-release-android-dragonball.dlc",
        ["sl7"] = "data-release-android-monkeyking.dlc",
        ["main"] = "data-release-android.dlc",
        ["chest"] = "data-release-android-chest.dlc",
        ["fish"] = "data-release-android-fish.dlc",
        ["bird"] = "data-release-android-bird.dlc",
    };

    /// <summary>The first letters and "...", or the whole text when it is not longer.</summary>
    public static string TruncateText(string text, int length) => length < text.Length ? text[..length] + "..." : text;

    /// <summary>A player's text without breaks: what stands on a line of its own could pass for somebody else's words.</summary>
    public static string OneLine(string text) => text.Any(char.IsControl) ? string.Concat(text.Select(static letter => char.IsControl(letter) ? ' ' : letter)) : text;

    /// <summary>A server's text without its tags.</summary>
    public static string StripRichText(string text) => Tag().Replace(text, "");

    [GeneratedRegex("<.*?>")]
    private static partial Regex Tag();

    /// <summary>The name of a built-in avatar picture.</summary>
    public static string AvatarImageName(long number) => "fake" + number.ToString(plain);

    /// <summary>The file that holds a game's data; empty for a key that has none.</summary>
    public static string BundleFileName(string? key) => bundles.GetValueOrDefault(key ?? "", "");
}
