using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>A handful of small pictures that fly off, turn, fall and fade.</summary>
public sealed class ParticleEffect : Component
{
    private struct Particle
    {
        public Vector2 Position, Velocity;
        public float Angle, Spin, Size;
        public double StartTime, LifeSeconds;
        public int PictureIndex;
    }

    private readonly List<Particle> particles = [];
    private Raster?[] rasters = [];
    private ArtDrawing[] drawings = [];

    /// <summary>Names of the pictures that fly.</summary>
    public string[] PictureNames
    {
        get;
        set
        {
            field = value;
            rasters = new Raster?[value.Length];
            drawings = [.. value.Select(static name => new ArtDrawing(name))];
        }
    } = [];
    public float Size { get; set; } = 28;
    public float StartSpeed { get; set; } = 420;

    /// <summary>Units a second each second, downwards.</summary>
    public float Gravity { get; set; } = 600;
    public double LifeSeconds { get; set; } = 1.4;

    /// <summary>The air holds them back: none gets further than its speed divided by this, and then it only falls.</summary>
    public float Drag { get; set; }

    /// <summary>Throws so many from the middle of the node in all directions.</summary>
    public void Burst(int count)
    {
        Random random = Host.Random;
        for (int i = 0; i < count && PictureNames.Length > 0; i++)
        {
            (float sin, float cos) = MathF.SinCos((float)random.NextDouble() * MathF.Tau);
            float speed = StartSpeed * (0.4f + 0.6f * (float)random.NextDouble());
            particles.Add(new()
            {
                Position = Node.Size / 2,
                Velocity = new(cos * speed, sin * speed - StartSpeed * 0.4f),
                Angle = (float)random.NextDouble() * 360,
                Spin = ((float)random.NextDouble() - 0.5f) * 720,
                Size = Size * (0.7f + 0.6f * (float)random.NextDouble()),
                StartTime = Host.Now,
                LifeSeconds = LifeSeconds * (0.7 + 0.3 * random.NextDouble()),
                PictureIndex = random.Next(PictureNames.Length),
            });
        }
    }

    protected override void OnUpdate(double seconds)
    {
        for (int i = particles.Count - 1; i >= 0; i--)
        {
            if (Host.Now >= particles[i].StartTime + particles[i].LifeSeconds)
            {
                particles.RemoveAt(i);
            }
        }
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        for (int i = 0; i < particles.Count; i++)
        {
            Particle particle = particles[i];
            float age = (float)(Host.Now - particle.StartTime);
            float flown = Drag > 0 ? (1 - MathF.Exp(-Drag * age)) / Drag : age;
            Vector2 at = particle.Position + particle.Velocity * flown + new Vector2(0, Gravity * age * age / 2);
            float fade = Math.Clamp((float)(particle.LifeSeconds - age) / 0.4f, 0, 1);
            ref Raster? raster = ref rasters[particle.PictureIndex];
            raster = painter.Pictures.Get(raster, drawings[particle.PictureIndex], Size, Size, painter.Scale);
            int saved = canvas.Save();
            canvas.Translate(at.X, at.Y);
            canvas.RotateDegrees(particle.Angle + particle.Spin * age);
            float half = particle.Size / 2;
            painter.Draw(raster, new SKRect(-half, -half, half, half), alpha * fade);
            canvas.RestoreToCount(saved);
        }
    }
}
