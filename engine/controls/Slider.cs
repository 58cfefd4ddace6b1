using System.Numerics;

namespace Korval.Engine;

/// <summary>A value between two ends, chosen by dragging, pressing or the arrow keys.</summary>
public sealed class Slider : Control, IHitTarget
{
    public const float KnobRadius = 18;
    private float value;

    public float Minimum { get; set; }
    public float Maximum { get; set; } = 1;
    public bool WholeNumbersOnly { get; set; }

    /// <summary>Also told of changes by code.</summary>
    public Action<float>? Changed { get; set; }

    public float Value
    {
        get => value;
        set
        {
            float next = Math.Clamp(WholeNumbersOnly ? MathF.Round(value) : value, Minimum, Math.Max(Minimum, Maximum));
            if (next != this.value && !float.IsNaN(next))
            {
                this.value = next;
                Changed?.Invoke(next);
            }
        }
    }

    /// <summary>From 0 to 1.</summary>
    public float Fraction => Maximum > Minimum ? (value - Minimum) / (Maximum - Minimum) : 0;

    /// <summary>At either end half of the knob lies beside the node.</summary>
    public override float HitMargin => Math.Max(KnobRadius, base.HitMargin);

    // Above and below there may be something else.
    bool IHitTarget.IsHit(Vector2 point) => Math.Abs(point.Y - Node.Height / 2) <= Node.Height / 2 + base.HitMargin;

    protected internal override bool Accepts(PointerEvent step) => base.Accepts(step) || step == PointerEvent.DragBegin;

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        if (step is PointerEvent.Press or PointerEvent.Drag && AcceptsInput)
        {
            float share = Node.FromCanvasPoint(pointer.Position).X / Math.Max(1, Node.Width);
            Value = Minimum + (Maximum - Minimum) * Math.Clamp(share, 0, 1);
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers modifiers)
    {
        float step = WholeNumbersOnly ? 1 : (Maximum - Minimum) / 20;
        switch (key)
        {
            case Key.Left:
                Value -= step;
                return true;
            case Key.Right:
                Value += step;
                return true;
            case Key.Home:
                Value = Minimum;
                return true;
            case Key.End:
                Value = Maximum;
                return true;
            default:
                return false;
        }
    }
}
