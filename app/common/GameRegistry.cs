namespace Korval.Common;

/// <summary>
/// The games that are there, in the order in which they were added. A game adds itself with one line, and with it all that
/// the portal wants to know. Only the lobby names games, by id: the order of its tiles stands in TileShelf.
/// </summary>
public sealed class GameRegistry(Host host)
{
    private readonly List<GameInfo> games = [];
    private readonly Dictionary<string, Action> windowOpeners = [];

    public IReadOnlyList<GameInfo> Games => games;

    /// <summary>The card table on screen, as long as it is there.</summary>
    public ICardTable? Table { get; private set; }

    /// <summary>A card game, with the look of its table.</summary>
    public void AddTable(CardGameInfo game, Func<Node> makeScreen) => AddScreen(game, makeScreen);

    /// <summary>A game on a screen of its own.</summary>
    public void AddScreen(GameInfo game, Func<Node> makeScreen)
    {
        Add(game);
        host.Scenes.Add(game.Scene, makeScreen);
    }

    /// <summary>A game in a window.</summary>
    public void AddWindow(GameInfo game, Action open)
    {
        Add(game);
        windowOpeners[game.Id] = open;
    }

    private void Add(GameInfo game)
    {
        games.RemoveAll(other => other.Id == game.Id);
        games.Add(game);
    }

    public GameInfo? Find(string id) => games.Find(game => game.Id == id);

    /// <summary>The games in windows.</summary>
    public IEnumerable<GameInfo> WindowGames => games.Where(game => windowOpeners.ContainsKey(game.Id));

    public bool IsTable(string scene) => games.Exists(game => game is CardGameInfo && game.Scene == scene);

    /// <summary>The games in an order of one's own; those that it does not name come last.</summary>
    public IEnumerable<GameInfo> OrderByIds(params string[] ids) => games.OrderBy(game => (uint)Array.IndexOf(ids, game.Id));

    /// <summary>Opens a game's window.</summary>
    public void OpenWindow(string id) => windowOpeners[id]();

    /// <summary>Makes a table the one on screen until it ends.</summary>
    public void Show(ICardTable table, Lifetime until)
    {
        Table = table;
        until.AtEnd(() =>
        {
            if (Table == table)
            {
                Table = null;
            }
        });
    }
}
