using System.Numerics;

namespace Korval.Engine;

/// <summary>Arranges children in cells of equal size, row by row or column by column.</summary>
public sealed class GridLayout : LayoutComponent
{
    public int Columns { get; set; } = 1;
    public Vector2 CellSize { get; set; }

    /// <summary>The distance between the top left corners of neighbouring cells. If not set, it is the cell size plus the gap.</summary>
    public Vector2 CellStep { get; set; }

    /// <summary>The number of rows if the grid is filled column by column; 0 if it is filled row by row.</summary>
    public int RowsPerColumn { get; set; }

    protected internal override void ArrangeChildren()
    {
        int placedCount = 0;
        Vector2 step = CellStep == default ? CellSize + new Vector2(Gap) : CellStep;
        foreach (Node child in ActiveChildren)
        {
            int column = RowsPerColumn > 0 ? placedCount / RowsPerColumn : placedCount % Columns;
            int row = RowsPerColumn > 0 ? placedCount % RowsPerColumn : placedCount / Columns;
            PlaceChild(child, Padding + column * step.X, Padding + row * step.Y, CellSize);
            placedCount++;
        }

        if (AutoSize)
        {
            int columns = RowsPerColumn > 0 ? (placedCount + RowsPerColumn - 1) / RowsPerColumn : Columns;
            int rows = RowsPerColumn > 0 ? Math.Min(placedCount, RowsPerColumn) : (placedCount + Columns - 1) / Columns;
            Node.Size = new(
                2 * Padding + Math.Max(0, columns - 1) * step.X + (placedCount > 0 ? CellSize.X : 0),
                2 * Padding + Math.Max(0, rows - 1) * step.Y + (placedCount > 0 ? CellSize.Y : 0));
        }
    }
}
