namespace Korval.Engine;

/// <summary>Covers what lies behind: presses end here. The scrim behind windows is one.</summary>
public sealed class InputBlocker : Component, IHitTarget
{
    /// <summary>For windows that need no answer: a press beside them closes them.</summary>
    public Action? Clicked { get; set; }

    protected internal override bool Accepts(PointerEvent step) => step is PointerEvent.Press or PointerEvent.Click or PointerEvent.DragBegin or PointerEvent.Wheel;

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        if (step == PointerEvent.Click)
        {
            Clicked?.Invoke();
        }
    }
}
