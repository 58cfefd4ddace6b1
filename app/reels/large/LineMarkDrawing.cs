/*
 * Paints a mark in layers: a glow if a colour is set for it, then shadow, fill and rim.
 */
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The disc behind the number of a line.</summary>
internal sealed record LineMarkDrawing(string Fill, SKColor RimColour, float RimWidth = 2.5f) : Drawing
{
    public SKColor? GlowColour { get; init; }

    public override float Margin => 30;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        if (GlowColour is { } light)
        {
            canvas.DrawGlow(box.Inset(-3), width, light, 8);
        }

        canvas.DrawShadow(box, width, 3, 2.5f, 0.4f);
        canvas.FillRoundRect(box, width / 2, Fill);
        // A stroke is centred on its path, so an inset of half its width, 1.25 for 2.5, keeps the
        // rim inside the box.
        canvas.StrokeRoundRect(box.Inset(RimWidth / 2), width / 2, RimColour, RimWidth);
    }
}
