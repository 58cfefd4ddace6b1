using SkiaSharp;

namespace Korval.Engine;

/// <summary>Describes how a shape is drawn. A new paint fills shapes with white.</summary>
public struct Paint()
{
    public SKColor Color { get; set; } = SKColors.White;
    public SKPaintStyle Style { get; set; }
    public float StrokeWidth { get; set; }
    public SKStrokeCap StrokeCap { get; set; }
    public SKStrokeJoin StrokeJoin { get; set; }

    /// <summary>Create a new shader only if the colours change, because each new object causes a redraw.</summary>
    public SKShader? Shader { get; set; }
    public SKColorFilter? ColorFilter { get; set; }

    /// <summary>How far a stroke can reach beyond its shape.</summary>
    internal readonly float StrokeMargin => Style == SKPaintStyle.Fill ? 0 : StrokeWidth * (StrokeJoin == SKStrokeJoin.Miter ? 2 : 0.75f);

    internal readonly void AddTo(ref Fingerprint fingerprint)
    {
        fingerprint.Add((uint)Color);
        fingerprint.Add(((int)Style << 8) | ((int)StrokeCap << 4) | (int)StrokeJoin);
        fingerprint.Add(StrokeWidth);
        fingerprint.Add(Shader);
        fingerprint.Add(ColorFilter);
    }

    internal readonly void CopyTo(SKPaint paint)
    {
        paint.Reset();
        paint.IsAntialias = true;
        paint.Color = Color;
        if (Style != SKPaintStyle.Fill)
        {
            paint.Style = Style;
            paint.StrokeWidth = StrokeWidth;
            paint.StrokeCap = StrokeCap;
            paint.StrokeJoin = StrokeJoin;
        }

        if (Shader != null)
        {
            paint.Shader = Shader;
        }

        if (ColorFilter != null)
        {
            paint.ColorFilter = ColorFilter;
        }
    }
}
