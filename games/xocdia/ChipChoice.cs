using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A chip that can be chosen for the next bets: a gold ring lies round the chosen one.</summary>
internal sealed class ChipChoice : ControlLook, IToggleLook
{
    private static readonly TextStyle plain = new(16, Weight.SemiBold, Palette.Soft), chosen = new(16, Weight.ExtraBold, Palette.Gold2);

    public static Node Make(string name, float x, float y, int units, Action<bool> changed) => new(name, InDisc(x, y, 31), new ChipChoice(), new Toggle { Changed = changed },
        Ui.Surface("ring", InDisc(31, 31, 35), new Surface(SKColors.Transparent, 99) { Line = Palette.Gold2, LineWidth = 4, Glow = (Palette.Gold2.Fade(0.5f), 6) }).Faded(0),
        Ui.Picture("chip", InDisc(31, 31, 37), "xocdia/chip-" + units),
        Ui.Text("sum", TextPlace.Mid(31, 85, 106).Inside, "", plain));

    public void OnChecked(bool isChecked, bool atOnce)
    {
        Node.Find("ring")!.FadeTo(isChecked ? 1 : 0, 0.1);
        Node.Get<Label>("sum").Style = isChecked ? chosen : plain;
    }

    protected override void OnState(ControlState state, bool atOnce) =>
        Node.Find("chip")!.ZoomTo(state switch { ControlState.Hover => 1.06f, ControlState.Pressed => 0.95f, _ => 1 }, 0.1);
}
