using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>A drawing as a picture of one size. Empty until it has been made.</summary>
public sealed class Raster(Drawing drawing, float width, float height, int size)
{
    internal Drawing Drawing { get; } = drawing;
    internal float Width { get; } = width;
    internal float Height { get; } = height;
    internal float Margin { get; } = drawing.Margin;
    internal int Size { get; } = size;
    internal float PixelsPerUnit { get; set; }
    internal SKImage? Image { get; set; }
    internal long LastUsed { get; set; }
    internal bool Pending { get; set; }

    public bool Ready => Image != null;
}

/// <summary>
/// Turns drawings into pictures of the size that the screen needs, once: quick ones at once, the game's art beside the
/// main thread. What has not been seen for long makes room.
/// </summary>
public sealed class Pictures : IDisposable
{
    private const long MaximumBytes = 400L << 20;
    private readonly Host host;
    private readonly Dictionary<(Drawing, int, int, int), Raster> rasters = [];
    private readonly DrawingTools tools;
    private readonly SemaphoreSlim workers = new(Math.Max(1, Environment.ProcessorCount - 1));
    private readonly CancellationTokenSource closing = new();
    private float pixelsPerUnit = 1;
    private long frame;
    private long bytes;

    internal Pictures(Host host)
    {
        this.host = host;
        Art = new(host.Options.AssetFolder, host.Log);
        Fonts = Fonts.In(host.Options.AssetFolder);
        tools = new(Fonts, Art);
    }

    public Art Art { get; }
    public Fonts Fonts { get; }

    /// <summary>Pictures that are still being made.</summary>
    public int Pending { get; private set; }

    /// <summary>The picture of a drawing for a box. Keep what you get and ask again with it each time you draw.</summary>
    public Raster Get(Raster? last, Drawing drawing, float width, float height, float scale) =>
        Get(last, drawing, width, height, scale, ahead: false);

    private Raster Get(Raster? last, Drawing drawing, float width, float height, float scale, bool ahead)
    {
        float wanted = Math.Max(pixelsPerUnit, Math.Min(scale, pixelsPerUnit * 4));
        int size = 0;
        if (drawing.IsSlow)
        {
            // Art is kept in steps of two: neighbours in size share the larger one's picture.
            wanted *= width / 100;
            height *= 100 / width;
            width = 100;
            size = BitOperations.Log2((uint)Math.Max(1, wanted * 100));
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
            raster = rasters[key] = new(drawing, width, height, size);
        }

        raster.LastUsed = frame;
        if (!Fits(raster, wanted) && !(raster.Pending && (drawing.IsSlow || ahead)) && width > 0 && height > 0)
        {
            Make(raster, drawing, wanted, drawing.IsSlow || ahead);
        }

        return !raster.Ready && last is { Ready: true } ? last : raster;
    }

    private static bool Fits(Raster raster, float wanted) =>
        raster.Ready && raster.PixelsPerUnit * 1.1f >= wanted && raster.PixelsPerUnit <= wanted * 5;

    private void Make(Raster raster, Drawing drawing, float scale, bool beside)
    {
        if (!beside || host.Options.PicturesAtOnce)
        {
            Take(raster, Render(raster, drawing, scale), scale);
            return;
        }

        raster.Pending = true;
        Pending++;
        _ = Task.Run(async () =>
        {
            await workers.WaitAsync(closing.Token).ConfigureAwait(false);
            try
            {
                SKImage image = Render(raster, drawing, scale);
                host.Post(() => Done(image));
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

        void Done(SKImage image)
        {
            Pending--;
            raster.Pending = false;
            Take(raster, image, scale);
        }
    }

    private void Take(Raster raster, SKImage image, float scale)
    {
        bytes += SizeOf(image) - (raster.Image is { } old ? SizeOf(old) : 0);
        raster.Image?.Dispose();
        raster.Image = image;
        raster.PixelsPerUnit = scale;
    }

    private static long SizeOf(SKImage image) => 4L * image.Width * image.Height;

    private SKImage Render(Raster raster, Drawing drawing, float scale)
    {
        float margin = raster.Margin;
        int width = Math.Clamp((int)MathF.Ceiling((raster.Width + 2 * margin) * scale), 1, 8192);
        int height = Math.Clamp((int)MathF.Ceiling((raster.Height + 2 * margin) * scale), 1, 8192);
        using SKSurface surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        SKCanvas canvas = surface.Canvas;
        canvas.Scale(width / (raster.Width + 2 * margin), height / (raster.Height + 2 * margin));
        canvas.Translate(margin, margin);
        drawing.Paint(canvas, raster.Width, raster.Height, tools);
        return surface.Snapshot();
    }

    internal void BeginFrame(float scale)
    {
        frame++;
        pixelsPerUnit = scale;
        if (bytes > MaximumBytes && frame % 60 == 0)
        {
            MakeRoom();
        }
    }

    private void MakeRoom()
    {
        foreach (((Drawing, int, int, int) key, Raster raster) in rasters.OrderBy(entry => entry.Value.LastUsed).ToArray())
        {
            if (bytes <= MaximumBytes / 2 || raster.LastUsed >= frame - 60)
            {
                return;
            }

            if (raster is { Pending: false, Image: { } image })
            {
                bytes -= SizeOf(image);
                image.Dispose();
                raster.Image = null;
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
            raster.Image?.Dispose();
            raster.Image = null;
        }

        rasters.Clear();
    }
}
