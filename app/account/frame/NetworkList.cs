using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Frame;

/// <summary>A network of mobile phones.</summary>
internal record Network(string Code, string Name)
{
    /// <summary>One of its prepaid cards.</summary>
    public string Picture => Code switch
    {
        "VTT" => "shop/phone-card-orange",
        "VNP" => "shop/phone-card-blue",
        "VMS" => "shop/phone-card-red",
        _ => "shop/text-message",
    };
}

/// <summary>The networks at the left of a page, one of which is chosen.</summary>
internal sealed class NetworkList : Component
{
    private static readonly Surface resting = new(Palette.Well, 18) { Line = "#3A4C94 #26356F", Sunken = true };
    private static readonly Surface chosen = new(Palette.Chosen, 18) { Line = Palette.Gold2, LineWidth = 3, Shadow = (5, 5, 0.42f) };

    private RowList<Network> rows = null!;
    private IReadOnlyList<Network> networks = [];

    /// <summary>Told of another network than the one before.</summary>
    public required Action<Network> Changed { get; init; }
    public Network? Chosen { get; private set; }

    public static Node Make(NetworkList list) => Ui.Rows("networks", On(167, 216, 278, 648), 16, Row, out list.rows).With(list);

    private static Node Row() => Ui.Pressable("network", In(6, 0, 258, 108), null, new PressLook { Light = 0.05f, Radius = 18, PressedScale = 0.98f },
        new Skin(resting),
        Ui.Picture("picture", InDisc(72, 55, 56), ""),
        Ui.Text("name", Left(140, 65, 108).Inside, "", new TextStyle(31, Weight.ExtraBold, Palette.Soft).Outlined(5, Palette.Navy)),
        Ui.Surface("check", InDisc(232, 24, 13), new Surface(Palette.GoldFace, 13),
            Ui.Icon("check", In(5, 5, 16, 16), Palette.Brown)));

    protected override void OnCreated()
    {
        rows.Node.Get<Row>().Padding = 6;
        rows.Node.Get<Row>().Across = 0.5f;
    }

    /// <summary>Shows the networks of an answer and chooses the first.</summary>
    public void Show(IReadOnlyList<Network> read)
    {
        networks = [.. read.DistinctBy(static network => network.Code)];
        Chosen = null;
        Fill();
        if (networks.Count > 0)
        {
            Choose(networks[0]);
        }
    }

    private void Choose(Network network)
    {
        if (network != Chosen)
        {
            Chosen = network;
            Fill();
            Changed(network);
        }
    }

    private void Fill() => rows.Show(networks, static network => network.Code, (row, network) =>
    {
        bool isChosen = network == Chosen;
        row.Get<Skin>().Drawing = isChosen ? chosen : resting;
        row.Get<Picture>("picture").Name = network.Picture;
        row.Find("picture")!.Alpha = isChosen ? 1 : 0.75f;
        Label name = row.Get<Label>("name");
        (name.Text, name.Colour) = (network.Name, isChosen ? SKColors.White : Palette.Soft);
        row.Find("check")!.Active = isChosen;
        row.Get<Button>().Clicked = () => Choose(network);
    });
}
