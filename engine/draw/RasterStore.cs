using SkiaSharp;

namespace Korval.Engine;

/// <summary>Stores rendered pictures. When memory runs short, the pictures that have been unused for longest are discarded.</summary>
internal sealed class RasterStore
{
    // The memory limit, as a number of images that are as large as the window.
    private const int MaxWindowSizedImages = 20;

    private readonly Dictionary<(Drawing, (int Width, int Height, int? SizeClass)), Raster> rasters = [];
    private long frameNumber;

    /// <summary>Pixels of the window per unit of the canvas.</summary>
    public float WindowScale { get; private set; } = 1;

    /// <summary>The memory that all stored pictures take.</summary>
    public long MemoryBytes { get; private set; }

    private long MaxBytes => (long)(MaxWindowSizedImages * 4 * Host.CanvasWidth * Host.CanvasHeight * WindowScale * WindowScale);

    public void BeginFrame(float windowScale)
    {
        frameNumber++;
        WindowScale = windowScale;
    }

    /// <summary>Returns the stored picture of a drawing, or a new one without an image.</summary>
    public Raster GetOrAdd(Drawing drawing, RasterSize size)
    {
        (Drawing, (int, int, int?)) key = (drawing, size.Round());
        if (!rasters.TryGetValue(key, out Raster? raster))
        {
            raster = new(drawing, size);
            rasters[key] = raster;
        }

        return raster;
    }

    public Raster? Find(Drawing drawing, RasterSize size) => rasters.GetValueOrDefault((drawing, size.Round()));

    public void MarkAsUsed(Raster raster) => raster.LastUsedFrame = frameNumber;

    /// <summary>Replaces the image of a picture.</summary>
    /// <param name="windowScale">The window's scale for which the image was rendered.</param>
    public void SetImage(Raster raster, (SKImage, Silhouette?) rendered, float pixelsPerUnit, float? windowScale)
    {
        MemoryBytes -= raster.MemoryBytes;
        raster.SetImage(rendered, pixelsPerUnit, windowScale);
        MemoryBytes += raster.MemoryBytes;
        if (MemoryBytes > MaxBytes)
        {
            // Discards unused pictures until a quarter of the limit is free, so that this does not happen in every frame.
            DiscardWhere(unused => MemoryBytes > MaxBytes * 3 / 4 && unused.LastUsedFrame < frameNumber - 1);
        }
    }

    /// <summary>Sets the window's scale for pictures that were rendered before the window had a size.</summary>
    public void SetWindowScaleOfAll(float scale)
    {
        foreach (Raster raster in rasters.Values)
        {
            raster.WindowScale = scale;
        }
    }

    /// <summary>Discards the pictures that were rendered for another scale of the window.</summary>
    public void DiscardOutdated(float? currentWindowScale) => DiscardWhere(raster => raster.WindowScale != currentWindowScale);

    private void DiscardWhere(Func<Raster, bool> condition)
    {
        foreach ((var key, Raster raster) in rasters.OrderBy(static entry => entry.Value.LastUsedFrame).ToArray())
        {
            if (!raster.IsBeingRendered && raster.IsReady && condition(raster))
            {
                MemoryBytes -= raster.MemoryBytes;
                raster.DiscardImage();
                rasters.Remove(key);
            }
        }
    }

    public void Clear()
    {
        foreach (Raster raster in rasters.Values)
        {
            raster.DiscardImage();
        }

        rasters.Clear();
        MemoryBytes = 0;
    }
}
