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
            (string code, string name) = (row.ReadAsciiString(), row.ReadString());
            return new(code, name, row.ReadList(option => ReadOffer(option, withUnits: code is not ("VNP" or "VMS"))));
        }

        private static SmsOffer ReadOffer(IncomingMessage row, bool withUnits)
        {
            (string body, string number, int price, int gold) = (row.ReadAsciiString(), row.ReadAsciiString(), row.ReadInt(), row.ReadInt());
            return new(body, number, AppUtil.FormatThousands(gold) + (withUnits ? " Gold" : ""), AppUtil.FormatThousands(price) + (withUnits ? " VND" : ""), gold);
        }
    }

    private MobileNetworkList networks = null!;
    private SmsOfferPanel offers = null!;

    public static Node MakeNode(string name)
    {
        SmsPlusPage page = new();
        return Ui.Group(name, FillParent,
            MobileNetworkList.MakeNode(page.networks = new() { SelectionChanged = network => page.ShowSmsPlusOptions((SmsNetwork)network) }),
            AccountFrameLook.MakeContentArea(hasTabs: true),
            SmsOfferPanel.MakeNode(457, 1072, 244, page.offers = new()),
            page).Hidden();
    }

    public override void RequestTabData() => Load(new("PAYMENT.SMS_PLUS_EX"), reply =>
    {
        reply.ReadString();
        List<SmsNetwork> newNetworks = reply.ReadList(SmsNetwork.Read);
        if (newNetworks.Count == 0)
        {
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
