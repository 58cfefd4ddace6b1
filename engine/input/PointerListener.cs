namespace Korval.Engine;

/// <summary>Lets a behaviour hear of the pointer on a node that is no control.</summary>
public sealed class PointerListener : Component, IHitTarget
{
    public Action? Clicked { get; set; }
    public Action? Entered { get; set; }
    public Action? Exited { get; set; }

    protected internal override bool Accepts(PointerEvent step) => step switch
    {
        PointerEvent.Click => Clicked != null,
        PointerEvent.Enter => Entered != null || Exited != null,
        _ => false,
    };

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        Action? act = step switch
        {
            PointerEvent.Click => Clicked,
            PointerEvent.Enter => Entered,
            PointerEvent.Leave => Exited,
            _ => null,
        };
        act?.Invoke();
    }
}
