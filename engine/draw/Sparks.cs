/*
 * Burst gives each spark its random start values once, and nothing moves it afterwards: Draw works
 * out place, angle and fade from the spark's age. OnUpdate only drops sparks whose life is over.
 * Gravity and Drag are read while drawing, so changing them also bends the path of sparks already
 * in the air, whereas a spark's own speed, size and life are fixed at the burst.
 */
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>A handful of small pictures that fly off, turn, fall and fade.</summary>
public sealed class Sparks : Component
{
    private struct Spark
    {
        public Vector2 Position, Speed;
        public float Angle, Spin, Size;
        public double Born, Life;
        public int Picture;
    }

    private readonly List<Spark> sparks = [];
    private Raster?[] rasters = [];
    private ArtDrawing[] drawings = [];

    /// <summary>Names of the pictures that fly.</summary>
    public string[] Pictures
    {
        get;
        // Spark.Picture is an index into both arrays, so they are replaced together and keep the
        // order of the names.
        set
        {
            field = value;
            rasters = new Raster?[value.Length];
            drawings = [.. value.Select(static name => new ArtDrawing(name))];
        }
    } = [];
    public float Size { get; set; } = 28;
    public float Speed { get; set; } = 420;

    /// <summary>Units a second each second, downwards.</summary>
    public float Gravity { get; set; } = 600;
    public double Life { get; set; } = 1.4;

    /// <summary>The air holds them back: none gets further than its speed divided by this, and then it only falls.</summary>
    public float Drag { get; set; }

    /// <summary>Throws so many from the middle of the node in all directions.</summary>
    public void Burst(int count)
    {
        Random random = Host.Random;
        for (int i = 0; i < count && Pictures.Length > 0; i++)
        {
            (float sin, float cos) = MathF.SinCos((float)random.NextDouble() * MathF.Tau);
            // Between 0.4 and 1 times Speed, so 168 to 420 by default. Subtracting 0.4 of Speed
            // from the vertical part below tilts the burst upwards.
            float speed = Speed * (0.4f + 0.6f * (float)random.NextDouble());
            sparks.Add(new()
            {
                Position = Node.Size / 2,
                Speed = new(cos * speed, sin * speed - Speed * 0.4f),
                Angle = (float)random.NextDouble() * 360,
                Spin = ((float)random.NextDouble() - 0.5f) * 720,
                Size = Size * (0.7f + 0.6f * (float)random.NextDouble()),
                Born = Host.Now,
                Life = Life * (0.7 + 0.3 * random.NextDouble()),
                Picture = random.Next(Pictures.Length),
            });
        }
    }

    protected override void OnUpdate(double seconds)
    {
        // Runs backwards, so that RemoveAt only shifts sparks that are already checked.
        for (int i = sparks.Count - 1; i >= 0; i--)
        {
            if (Host.Now >= sparks[i].Born + sparks[i].Life)
            {
                sparks.RemoveAt(i);
            }
        }
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        for (int i = 0; i < sparks.Count; i++)
        {
            Spark spark = sparks[i];
            float age = (float)(Host.Now - spark.Born);
            // With a Drag of 2, the first second counts as 0.43 seconds of flight. The fall is
            // added separately and is not held back.
            float flown = Drag > 0 ? (1 - MathF.Exp(-Drag * age)) / Drag : age;
            Vector2 at = spark.Position + spark.Speed * flown + new Vector2(0, Gravity * age * age / 2);
            // Stays 1 until the last 0.4 seconds: with a life of 1.4, an age of 1.2 gives 0.5.
            float fade = Math.Clamp((float)(spark.Life - age) / 0.4f, 0, 1);
            ref Raster? raster = ref rasters[spark.Picture];
            // Sparks with the same picture share one raster, requested at the common Size; the box
            // below scales it to each spark's own size.
            raster = painter.Pictures.Get(raster, drawings[spark.Picture], Size, Size, painter.Scale);
            int saved = canvas.Save();
            canvas.Translate(at.X, at.Y);
            canvas.RotateDegrees(spark.Angle + spark.Spin * age);
            float half = spark.Size / 2;
            painter.Draw(raster, new SKRect(-half, -half, half, half), alpha * fade);
            canvas.RestoreToCount(saved);
        }
    }
}
