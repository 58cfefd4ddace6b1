using System.Numerics;

namespace Korval.Engine;

/// <summary>Selects a value between a minimum and a maximum by dragging, pressing or the arrow keys.</summary>
public sealed class Slider : Control, IHitTarget
{
    public const float KnobRadius = 18;
    private float value;

    public float Minimum { get; set; }
    public float Maximum { get; set; } = 1;
    public bool WholeNumbersOnly { get; set; }

    /// <summary>Called when the value changes, including changes from code.</summary>
    public Action<float>? Changed { get; set; }

    public float Value
    {
        get => value;
        set
        {
            float newValue = Math.Clamp(WholeNumbersOnly ? MathF.Round(value) : value, Minimum, Math.Max(Minimum, Maximum));
            if (newValue != this.value && !float.IsNaN(newValue))
            {
                this.value = newValue;
                Changed?.Invoke(newValue);
            }
        }
    }

    /// <summary>The position of the value between minimum and maximum, from 0 to 1.</summary>
    public float Fraction => Maximum > Minimum ? (value - Minimum) / (Maximum - Minimum) : 0;

    /// <summary>At least the radius of the knob, because half of the knob lies outside the node at the minimum and the maximum.</summary>
    public override float HitMargin => Math.Max(KnobRadius, base.HitMargin);

    // The margin for the knob only applies on the left and right, because other controls can lie above and below.
    bool IHitTarget.IsHit(Vector2 point) => Math.Abs(point.Y - Node.Height / 2) <= Node.Height / 2 + base.HitMargin;

    protected internal override bool Accepts(PointerEvent pointerEvent) =>
        base.Accepts(pointerEvent) || pointerEvent == PointerEvent.DragBegin;

    // The press has already moved the knob, so each further movement is a drag.
    protected internal override float GetDragDistance(Vector2 movement) => float.PositiveInfinity;

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        base.OnPointer(pointerEvent, pointer);
        if (pointerEvent is PointerEvent.Press or PointerEvent.Drag && AcceptsInput)
        {
            float fraction = Node.FromCanvasPoint(pointer.Position).X / Math.Max(1, Node.Width);
            Value = Minimum + (Maximum - Minimum) * Math.Clamp(fraction, 0, 1);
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
