using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Recharge;

/// <param name="MessageText">The text of the message.</param>
/// <param name="PhoneNumber">The number to which the message is sent.</param>
internal sealed record SmsOffer(string MessageText, string PhoneNumber, string GoldText, string PriceText, long GoldAmount)
    : GoldOffer(GoldText, PriceText, GoldAmount);

/// <summary>
/// Offers Gold that players buy with a text message. A computer cannot send text
/// messages, so the panel shows what the player has to send with their phone.
/// </summary>
internal sealed class SmsOfferPanel : Component
{
    private GoldOfferList offerList = null!;
    private Node message = null!;
    private Label body = null!, number = null!, priceLabel = null!;

    /// <param name="x">The left edge of the content area on the canvas.</param>
    /// <param name="width">The width of the content area.</param>
    /// <param name="tileWidth">The width of one offer.</param>
    public static Node MakeNode(float x, float width, float tileWidth, SmsOfferPanel panel)
    {
        panel.offerList = new() { OfferClicked = offer => panel.Select((SmsOffer)offer) };
        bool isWide = width > 1200;
        float left = x + 24;
        float fieldsLeft = x + (isWide ? 299 : 264);
        float right = x + width - (isWide ? 48 : 24);
        const float NumberWidth = 329;
        float textWidth = right - fieldsLeft - NumberWidth - 16;
        return Ui.Group("messages", FillParent,
            GoldOfferList.MakeNode("offers", OnCanvas(left, 246, width - 48, 588), tileWidth, panel.offerList),
            Ui.Group("chosen message", FillParent,
                Ui.Picture("picture", AroundPointOnCanvas(left + (isWide ? 111 : 100), 696, isWide ? 115 : 100), "shop/text-message"),
                Ui.Text("label", Left(fieldsLeft + 4, 592), "Soạn tin nhắn", TextStyles.Label),
                Ui.ReadOnlyField("text", OnCanvas(fieldsLeft, 602, textWidth, 58)).AssignTo(out panel.body),
                Ui.Text("label", Left(right - NumberWidth + 4, 592), "Gửi đến số", TextStyles.Label),
                Ui.ReadOnlyField("number", OnCanvas(right - NumberWidth, 602, NumberWidth, 58), "phone").AssignTo(out panel.number),
                Ui.Text("price", Left(fieldsLeft + 4, 704, right - fieldsLeft - 8), "",
                    TextStyles.Secondary.WithSize(20).WithFill(Palette.Cream)).AssignTo(out panel.priceLabel),
                Ui.Button("copy text", OnCanvas(fieldsLeft, 748, textWidth, 66), "Sao chép tin nhắn",
                    clicked: () => panel.CopyToClipboard(panel.body.Text), icon: "copy", fontSize: 26),
                Ui.Button("copy number", OnCanvas(right - NumberWidth, 748, NumberWidth, 66), "Sao chép số", ButtonColour.Blue,
                    () => panel.CopyToClipboard(panel.number.Text), "copy", 26)).Hidden().AssignTo(out panel.message))
            .With(panel);
    }

    public void Show(IReadOnlyList<SmsOffer> offers)
    {
        offerList.Show(offers);
        message.Active = offers.Count > 0;
        if (offers.Count > 0)
        {
            Select(offers[0]);
        }
    }

    /// <summary>Shakes the offers, so that the player notices that they have changed.</summary>
    public void ShakeOffers() => offerList.Node.Shake(0.04f, 0.25, shakesScale: true);

    private void Select(SmsOffer offer)
    {
        offerList.Selected = offer;
        body.Text = offer.MessageText;
        number.Text = offer.PhoneNumber;
        priceLabel.Text = $"Cước tin nhắn {offer.PriceText}. Gold vào tài khoản khi nhà mạng xác nhận.";
    }

    private void CopyToClipboard(string text)
    {
        Host.Input.Clipboard.Text = text;
        Toasts.Show(Host, ToastKind.Success, "Đã sao chép", top: 534); // places the toast between the offers and the text of the message
    }
}
