namespace Korval.Common;

/// <summary>What the portal needs of the card table on screen.</summary>
public interface ICardTable
{
    /// <summary>The player leaves when the hand ends.</summary>
    bool regQuit { get; set; }

    /// <summary>So far from the top a short word to the player stands: beside the buttons, as long as it covers no cards there.</summary>
    float HintTop => 582;

    /// <summary>A seat's balance has changed; a negative slot is the own one.</summary>
    void balanceChanged(int slot, long chip, long man);

    /// <summary>A player of the table says something, or shows an emoticon: the name of its picture ("emoticons/happy").</summary>
    void showChatPanels(string sender, string text, string emoticon);
}

/// <summary>
/// The games that are there. The portal names none of them: a game adds itself with one line, and what has not been
/// added is still to come.
/// </summary>
public sealed class GameRegistry(Host host)
{
    private readonly Dictionary<string, Action> windows = [];
    private readonly Dictionary<string, string> tables = [];

    /// <summary>The card table on screen, as long as it is there.</summary>
    public ICardTable? Table { get; private set; }

    /// <summary>A card game: its key in the lobby ("tlmn"), and the scene that is its table.</summary>
    public void AddTable(string key, string scene, Func<Node> make)
    {
        tables[key] = scene;
        host.Scenes.Add(scene, make);
    }

    /// <summary>A game that opens in a window or a screen of its own.</summary>
    public void AddWindow(string key, Action open) => windows[key] = open;

    public string? TableScene(string key) => tables.GetValueOrDefault(key);
    public bool IsTable(string scene) => tables.ContainsValue(scene);
    public Action? Window(string key) => windows.GetValueOrDefault(key);

    /// <summary>Opens a game's window, or says that it is still to come.</summary>
    public void Open(string key)
    {
        if (Window(key) is { } open)
        {
            open();
        }
        else
        {
            host.Get<AppUtil>().ShowMessage("Sắp ra mắt");
        }
    }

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
