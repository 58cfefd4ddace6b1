using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Renders drawings as images of the size that the screen needs, and stores them. Small drawings are rendered immediately.
/// The game's pictures, and everything that would delay a frame, are rendered on other threads. When memory runs short, the
/// images that have been unused for longest are discarded.
/// </summary>
public sealed class PictureCache : IDisposable
{
    // The main thread renders at most MaxPixelsPerFrame in a frame. A larger drawing is first shown as a coarse preview of at least
    // MinPreviewPixels.
    private const float MaxPixelsPerFrame = 1 << 17, MinPreviewPixels = 1 << 14;

    // Pictures are rendered for a new window size when the size has stayed the same for this number of frames.
    private const int ResizeDelayFrames = 15;
    private readonly Host host;
    private readonly RasterStore store = new();
    private readonly SemaphoreSlim renderThreadLimit = new(Math.Max(1, Environment.ProcessorCount - 1));
    private readonly CancellationTokenSource renderCancellation = new();

    // The window's scale for which pictures are rendered. It follows the current scale when the player has stopped resizing the window.
    private float? settledWindowScale;
    private int framesSinceResize;
    private bool hasOutdatedPictures;

    // The number of pixels that the main thread can still render in this frame.
    private float pixelBudget;

    internal PictureCache(Host host)
    {
        this.host = host;
        Art = new(host.Options.AssetFolder, host.Log);
        Fonts = Fonts.FromFolder(host.Options.AssetFolder);
    }

    public ArtLibrary Art { get; }
    public Fonts Fonts { get; }

    /// <summary>The memory that all stored pictures take.</summary>
    public long MemoryBytes => store.MemoryBytes;

    /// <summary>Pixels of the window per unit of the canvas.</summary>
    internal float WindowScale => store.WindowScale;

    /// <summary>The number of pictures that other threads are still rendering.</summary>
    public int PendingCount { get; private set; }

    /// <summary>
    /// Returns the stored picture of a drawing for a box of the given size. The picture has no image until it has been rendered.
    /// Call this in each frame, and pass the previous result.
    /// </summary>
    /// <param name="pixelsPerUnit">Pixels of the window per unit of the box: see <see cref="Painter.Scale"/>.</param>
    public Raster Get(Raster? previous, Drawing drawing, float width, float height, float pixelsPerUnit) =>
        Get(previous, drawing, width, height, pixelsPerUnit, isPreload: false);

    private Raster Get(Raster? previous, Drawing drawing, float width, float height, float pixelsPerUnit, bool isPreload)
    {
        (RasterSize size, float wantedPixelsPerUnit) = RasterSize.ForBox(drawing, width, height, pixelsPerUnit, WindowScale);

        // When a button changes its state, for example, its view requests another drawing and must not get the old picture.
        previous = previous?.Drawing.Equals(drawing) == true ? previous : null;

        // Slow drawings are not rendered again until the player has stopped resizing the window.
        bool canWait = drawing.IsSlow && WindowScale != settledWindowScale;
        if (previous is { IsReady: true }
            && (canWait || previous.Size.IsSimilarTo(size) && HasSuitableResolution(previous, wantedPixelsPerUnit)))
        {
            store.MarkAsUsed(previous);
            return previous;
        }

        Raster raster = store.GetOrAdd(drawing, size);
        store.MarkAsUsed(raster);
        bool inBackground = raster.IsReady || drawing.IsSlow || isPreload;
        bool isAlreadyBeingRendered = raster.IsBeingRendered && inBackground;
        if (!HasSuitableResolution(raster, wantedPixelsPerUnit) && !isAlreadyBeingRendered && size is { Width: > 0, Height: > 0 })
        {
            StartRendering(raster, drawing, wantedPixelsPerUnit, inBackground);
        }

        if (raster.IsReady)
        {
            return raster;
        }

        // If there is no previous picture: a box that appears enlarged has usually been preloaded in its normal size.
        Raster? substitute = previous is { IsReady: true }
            ? previous
            : store.Find(drawing, RasterSize.ForBox(drawing, width, height, WindowScale, WindowScale).Size);
        if (substitute is not { IsReady: true })
        {
            return raster;
        }

        store.MarkAsUsed(substitute);
        return substitute;
    }

