using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>A line through any number of points. The points are relative to the top left corner of the node, with y pointing down.</summary>
public sealed class Polyline : Component
{
    private readonly List<Vector2> points = [];
    private SKPath? path;
    private float pathFraction;

    public SKColor Colour { get; set; } = SKColors.White;
    public float Thickness { get; set; } = 4;

    /// <summary>The colour of a wider line behind this one, which is visible as an edge. Without a colour there is no edge.</summary>
    public SKColor? EdgeColour { get; set; }
    public float EdgeThickness { get; set; } = 3;

    /// <summary>Whether corners are pointed and the ends are straight, instead of both being round.</summary>
    public bool HasSharpCorners { get; set; }

    /// <summary>How much of the line is drawn, from 0 to 1. Animate this to let the line grow.</summary>
    public float VisibleFraction { get; set; } = 1;

    public void SetPoints(params ReadOnlySpan<Vector2> newPoints)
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

        if (path == null || pathFraction != VisibleFraction)
        {
            path?.Dispose();
            pathFraction = VisibleFraction;
            path = BuildPath(pathFraction);
        }

        Paint paint = painter.NewPaint;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeCap = HasSharpCorners ? SKStrokeCap.Butt : SKStrokeCap.Round;
        paint.StrokeJoin = HasSharpCorners ? SKStrokeJoin.Miter : SKStrokeJoin.Round;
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

        using SKPathBuilder builder = new();
        builder.MoveTo(points[0].X, points[0].Y);
        float remainingLength = length * fraction;
        for (int i = 1; i < points.Count && remainingLength > 0; i++)
        {
            float segmentLength = Vector2.Distance(points[i - 1], points[i]);
            Vector2 segmentEnd = segmentLength <= remainingLength
                ? points[i]
                : Vector2.Lerp(points[i - 1], points[i], remainingLength / segmentLength);
            builder.LineTo(segmentEnd.X, segmentEnd.Y);
            remainingLength -= segmentLength;
        }

        return builder.Detach();
    }

    protected override void OnDestroyed() => path?.Dispose();
}
