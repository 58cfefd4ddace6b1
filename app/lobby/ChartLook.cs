using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Lobby;

/// <summary>The board of top players: games at the left, the players of the chosen one at the right.</summary>
internal static class ChartLook
{
    public static Node Make(LobbyControl lobby, GameRegistry registry)
    {
        GameInfo[] ranked = [.. registry.Games.Where(static game => game.RankingKey.Length > 0).OrderBy(static game => game.RankingPlace)];
        ChartControl chart = new() { First = Array.Find(ranked, static game => game.OpensRanking)?.RankingKey ?? "", Closed = () => lobby.OpenChart(false) };
        Node games = Ui.Window("games", On(12, 104, 360, 837), "", null).As(out chart.menu);
        for (int i = 0; i < ranked.Length; i++)
        {
            GameInfo game = ranked[i];
            games.Add(new Node(game.RankingKey, On(36, 138 + 78 * i, 312, 66),
                new Button { Clicked = () => chart.LoadData(game.RankingKey) },
                new MenuEntryLook { Bare = true },
                new Node("picture", InDisc(42, 33, 26), new Skin(new GamePicture(game))),
                Ui.Text("text", Left(84, 41, 216).Inside, game.Name, new(22, Weight.Bold, Palette.Soft))));
        }

        RowList<TopPlayer> rows = new(Row);
        chart.List = rows;
        return new("chart", All, chart,
            Ui.Picture("sky", All, "places/river-night", null, false, new Cover()),
            new Node("dim", All, new Shade(SKColor.Parse("#0A0F38").Fade(0.74f))).As(out chart.dim),
            games,
            Ui.Window("players", On(396, 104, 1213, 837), "", null, // beside it floats the button of the small games
                new Node("list", On(426, 138, 1153, 768), new Clip(), new ScrollView { Sideways = true, Bar = Ui.ScrollBar, BarInset = 16, BarEnds = 12 }.Out(out chart.scroll),
                    new Node("content", In(0, 0, 0, 0), new Grid { Rows = 10, Cell = new(565, 66), Step = new(588, 78), Fit = true }, rows) { Pivot = new(0, 1) }),
                Ui.Group("empty", All,
                    SoftLight.On(1002, 480, 136),
                    Ui.Picture("picture", OnDisc(1002, 480, 80), "menu/ranking"),
                    Ui.Text("text", Mid(1002, 600), "Chưa có cao thủ nào", Texts.Secondary)).Hidden().As(out chart.empty)).As(out chart.board),
            Waiting.Make(OnDisc(1002, 480, 26)).As(out chart.waiting),
            Ui.Surface("top", On(0, 0, 1706, 88), new Strip(),
                Ui.TitleBoard("title board", "Xếp hạng"),
                Ui.RoundButton("back", OnDisc(48, 43, 30), "back", clicked: chart.Close, shortcut: Key.Escape),
                Ui.Tabs("kind", On(1099, 18, 510, 50), chart.ChangeChartType, "Ngày", "Tuần", "Tháng").As(out chart.kind)).As(out chart.strip));
    }

    private static Node Row() => new("row", In(0, 0, 565, 66), new Skin(),
        new Node("medal", InDisc(38, 35, 28), new Picture("badges/place-1")),
        Ui.Text("place", Mid(38, 41).Inside, "", new(22, Weight.Bold, Palette.Soft)),
        Ui.Face("face", InDisc(94, 33, 27)),
        Ui.Text("name", Left(132, 41).Inside, "", Texts.Name),
        Ui.Text("score", Right(519, 41, 196).Inside, "", Texts.Money),
        Ui.Coin(InDisc(540, 33, 13.5f)));
}
