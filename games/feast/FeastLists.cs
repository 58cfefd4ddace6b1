/*
 * Builds the panels for the player's bet history and for the rules. History describes a table that
 * requests its rows from the server and reads each into a Played record, whose strings the columns
 * format; Guide only supplies fixed text.
 */
using Korval.MiniGames;

namespace Korval.Games.Feast;

internal static class FeastLists
{
    /// <summary>A round in which the player had bet, ready to be shown.</summary>
    private sealed record Played(string Round, string Time, string Result, string Bets, string Change)
    {
        /// <summary>
        /// Arguments are evaluated from left to right, so the parameter order of the record must
        /// match the field order of the message. As all five are strings, a swap would compile and
        /// silently mix up the columns.
        /// </summary>
        public static Played Read(IncomingMessage row) => new(row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString());
    }

    /// <param name="hasBet">The player has, in the round that is running.</param>
    public static GamePanel History(Func<bool> hasBet)
    {
        // Used for both the table and its panel, so the two stay equally wide. In the bets column,
        // lines are trimmed and joined: "a\n b\n" becomes "a; b". A change is red only if its text
        // starts with a minus sign.
        const float Width = 1040;
        return new("history", "clock", "Lịch sử cược", new ListTable<Played>
        {
            Request = static () => new("BAUCUA.GET_INFO"),
            Read = static answer => answer.ReadList(Played.Read),
            Empty = () => hasBet() ? "Phiên bạn đặt cược chưa kết thúc." : "Bạn chưa đặt cược phiên nào.",
            Columns =
            [
                new("Phiên", 54, Align.Left, static play => play.Round) { Colour = static _ => Palette.Soft },
                new("Thời gian", 166, Align.Left, static play => play.Time),
                new("Kết quả", 322, Align.Left, static play => play.Result) { Weight = Weight.Bold },
                new("Đặt cược", 506, Align.Left, static play => string.Join("; ", play.Bets.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))) { Most = 350 },
                new("Thay đổi", 986, Align.Right, static play => GameLists.Change(play.Change))
                {
                    Weight = Weight.ExtraBold,
                    Colour = static play => play.Change.StartsWith('-') ? Palette.Red1 : Palette.Jade1,
                },
            ],
        }.Make(Width))
        {
            Width = Width,
        };
    }

    /// <summary>
    /// The text names button captions and payout multiples, so it must be edited along with them.
    /// </summary>
    public static GamePanel Guide() => GameLists.Guide(
        "# Cách chơi",
        "Chọn một chip, bấm vào cửa muốn đặt, rồi bấm \"Xác nhận\". Có thể đặt nhiều cửa và đặt thêm đến khi hết giờ.",
        "# Trả thưởng",
        "Ba viên xúc xắc được lắc trong bát. Một viên ra cửa bạn đặt thì thắng 1 lần tiền cược, hai viên thắng 2 lần, ba viên thắng 3 lần, và tiền cược được trả lại.",
        "# Các nút",
        "\"Đặt lại\" đặt như lần trước, \"Gấp đôi\" đặt gấp đôi lần trước, \"Xóa\" bỏ những chip chưa xác nhận.",
        "# Chip tự chọn",
        "Bấm vào chip có hình bàn phím để nhập giá trị chip của riêng bạn.");
}
