using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Rectangles as the window shows them: y downward, and empty where nothing is left.</summary>
internal static class Rects
{
    // In rounding.
    private const float Lost = 0.001f;

    /// <summary>Round a box that is moved, turned or scaled.</summary>
    public static SKRect Place(SKRect box, in Matrix3x2 by)
    {
        Vector2 middle = Vector2.Transform(new(box.MidX, box.MidY), by);
        float width = (Math.Abs(by.M11) * box.Width + Math.Abs(by.M21) * box.Height) / 2;
        float height = (Math.Abs(by.M12) * box.Width + Math.Abs(by.M22) * box.Height) / 2;
        return new(middle.X - width, middle.Y - height, middle.X + width, middle.Y + height);
    }

    public static SKRect Overlap(SKRect a, SKRect b)
    {
        SKRect both = new(Math.Max(a.Left, b.Left), Math.Max(a.Top, b.Top), Math.Min(a.Right, b.Right), Math.Min(a.Bottom, b.Bottom));
        return both.Width > 0 && both.Height > 0 ? both : SKRect.Empty;
    }

    public static SKRect Union(SKRect a, SKRect b) => a.IsEmpty ? b : b.IsEmpty ? a : SKRect.Union(a, b);

    /// <summary>All pixels that it touches.</summary>
    public static SKRectI Touched(SKRect area) => area.IsEmpty ? SKRectI.Empty : SKRectI.Ceiling(area, outwards: true);

    /// <summary>All pixels that it covers whole.</summary>
    public static SKRectI Covered(SKRect area)
    {
        SKRectI whole = new((int)MathF.Ceiling(area.Left - Lost), (int)MathF.Ceiling(area.Top - Lost), (int)MathF.Floor(area.Right + Lost), (int)MathF.Floor(area.Bottom + Lost));
        return whole is { Width: > 0, Height: > 0 } ? whole : SKRectI.Empty;
    }

    public static long Size(SKRectI area) => (long)area.Width * area.Height;
}
