/*
 * Shows message offers as tiles and, below them, the words and number of the chosen one with
 * buttons to copy them. Make wires the tiles so that a press goes to Choose, which updates both
 * the highlight and the fields. Show replaces the offers and chooses the first, so the fields are
 * filled whenever they are visible.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Recharge;

/// <param name="Body">The message's words.</param>
/// <param name="Number">Where it goes.</param>
internal sealed record SmsOffer(string Body, string Number, string Gold, string Price, long Amount) : Offer(Gold, Price, Amount);

/// <summary>Messages that buy Gold. A computer sends none, so it hands over words and number of the chosen one.</summary>
internal sealed class SmsOffers : Component
{
    private Offers tiles = null!;
    private Node message = null!;
    private Label body = null!, number = null!, price = null!;

    /// <param name="x">Left edge of the well on the canvas.</param>
    /// <param name="width">Of the well.</param>
    /// <param name="tile">Width of a tile.</param>
    public static Node Make(float x, float width, float tile, SmsOffers offers)
    {
        bool wide = width > 1200;
        // With x = 177 and width = 1352, the fields run from 476 to 1481, and the text gets 1481 -
        // 476 - 329 - 16 = 660.
        float left = x + 24, fields = x + (wide ? 299 : 264), end = x + width - (wide ? 48 : 24);
        const float NumberWidth = 329;
        float textWidth = end - fields - NumberWidth - 16;
        // The height of 0 is replaced in Offers.Make. The cast holds because Show, which fills
        // these tiles, accepts only SmsOffer.
        return Ui.Group("messages", All,
            Offers.Make("offers", On(left, 246, width - 48, 0), tile, offers.tiles = new() { Pressed = offer => offers.Choose((SmsOffer)offer) }),
            Ui.Group("chosen message", All,
                Ui.Picture("picture", OnDisc(left + (wide ? 111 : 100), 696, wide ? 115 : 100), "shop/text-message"),
                Ui.Text("label", Left(fields + 4, 592), "Soạn tin nhắn", Texts.Label),
                Ui.FixedField("text", On(fields, 602, textWidth, 58)).As(out offers.body),
                Ui.Text("label", Left(end - NumberWidth + 4, 592), "Gửi đến số", Texts.Label),
                Ui.FixedField("number", On(end - NumberWidth, 602, NumberWidth, 58), "phone").As(out offers.number),
                Ui.Text("price", Left(fields + 4, 704, end - fields - 8), "", Texts.Secondary.Sized(20).In(Palette.Cream)).As(out offers.price),
                Ui.Button("copy text", On(fields, 748, textWidth, 66), "Sao chép tin nhắn", clicked: () => offers.Copy(offers.body.Text), icon: "copy", size: 26),
                Ui.Button("copy number", On(end - NumberWidth, 748, NumberWidth, 66), "Sao chép số", ButtonColour.Blue, () => offers.Copy(offers.number.Text), "copy", 26)).Hidden().As(out offers.message))
            .With(offers);
    }

    public void Show(IReadOnlyList<SmsOffer> offers)
    {
        // Must come before Choose, because it resets the chosen tile to null.
        tiles.Show(offers);
        // An empty list hides the whole group, so the old words and number left in the labels are
        // not seen.
        message.Active = offers.Count > 0;
        if (offers.Count > 0)
        {
            Choose(offers[0]);
        }
    }

    /// <summary>Others have come in their place.</summary>
    public void Shake() => tiles.Node.Shake(0.04f, 0.25, scale: true);

    private void Choose(SmsOffer offer)
    {
        // Assigning this repaints the tiles with the new highlight.
        tiles.Chosen = offer;
        (body.Text, number.Text) = (offer.Body, offer.Number);
        price.Text = $"Cước tin nhắn {offer.Price}. Gold vào tài khoản khi nhà mạng xác nhận.";
    }

    /// <summary>
    /// The buttons pass the label's text as it is at the click, so the player copies exactly what
    /// is displayed.
    /// </summary>
    private void Copy(string what)
    {
        Host.Input.Clipboard.Text = what;
        Toasts.Show(Host, Toast.Good, "Đã sao chép", top: 534); // between the tiles and the message
    }
}
