using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Rectangles as the window shows them: y downward, and empty where nothing is left.</summary>
internal static class Rects
{
    // In rounding.
    private const float RoundingTolerance = 0.001f;

    /// <summary>Round a box that is moved, turned or scaled.</summary>
    public static SKRect TransformBounds(SKRect box, in Matrix3x2 matrix)
    {
        Vector2 middle = Vector2.Transform(new(box.MidX, box.MidY), matrix);
        float width = (Math.Abs(matrix.M11) * box.Width + Math.Abs(matrix.M21) * box.Height) / 2;
        float height = (Math.Abs(matrix.M12) * box.Width + Math.Abs(matrix.M22) * box.Height) / 2;
        return new(middle.X - width, middle.Y - height, middle.X + width, middle.Y + height);
    }

    public static SKRect Overlap(SKRect a, SKRect b)
    {
        SKRect both = new(Math.Max(a.Left, b.Left), Math.Max(a.Top, b.Top), Math.Min(a.Right, b.Right), Math.Min(a.Bottom, b.Bottom));
        return both.Width > 0 && both.Height > 0 ? both : SKRect.Empty;
    }

    public static SKRect Union(SKRect a, SKRect b) => a.IsEmpty ? b : b.IsEmpty ? a : SKRect.Union(a, b);

    /// <summary>All pixels that it touches.</summary>
    public static SKRectI RoundOutwards(SKRect area) => area.IsEmpty ? SKRectI.Empty : SKRectI.Ceiling(area, outwards: true);

    /// <summary>All pixels that it covers whole.</summary>
    public static SKRectI RoundInwards(SKRect area)
    {
        SKRectI whole = new((int)MathF.Ceiling(area.Left - RoundingTolerance), (int)MathF.Ceiling(area.Top - RoundingTolerance), (int)MathF.Floor(area.Right + RoundingTolerance), (int)MathF.Floor(area.Bottom + RoundingTolerance));
        return whole is { Width: > 0, Height: > 0 } ? whole : SKRectI.Empty;
    }

    public static long CountPixels(SKRectI area) => (long)area.Width * area.Height;
}
