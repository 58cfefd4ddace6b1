using System.Text.RegularExpressions;

namespace Korval.Common;

/// <summary>Texts, and what the client says of itself to the server.</summary>
public sealed partial class AppUtil
{
    // As servers know this client, on a desktop too.
    public const string PlatformTag = "KORVAL_ANDROID";
    public const string PlatformName = "android";

    public static string AppVersion { get; } = typeof(AppUtil).Assembly.GetName().Version?.ToString(3) ?? "1.0.0";

    /// <summary>The first letters and "...", or the whole text when it is not longer.</summary>
    public static string TruncateText(string text, int length) => length < text.Length ? text[..length] + "..." : text;

    /// <summary>A player's text without breaks: what stands on a line of its own could pass for somebody else's words.</summary>
    public static string RemoveLineBreaks(string text) => text.Any(char.IsControl) ? string.Concat(text.Select(static letter => char.IsControl(letter) ? ' ' : letter)) : text;

    /// <summary>A server's text without its tags.</summary>
    public static string StripRichText(string text) => TagRegex().Replace(text, "");

    [GeneratedRegex("<.*?>")]
    private static partial Regex TagRegex();

    /// <summary>The name of a built-in avatar picture.</summary>
    public static string AvatarImageName(long number) => "fake" + number.ToString(invariantCulture);
}
