/*
 * Makes the history panel and the best wins panel of the slot. Each starts from a table that
 * GamePanels has set up, then places its columns for a two-line row and sets how a bet becomes the
 * picture of an entry. MakePanel finishes both in the same way, with one row height and one window
 * box. The columns are found by position, so the local index constants must follow the column
 * order of GamePanels.
 */
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>The player's history and the list of best wins. The picture in front of each entry shows the bet.</summary>
internal static class PearlPanels
{
    /// <summary>
    /// The two offsets put a pair of columns with the same X on two lines of one row. A column that
    /// has its X to itself uses the offset 0.
    /// </summary>
    private const float Width = 540, Height = 770, FirstTextLineOffset = -11.5f, SecondTextLineOffset = 11;

    public static SlotPanel MakeHistoryPanel(string key)
    {
        // Positions in table.Columns. They must change together with the column order in
        // GamePanels.HistoryTable, or the layouts land on the wrong values.
        const int Turn = 0, Time = 1, Bet = 2, Change = 3, Balance = 4;
        ListTable<GameHistoryEntry> table = GamePanels.HistoryTable(key, hasMorePages: true);
        table.GetPictureName = static spin => GetBetPicture(spin.BetLevel);
        Column<GameHistoryEntry>[] columns = table.Columns;
        columns[Turn] = columns[Turn] with { Header = "", X = 98, LineLayout = (16, SecondTextLineOffset) };
        columns[Time] = columns[Time] with { X = 98, LineLayout = (19, FirstTextLineOffset), Weight = FontWeight.Bold };
        columns[Bet] = columns[Bet] with { Header = "Mức cược", X = 330, LineLayout = (19, 0) };
        columns[Change] = columns[Change] with
        {
            Header = "Thay đổi, số dư",
            X = 494,
            LineLayout = (22, FirstTextLineOffset),
            Weight = FontWeight.ExtraBold,
        };
        // The header stays empty because the header of the change column, at the same X, already
        // names both values.
        columns[Balance] = columns[Balance] with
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
        // These positions differ from those of the history: index 0 is the player here and the
        // turn there, so the constants stay local to each method.
        const int Player = 0, Time = 1, Bet = 2, WinAmount = 3;
        ListTable<BestWin> table = GamePanels.BestWinsTable(
            PearlsGame.CommandPrefix + ".GLORY_BOARD", BestWin.ReadJackpotOrBigWin, namesFirst: true);
        table.GetPictureName = static win => GetBetPicture(win.BetLevel);
        Column<BestWin>[] columns = table.Columns;
        columns[Player] = columns[Player] with { X = 98, LineLayout = (20, FirstTextLineOffset) };
        columns[Time] = columns[Time] with { Header = "", X = 98, LineLayout = (16, SecondTextLineOffset) };
        columns[Bet] = columns[Bet] with { X = 330, LineLayout = (19, 0) };
        columns[WinAmount] = columns[WinAmount] with { X = 494, LineLayout = (22, 0) };
        return MakePanel("best wins", "trophy", "Vinh danh", table);
    }

    private static SlotPanel MakePanel<T>(string name, string icon, string title, ListTable<T> table) where T : class
    {
        // The height is set before MakeNode turns the table into nodes, and it has to leave room
        // for two lines of text.
        table.RowHeight = 66;
        return new(name, icon, Ui.Window("window", OnCanvas(583, 120, Width, Height), title, null, table.MakeNode(Width, Height)));
    }

    // The server sends the bet as a text, in some lists with separators.
    private static string GetBetPicture(string bet) => bet.Replace(",", "") switch
    {
        "100" => "pearls/stake-1",
        "500" => "pearls/stake-2",
        "1000" => "pearls/stake-3",
        "10000" => "pearls/stake-4",
        _ => "pearls/pearl",
    };
}
