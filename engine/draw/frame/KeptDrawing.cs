using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What a component has drawn, as it stands in the window. Turned pictures, soft edges and letters cost many times what their
/// pixels do: so they are kept while they stay the same and something near them does not.
/// </summary>
internal sealed class KeptDrawing : IDisposable
{
    // Nanoseconds, as far as they can be guessed beforehand.
    private const float LeastCost = 100_000, ForPixel = 0.5f;
    private const long MostBytes = 64 << 20;

    private static long bytes;
    private readonly SKImage image;

    private KeptDrawing(SKImage image, in Note note) => (this.image, Bounds, Print) = (image, note.Bounds, note.Print);

    private SKRectI Bounds { get; }
    private ulong Print { get; }

    public bool Shows(in Note note) => Print == note.Print && Bounds == note.Bounds;

    public static bool IsWorthIt(in Note note)
    {
        long pixels = Rects.Size(note.Bounds);
        return note.Cost > LeastCost && note.Cost > 4 * ForPixel * pixels && bytes + 4 * pixels <= MostBytes;
    }

    /// <param name="note">What is drawn.</param>
    /// <param name="scratch">As large as the window, since at another place a letter could be rounded to the next pixel.</param>
    /// <param name="draw">Draws it there.</param>
    public static KeptDrawing Make(in Note note, SKSurface scratch, Action<SKCanvas> draw)
    {
        Slices.Draw(scratch, note.Bounds, (canvas, _) =>
        {
            canvas.Clear();
            draw(canvas);
        });
        Interlocked.Add(ref bytes, 4 * Rects.Size(note.Bounds));
        return new(Slices.Copy(scratch, note.Bounds), note);
    }

    public static void Drop(Component component)
    {
        component.Kept?.Dispose();
        component.Kept = null;
    }

    public void Draw(SKCanvas canvas)
    {
        canvas.ResetMatrix();
        canvas.DrawImage(image, Bounds.Left, Bounds.Top, SKSamplingOptions.Default);
    }

    public void Dispose()
    {
        Interlocked.Add(ref bytes, -4 * Rects.Size(Bounds));
        image.Dispose();
    }
}
