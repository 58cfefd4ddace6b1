using System.Numerics;

namespace Korval.Engine;

/// <summary>Places the shown children of its node.</summary>
public abstract class Arranger : Component
{
    public float Gap { get; set; }
    public float Padding { get; set; }

    /// <summary>The node takes the size of its content.</summary>
    public bool AutoSize { get; set; }

    protected internal abstract void Arrange();

    protected IEnumerable<Node> ActiveChildren => Node.Children.Where(static child => child.Active);

    protected static void PlaceChild(Node child, float x, float y, Vector2 size) => child.Box = Box.InParent(x, y, size.X, size.Y);
}
