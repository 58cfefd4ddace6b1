namespace Korval.Practice;

/// <summary>
/// The data bundles of games. A client downloads the bundle of a game before it opens the game for the first time. Clients already contain
/// all images and sounds, so a bundle is only a short text.
/// </summary>
internal static class GameFiles
{
    private const int DataVersion = 1;

    private static string GetBundleText(WindowGameInfo game) => $"Korval {game.DataBundleName} {DataVersion}";

    private static IEnumerable<WindowGameInfo> GetGamesWithBundle(PracticeServer server) =>
        server.WindowGames.Where(static game => game.DataBundleName != null);

    /// <summary>Returns the name, version and size of each bundle in the format of the client's version check.</summary>
    public static string GetVersionList(PracticeServer server) => string.Join(",\n", GetGamesWithBundle(server)
        .Select(static game => $"{game.DataBundleName}|{DataVersion}|{GetBundleText(game).Length}"));

    public static string? FindBundleText(PracticeServer server, string file) => GetGamesWithBundle(server)
        .Where(game => file == $"data-release-android-{game.DataBundleName?.ToLowerInvariant()}.dlc")
        .Select(GetBundleText)
        .FirstOrDefault();
}
