using System.Text.RegularExpressions;

namespace Korval.Common;

/// <summary>Formats texts, and contains the names by which the server identifies this client.</summary>
public sealed partial class AppUtil
{
    // The server accepts no other platform names, so the desktop client sends these, too.
    public const string PlatformTag = "KORVAL_ANDROID";
    public const string PlatformName = "android";

    public static string AppVersion { get; } = typeof(AppUtil).Assembly.GetName().Version?.ToString(3) ?? "1.0.0";

    /// <summary>Shortens a text to <paramref name="maxLength"/> characters, followed by "...".</summary>
    public static string TruncateText(string text, int maxLength) => maxLength < text.Length ? text[..maxLength] + "..." : text;

    /// <summary>
    /// Replaces line breaks in a player's text with spaces. Otherwise a player could fake a second message that seems
    /// to come from somebody else.
    /// </summary>
    public static string RemoveLineBreaks(string text) => text.Any(char.IsControl)
        ? string.Concat(text.Select(static character => char.IsControl(character) ? ' ' : character))
        : text;

    /// <summary>Removes the formatting tags from a text that the server sent.</summary>
    public static string StripRichText(string text) => TagRegex().Replace(text, "");

    [GeneratedRegex("<.*?>")]
    private static partial Regex TagRegex();

    /// <summary>Returns the name of a built-in avatar, such as "fake17".</summary>
    public static string AvatarImageName(long number) => "fake" + number.ToString(invariantCulture);
}
