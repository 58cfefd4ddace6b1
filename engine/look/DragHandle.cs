using System.Numerics;

namespace Korval.Engine.Look;

/// <summary>Lets a window be dragged by this node; so much of it stays on the canvas.</summary>
public sealed class DragHandle : Component, IHitTarget
{
    public const float Stays = 60;

    /// <summary>What moves; without it the node itself.</summary>
    public Node? Moves { get; set; }

    /// <summary>The whole of it stays on the canvas.</summary>
    public bool StaysWhole { get; set; }
    public Action? Began { get; set; }
    public Action? Ended { get; set; }

    private Node Target => Moves ?? Node;

    // Of two fingers on one window the later one moves it.
    private Pointer? holder;

    protected internal override bool Takes(PointerStep step) => step == PointerStep.DragBegin;

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (step == PointerStep.DragBegin)
        {
            holder = pointer;
        }
        else if (holder != pointer)
        {
            return;
        }

        switch (step)
        {
            case PointerStep.DragBegin:
                Target.StopTweens("position");
                Began?.Invoke();
                break;
            case PointerStep.Drag:
                Target.CanvasPosition = Keep(Target.CanvasPosition + pointer.Delta);
                break;
            case PointerStep.DragEnd:
                Ended?.Invoke();
                break;
        }
    }

    private Vector2 Keep(Vector2 at)
    {
        Vector2 size = Target.Size * Vector2.Abs(Target.Scale);
        Vector2 before = size * Target.Pivot, after = size - before;
        Vector2 stays = StaysWhole ? size : Vector2.Min(size, new(Stays));
        return Vector2.Clamp(at, stays - after, new Vector2(Host.CanvasWidth, Host.CanvasHeight) - stays + before);
    }
}
