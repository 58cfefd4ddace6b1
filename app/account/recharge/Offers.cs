/*
 * Draws a row of Gold offers and reports which one is pressed. Make builds the node and must come
 * first, because Show and the fill step use the nodes it stores. Show takes a new list, and
 * assigning Chosen repaints the tiles. A press only calls Pressed; the owner has to set Chosen for
 * the highlight to move.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Recharge;

/// <summary>An amount of Gold and its price.</summary>
/// <param name="Amount">The Gold as a number, for the size of its picture.</param>
internal record Offer(string Gold, string Price, long Amount);

/// <summary>Offers as tiles side by side; more than fit scroll sideways.</summary>
internal sealed class Offers : Component
{
    private static readonly Surface resting = new("#33429C #1C2566", 20) { Line = "#7F93E0 #3A4C94", Shadow = (5, 5, 0.42f) };
    private static readonly Surface chosenTile = new("#4A60C8 #2C3C94", 20) { Line = Palette.Gold2, LineWidth = 3, Shadow = (5, 5, 0.42f), Glow = (Palette.Gold2.WithAlpha(70), 10) };
    private const int Pictures = 6;

    private const float Gap = 16, Height = 310;
    private float width;
    private Node nothing = null!;
    private RowList<Offer> tiles = null!;
    private IReadOnlyList<Offer> offers = [];

    public required Action<Offer> Pressed { get; init; }

    /// <summary>Stands out from the others.</summary>
    public Offer? Chosen
    {
        get;
        set
        {
            // There is no check for an equal value, so even null after null refills the tiles.
            // Show depends on this.
            field = value;
            Fill();
        }
    }

    /// <param name="name">Of the whole list.</param>
    /// <param name="box">Six tiles of 204 or four of 244, 16 apart.</param>
    /// <param name="width">Of one tile.</param>
    public static Node Make(string name, Box box, float width, Offers offers)
    {
        (offers.width, offers.tiles) = (width, new(() => Tile(width)));
        Node content = new("content") { Pivot = new(0, 1), Box = In(0, 8, 0, 286) }; // grows to the right
        content.Add(new Row { Gap = Gap, Across = 0, Fit = true }, offers.tiles);
        // The box starts 8 higher and the content 8 lower, so tiles stand at the requested Y with
        // room above them inside the clip. The height passed in is ignored.
        return new Node(name, (box with { Y = box.Y - 8, Height = Height }), new Clip(), new ScrollView { Sideways = true, Bar = Ui.ScrollBar, BarInset = 0 }, content,
            Ui.Group("nothing", All, Ui.Empty(box.Width, Height, "Hiện chưa có gói nạp nào.", "menu/recharge")).Hidden().As(out offers.nothing)).With(offers);
    }

    private static Node Tile(float width) => Ui.Pressable("offer", In(0, 0, width, 286), null, new PressLook { Rise = 3, Radius = 20 },
        new Skin(resting),
        Ui.Picture("picture", InDisc(width / 2, 84, 70), "shop/coins-1"),
        Ui.Text("gold", Mid(width / 2, 192, width - 20).Inside, "", Texts.Money),
        Ui.Button("price", In(16, 216, width - 32, 50), " ", ButtonColour.Blue).PastTab());

    public void Show(IReadOnlyList<Offer> read)
    {
        offers = read;
        nothing.Active = read.Count == 0;
        Node.Get<ScrollView>().Offset = 0;
        // With a list 1304 wide, three tiles of 204 give (1320 - 660) / 2 = 330 on the left; six
        // give 0.
        tiles.Node.Get<Row>().Padding = Math.Max(0, (Node.Width + Gap - read.Count * (width + Gap)) / 2); // few stand in the middle
        Chosen = null;
    }

    private void Fill()
    {
        List<Offer> bySize = [.. offers.OrderBy(static offer => offer.Amount)];
        int place = 0;
        tiles.Show(offers, _ => place++, (tile, offer) =>
        {
            tile.Get<Skin>().Drawing = offer == Chosen ? chosenTile : resting;
            // Maps the rank by Amount to pictures 1 to 6 with integer division. Three offers get
            // 1, 2, 3; of eleven, the second smallest gets 1 + 5 / 10 = 1 and the largest 6.
            tile.Get<Picture>("picture").Name = $"shop/coins-{1 + bySize.IndexOf(offer) * (Pictures - 1) / Math.Max(Pictures - 1, offers.Count - 1)}";
            tile.Get<Label>("gold").Text = offer.Gold;
            tile.Get<Label>("price/label").Text = offer.Price;
            tile.Get<Button>().Clicked = tile.Get<Button>("price").Clicked = () => Pressed(offer);
        });
    }
}
