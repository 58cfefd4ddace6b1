using System.Numerics;

namespace Korval.Engine;

/// <summary>The size, in units, at which a drawing is rendered and stored. Boxes of similar size can share one picture.</summary>
/// <param name="FixedSideWidth">The width of the left and right sides, which are not stretched. Null if the picture is scaled as a whole.</param>
/// <param name="SizeClass">Identifies the range of sizes that share this picture; null if it is only used for this size.</param>
internal readonly record struct RasterSize(float Width, float Height, float? FixedSideWidth = null, int? SizeClass = null)
{
    /// <summary>The width, in units, with which every slow drawing is stored. Its scale then decides how many pixels it has.</summary>
    private const float SharedWidth = 100;

    /// <summary>Slow drawings that are at least this wide on the canvas are rendered at their exact size.</summary>
    private const float LargeArtWidth = 600;

    /// <summary>The stored width of a centre that is stretched when it is drawn.</summary>
    private const float StretchedCentreWidth = 8;

    /// <summary>Returns the size of the stored picture for a box, and the pixels per unit at which that picture looks sharp.</summary>
    /// <param name="pixelsPerUnit">Pixels of the window per unit of the box.</param>
    /// <param name="windowScale">Pixels of the window per unit of the canvas.</param>
    public static (RasterSize Size, float PixelsPerUnit) ForBox(
        Drawing drawing, float width, float height, float pixelsPerUnit, float windowScale)
    {
        // A window grows slightly beyond its final size while it opens, which needs no sharper pictures.
        pixelsPerUnit = pixelsPerUnit <= windowScale * 1.1f ? windowScale : Math.Min(pixelsPerUnit, windowScale * 4);
        return drawing.IsSlow
            ? ForSlowDrawing(width, height, pixelsPerUnit, windowScale)
            : (ForQuickDrawing(drawing, width, height), pixelsPerUnit);
    }

    // Boxes of similar size share one picture of a slow drawing, such as the game's pictures.
    private static (RasterSize Size, float PixelsPerUnit) ForSlowDrawing(float width, float height, float pixelsPerUnit, float windowScale)
    {
        float storedPixelsPerUnit = pixelsPerUnit * (width / SharedWidth);
        float pixelWidth = storedPixelsPerUnit * SharedWidth;
        bool isZoomed = pixelsPerUnit > windowScale * 1.001f;
        int sizeClass = GetSizeClass(pixelWidth, isLarge: !isZoomed && pixelWidth >= LargeArtWidth * windowScale);
        return (new(SharedWidth, height * (SharedWidth / width), SizeClass: sizeClass), storedPixelsPerUnit);
    }

    private static RasterSize ForQuickDrawing(Drawing drawing, float width, float height)
    {
        float sideWidth = drawing.GetFixedSideWidth(height);
        float storedWidth = 2 * sideWidth + StretchedCentreWidth;
        return sideWidth > 0 && width > storedWidth ? new(storedWidth, height, sideWidth) : new(width, height);
    }

    // A class usually covers the sizes between two powers of two. Pictures that fill much of the screen have a class for each width in
    // pixels, because a picture that needs no scaling draws much faster.
    private static int GetSizeClass(float pixelWidth, bool isLarge)
    {
        int pixels = (int)MathF.Ceiling(Math.Max(1, pixelWidth));
        return isLarge ? pixels : BitOperations.Log2((uint)pixels);
    }

    /// <summary>Whether a picture of the other size can be used for this size.</summary>
    public bool IsSimilarTo(RasterSize other) =>
        SizeClass == other.SizeClass && Width == other.Width && Math.Abs(Height - other.Height) < 0.25f;

    /// <summary>Returns this size in quarters of a unit. Pictures of equal drawings are shared if their rounded sizes are equal.</summary>
    public (int Width, int Height, int? SizeClass) Round() => ((int)MathF.Round(Width * 4), (int)MathF.Round(Height * 4), SizeClass);
}
