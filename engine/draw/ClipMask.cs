using SkiaSharp;

namespace Korval.Engine;

/// <summary>Hides the parts of child nodes that lie outside this node's box. Hidden parts cannot be clicked.</summary>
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
            // Only a rotated clip needs soft edges, which make all drawing inside slower.
            canvas.ClipRect(box, antialias: canvas.TotalMatrix is not { SkewX: 0, SkewY: 0 });
            return;
        }

        roundRect ??= new();
        roundRect.SetRect(box, CornerRadius, CornerRadius);
        canvas.ClipRoundRect(roundRect, antialias: true);
    }

    protected override void OnDestroyed() => roundRect?.Dispose();
}
