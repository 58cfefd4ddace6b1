/*
 * Draws three concentric arcs to the right and left of a fixed centre, (550, 238), without using
 * box. It keeps no state between draws, so only alpha changes the picture.
 */
using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>Curved lines on both sides of the bowl that suggest movement while it is shaken.</summary>
internal sealed class SpeedLines : Component
{
    private static readonly (float Radius, float ArcDegrees, float Width)[] strokes = [(188, 50, 6.5f), (205, 36, 5), (221, 22, 4)];
    private static readonly SKColor edgeColour = SKColor.Parse("#2A1233");

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        foreach ((float radius, float arcDegrees, float width) in strokes)
        {
            SKRect bounds = new(550 - radius, 238 - radius, 550 + radius, 238 + radius);
            // Skia measures angles from the right, so 0 centres the arc there and 180 on the left;
            // a 50-degree arc on the left runs from 155 to 205.
            foreach (float centreDegrees in (ReadOnlySpan<float>)[0, 180])
            {
                Paint paint = painter.NewPaint;
                paint.Style = SKPaintStyle.Stroke;
                paint.StrokeCap = SKStrokeCap.Round;
                // The dark stroke must come first: the narrower gold one covers its middle and
                // leaves a 2.5 edge on both sides.
                paint.StrokeWidth = width + 5;
                paint.Color = edgeColour.Fade(alpha);
                painter.Canvas.DrawArc(bounds, centreDegrees - arcDegrees / 2, arcDegrees, paint);
                paint.StrokeWidth = width;
                paint.Color = (radius < 200 ? Palette.Gold2 : Palette.Gold1).Fade(alpha);
                painter.Canvas.DrawArc(bounds, centreDegrees - arcDegrees / 2, arcDegrees, paint);
            }
        }
    }
}
