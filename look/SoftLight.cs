using SkiaSharp;

namespace Korval.Look;

/// <summary>A faint light behind a picture, so that it stands out from the dark.</summary>
public sealed record SoftLight : Drawing
{
    public static Node On(float x, float y, float radius) => Ui.Surface("light", Box.OnDisc(x, y, radius), new SoftLight());
    public static Node In(float x, float y, float radius) => Ui.Surface("light", Box.InDisc(x, y, radius), new SoftLight());

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKColor light = SKColor.Parse("#6F86E8");
        using SKShader shader = SKShader.CreateRadialGradient(new(width / 2, height / 2), width / 2, [light.WithAlpha(90), light.WithAlpha(0)], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { IsAntialias = true, Shader = shader };
        canvas.DrawRect(0, 0, width, height, paint);
    }
}
