/*
 * Turns the control's state into a target for one number, hoverProgress, which SetHoverProgress
 * stores and applies to the child node "picture". Draw scales the glow by the same number, so both
 * move together.
 */
using SkiaSharp;

namespace Korval.Lobby;

/// <summary>Draws an entry of the bottom bar. The entry's picture rises while the pointer is over the entry.</summary>
internal sealed class BottomBarEntryLook : ControlLook
{
    private const float HoverOffsetY = 3;
    private float hoverProgress;

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        // Pressing shifts the picture the opposite way from hovering: -0.4 * 3 gives -1.2 instead
        // of 3.
        float targetProgress = state switch
        {
            ControlState.Hover => 1,
            ControlState.Pressed => -0.4f,
            _ => 0,
        };
        if (immediately)
        {
            Node.StopTweens("rise");
            SetHoverProgress(targetProgress);
        }
        else
        {
            // Starts from the present progress, so a change of state halfway through causes no
            // jump.
            Node.Animate("rise", () => hoverProgress, targetProgress, 0.12, SetHoverProgress);
        }
    }

    private void SetHoverProgress(float value)
    {
        hoverProgress = value;
        Node.Find("picture")!.DrawOffset = new(0, value * HoverOffsetY);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (hoverProgress > 0)
        {
            Paint paint = painter.NewPaint;
            paint.Color = SKColors.White.Fade(0.05f * hoverProgress * alpha);
            painter.Canvas.DrawRoundRect(box.Inset(8), 16, 16, paint);
        }

        FocusRing.Draw(painter, Node.Get<Control>(), box.Inset(13), 11, alpha);
    }
}
