using System.Numerics;

namespace Korval.Engine;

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
