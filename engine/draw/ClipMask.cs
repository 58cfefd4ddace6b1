using SkiaSharp;

namespace Korval.Engine;

/// <summary>The children are seen, and can be pressed, only inside the node's box.</summary>
public sealed class ClipMask : Component
{
    private SKRoundRect? roundRect;

    public ClipMask() { }

    public ClipMask(float radius) => CornerRadius = radius;

    public float CornerRadius { get; set; }

    protected override void OnCreated() => Node.Clip = this;

    internal void Apply(SKCanvas canvas, SKRect box)
    {
        if (CornerRadius <= 0)
        {
            canvas.ClipRect(box, antialias: canvas.TotalMatrix is not { SkewX: 0, SkewY: 0 }); // in one with soft edges all is drawn more slowly
            return;
        }

        roundRect ??= new();
        roundRect.SetRect(box, CornerRadius, CornerRadius);
        canvas.ClipRoundRect(roundRect, antialias: true);
    }

    protected override void OnDestroyed() => roundRect?.Dispose();
}
