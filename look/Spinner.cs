/*
 * Draws a faint full ring with a bright 100-degree arc on top. The arc's angle is computed from
 * the clock at each draw, so there is no tween to start or stop.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>An arc that runs around a ring while the player has to wait for an unknown time.</summary>
public sealed class Spinner : Component
{
    private const float Margin = 5.5f;

    protected override void Draw(Painter painter, SKRect box, float alpha) =>
        DrawAt(painter, box.MidX, box.MidY, Math.Min(box.Width, box.Height) / 2 - Margin, alpha, Host.Now);

    internal static void DrawAt(Painter painter, float x, float y, float radius, float alpha, double now)
    {
        Paint paint = painter.NewPaint;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = Math.Max(3, radius * 0.22f);
        paint.Color = SKColors.White.Fade(0.16f * alpha);
        painter.Canvas.DrawCircle(x, y, radius, paint);
        paint.StrokeCap = SKStrokeCap.Round;
        paint.Color = Palette.Gold2.Fade(alpha);
        // With now = 2, the start angle is 600 % 360 = 240 degrees. The remainder is taken as a
        // double, before the cast, so a large clock value keeps its precision.
        painter.Canvas.DrawArc(new(x - radius, y - radius, x + radius, y + radius), (float)(now * 300 % 360), 100, paint);
    }
}
