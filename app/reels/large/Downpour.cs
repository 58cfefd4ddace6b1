using SkiaSharp;

namespace Korval.Reels;

/// <summary>Small pictures that fall over the whole node and turn, for as long as it is seen.</summary>
public sealed class Downpour(params string[] pictures) : Component
{
    private const double Seconds = 2; // from the upper edge to the lower one
    private readonly ArtDrawing[] drawings = [.. pictures.Select(static name => new ArtDrawing(name))];
    private readonly Raster?[] rasters = new Raster?[pictures.Length];
    private double began;

    public int Count { get; init; } = 30;

    /// <summary>Least and greatest width.</summary>
    public (float Least, float Most) Size { get; init; } = (34, 54);

    /// <summary>Here nothing falls, from left to right: what is written there wants to be read.</summary>
    public (float From, float To) Free { get; init; }

    protected override void OnEnable() => began = Host.Now;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        for (int i = 0; i < Count; i++)
        {
            // Every piece has its own place, moment and size, the same each time round.
            int piece = i + 100 * Count; // two of them over each other differ
            float place = Share(piece, 1), size = Size.Least + (Size.Most - Size.Least) * Share(piece, 2);
            double way = (Host.Now - began) / Seconds / (0.8 + 0.5 * Share(piece, 3)) - Share(piece, 4);
            if (way < 0)
            {
                continue;
            }

            float x = place * (box.Width - Free.To + Free.From), y = -size + (box.Height + 2 * size) * (float)(way % 1);
            x += x > Free.From && Free.To > 0 ? Free.To - Free.From : 0;
            ref Raster? raster = ref rasters[i % drawings.Length];
            raster = painter.Pictures.Get(raster, drawings[i % drawings.Length], Size.Most, Size.Most, painter.Scale);
            int saved = painter.Canvas.Save();
            painter.Canvas.Translate(x, y);
            painter.Canvas.RotateDegrees((float)(way * 360 * (Share(piece, 5) - 0.5f) * 3));
            painter.Draw(raster, new(-size / 2, -size / 2, size / 2, size / 2), alpha);
            painter.Canvas.RestoreToCount(saved);
        }
    }

    private static float Share(int piece, int what) => (float)((piece * 0.6180339887 * (what * 2 + 1) + what * 0.37) % 1);
}
