namespace Korval.AccountUi.Profile;

/// <summary>A game by which the match history can be filtered.</summary>
internal sealed record GameFilter(string Code, string Title)
{
    public static readonly GameFilter All = new("all", "Tất cả");

    /// <summary>
    /// Reads two comma-separated lists with titles and codes in the same order.
    /// The result also contains a filter for all games, unless the lists are empty.
    /// </summary>
    public static List<GameFilter> ReadList(IncomingMessage message)
    {
        string[] titles = message.ReadString().Split(',');
        string[] codes = message.ReadString().Split(',');
        List<GameFilter> games =
        [
            .. codes.Zip(titles, static (code, title) => new GameFilter(code, title))
                .Where(static game => game.Code.Length > 0)
                .DistinctBy(static game => game.Code),
        ];
        return games.Count == 0 || games.Exists(static game => game.Code == All.Code) ? games : [All, .. games];
    }
}

/// <summary>The games by which the match history can be filtered, and the game selected last. Both are kept until the next restart.</summary>
internal sealed class GameFilterOptions(GameRegistry registry)
{
    public IReadOnlyList<GameFilter> Games
    {
        get => field ??=
        [
            GameFilter.All,
            .. registry.Games
                .Where(static game => game.HistoryFilterPosition > 0)
                .OrderBy(static game => game.HistoryFilterPosition)
                .Select(static game => new GameFilter(game.ServerKey, game.Name)),
        ];
        private set;
    }

    public GameFilter Selected { get; set; } = GameFilter.All;

    public void KeepLongerList(IReadOnlyList<GameFilter> games)
    {
        if (games.Count > Games.Count)
        {
            Games = games;
        }
    }
}
