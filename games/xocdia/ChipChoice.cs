using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A chip that can be chosen for the next bets: a gold ring lies round the chosen one.</summary>
internal sealed class ChipChoice : ControlLook, IToggleLook
{
    private static readonly TextStyle plain = new(16, Weight.SemiBold, Palette.Soft), chosen = new(16, Weight.ExtraBold, Palette.Gold2);

    private Node ring = null!, chip = null!;
    private Label sum = null!;

    public static Node Make(string name, float x, float y, int units, Action<bool> changed)
    {
        ChipChoice look = new();
        return new(name, InDisc(x, y, 31), look, new Toggle { Changed = changed }, new FocusMark(31),
            Ui.Surface("ring", InDisc(31, 31, 35), new Surface(SKColors.Transparent, 99) { Line = Palette.Gold2, LineWidth = 4, Glow = (Palette.Gold2.Fade(0.5f), 6) }).Faded(0).As(out look.ring),
            Ui.Picture("chip", InDisc(31, 31, 37), "xocdia/chip-" + units).As(out look.chip),
            Ui.Text("sum", TextPlace.Mid(31, 85, 106).Inside, "", plain).As(out look.sum));
    }

    /// <summary>Its worth at this table, in Gold; 0 while that is not known.</summary>
    public long Worth { set => sum.Text = value == 0 ? "" : AppUtil.FormatThousands(value); }

    public void OnChecked(bool isChecked, bool atOnce)
    {
        ring.FadeTo(isChecked ? 1 : 0, 0.1);
        sum.Style = isChecked ? chosen : plain;
    }

    protected override void OnState(ControlState state, bool atOnce) =>
        chip.ZoomTo(state switch { ControlState.Hover => 1.06f, ControlState.Pressed => 0.95f, _ => 1 }, 0.1);
}
