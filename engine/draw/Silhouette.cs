using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What is empty of a picture and what lets nothing through, roughly. Without a graphics card each pixel of a turned picture
/// costs many times that of an upright one, the empty ones as well; and what lies behind a picture need not be drawn.
/// </summary>
internal sealed class Silhouette : IDisposable
{
    // A small picture is drawn as quickly as its outline is followed.
    private const int CellSize = 16, MinPixels = 1 << 14;

    // Pixels are mixed with their neighbours, also beyond the edge.
    private const int CellMargin = 2;

    /// <summary>Round all that is to be seen, in pixels of the picture; none where it would save little.</summary>
    public SKPath? Outline { get; private init; }

    /// <summary>Nothing is to be seen farther from the middle: for a turned disc, whose corners are empty.</summary>
    public float Radius { get; private init; }

    /// <summary>Nothing shines through here.</summary>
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

        int columns = (image.Width + CellSize - 1) / CellSize, rows = (image.Height + CellSize - 1) / CellSize;
        List<SKRectI> seen = [];
        bool[] opaqueCells = new bool[columns * rows];
        float reach = 0;
        for (int i = 0; i < opaqueCells.Length; i++)
        {
            SKRectI cell = SKRectI.Create(i % columns * CellSize, i / columns * CellSize, CellSize, CellSize);
            (bool any, opaqueCells[i]) = ReadCell(pixels, cell);
            if (any)
            {
                seen.Add(SKRectI.Inflate(cell, CellMargin, CellMargin));
                reach = Math.Max(reach, GetMaxDistanceFromCentre(seen[^1], image));
            }
        }

        SKRectI most = FindLargestRectangle(opaqueCells, columns);
        return new()
        {
            Outline = seen.Count > 0 && seen.Count * 4 <= opaqueCells.Length * 3 ? CreateOutline(seen) : null,
            Radius = reach,
            OpaqueArea = new(most.Left * CellSize, most.Top * CellSize, Math.Min(most.Right * CellSize, image.Width), Math.Min(most.Bottom * CellSize, image.Height)),
        };
    }

    private static (bool HasVisiblePixels, bool IsOpaque) ReadCell(SKPixmap pixels, SKRectI cell)
    {
        const uint LeastSolid = 0xFF000000; // the alpha comes first
        ReadOnlySpan<uint> all = pixels.GetPixelSpan<uint>();
        int width = Math.Min(CellSize, pixels.Width - cell.Left), bottom = Math.Min(cell.Bottom, pixels.Height);
        bool any = false, solid = true;
        for (int y = cell.Top; y < bottom && (solid || !any); y++)
        {
            ReadOnlySpan<uint> row = all.Slice(y * pixels.Width + cell.Left, width);
            any = any || row.ContainsAnyExcept(0u);
            solid = solid && !row.ContainsAnyInRange(0u, LeastSolid - 1);
        }

        return (any, solid);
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

    /// <summary>The largest rectangle of cells that are all solid.</summary>
    private static SKRectI FindLargestRectangle(bool[] opaqueCells, int columns)
    {
        SKRectI best = default;
        int[] heights = new int[columns]; // of the solid cells that end in this row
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
