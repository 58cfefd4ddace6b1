/*
 * Strokes a gold ring round a control's box when a look or an overlay calls it, but only while the
 * control is focused and its host's input reports the focus as visible, so callers may pass null.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>Draws the ring round the control that has the keyboard focus.</summary>
public static class FocusRing
{
    public static void Draw(
        Painter painter, Control? control, SKRect box, float radius, float alpha, float edgeHeight = 0, bool hasDarkOutline = false)
    {
        if (control is { IsFocused: true } && control.Host.Input.IsFocusVisible)
        {
            Paint paint = painter.NewPaint;
            paint.Style = SKPaintStyle.Stroke;
            // The gold line is 3 wide, so a gap of 5.5 - 1.5 = 4 remains between box and ring.
            SKRect ringBox = box.Inset(-5.5f);
            ringBox.Bottom += edgeHeight;
            if (hasDarkOutline)
            {
                // Drawn first and wider, so that 3 units of dark show on each side of the gold
                // line.
                paint.StrokeWidth = 9;
                paint.Color = Palette.Ink.Fade(alpha);
                painter.Canvas.DrawRoundRect(ringBox, radius + 5.5f, radius + 5.5f, paint);
            }

            paint.StrokeWidth = 3;
            paint.Color = Palette.Gold2.Fade(alpha);
            painter.Canvas.DrawRoundRect(ringBox, radius + 5.5f, radius + 5.5f, paint);
        }
    }
}
