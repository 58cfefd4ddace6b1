using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Transfer;

internal static class TransferLook
{
    public const string Screen = "transfer";

    /// <summary>Of what the server can be told: a name cut short would be somebody else's.</summary>
    private const int LongestName = 255;

    public static Node Make()
    {
        MoneyTransferControl transfer = null!;
        return FrameLook.Make(Screen, "Chuyển Gold",
            SideMenu.Make(("form", "swap", "Chuyển Gold"), ("search", "search", "Tìm người chơi")).As(out SideMenu menu),
            FrameLook.Content(),
            Ui.Group("form page", All,
                SoftLight.On(993, 290, 170),
                Ui.Picture("gold", OnDisc(858, 292, 84), "shop/coins-3"),
                Ui.Surface("arrow", On(950, 260, 96, 64), new Arrow()),
                Ui.Face("face", OnDisc(1128, 288, 63)).As(out Picture face),
                Ui.Text("label", Left(717, 440), "Người nhận", Texts.Label),
                Ui.Field("recipient", On(713, 450, 486, 58), "Tên tài khoản", "user", limit: LongestName).As(out TextField recipient),
                Ui.RoundButton("find", OnDisc(1244, 478, 29), "search", clicked: () => transfer.Find()).PastTab(), // from the name to the amount
                Ui.Text("label", Left(717, 542), "Số Gold", Texts.Label),
                Ui.Field("amount", On(713, 552, 560, 58), "Số Gold muốn chuyển", limit: 25).With(new AmountField().Out(out AmountField amount), Ui.Coin(InDisc(528, 29, 18))),
                Ui.Text("error", Left(717, 638, 552), "", Texts.Error).As(out Label message),
                Ui.Button("send", On(713, 668, 560, 66), "Chuyển", size: 27).As(out Button send)).As(out Node form),
            PlayerSearch.Make("search page", new() { Chosen = player => transfer.Choose(player) }).Hidden().As(out Node search))
            .With(transfer = new()
            {
                Menu = menu,
                FormPage = form,
                SearchPage = search,
                Face = face,
                Recipient = recipient,
                Amount = amount,
                Message = message,
                SendButton = send,
            });
    }

    /// <summary>From the Gold to the one who gets it.</summary>
    private sealed record Arrow : Drawing
    {
        public override float Margin => 8;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            foreach ((SKColor colour, float line) in (ReadOnlySpan<(SKColor, float)>)[(Palette.Jade4, 22), (Palette.Jade1, 11)])
            {
                using SKPaint paint = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = line, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round, Color = colour };
                using SKPathBuilder path = new();
                path.MoveTo(10, height / 2);
                path.LineTo(width - 10, height / 2);
                path.MoveTo(width - 36, height / 2 - 24);
                path.LineTo(width - 10, height / 2);
                path.LineTo(width - 36, height / 2 + 24);
                using SKPath shape = path.Detach();
                canvas.DrawPath(shape, paint);
            }
        }
    }
}
