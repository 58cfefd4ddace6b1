using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// From time to time draws only the changes of each frame, as a window does, and compares the result with a complete drawing of the
/// same frame. If the complete drawing uses cached drawings, all pixels must be equal. Otherwise colours can differ by rounding errors.
/// </summary>
internal sealed class DrawingCheck : IDisposable
{
    private const int FollowedFrames = 40, SkippedFrames = 400;

    /// <summary>Each layer can change a colour value by one, and several layers overlap, such as the edges of a seat's five cards.</summary>
    private const int MaxRoundingError = 6;

    private readonly TestHost host;
    private readonly string? folder;
    private readonly float scale;
    private readonly SKSurface incrementalSurface, fullSurface;
    private int frameCount;

    /// <param name="host">The host whose frames are checked.</param>
    /// <param name="scale">Pixels for each unit of the canvas.</param>
    /// <param name="folder">Where both pictures are saved if they differ.</param>
    public DrawingCheck(TestHost host, float scale, string? folder)
    {
        (this.host, this.scale, this.folder) = (host, scale, folder);
        (incrementalSurface, fullSurface) = (CreateSurface(), CreateSurface());
        host.FrameBegins += _ => OnFrameStarting();
    }

    public int ComparisonCount { get; private set; }

    private SKSurface CreateSurface() => SKSurface.Create(new SKImageInfo((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale), SKImageInfo.PlatformColorType, SKAlphaType.Opaque));

    private void OnFrameStarting()
    {
        int cycleFrame = frameCount++ % (FollowedFrames + SkippedFrames);
        if (cycleFrame < FollowedFrames)
        {
            host.Engine.DrawChanges(incrementalSurface, scale);
        }
        else if (cycleFrame == FollowedFrames)
        {
            CompareDrawings();
        }
    }

    private void CompareDrawings()
    {
        host.Engine.DrawChanges(incrementalSurface, scale);
        host.Engine.DrawChanges(incrementalSurface, scale); // the first call can enlarge a cached picture, which changes all nodes that use it
        fullSurface.Canvas.Clear(Palette.Ink);
        host.Engine.Draw(fullSurface.Canvas, scale, kept: true);
        ComparePixels(maxDifference: 0);
        fullSurface.Canvas.Clear(Palette.Ink);
        host.Engine.Draw(fullSurface.Canvas, scale);
        ComparePixels(maxDifference: MaxRoundingError);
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
            int difference = a[i] == b[i] ? 0 : GetDifference(a[i], b[i]);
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

        if (folder != null)
        {
            Save(incrementalSurface, "kept.png");
            Save(fullSurface, "whole.png");
        }

        throw new InvalidOperationException($"The kept picture differs from the whole one in {differentPixels} pixels by up to {largestDifference}, in {differentArea}.");
    }

    private static int GetDifference(uint a, uint b)
    {
        int largestDifference = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            largestDifference = Math.Max(largestDifference, Math.Abs((int)(a >> shift & 255) - (int)(b >> shift & 255)));
        }

        return largestDifference;
    }

    private void Save(SKSurface surface, string name)
    {
        using SKImage image = surface.Snapshot();
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(folder!, name), data.ToArray());
    }

    public void Dispose()
    {
        incrementalSurface.Dispose();
        fullSurface.Dispose();
    }
}
