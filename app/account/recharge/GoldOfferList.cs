using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Recharge;

/// <summary>An amount of Gold and its price.</summary>
/// <param name="GoldAmount">The Gold as a number, which decides how many coins the offer's picture shows.</param>
internal record GoldOffer(string GoldText, string PriceText, long GoldAmount);

/// <summary>A row of offers. If they do not all fit, the row scrolls sideways.</summary>
internal sealed class GoldOfferList : Component
{
    private static readonly Surface normalSurface = new("#33429C #1C2566", 20) { Line = "#7F93E0 #3A4C94", Shadow = (5, 5, 0.42f) };
    private static readonly Surface selectedSurface = new("#4A60C8 #2C3C94", 20)
    {
        Line = Palette.Gold2,
        LineWidth = 3,
        Shadow = (5, 5, 0.42f),
        Glow = (Palette.Gold2.WithAlpha(70), 10),
    };

    private const int PictureCount = 6;

    private const float TileGap = 16, TileHeight = 286;

    /// <summary>The space around the offers in which the glow of the selected one is visible.</summary>
    private const float GlowMargin = 22;

    private float tileWidth;
    private ScrollView scrollView = null!;
    private Node emptyMessage = null!;
    private RowList<GoldOffer> tiles = null!;
    private IReadOnlyList<GoldOffer> offers = [];

    public required Action<GoldOffer> OfferClicked { get; init; }

    /// <summary>The offer that is highlighted.</summary>
    public GoldOffer? Selected
    {
        get;
        set
        {
            field = value;
            RefreshTiles();
        }
    }

    /// <param name="name">The name of the list's node.</param>
    /// <param name="box">The area of the list. The offers are at its top; the message that there are none is in its centre.</param>
    /// <param name="tileWidth">The width of one offer.</param>
    public static Node MakeNode(string name, Box box, float tileWidth, GoldOfferList list)
    {
        list.tileWidth = tileWidth;
        list.tiles = new(() => MakeTile(tileWidth));
        Node content = new("content") { Pivot = new(0, 1), Box = InParent(0, GlowMargin, 0, TileHeight) }; // the row grows to the right
        content.Add(new StackLayout { Gap = TileGap, CrossAlign = 0, AutoSize = true }, list.tiles);
        list.scrollView = new() { IsHorizontal = true, Bar = Ui.ScrollBar, BarOverhang = 0, BarEndMargin = GlowMargin };
        Box scrollBox = InParent(-GlowMargin, -GlowMargin, box.Width + 2 * GlowMargin, TileHeight + 2 * GlowMargin);
        return Ui.Group(name, box with { Height = TileHeight },
            new Node("tiles", scrollBox, new ClipMask(), list.scrollView, content),
            Ui.EmptyListMessage(box.Width, box.Height, "Hiện chưa có gói nạp nào.", "menu/recharge")
                .Hidden().AssignTo(out list.emptyMessage))
            .With(list);
    }

    private static Node MakeTile(float width) => Ui.Pressable(
        "offer", InParent(0, 0, width, TileHeight), null, new PressableLook { HoverRise = 3, Radius = 20 },
        new DrawingView(normalSurface),
        Ui.Picture("picture", AroundPointInParent(width / 2, 84, 70), "shop/coins-1"),
        Ui.Text("gold", Centre(width / 2, 192, width - 20).InParent, "", TextStyles.Money),
        Ui.Button("price", InParent(16, 216, width - 32, 50), " ", ButtonColour.Blue).WithoutTabStop());

    public void Show(IReadOnlyList<GoldOffer> newOffers)
    {
        offers = newOffers;
        emptyMessage.Active = newOffers.Count == 0;
        scrollView.Offset = 0;

        // Centres the offers if they do not fill the row.
        float freeWidth = Node.Width + TileGap - newOffers.Count * (tileWidth + TileGap);
        tiles.Node.Get<StackLayout>().Padding = GlowMargin + Math.Max(0, freeWidth / 2);
        Selected = null;
    }

    private void RefreshTiles()
    {
        List<GoldOffer> offersByAmount = [.. offers.OrderBy(static offer => offer.GoldAmount)];
        tiles.Show(offers, static (_, index) => index, (tile, offer, _) =>
        {
            tile.Get<DrawingView>().Drawing = offer == Selected ? selectedSurface : normalSurface;
            int pictureNumber = 1 + offersByAmount.IndexOf(offer) * (PictureCount - 1) / Math.Max(PictureCount - 1, offers.Count - 1);
            tile.Get<Picture>("picture").Name = $"shop/coins-{pictureNumber}";
            tile.Get<Label>("gold").Text = offer.GoldText;
            tile.Get<Label>("price/label").Text = offer.PriceText;
            tile.Get<Button>().Clicked = tile.Get<Button>("price").Clicked = () => OfferClicked(offer);
        });
    }
}
