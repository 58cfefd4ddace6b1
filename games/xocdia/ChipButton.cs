using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>One of the chips that the player can select for the next bets. The selected chip has a gold ring.</summary>
internal sealed class ChipButton(int units) : ControlLook, IToggleLook
{
    private static readonly TextStyle normalStyle = new(16, FontWeight.SemiBold, Palette.SoftBlue);
    private static readonly TextStyle selectedStyle = new(16, FontWeight.ExtraBold, Palette.Gold2);

    private Node selectionRing = null!, chip = null!;
    private Label valueLabel = null!;
    private Toggle toggle = null!;

    public Node MakeNode(string name, float x, float y)
    {
        Surface ring = new(SKColors.Transparent, 99) { Line = Palette.Gold2, LineWidth = 4, Glow = (Palette.Gold2.Fade(0.5f), 6) };
        return new(name, AroundPointInParent(x, y, 31), this, new Toggle().AssignTo(out toggle), new FocusRingOverlay(31),
            Ui.Surface("ring", AroundPointInParent(31, 31, 35), ring).WithAlpha(0).AssignTo(out selectionRing),
            Ui.Picture("chip", AroundPointInParent(31, 31, 37), "xocdia/chip-" + units).AssignTo(out chip),
            Ui.Text("sum", TextPosition.Centre(31, 85, 106).InParent, "", normalStyle).AssignTo(out valueLabel));
    }

    /// <summary>Value of the chip, as a multiple of the table's bet.</summary>
    public int Units => units;

    public bool IsSelected => toggle.Checked;

    public void Select() => toggle.Checked = true;

    /// <param name="tableBet">The table's bet in Gold; 0 while it is unknown.</param>
    public void ShowValue(long tableBet) => valueLabel.Text = tableBet == 0 ? "" : AppUtil.FormatThousands(units * tableBet);

    public void OnCheckedChanged(bool isChecked, bool immediately)
    {
        selectionRing.FadeTo(isChecked ? 1 : 0, 0.1);
        valueLabel.Style = isChecked ? selectedStyle : normalStyle;
    }

    protected override void OnStateChanged(ControlState state, bool immediately) =>
        chip.ZoomTo(state switch { ControlState.Hover => 1.06f, ControlState.Pressed => 0.95f, _ => 1 }, 0.1);
}
