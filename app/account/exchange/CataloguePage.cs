/*
 * Shows the phone cards on offer as tiles beside a list of networks, and orders one for Gold.
 * RequestTabData reads networks and cards from one reply, and SelectTelco fills the tiles for the
 * chosen network. A click on a tile leads through ConfirmExchange to SendExchange. The field
 * catalogue keeps the cards between replies, so choosing another network redraws the tiles without
 * a new request.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Exchange;

/// <summary>A phone card that can be had for Gold, of every network at the same price.</summary>
internal sealed record CatalogueItem(int FaceValue, int GoldPrice);

internal sealed class CataloguePage : TabPage
{
    private const float Top = 236, Bottom = 848;

    private static readonly Surface plate = new("#33429C #1C2566", 20) { Line = "#7F93E0 #3A4C94", Shadow = (5, 5, 0.42f) };

    private NetworkList networks = null!;
    private RowList<CatalogueItem> items = null!;
    private IReadOnlyList<CatalogueItem> catalogue = [];

    public static Node Make()
    {
        CataloguePage page = new();
        Node list = Ui.Rows("rewards", On(475, Top, 1036, Bottom - Top), 0, Item, out page.items, Ui.Empty(1036, Bottom - Top, "Hiện chưa có thẻ nào để đổi.", "menu/exchange"));
        // The row layout is switched off so that the grid added next places the tiles alone. Four
        // columns fill the width exactly: 6 + 3 × 260 + 244 + 6 = 1036.
        page.items.Node.Get<Row>().Enabled = false;
        page.items.Node.Add(new Grid { Columns = 4, Cell = new(244, 286), Step = new(260, 302), Padding = 6, Fit = true });
        return Ui.Group("CARD", All,
            NetworkList.Make(page.networks = new() { Changed = _ => page.SelectTelco() }),
            FrameLook.Content(tabs: true),
            list,
            page).Hidden();
    }

    private static Node Item() => Ui.Pressable("reward", In(0, 0, 244, 286), null, new PressLook { Rise = 3, Radius = 20 },
        new Skin(plate),
        Ui.Picture("picture", InDisc(122, 88, 80), "shop/phone-card-blue"),
        Ui.Text("face value", Mid(122, 200, 220).Inside, "", new(27, Weight.ExtraBold, SKColors.White)),
        new Node("price", In(16, 220, 212, 48), new Button(), new ButtonLook(ButtonColour.Blue),
            new Node("content", All, new Row { Gap = 8, Align = 0.5f },
                Ui.Coin(In(0, 0, 27, 27)),
                Ui.Text("label", Left(0, 0, 150).Inside, "", Texts.SeatMoney.Outlined(4, Palette.Navy)))).PastTab());

    public override void RequestTabData() => Load(new("CASH_OUT.GET_DATA"), reply =>
    {
        // The reply is read in sequence, so the networks must be read before the cards.
        List<Network> read = reply.ReadList(static row => new Network(row.ReadAsciiString(), row.ReadString()));
        List<CatalogueItem> cards = reply.ReadList(static row => new CatalogueItem(row.ReadInt(), row.ReadInt()));
        // DistinctBy keeps the first card of each face value: of (50000, 60000) and (50000,
        // 65000), the one for 60000 stays. The field is set before networks.Show because the
        // Changed handler draws from it.
        catalogue = [.. cards.Where(_ => read.Count > 0).DistinctBy(static item => item.FaceValue)]; // without a network nothing can be asked for
        items.Node.Above<ScrollView>()!.Offset = 0;
        networks.Show(read);
        if (read.Count == 0)
        {
            // With no network the catalogue is empty, and this call clears the tiles of an earlier
            // reply.
            SelectTelco();
        }
    });

    private void SelectTelco() => items.Show(catalogue, static item => item, (tile, item) =>
    {
        // Chosen cannot be missing for a tile that is drawn after a reply without networks, since
        // the catalogue is then empty and this code does not run.
        tile.Get<Picture>("picture").Name = networks.Chosen!.Picture;
        tile.Get<Label>("face value").Text = $"{AppUtil.FormatThousands(item.FaceValue)} Đ";
        tile.Get<Label>("price/label").Text = $"{AppUtil.FormatThousands(item.GoldPrice)} Gold";
        tile.Get<Button>().Clicked = tile.Get<Button>("price").Clicked = () => ConfirmExchange(item, tile.Get<Button>("price"));
        tile.Shake(0.04f, 0.25, scale: true);
    });

    private void ConfirmExchange(CatalogueItem item, Button price)
    {
        // The network is captured at the click, so the question and the order name the same one
        // even if the choice changes before the player confirms.
        if (networks.Chosen is { } network)
        {
            Host.Get<AppUtil>().ShowConfirm(
                $"Bạn có chắc chắn muốn dùng {AppUtil.FormatGrouped(item.GoldPrice, plainBelowTen: false)} Gold đổi thẻ {network.Name}\nmệnh giá {item.FaceValue.ToString(CultureInfo.InvariantCulture)}Đ?",
                () => SendExchange(network, item, price),
                below: Bottom);
        }
    }

    private void SendExchange(Network network, CatalogueItem item, Button price)
    {
        // The player may confirm after leaving the page; nothing is sent then. The request holds
        // the network code and the face value but not the price.
        if (IsOn)
        {
            Host.Get<Orders>().Send(
                new OutgoingRequest("CASH_OUT.EXCHANGE_ITEM").WriteAsciiString(network.Code).WriteInt(item.FaceValue),
                static reply => reply.ReadString(),
                price);
        }
    }
}
