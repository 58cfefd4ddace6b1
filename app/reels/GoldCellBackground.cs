/*
 * Paints two gold decorations in layers, where the order of the calls decides what covers what.
 * Both draw a blurred glow and finish with an outline, and both limit part of the painting with a
 * clip that must be undone before that outline. The winning cell clips its rays to the inside of
 * its box, while the reel frame clips its glow to the outside.
 */
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The bright gold background of a winning cell.</summary>
public sealed record GoldCellBackground(float CornerRadius = 14) : Drawing
{
    private const int RayCount = 12;
    private const float GlowBlur = 8;

    public override float Margin => 3 * GlowBlur;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new SKRect(0, 0, width, height).Inset(4);
        canvas.DrawGlow(box, CornerRadius, Palette.Gold2.Fade(0.8f), GlowBlur);
        canvas.FillRoundRect(box, CornerRadius, "#FFF6C8 #FFD25A");
        int saved = canvas.Save();
        using SKRoundRect clipArea = new(box, CornerRadius);
        // Keeps the rays, which are longer than the box, inside its rounded corners.
        canvas.ClipRoundRect(clipArea, antialias: true);
        canvas.Translate(box.MidX, box.MidY);
        using SKPaint rayPaint = new() { IsAntialias = true, Color = SKColors.White.Fade(0.5f) };
        using SKPathBuilder wedge = new();
        wedge.MoveTo(0, 0);
        // Each ray is about 10 degrees wide (2 * atan 0.09), so a gap of about 20 degrees remains
        // between rays 30 degrees apart.
        wedge.LineTo(-width * 0.09f, -width);
        wedge.LineTo(width * 0.09f, -width);
        wedge.Close();
        using SKPath ray = wedge.Detach();
        for (int i = 0; i < RayCount; i++)
        {
            canvas.DrawPath(ray, rayPaint);
            // The rotations add up around the box centre, which the translation has made the
            // origin.
            canvas.RotateDegrees(360f / RayCount);
        }

        // Also undoes the translation and rotations, because the outline uses the untransformed
        // box.
        canvas.RestoreToCount(saved);
        canvas.StrokeRoundRect(box.Inset(2), CornerRadius - 2, Palette.Gold3, 4);
    }
}

/// <summary>A glowing frame around the next reel while a big win is still possible.</summary>
internal sealed record ReelHighlight(float CornerRadius) : Drawing
{
    private const float GlowBlur = 8;

    public override float Margin => 3 * GlowBlur;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        int saved = canvas.Save();
        using SKRoundRect windowArea = new(box, CornerRadius);
        // Excludes the window itself, so the glow does not cover the symbols.
        canvas.ClipRoundRect(windowArea, SKClipOperation.Difference, antialias: true);
        canvas.DrawGlow(box.Inset(-4), CornerRadius + 4, Palette.Gold2, GlowBlur);
        canvas.RestoreToCount(saved);
        // Drawn after the clip is removed, which would otherwise cut off the inner half of the
        // line.
        canvas.StrokeRoundRect(box, CornerRadius, Palette.GoldFace, 5);
    }
}
