using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Turns drawings into pictures of the size that the screen needs, once: small ones at once, the game's art and all that
/// would hold up a frame beside the main thread. What has not been seen for long makes room.
/// </summary>
public sealed class PictureCache : IDisposable
{
    // In pictures as large as the window.
    private const int MaxMemoryInScreens = 20;

    // How many pixels are made in a frame at once. What is larger shows in a coarse form until it is there.
    private const float MaxPixelsPerFrame = 1 << 17, MinPreviewPixels = 1 << 14;

    // In units of the canvas: art of its own size, and what is kept between two sides.
    private const float LargeArtWidth = 600, StretchedCentreWidth = 8;

    // A window has its new size when nobody has pulled at it for so many frames.
    private const int ResizeDelayFrames = 15;
    private readonly Host host;

    // By width and height in quarters of a unit, and the step in size.
    private readonly Dictionary<(Drawing, int Width, int Height, int SizeStep), Raster> rasters = [];
    private readonly DrawingTools tools;
    private readonly SemaphoreSlim workers = new(Math.Max(1, Environment.ProcessorCount - 1));
    private readonly CancellationTokenSource renderCancellation = new();

    // The window's scale now, and the one for which pictures are made.
    private float pixelsPerUnit = 1, targetScale;
    private float remainingPixels;
    private long frameNumber, resizeFrameNumber;
    private bool hasOutdatedPictures;

    internal PictureCache(Host host)
    {
        this.host = host;
        Art = new(host.Options.AssetFolder, host.Log);
        Fonts = Fonts.FromFolder(host.Options.AssetFolder);
        tools = new(Fonts, Art);
    }

    public ArtLibrary Art { get; }
    public Fonts Fonts { get; }

    /// <summary>What the pictures take of the memory.</summary>
    public long MemoryBytes { get; private set; }

    /// <summary>Pictures that are still being made.</summary>
    public int PendingCount { get; private set; }

    /// <summary>The picture of a drawing for a box. Keep what you get and ask again with it each time you draw.</summary>
    public Raster Get(Raster? last, Drawing drawing, float width, float height, float scale) =>
        Get(last, drawing, width, height, scale, isPreload: false);

    private Raster Get(Raster? last, Drawing drawing, float width, float height, float scale, bool isPreload)
    {
        float wantedScale = scale <= pixelsPerUnit * 1.1f ? pixelsPerUnit : Math.Min(scale, pixelsPerUnit * 4); // a window that pops open is a little too large for a moment
        int size = drawing.IsSlow ? NormaliseSize(ref width, ref height, ref wantedScale) : 0;
        float fixedSideWidth = drawing.GetFixedSideWidth(height);
        if (fixedSideWidth > 0 && width > 2 * fixedSideWidth + StretchedCentreWidth)
        {
            width = 2 * fixedSideWidth + StretchedCentreWidth;
        }
        else
        {
            fixedSideWidth = 0;
        }

        // A look that turned to another state asks for another drawing: the old one's picture must not stay.
        last = last?.Drawing.Equals(drawing) == true ? last : null;
        if (last is { IsReady: true } && last.SizeStep == size && last.Width == width && Math.Abs(last.Height - height) < 0.25f && HasSuitableScale(last, wantedScale))
        {
            last.LastUsedFrame = frameNumber;
            return last;
        }

        (Drawing, int, int, int) key = (drawing, (int)MathF.Round(width * 4), (int)MathF.Round(height * 4), size);
        if (!rasters.TryGetValue(key, out Raster? raster))
        {
            raster = rasters[key] = new(drawing, width, height, size, fixedSideWidth);
        }

        raster.LastUsedFrame = frameNumber;
        bool inBackground = raster.IsReady || drawing.IsSlow || isPreload;
        if (!HasSuitableScale(raster, wantedScale) && !(raster.IsPending && inBackground) && width > 0 && height > 0)
        {
            StartRendering(raster, drawing, wantedScale, inBackground);
        }

        return !raster.IsReady && last is { IsReady: true } ? last : raster;
    }

    // Art is kept in steps of two: neighbours in size share the larger one's picture. What fills a good part of the screen
    // has its own, which is drawn much quicker than a scaled one.
    private int NormaliseSize(ref float width, ref float height, ref float wantedScale)
    {
        const float Width = 100; // of all of them, so that they differ in scale alone
        bool zoomed = wantedScale > pixelsPerUnit * 1.001f;
        wantedScale *= width / Width;
        height *= Width / width;
        width = Width;
        int pixels = (int)MathF.Ceiling(Math.Max(1, wantedScale * Width));
        return zoomed || wantedScale * Width < LargeArtWidth * pixelsPerUnit ? BitOperations.Log2((uint)pixels) : pixels;
    }

    private bool HasSuitableScale(Raster raster, float wantedScale) =>
        raster.IsReady && raster.WindowScale == targetScale && raster.PixelsPerUnit * 1.1f >= wantedScale && raster.PixelsPerUnit <= wantedScale * 5;

