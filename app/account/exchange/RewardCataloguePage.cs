/*
 * Offers phone cards as a grid of tiles, next to a list of mobile networks, and sends the order
 * for the one the player picks. RequestTabData stores the cards in catalogue and hands the
 * networks to the list, whose selection handler calls SelectTelco to fill the tiles. A tile opens
 * a confirmation in ConfirmExchange, and SendExchange sends the order once the player agrees.
 * Since prices do not depend on the network, the same catalogue serves every selection.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Exchange;

/// <summary>A phone card that players can buy with Gold. The price is the same for every mobile network.</summary>
internal sealed record CatalogueItem(int FaceValue, int GoldPrice);

internal sealed class RewardCataloguePage : TabPage
{
    private const float ListTop = 236, ListBottom = 848;

    private static readonly Surface tileSurface = new("#33429C #1C2566", 20) { Line = "#7F93E0 #3A4C94", Shadow = (5, 5, 0.42f) };

    private MobileNetworkList networks = null!;
    private RowList<CatalogueItem> items = null!;
    private IReadOnlyList<CatalogueItem> catalogue = [];

    public static Node MakeNode()
    {
        RewardCataloguePage page = new();
        // The list must exist before MobileNetworkList.MakeNode receives it below. The handler
        // ignores its argument because SelectTelco reads networks.Selected itself.
        page.networks = new() { SelectionChanged = _ => page.SelectTelco() };
        Node list = Ui.Rows("rewards", OnCanvas(475, ListTop, 1036, ListBottom - ListTop), 0, MakeItemTile, out page.items,
            Ui.EmptyListMessage(1036, ListBottom - ListTop, "Hiện chưa có thẻ nào để đổi.", "menu/exchange"));
        // Ui.Rows supplies a StackLayout, which would compete with the grid for the positions of
        // the tiles. A CellStep of 260 leaves 16 between tiles that are 244 wide.
        page.items.Node.Get<StackLayout>().Enabled = false;
        page.items.Node.Add(new GridLayout { Columns = 4, CellSize = new(244, 286), CellStep = new(260, 302), Padding = 6, AutoSize = true });
        return Ui.Group("CARD", FillParent,
            MobileNetworkList.MakeNode(page.networks),
            AccountFrameLook.MakeContentArea(hasTabs: true),
            list,
            page).Hidden();
    }

    /// <summary>
    /// The texts start empty and are set in SelectTelco. The price button does the same as the tile
    /// around it, so it is left out of the tab order.
    /// </summary>
    private static Node MakeItemTile() => Ui.Pressable(
        "reward", InParent(0, 0, 244, 286), null, new PressableLook { HoverRise = 3, Radius = 20 },
        new DrawingView(tileSurface),
        Ui.Picture("picture", AroundPointInParent(122, 88, 80), "shop/phone-card-blue"),
        Ui.Text("face value", Centre(122, 200, 220).InParent, "", new(27, FontWeight.ExtraBold, SKColors.White)),
        new Node("price", InParent(16, 220, 212, 48), new Button(), new ButtonLook(ButtonColour.Blue),
            new Node("content", FillParent, new StackLayout { Gap = 8, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 27, 27)),
                Ui.Text("label", Left(0, 0, 150).InParent, "", TextStyles.SeatMoney.WithOutline(4, Palette.Navy)))).WithoutTabStop());

    public override void RequestTabData() => Load(new("CASH_OUT.GET_DATA"), reply =>
    {
        // Networks come first in the reply, each as a code and a name, followed by the cards as
        // pairs of face value and price.
        List<MobileNetwork> newNetworks = reply.ReadList(static row => new MobileNetwork(row.ReadAsciiString(), row.ReadString()));
        List<CatalogueItem> cards = reply.ReadList(static row => new CatalogueItem(row.ReadInt(), row.ReadInt()));

        // Without a mobile network, no card can be ordered.
        catalogue = [.. cards.Where(_ => newNetworks.Count > 0).DistinctBy(static item => item.FaceValue)];
        // This comes after the catalogue is set, because a change of selection runs SelectTelco,
        // which reads that field. In the other order it would draw the previous cards.
        networks.Show(newNetworks);
        if (newNetworks.Count == 0)
        {
            // Without networks there is no selection to trigger the redraw, so the now empty
            // catalogue is shown from here.
            SelectTelco();
        }
    });

    private void SelectTelco() => items.Show(catalogue, static item => item, (tile, item) =>
    {
        // Cards are kept only when the reply has networks, so an empty list of networks never
        // leads to this line.
        tile.Get<Picture>("picture").Name = networks.Selected!.PictureName;
        tile.Get<Label>("face value").Text = $"{AppUtil.FormatThousands(item.FaceValue)} Đ";
        tile.Get<Label>("price/label").Text = $"{AppUtil.FormatThousands(item.GoldPrice)} Gold";
        // Both buttons pass on the price button, so the order is tied to that button wherever the
        // player clicked.
        tile.Get<Button>().Clicked = tile.Get<Button>("price").Clicked = () => ConfirmExchange(item, tile.Get<Button>("price"));
        tile.Shake(0.04f, 0.25, shakesScale: true);
    });

    private void ConfirmExchange(CatalogueItem item, Button priceButton)
    {
        // Without a selected network the click does nothing. Otherwise the network is held for the
        // whole confirmation, and a later selection does not alter the order.
        if (networks.Selected is { } network)
        {
            string price = AppUtil.FormatGrouped(item.GoldPrice, plainBelowTen: false);
            string faceValue = item.FaceValue.ToString(CultureInfo.InvariantCulture);
            Host.Get<AppUtil>().ShowConfirm(
                $"Bạn có chắc chắn muốn dùng {price} Gold đổi thẻ {network.Name}\nmệnh giá {faceValue}Đ?",
                () => SendExchange(network, item, priceButton),
                minButtonTop: ListBottom);
        }
    }

    private void SendExchange(MobileNetwork network, CatalogueItem item, Button priceButton)
    {
        // The confirmation can outlast the page, so the order is dropped if the page is no longer
        // active.
        if (IsActive)
        {
            Host.Get<OrderSender>().Send(
                new OutgoingRequest("CASH_OUT.EXCHANGE_ITEM").WriteAsciiString(network.Code).WriteInt(item.FaceValue),
                static reply => reply.ReadString(),
                priceButton);
        }
    }
}
