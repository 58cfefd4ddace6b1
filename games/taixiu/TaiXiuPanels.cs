/*
 * Builds two panels of the dice game: a table of the player's past bets and a page of rules. The
 * table sends a request, turns each row of the reply into a Bet and leaves out rounds whose dice
 * the player has not seen. The caller supplies both checks as callbacks, so they give the state at
 * the moment the reply is read or the empty message is chosen. The rules are fixed text.
 */
using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

internal static class TaiXiuPanels
{
    /// <summary>One of the player's past bets. The server sends all fields as texts.</summary>
    private sealed record Bet(
        string RoundNumber, string Time, string Gold, string Side, string Dice, string DiceSum, string Payout, string Back)
    {
        /// <summary>
        /// C# evaluates the arguments from left to right, so the order of the record's parameters
        /// must be the order of the texts in the row: the second text becomes Time, the eighth
        /// Back. Swapping two parameters mixes up the fields without a compile error, because all
        /// are strings.
        /// </summary>
        public static Bet Read(IncomingMessage row) => new(
            row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString(),
            row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString());
    }

    /// <param name="isResultPending">Returns whether the dice of the round with this number are still hidden from the player.</param>
    /// <param name="hasBet">Returns whether the player has a bet in the current round.</param>
    public static GamePanel History(Func<string, bool> isResultPending, Func<bool> hasBet)
    {
        // The table and the panel share this width, and the column positions below, up to 986, are
        // laid out for it.
        const float Width = 1040;
        // Rows with hidden dice are dropped because Dice, DiceSum and Payout would reveal the
        // result. If the player's only bet is in such a round, the table is empty, and hasBet
        // selects the message that the round has not ended instead of the one that no bet exists.
        return new("history", "clock", "Lịch sử cược", new ListTable<Bet>
        {
            CreateRequest = static () => new("TAIXIU.GET_INFO"),
            ReadRecords = reply => [.. reply.ReadList(Bet.Read).Where(bet => !isResultPending(bet.RoundNumber))],
            LoadsBeforeResultIsShown = true,
            GetEmptyMessage = () => hasBet() ? "Phiên bạn đặt cược chưa kết thúc." : "Bạn chưa đặt cược phiên nào.",
            Columns =
            [
                new("Phiên", 54, Align.Left, static bet => bet.RoundNumber) { GetColour = static _ => Palette.SoftBlue },
                new("Thời gian", 190, Align.Left, static bet => bet.Time),
                new("Cửa", 370, Align.Left, static bet => bet.Side) { Weight = FontWeight.Bold },
                new("Kết quả", 446, Align.Left, static bet => $"{bet.Dice}={bet.DiceSum}") { Weight = FontWeight.Bold },
                new("Đặt cược", 726, Align.Right, static bet => bet.Gold) { Weight = FontWeight.Bold },
                new("Trả lại", 855, Align.Right, static bet => bet.Back),
                new("Nhận", 986, Align.Right, static bet => bet.Payout)
                {
                    Weight = FontWeight.ExtraBold,
                    GetColour = static _ => Palette.Gold2,
                },
            ],
        }.MakeNode(Width))
        {
            Width = Width,
        };
    }

    /// <summary>
    /// The border between the sides lies between 10 and 11: dice 4, 4, 3 make TÀI, and 4, 3, 3 make
    /// XỈU.
    /// </summary>
    public static GamePanel Guide() => GamePanels.Guide(
        "# Cách chơi",
        "Mỗi phiên cả nhà cùng đặt cược vào một trong hai cửa, rồi ba viên xúc xắc được lắc trong bát.",
        "# TÀI và XỈU",
        "Tổng ba viên từ 11 điểm trở lên là TÀI, từ 10 điểm trở xuống là XỈU. Cửa thắng nhận thêm đúng số Gold đã đặt.",
        "# Cân cửa",
        "Hết giờ đặt cược, hai cửa được cân cho bằng nhau. Phần Gold thừa của cửa lớn được trả lại cho những người đã đặt cửa đó.",
        "# Tự nặn",
        "Bật \"Tự nặn\" để tự tay kéo bát ra xem điểm, chậm bao nhiêu tùy bạn. Khi thời gian sắp hết, bát tự mở.");
}
