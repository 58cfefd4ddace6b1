using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>The large round button that stands out of the strip: it turns reels, or drops a ball.</summary>
public sealed class SpinButton : ControlLook
{
    private const float Depth = 5;
    private static readonly SKColor pale = SKColor.Parse("#A0A8CC");
    private readonly Skin face = new(new SpinFace(Off: false));
    private Label word = null!;

    private SpinButton() { }

    public static Node Make(string name, Box disc, string text, Action clicked)
    {
        SpinButton look = new();
        return new(name, disc, new Button { Clicked = clicked, Sound = "" }, look, new FocusMark(disc.Width / 2),
            new Node("face", All, look.face,
                new Node("word", All, new Label(text, new TextStyle(36, Weight.ExtraBold, Palette.GoldText).Outlined(7, Palette.Red4)) { Maximum = disc.Width - 40 }.Out(out look.word))));
    }

    protected override void OnState(ControlState state, bool atOnce)
    {
        bool off = state is ControlState.Disabled or ControlState.Waiting;
        face.Drawing = new SpinFace(off);
        word.Muted = off ? pale : null;
        face.Node.LiftTo(new(0, state == ControlState.Pressed ? -Depth : 0), atOnce ? 0 : Motion.ButtonDown);
        face.Node.ZoomTo(state == ControlState.Hover ? 1.03f : 1, atOnce ? 0 : Motion.ButtonUp);
    }
}
