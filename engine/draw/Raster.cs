using SkiaSharp;

namespace Korval.Engine;

/// <summary>A drawing as a picture of one size. Empty until it has been made.</summary>
public sealed class Raster(Drawing drawing, float width, float height, int size, float sides)
{
    internal Drawing Drawing { get; } = drawing;
    internal float Width { get; } = width;
    internal float Height { get; } = height;
    internal float Margin { get; } = drawing.Margin;
    internal int Size { get; } = size;

    /// <summary>What lies between them is stretched; 0 where nothing is.</summary>
    internal float Sides { get; } = sides;
    internal float PixelsPerUnit { get; set; }
    internal SKImage? Image { get; private set; }
    internal Silhouette? Silhouette { get; private set; }

    internal long LastUsed { get; set; }

    /// <summary>The window's scale at that time.</summary>
    internal float MadeFor { get; set; }
    internal bool Pending { get; set; }

    public bool Ready => Image != null;

    internal void Show((SKImage? Image, Silhouette? Silhouette) made)
    {
        Image?.Dispose();
        Silhouette?.Dispose();
        (Image, Silhouette) = made;
    }
}
