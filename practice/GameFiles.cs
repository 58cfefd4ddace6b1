namespace Korval.Practice;

/// <summary>
/// The data of the games that are fetched when they are first opened. Pictures and sounds come with the client, so each
/// bundle is but a small token.
/// </summary>
internal static class GameFiles
{
    private const int Version = 1;

    private static string Text(HouseGame game) => $"Korval {game.Data} {Version}";

    private static IEnumerable<HouseGame> WithData(PracticeServer server) => server.Games.Where(static game => game.Data.Length > 0);

    /// <summary>Name, version and size of each, as the client's version check reads them.</summary>
    public static string Versions(PracticeServer server) => string.Join(",\n", WithData(server).Select(static game => $"{game.Data}|{Version}|{Text(game).Length}"));

    public static string? Bundle(PracticeServer server, string file) =>
        WithData(server).Where(game => file == $"data-release-android-{game.Data.ToLowerInvariant()}.dlc").Select(Text).FirstOrDefault();
}
