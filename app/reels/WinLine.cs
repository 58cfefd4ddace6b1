using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A winning line as it is drawn over the reels.</summary>
/// <param name="Cells">Those that it leads through, in its order.</param>
/// <param name="Colour">Its own.</param>
public sealed record WinLine(IReadOnlyList<int> Cells, SKColor Colour)
{
    /// <summary>For lines that have no colour of their own: neighbours in this list look different.</summary>
    public static readonly SKColor[] DefaultColours =
    [
        SKColor.Parse("#FF4A3A"), SKColor.Parse("#2F9BFF"), SKColor.Parse("#17B978"), SKColor.Parse("#F0B000"),
        SKColor.Parse("#C83BDC"), SKColor.Parse("#12B8C8"), SKColor.Parse("#FF8A1E"), SKColor.Parse("#FF5FA2"),
    ];

    /// <summary>Its mark, if it begins there and not in its first cell: a place in the set.</summary>
    public Vector2? StartPoint { get; init; }

    /// <summary>The cells that have won, which can be fewer than those on the way.</summary>
    public IReadOnlyCollection<int> WinningCells { get; init; } = Cells;
}

/// <summary>A winning line as most games draw it: dark, pure and light, growing out of its beginning.</summary>
public sealed class WinLineLook : Component
{
    private const double GrowSeconds = 0.35;
    private readonly Polyline[] strokes;

    private WinLineLook(Polyline[] strokes) => this.strokes = strokes;

    public static Node Make(Vector2[] points, SKColor colour) => Make(points, colour, 8);

    /// <param name="points">Points from the corner of the set.</param>
    /// <param name="colour">The pure one.</param>
    /// <param name="thickness">Of the pure colour.</param>
    public static Node Make(Vector2[] points, SKColor colour, float thickness)
    {
        Polyline[] strokes =
        [
            new() { Thickness = 2.8f * thickness, Colour = colour.Fade(0.22f) },
            new() { Thickness = 2.2f * thickness, Colour = colour.Fade(0.35f) },
            new() { Thickness = thickness, Colour = colour, EdgeThickness = thickness / 4, EdgeColour = MixColours(colour, SKColors.Black, 0.6f) },
            new() { Thickness = thickness / 3, Colour = MixColours(colour, SKColor.Parse("#FFF6DC"), 0.75f) },
        ];
        foreach (Polyline stroke in strokes)
        {
            stroke.Show(points);
        }

        return new("line", FillParent, [.. strokes, new WinLineLook(strokes)]);
    }

    private static SKColor MixColours(SKColor colour, SKColor otherColour, float fraction) => new(
        (byte)(colour.Red + (otherColour.Red - colour.Red) * fraction), (byte)(colour.Green + (otherColour.Green - colour.Green) * fraction), (byte)(colour.Blue + (otherColour.Blue - colour.Blue) * fraction));

    protected override void OnEnable() => Node.Animate("grows", 0, 1, GrowSeconds, share =>
    {
        foreach (Polyline stroke in strokes)
        {
            stroke.VisibleFraction = share;
        }
    });
}
