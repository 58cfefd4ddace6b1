using System.Numerics;

namespace Korval.Look;

/// <summary>Lets the player drag a window by this node. A part of the node always stays on the canvas.</summary>
public sealed class DragHandle : Component, IHitTarget
{
    /// <summary>
    /// At least this width and height of the handle stay on the canvas. The upper edge of the handle never leaves the canvas.
    /// </summary>
    public const float MinVisibleSize = 60;

    // If two fingers drag the same window, the window follows the finger that started last.
    private Pointer? draggingPointer;
    private Vector2 grabOffset;

    /// <summary>The node that moves when this node is dragged. If null, this node itself moves.</summary>
    public Node? OtherNodeToMove { get; init; }

    /// <summary>Whether the moving node must stay on the canvas completely.</summary>
    public bool StaysFullyVisible { get; init; }

    /// <summary>True while the player cannot drag the window.</summary>
    public bool IsLocked { get; set; }
    public Action? DragStarted { get; init; }
    public Action? DragEnded { get; init; }

    private Node NodeToMove => OtherNodeToMove ?? Node;

    protected override bool Accepts(PointerEvent pointerEvent) => pointerEvent == PointerEvent.DragBegin && !IsLocked;

    // From a button, a drag needs a longer movement than from a free area, so that a moving pointer can still click the button.
    protected override float GetDragDistance(Vector2 movement)
    {
        bool isButtonPressed = Node.FindAll<Button>().Any(static button => button.IsPressed);
        return movement.Length() / (isButtonPressed ? 2.5f : 1);
    }

    protected override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        if (pointerEvent == PointerEvent.DragBegin)
        {
            draggingPointer = pointer;
            NodeToMove.StopTweens("position");
            grabOffset = NodeToMove.CanvasPosition - pointer.PressPosition;
            DragStarted?.Invoke();
        }
        else if (draggingPointer == pointer && pointerEvent == PointerEvent.Drag)
        {
            NodeToMove.CanvasPosition = ClampToCanvas(pointer.Position + grabOffset);
        }
        else if (draggingPointer == pointer && pointerEvent == PointerEvent.DragEnd)
        {
            DragEnded?.Invoke();
        }
    }

    private Vector2 ClampToCanvas(Vector2 position)
    {
        Node limitedNode = StaysFullyVisible ? NodeToMove : Node;
        Vector2 topLeft = limitedNode.ToCanvasPoint(default) - NodeToMove.CanvasPosition;
        Vector2 bottomRight = limitedNode.ToCanvasPoint(limitedNode.Size) - NodeToMove.CanvasPosition;
        Vector2 size = new(bottomRight.X - topLeft.X, topLeft.Y - bottomRight.Y);
        Vector2 minVisibleSize = StaysFullyVisible ? size : Vector2.Min(size, new(MinVisibleSize));
        return Vector2.Clamp(position,
            new(minVisibleSize.X - bottomRight.X, minVisibleSize.Y - topLeft.Y),
            new(Host.CanvasWidth - minVisibleSize.X - topLeft.X, Host.CanvasHeight - topLeft.Y));
    }
}
