namespace Korval.Engine;

/// <summary>
/// Reports clicks and hovering on a node that is not a control. Without callbacks, it makes its node part of the control around it: a
/// press on the name below a round button then reaches the button.
/// </summary>
public sealed class PointerListener : Component, IHitTarget
{
    public Action? Clicked { get; set; }
    public Action? Entered { get; set; }
    public Action? Exited { get; set; }

    protected internal override bool Accepts(PointerEvent pointerEvent) => pointerEvent switch
    {
        PointerEvent.Click => Clicked != null,
        PointerEvent.Enter => Entered != null || Exited != null,
        _ => false,
    };

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        Action? callback = pointerEvent switch
        {
            PointerEvent.Click => Clicked,
            PointerEvent.Enter => Entered,
            PointerEvent.Leave => Exited,
            _ => null,
        };
        callback?.Invoke();
    }
}
