namespace Korval.Common;

/// <summary>What the portal needs of the card table on screen.</summary>
public interface ICardTable
{
    /// <summary>The cards in the middle of every table lie between these, its buttons and the own hand below that, counted from the top: no window opens there.</summary>
    public const float MiddleFrom = 560, MiddleTo = Host.CanvasWidth - MiddleFrom, ButtonsFrom = 557;

    /// <summary>The player takes part in the match that runs.</summary>
    bool IsInMatch => false;

    /// <summary>The player cannot pay the next hand: he leaves when this one ends, unless he may stay and watch.</summary>
    void LackGold();

    /// <summary>So far from the top a short word to the player stands: beside the buttons, as long as it covers no cards there.</summary>
    float HintTop => 582;

    /// <summary>A seat's balance has changed; a negative slot is the own one.</summary>
    void balanceChanged(int slot, long chip, long man);

    /// <summary>A player of the table says something, or shows an emoticon: the name of its picture ("emoticons/happy").</summary>
    void showChatPanels(string sender, string text, string emoticon);
}

/// <summary>
/// The games that are there, in the order in which they were added. The portal names none of them: a game adds itself with
/// one line, and with it all that the portal wants to know.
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
