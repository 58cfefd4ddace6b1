/*
 * Paints a line's mark from back to front, so that the filled disc covers the inner part of its
 * glow and shadow and the ring lies on top.
 */
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The disc of a line's mark.</summary>
internal sealed record MarkFace(string Fill, SKColor Line, float LineWidth = 2.5f) : Drawing
{
    public SKColor? Light { get; init; }

    public override float Margin => 30;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        if (Light is { } light)
        {
            canvas.Glow(box.Inset(-3), width, light, 8);
        }

        canvas.Shadow(box, width, 3, 2.5f, 0.4f);
        canvas.Round(box, width / 2, Fill);
        // Insetting by half the width, 1.25 for 2.5, keeps the stroke inside the box.
        canvas.RoundLine(box.Inset(LineWidth / 2), width / 2, Line, LineWidth);
    }
}
