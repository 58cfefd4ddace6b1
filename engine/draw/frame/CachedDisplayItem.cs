using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The pixels that a component has drawn, stored for later frames. If something near the component changes, copying these
/// pixels is much faster than drawing a rotated picture, soft edges or text again.
/// </summary>
internal sealed class CachedDisplayItem : IDisposable
{
    // An item is only stored if drawing it takes longer than MinDrawNanoseconds. This time and the time for copying a pixel are estimates.
    private const float MinDrawNanoseconds = 100_000, CopyNanosecondsPerPixel = 0.5f;
    private const long MaxBytes = 64 << 20;

    private static long totalBytes;
    private readonly SKImage image;

    private CachedDisplayItem(SKImage image, in DisplayItem item) =>
        (this.image, Bounds, Fingerprint) = (image, item.Bounds, item.Fingerprint);

    private SKRectI Bounds { get; }
    private ulong Fingerprint { get; }

    public bool Matches(in DisplayItem item) => Fingerprint == item.Fingerprint && Bounds == item.Bounds;

    public static bool IsWorthCaching(in DisplayItem item)
    {
        long pixels = Rects.CountPixels(item.Bounds);
        bool isSlow = item.DrawNanoseconds > MinDrawNanoseconds && item.DrawNanoseconds > 4 * CopyNanosecondsPerPixel * pixels;
        return isSlow && totalBytes + 4 * pixels <= MaxBytes;
    }

    /// <summary>Draws an item and stores its pixels in the item's component.</summary>
    /// <param name="item">The item to draw.</param>
    /// <param name="scratchSurface">
    /// A surface as large as the window. The item is drawn on it at the same position as in the window, and so gets the same pixels.
    /// </param>
    /// <param name="draw">Draws the item on the scratch surface.</param>
    public static void AddToComponent(in DisplayItem item, SKSurface scratchSurface, Action<SKCanvas> draw)
    {
        SliceRenderer.Draw(scratchSurface, item.Bounds, (canvas, _) =>
        {
            canvas.Clear();
            draw(canvas);
        });
        Interlocked.Add(ref totalBytes, 4 * Rects.CountPixels(item.Bounds));
        item.Component.CachedDrawing = new(SliceRenderer.CopyArea(scratchSurface, item.Bounds), item);
    }

    public static void RemoveFrom(Component component)
    {
        component.CachedDrawing?.Dispose();
        component.CachedDrawing = null;
    }

    public void Draw(SKCanvas canvas)
    {
        canvas.ResetMatrix();
        canvas.DrawImage(image, Bounds.Left, Bounds.Top, SKSamplingOptions.Default);
    }

    public void Dispose()
    {
        Interlocked.Add(ref totalBytes, -4 * Rects.CountPixels(Bounds));
        image.Dispose();
    }
}
