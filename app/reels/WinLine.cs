using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A winning line that is drawn over the reels.</summary>
/// <param name="Cells">The cells through which the line runs, in order.</param>
public sealed record WinLine(IReadOnlyList<int> Cells, SKColor Colour)
{
    /// <summary>
    /// The colours for games that do not define a colour for each line. Neighbouring colours in this list are easy to tell apart.
    /// </summary>
    public static readonly SKColor[] DefaultColours =
    [
        SKColor.Parse("#FF4A3A"), SKColor.Parse("#2F9BFF"), SKColor.Parse("#17B978"), SKColor.Parse("#F0B000"),
        SKColor.Parse("#C83BDC"), SKColor.Parse("#12B8C8"), SKColor.Parse("#FF8A1E"), SKColor.Parse("#FF5FA2"),
    ];

    /// <summary>
    /// Where the line begins, relative to the upper left corner of the reels. If null, the line begins in its first cell.
    /// </summary>
    public Vector2? StartPoint { get; init; }

    /// <summary>The cells with winning symbols. The line can also run through other cells.</summary>
    public IReadOnlyCollection<int> WinningCells { get; init; } = Cells;
}

/// <summary>The usual look of a winning line: several strokes from dark to light, which grow from the start of the line.</summary>
public sealed class WinLineLook : Component
{
    private const double GrowSeconds = 0.35;
    private readonly Polyline[] strokes;

    private WinLineLook(Polyline[] strokes) => this.strokes = strokes;

    public static Node MakeNode(Vector2[] points, SKColor colour) => MakeNode(points, colour, 8);

    /// <param name="points">The points of the line, relative to the upper left corner of the reels.</param>
    /// <param name="colour">The main colour. The darker and lighter strokes are derived from it.</param>
    /// <param name="thickness">The thickness of the stroke in the main colour.</param>
    public static Node MakeNode(Vector2[] points, SKColor colour, float thickness)
    {
        Polyline[] strokes =
        [
            new() { Thickness = 2.8f * thickness, Colour = colour.Fade(0.22f) },
            new() { Thickness = 2.2f * thickness, Colour = colour.Fade(0.35f) },
            new()
            {
                Thickness = thickness,
                Colour = colour,
                EdgeThickness = thickness / 4,
                EdgeColour = MixColours(colour, SKColors.Black, 0.6f),
            },
            new() { Thickness = thickness / 3, Colour = MixColours(colour, SKColor.Parse("#FFF6DC"), 0.75f) },
        ];
        foreach (Polyline stroke in strokes)
        {
            stroke.SetPoints(points);
        }

        return new("line", FillParent, [.. strokes, new WinLineLook(strokes)]);
    }

    private static SKColor MixColours(SKColor colour, SKColor otherColour, float fraction) => new(
        (byte)(colour.Red + (otherColour.Red - colour.Red) * fraction),
        (byte)(colour.Green + (otherColour.Green - colour.Green) * fraction),
        (byte)(colour.Blue + (otherColour.Blue - colour.Blue) * fraction));

    protected override void OnEnable() => Node.Animate("grows", 0, 1, GrowSeconds, fraction =>
    {
        foreach (Polyline stroke in strokes)
        {
            stroke.VisibleFraction = fraction;
        }
    });
}
