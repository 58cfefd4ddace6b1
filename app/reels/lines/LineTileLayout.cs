using System.Numerics;
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The layout of the tiles in a <see cref="LineChooser"/>, and of the number and the diagram on each tile.</summary>
/// <param name="FirstTile">The position and size of the tile for line 1.</param>
/// <param name="TileSpacing">The distance from one column to the next, and from one row to the next.</param>
public sealed record LineTileLayout(Box FirstTile, Vector2 TileSpacing, int TilesPerRow)
{
    public float TileCornerRadius { get; init; } = 14;

    public required TextPosition NumberPosition { get; init; }
    public required float NumberFontSize { get; init; }

    /// <summary>The upper left corner of the diagram that shows the line's cells.</summary>
    public required Vector2 DiagramPosition { get; init; }
    /// <summary>The width of a cell in the diagram, and the distance from one cell to the next.</summary>
    public (float Size, float Spacing) CellLayout { get; init; } = (18, 21);

    /// <summary>Returns the colour in which the diagram shows a selected line.</summary>
    public Func<int, SKColor> GetLineColour { get; init; } = static _ => Palette.Gold2;
    public float LineThickness { get; init; } = 5;
    /// <summary>The outline of the line that connects the cells in the diagram. Only selected lines have one.</summary>
    public (SKColor Colour, float Width) LineOutline { get; init; }

    internal Box GetTileBox(int line) => FirstTile with
    {
        X = FirstTile.X + line % TilesPerRow * TileSpacing.X,
        Y = FirstTile.Y + line / TilesPerRow * TileSpacing.Y,
    };

    internal Drawing GetBackground(bool isSelected) => isSelected
        ? new SelectedTileBackground(TileCornerRadius)
        : new Surface(Palette.SunkenArea, TileCornerRadius) { IsSunken = true };

    internal Drawing MakeLineDiagram(int line, IReadOnlyList<int> cells, bool isSelected)
    {
        SKColor colour = isSelected ? GetLineColour(line) : Palette.Placeholder;
        return new LineDiagram(cells, colour, LineThickness)
        {
            CellLayout = CellLayout,
            CellAlpha = isSelected ? 0.26f : 0.07f,
            LineOutline = isSelected ? LineOutline : default,
        };
    }

    private sealed record SelectedTileBackground(float CornerRadius) : Drawing
    {
        private const float EdgeHeight = 4;

        public override float Margin => 18;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect box = new(0, 0, width, height);
            canvas.DrawShadow(box, CornerRadius, EdgeHeight, 4, 0.45f);
            canvas.FillRoundRect(box.MovedDown(EdgeHeight), CornerRadius, Palette.Navy);
            canvas.FillRoundRect(box, CornerRadius, Palette.Selection);
            canvas.StrokeRoundRect(box.Inset(1.25f), CornerRadius - 1.25f, Palette.Gold2, 2.5f);
        }
    }
}
