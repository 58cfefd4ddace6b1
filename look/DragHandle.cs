using System.Numerics;

namespace Korval.Look;

/// <summary>Lets a window be dragged by this node, which stays within reach.</summary>
public sealed class DragHandle : Component, IHitTarget
{
    /// <summary>How much of the handle's upper end stays on the canvas.</summary>
    public const float MinVisibleSize = 60;

    // Of two fingers on one window the later one moves it.
    private Pointer? draggingPointer;
    private Vector2 grabOffset;

    /// <summary>What moves; without it the node itself.</summary>
    public Node? MovedNode { get; set; }

    /// <summary>The whole of what moves stays on the canvas.</summary>
    public bool StaysFullyVisible { get; set; }

    /// <summary>It stays where it is, however it is pulled.</summary>
    public bool IsLocked { get; set; }
    public Action? DragStarted { get; set; }
    public Action? DragEnded { get; set; }

    private Node Target => MovedNode ?? Node;

    protected override bool Accepts(PointerEvent step) => step == PointerEvent.DragBegin && !IsLocked;

    protected override void OnPointer(PointerEvent step, Pointer pointer)
    {
        if (step == PointerEvent.DragBegin)
        {
            draggingPointer = pointer;
            Target.StopTweens("position");
            grabOffset = Target.CanvasPosition - pointer.PressPosition;
            DragStarted?.Invoke();
        }
        else if (draggingPointer == pointer && step == PointerEvent.Drag)
        {
            Target.CanvasPosition = ClampToCanvas(pointer.Position + grabOffset);
        }
        else if (draggingPointer == pointer && step == PointerEvent.DragEnd)
        {
            DragEnded?.Invoke();
        }
    }

    private Vector2 ClampToCanvas(Vector2 position)
    {
        Node kept = StaysFullyVisible ? Target : Node;
        Vector2 corner = kept.ToCanvasPoint(default) - Target.CanvasPosition, end = kept.ToCanvasPoint(kept.Size) - Target.CanvasPosition;
        Vector2 size = new(end.X - corner.X, corner.Y - end.Y), stays = StaysFullyVisible ? size : Vector2.Min(size, new(MinVisibleSize));
        return Vector2.Clamp(position,
            new(stays.X - end.X, stays.Y - corner.Y),
            new(Host.CanvasWidth - stays.X - corner.X, Host.CanvasHeight - corner.Y));
    }
}
