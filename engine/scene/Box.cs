using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// A rectangle measured from the top left corner, with y pointing down. <see cref="OnCanvas"/> measures from the corner of the
/// canvas, <see cref="InParent"/> from the corner of the parent node.
/// </summary>
public readonly record struct Box(float X, float Y, float Width, float Height, bool IsCanvasRelative = false)
{
    /// <summary>A rectangle in canvas coordinates.</summary>
    public static Box OnCanvas(float x, float y, float width, float height) => new(x, y, width, height, true);

    /// <summary>A rectangle in the coordinates of the parent node.</summary>
    public static Box InParent(float x, float y, float width, float height) => new(x, y, width, height);

    /// <summary>A square with the given centre, in canvas coordinates. Its sides are twice the radius.</summary>
    public static Box AroundPointOnCanvas(float x, float y, float radius) => new(x - radius, y - radius, 2 * radius, 2 * radius, true);

    /// <summary>A square with the given centre, in the coordinates of the parent node. Its sides are twice the radius.</summary>
    public static Box AroundPointInParent(float x, float y, float radius) => new(x - radius, y - radius, 2 * radius, 2 * radius);

    /// <summary>The whole area of the parent node. A node with this box is resized with its parent.</summary>
    public static readonly Box FillParent = new(0, 0, -1, -1);

    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);
}
