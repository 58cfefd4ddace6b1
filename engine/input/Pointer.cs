using System.Numerics;

namespace Korval.Engine;

public enum PointerEvent { Press, Release, Click, Enter, Leave, DragBegin, Drag, DragEnd, Wheel }

/// <summary>The mouse, or a finger on a touch screen.</summary>
public sealed class Pointer(int id)
{
    public const int MouseId = 0;

    public int Id { get; } = id;

    /// <summary>The position on the canvas, from its lower left corner, with y pointing up.</summary>
    public Vector2 Position { get; internal set; } = new(-1000);

    /// <summary>The movement since the previous event.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>The number of steps by which the wheel was turned. Positive values are upwards.</summary>
    public float WheelSteps { get; internal set; }

    /// <summary>The topmost node under the pointer that can be hit.</summary>
    public Node? HoveredNode { get; internal set; }

    /// <summary>Whether the pressed control was disabled, or looked so, when the press began.</summary>
    internal bool WasTargetDisabled { get; set; }

    internal List<Component> PressReceivers { get; } = [];
    internal List<Component> ClickReceivers { get; } = [];
    internal List<Component> DragReceivers { get; } = [];
    internal List<Component> HoverReceivers { get; } = [];
}
