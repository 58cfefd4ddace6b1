namespace Korval.Practice;

/// <summary>
/// The data of the games that are fetched when they are first opened. Pictures and sounds come with the client, so each
/// bundle is but a small token.
/// </summary>
internal static class GameFiles
{
    private const int DataVersion = 1;

    private static string GetBundleText(HouseGame game) => $"Korval {game.DataName} {DataVersion}";

    private static IEnumerable<HouseGame> GetGamesWithData(PracticeServer server) => server.Games.Where(static game => game.DataName.Length > 0);

    /// <summary>Name, version and size of each, as the client's version check reads them.</summary>
    public static string GetVersionList(PracticeServer server) => string.Join(",\n", GetGamesWithData(server).Select(static game => $"{game.DataName}|{DataVersion}|{GetBundleText(game).Length}"));

    public static string? FindBundle(PracticeServer server, string file) =>
        GetGamesWithData(server).Where(game => file == $"data-release-android-{game.DataName.ToLowerInvariant()}.dlc").Select(GetBundleText).FirstOrDefault();
}
