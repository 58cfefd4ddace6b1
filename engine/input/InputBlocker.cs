using System.Numerics;

namespace Korval.Engine;

/// <summary>Stops presses, drags and wheel events from reaching what lies behind its node, such as the scrim behind a window.</summary>
public sealed class InputBlocker : Component, IHitTarget
{
    /// <summary>Called on a click. Used to close a window when the player clicks outside it.</summary>
    public Action? Clicked { get; set; }

    protected internal override bool Accepts(PointerEvent pointerEvent) =>
        pointerEvent is PointerEvent.Press or PointerEvent.Click or PointerEvent.DragBegin or PointerEvent.Wheel;

    protected internal override float GetDragDistance(Vector2 movement) => 0; // so that a moving pointer can click the buttons of a window

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        if (pointerEvent == PointerEvent.Click)
        {
            Clicked?.Invoke();
        }
    }
}
