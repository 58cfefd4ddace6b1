/*
 * Requests one list of message offers and hands it to the panel, which does the rest.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

/// <summary>The page on which players get Gold for a text message from their phone.</summary>
internal sealed class SmsPage : TabPage
{
    private SmsOfferPanel offers = null!;

    public static Node MakeNode(string name)
    {
        SmsPage page = new();
        page.offers = new();
        return Ui.Group(name, FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            SmsOfferPanel.MakeNode(177, 1352, 204, page.offers),
            page).Hidden();
    }

    public override void RequestTabData()
    {
        OutgoingRequest request = new OutgoingRequest("GET_SMS_RECHARGE_DATA").WriteAsciiString(AppUtil.PlatformTag);
        Load(request, reply => offers.Show(reply.ReadList(static row =>
        {
            // The reads must keep this order, because each takes the next value from the row.
            string body = row.ReadAsciiString();
            string number = row.ReadAsciiString();
            string gold = row.ReadString();
            string price = row.ReadString();
            // Accepts digits only: "5000" gives 5000, while "5,000" or an empty text gives 0. The
            // offer is still listed, since its label is made from the text and not from this
            // number.
            _ = long.TryParse(gold, NumberStyles.None, CultureInfo.InvariantCulture, out long amount);
            return new SmsOffer(body, number, AppUtil.FormatThousands(gold) + " Gold", AppUtil.FormatThousands(price) + " VND", amount);
        })));
    }
}
