/*
 * Keeps a column of phone networks with one of them chosen, and tells its owner when the choice
 * changes. Make stores the row list in the component before attaching it, and OnCreated and Show
 * depend on that. Data enters through Show, which chooses the first network by itself; later
 * choices come from the click handlers that RefreshRows puts on the rows. Both paths end in
 * Select, which updates Selected and the rows before the owner is called.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Frame;

/// <summary>A network of mobile phones.</summary>
internal record MobileNetwork(string Code, string Name)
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
    private static readonly Surface normalSurface = new(Palette.SunkenArea, 18) { Line = "#3A4C94 #26356F", IsSunken = true };
    private static readonly Surface selectedSurface = new(Palette.Selected, 18) { Line = Palette.Gold2, LineWidth = 3, Shadow = (5, 5, 0.42f) };

    private RowList<MobileNetwork> rows = null!;
    private IReadOnlyList<MobileNetwork> networks = [];

    /// <summary>Told of another network than the one before.</summary>
    public required Action<MobileNetwork> SelectionChanged { get; init; }
    public MobileNetwork? Selected { get; private set; }

    public static Node Make(NetworkList list) => Ui.Rows("networks", On(167, 216, 278, 648), 16, Row, out list.rows).With(list);

    private static Node Row() => Ui.Pressable("network", InParent(6, 0, 258, 108), null, new PressLook { Light = 0.05f, Radius = 18, PressedScale = 0.98f },
        new DrawingView(normalSurface),
        Ui.Picture("picture", AroundPointInParent(72, 55, 56), ""),
        Ui.Text("name", Left(140, 65, 108).InParent, "", new TextStyle(31, FontWeight.ExtraBold, Palette.SoftBlue).WithOutline(5, Palette.Navy)),
        Ui.Surface("check", AroundPointInParent(232, 24, 13), new Surface(Palette.GoldFace, 13),
            Ui.Icon("check", InParent(5, 5, 16, 16), Palette.Brown)));

    protected override void OnCreated()
    {
        rows.Node.Get<StackLayout>().Padding = 6;
        rows.Node.Get<StackLayout>().CrossAlign = 0.5f;
    }

    /// <summary>Shows the networks of an answer and chooses the first.</summary>
    public void Show(IReadOnlyList<MobileNetwork> newNetworks)
    {
        // Of several networks with the same code the first is kept, since RefreshRows uses the
        // code as the row key.
        networks = [.. newNetworks.DistinctBy(static network => network.Code)];
        // Clearing the choice makes Select report the first network even if it was also chosen
        // before. If the list is empty, the choice stays null and SelectionChanged is not called.
        Selected = null;
        RefreshRows();
        if (networks.Count > 0)
        {
            Select(networks[0]);
        }
    }

    private void Select(MobileNetwork network)
    {
        if (network != Selected)
        {
            Selected = network;
            RefreshRows();
            SelectionChanged(network);
        }
    }

    private void RefreshRows() => rows.Show(networks, static network => network.Code, (row, network) =>
    {
        // Compares code and name, as records do; while nothing is chosen, this is false for each
        // row.
        bool isChosen = network == Selected;
        row.Get<DrawingView>().Drawing = isChosen ? selectedSurface : normalSurface;
        row.Get<Picture>("picture").Name = network.Picture;
        row.Find("picture")!.Alpha = isChosen ? 1 : 0.75f;
        Label name = row.Get<Label>("name");
        (name.Text, name.Colour) = (network.Name, isChosen ? SKColors.White : Palette.SoftBlue);
        row.Find("check")!.Active = isChosen;
        // Assigned at each refresh, so that a press selects the network the row shows now.
        row.Get<Button>().Clicked = () => Select(network);
    });
}
