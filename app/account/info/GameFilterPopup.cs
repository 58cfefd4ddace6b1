/*
 * Lists the games as buttons and reports the pressed one to the caller of Open. The rows are
 * filled anew on each opening, so the colours and click actions belong to the list and callback
 * passed last.
 */
using Korval.AccountUi.Profile;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Info;

/// <summary>A window in which the player selects the game by which the match history is filtered.</summary>
internal sealed class GameFilterPopup : Component
{
    private RowList<GameFilter> buttons = null!;

    public static Node MakeNode(out GameFilterPopup popup)
    {
        popup = new();
        Node window = Ui.Window("window", OnCanvas(618, 230, 470, 500), "Chọn trò chơi", null,
            Ui.Rows(
                "games", InParent(34, 56, 402, 410), 10,
                static () => Ui.Button("game", InParent(0, 0, 402, 56), " ", ButtonColour.Blue),
                out popup.buttons));
        return Ui.Dialog("game popup", window, hasCloseButton: true, closesOnOutsidePress: true).With(popup);
    }

    public void Open(IReadOnlyList<GameFilter> games, GameFilter current, Action<GameFilter> onSelected)
    {
        buttons.Show(games, static game => game.Code, (row, game) =>
        {
            // Games are matched by code, so the current game is highlighted even if the list holds
            // another object for it.
            Ui.SetButtonColour(row, game.Code == current.Code ? ButtonColour.Gold : ButtonColour.Blue);
            row.Get<Label>("label").Text = game.Title;
            row.Get<Button>().Clicked = () =>
            {
                // The window closes before the callback runs, so the callback can open another
                // one.
                Node.Get<Popup>().Close();
                onSelected(game);
            };
        });
        Node.Get<Popup>().Open();
    }
}
