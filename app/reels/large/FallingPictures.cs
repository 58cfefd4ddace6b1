using SkiaSharp;

namespace Korval.Reels;

/// <summary>Small pictures that fall over the whole node and turn, for as long as it is seen.</summary>
public sealed class FallingPictures(params string[] pictures) : Component
{
    private const double FallSeconds = 2; // from the upper edge to the lower one
    private readonly ArtDrawing[] drawings = [.. pictures.Select(static name => new ArtDrawing(name))];
    private readonly Raster?[] rasters = new Raster?[pictures.Length];
    private double startTime;

    public int Count { get; init; } = 30;

    /// <summary>Least and greatest width.</summary>
    public (float Min, float Max) Size { get; init; } = (34, 54);

    /// <summary>Here nothing falls, from left to right: what is written there wants to be read.</summary>
    public (float From, float To) EmptyRange { get; init; }

    protected override void OnEnable() => startTime = Host.Now;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        for (int i = 0; i < Count; i++)
        {
            // Every piece has its own place, moment and size, the same each time round.
            int piece = i + 100 * Count; // two of them over each other differ
            float place = RandomFraction(piece, 1), size = Size.Min + (Size.Max - Size.Min) * RandomFraction(piece, 2);
            double way = (Host.Now - startTime) / FallSeconds / (0.8 + 0.5 * RandomFraction(piece, 3)) - RandomFraction(piece, 4);
            if (way < 0)
            {
                continue;
            }

            float x = place * (box.Width - EmptyRange.To + EmptyRange.From), y = -size + (box.Height + 2 * size) * (float)(way % 1);
            x += x > EmptyRange.From && EmptyRange.To > 0 ? EmptyRange.To - EmptyRange.From : 0;
            ref Raster? raster = ref rasters[i % drawings.Length];
            raster = painter.Pictures.Get(raster, drawings[i % drawings.Length], Size.Max, Size.Max, painter.Scale);
            int saved = painter.Canvas.Save();
            painter.Canvas.Translate(x, y);
            painter.Canvas.RotateDegrees((float)(way * 360 * (RandomFraction(piece, 5) - 0.5f) * 3));
            painter.Draw(raster, new(-size / 2, -size / 2, size / 2, size / 2), alpha);
            painter.Canvas.RestoreToCount(saved);
        }
    }

    private static float RandomFraction(int pictureIndex, int seed) => (float)((pictureIndex * 0.6180339887 * (seed * 2 + 1) + seed * 0.37) % 1);
}
