/*
 * Draws a round button and animates its response to the control state. MakeNode puts the Button on
 * the outer node and the drawing with its label on an inner "face" node. OnStateChanged then swaps
 * the drawing and moves or zooms only that inner node, so the outer node keeps its place and size.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>The large round button on the control bar. It spins the reels, or drops a ball in a bonus game.</summary>
public sealed class SpinButton : ControlLook
{
    private const float PressDepth = 5;
    private static readonly SKColor disabledTextColour = SKColor.Parse("#A0A8CC");
    private readonly DrawingView face = new(new SpinButtonFace(LooksDisabled: false));
    private Label label = null!;

    private SpinButton() { }

    public static Node MakeNode(string name, Box box, string text, Action clicked)
    {
        SpinButton spinButton = new();
        TextStyle textStyle = new TextStyle(36, FontWeight.ExtraBold, Palette.GoldText).WithOutline(7, Palette.Red4);
        return new(name, box, new Button { Clicked = clicked, ClickSound = "" }, spinButton, new FocusRingOverlay(box.Width / 2),
            new Node("face", FillParent, spinButton.face,
                new Node("word", FillParent, new Label(text, textStyle) { MaxWidth = box.Width - 40 }.AssignTo(out spinButton.label))));
    }

    /// <summary>
    /// Disabled and Waiting look alike. Leaving Pressed or Hover returns the offset to 0 and the
    /// zoom to 1, and an immediate change does so with a duration of 0.
    /// </summary>
    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        bool isDisabled = state is ControlState.Disabled or ControlState.Waiting;
        face.Drawing = new SpinButtonFace(isDisabled);
        label.DisabledColour = isDisabled ? disabledTextColour : null;
        face.Node.AnimateDrawOffset(new(0, state == ControlState.Pressed ? -PressDepth : 0), immediately ? 0 : AnimationSeconds.ButtonDown);
        face.Node.ZoomTo(state == ControlState.Hover ? 1.03f : 1, immediately ? 0 : AnimationSeconds.ButtonUp);
    }
}
