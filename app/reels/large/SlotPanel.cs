using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A window of a large slot, and the icon of the round button that opens it.</summary>
public sealed record SlotPanel(string Name, string Icon, Node Window)
{
    private Popup popup = null!;

    internal Node MakeNode() => Ui.Dialog(Name, Window, hasCloseButton: true, closesOnOutsidePress: true).AssignTo(out popup);

    internal void Open() => popup.Open();

    /// <summary>Creates the list of the player's own spins in a game.</summary>
    public static SlotPanel MakeHistoryPanel(string key) => MakeListPanel("history", "clock", "Lịch sử", GamePanels.HistoryTable(key));

    /// <summary>Creates the list of jackpots and big wins of all players.</summary>
    /// <param name="command">The server command that requests the list.</param>
    /// <param name="ornament">A decoration at the edge of the window.</param>
    public static SlotPanel MakeBestWinsPanel(string command, Node ornament)
    {
        SlotPanel panel = MakeListPanel("best wins", "trophy", "Vinh danh", GamePanels.BestWinsTable(command, namesFirst: true));
        return panel with { Window = panel.Window.With(ornament) };
    }

    private static SlotPanel MakeListPanel<T>(string name, string icon, string title, ListTable<T> table) where T : class =>
        new(name, icon, Ui.Window("window", OnCanvas(459, 200, 788, 640), title, null, table.MakeNode(788, 640)));
}
