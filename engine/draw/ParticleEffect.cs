using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Small pictures that fly apart, spin, fall and fade out.</summary>
public sealed class ParticleEffect : Component
{
    private struct Particle
    {
        public Vector2 StartPosition, StartVelocity;
        public float StartAngle, RotationSpeed, Size;
        public double StartTime, LifeSeconds;
        public int PictureIndex;
    }

    private readonly List<Particle> particles = [];
    private Raster?[] rasters = [];
    private ArtDrawing[] drawings = [];

    /// <summary>Each particle shows one of these pictures, selected at random.</summary>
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

    /// <summary>Downward acceleration, in units per second squared.</summary>
    public float Gravity { get; set; } = 600;
    public double LifeSeconds { get; set; } = 1.4;

    /// <summary>
    /// How strongly the air slows the particles down; 0 is not at all. Apart from its fall, a particle flies at most this far: the start
    /// speed divided by this value.
    /// </summary>
    public float AirResistance { get; set; }

    /// <summary>Adds particles that fly from the centre of the node in all directions.</summary>
    public void EmitParticles(int count)
    {
        Random random = Host.Random;
        for (int i = 0; i < count && PictureNames.Length > 0; i++)
        {
            (float sin, float cos) = MathF.SinCos((float)random.NextDouble() * MathF.Tau);
            float speed = StartSpeed * (0.4f + 0.6f * (float)random.NextDouble());
            particles.Add(new()
            {
                StartPosition = Node.Size / 2,
                StartVelocity = new(cos * speed, sin * speed - StartSpeed * 0.4f),
                StartAngle = (float)random.NextDouble() * 360,
                RotationSpeed = ((float)random.NextDouble() - 0.5f) * 720,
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
            float effectiveSeconds = AirResistance > 0 ? (1 - MathF.Exp(-AirResistance * age)) / AirResistance : age;
            Vector2 position = particle.StartPosition + particle.StartVelocity * effectiveSeconds + new Vector2(0, Gravity * age * age / 2);
            float opacity = Math.Clamp((float)(particle.LifeSeconds - age) / 0.4f, 0, 1);
            ref Raster? raster = ref rasters[particle.PictureIndex];
            raster = painter.Pictures.Get(raster, drawings[particle.PictureIndex], Size, Size, painter.Scale);
            int saved = canvas.Save();
            canvas.Translate(position.X, position.Y);
            canvas.RotateDegrees(particle.StartAngle + particle.RotationSpeed * age);
            float halfSize = particle.Size / 2;
            painter.Draw(raster, new SKRect(-halfSize, -halfSize, halfSize, halfSize), alpha * opacity);
            canvas.RestoreToCount(saved);
        }
    }
}
