/*
 * Lists the player's own reward requests, each with a coloured status and a button that cancels it
 * or shows its message. RequestTabData reads the reply into HistoryRow records, whose properties
 * derive colour and buttons from the status text and the detail. FillRow puts these into a row.
 * Cancelling goes from ConfirmCancel to SendCancel, which passes RequestTabData on so that the
 * list is refreshed.
 */
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Exchange;

/// <summary>The page with the rewards that the player has requested. Requests that are still pending can be cancelled.</summary>
internal sealed class ExchangeHistoryPage : TabPage
{
    /// <param name="Status">The state of the request, in the words of the server. There is no code for it.</param>
    /// <param name="RequestTime">When the player sent the request.</param>
    /// <param name="Detail">A message for the player; empty while the request can be cancelled.</param>
    private sealed record HistoryRow(string RewardName, string Status, string RequestTime, string Detail, int RequestId)
    {
        /// <summary>
        /// Matched anywhere in the status and without regard to case, so "Không thành công" counts
        /// as refused through "không".
        /// </summary>
        private static readonly string[] refusalWords = ["từ chối", "thất bại", "không", "lỗi"];

        /// <summary>
        /// C# evaluates arguments from left to right, so the parameter order of the record is also
        /// the order in which the reply is read: four texts, then the number.
        /// </summary>
        public static HistoryRow Read(IncomingMessage row) =>
            new(row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString(), row.ReadInt());

        // "Đã hủy" or "đã hủy", also within a longer text.
        private bool IsCancelled => Status.Contains("ã hủy", StringComparison.Ordinal);

        private bool IsRefused => Array.Exists(refusalWords, word => Status.Contains(word, StringComparison.OrdinalIgnoreCase));

        /// <summary>
        /// CanBeCancelled and HasDetail can never both be true, because one needs an empty Detail
        /// and the other a filled one. A cancelled request has neither.
        /// </summary>
        public bool CanBeCancelled => !IsCancelled && Detail.Length == 0;
        public bool HasDetail => !IsCancelled && Detail.Length > 0;

        /// <summary>
        /// The first matching case wins, so the order matters: a status such as "Đã hủy do lỗi"
        /// contains a refusal word too but gets the colour for cancelled requests. An empty Detail
        /// then means pending, and what remains is shown in Jade1.
        /// </summary>
        public SKColor StatusColour => this switch
        {
            { IsCancelled: true } => Palette.Caption,
            { IsRefused: true } => Palette.Red1,
            { Detail.Length: 0 } => Palette.Gold2,
            _ => Palette.Jade1,
        };
    }

    private const float HeaderY = 270;

    private RowList<HistoryRow> rows = null!;
    private Node headers = null!;

    /// <summary>
    /// The rows start at x = 201, so a header stands at 201 plus the position of its column: 201 +
    /// 90 = 291 for the reward. The status header, at 721, lines up with the dot before the status
    /// text.
    /// </summary>
    public static Node MakeNode()
    {
        ExchangeHistoryPage page = new();
        return Ui.Group("HIS", FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            Ui.Group("heads", FillParent,
                TextTable.MakeHeader("#", 235, HeaderY),
                TextTable.MakeHeader("Phần thưởng", 291, HeaderY),
                TextTable.MakeHeader("Trạng thái", 721, HeaderY),
                TextTable.MakeHeader("Thời gian", 1051, HeaderY)).Hidden().AssignTo(out page.headers),
            Ui.Rows("rows", OnCanvas(201, 286, 1304, 554), 9, MakeRow, out page.rows,
                Ui.EmptyListMessage(1304, 500, "Bạn chưa đổi thưởng lần nào.", "menu/exchange")),
            page).Hidden();
    }

    /// <summary>
    /// The two buttons share one place, which works because FillRow activates at most one of them.
    /// </summary>
    private static Node MakeRow()
    {
        TextStyle plain = TextStyles.Name.WithSize(20);
        return new("row", InParent(0, 0, 1304, 60), new DrawingView(),
            Ui.Text("number", Left(34, 37).InParent, "", plain.WithFill(Palette.SoftBlue)),
            Ui.Text("title", Left(90, 37, 410).InParent, "", plain.WithFill(SKColors.White)),
            Ui.Surface("dot", AroundPointInParent(527, 30, 6.5f), new Surface(SKColors.White, 7)),
            Ui.Text("status", Left(546, 37, 290).InParent, "", plain),
            Ui.Text("time", Left(850, 37, 270).InParent, "", plain.WithFill(Palette.SoftBlue)),
            Ui.Button("cancel", InParent(1136, 7, 150, 42), "HỦY", ButtonColour.Red, fontSize: 18),
            Ui.Button("details", InParent(1136, 7, 150, 42), "Chi tiết", ButtonColour.Blue, fontSize: 18));
    }

    public override void RequestTabData() => Load(new OutgoingRequest("CASH_OUT.GET_HISTORY").WriteByte(1), reply =>
    {
        List<HistoryRow> entries = reply.ReadList(HistoryRow.Read);
        headers.Active = entries.Count > 0;
        // The index is part of the key, so entries with equal request numbers still differ, and an
        // entry that moves down after a new request gets a new key. Its number and background
        // depend on the index as well.
        rows.Show(entries, static (entry, index) => (entry.RequestId, index), FillRow);
    });

    private void FillRow(Node row, HistoryRow entry, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index);
        row.Get<Label>("number").Text = $"{index + 1}";
        row.Get<Label>("title").Text = entry.RewardName;
        row.Get<Label>("status").Text = entry.Status;
        row.Get<Label>("time").Text = entry.RequestTime;
        row.Get<Label>("status").Colour = entry.StatusColour;
        row.Find("dot")!.Get<DrawingView>().Drawing = new Surface(entry.StatusColour, 7);
        Node cancelButton = row.Find("cancel")!;
        Node detailsButton = row.Find("details")!;
        cancelButton.Active = entry.CanBeCancelled;
        detailsButton.Active = entry.HasDetail;
        // Assignment replaces the handler of an earlier fill, so the button acts on the entry that
        // the row shows now.
        cancelButton.Get<Button>().Clicked = () => ConfirmCancel(entry, cancelButton.Get<Button>());
        detailsButton.Get<Button>().Clicked = () => Host.Get<AppUtil>().ShowMessage(entry.Detail);
    }

    private void ConfirmCancel(HistoryRow entry, Button cancelButton) => Host.Get<AppUtil>().ShowConfirm(
        $"Bạn có chắc chắn muốn hủy yêu cầu đổi thưởng thẻ {entry.RewardName} không?", () => SendCancel(entry, cancelButton));

    // The reply does not say whether the request has been cancelled, so the history is loaded again.
    private void SendCancel(HistoryRow entry, Button cancelButton)
    {
        // By the time the player confirms, the page may be inactive, the row may have left the
        // scene, or the button may still be waiting for an earlier request. Nothing is sent in
        // these cases.
        if (!IsActive || !cancelButton.IsInScene || cancelButton.Waiting)
        {
            return;
        }

        Host.Get<OrderSender>().Send(
            new OutgoingRequest("CASH_OUT.CANCEL").WriteInt(entry.RequestId),
            static reply => reply.ReadString(),
            cancelButton,
            RequestTabData);
    }
}
