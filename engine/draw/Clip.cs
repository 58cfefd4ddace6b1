using SkiaSharp;

namespace Korval.Engine;

/// <summary>The children are seen, and can be pressed, only inside the node's box.</summary>
public sealed class Clip : Component
{
    private SKRoundRect? round;

    public Clip() { }

    public Clip(float radius) => Radius = radius;

    public float Radius { get; set; }

    protected override void OnCreated() => Node.Clip = this;

    internal void Apply(SKCanvas canvas, SKRect box)
    {
        if (Radius <= 0)
        {
            canvas.ClipRect(box, antialias: canvas.TotalMatrix is not { SkewX: 0, SkewY: 0 }); // in one with soft edges all is drawn more slowly
            return;
        }

        round ??= new();
        round.SetRect(box, Radius, Radius);
        canvas.ClipRoundRect(round, antialias: true);
    }

    protected override void OnDestroyed() => round?.Dispose();
}
