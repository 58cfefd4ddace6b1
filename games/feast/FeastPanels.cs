/*
 * Builds two panels of the game: the list of the player's past rounds and the guide. For the
 * history, a table sends a request, each row of the reply becomes a PlayedRound, and the columns
 * turn its texts into cells. What depends on the current game comes in through two callbacks, so
 * the class itself keeps no state. The guide is fixed text.
 */
using Korval.MiniGames;

namespace Korval.Games.Feast;

internal static class FeastPanels
{
    /// <summary>A past round in which the player bet. The server sends all fields as texts.</summary>
    private sealed record PlayedRound(string RoundNumber, string Time, string Result, string Bets, string BalanceChange)
    {
        /// <summary>
        /// C# evaluates arguments from left to right, so the order of the record's parameters is
        /// the order of the fields in the message. As all five are strings, a swap would compile
        /// and silently mix up the columns.
        /// </summary>
        public static PlayedRound Read(IncomingMessage row) =>
            new(row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString());
    }

    /// <param name="areDiceHidden">Returns whether the player has not seen the dice of the round with this number yet.</param>
    /// <param name="hasBet">Returns whether the player has a bet in the current round.</param>
    public static GamePanel History(Func<string, bool> areDiceHidden, Func<bool> hasBet)
    {
        // Column positions are measured within this width: the first starts at 54 and the last
        // ends at 986, which leaves 54 on both sides.
        const float Width = 1040;
        // areDiceHidden is asked while a reply is read, so a round left out then stays missing
        // until the list is read again. This can leave the table empty although the server sent
        // rows, and hasBet then chooses the message that the round is not over yet.
        return new("history", "clock", "Lịch sử cược", new ListTable<PlayedRound>
        {
            CreateRequest = static () => new("BAUCUA.GET_INFO"),
            ReadRecords = reply => [.. reply.ReadList(PlayedRound.Read).Where(round => !areDiceHidden(round.RoundNumber))],
            LoadsBeforeResultIsShown = true,
            GetEmptyMessage = () => hasBet() ? "Phiên bạn đặt cược chưa kết thúc." : "Bạn chưa đặt cược phiên nào.",
            Columns =
            [
                new("Phiên", 54, Align.Left, static round => round.RoundNumber) { GetColour = static _ => Palette.SoftBlue },
                new("Thời gian", 166, Align.Left, static round => round.Time),
                new("Kết quả", 322, Align.Left, static round => round.Result) { Weight = FontWeight.Bold },
                new("Đặt cược", 506, Align.Left, static round =>
                    string.Join("; ", round.Bets.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)))
                {
                    // The column ends at 506 + 350 = 856 at the latest, which leaves 130 for the
                    // right-aligned change. Bets arrive one per line and are joined, so "a\n\nb"
                    // becomes "a; b".
                    MaxWidth = 350,
                },
                new("Thay đổi", 986, Align.Right, static round => GamePanels.FormatSignedAmount(round.BalanceChange))
                {
                    Weight = FontWeight.ExtraBold,
                    GetColour = static round => round.BalanceChange.StartsWith('-') ? Palette.Red1 : Palette.Jade1,
                },
            ],
        }.MakeNode(Width))
        {
            Width = Width,
        };
    }

    /// <summary>
    /// The payout rule as an example: 10k on a face that two dice show wins 20k, and the stake of
    /// 10k comes back too.
    /// </summary>
    public static GamePanel Guide() => GamePanels.Guide(
        "# Cách chơi",
        "Chọn một chip, bấm vào cửa muốn đặt, rồi bấm \"Xác nhận\". Có thể đặt nhiều cửa và đặt thêm đến khi hết giờ.",
        "# Trả thưởng",
        "Ba viên xúc xắc được lắc trong bát. Một viên ra cửa bạn đặt thì thắng 1 lần tiền cược, hai viên thắng 2 lần, "
            + "ba viên thắng 3 lần, và tiền cược được trả lại.",
        "# Các nút",
        "\"Đặt lại\" đặt như lần trước, \"Đặt lại × 2\" đặt gấp đôi lần trước, \"Xóa\" bỏ những chip chưa xác nhận.",
        "# Chip tự chọn",
        "Bấm vào chip có hình bàn phím để nhập giá trị chip của riêng bạn.");
}
