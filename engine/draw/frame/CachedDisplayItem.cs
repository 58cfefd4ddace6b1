using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The pixels that a component has drawn in the window, stored for later frames. Rotated pictures, soft edges and text take
/// much longer to draw than to copy, so they are stored while they stay the same and something near them changes.
/// </summary>
internal sealed class CachedDisplayItem : IDisposable
{
    // Only items that take longer than MinDrawNanoseconds to draw are stored. Both times are estimates.
    private const float MinDrawNanoseconds = 100_000, CopyNanosecondsPerPixel = 0.5f;
    private const long MaxBytes = 64 << 20;

    private static long totalBytes;
    private readonly SKImage image;

    private CachedDisplayItem(SKImage image, in DisplayItem item) => (this.image, Bounds, Fingerprint) = (image, item.Bounds, item.Fingerprint);

    private SKRectI Bounds { get; }
    private ulong Fingerprint { get; }

    public bool Matches(in DisplayItem item) => Fingerprint == item.Fingerprint && Bounds == item.Bounds;

    public static bool IsWorthCaching(in DisplayItem item)
    {
        long pixels = Rects.CountPixels(item.Bounds);
        return item.DrawNanoseconds > MinDrawNanoseconds && item.DrawNanoseconds > 4 * CopyNanosecondsPerPixel * pixels && totalBytes + 4 * pixels <= MaxBytes;
    }

    /// <param name="item">The item to draw and store.</param>
    /// <param name="scratchSurface">As large as the window, so that the item is drawn at the same position and rounded alike.</param>
    /// <param name="draw">Draws the item on the scratch surface.</param>
    public static CachedDisplayItem Create(in DisplayItem item, SKSurface scratchSurface, Action<SKCanvas> draw)
    {
        SliceRenderer.Draw(scratchSurface, item.Bounds, (canvas, _) =>
        {
            canvas.Clear();
            draw(canvas);
        });
        Interlocked.Add(ref totalBytes, 4 * Rects.CountPixels(item.Bounds));
        return new(SliceRenderer.CopyArea(scratchSurface, item.Bounds), item);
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
