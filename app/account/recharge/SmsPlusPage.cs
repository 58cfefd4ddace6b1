/*
 * Loads networks that each carry their own offers, so changing the network needs no new request.
 * The network list reports a selection to ShowSmsPlusOptions, which passes that network's offers
 * to the panel.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

/// <summary>Like <see cref="SmsPage"/>, but each mobile network has its own offers.</summary>
internal sealed class SmsPlusPage : TabPage
{
    private sealed record SmsNetwork(string Code, string Name, IReadOnlyList<SmsOffer> Offers) : MobileNetwork(Code, Name)
    {
        public static SmsNetwork Read(IncomingMessage row)
        {
            string code = row.ReadAsciiString();
            string name = row.ReadString();
            // For these two codes the texts are bare numbers, without Gold or VND; the panel's
            // price line then lacks the unit too.
            return new(code, name, row.ReadList(option => ReadOffer(option, withUnits: code is not ("VNP" or "VMS"))));
        }

        private static SmsOffer ReadOffer(IncomingMessage row, bool withUnits)
        {
            string body = row.ReadAsciiString();
            string number = row.ReadAsciiString();
            // Price comes before gold here, the reverse of the order in SmsPage.
            int price = row.ReadInt();
            int gold = row.ReadInt();
            string goldText = AppUtil.FormatThousands(gold) + (withUnits ? " Gold" : "");
            string priceText = AppUtil.FormatThousands(price) + (withUnits ? " VND" : "");
            return new(body, number, goldText, priceText, gold);
        }
    }

    private MobileNetworkList networks = null!;
    private SmsOfferPanel offers = null!;

    public static Node MakeNode(string name)
    {
        SmsPlusPage page = new();
        page.networks = new() { SelectionChanged = network => page.ShowSmsPlusOptions((SmsNetwork)network) };
        page.offers = new();
        return Ui.Group(name, FillParent,
            MobileNetworkList.MakeNode(page.networks),
            AccountFrameLook.MakeContentArea(hasTabs: true),
            SmsOfferPanel.MakeNode(457, 1072, 244, page.offers),
            page).Hidden();
    }

    public override void RequestTabData() => Load(new("PAYMENT.SMS_PLUS_EX"), reply =>
    {
        // The value is not used, but it must be read to reach the list behind it.
        reply.ReadString();
        List<SmsNetwork> newNetworks = reply.ReadList(SmsNetwork.Read);
        if (newNetworks.Count == 0)
        {
            // Without networks there is none to select, so the panel is emptied directly;
            // otherwise offers of an earlier reply could remain.
            offers.Show([]);
        }

        networks.Show(newNetworks);
    });

    private void ShowSmsPlusOptions(SmsNetwork network)
    {
        offers.Show(network.Offers);
        offers.ShakeOffers();
    }
}
