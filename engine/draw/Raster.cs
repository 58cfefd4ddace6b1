using SkiaSharp;

namespace Korval.Engine;

/// <summary>The stored picture of a drawing at one size. It has no image until the drawing has been rendered.</summary>
public sealed class Raster(Drawing drawing, float width, float height, int sizeClass, float fixedSideWidth)
{
    internal Drawing Drawing { get; } = drawing;
    internal float Width { get; } = width;
    internal float Height { get; } = height;
    internal float Margin { get; } = drawing.Margin;
    /// <summary>The number of a range of sizes that share this picture; 0 if the picture is used for one size only.</summary>
    internal int SizeClass { get; } = sizeClass;

    /// <summary>The width of the left and right sides that are not stretched; 0 if the picture is scaled as a whole.</summary>
    internal float FixedSideWidth { get; } = fixedSideWidth;
    internal float PixelsPerUnit { get; set; }
    internal SKImage? Image { get; private set; }
    internal Silhouette? Silhouette { get; private set; }

    internal long LastUsedFrame { get; set; }

    /// <summary>The window's scale for which the image was rendered.</summary>
    internal float WindowScale { get; set; }
    internal bool IsBeingRendered { get; set; }

    public bool IsReady => Image != null;

    internal void SetImage((SKImage? Image, Silhouette? Silhouette) rendered)
    {
        Image?.Dispose();
        Silhouette?.Dispose();
        (Image, Silhouette) = rendered;
    }
}
