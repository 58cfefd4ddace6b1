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
        return Ui.Group(name, FillParent, AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true), SmsOfferPanel.MakeNode(177, 1352, 204, page.offers = new()), page).Hidden();
    }

    public override void RequestTabData() => Load(new OutgoingRequest("GET_SMS_RECHARGE_DATA").WriteAsciiString(AppUtil.PlatformTag), reply => offers.Show(reply.ReadList(static row =>
    {
        (string body, string number, string gold, string price) = (row.ReadAsciiString(), row.ReadAsciiString(), row.ReadString(), row.ReadString());
        _ = long.TryParse(gold, NumberStyles.None, CultureInfo.InvariantCulture, out long amount);
        return new SmsOffer(body, number, AppUtil.FormatThousands(gold) + " Gold", AppUtil.FormatThousands(price) + " VND", amount);
    })));
}
