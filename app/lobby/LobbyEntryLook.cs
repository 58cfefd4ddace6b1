/*
 * Turns the state of a bottom bar entry into one number, hoverAmount, which OnStateChanged sets at
 * once or lets a tween approach; it shifts the picture and sets the strength of the white glow
 * that Draw paints.
 */
using SkiaSharp;

namespace Korval.Lobby;

/// <summary>Draws an entry of the bottom bar. Its picture rises when the pointer is over it.</summary>
internal sealed class LobbyEntryLook : ControlLook
{
    private const float HoverOffsetY = 3;
    private float hoverAmount;

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        // Pressed is negative: the picture moves 1.2 units (0.4 × 3) against the hover direction,
        // and Draw leaves out the glow.
        float targetAmount = state == ControlState.Hover ? 1 : state == ControlState.Pressed ? -0.4f : 0;
        if (immediately)
        {
            // A tween still running would overwrite the amount set here.
            Node.StopTweens("rise");
            SetHoverAmount(targetAmount);
        }
        else
        {
            Node.Animate("rise", () => hoverAmount, targetAmount, 0.12, SetHoverAmount);
        }
    }

    private void SetHoverAmount(float value)
    {
        hoverAmount = value;
        Node.Find("picture")!.DrawOffset = new(0, value * HoverOffsetY);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (hoverAmount > 0)
        {
            Paint paint = painter.Paint;
            paint.Color = SKColors.White.Fade(0.05f * hoverAmount * alpha);
            painter.Canvas.DrawRoundRect(box.Inset(8), 16, 16, paint);
        }

        FocusRing.Draw(painter, Node.Get<Control>(), box.Inset(13), 11, alpha);
    }
}
