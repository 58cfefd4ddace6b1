/*
 * Builds the ranking's node tree and wires it to a ChartControl. The control is created first,
 * because the buttons and tabs call its methods and the nodes are stored in its fields while the
 * tree is put together. The game entries come from the registry, and the player rows from MakeRow
 * through a RowList that the control holds as PlayerRows.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>Creates the ranking: the games on the left, the top players of the selected game on the right.</summary>
internal static class ChartLook
{
    public static Node MakeNode(LobbyControl lobby, GameRegistry registry)
    {
        // A game with an empty RankingKey gets no entry; the sorted order decides the place of
        // each entry below.
        GameInfo[] rankedGames = [.. registry.Games
            .Where(static game => game.RankingKey.Length > 0)
            .OrderBy(static game => game.RankingMenuPosition)];
        // If no ranked game is marked as default, the initial key is an empty string.
        ChartControl chart = new()
        {
            InitialRankingKey = Array.Find(rankedGames, static game => game.IsDefaultRanking)?.RankingKey ?? "",
            Closed = () => lobby.OpenChart(false),
        };
        Node games = Ui.Window("games", OnCanvas(12, 104, 360, 837), "", null).AssignTo(out chart.gamesWindow);
        // Entries are 78 apart: the third (i = 2) starts at 138 + 156 = 294. Ten fit, as the
        // window ends at 104 + 837 = 941 and an eleventh would end at 984.
        for (int i = 0; i < rankedGames.Length; i++)
        {
            // The click handler captures this local, which is new in each pass. Capturing i
            // instead would leave every handler with its value after the loop, past the end of the
            // array.
            GameInfo game = rankedGames[i];
            games.Add(new Node(game.RankingKey, OnCanvas(36, 138 + 78 * i, 312, 66),
                new Button { Clicked = () => chart.LoadData(game.RankingKey) },
                new MenuEntryLook { IsTransparentWhenIdle = true },
                new Node("picture", AroundPointInParent(42, 33, 26), new DrawingView(new GamePicture(game))),
                Ui.Text("text", Left(84, 41, 216).InParent, game.Name, new(22, FontWeight.Bold, Palette.SoftBlue))));
        }

        RowList<TopPlayer> rows = new(MakeRow);
        chart.PlayerRows = rows;
        chart.scroll = new() { IsHorizontal = true, Bar = Ui.ScrollBar, BarOverhang = 16, BarEndMargin = 12 };
        // Fits the list's 1153 by 768 exactly: ten rows take 9 * 78 + 66 = 768, two columns 588 +
        // 565 = 1153. A 21st player starts a third column, reached by scrolling sideways.
        GridLayout grid = new() { RowsPerColumn = 10, CellSize = new(565, 66), CellStep = new(588, 78), AutoSize = true };
        return new("chart", FillParent, chart,
            Ui.Picture("sky", FillParent, "places/river-night", null, false, new InputBlocker()),
            new Node("dim", FillParent, new ColourFill(SKColor.Parse("#0A0F38").Fade(0.74f))).AssignTo(out chart.scrim),
            games,
            Ui.Window("players", OnCanvas(396, 104, 1213, 837), "", null, // leaves room on the right for the floating button of the mini games
                new Node("list", OnCanvas(426, 138, 1153, 768), new ClipMask(), chart.scroll,
                    new Node("content", InParent(0, 0, 0, 0), grid, rows) { Pivot = new(0, 1) }),
                Ui.Group("empty", FillParent,
                    SoftLight.CreateOnCanvas(1002, 480, 136),
                    Ui.Picture("picture", AroundPointOnCanvas(1002, 480, 80), "menu/ranking"),
                    Ui.Text("text", Centre(1002, 600), "Chưa có cao thủ nào", TextStyles.Secondary))
                    .Hidden().AssignTo(out chart.emptyMessage))
                .AssignTo(out chart.playersWindow),
            LoadingIndicator.MakeNode(AroundPointOnCanvas(1002, 480, 26)).AssignTo(out chart.loadingIndicator),
            Ui.Surface("top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
                Ui.TitleBoard("title board", "Xếp hạng"),
                Ui.RoundButton("back", AroundPointOnCanvas(48, 43, 30), "back", clicked: chart.Close, shortcut: Key.Escape),
                Ui.Tabs("kind", OnCanvas(1099, 18, 510, 50), chart.ChangeChartType, "Ngày", "Tuần", "Tháng").AssignTo(out chart.periodTabs))
                .AssignTo(out chart.topBar));
    }

    /// <summary>
    /// Makes a blank row whose texts are still empty. Its size must match the grid's CellSize.
    /// </summary>
    private static Node MakeRow() => new("row", InParent(0, 0, 565, 66), new DrawingView(),
        new Node("medal", AroundPointInParent(38, 35, 28), new Picture("badges/place-1")),
        Ui.Text("place", Centre(38, 41).InParent, "", new(22, FontWeight.Bold, Palette.SoftBlue)),
        Ui.Avatar("face", AroundPointInParent(94, 33, 27)),
        Ui.Text("name", Left(132, 41).InParent, "", TextStyles.Name),
        Ui.Text("score", Right(519, 41, 196).InParent, "", TextStyles.Money),
        Ui.Coin(AroundPointInParent(540, 33, 13.5f)));
}
