namespace Korval.Common;

/// <summary>
/// All games, in the order in which they were added. Each game adds itself with one line. Only the lobby refers to games by
/// id, to sort its tiles (see GameTileGrid).
/// </summary>
public sealed class GameRegistry(Host host)
{
    private readonly List<GameInfo> games = [];
    private readonly Dictionary<string, Action> windowOpeners = [];

    public IReadOnlyList<GameInfo> Games => games;

    /// <summary>The card table on the screen. Null if no table is open.</summary>
    public ICardTable? Table { get; private set; }

    /// <summary>Adds a game with its own screen.</summary>
    public void AddScreenGame(GameInfo game, Func<Node> makeScreen)
    {
        Add(game);
        host.Scenes.Add(game.Scene, makeScreen);
    }

    /// <summary>Adds a game that is played in a window.</summary>
    public void AddWindowGame(GameInfo game, Action open)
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

    /// <summary>The games that are played in windows.</summary>
    public IEnumerable<GameInfo> WindowGames => games.Where(game => windowOpeners.ContainsKey(game.Id));

    public bool IsTableScreen(string scene) => games.Exists(game => game is CardGameInfo && game.Scene == scene);

    /// <summary>Returns the games in the order of the given ids. Games without an id in the list come last.</summary>
    public IEnumerable<GameInfo> OrderByIds(params string[] ids) => games.OrderBy(game => (uint)Array.IndexOf(ids, game.Id));

    public void OpenWindow(string id) => windowOpeners[id]();

    /// <summary>Sets <see cref="Table"/> until the lifetime ends.</summary>
    public void SetCurrentTable(ICardTable table, Lifetime lifetime)
    {
        Table = table;
        lifetime.AtEnd(() =>
        {
            if (Table == table)
            {
                Table = null;
            }
        });
    }
}
