using System.Numerics;

namespace Korval.Engine;

public enum PointerEvent { Press, Release, Click, Enter, Leave, DragBegin, Drag, DragEnd, Wheel }

/// <summary>A mouse or a finger.</summary>
public sealed class Pointer(int id)
{
    public const int MouseId = 0;

    public int Id { get; } = id;

    /// <summary>On the canvas, from its lower left corner, y upward.</summary>
    public Vector2 Position { get; internal set; } = new(-1000);

    /// <summary>The way since the step before.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>Steps of the wheel; up is positive.</summary>
    public float WheelSteps { get; internal set; }

    /// <summary>The topmost node under the pointer that takes hits.</summary>
    public Node? HoveredNode { get; internal set; }

    /// <summary>What it has pressed was off or pale.</summary>
    internal bool WasTargetDisabled { get; set; }

    internal List<Component> PressReceivers { get; } = [];
    internal List<Component> ClickReceivers { get; } = [];
    internal List<Component> DragReceivers { get; } = [];
    internal List<Component> HoverReceivers { get; } = [];
}
