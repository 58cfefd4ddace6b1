namespace Korval.Practice;

/// <summary>
/// The data of the games that are fetched when they are first opened. Pictures and sounds come with the client, so each
/// bundle is but a small token.
/// </summary>
internal static class GameFiles
{
    private const int Version = 1;

    private static readonly Dictionary<string, string> bundles = new[] { "Chest", "Fish", "Bird" }
        .ToDictionary(static name => $"data-release-android-{name.ToLowerInvariant()}.dlc", static name => $"Korval {name} {Version}");

    /// <summary>Name, version and size of each, as the client's version check reads them.</summary>
    public static string Versions { get; } = string.Join(",\n", bundles.Values.Select(static text => $"{text.Split(' ')[1]}|{Version}|{text.Length}"));

    public static string? Bundle(string file) => bundles.GetValueOrDefault(file);
}
