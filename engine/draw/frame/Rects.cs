using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Calculations with rectangles in pixels, with y pointing down. An empty result is always SKRect.Empty.</summary>
internal static class Rects
{
    private const float RoundingTolerance = 0.001f;

    /// <summary>Returns the bounds of a box that is moved, rotated or scaled.</summary>
    public static SKRect TransformBounds(SKRect box, in Matrix3x2 matrix)
    {
        Vector2 centre = Vector2.Transform(new(box.MidX, box.MidY), matrix);
        float halfWidth = (Math.Abs(matrix.M11) * box.Width + Math.Abs(matrix.M21) * box.Height) / 2;
        float halfHeight = (Math.Abs(matrix.M12) * box.Width + Math.Abs(matrix.M22) * box.Height) / 2;
        return new(centre.X - halfWidth, centre.Y - halfHeight, centre.X + halfWidth, centre.Y + halfHeight);
    }

    public static SKRect Overlap(SKRect a, SKRect b)
    {
        SKRect overlap = new(Math.Max(a.Left, b.Left), Math.Max(a.Top, b.Top), Math.Min(a.Right, b.Right), Math.Min(a.Bottom, b.Bottom));
        return overlap.Width > 0 && overlap.Height > 0 ? overlap : SKRect.Empty;
    }

    public static SKRect Union(SKRect a, SKRect b)
    {
        if (a.IsEmpty)
        {
            return b;
        }

        return b.IsEmpty ? a : SKRect.Union(a, b);
    }

    /// <summary>Returns all pixels that an area touches.</summary>
    public static SKRectI RoundOutwards(SKRect area) => area.IsEmpty ? SKRectI.Empty : SKRectI.Ceiling(area, outwards: true);

    /// <summary>Returns the pixels that an area covers completely.</summary>
    public static SKRectI RoundInwards(SKRect area)
    {
        SKRectI wholePixels = new(
            (int)MathF.Ceiling(area.Left - RoundingTolerance),
            (int)MathF.Ceiling(area.Top - RoundingTolerance),
            (int)MathF.Floor(area.Right + RoundingTolerance),
            (int)MathF.Floor(area.Bottom + RoundingTolerance));
        return wholePixels is { Width: > 0, Height: > 0 } ? wholePixels : SKRectI.Empty;
    }

    public static long CountPixels(SKRectI area) => (long)area.Width * area.Height;
}
