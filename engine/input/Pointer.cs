using System.Numerics;

namespace Korval.Engine;

public enum PointerStep { Press, Release, Click, Enter, Leave, DragBegin, Drag, DragEnd, Wheel }

/// <summary>A mouse or a finger.</summary>
public sealed class Pointer(int id)
{
    public const int Mouse = 0;

    public int Id { get; } = id;

    /// <summary>On the canvas, from its lower left corner, y upward.</summary>
    public Vector2 Position { get; internal set; } = new(-1000);

    /// <summary>The way since the step before.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressedAt { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>Steps of the wheel; up is positive.</summary>
    public float Wheel { get; internal set; }

    /// <summary>The topmost node under the pointer that takes hits.</summary>
    public Node? Over { get; internal set; }

    /// <summary>What it has pressed was off or pale.</summary>
    internal bool FoundOff { get; set; }

    internal List<Component> Pressed { get; } = [];
    internal List<Component> Clickable { get; } = [];
    internal List<Component> Dragged { get; } = [];
    internal List<Component> Hovered { get; } = [];
}
