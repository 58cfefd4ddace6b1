using SkiaSharp;

namespace Korval.Reels;

/// <summary>Small pictures that rotate and fall across the node while it is active.</summary>
public sealed class FallingPictures(params string[] pictures) : Component
{
    private const double FallSeconds = 2; // the average time from the top to the bottom; each picture is a little faster or slower
    private readonly ArtDrawing[] drawings = [.. pictures.Select(static name => new ArtDrawing(name))];
    private readonly Raster?[] rasters = new Raster?[pictures.Length];
    private double startTime;

    public int Count { get; init; } = 30;

    /// <summary>The minimum and maximum width of a picture.</summary>
    public (float Min, float Max) PictureWidth { get; init; } = (34, 54);

    /// <summary>A range of x positions in which no pictures fall, so that text there stays readable.</summary>
    public (float From, float To) HorizontalGap { get; init; }

    protected override void OnEnable() => startTime = Host.Now;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        for (int i = 0; i < Count; i++)
        {
            // Each picture has its own position, delay and size, which stay the same every time it falls.
            int pictureIndex = i + 100 * Count; // two components with different counts get different patterns
            float horizontalFraction = GetRandomFraction(pictureIndex, 1);
            float size = PictureWidth.Min + (PictureWidth.Max - PictureWidth.Min) * GetRandomFraction(pictureIndex, 2);
            double durationFactor = 0.8 + 0.5 * GetRandomFraction(pictureIndex, 3);
            double progress = (Host.Now - startTime) / FallSeconds / durationFactor - GetRandomFraction(pictureIndex, 4);
            if (progress < 0)
            {
                continue;
            }

            float x = horizontalFraction * (box.Width - HorizontalGap.To + HorizontalGap.From);
            float y = -size + (box.Height + 2 * size) * (float)(progress % 1);
            x += x > HorizontalGap.From && HorizontalGap.To > 0 ? HorizontalGap.To - HorizontalGap.From : 0;
            ref Raster? raster = ref rasters[i % drawings.Length];
            raster = painter.Pictures.Get(raster, drawings[i % drawings.Length], PictureWidth.Max, PictureWidth.Max, painter.Scale);
            int saved = painter.Canvas.Save();
            painter.Canvas.Translate(x, y);
            painter.Canvas.RotateDegrees((float)(progress * 360 * (GetRandomFraction(pictureIndex, 5) - 0.5f) * 3));
            painter.Draw(raster, new(-size / 2, -size / 2, size / 2, size / 2), alpha);
            painter.Canvas.RestoreToCount(saved);
        }
    }

    private static float GetRandomFraction(int pictureIndex, int seed) =>
        (float)((pictureIndex * 0.6180339887 * (seed * 2 + 1) + seed * 0.37) % 1);
}
