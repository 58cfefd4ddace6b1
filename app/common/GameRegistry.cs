namespace Korval.Common;

/// <summary>
/// The games that are there, in the order in which they were added. A game adds itself with one line, and with it all that
/// the portal wants to know. Only the lobby names games, by id: the order of its tiles stands in TileShelf.
/// </summary>
public sealed class GameRegistry(Host host)
{
    private readonly List<GameInfo> games = [];
    private readonly Dictionary<string, Action> windows = [];

    public IReadOnlyList<GameInfo> Games => games;

    /// <summary>The card table on screen, as long as it is there.</summary>
    public ICardTable? Table { get; private set; }

    /// <summary>A card game, with the look of its table.</summary>
    public void AddTable(CardGameInfo game, Func<Node> make) => AddScreen(game, make);

    /// <summary>A game on a screen of its own.</summary>
    public void AddScreen(GameInfo game, Func<Node> make)
    {
        Add(game);
        host.Scenes.Add(game.Scene, make);
    }

    /// <summary>A game in a window.</summary>
    public void AddWindow(GameInfo game, Action open)
    {
        Add(game);
        windows[game.Id] = open;
    }

    private void Add(GameInfo game)
    {
        games.RemoveAll(other => other.Id == game.Id);
        games.Add(game);
    }

    public GameInfo? Find(string id) => games.Find(game => game.Id == id);

    /// <summary>The games in windows.</summary>
    public IEnumerable<GameInfo> Windows => games.Where(game => windows.ContainsKey(game.Id));

    public bool IsTable(string scene) => games.Exists(game => game is CardGameInfo && game.Scene == scene);

    /// <summary>The games in an order of one's own; those that it does not name come last.</summary>
    public IEnumerable<GameInfo> InOrder(params string[] ids) => games.OrderBy(game => (uint)Array.IndexOf(ids, game.Id));

    /// <summary>Opens a game's window.</summary>
    public void Open(string id) => windows[id]();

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
