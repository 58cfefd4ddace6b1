/*
 * Shows mobile networks as a column of pressable rows and reports which one is selected. MakeNode
 * has to run first, because it fills the row list that OnCreated and Show use. Show replaces the
 * networks, clears the selection and selects the first entry, and a press on a row goes through
 * the same Select method. Select redraws the rows before it calls SelectionChanged, so the owner
 * learns of the initial selection and of later presses in the same way.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Frame;

/// <summary>A mobile phone network.</summary>
internal record MobileNetwork(string Code, string Name)
{
    /// <summary>The name of the image that shows one of the network's prepaid cards.</summary>
    public string PictureName => Code switch
    {
        "VTT" => "shop/phone-card-orange",
        "VNP" => "shop/phone-card-blue",
        "VMS" => "shop/phone-card-red",
        _ => "shop/text-message",
    };
}

/// <summary>The list of mobile networks at the left of a page. One of them is selected.</summary>
internal sealed class MobileNetworkList : Component
{
    private static readonly Surface normalSurface = new(Palette.SunkenArea, 18) { Line = "#3A4C94 #26356F", IsSunken = true };
    private static readonly Surface selectedSurface = new(Palette.Selection, 18) { Line = Palette.Gold2, LineWidth = 3, Shadow = (5, 5, 0.42f) };

    private RowList<MobileNetwork> rows = null!;
    private IReadOnlyList<MobileNetwork> networks = [];

    /// <summary>Called when another network has been selected.</summary>
    public required Action<MobileNetwork> SelectionChanged { get; init; }
    public MobileNetwork? Selected { get; private set; }

    public static Node MakeNode(MobileNetworkList list) =>
        Ui.Rows("networks", OnCanvas(167, 216, 278, 648), 16, MakeRow, out list.rows).With(list);

    /// <summary>
    /// Builds a row without a click handler or texts, because the network is known only in
    /// RefreshRows, which finds the parts by the names given here.
    /// </summary>
    private static Node MakeRow() => Ui.Pressable(
        "network", InParent(6, 0, 258, 108), null, new PressableLook { Light = 0.05f, Radius = 18, PressedScale = 0.98f },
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

    /// <summary>Shows new networks and selects the first one.</summary>
    public void Show(IReadOnlyList<MobileNetwork> newNetworks)
    {
        // The code is the key of a row, so each code is kept once: VTT, VNP, VTT gives two rows.
        networks = [.. newNetworks.DistinctBy(static network => network.Code)];
        // Without this reset, Select would ignore a first network equal to the previous selection,
        // and SelectionChanged would not be called.
        Selected = null;
        // With an empty list this is the only refresh, and Selected stays null.
        RefreshRows();
        if (networks.Count > 0)
        {
            Select(networks[0]);
        }
    }

    private void Select(MobileNetwork network)
    {
        // Records compare by value, so pressing the selected row again does nothing.
        if (network != Selected)
        {
            Selected = network;
            RefreshRows();
            SelectionChanged(network);
        }
    }

    private void RefreshRows() => rows.Show(networks, static network => network.Code, (row, network) =>
    {
        bool isSelected = network == Selected;
        row.Get<DrawingView>().Drawing = isSelected ? selectedSurface : normalSurface;
        row.Get<Picture>("picture").Name = network.PictureName;
        row.Find("picture")!.Alpha = isSelected ? 1 : 0.75f;
        Label name = row.Get<Label>("name");
        name.Text = network.Name;
        name.Colour = isSelected ? SKColors.White : Palette.SoftBlue;
        row.Find("check")!.Active = isSelected;
        row.Get<Button>().Clicked = () => Select(network);
    });
}
