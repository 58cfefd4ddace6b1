using System.Numerics;

namespace Korval.Look;

/// <summary>Lets a window be dragged by this node, which stays within reach.</summary>
public sealed class DragHandle : Component, IHitTarget
{
    /// <summary>How much of the handle's upper end stays on the canvas.</summary>
    public const float Stays = 60;

    // Of two fingers on one window the later one moves it.
    private Pointer? holder;
    private Vector2 grabbed;

    /// <summary>What moves; without it the node itself.</summary>
    public Node? Moves { get; set; }

    /// <summary>The whole of what moves stays on the canvas.</summary>
    public bool StaysWhole { get; set; }

    /// <summary>It stays where it is, however it is pulled.</summary>
    public bool Held { get; set; }
    public Action? Began { get; set; }
    public Action? Ended { get; set; }

    private Node Target => Moves ?? Node;

    protected override bool Takes(PointerStep step) => step == PointerStep.DragBegin && !Held;

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (step == PointerStep.DragBegin)
        {
            holder = pointer;
            Target.StopTweens("position");
            grabbed = Target.CanvasPosition - pointer.PressedAt;
            Began?.Invoke();
        }
        else if (holder == pointer && step == PointerStep.Drag)
        {
            Target.CanvasPosition = Keep(pointer.Position + grabbed);
        }
        else if (holder == pointer && step == PointerStep.DragEnd)
        {
            Ended?.Invoke();
        }
    }

    private Vector2 Keep(Vector2 at)
    {
        Node kept = StaysWhole ? Target : Node;
        Vector2 corner = kept.ToCanvasPoint(default) - Target.CanvasPosition, end = kept.ToCanvasPoint(kept.Size) - Target.CanvasPosition;
        Vector2 size = new(end.X - corner.X, corner.Y - end.Y), stays = StaysWhole ? size : Vector2.Min(size, new(Stays));
        return Vector2.Clamp(at,
            new(stays.X - end.X, stays.Y - corner.Y),
            new(Host.CanvasWidth - stays.X - corner.X, Host.CanvasHeight - corner.Y));
    }
}
