using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Renders drawings as images of the size that the screen needs, and stores them. Small drawings are rendered immediately.
/// The game's pictures, and everything that would delay a frame, are rendered on other threads. When memory runs short, the
/// images that have been unused for longest are discarded.
/// </summary>
public sealed class PictureCache : IDisposable
{
    // The memory limit, as a number of images that are as large as the window.
    private const int MaxWindowSizedImages = 20;

    // The main thread renders at most MaxPixelsPerFrame in a frame. A larger drawing is first shown as a coarse preview of at least
    // MinPreviewPixels.
    private const float MaxPixelsPerFrame = 1 << 17, MinPreviewPixels = 1 << 14;

    // In units of the canvas. Pictures that are at least LargeArtWidth wide are rendered at their exact size. If only the centre of a
    // drawing is stretched, a strip of StretchedCentreWidth is stored for the centre.
    private const float LargeArtWidth = 600, StretchedCentreWidth = 8;

    // Pictures are rendered for a new window size when the size has stayed the same for this number of frames.
    private const int ResizeDelayFrames = 15;
    private readonly Host host;

    // Width and height are in quarters of a unit. NormaliseAndClassifySize explains the size class.
    private readonly Dictionary<(Drawing, int Width, int Height, int SizeClass), Raster> rasters = [];
    private readonly DrawingTools tools;
    private readonly SemaphoreSlim renderThreadLimit = new(Math.Max(1, Environment.ProcessorCount - 1));
    private readonly CancellationTokenSource renderCancellation = new();

    // The current scale of the window, and the scale for which pictures are rendered. They differ while the player resizes the window.
    private float pixelsPerUnit = 1, renderedWindowScale;
    // The number of pixels that the main thread can still render in this frame.
    private float pixelBudget;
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

    /// <summary>The memory that all stored pictures take.</summary>
    public long MemoryBytes { get; private set; }

    /// <summary>The number of pictures that other threads are still rendering.</summary>
    public int PendingCount { get; private set; }

    /// <summary>
    /// Returns the stored picture of a drawing for a box of the given size. The picture has no image until it has been rendered.
    /// Call this in each frame, and pass the previous result.
    /// </summary>
    public Raster Get(Raster? previous, Drawing drawing, float width, float height, float scale) =>
        Get(previous, drawing, width, height, scale, isPreload: false);

    private Raster Get(Raster? previous, Drawing drawing, float width, float height, float scale, bool isPreload)
    {
        // A window grows slightly beyond its final size while it opens, which needs no sharper pictures.
        float wantedScale = scale <= pixelsPerUnit * 1.1f ? pixelsPerUnit : Math.Min(scale, pixelsPerUnit * 4);
        int sizeClass = drawing.IsSlow ? NormaliseAndClassifySize(ref width, ref height, ref wantedScale) : 0;
        float fixedSideWidth = drawing.GetFixedSideWidth(height);
        if (fixedSideWidth > 0 && width > 2 * fixedSideWidth + StretchedCentreWidth)
        {
            width = 2 * fixedSideWidth + StretchedCentreWidth;
        }
        else
        {
            fixedSideWidth = 0;
        }

        // When a button changes its state, for example, its view requests another drawing and must not get the old picture.
        previous = previous?.Drawing.Equals(drawing) == true ? previous : null;
        bool hasSameSize = previous?.SizeClass == sizeClass && previous.Width == width && Math.Abs(previous.Height - height) < 0.25f;
        if (hasSameSize && previous is { IsReady: true } && HasSuitableScale(previous, wantedScale))
        {
            previous.LastUsedFrame = frameNumber;
            return previous;
        }

        (Drawing, int, int, int) key = (drawing, (int)MathF.Round(width * 4), (int)MathF.Round(height * 4), sizeClass);
        if (!rasters.TryGetValue(key, out Raster? raster))
        {
            raster = new(drawing, width, height, sizeClass, fixedSideWidth);
            rasters[key] = raster;
        }

        raster.LastUsedFrame = frameNumber;
        bool inBackground = raster.IsReady || drawing.IsSlow || isPreload;
        bool isAlreadyBeingRendered = raster.IsBeingRendered && inBackground;
        if (!HasSuitableScale(raster, wantedScale) && !isAlreadyBeingRendered && width > 0 && height > 0)
        {
            StartRendering(raster, drawing, wantedScale, inBackground);
        }

        return !raster.IsReady && previous is { IsReady: true } ? previous : raster;
    }

    // Converts a size to a width of 100 units and a matching scale, and returns its size class. All sizes of a class share one
    // picture. A class usually covers the sizes between two powers of two. Pictures that fill much of the screen have a class for each
    // width in pixels, because a picture that needs no scaling draws much faster.
    private int NormaliseAndClassifySize(ref float width, ref float height, ref float wantedScale)
    {
        const float NormalisedWidth = 100;
        bool isZoomed = wantedScale > pixelsPerUnit * 1.001f;
        wantedScale *= width / NormalisedWidth;
        height *= NormalisedWidth / width;
        width = NormalisedWidth;
        int pixels = (int)MathF.Ceiling(Math.Max(1, wantedScale * NormalisedWidth));
        return isZoomed || wantedScale * NormalisedWidth < LargeArtWidth * pixelsPerUnit ? BitOperations.Log2((uint)pixels) : pixels;
    }

