/*
 * Sells Gold through the store of the platform. RequestTabData asks the server for the products of
 * this package, turns each row of the reply into a Product, shows them in the offer list and hands
 * their ids to IPurchases. A click on an offer sends the id of its Product to IPurchases, which
 * carries the purchase on from there.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

/// <summary>The page on which players buy Gold in the store of their platform.</summary>
internal sealed class StorePurchasePage : TabPage
{
    private const string PackageName = "com.korval.client";

    private sealed record Product(string Id, string GoldText, string PriceText, long GoldAmount) : GoldOffer(GoldText, PriceText, GoldAmount);

    private GoldOfferList offers = null!;

    public static Node MakeNode(string name)
    {
        StorePurchasePage page = new();
        // The cast holds because RequestTabData fills this list with Product objects only; showing
        // a plain GoldOffer here would make the click throw.
        page.offers = new() { OfferClicked = offer => page.Host.Get<IPurchases>().BuyChipIAP(((Product)offer).Id) };
        return Ui.Group(name, FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            GoldOfferList.MakeNode("products", OnCanvas(201, 246, 1304, 310), 204, page.offers),
            Ui.Picture("picture", AroundPointOnCanvas(853, 690, 110), "shop/store-purchase"),
            page).Hidden();
    }

    public override void RequestTabData() => Load(new OutgoingRequest("RECHARGE_BY_IAP_ANDROID_LIST").WriteString(PackageName), reply =>
    {
        List<Product> products = reply.ReadList(static row =>
        {
            // The reads must follow the order of the fields in the row. Price and Gold are both
            // longs, so swapping them would compile and show one as the other.
            string id = row.ReadString();
            long price = row.ReadLong();
            long gold = row.ReadLong();
            return new Product(id, AppUtil.FormatThousands(gold) + " Gold", AppUtil.FormatThousands(price) + " VND", gold);
        });
        offers.Show(products);
        Host.Get<IPurchases>().LoadProducts([.. products.Select(static product => product.Id)]);
    });
}
