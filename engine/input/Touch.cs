namespace Korval.Engine;

/// <summary>Lets a behaviour follow a pointer on a node. Only the steps that have a listener are taken.</summary>
public sealed class Touch : Component, IHitTarget
{
    public Action<Pointer>? Pressed { get; set; }
    public Action<Pointer>? Released { get; set; }
    public Action<Pointer>? Clicked { get; set; }
    public Action<Pointer>? Entered { get; set; }
    public Action<Pointer>? Left { get; set; }
    public Action<Pointer>? DragBegan { get; set; }
    public Action<Pointer>? Dragged { get; set; }
    public Action<Pointer>? DragEnded { get; set; }
    public Action<Pointer>? Wheeled { get; set; }
    public float HitMargin { get; set; }

    private Action<Pointer>? this[PointerStep step] => step switch
    {
        PointerStep.Press => Pressed,
        PointerStep.Release => Released,
        PointerStep.Click => Clicked,
        PointerStep.Enter => Entered,
        PointerStep.Leave => Left,
        PointerStep.DragBegin => DragBegan,
        PointerStep.Drag => Dragged,
        PointerStep.DragEnd => DragEnded,
        _ => Wheeled,
    };

    protected internal override bool Takes(PointerStep step) => step switch
    {
        PointerStep.Press => Pressed != null || Released != null,
        PointerStep.Enter => Entered != null || Left != null,
        PointerStep.DragBegin => DragBegan != null || Dragged != null || DragEnded != null,
        _ => this[step] != null,
    };

    protected internal override void OnPointer(PointerStep step, Pointer pointer) => this[step]?.Invoke(pointer);
}
