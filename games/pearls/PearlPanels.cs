using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>The player's history and the list of best wins. The picture in front of each entry shows the bet.</summary>
internal static class PearlPanels
{
    private const float Width = 540, Height = 770, FirstTextLineOffset = -11.5f, SecondTextLineOffset = 11;

    public static SlotPanel MakeHistoryPanel(string key)
    {
        ListTable<GameHistoryEntry> table = GamePanels.HistoryTable(key, hasMorePages: true);
        table.GetPictureName = static spin => GetBetPicture(spin.BetLevel);
        Column<GameHistoryEntry>[] columns = table.Columns;
        columns[0] = columns[0] with { Header = "", X = 98, LineLayout = (16, SecondTextLineOffset) };
        columns[1] = columns[1] with { X = 98, LineLayout = (19, FirstTextLineOffset), Weight = FontWeight.Bold };
        columns[2] = columns[2] with { Header = "Mức cược", X = 330, LineLayout = (19, 0) };
        columns[3] = columns[3] with
        {
            Header = "Thay đổi, số dư",
            X = 494,
            LineLayout = (22, FirstTextLineOffset),
            Weight = FontWeight.ExtraBold,
        };
        columns[4] = columns[4] with
        {
            Header = "",
            X = 494,
            LineLayout = (16, SecondTextLineOffset),
            Weight = FontWeight.SemiBold,
            GetColour = static _ => Palette.SoftBlue,
        };
        return MakePanel("history", "clock", "Lịch sử", table);
    }

    public static SlotPanel MakeBestWinsPanel()
    {
        ListTable<BestWin> table = GamePanels.BestWinsTable(
            PearlsGame.CommandPrefix + ".GLORY_BOARD", BestWin.ReadJackpotOrBigWin, namesFirst: true);
        table.GetPictureName = static win => GetBetPicture(win.BetLevel);
        Column<BestWin>[] columns = table.Columns;
        columns[0] = columns[0] with { X = 98, LineLayout = (20, FirstTextLineOffset) };
        columns[1] = columns[1] with { Header = "", X = 98, LineLayout = (16, SecondTextLineOffset) };
        columns[2] = columns[2] with { Header = "Mức cược", X = 330, LineLayout = (19, 0) };
        columns[3] = columns[3] with { X = 494, LineLayout = (22, 0) };
        return MakePanel("best wins", "trophy", "Vinh danh", table);
    }

    private static SlotPanel MakePanel<T>(string name, string icon, string title, ListTable<T> table) where T : class
    {
        table.RowHeight = 66;
        return new(name, icon, Ui.Window("window", OnCanvas(583, 120, Width, Height), title, null, table.MakeNode(Width, Height)));
    }

    private static string GetBetPicture(string bet) => bet.Replace(",", "") switch
    {
        "100" => "pearls/stake-1",
        "500" => "pearls/stake-2",
        "1000" => "pearls/stake-3",
        "10000" => "pearls/stake-4",
        _ => "pearls/pearl",
    };
}
