using SkiaSharp;

namespace Korval.Look;

/// <summary>
/// A rounded rectangle with a fill and, optionally, an outline, a shadow and a glow. Used as the background of list rows, signs and
/// sunken areas.
/// </summary>
public sealed record Surface(TextFill Fill, float Radius) : Drawing
{
    public TextFill? Line { get; init; }
    public float LineWidth { get; init; } = 2;

    /// <summary>The shadow: its distance below the surface, its blur and its opacity.</summary>
    public (float OffsetY, float Blur, float Opacity) Shadow { get; init; }
    public (SKColor Colour, float Blur) Glow { get; init; }

    /// <summary>Whether the edge is dark at the top and light at the bottom, so that the surface looks sunken.</summary>
    public bool IsSunken { get; init; }

    public override float Margin => Math.Max(Shadow.Opacity > 0 ? Shadow.OffsetY + 3 * Shadow.Blur : 0, Glow.Blur * 3) + 2;

    public override float GetFixedSideWidth(float height) =>
        Math.Min(Radius, height / 2) + 3 * Math.Max(Shadow.Blur, Glow.Blur) + LineWidth + 2;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        float radius = Math.Min(Radius, Math.Min(width, height) / 2);
        if (Shadow.Opacity > 0)
        {
            canvas.DrawShadow(box, radius, Shadow.OffsetY, Shadow.Blur, Shadow.Opacity);
        }

        if (Glow.Blur > 0)
        {
            canvas.DrawGlow(box, radius, Glow.Colour, Glow.Blur);
        }

        canvas.FillRoundRect(box, radius, Fill);
        if (IsSunken)
        {
            canvas.StrokeRoundRect(box.Inset(1), radius - 1, "#B004061A #0004061A@40 #00FFFFFF@70 #50B9C4F2", 2);
        }

        if (Line != null)
        {
            float inset = LineWidth / 2;
            canvas.StrokeRoundRect(box.Inset(inset), radius - inset, Line, LineWidth);
        }
    }
}
