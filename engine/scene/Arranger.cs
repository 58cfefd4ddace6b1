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

/// <summary>Children side by side (or one below the other).</summary>
public sealed class Row : Arranger
{
    public bool Downwards { get; set; }

    /// <summary>Where the row stands in a longer node, and the children across it: 0 start, 0.5 middle, 1 end.</summary>
    public float Align { get; set; }
    public float Across { get; set; } = 0.5f;

    protected internal override void Arrange()
    {
        float length = 0, breadth = 0;
        int count = 0;
        foreach (Node child in Shown)
        {
            Vector2 size = SizeOf(child);
            length += Downwards ? size.Y : size.X;
            breadth = Math.Max(breadth, Downwards ? size.X : size.Y);
            count++;
        }

        length += Gap * Math.Max(0, count - 1);
        if (Fit)
        {
            if (Downwards)
            {
                Node.Height = length + 2 * Padding;
            }
            else
            {
                Node.Width = length + 2 * Padding;
            }
        }

        float room = Downwards ? Node.Height : Node.Width;
        float at = Padding + Align * (room - 2 * Padding - length);
        float across = Downwards ? Node.Width : Node.Height;
        foreach (Node child in Shown)
        {
            Vector2 size = SizeOf(child);
            if (Downwards)
            {
                Put(child, Across * (across - size.X), at, size);
                at += size.Y + Gap;
            }
            else
            {
                Put(child, at, Across * (across - size.Y), size);
                at += size.X + Gap;
            }
        }
    }
}

/// <summary>Children in equal cells, line by line.</summary>
public sealed class Grid : Arranger
{
    public int Columns { get; set; } = 1;
    public Vector2 Cell { get; set; }
    public Vector2 Step { get; set; }

    /// <summary>Fill the first column downwards, then the next, with so many in each; 0 goes line by line.</summary>
    public int Rows { get; set; }

    protected internal override void Arrange()
    {
        int i = 0;
        Vector2 step = Step == default ? Cell + new Vector2(Gap) : Step;
        foreach (Node child in Shown)
        {
            int column = Rows > 0 ? i / Rows : i % Columns;
            int row = Rows > 0 ? i % Rows : i / Columns;
            Put(child, Padding + column * step.X, Padding + row * step.Y, Cell);
            i++;
        }

        if (Fit)
        {
            int columns = Rows > 0 ? (i + Rows - 1) / Rows : Columns;
            int rows = Rows > 0 ? Math.Min(i, Rows) : (i + Columns - 1) / Columns;
            Node.Size = new(
                2 * Padding + Math.Max(0, columns - 1) * step.X + (i > 0 ? Cell.X : 0),
                2 * Padding + Math.Max(0, rows - 1) * step.Y + (i > 0 ? Cell.Y : 0));
        }
    }
}