    private void StartRendering(Raster raster, Drawing drawing, float scale, bool inBackground)
    {
        float pixels = (raster.Width + 2 * raster.Margin) * (raster.Height + 2 * raster.Margin) * scale * scale;
        if (host.Options.RenderPicturesSynchronously || !inBackground && pixels <= remainingPixels)
        {
            remainingPixels -= pixels;
            StoreImage(raster, Render(raster, drawing, scale), scale, targetScale);
            return;
        }

        if (!inBackground)
        {
            float some = Math.Max(MinPreviewPixels, remainingPixels / 2), coarse = scale * Math.Min(1, MathF.Sqrt(some / pixels));
            remainingPixels -= some;
            StoreImage(raster, Render(raster, drawing, coarse), coarse, targetScale);
            if (raster.IsPending)
            {
                return;
            }
        }

        float windowScale = targetScale;
        raster.IsPending = true;
        PendingCount++;
        _ = Task.Run(async () =>
        {
            await workers.WaitAsync(renderCancellation.Token).ConfigureAwait(false);
            try
            {
                (SKImage, Silhouette?) rendered = Render(raster, drawing, scale);
                host.Post(() => OnRendered(rendered));
            }
            catch (Exception fault)
            {
                host.Log.Error($"{drawing} cannot be drawn.", fault);
                host.Post(() => PendingCount--);
            }
            finally
            {
                workers.Release();
            }
        }, renderCancellation.Token);

        void OnRendered((SKImage, Silhouette?) rendered)
        {
            PendingCount--;
            raster.IsPending = false;
            StoreImage(raster, rendered, scale, windowScale > 0 ? windowScale : targetScale);
        }
    }

    private long MaxBytes => (long)(MaxMemoryInScreens * 4 * Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit);

    private void StoreImage(Raster raster, (SKImage Image, Silhouette? Silhouette) rendered, float scale, float windowScale)
    {
        DiscardImage(raster);
        raster.Show(rendered);
        (raster.PixelsPerUnit, raster.WindowScale) = (scale, windowScale);
        MemoryBytes += GetByteCount(rendered.Image);
        if (MemoryBytes > MaxBytes)
        {
            FreeMemory();
        }
    }

    private void DiscardImage(Raster raster)
    {
        if (raster.Image is { } image)
        {
            MemoryBytes -= GetByteCount(image);
            raster.Show(default);
        }
    }

    private static long GetByteCount(SKImage image) => 4L * image.Width * image.Height;

    // A whole number stays one, also when it was worked out a little too large.
    private static int RoundUpToPixels(float length) => Math.Clamp((int)MathF.Ceiling(length - 0.02f), 1, 8192);

    private (SKImage, Silhouette?) Render(Raster raster, Drawing drawing, float scale)
    {
        float margin = raster.Margin;
        int width = RoundUpToPixels((raster.Width + 2 * margin) * scale), height = RoundUpToPixels((raster.Height + 2 * margin) * scale);
        using SKSurface surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        SKCanvas canvas = surface.Canvas;
        canvas.Scale(width / (raster.Width + 2 * margin), height / (raster.Height + 2 * margin));
        canvas.Translate(margin, margin);
        drawing.Paint(canvas, raster.Width, raster.Height, tools);
        SKImage image = surface.Snapshot();
        return (image, Silhouette.FromImage(image));
    }

    internal void BeginFrame(float scale)
    {
        frameNumber++;
        remainingPixels = MaxPixelsPerFrame;
        if (scale != pixelsPerUnit)
        {
            (pixelsPerUnit, resizeFrameNumber) = (scale, frameNumber);
        }

        if (targetScale == 0)
        {
            targetScale = scale;
            foreach (Raster early in rasters.Values)
            {
                early.WindowScale = scale;
            }
        }
        else if (targetScale != scale && frameNumber - resizeFrameNumber >= ResizeDelayFrames)
        {
            // What is seen is made anew from now on; until then the old pictures do.
            (targetScale, resizeFrameNumber, hasOutdatedPictures) = (scale, frameNumber, true);
        }

        if (hasOutdatedPictures && frameNumber > resizeFrameNumber + 1 && PendingCount == 0)
        {
            hasOutdatedPictures = false;
            DiscardWhere(raster => raster.WindowScale != targetScale);
        }
    }

    // Beginning with what has not been seen for longest.
    private void FreeMemory() => DiscardWhere(raster => MemoryBytes > MaxBytes * 3 / 4 && raster.LastUsedFrame < frameNumber - 1);

    private void DiscardWhere(Func<Raster, bool> condition)
    {
        foreach (((Drawing, int, int, int) key, Raster raster) in rasters.OrderBy(entry => entry.Value.LastUsedFrame).ToArray())
        {
            if (!raster.IsPending && raster.IsReady && condition(raster))
            {
                DiscardImage(raster);
                rasters.Remove(key);
            }
        }
    }

    /// <summary>Starts making pictures that will be needed soon, at the size in which they will be seen.</summary>
    public void Preload(params ReadOnlySpan<(string Name, float Width, float Height)> pictures)
    {
        foreach ((string name, float width, float height) in pictures)
        {
            Preload(new ArtDrawing(name), width, height);
        }
    }

    /// <summary>The same for any drawing, seen at a scale.</summary>
    public void Preload(Drawing drawing, float width, float height, float scale = 1)
    {
        // Where pictures are made on the spot they come when they are drawn, if they ever are.
        if (!host.Options.RenderPicturesSynchronously)
        {
            Get(null, drawing, width, height, pixelsPerUnit * scale, isPreload: true);
        }
    }

    /// <summary>The same for all that a screen will show first; it need not be part of the scene yet.</summary>
    public void Preload(Node screen)
    {
        foreach (Component component in screen.Components)
        {
            if (component is DrawingView { Drawing: { } drawing })
            {
                Preload(drawing, screen.Width, screen.Height);
            }
        }

        foreach (Node child in screen.Children)
        {
            if (child.Active)
            {
                Preload(child);
            }
        }
    }

    internal static void Save(SKSurface surface, string file)
    {
        using SKImage image = surface.Snapshot();
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        using FileStream stream = File.Create(file);
        data.SaveTo(stream);
    }

    public void Dispose()
    {
        renderCancellation.Cancel();
        foreach (Raster raster in rasters.Values)
        {
            raster.Show(default);
        }

        rasters.Clear();
    }
}
