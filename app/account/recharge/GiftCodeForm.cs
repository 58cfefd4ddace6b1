using System.Globalization;
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Recharge;

/// <summary>The form in which players enter a gift code to get Gold.</summary>
internal sealed class GiftCodeForm : Component
{
    private TextField code = null!;
    private FieldLook codeFieldLook = null!;
    private Label message = null!;
    private Button sendButton = null!;

    /// <summary>Shown when the server has accepted the code. {0} is the code, {1} the amount of Gold.</summary>
    public required string SuccessText { get; init; }

    /// <param name="x">The horizontal centre of the form on the canvas.</param>
    /// <param name="y">The vertical centre of the form's picture on the canvas.</param>
    public static Node MakeNode(float x, float y, GiftCodeForm form) => Ui.Group("gift form", FillParent,
        SoftLight.CreateOnCanvas(x, y, 190),
        Ui.Picture("picture", AroundPointOnCanvas(x, y, 105), "shop/gift-code"),
        Ui.Text("heading", Centre(x, y + 164), "Nhập giftcode để nhận Gold", new(26, FontWeight.ExtraBold, Palette.Cream)),
        Ui.Field("code", OnCanvas(x - 280, y + 202, 560, 58), "Giftcode", "ticket", maxLength: 64)
            .AssignTo(out form.code).AssignTo(out form.codeFieldLook),
        Ui.Text("error", Left(x - 276, y + 288, 552), "", TextStyles.Error).AssignTo(out form.message),
        Ui.Button("send", OnCanvas(x - 280, y + 312, 560, 66), "Nhận Gold", clicked: form.Send, fontSize: 27).AssignTo(out form.sendButton),
        form);

    protected override void OnCreated()
    {
        code.Changed = _ => ShowError("");
        code.Submitted = _ => Send();
    }

    public void Clear()
    {
        code.Text = "";
        ShowError(""); // an empty field does not report a change
        Host.Input.SetFocus(code);
    }

    private void ShowError(string text)
    {
        message.Text = text;
        codeFieldLook.HasError = text.Length > 0;
    }

    private void Send()
    {
        string giftCode = code.Text;
        if (giftCode.Length == 0)
        {
            ShowError("Vui lòng nhập giftcode");
        }
        else if (!sendButton.Waiting)
        {
            Host.Get<OrderSender>().Send(
                new OutgoingRequest("RECHARGE_BY_GIFT_CODE").WriteAsciiString(giftCode),
                reply => string.Format(
                    CultureInfo.InvariantCulture, SuccessText, Markup.Escape(giftCode), AppUtil.FormatThousands(reply.ReadLong())),
                sendButton);
        }
    }
}
