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
    private Node machine = null!, ornaments = null!, scrim = null!, shutterPanel = null!;
    private int machineSiblingIndex;

    private LineSelectionShutter(SlotGame game) => this.game = game;

    /// <summary>Creates the panel. The caller adds it to the machine.</summary>
    /// <param name="ornaments">The ornaments are hidden while the panel is open, because they would cover the panel.</param>
    /// <param name="scrim">The dark layer behind the machine. It is a sibling of the machine's node.</param>
    public static Node MakeNode(SlotGame game, SlotDesign design, Node machine, Node ornaments, Node scrim)
    {
        LineSelectionShutter shutter = new(game) { machine = machine, ornaments = ornaments, scrim = scrim };
        game.LineChoice = new(shutter.Open, shutter.Close, "machine/lines/all");
        LineChooser chooser = new(game.Stake, PayLines.CellsByLine) { AppliesChangesImmediately = !design.MustPlayerSaveLines };
        scrim.Get<InputBlocker>().Clicked = shutter.Close;
        return new Node("lines", FillParent, shutter, new Pane(),
            new Node("window", OnCanvas(359, 179, 988, Height), new ClipMask(16), new InputBlocker(),
                Ui.Surface("blind", InParent(0, 0, 988, Height), design.LineSelectionBackground, chooser).With(
                    chooser.MakeTiles(new(InParent(9, 27, 186, 98), new(196, 108), TilesPerRow: 5)
                    {
                        NumberPosition = Centre(32, 56),
                        NumberFontSize = 24,
                        DiagramPosition = new(60.5f, 13.5f),
                        CellLayout = (19, 24),
                        GetLineColour = design.LineColours.GetLighterColour,
                        LineThickness = 7,
                        LineOutline = (SKColor.Parse("#0C1238"), 2),
                    })).With(
                    MakePresetButton("all", "Tất cả", 9, LineChooser.IncludesAll),
                    MakePresetButton("odd", "Lẻ", 107, LineChooser.IsOdd),
                    MakePresetButton("even", "Chẵn", 205, LineChooser.IsEven),
                    MakePresetButton("none", "Bỏ hết", 303, LineChooser.IncludesNone),
                    chooser.MakeTotalArea(InParent(401, 463, 382, 64)),
                    Ui.Group("ends", FillParent).With(MakeCloseButtons())).AssignTo(out shutter.shutterPanel)),
            Ui.Surface("plaque", OnCanvas(708, 126, 290, 64), new TitlePlaque(),
                new Node("title", FillParent, new Label("Chọn dòng", TextStyles.WindowTitle)))).Hidden();

        Node[] MakeCloseButtons()
        {
            if (!design.MustPlayerSaveLines)
            {
                return [Ui.Button("done", InParent(793, 463, 186, 60), "Xong", clicked: shutter.Close, shortcut: Key.Escape)];
            }

            return
            [
                Ui.Button("cancel", InParent(793, 463, 88, 60), "Hủy", ButtonColour.Blue, shutter.Close, fontSize: 20, shortcut: Key.Escape),
                Ui.Button("save", InParent(891, 463, 88, 60), "Lưu", clicked: Save, fontSize: 20),
            ];
        }

        void Save()
        {
            game.Stake.SelectLines(chooser.SelectedLines);
            shutter.Close();
        }

        Node MakePresetButton(string name, string text, float x, Func<int, bool> includesLine) =>
            Ui.Button(name, InParent(x, 463, 88, 60), text, ButtonColour.Blue, () => chooser.SelectLines(includesLine), fontSize: 18);
    }

    public void Open()
    {
        if (Node.Active)
        {
            return;
        }

        machineSiblingIndex = machine.SiblingIndex;
        scrim.Active = true;
        scrim.BringToFront();
        machine.BringToFront();
        scrim.AnimateTransparency(0, AnimationSeconds.FadeScrim);
        Node.Active = true;
        ornaments.Active = false;
        shutterPanel.DrawOffset = new(0, Height);
        shutterPanel.AnimateDrawOffset(default, SlideSeconds);
    }

    public void Close()
    {
        if (game.Stake.Lines.Count == 0)
        {
            game.ShowToast("Chọn ít nhất một dòng", ToastKind.Hint);
        }

        scrim.AnimateTransparency(1, AnimationSeconds.FadeScrim);
        shutterPanel.AnimateDrawOffset(new(0, Height), SlideSeconds).Then(() => Node.Active = false);
    }

    protected override void OnDisable()
    {
        scrim.Active = false;
        ornaments.Active = true;
        machine.SiblingIndex = machineSiblingIndex;
    }
}
