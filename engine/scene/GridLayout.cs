using System.Numerics;

namespace Korval.Engine;

/// <summary>Children in equal cells, line by line.</summary>
public sealed class GridLayout : Arranger
{
    public int Columns { get; set; } = 1;
    public Vector2 CellSize { get; set; }
    public Vector2 CellStep { get; set; }

    /// <summary>Fill the first column downwards, then the next, with so many in each; 0 goes line by line.</summary>
    public int RowsPerColumn { get; set; }

    protected internal override void Arrange()
    {
        int i = 0;
        Vector2 step = CellStep == default ? CellSize + new Vector2(Gap) : CellStep;
        foreach (Node child in ActiveChildren)
        {
            int column = RowsPerColumn > 0 ? i / RowsPerColumn : i % Columns;
            int row = RowsPerColumn > 0 ? i % RowsPerColumn : i / Columns;
            PlaceChild(child, Padding + column * step.X, Padding + row * step.Y, CellSize);
            i++;
        }

        if (AutoSize)
        {
            int columns = RowsPerColumn > 0 ? (i + RowsPerColumn - 1) / RowsPerColumn : Columns;
            int rows = RowsPerColumn > 0 ? Math.Min(i, RowsPerColumn) : (i + Columns - 1) / Columns;
            Node.Size = new(
                2 * Padding + Math.Max(0, columns - 1) * step.X + (i > 0 ? CellSize.X : 0),
                2 * Padding + Math.Max(0, rows - 1) * step.Y + (i > 0 ? CellSize.Y : 0));
        }
    }
}
