using System.Numerics;

namespace Korval.Engine;

/// <summary>Places the shown children of its node.</summary>
public abstract class Arranger : Component
{
    public float Gap { get; set; }
    public float Padding { get; set; }

    /// <summary>The node takes the size of its content.</summary>
    public bool Fit { get; set; }

    protected internal abstract void Arrange();

    protected IEnumerable<Node> Shown
    {
        get
        {
            foreach (Node child in Node.Children)
            {
                if (child.Active && child.TryGet<MinimumSize>() is not { Ignored: true })
                {
                    yield return child;
                }
            }
        }
    }

    protected static Vector2 SizeOf(Node child) =>
        child.TryGet<MinimumSize>() is { } least ? Vector2.Max(child.Size, new(least.Width, least.Height)) : child.Size;

    protected static void Put(Node child, float x, float y, Vector2 size) => child.Box = Box.In(x, y, size.X, size.Y);
}

/// <summary>The least room that a row, column or grid gives a child; or none at all.</summary>
public sealed class MinimumSize : Component
{
    public float Width { get; set; }
    public float Height { get; set; }

    /// <summary>Rows, columns and grids pass this child over.</summary>
    public bool Ignored { get; set; }
}
