/*
 * Builds two list windows, one of past plays and one of best wins. Both methods take a finished
 * table from GameLists, choose a stake picture for its rows, adjust its existing columns and hand
 * it to Panel, which sets the row height and puts the table in a window. Columns are changed by
 * index, so the edits rely on the order in which GameLists creates them.
 */
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>What was played and won. The pearl in front tells the stake.</summary>
internal static class PearlLists
{
    /// <summary>
    /// First and Second are the opposite offsets of two texts that share an X and so stand above
    /// each other in a row. A text alone at its X uses 0.
    /// </summary>
    private const float Width = 540, Height = 770, First = -11.5f, Second = 11;

    public static SlotPanel History(string key)
    {
        ListTable<HistoryLineData> table = GameLists.HistoryTable(key, pages: true);
        table.Picture = static play => Stake(play.BetLevel);
        Column<HistoryLineData>[] columns = table.Columns;
        // The with expression keeps what is not named here, such as the way the column reads its
        // value.
        columns[0] = columns[0] with { Head = "", X = 98, Line = (16, Second) };
        columns[1] = columns[1] with { X = 98, Line = (19, First), Weight = Weight.Bold };
        columns[2] = columns[2] with { Head = "Mức cược", X = 330, Line = (19, 0) };
        columns[3] = columns[3] with { Head = "Thay đổi, số dư", X = 494, Line = (22, First), Weight = Weight.ExtraBold };
        columns[4] = columns[4] with { Head = "", X = 494, Line = (16, Second), Weight = Weight.SemiBold, Colour = static _ => Palette.Soft };
        return Panel("history", "clock", "Lịch sử", table);
    }

    public static SlotPanel BestWins()
    {
        ListTable<GloryLineData> table = GameLists.BestWinsTable(PearlsGame.Command + ".GLORY_BOARD", GloryLineData.ReadGreat, namesFirst: true);
        table.Picture = static win => Stake(win.BetLevel);
        Column<GloryLineData>[] columns = table.Columns;
        columns[0] = columns[0] with { X = 98, Line = (20, First) };
        columns[1] = columns[1] with { Head = "", X = 98, Line = (16, Second) };
        columns[2] = columns[2] with { Head = "Mức cược", X = 330, Line = (19, 0) };
        columns[3] = columns[3] with { X = 494, Line = (22, 0) };
        return Panel("best wins", "trophy", "Vinh danh", table);
    }

    private static SlotPanel Panel<T>(string name, string icon, string title, ListTable<T> table) where T : class
    {
        table.RowHeight = 66;
        return new(name, icon, Ui.Window("window", On(583, 120, Width, Height), title, null, table.Make(Width, Height)));
    }

    /// <summary>
    /// Commas are removed before the comparison, so "1,000" and "1000" both give stake-3. A bet
    /// outside the four cases gets the plain pearl.
    /// </summary>
    private static string Stake(string bet) => bet.Replace(",", "") switch
    {
        "100" => "pearls/stake-1",
        "500" => "pearls/stake-2",
        "1000" => "pearls/stake-3",
        "10000" => "pearls/stake-4",
        _ => "pearls/pearl",
    };
}
