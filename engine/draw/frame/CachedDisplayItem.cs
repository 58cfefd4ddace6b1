using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What a component has drawn, as it stands in the window. Turned pictures, soft edges and letters cost many times what their
/// pixels do: so they are kept while they stay the same and something near them does not.
/// </summary>
internal sealed class CachedDisplayItem : IDisposable
{
    // Nanoseconds, as far as they can be guessed beforehand.
    private const float MinDrawNanoseconds = 100_000, CopyNanosecondsPerPixel = 0.5f;
    private const long MaxBytes = 64 << 20;

    private static long bytes;
    private readonly SKImage image;

    private CachedDisplayItem(SKImage image, in DisplayItem item) => (this.image, Bounds, Fingerprint) = (image, item.Bounds, item.Fingerprint);

    private SKRectI Bounds { get; }
    private ulong Fingerprint { get; }

    public bool Matches(in DisplayItem item) => Fingerprint == item.Fingerprint && Bounds == item.Bounds;

    public static bool IsWorthCaching(in DisplayItem item)
    {
        long pixels = Rects.CountPixels(item.Bounds);
        return item.DrawNanoseconds > MinDrawNanoseconds && item.DrawNanoseconds > 4 * CopyNanosecondsPerPixel * pixels && bytes + 4 * pixels <= MaxBytes;
    }

    /// <param name="item">What is drawn.</param>
    /// <param name="scratchSurface">As large as the window, since at another place a letter could be rounded to the next pixel.</param>
    /// <param name="draw">Draws it there.</param>
    public static CachedDisplayItem Create(in DisplayItem item, SKSurface scratchSurface, Action<SKCanvas> draw)
    {
        SliceRenderer.Draw(scratchSurface, item.Bounds, (canvas, _) =>
        {
            canvas.Clear();
            draw(canvas);
        });
        Interlocked.Add(ref bytes, 4 * Rects.CountPixels(item.Bounds));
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
        Interlocked.Add(ref bytes, -4 * Rects.CountPixels(Bounds));
        image.Dispose();
    }
}