    private bool HasSuitableResolution(Raster raster, float wantedPixelsPerUnit) =>
        raster.IsReady
        && raster.WindowScale == settledWindowScale
        && raster.PixelsPerUnit * 1.1f >= wantedPixelsPerUnit
        && raster.PixelsPerUnit <= wantedPixelsPerUnit * 5;

    private void StartRendering(Raster raster, Drawing drawing, float pixelsPerUnit, bool inBackground)
    {
        float pixels = (raster.Size.Width + 2 * raster.Margin) * (raster.Size.Height + 2 * raster.Margin) * pixelsPerUnit * pixelsPerUnit;
        if (host.Options.RenderPicturesSynchronously || !inBackground && pixels <= pixelBudget)
        {
            pixelBudget -= pixels;
            store.SetImage(raster, Render(raster, drawing, pixelsPerUnit), pixelsPerUnit, settledWindowScale);
            return;
        }

        if (!inBackground)
        {
            float previewPixels = Math.Max(MinPreviewPixels, pixelBudget / 2);
            float previewPixelsPerUnit = pixelsPerUnit * Math.Min(1, MathF.Sqrt(previewPixels / pixels));
            pixelBudget -= previewPixels;
            store.SetImage(raster, Render(raster, drawing, previewPixelsPerUnit), previewPixelsPerUnit, settledWindowScale);
            if (raster.IsBeingRendered)
            {
                return;
            }
        }

        float? windowScaleAtStart = settledWindowScale;
        raster.IsBeingRendered = true;
        PendingCount++;
        _ = Task.Run(async () =>
        {
            await renderThreadLimit.WaitAsync(renderCancellation.Token).ConfigureAwait(false);
            try
            {
                (SKImage, Silhouette?) rendered = Render(raster, drawing, pixelsPerUnit);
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
            store.SetImage(raster, rendered, pixelsPerUnit, windowScaleAtStart ?? settledWindowScale);
        }
    }

    // The tolerance prevents a rounding error from adding a pixel.
    private static int RoundUpToPixels(float length) => Math.Clamp((int)MathF.Ceiling(length - 0.02f), 1, 8192);

    private (SKImage, Silhouette?) Render(Raster raster, Drawing drawing, float pixelsPerUnit)
    {
        RasterSize size = raster.Size;
        float margin = raster.Margin;
        int width = RoundUpToPixels((size.Width + 2 * margin) * pixelsPerUnit);
        int height = RoundUpToPixels((size.Height + 2 * margin) * pixelsPerUnit);
        using SKSurface surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        SKCanvas canvas = surface.Canvas;
        canvas.Scale(width / (size.Width + 2 * margin), height / (size.Height + 2 * margin));
        canvas.Translate(margin, margin);
        drawing.Paint(canvas, size.Width, size.Height, Art);
        SKImage image = surface.Snapshot();
        return (image, Silhouette.FromImage(image));
    }

    internal void BeginFrame(float windowScale)
    {
        framesSinceResize = windowScale == WindowScale ? framesSinceResize + 1 : 0;
        store.BeginFrame(windowScale);
        pixelBudget = MaxPixelsPerFrame;
        if (settledWindowScale == null)
        {
            settledWindowScale = windowScale;
            store.SetWindowScaleOfAll(windowScale);
        }
        else if (settledWindowScale != windowScale && framesSinceResize >= ResizeDelayFrames)
        {
            // From now on, visible pictures are rendered again. The old pictures are shown until the new ones are ready.
            settledWindowScale = windowScale;
            framesSinceResize = 0;
            hasOutdatedPictures = true;
        }

        if (hasOutdatedPictures && framesSinceResize > 1 && PendingCount == 0)
        {
            hasOutdatedPictures = false;
            store.DiscardOutdated(settledWindowScale);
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

    /// <summary>Starts rendering a drawing that will be shown soon, in a node of the given scale on the canvas.</summary>
    public void Preload(Drawing drawing, float width, float height, float nodeScale = 1)
    {
        // With this option, pictures are rendered on the main thread when they are first drawn. Preloading would only add work.
        if (!host.Options.RenderPicturesSynchronously)
        {
            Get(null, drawing, width, height, WindowScale * nodeScale, isPreload: true);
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
        store.Clear();
    }
}
