/*
 * Turns pointer steps on a node into optional callbacks; the callbacks that are set decide which
 * steps it takes.
 */
namespace Korval.Engine;

/// <summary>Lets a behaviour hear of the pointer on a node that is no control.</summary>
public sealed class Touch : Component, IHitTarget
{
    public Action? Clicked { get; set; }
    public Action? Entered { get; set; }
    public Action? Left { get; set; }

    /// <summary>
    /// Left alone is enough to take Enter, although OnPointer then finds no callback for that step.
    /// </summary>
    protected internal override bool Takes(PointerStep step) => step switch
    {
        PointerStep.Click => Clicked != null,
        PointerStep.Enter => Entered != null || Left != null,
        _ => false,
    };

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        Action? act = step switch
        {
            PointerStep.Click => Clicked,
            PointerStep.Enter => Entered,
            PointerStep.Leave => Left,
            _ => null,
        };
        act?.Invoke();
    }
}
