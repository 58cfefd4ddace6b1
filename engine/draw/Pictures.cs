using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Turns drawings into pictures of the size that the screen needs, once: small ones at once, the game's art and all that
/// would hold up a frame beside the main thread. What has not been seen for long makes room.
/// </summary>
public sealed class Pictures : IDisposable
{
    // In pictures as large as the window.
    private const int Most = 20;

    // How many pixels are made in a frame at once. What is larger shows in a coarse form until it is there.
    private const float PixelsAtOnce = 1 << 17, CoarsePixels = 1 << 14;

    // In units of the canvas: art of its own size, and what is kept between two sides.
    private const float LargeArt = 600, Between = 8;

    // A window has its new size when nobody has pulled at it for so many frames.
    private const int Steady = 15;
    private readonly Host host;

    // By width and height in quarters of a unit, and the step in size.
    private readonly Dictionary<(Drawing, int Width, int Height, int Size), Raster> rasters = [];
    private readonly DrawingTools tools;
    private readonly SemaphoreSlim workers = new(Math.Max(1, Environment.ProcessorCount - 1));
    private readonly CancellationTokenSource closing = new();

    // The window's scale now, and the one for which pictures are made.
    private float pixelsPerUnit = 1, madeFor;
    private float pixelsLeft;
    private long frame, resized;
    private bool outgrown;

    internal Pictures(Host host)
    {
        this.host = host;
        Art = new(host.Options.AssetFolder, host.Log);
        Fonts = Fonts.In(host.Options.AssetFolder);
        tools = new(Fonts, Art);
    }

    public Art Art { get; }
    public Fonts Fonts { get; }

    /// <summary>What the pictures take of the memory.</summary>
    public long Bytes { get; private set; }

    /// <summary>Pictures that are still being made.</summary>
    public int Pending { get; private set; }

    /// <summary>The picture of a drawing for a box. Keep what you get and ask again with it each time you draw.</summary>
    public Raster Get(Raster? last, Drawing drawing, float width, float height, float scale) =>
        Get(last, drawing, width, height, scale, ahead: false);

    private Raster Get(Raster? last, Drawing drawing, float width, float height, float scale, bool ahead)
    {
        float wanted = scale <= pixelsPerUnit * 1.1f ? pixelsPerUnit : Math.Min(scale, pixelsPerUnit * 4); // a window that pops open is a little too large for a moment
        int size = drawing.IsSlow ? Share(ref width, ref height, ref wanted) : 0;
        float sides = drawing.PlainFrom(height);
        if (sides > 0 && width > 2 * sides + Between)
        {
            width = 2 * sides + Between;
        }
        else
        {
            sides = 0;
        }

        // A look that turned to another state asks for another drawing: the old one's picture must not stay.
        last = last?.Drawing.Equals(drawing) == true ? last : null;
        if (last is { Ready: true } && last.Size == size && last.Width == width && Math.Abs(last.Height - height) < 0.25f && Fits(last, wanted))
        {
            last.LastUsed = frame;
            return last;
        }

        (Drawing, int, int, int) key = (drawing, (int)MathF.Round(width * 4), (int)MathF.Round(height * 4), size);
        if (!rasters.TryGetValue(key, out Raster? raster))
        {
            raster = rasters[key] = new(drawing, width, height, size, sides);
        }

        raster.LastUsed = frame;
        bool beside = raster.Ready || drawing.IsSlow || ahead;
        if (!Fits(raster, wanted) && !(raster.Pending && beside) && width > 0 && height > 0)
        {
            Make(raster, drawing, wanted, beside);
        }

        return !raster.Ready && last is { Ready: true } ? last : raster;
    }

    // Art is kept in steps of two: neighbours in size share the larger one's picture. What fills a good part of the screen
    // has its own, which is drawn much quicker than a scaled one.
    private int Share(ref float width, ref float height, ref float wanted)
    {
        const float Width = 100; // of all of them, so that they differ in scale alone
        bool zoomed = wanted > pixelsPerUnit * 1.001f;
        wanted *= width / Width;
        height *= Width / width;
        width = Width;
        int pixels = (int)MathF.Ceiling(Math.Max(1, wanted * Width));
        return zoomed || wanted * Width < LargeArt * pixelsPerUnit ? BitOperations.Log2((uint)pixels) : pixels;
    }

    private bool Fits(Raster raster, float wanted) =>
        raster.Ready && raster.MadeFor == madeFor && raster.PixelsPerUnit * 1.1f >= wanted && raster.PixelsPerUnit <= wanted * 5;

