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
    public static readonly SKColor[] Colours =
    [
        SKColor.Parse("#FF4A3A"), SKColor.Parse("#2F9BFF"), SKColor.Parse("#17B978"), SKColor.Parse("#F0B000"),
        SKColor.Parse("#C83BDC"), SKColor.Parse("#12B8C8"), SKColor.Parse("#FF8A1E"), SKColor.Parse("#FF5FA2"),
    ];

    /// <summary>Its mark, if it begins there and not in its first cell: a place in the set.</summary>
    public Vector2? From { get; init; }

    /// <summary>The cells that have won, which can be fewer than those on the way.</summary>
    public IReadOnlyCollection<int> Won { get; init; } = Cells;
}

/// <summary>A winning line as most games draw it: dark, pure and light, growing out of its beginning.</summary>
public sealed class WinLineLook : Component
{
    private const double Grows = 0.35;
    private readonly Polyline[] strokes;

    private WinLineLook(Polyline[] strokes) => this.strokes = strokes;

    public static Node Make(Vector2[] way, SKColor colour) => Make(way, colour, 8);

    /// <param name="way">Points from the corner of the set.</param>
    /// <param name="colour">The pure one.</param>
    /// <param name="thickness">Of the pure colour.</param>
    public static Node Make(Vector2[] way, SKColor colour, float thickness)
    {
        Polyline[] strokes =
        [
            new() { Thickness = 2.8f * thickness, Colour = colour.Fade(0.22f) },
            new() { Thickness = 2.2f * thickness, Colour = colour.Fade(0.35f) },
            new() { Thickness = thickness, Colour = colour, EdgeThickness = thickness / 4, EdgeColour = Mix(colour, SKColors.Black, 0.6f) },
            new() { Thickness = thickness / 3, Colour = Mix(colour, SKColor.Parse("#FFF6DC"), 0.75f) },
        ];
        foreach (Polyline stroke in strokes)
        {
            stroke.Show(way);
        }

        return new("line", All, [.. strokes, new WinLineLook(strokes)]);
    }

    private static SKColor Mix(SKColor colour, SKColor with, float share) => new(
        (byte)(colour.Red + (with.Red - colour.Red) * share), (byte)(colour.Green + (with.Green - colour.Green) * share), (byte)(colour.Blue + (with.Blue - colour.Blue) * share));

    protected override void OnEnable() => Node.Animate("grows", 0, 1, Grows, share =>
    {
        foreach (Polyline stroke in strokes)
        {
            stroke.Share = share;
        }
    });
}
