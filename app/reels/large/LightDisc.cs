using SkiaSharp;

namespace Korval.Reels;

/// <summary>Light that fades towards the edge.</summary>
/// <param name="CoreFraction">How far from the middle it does not fade yet, from 0 to 1.</param>
public sealed record LightDisc(SKColor Colour, float CoreFraction = 0) : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        using SKShader shader = SKShader.CreateRadialGradient(new(width / 2, height / 2), width / 2, [Colour, Colour.Fade(0.75f), Colour.Fade(0)], [0, CoreFraction, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { IsAntialias = true, Shader = shader };
        canvas.DrawCircle(width / 2, height / 2, width / 2, paint);
    }
}
