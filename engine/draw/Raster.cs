using SkiaSharp;

namespace Korval.Engine;

/// <summary>The stored picture of a drawing at one size. It has no image until the drawing has been rendered.</summary>
public sealed class Raster
{
    internal Raster(Drawing drawing, RasterSize size)
    {
        Drawing = drawing;
        Size = size;
        Margin = drawing.Margin;
    }

    internal Drawing Drawing { get; }
    internal RasterSize Size { get; }
    internal float Margin { get; }

    internal SKImage? Image { get; private set; }
    internal Silhouette? Silhouette { get; private set; }
    internal float PixelsPerUnit { get; private set; }

    /// <summary>The window's scale for which the image was rendered; null if the window did not have a size yet.</summary>
    internal float? WindowScale { get; set; }

    /// <summary>Whether another thread is rendering the drawing. Stays true if that fails, so that it is not tried again.</summary>
    internal bool IsBeingRendered { get; set; }
    internal long LastUsedFrame { get; set; }

    public bool IsReady => Image != null;

    internal long MemoryBytes => Image == null ? 0 : 4L * Image.Width * Image.Height;

    internal void SetImage((SKImage Image, Silhouette? Silhouette) rendered, float pixelsPerUnit, float? windowScale)
    {
        DiscardImage();
        (Image, Silhouette) = rendered;
        PixelsPerUnit = pixelsPerUnit;
        WindowScale = windowScale;
    }

    internal void DiscardImage()
    {
        Image?.Dispose();
        Silhouette?.Dispose();
        Image = null;
        Silhouette = null;
    }
}
