using System.Numerics;

namespace Korval.Engine;

/// <summary>The base class of layouts, which arrange the active children of their node in a row or a grid, for example.</summary>
public abstract class LayoutComponent : Component
{
    public float Gap { get; set; }
    public float Padding { get; set; }

    /// <summary>Whether the node takes the size of its content.</summary>
    public bool AutoSize { get; set; }

    protected internal abstract void ArrangeChildren();

    protected IEnumerable<Node> ActiveChildren => Node.Children.Where(static child => child.Active);

    protected static void PlaceChild(Node child, float x, float y, Vector2 size) => child.Box = Box.InParent(x, y, size.X, size.Y);
}
