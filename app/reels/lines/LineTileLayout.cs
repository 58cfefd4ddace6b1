using System.Numerics;
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The tiles of a <see cref="LineChooser"/>: where they stand, and what stands where on them.</summary>
/// <param name="FirstTile">The tile of line 1.</param>
/// <param name="TileSpacing">To the next one and to the next row.</param>
/// <param name="TilesPerRow">How many stand in a row.</param>
public sealed record LineTileLayout(Box FirstTile, Vector2 TileSpacing, int TilesPerRow)
{
    public float Radius { get; init; } = 14;

    /// <summary>Of its number: middle, baseline and size.</summary>
    public required TextPosition NumberPosition { get; init; }
    public required float NumberSize { get; init; }

    /// <summary>Its small board.</summary>
    public required Vector2 DiagramPosition { get; init; }
    public (float Size, float Step) Cell { get; init; } = (18, 21);

    /// <summary>The line on the board, while it is chosen.</summary>
    public Func<int, SKColor> LineColour { get; init; } = static _ => Palette.Gold2;
    public float LineThickness { get; init; } = 5;
    public (SKColor Colour, float Width) Edge { get; init; }

    internal Box TileBox(int line) => FirstTile with { X = FirstTile.X + line % TilesPerRow * TileSpacing.X, Y = FirstTile.Y + line / TilesPerRow * TileSpacing.Y };

    internal Drawing GetBackground(bool selected) => selected ? new SelectedTileBackground(Radius) : new Surface(Palette.SunkenArea, Radius) { IsSunken = true };

    internal Drawing MakeLineDiagram(int line, IReadOnlyList<int> cells, bool selected) => new LineDiagram(cells, selected ? LineColour(line) : Palette.Placeholder, LineThickness)
    {
        Cell = Cell,
        Light = selected ? 0.26f : 0.07f,
        Edge = selected ? Edge : default,
    };

    private sealed record SelectedTileBackground(float Radius) : Drawing
    {
        private const float EdgeHeight = 4;

        public override float Margin => 18;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.DrawShadow(box, Radius, EdgeHeight, 4, 0.45f);
            canvas.FillRoundRect(box.Moved(0, EdgeHeight), Radius, Palette.Navy);
            canvas.FillRoundRect(box, Radius, Palette.Selected);
            canvas.StrokeRoundRect(box.Inset(1.25f), Radius - 1.25f, Palette.Gold2, 2.5f);
        }
    }
}
