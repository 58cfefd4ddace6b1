using System.Numerics;
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The tiles of a <see cref="LineChooser"/>: where they stand, and what stands where on them.</summary>
/// <param name="First">The tile of line 1.</param>
/// <param name="Step">To the next one and to the next row.</param>
/// <param name="Across">How many stand in a row.</param>
public sealed record LineTiles(Box First, Vector2 Step, int Across)
{
    public float Radius { get; init; } = 14;

    /// <summary>Of its number: middle, baseline and size.</summary>
    public required TextPlace Number { get; init; }
    public required float NumberSize { get; init; }

    /// <summary>Its small board.</summary>
    public required Vector2 Board { get; init; }
    public (float Size, float Step) Cell { get; init; } = (18, 21);

    /// <summary>The line on the board, while it is chosen.</summary>
    public Func<int, SKColor> Colour { get; init; } = static _ => Palette.Gold2;
    public float Thickness { get; init; } = 5;
    public (SKColor Colour, float Width) Edge { get; init; }

    internal Box Place(int line) => First with { X = First.X + line % Across * Step.X, Y = First.Y + line / Across * Step.Y };

    internal Drawing Face(bool chosen) => chosen ? new ChosenFace(Radius) : new Surface(Palette.Well, Radius) { Sunken = true };

    internal Drawing Picture(int line, IReadOnlyList<int> cells, bool chosen) => new LineBoard(cells, chosen ? Colour(line) : Palette.Placeholder, Thickness)
    {
        Cell = Cell,
        Light = chosen ? 0.26f : 0.07f,
        Edge = chosen ? Edge : default,
    };

    private sealed record ChosenFace(float Radius) : Drawing
    {
        private const float Lip = 4;

        public override float Margin => 18;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.Shadow(box, Radius, Lip, 4, 0.45f);
            canvas.Round(box.Moved(0, Lip), Radius, Palette.Navy);
            canvas.Round(box, Radius, Palette.Chosen);
            canvas.RoundLine(box.Inset(1.25f), Radius - 1.25f, Palette.Gold2, 2.5f);
        }
    }
}
