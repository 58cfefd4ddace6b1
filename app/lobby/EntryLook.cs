/*
 * Keeps one number, over, which OnState sends towards the target of the control's state. Lift
 * stores it and shifts the child node "picture"; Draw fades the highlight with it.
 */
using SkiaSharp;

namespace Korval.Lobby;

/// <summary>An entry of the lower strip: its picture rises under the mouse.</summary>
internal sealed class EntryLook : ControlLook
{
    private const float Rise = 3;
    private float over;

    protected override void OnState(ControlState state, bool atOnce)
    {
        float wanted = state == ControlState.Hover ? 1 : state == ControlState.Pressed ? -0.4f : 0;
        if (atOnce)
        {
            // A tween still running would call Lift again and undo the jump.
            Node.StopTweens("rise");
            Lift(wanted);
        }
        else
        {
            Node.Animate("rise", () => over, wanted, 0.12, Lift);
        }
    }

    private void Lift(float value)
    {
        over = value;
        Node.Find("picture")!.Lift = new(0, value * Rise);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        // Negative while pressed, so the highlight is gone once the picture sinks below its
        // resting place.
        if (over > 0)
        {
            Paint paint = painter.Paint;
            paint.Color = SKColors.White.Fade(0.05f * over * alpha);
            painter.Canvas.DrawRoundRect(box.Inset(8), 16, 16, paint);
        }

        FocusRing.Draw(painter, Node.Get<Control>(), box.Inset(13), 11, alpha);
    }
}
