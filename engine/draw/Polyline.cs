using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>A line through any number of points, in the node's own box (top left corner, y down).</summary>
public sealed class Polyline : Component
{
    private readonly List<Vector2> points = [];
    private SKPath? path;
    private float builtFraction;

    public SKColor Colour { get; set; } = SKColors.White;
    public float Thickness { get; set; } = 4;

    /// <summary>A second, wider stroke behind the line.</summary>
    public SKColor? EdgeColour { get; set; }
    public float EdgeThickness { get; set; } = 3;

    /// <summary>With pointed corners and plain ends.</summary>
    public bool HasSharpCorners { get; set; }

    /// <summary>How much of it is drawn, from 0 to 1: lines can grow.</summary>
    public float VisibleFraction { get; set; } = 1;

    public void Show(params ReadOnlySpan<Vector2> newPoints)
    {
        points.Clear();
        points.AddRange(newPoints);
        path?.Dispose();
        path = null;
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (points.Count < 2 || VisibleFraction <= 0)
        {
            return;
        }

        if (path == null || builtFraction != VisibleFraction)
        {
            path?.Dispose();
            path = BuildPath(builtFraction = VisibleFraction);
        }

        Paint paint = painter.Paint;
        paint.Style = SKPaintStyle.Stroke;
        (paint.StrokeCap, paint.StrokeJoin) = HasSharpCorners ? (SKStrokeCap.Butt, SKStrokeJoin.Miter) : (SKStrokeCap.Round, SKStrokeJoin.Round);
        if (EdgeColour is { } edge)
        {
            paint.StrokeWidth = Thickness + 2 * EdgeThickness;
            paint.Color = edge.WithAlpha((byte)(edge.Alpha * alpha));
            painter.Canvas.DrawPath(path, paint);
        }

        paint.StrokeWidth = Thickness;
        paint.Color = Colour.WithAlpha((byte)(Colour.Alpha * alpha));
        painter.Canvas.DrawPath(path, paint);
    }

    private SKPath BuildPath(float fraction)
    {
        float length = 0;
        for (int i = 1; i < points.Count; i++)
        {
            length += Vector2.Distance(points[i - 1], points[i]);
        }

        using SKPathBuilder made = new();
        made.MoveTo(points[0].X, points[0].Y);
        float left = length * fraction;
        for (int i = 1; i < points.Count && left > 0; i++)
        {
            float step = Vector2.Distance(points[i - 1], points[i]);
            Vector2 to = step <= left ? points[i] : Vector2.Lerp(points[i - 1], points[i], left / step);
            made.LineTo(to.X, to.Y);
            left -= step;
        }

        return made.Detach();
    }

    protected override void OnDestroyed() => path?.Dispose();
}
