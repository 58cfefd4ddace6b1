using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// A place counted from the top left corner downwards, as the look's tables give it. <see cref="On"/> counts from the
/// corner of the whole canvas, <see cref="InParent"/> from the corner of the parent.
/// </summary>
public readonly record struct Box(float X, float Y, float Width, float Height, bool IsCanvasRelative = false)
{
    /// <summary>x, y, width, height on the whole canvas.</summary>
    public static Box On(float x, float y, float width, float height) => new(x, y, width, height, true);

    /// <summary>x, y, width, height inside the parent.</summary>
    public static Box InParent(float x, float y, float width, float height) => new(x, y, width, height);

    /// <summary>A square round a middle on the whole canvas.</summary>
    public static Box AroundPointOnCanvas(float x, float y, float radius) => new(x - radius, y - radius, 2 * radius, 2 * radius, true);

    /// <summary>A square round a middle inside the parent.</summary>
    public static Box AroundPointInParent(float x, float y, float radius) => new(x - radius, y - radius, 2 * radius, 2 * radius);

    /// <summary>The whole of the parent.</summary>
    public static readonly Box FillParent = new(0, 0, -1, -1);

    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);
}
