using SkiaSharp;

namespace Korval.Look;

/// <summary>Rays of light from the middle of the node to its edge, which turn slowly.</summary>
public sealed class Rays(SKColor colour, int count = 16) : Component
{
    private SKPath? path;
    private SKShader? shader;
    private float radius;

    /// <summary>Seconds for one turn; 0 lets them stand.</summary>
    public double Turn { get; init; } = 20;

    public SKColor Colour
    {
        get => colour;
        set
        {
            if (colour != value)
            {
                colour = value;
                OnDestroyed();
            }
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (path == null || radius != box.Width / 2)
        {
            Make(box.Width / 2);
        }

        Paint paint = painter.Paint;
        paint.Shader = shader;
        paint.Color = SKColors.White.Fade(alpha);
        painter.Canvas.Translate(box.MidX, box.MidY);
        painter.Canvas.RotateDegrees(Turn > 0 ? (float)(Host.Now / Turn * 360 % 360) : 0);
        painter.Canvas.DrawPath(path!, paint);
    }

    private void Make(float reach)
    {
        OnDestroyed();
        radius = reach;
        shader = SKShader.CreateRadialGradient(new(0, 0), reach, [colour, colour.WithAlpha(0)], SKShaderTileMode.Clamp);
        using SKPathBuilder wedges = new();
        for (int i = 0; i < count; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / count);
            (float nextSin, float nextCos) = MathF.SinCos((i + 0.5f) * MathF.Tau / count);
            wedges.MoveTo(0, 0);
            wedges.LineTo(reach * sin, reach * cos);
            wedges.LineTo(reach * nextSin, reach * nextCos);
            wedges.Close();
        }

        path = wedges.Detach();
    }

    protected override void OnDestroyed()
    {
        path?.Dispose();
        shader?.Dispose();
        (path, shader) = (null, null);
    }
}
