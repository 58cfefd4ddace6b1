using SkiaSharp;

namespace Korval.Reels;

/// <summary>A disc of light that fades towards its edge.</summary>
/// <param name="CoreFraction">The part of the radius, from 0 to 1, in which the light hardly fades.</param>
public sealed record LightDisc(SKColor Colour, float CoreFraction = 0) : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKColor[] colours = [Colour, Colour.Fade(0.75f), Colour.Fade(0)];
        using SKShader shader = SKShader.CreateRadialGradient(
            new(width / 2, height / 2), width / 2, colours, [0, CoreFraction, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { IsAntialias = true, Shader = shader };
        canvas.DrawCircle(width / 2, height / 2, width / 2, paint);
    }
}