    private bool HasSuitableScale(Raster raster, float wantedScale) =>
        raster.IsReady
        && raster.WindowScale == renderedWindowScale
        && raster.PixelsPerUnit * 1.1f >= wantedScale
        && raster.PixelsPerUnit <= wantedScale * 5;

    private void StartRendering(Raster raster, Drawing drawing, float scale, bool inBackground)
    {
        float pixels = (raster.Width + 2 * raster.Margin) * (raster.Height + 2 * raster.Margin) * scale * scale;
        if (host.Options.RenderPicturesSynchronously || !inBackground && pixels <= pixelBudget)
        {
            pixelBudget -= pixels;
            StoreImage(raster, Render(raster, drawing, scale), scale, renderedWindowScale);
            return;
        }

        if (!inBackground)
        {
            float previewPixels = Math.Max(MinPreviewPixels, pixelBudget / 2);
            float previewScale = scale * Math.Min(1, MathF.Sqrt(previewPixels / pixels));
            pixelBudget -= previewPixels;
            StoreImage(raster, Render(raster, drawing, previewScale), previewScale, renderedWindowScale);
            if (raster.IsBeingRendered)
            {
                return;
            }
        }

        float windowScale = renderedWindowScale;
        raster.IsBeingRendered = true;
        PendingCount++;
        _ = Task.Run(async () =>
        {
            await renderThreadLimit.WaitAsync(renderCancellation.Token).ConfigureAwait(false);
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
                renderThreadLimit.Release();
            }
        }, renderCancellation.Token);

        void OnRendered((SKImage, Silhouette?) rendered)
        {
            PendingCount--;
            raster.IsBeingRendered = false;
            StoreImage(raster, rendered, scale, windowScale > 0 ? windowScale : renderedWindowScale);
        }
    }

    private long MaxBytes => (long)(MaxWindowSizedImages * 4 * Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit);

    private void StoreImage(Raster raster, (SKImage Image, Silhouette? Silhouette) rendered, float scale, float windowScale)
    {
        DiscardImage(raster);
        raster.SetImage(rendered);
        raster.PixelsPerUnit = scale;
        raster.WindowScale = windowScale;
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
            raster.SetImage(default);
        }
    }

    private static long GetByteCount(SKImage image) => 4L * image.Width * image.Height;

    // The tolerance prevents a rounding error from adding a pixel.
    private static int RoundUpToPixels(float length) => Math.Clamp((int)MathF.Ceiling(length - 0.02f), 1, 8192);

    private (SKImage, Silhouette?) Render(Raster raster, Drawing drawing, float scale)
    {
        float margin = raster.Margin;
        int width = RoundUpToPixels((raster.Width + 2 * margin) * scale);
        int height = RoundUpToPixels((raster.Height + 2 * margin) * scale);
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
        pixelBudget = MaxPixelsPerFrame;
        if (scale != pixelsPerUnit)
        {
            pixelsPerUnit = scale;
            resizeFrameNumber = frameNumber;
        }

        if (renderedWindowScale == 0)
        {
            renderedWindowScale = scale;
            foreach (Raster preloaded in rasters.Values)
            {
                preloaded.WindowScale = scale;
            }
        }
        else if (renderedWindowScale != scale && frameNumber - resizeFrameNumber >= ResizeDelayFrames)
        {
            // From now on, visible pictures are rendered again. The old pictures are shown until the new ones are ready.
            renderedWindowScale = scale;
            resizeFrameNumber = frameNumber;
            hasOutdatedPictures = true;
        }

        if (hasOutdatedPictures && frameNumber > resizeFrameNumber + 1 && PendingCount == 0)
        {
            hasOutdatedPictures = false;
            DiscardWhere(raster => raster.WindowScale != renderedWindowScale);
        }
    }

    // Discards the pictures that have been unused for longest, until a quarter of the memory limit is free.
    private void FreeMemory() => DiscardWhere(raster => MemoryBytes > MaxBytes * 3 / 4 && raster.LastUsedFrame < frameNumber - 1);

    private void DiscardWhere(Func<Raster, bool> condition)
    {
        foreach (((Drawing, int, int, int) key, Raster raster) in rasters.OrderBy(entry => entry.Value.LastUsedFrame).ToArray())
        {
            if (!raster.IsBeingRendered && raster.IsReady && condition(raster))
            {
                DiscardImage(raster);
                rasters.Remove(key);
            }
        }
    }

    /// <summary>Starts rendering pictures that will be shown soon, for boxes of the given sizes.</summary>
    public void Preload(params ReadOnlySpan<(string Name, float Width, float Height)> pictures)
    {
        foreach ((string name, float width, float height) in pictures)
        {
            Preload(new ArtDrawing(name), width, height);
        }
    }

    /// <summary>Starts rendering a drawing that will be shown soon. The scale is that of the node on the canvas.</summary>
    public void Preload(Drawing drawing, float width, float height, float scale = 1)
    {
        // With this option, pictures are rendered on the main thread when they are first drawn. Preloading would only add work.
        if (!host.Options.RenderPicturesSynchronously)
        {
            Get(null, drawing, width, height, pixelsPerUnit * scale, isPreload: true);
        }
    }

    /// <summary>
    /// Starts rendering all pictures that are visible when a screen opens. The screen does not have to be part of the scene yet.
    /// </summary>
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

    internal static void SavePng(SKSurface surface, string file)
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
            raster.SetImage(default);
        }

        rasters.Clear();
    }
}
