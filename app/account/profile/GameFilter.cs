namespace Korval.AccountUi.Profile;

/// <summary>A game that the history can be narrowed to.</summary>
internal sealed record GameFilter(string Code, string Title)
{
    public static readonly GameFilter All = new("all", "Tất cả");

    /// <summary>Two texts of equal order; what stands in one of them alone is left out. There is always a way back to all games.</summary>
    public static List<GameFilter> ReadList(IncomingMessage message)
    {
        string[] titles = message.ReadString().Split(','), codes = message.ReadString().Split(',');
        List<GameFilter> games = [.. codes.Zip(titles, static (code, title) => new GameFilter(code, title)).Where(static game => game.Code.Length > 0).DistinctBy(static game => game.Code)];
        return games.Count == 0 || games.Exists(static game => game.Code == All.Code) ? games : [All, .. games];
    }
}

/// <summary>The games that the history offers, as long as the client runs; and the one that was chosen last.</summary>
internal sealed class GameFilters(GameRegistry registry)
{
    public IReadOnlyList<GameFilter> Games
    {
        get => field ??= [GameFilter.All, .. registry.Games.Where(static game => game.HistoryPosition > 0).OrderBy(static game => game.HistoryPosition).Select(static game => new GameFilter(game.ServerKey, game.Name))];
        private set;
    }

    public GameFilter Selected { get; set; } = GameFilter.All;

    /// <summary>Only a longer list takes the place of the one before.</summary>
    public void ReplaceIfLonger(IReadOnlyList<GameFilter> games)
    {
        if (games.Count > Games.Count)
        {
            Games = games;
        }
    }
}
