/*
 * Reads a ranking from a server reply and shows it in a grid that scrolls sideways. ReadList turns
 * the reply into TopPlayer records, MakeNode builds the list with its empty message, and Show
 * fills one row per player through FillRow. The rank given while reading also serves as the row
 * key and decides on medal and shading.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

internal sealed record TopPlayer(int Rank, long Id, string Name, long Score)
{
    /// <summary>Reads a list that begins with the best player.</summary>
    public static List<TopPlayer> ReadList(IncomingMessage reply)
    {
        // The reply carries no rank; it is counted from the order of the rows, so the first gets
        // 1.
        int rank = 0;
        return reply.ReadList(row =>
        {
            rank++;
            long id = row.ReadLong();
            string name = row.ReadString();
            // The value is not used, but it must be read so that the next ReadLong meets the
            // score.
            row.ReadString();
            return new TopPlayer(rank, id, name, row.ReadLong());
        });
    }
}

/// <summary>The best players of a game, in columns from left to right.</summary>
internal sealed class TopPlayerList(RowList<TopPlayer> rows, ScrollView scroll) : Component
{
    public static Node MakeNode(Node emptyMessage, out TopPlayerList list)
    {
        RowList<TopPlayer> rows = new(MakeRow) { EmptyMessage = emptyMessage };
        ScrollView scroll = new() { IsHorizontal = true, Bar = Ui.ScrollBar, BarOverhang = 16, BarEndMargin = 12 };
        // The sizes fit the area of 1153 by 768 exactly: ten rows take 9 * 78 + 66 = 768, two
        // columns 588 + 565 = 1153. From the 21st player on, the list has to be scrolled.
        GridLayout grid = new() { RowsPerColumn = 10, CellSize = new(565, 66), CellStep = new(588, 78), AutoSize = true };
        list = new(rows, scroll);
        return new("list", OnCanvas(426, 138, 1153, 768), new ClipMask(), scroll,
            new Node("content", InParent(0, 0, 0, 0), grid, rows) { Pivot = new(0, 1) },
            list);
    }

    private static Node MakeRow() => new("row", InParent(0, 0, 565, 66), new DrawingView(),
        new Node("medal", AroundPointInParent(38, 35, 28), new Picture("badges/place-1")),
        Ui.Text("place", Centre(38, 41).InParent, "", new(22, FontWeight.Bold, Palette.SoftBlue)),
        Ui.Avatar("face", AroundPointInParent(94, 33, 27)),
        Ui.Text("name", Left(132, 41).InParent, "", TextStyles.Name),
        Ui.Text("score", Right(519, 41, 196).InParent, "", TextStyles.Money),
        Ui.Coin(AroundPointInParent(540, 33, 13.5f)));

    public void Clear() => rows.Clear();

    public void Show(IReadOnlyList<TopPlayer> players)
    {
        // A new list starts with the best players, even if the last one was scrolled.
        scroll.Offset = 0;
        rows.Show(players, static player => player.Rank, FillRow);
    }

    private void FillRow(Node row, TopPlayer player)
    {
        SessionData session = Host.Get<SessionData>();
        bool hasMedal = player.Rank <= 3;
        row.Get<DrawingView>().Drawing = player.Id == session.userId ? RowSurface.Highlighted : RowSurface.ForRow(player.Rank - 1);
        row.Find("medal")!.Active = hasMedal;
        // Pictures are named for the first three places only. Rank 7 gives "badges/place-3", which
        // stays hidden because hasMedal is false.
        row.Get<Picture>("medal").Name = $"badges/place-{Math.Min(3, player.Rank)}";
        row.Get<Label>("place").Text = hasMedal ? "" : player.Rank.ToString();
        row.Get<Picture>("face/face").Name = session.GetAvatar(player.Id);
        Label name = row.Get<Label>("name");
        Label score = row.Get<Label>("score");
        score.Text = AppUtil.FormatGrouped(player.Score, plainBelowTen: false);
        // The score text must be set before this, as its width is measured here. With a score 100
        // wide, the name gets 519 - 100 - 16 - 132 = 271.
        name.MaxWidth = score.Node.X - score.PreferredWidth - 16 - name.Node.X; // the name gets the space that the score leaves
        // Turned off before the name is set, so that characters which look like markup appear as
        // they are.
        name.UsesMarkup = false;
        name.Text = player.Name;
        row.Shake(0.06f, 0.2, shakesScale: true);
    }
}
