namespace Korval.Engine;

/// <summary>Covers what lies behind: presses end here. The scrim behind windows is one.</summary>
public sealed class Cover : Component, IHitTarget
{
    /// <summary>For windows that need no answer: a press beside them closes them.</summary>
    public Action? Clicked { get; set; }

    protected internal override bool Takes(PointerStep step) => step is PointerStep.Press or PointerStep.Click or PointerStep.DragBegin or PointerStep.Wheel;

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (step == PointerStep.Click)
        {
            Clicked?.Invoke();
        }
    }
}
