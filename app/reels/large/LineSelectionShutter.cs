using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>
/// The panel in which the player selects lines. It slides down like a shutter in front of the reels, and everything except
/// the machine is darkened. The line numbers next to the reels show which lines are selected.
/// </summary>
internal sealed class LineSelectionShutter : Component
{
    private const double SlideSeconds = 0.1;
    private const float Height = 548;

    private readonly SlotGame game;
    private readonly LineChooser chooser;
    private readonly MachineSpotlight spotlight;
    private Node panel = null!;

    private LineSelectionShutter(SlotGame game, LineChooser chooser, MachineSpotlight spotlight)
    {
        this.game = game;
        this.chooser = chooser;
        this.spotlight = spotlight;
    }

    /// <summary>Creates the panel. The caller adds it to the machine.</summary>
    /// <param name="ornaments">The ornaments of the machine. They are hidden while the panel is open, because they would cover it.</param>
    /// <param name="scrim">The dark layer around the machine. It is a sibling of the machine's node.</param>
    public static Node MakeNode(SlotGame game, SlotDesign design, Node machine, Node ornaments, Node scrim, out LineChoice lineChoice)
    {
        LineChooser chooser = new(game.Stake, PayLines.CellsByLine) { AppliesChangesImmediately = !design.MustPlayerSaveLines };
        LineSelectionShutter shutter = new(game, chooser, new(machine, ornaments, scrim));
        Node allLinesButton = shutter.MakePresetButton("all", "Tất cả", 9, LineChooser.IncludesAll);
        lineChoice = new(shutter.Open, shutter.Close, allLinesButton);
        scrim.Get<InputBlocker>().Clicked = shutter.Close;
        shutter.panel = Ui.Surface("blind", InParent(0, 0, 988, Height), design.LineSelectionBackground, chooser)
            .With(chooser.MakeTiles(MakeTileLayout(design.LineColours)))
            .With(
                allLinesButton,
                shutter.MakePresetButton("odd", "Lẻ", 107, LineChooser.IsOdd),
                shutter.MakePresetButton("even", "Chẵn", 205, LineChooser.IsEven),
                shutter.MakePresetButton("none", "Bỏ hết", 303, LineChooser.IncludesNone),
                chooser.MakeTotalArea(InParent(401, 463, 382, 64)),
                Ui.Group("ends", FillParent).With(design.MustPlayerSaveLines ? shutter.MakeSaveButtons() : [shutter.MakeDoneButton()]));
        return new Node("lines", FillParent, shutter, new Pane(),
            new Node("window", OnCanvas(359, 179, 988, Height), new ClipMask(16), new InputBlocker(), shutter.panel),
            Ui.Surface("plaque", OnCanvas(708, 126, 290, 64), new TitlePlaque(),
                new Node("title", FillParent, new Label("Chọn dòng", TextStyles.WindowTitle)))).Hidden();
    }

    private static LineTileLayout MakeTileLayout(LineColours colours) => new(InParent(9, 27, 186, 98), new(196, 108), TilesPerRow: 5)
    {
        NumberPosition = Centre(32, 56),
        NumberFontSize = 24,
        DiagramPosition = new(60.5f, 13.5f),
        CellLayout = (19, 24),
        GetLineColour = colours.GetLighterColour,
        LineThickness = 7,
        LineOutline = (SKColor.Parse("#0C1238"), 2),
    };

    private Node MakePresetButton(string name, string text, float x, Func<int, bool> includesLine) =>
        Ui.Button(name, InParent(x, 463, 88, 60), text, ButtonColour.Blue, () => chooser.SelectLines(includesLine), fontSize: 18);

    private Node MakeDoneButton() => Ui.Button("done", InParent(793, 463, 186, 60), "Xong", clicked: Close, shortcut: Key.Escape);

    private Node[] MakeSaveButtons() =>
    [
        Ui.Button("cancel", InParent(793, 463, 88, 60), "Hủy", ButtonColour.Blue, Close, fontSize: 20, shortcut: Key.Escape),
        Ui.Button("save", InParent(891, 463, 88, 60), "Lưu", clicked: SaveAndClose, fontSize: 20),
    ];

    private void SaveAndClose()
    {
        game.Stake.SelectLines(chooser.SelectedLines);
        Close();
    }

    private void Open()
    {
        if (!Node.Active)
        {
            spotlight.Show();
            Node.Active = true;
            panel.DrawOffset = new(0, Height);
            panel.AnimateDrawOffset(default, SlideSeconds);
        }
    }

    private void Close()
    {
        if (game.Stake.Lines.Count == 0)
        {
            game.ShowToast("Chọn ít nhất một dòng", ToastKind.Hint);
        }

        spotlight.FadeOut();
        panel.AnimateDrawOffset(new(0, Height), SlideSeconds).Then(() => Node.Active = false);
    }

    protected override void OnDisable() => spotlight.Hide();
}
