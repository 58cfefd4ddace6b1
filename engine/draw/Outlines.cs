using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What is not empty of a picture, roughly. Without a graphics card each pixel of a turned picture costs many times that
/// of an upright one, the empty ones as well.
/// </summary>
internal static class Outlines
{
    // A small picture is drawn as quickly as its outline is followed.
    private const int Cell = 16, LeastPixels = 1 << 14;

    // Pixels are mixed with their neighbours, also beyond the edge.
    private const int Around = 2;

    /// <summary>In pixels of the picture; none where it would save little.</summary>
    public static SKPath? Of(SKImage image)
    {
        if (image.Width * image.Height < LeastPixels)
        {
            return null;
        }

        using SKPixmap? pixels = image.PeekPixels();
        if (pixels == null)
        {
            return null;
        }

        int columns = (image.Width + Cell - 1) / Cell, rows = (image.Height + Cell - 1) / Cell;
        List<SKRectI> full = [];
        for (int i = 0; i < columns * rows; i++)
        {
            SKRectI cell = SKRectI.Create(i % columns * Cell, i / columns * Cell, Cell, Cell);
            if (Holds(pixels, cell))
            {
                full.Add(SKRectI.Inflate(cell, Around, Around));
            }
        }

        if (full.Count == 0 || full.Count * 4 > columns * rows * 3)
        {
            return null;
        }

        using SKRegion region = new();
        region.SetRects([.. full]);
        return region.GetBoundaryPath();
    }

    private static bool Holds(SKPixmap pixels, SKRectI cell)
    {
        ReadOnlySpan<uint> all = pixels.GetPixelSpan<uint>();
        int width = Math.Min(Cell, pixels.Width - cell.Left), bottom = Math.Min(cell.Bottom, pixels.Height);
        for (int y = cell.Top; y < bottom; y++)
        {
            if (all.Slice(y * pixels.Width + cell.Left, width).ContainsAnyExcept(0u))
            {
                return true;
            }
        }

        return false;
    }
}
