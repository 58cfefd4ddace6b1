using SkiaSharp;

namespace Korval.Look;

/// <summary>Light that is gone at the edge. The faint blue one lies behind a picture, so that it stands out from the dark.</summary>
public sealed record SoftLight(SKColor Colour) : Drawing
{
    private static readonly SoftLight faintBlue = new(SKColor.Parse("#5A6F86E8"));

    public static Node On(float x, float y, float radius) => Ui.Surface("light", Box.AroundPointOnCanvas(x, y, radius), faintBlue);
    public static Node In(float x, float y, float radius) => Ui.Surface("light", Box.AroundPointInParent(x, y, radius), faintBlue);

    public override bool HasNoSharpEdges => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools) => PaintGradient(canvas, width, [Colour, Colour.WithAlpha(0)], [0, 1]);

    public static void PaintGradient(SKCanvas canvas, float width, SKColor[] colours, float[] stops)
    {
        using SKShader shader = SKShader.CreateRadialGradient(new(width / 2, width / 2), width / 2, colours, stops, SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = shader };
        canvas.DrawRect(0, 0, width, width, paint);
    }

    /// <summary>Draws a light of any size, however the node is turned, from a picture half as large.</summary>
    public static void DrawLight(Painter painter, Drawing light, ref Raster? raster, float x, float y, float radius, float alpha)
    {
        const float Step = 256; // lights of nearly the same size share one
        float stored = Step * MathF.Ceiling(radius / Step);
        raster = painter.Pictures.Get(raster, light, stored, stored, 1);
        painter.Canvas.ResetRotation(x, y);
        painter.Draw(raster, new(x - radius, y - radius, x + radius, y + radius), alpha);
    }
}
