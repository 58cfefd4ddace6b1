using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// Checks that drawing only the changes of each frame, as in a window, gives the same picture as drawing the whole screen. Colours
/// can differ slightly because of rounding. If the whole screen is drawn with cached pixels, they can differ only by 1, at edges that the
/// border of a redrawn area has cut.
/// </summary>
internal sealed class DrawingCheck : IDisposable
{
    private const int IncrementalFrameCount = 40, SkippedFrameCount = 400;

    /// <summary>The allowed difference without cached pixels. Each layer, such as each card of a pile, can add a rounding error of 1.</summary>
    private const int MaxColourDifference = 12;

    private readonly TestHost host;
    private readonly string? pictureFolder;
    private readonly float scale;
    private readonly SKSurface incrementalSurface, fullSurface;
    private int frameCount;

    /// <param name="host">The host whose frames are checked.</param>
    /// <param name="scale">Pixels for each unit of the canvas.</param>
    /// <param name="pictureFolder">Where the two drawings are saved if they differ.</param>
    public DrawingCheck(TestHost host, float scale, string? pictureFolder)
    {
        (this.host, this.scale, this.pictureFolder) = (host, scale, pictureFolder);
        (incrementalSurface, fullSurface) = (CreateSurface(), CreateSurface());
        host.FrameStarting += _ => OnFrameStarting();
    }

    public int ComparisonCount { get; private set; }

    private SKSurface CreateSurface() => SKSurface.Create(new SKImageInfo((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale), SKImageInfo.PlatformColorType, SKAlphaType.Opaque));

    private void OnFrameStarting()
    {
        int cycleFrame = frameCount++ % (IncrementalFrameCount + SkippedFrameCount);
        if (cycleFrame < IncrementalFrameCount)
        {
            host.Engine.DrawChanges(incrementalSurface, scale);
        }
        else if (cycleFrame == IncrementalFrameCount)
        {
            CompareDrawings();
        }
    }

    private void CompareDrawings()
    {
        host.Engine.DrawChanges(incrementalSurface, scale);
        host.Engine.DrawChanges(incrementalSurface, scale); // the first call can enlarge a cached picture, and then all nodes that use this picture must be drawn again
        fullSurface.Canvas.Clear(Palette.Ink);
        host.Engine.Draw(fullSurface.Canvas, scale, useCachedDrawings: true);
        ComparePixels(maxDifference: 1);
        fullSurface.Canvas.Clear(Palette.Ink);
        host.Engine.Draw(fullSurface.Canvas, scale);
        ComparePixels(maxDifference: MaxColourDifference);
        ComparisonCount++;
    }

    private void ComparePixels(int maxDifference)
    {
        using SKPixmap incrementalPixels = incrementalSurface.PeekPixels(), fullPixels = fullSurface.PeekPixels();
        ReadOnlySpan<uint> a = incrementalPixels.GetPixelSpan<uint>(), b = fullPixels.GetPixelSpan<uint>();
        int differentPixels = 0, largestDifference = 0;
        SKRectI differentArea = new(int.MaxValue, int.MaxValue, 0, 0);
        for (int i = a.CommonPrefixLength(b); i < a.Length; i++)
        {
            int difference = a[i] == b[i] ? 0 : GetColourDifference(a[i], b[i]);
            if (difference > maxDifference)
            {
                (int y, int x) = Math.DivRem(i, incrementalPixels.Width);
                differentArea = new(Math.Min(differentArea.Left, x), Math.Min(differentArea.Top, y), Math.Max(differentArea.Right, x + 1), Math.Max(differentArea.Bottom, y + 1));
                differentPixels++;
                largestDifference = Math.Max(largestDifference, difference);
            }
        }

        if (differentPixels == 0)
        {
            return;
        }

        if (pictureFolder != null)
        {
            SavePicture(incrementalSurface, "incremental.png");
            SavePicture(fullSurface, "full.png");
        }

        throw new InvalidOperationException($"The incremental drawing differs from the full drawing in {differentPixels} pixels by up to {largestDifference}, in the area {differentArea}.");
    }

    private static int GetColourDifference(uint a, uint b)
    {
        int largestDifference = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            largestDifference = Math.Max(largestDifference, Math.Abs((int)(a >> shift & 255) - (int)(b >> shift & 255)));
        }

        return largestDifference;
    }

    private void SavePicture(SKSurface surface, string name)
    {
        using SKImage image = surface.Snapshot();
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(pictureFolder!, name), data.ToArray());
    }

    public void Dispose()
    {
        incrementalSurface.Dispose();
        fullSurface.Dispose();
    }
}