    private void Make(Raster raster, Drawing drawing, float scale, bool beside)
    {
        float pixels = (raster.Width + 2 * raster.Margin) * (raster.Height + 2 * raster.Margin) * scale * scale;
        if (host.Options.PicturesAtOnce || !beside && pixels <= pixelsLeft)
        {
            pixelsLeft -= pixels;
            Take(raster, Render(raster, drawing, scale), scale, madeFor);
            return;
        }

        if (!beside)
        {
            float some = Math.Max(CoarsePixels, pixelsLeft / 2), coarse = scale * Math.Min(1, MathF.Sqrt(some / pixels));
            pixelsLeft -= some;
            Take(raster, Render(raster, drawing, coarse), coarse, madeFor);
            if (raster.Pending)
            {
                return;
            }
        }

        float window = madeFor;
        raster.Pending = true;
        Pending++;
        _ = Task.Run(async () =>
        {
            await workers.WaitAsync(closing.Token).ConfigureAwait(false);
            try
            {
                (SKImage, Silhouette?) made = Render(raster, drawing, scale);
                host.Post(() => Done(made));
            }
            catch (Exception fault)
            {
                host.Log.Error($"{drawing} cannot be drawn.", fault);
                host.Post(() => Pending--);
            }
            finally
            {
                workers.Release();
            }
        }, closing.Token);

        void Done((SKImage, Silhouette?) made)
        {
            Pending--;
            raster.Pending = false;
            Take(raster, made, scale, window > 0 ? window : madeFor);
        }
    }

    private long MostBytes => (long)(Most * 4 * Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit);

    private void Take(Raster raster, (SKImage Image, Silhouette? Silhouette) made, float scale, float window)
    {
        Drop(raster);
        raster.Show(made);
        (raster.PixelsPerUnit, raster.MadeFor) = (scale, window);
        Bytes += SizeOf(made.Image);
        if (Bytes > MostBytes)
        {
            MakeRoom();
        }
    }

    private void Drop(Raster raster)
    {
        if (raster.Image is { } image)
        {
            Bytes -= SizeOf(image);
            raster.Show(default);
        }
    }

    private static long SizeOf(SKImage image) => 4L * image.Width * image.Height;

    // A whole number stays one, also when it was worked out a little too large.
    private static int Pixels(float length) => Math.Clamp((int)MathF.Ceiling(length - 0.02f), 1, 8192);

    private (SKImage, Silhouette?) Render(Raster raster, Drawing drawing, float scale)
    {
        float margin = raster.Margin;
        int width = Pixels((raster.Width + 2 * margin) * scale), height = Pixels((raster.Height + 2 * margin) * scale);
        using SKSurface surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        SKCanvas canvas = surface.Canvas;
        canvas.Scale(width / (raster.Width + 2 * margin), height / (raster.Height + 2 * margin));
        canvas.Translate(margin, margin);
        drawing.Paint(canvas, raster.Width, raster.Height, tools);
        SKImage image = surface.Snapshot();
        return (image, Silhouette.Of(image));
    }

    internal void BeginFrame(float scale)
    {
        frame++;
        pixelsLeft = PixelsAtOnce;
        if (scale != pixelsPerUnit)
        {
            (pixelsPerUnit, resized) = (scale, frame);
        }

        if (madeFor == 0)
        {
            madeFor = scale;
            foreach (Raster early in rasters.Values)
            {
                early.MadeFor = scale;
            }
        }
        else if (madeFor != scale && frame - resized >= Steady)
        {
            // What is seen is made anew from now on; until then the old pictures do.
            (madeFor, resized, outgrown) = (scale, frame, true);
        }

        if (outgrown && frame > resized + 1 && Pending == 0)
        {
            outgrown = false;
            DropWhere(raster => raster.MadeFor != madeFor);
        }
    }

    // Beginning with what has not been seen for longest.
    private void MakeRoom() => DropWhere(raster => Bytes > MostBytes * 3 / 4 && raster.LastUsed < frame - 1);

    private void DropWhere(Func<Raster, bool> condition)
    {
        foreach (((Drawing, int, int, int) key, Raster raster) in rasters.OrderBy(entry => entry.Value.LastUsed).ToArray())
        {
            if (!raster.Pending && raster.Ready && condition(raster))
            {
                Drop(raster);
                rasters.Remove(key);
            }
        }
    }

    /// <summary>Starts making pictures that will be needed soon, at the size in which they will be seen.</summary>
    public void Prepare(params ReadOnlySpan<(string Name, float Width, float Height)> pictures)
    {
        foreach ((string name, float width, float height) in pictures)
        {
            Prepare(new ArtDrawing(name), width, height);
        }
    }

    /// <summary>The same for any drawing, seen at a scale.</summary>
    public void Prepare(Drawing drawing, float width, float height, float scale = 1)
    {
        // Where pictures are made on the spot they come when they are drawn, if they ever are.
        if (!host.Options.PicturesAtOnce)
        {
            Get(null, drawing, width, height, pixelsPerUnit * scale, ahead: true);
        }
    }

    /// <summary>The same for all that a screen will show first; it need not be part of the scene yet.</summary>
    public void Prepare(Node screen)
    {
        foreach (Component component in screen.Components)
        {
            if (component is Skin { Drawing: { } drawing })
            {
                Prepare(drawing, screen.Width, screen.Height);
            }
        }

        foreach (Node child in screen.Children)
        {
            if (child.Active)
            {
                Prepare(child);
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
        closing.Cancel();
        foreach (Raster raster in rasters.Values)
        {
            raster.Show(default);
        }

        rasters.Clear();
    }
}
