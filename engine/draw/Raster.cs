using SkiaSharp;

namespace Korval.Engine;

/// <summary>A drawing as a picture of one size. Empty until it has been made.</summary>
public sealed class Raster(Drawing drawing, float width, float height, int sizeStep, float fixedSideWidth)
{
    internal Drawing Drawing { get; } = drawing;
    internal float Width { get; } = width;
    internal float Height { get; } = height;
    internal float Margin { get; } = drawing.Margin;
    internal int SizeStep { get; } = sizeStep;

    /// <summary>What lies between them is stretched; 0 where nothing is.</summary>
    internal float FixedSideWidth { get; } = fixedSideWidth;
    internal float PixelsPerUnit { get; set; }
    internal SKImage? Image { get; private set; }
    internal Silhouette? Silhouette { get; private set; }

    internal long LastUsedFrame { get; set; }

    /// <summary>The window's scale at that time.</summary>
    internal float WindowScale { get; set; }
    internal bool IsPending { get; set; }

    public bool IsReady => Image != null;

    internal void Show((SKImage? Image, Silhouette? Silhouette) rendered)
    {
        Image?.Dispose();
        Silhouette?.Dispose();
        (Image, Silhouette) = rendered;
    }
}
