using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Roughly describes which parts of a picture are empty and which are opaque. The empty parts of a rotated picture are not
/// drawn, because without a graphics card even empty pixels take time. Nodes behind an opaque part are not drawn either.
/// </summary>
internal sealed class Silhouette : IDisposable
{
    // A picture is examined in square cells. Pictures with fewer than MinPixels have no silhouette, because it would save no time.
    private const int CellSize = 16, MinPixels = 1 << 14;

    // Scaling mixes neighbouring pixels, so a cell can colour a few pixels around it.
    private const int CellMargin = 2;

    /// <summary>A path around all visible pixels, in pixels of the picture; null if less than a quarter of the picture is empty.</summary>
    public SKPath? Outline { get; private init; }

    /// <summary>
    /// The distance from the centre beyond which all pixels are empty. For a rotated disc, this excludes the corners of the picture.
    /// </summary>
    public float Radius { get; private init; }

    /// <summary>A rectangle that hides everything behind it, in pixels of the picture.</summary>
    public SKRectI OpaqueArea { get; private init; }

    public static Silhouette? FromImage(SKImage image)
    {
        if (image.Width * image.Height < MinPixels)
        {
            return null;
        }

        using SKPixmap? pixels = image.PeekPixels();
        if (pixels == null)
        {
            return null;
        }

        int columns = (image.Width + CellSize - 1) / CellSize;
        int rows = (image.Height + CellSize - 1) / CellSize;
        List<SKRectI> visibleCells = [];
        bool[] opaqueCells = new bool[columns * rows];
        float maxDistance = 0;
        for (int i = 0; i < opaqueCells.Length; i++)
        {
            SKRectI cell = SKRectI.Create(i % columns * CellSize, i / columns * CellSize, CellSize, CellSize);
            (bool hasVisiblePixels, opaqueCells[i]) = ReadCell(pixels, cell);
            if (hasVisiblePixels)
            {
                visibleCells.Add(SKRectI.Inflate(cell, CellMargin, CellMargin));
                maxDistance = Math.Max(maxDistance, GetMaxDistanceFromCentre(visibleCells[^1], image));
            }
        }

        SKRectI opaqueRectangle = FindLargestRectangle(opaqueCells, columns);
        return new()
        {
            Outline = visibleCells.Count > 0 && visibleCells.Count * 4 <= opaqueCells.Length * 3 ? CreateOutline(visibleCells) : null,
            Radius = maxDistance,
            OpaqueArea = new(
                opaqueRectangle.Left * CellSize,
                opaqueRectangle.Top * CellSize,
                Math.Min(opaqueRectangle.Right * CellSize, image.Width),
                Math.Min(opaqueRectangle.Bottom * CellSize, image.Height)),
        };
    }

    private static (bool HasVisiblePixels, bool IsOpaque) ReadCell(SKPixmap pixels, SKRectI cell)
    {
        const uint MinOpaqueValue = 0xFF000000; // the highest byte is the alpha value
        ReadOnlySpan<uint> allPixels = pixels.GetPixelSpan<uint>();
        int width = Math.Min(CellSize, pixels.Width - cell.Left);
        int bottom = Math.Min(cell.Bottom, pixels.Height);
        bool hasVisiblePixels = false, isOpaque = true;
        for (int y = cell.Top; y < bottom && (isOpaque || !hasVisiblePixels); y++)
        {
            ReadOnlySpan<uint> row = allPixels.Slice(y * pixels.Width + cell.Left, width);
            hasVisiblePixels = hasVisiblePixels || row.ContainsAnyExcept(0u);
            isOpaque = isOpaque && !row.ContainsAnyInRange(0u, MinOpaqueValue - 1);
        }

        return (hasVisiblePixels, isOpaque);
    }

    private static float GetMaxDistanceFromCentre(SKRectI cell, SKImage image)
    {
        float x = Math.Max(image.Width / 2f - cell.Left, cell.Right - image.Width / 2f);
        float y = Math.Max(image.Height / 2f - cell.Top, cell.Bottom - image.Height / 2f);
        return MathF.Sqrt(x * x + y * y);
    }

    private static SKPath CreateOutline(List<SKRectI> cells)
    {
        using SKRegion region = new();
        region.SetRects([.. cells]);
        return region.GetBoundaryPath();
    }

    /// <summary>Returns the largest rectangle of opaque cells, measured in cells.</summary>
    private static SKRectI FindLargestRectangle(bool[] opaqueCells, int columns)
    {
        SKRectI best = default;
        int[] heights = new int[columns]; // for each column, the number of consecutive opaque cells that end in the current row
        for (int i = 0; i < opaqueCells.Length; i++)
        {
            (int row, int column) = Math.DivRem(i, columns);
            heights[column] = opaqueCells[i] ? heights[column] + 1 : 0;
            for (int left = column, height = heights[column]; left >= 0 && heights[left] > 0; left--)
            {
                height = Math.Min(height, heights[left]);
                if ((column + 1 - left) * height > best.Width * best.Height)
                {
                    best = new(left, row + 1 - height, column + 1, row + 1);
                }
            }
        }

        return best;
    }

    public void Dispose() => Outline?.Dispose();
}
