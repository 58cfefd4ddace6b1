/*
 * Draws one selectable chip as a ring, a picture and a label below them. Make builds the nodes and
 * ties them to a Toggle, which holds the checked state and reports changes to the caller. The look
 * stores no state of its own and only restyles its nodes when the control or the toggle changes.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A chip that can be chosen for the next bets: a gold ring lies round the chosen one.</summary>
internal sealed class ChipChoice : ControlLook, IToggleLook
{
    private static readonly TextStyle normalStyle = new(16, FontWeight.SemiBold, Palette.SoftBlue), selectedStyle = new(16, FontWeight.ExtraBold, Palette.Gold2);

    private Node selectionRing = null!, chip = null!;
    private Label valueLabel = null!;

    /// <summary>
    /// The units only choose the picture and are not kept, so Value must be set to the finished
    /// amount in Gold.
    /// </summary>
    public static Node Make(string name, float x, float y, int units, Action<bool> onChanged)
    {
        ChipChoice look = new();
        return new(name, AroundPointInParent(x, y, 31), look, new Toggle { Changed = onChanged }, new FocusRingOverlay(31),
            Ui.Surface("ring", AroundPointInParent(31, 31, 35), new Surface(SKColors.Transparent, 99) { Line = Palette.Gold2, LineWidth = 4, Glow = (Palette.Gold2.Fade(0.5f), 6) }).Faded(0).AssignTo(out look.selectionRing),
            Ui.Picture("chip", AroundPointInParent(31, 31, 37), "xocdia/chip-" + units).AssignTo(out look.chip),
            Ui.Text("sum", TextPosition.Centre(31, 85, 106).InParent, "", normalStyle).AssignTo(out look.valueLabel));
    }

    /// <summary>Its worth at this table, in Gold; 0 while that is not known.</summary>
    public long Value { set => valueLabel.Text = value == 0 ? "" : AppUtil.FormatThousands(value); }

    public void OnCheckedChanged(bool isChecked, bool immediately)
    {
        // The ring is in the tree from the start with alpha 0, so selecting only has to fade it.
        selectionRing.FadeTo(isChecked ? 1 : 0, 0.1);
        valueLabel.Style = isChecked ? selectedStyle : normalStyle;
    }

    /// <summary>
    /// Only the picture is zoomed, so the ring and the label keep their size.
    /// </summary>
    protected override void OnStateChanged(ControlState state, bool immediately) =>
        chip.ZoomTo(state switch { ControlState.Hover => 1.06f, ControlState.Pressed => 0.95f, _ => 1 }, 0.1);
}
