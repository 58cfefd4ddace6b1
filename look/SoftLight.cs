using SkiaSharp;

namespace Korval.Look;

/// <summary>A round light that fades towards its edge.</summary>
public sealed record SoftLight(SKColor Colour) : Drawing
{
    private static readonly SoftLight faintBlue = new(SKColor.Parse("#5A6F86E8"));

    /// <summary>Creates a faint blue light. Behind a picture, it makes the picture stand out from a dark background.</summary>
    public static Node CreateOnCanvas(float x, float y, float radius) =>
        Ui.Surface("light", Box.AroundPointOnCanvas(x, y, radius), faintBlue);

    public static Node CreateInParent(float x, float y, float radius) =>
        Ui.Surface("light", Box.AroundPointInParent(x, y, radius), faintBlue);

    public override bool HasOnlySoftEdges => true;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures) =>
        PaintGradient(canvas, width, [Colour, Colour.WithAlpha(0)], [0, 1]);

    public static void PaintGradient(SKCanvas canvas, float width, SKColor[] colours, float[] stops)
    {
        using SKShader shader = SKShader.CreateRadialGradient(new(width / 2, width / 2), width / 2, colours, stops, SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = shader };
        canvas.DrawRect(0, 0, width, width, paint);
    }

    /// <summary>
    /// Draws a light. The light is stored as an image of about half the needed size and enlarged. The rotation of the node is ignored,
    /// because a round light looks the same at every angle, and drawing rotated images is slow without a graphics card.
    /// </summary>
    public static void DrawLight(Painter painter, Drawing light, ref Raster? raster, float x, float y, float radius, float alpha)
    {
        const float SizeStep = 256; // lights of similar size share one image
        float rasterSize = SizeStep * MathF.Ceiling(radius / SizeStep);
        raster = painter.Pictures.Get(raster, light, rasterSize, rasterSize, 1);
        painter.Canvas.ResetRotation(x, y);
        painter.Draw(raster, new(x - radius, y - radius, x + radius, y + radius), alpha);
    }
}
