/*
 * Paints a radial gradient whose last stop, at half the width from the centre, is fully
 * transparent; clamping keeps everything beyond that transparent, so the corners of the rectangle
 * do not show.
 */
using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The light behind a great win, golden in its middle.</summary>
internal sealed record Glow : Drawing
{
    private static readonly SKColor middle = SKColor.Parse("#FFE9A6"), edge = SKColor.Parse("#B264FF");

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        using SKShader light = SKShader.CreateRadialGradient(new(width / 2, height / 2), width / 2, [middle.Fade(0.75f), edge.Fade(0.45f), edge.Fade(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = light };
        canvas.DrawRect(0, 0, width, height, paint);
    }
}
