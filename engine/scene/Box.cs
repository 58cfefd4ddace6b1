using System.Numerics;

namespace Korval.Engine;

/// <summary>What the values of a <see cref="Box"/> refer to.</summary>
public enum BoxKind { InParent, OnCanvas, FillParent }

/// <summary>
/// A rectangle measured from the top left corner, with y pointing down. <see cref="OnCanvas"/> measures from the corner of the
/// canvas, <see cref="InParent"/> from the corner of the parent node.
/// </summary>
public readonly record struct Box(float X, float Y, float Width, float Height, BoxKind Kind = BoxKind.InParent)
{
    /// <summary>A rectangle in canvas coordinates.</summary>
    public static Box OnCanvas(float x, float y, float width, float height) => new(x, y, width, height, BoxKind.OnCanvas);

    /// <summary>A rectangle in the coordinates of the parent node.</summary>
    public static Box InParent(float x, float y, float width, float height) => new(x, y, width, height);

    /// <summary>A square with the given centre, in canvas coordinates. Its sides are twice the radius.</summary>
    public static Box AroundPointOnCanvas(float x, float y, float radius) => OnCanvas(x - radius, y - radius, 2 * radius, 2 * radius);

    /// <summary>A square with the given centre, in the coordinates of the parent node. Its sides are twice the radius.</summary>
    public static Box AroundPointInParent(float x, float y, float radius) => InParent(x - radius, y - radius, 2 * radius, 2 * radius);

    /// <summary>The whole area of the parent node. A node with this box is resized with its parent.</summary>
    public static readonly Box FillParent = new(0, 0, 0, 0, BoxKind.FillParent);

    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);
}
