/*
 * Sends a gift code that the player types and turns the reply into a message with the code and the
 * Gold. The button and submitting the field both lead to Send, which rejects an empty code and
 * does nothing while the button is waiting. SuccessText must be set by the page that creates the
 * form.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Recharge;

/// <summary>A code that brings Gold.</summary>
internal sealed class GiftForm : Component
{
    private TextField code = null!;
    private FieldLook codeLook = null!;
    private Label message = null!;
    private Button send = null!;

    /// <summary>What the player reads when he has got it: {0} is the code, {1} the Gold.</summary>
    public required string SuccessText { get; init; }

    /// <param name="x">Its middle on the canvas.</param>
    /// <param name="y">Its picture's.</param>
    public static Node Make(float x, float y, GiftForm form) => Ui.Group("gift form", FillParent,
        SoftLight.On(x, y, 190),
        Ui.Picture("picture", AroundPointOnCanvas(x, y, 105), "shop/gift-code"),
        Ui.Text("heading", Centre(x, y + 164), "Nhập giftcode để nhận Gold", new(26, FontWeight.ExtraBold, Palette.Cream)),
        Ui.Field("code", On(x - 280, y + 202, 560, 58), "Giftcode", "ticket", maxLength: 64).AssignTo(out form.code).AssignTo(out form.codeLook),
        Ui.Text("error", Left(x - 276, y + 288, 552), "", TextStyles.Error).AssignTo(out form.message),
        Ui.Button("send", On(x - 280, y + 312, 560, 66), "Nhận Gold", clicked: form.Send, fontSize: 27).AssignTo(out form.send),
        form);

    protected override void OnCreated()
    {
        // Typing removes the last error.
        code.Changed = _ => ShowError("");
        code.Submitted = _ => Send();
    }

    public void Clear()
    {
        code.Text = "";
        Host.Input.SetFocus(code);
    }

    /// <summary>
    /// Text and mark change together; an empty text means no error.
    /// </summary>
    private void ShowError(string text) => (message.Text, codeLook.HasError) = (text, text.Length > 0);

    private void Send()
    {
        // Copied because the reply is formatted later, when the field may hold something else.
        string sent = code.Text;
        if (sent.Length == 0)
        {
            ShowError("Vui lòng nhập giftcode");
        }
        else if (!send.Waiting)
        {
            // The code is escaped because the player typed it and the message may be read as
            // markup.
            Host.Get<OrderSender>().Send(
                new OutgoingRequest("RECHARGE_BY_GIFT_CODE").WriteAsciiString(sent),
                reply => string.Format(CultureInfo.InvariantCulture, SuccessText, Markup.Escape(sent), AppUtil.FormatThousands(reply.ReadLong())),
                send);
        }
    }
}
