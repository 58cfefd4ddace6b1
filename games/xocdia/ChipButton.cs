using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>One of the chips that the player can select for the next bets. The selected chip has a gold ring.</summary>
internal sealed class ChipButton : ControlLook, IToggleLook
{
    private static readonly TextStyle normalStyle = new(16, FontWeight.SemiBold, Palette.SoftBlue);
    private static readonly TextStyle selectedStyle = new(16, FontWeight.ExtraBold, Palette.Gold2);

    private Node selectionRing = null!, chip = null!;
    private Label valueLabel = null!;

    public static Node MakeNode(string name, float x, float y, int units, Action<bool> onChanged)
    {
        ChipButton button = new();
        Surface ring = new(SKColors.Transparent, 99) { Line = Palette.Gold2, LineWidth = 4, Glow = (Palette.Gold2.Fade(0.5f), 6) };
        return new(name, AroundPointInParent(x, y, 31), button, new Toggle { Changed = onChanged }, new FocusRingOverlay(31),
            Ui.Surface("ring", AroundPointInParent(31, 31, 35), ring).WithAlpha(0).AssignTo(out button.selectionRing),
            Ui.Picture("chip", AroundPointInParent(31, 31, 37), "xocdia/chip-" + units).AssignTo(out button.chip),
            Ui.Text("sum", TextPosition.Centre(31, 85, 106).InParent, "", normalStyle).AssignTo(out button.valueLabel));
    }

    /// <summary>Value of the chip at this table, in Gold; 0 while it is unknown.</summary>
    public long Value { set => valueLabel.Text = value == 0 ? "" : AppUtil.FormatThousands(value); }

    public void OnCheckedChanged(bool isChecked, bool immediately)
    {
        selectionRing.FadeTo(isChecked ? 1 : 0, 0.1);
        valueLabel.Style = isChecked ? selectedStyle : normalStyle;
    }

    protected override void OnStateChanged(ControlState state, bool immediately) =>
        chip.ZoomTo(state switch { ControlState.Hover => 1.06f, ControlState.Pressed => 0.95f, _ => 1 }, 0.1);
}
