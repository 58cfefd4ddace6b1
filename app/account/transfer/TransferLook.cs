/*
 * Builds the transfer screen as one tree: the framed side menu, the form with recipient and
 * amount, and the hidden player search. The parts are collected in local variables while the tree
 * is built, then handed to a MoneyTransferControl, which is attached to the finished screen.
 * Clicks on the search button and on a found player reach that control through lambdas. The nested
 * ArrowDrawing paints the arrow between the Gold and the avatar.
 */
using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Transfer;

internal static class TransferLook
{
    public const string ScreenName = "transfer";

    /// <summary>
    /// The maximum length that the protocol allows. A shorter limit would cut off long names, and the rest could be the name of another
    /// player.
    /// </summary>
    private const int MaxNameLength = 255;

    public static Node MakeNode()
    {
        // Stays null while the tree is built, since the control needs the parts of the tree. The
        // lambdas below read the variable only when they run, after it has been set; passing
        // transfer.OpenSearch directly would need the object at once.
        MoneyTransferControl transfer = null!;
        Node screen = AccountFrameLook.MakeNode(ScreenName, "Chuyển Gold",
            SideMenu.MakeNode(("form", "swap", "Chuyển Gold"), ("search", "search", "Tìm người chơi")).AssignTo(out SideMenu menu),
            AccountFrameLook.MakeContentArea(),
            Ui.Group("form page", FillParent,
                SoftLight.CreateOnCanvas(993, 290, 170),
                Ui.Picture("gold", AroundPointOnCanvas(858, 292, 84), "shop/coins-3"),
                Ui.Surface("arrow", OnCanvas(950, 260, 96, 64), new ArrowDrawing()),
                Ui.Avatar("face", AroundPointOnCanvas(1128, 288, 63)).AssignTo(out Picture face),
                Ui.Text("label", Left(717, 440), "Người nhận", TextStyles.Label),
                Ui.Field("recipient", OnCanvas(713, 450, 486, 58), "Tên tài khoản", "user", maxLength: MaxNameLength)
                    .AssignTo(out TextField recipient),
                // The Tab key leads from the name directly to the amount.
                Ui.RoundButton("find", AroundPointOnCanvas(1244, 478, 29), "search", clicked: () => transfer.OpenSearch()).WithoutTabStop(),
                Ui.Text("label", Left(717, 542), "Số Gold", TextStyles.Label),
                Ui.Field("amount", OnCanvas(713, 552, 560, 58), "Số Gold muốn chuyển", maxLength: 25).With(
                    new AmountField().AssignTo(out AmountField amount),
                    Ui.Coin(AroundPointInParent(528, 29, 18))),
                Ui.Text("error", Left(717, 638, 552), "", TextStyles.Error).AssignTo(out Label message),
                Ui.Button("send", OnCanvas(713, 668, 560, 66), "Chuyển", fontSize: 27).AssignTo(out Button send)).AssignTo(out Node form),
            PlayerSearch.MakeNode("search page", new() { PlayerSelected = player => transfer.SelectPlayer(player) })
                .Hidden().AssignTo(out Node search));
        // Has to follow the statement above, whose nested AssignTo calls give these variables
        // their values.
        transfer = new()
        {
            Menu = menu,
            FormPage = form,
            SearchPage = search,
            Avatar = face,
            Recipient = recipient,
            Amount = amount,
            Message = message,
            SendButton = send,
        };
        // Attached last, so the control already has its parts when it joins the screen.
        return screen.With(transfer);
    }

    /// <summary>The arrow that points from the Gold to its recipient.</summary>
    private sealed record ArrowDrawing : Drawing
    {
        /// <summary>
        /// The strokes pass the edges of the drawing: at a height of 64 the head starts at y = 8,
        /// and half the line width of 22 takes it to -3. The margin is larger than this overrun of
        /// 3.
        /// </summary>
        public override float Margin => 8;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            // The order makes the outline: the second, narrower line covers the middle of the
            // first.
            foreach ((SKColor colour, float lineWidth) in (ReadOnlySpan<(SKColor, float)>)[(Palette.Jade4, 22), (Palette.Jade1, 11)])
            {
                using SKPaint paint = new()
                {
                    IsAntialias = true,
                    Style = SKPaintStyle.Stroke,
                    StrokeWidth = lineWidth,
                    StrokeCap = SKStrokeCap.Round,
                    StrokeJoin = SKStrokeJoin.Round,
                    Color = colour,
                };
                using SKPathBuilder path = new();
                // The points are 10 from the left and right edges, and the shaft lies at half the
                // height, so a wider surface lengthens the shaft and leaves the head as it is.
                path.MoveTo(10, height / 2);
                path.LineTo(width - 10, height / 2);
                // Starts a separate stroke for the head; without this move a line would run back
                // from the tip to the upper end of the head.
                path.MoveTo(width - 36, height / 2 - 24);
                path.LineTo(width - 10, height / 2);
                path.LineTo(width - 36, height / 2 + 24);
                using SKPath shape = path.Detach();
                canvas.DrawPath(shape, paint);
            }
        }
    }
}
