using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>Lists the jackpots of all games at one bet, from highest to lowest. A click on a row opens the game.</summary>
internal sealed class JackpotList(RowList<GameInfo> rows, Node emptyMessage, Action<GameInfo> open) : Component
{
    private int shownBet;

    public static Node MakeNode(Action<GameInfo> open, Node emptyMessage, out JackpotList list)
    {
        Node node = Ui.Rows("rows", OnCanvas(563, 282, 580, 476), 10, MakeRow, out RowList<GameInfo> rows);
        list = new(rows, emptyMessage, open);
        return node.With(list);
    }

    private static Node MakeRow() => Ui.Pressable(
        "row", InParent(0, 0, 580, 58), null, new PressableLook { Light = 0.07f, PressedScale = 0.985f },
        new DrawingView(new Surface(SKColors.White, 12)),
        new Node("picture", AroundPointInParent(40, 29, 25), new DrawingView()),
        Ui.Text("name", Left(82, 37, 250).InParent, "", TextStyles.Name),
        JackpotText.MakeCapsule(InParent(342, 9, 220, 40), 23));

    /// <param name="bet">The bet whose jackpots are shown.</param>
    /// <param name="isComplete">Whether the server has sent all jackpots. If so and there is none at this bet, a message says so.</param>
    public void Show(int bet, bool isComplete)
    {
        shownBet = bet;
        GameInfo[] games = [.. Host.Get<GameRegistry>().Games
            .Where(game => game.GuestJackpot > 0 && GetAmount(game.ServerKey) > 1)
            .OrderByDescending(game => GetAmount(game.ServerKey))];
        emptyMessage.Active = isComplete && games.Length == 0;
        rows.Show(games, static (game, _) => game.ServerKey, FillRow);
    }

    private long GetAmount(string serverKey) => Host.Get<Jackpots>().GetAmount(serverKey, shownBet);

    private void FillRow(Node row, GameInfo game, int index)
    {
        row.Get<DrawingView>().Drawing = new Surface(SKColors.White.WithAlpha((byte)(index % 2 == 0 ? 19 : 8)), 12);
        row.Get<Button>().Clicked = () => open(game);
        row.Get<Label>("name").Text = game.LongName;
        row.Get<DrawingView>("picture").Drawing = new GamePicture(game);
        row.Get<JackpotText>("jackpot/amount").ShowImmediately(GetAmount(game.ServerKey));
    }

    /// <summary>Lets the amounts count up to the current jackpots. The order of the rows stays the same.</summary>
    public void UpdateAmounts()
    {
        foreach ((object serverKey, Node row) in rows.Rows)
        {
            row.Get<JackpotText>("jackpot/amount").Show(GetAmount((string)serverKey));
        }
    }
}
