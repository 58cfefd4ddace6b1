/*
 * Lets a line of pearls grow over a winning line while its symbols hop. MakeNode builds three
 * strokes and the component on the same points, and OnEnable starts the animation that calls
 * ExtendTo with a rising fraction. ExtendTo turns the fraction into a length, passes it on to the
 * strokes and starts the hops. Draw reads that length and lays the pearls back from the tip.
 * Positions are measured as distance along the line, so corners do not disturb the spacing.
 */
using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>Draws a winning line as a growing string of pearls. Each winning symbol hops when the pearls reach it.</summary>
internal sealed class PearlWinLine : Component
{
    /// <summary>
    /// Spacing is smaller than the pearl size, so neighbouring pearls overlap by 5 on a straight
    /// stretch.
    /// </summary>
    private const float PearlSpacing = 25, PearlSize = 30, HopHeight = 8;
    private const double GrowSeconds = 0.5;
    private static readonly ArtDrawing pearlDrawing = new("pearls/bead");

    private readonly ReelSet reels;
    private readonly Vector2[] linePoints;
    private readonly float[] distancesFromStart;
    private readonly Polyline[] strokes;
    private float drawnLength;
    private Raster? raster;

    private PearlWinLine(ReelSet reels, Vector2[] points, Polyline[] strokes)
    {
        this.reels = reels;
        linePoints = points;
        this.strokes = strokes;
        // Running total of the segment lengths; entry 0 stays 0 and the last entry is the whole
        // length. Segments of 100 and 50 give 0, 100, 150. ExtendTo reads the last entry, so there
        // must be at least one point.
        distancesFromStart = new float[points.Length];
        for (int i = 1; i < points.Length; i++)
        {
            distancesFromStart[i] = distancesFromStart[i - 1] + Vector2.Distance(points[i - 1], points[i]);
        }
    }

    /// <param name="reels">The reels whose winning symbols hop.</param>
    /// <param name="points">The points of the line: its number next to the reels, then the centre of each cell.</param>
    /// <param name="colour">The colour of the thread between the pearls.</param>
    public static Node MakeNode(ReelSet reels, Vector2[] points, SKColor colour)
    {
        // From wide and faint to thin and solid, so the outer two look like a glow around the
        // thread.
        Polyline[] strokes =
        [
            new() { Thickness = 40, Colour = colour.Fade(0.16f) },
            new() { Thickness = 26, Colour = colour.Fade(0.3f) },
            new() { Thickness = 4, Colour = colour, EdgeThickness = 2, EdgeColour = Palette.Outline },
        ];
        foreach (Polyline stroke in strokes)
        {
            stroke.SetPoints(points);
        }

        return new("pearls", FillParent, [.. strokes, new PearlWinLine(reels, points, strokes)]);
    }

    protected override void OnEnable() => Node.Animate("runs", 0, 1, GrowSeconds, ExtendTo);

    private void ExtendTo(float fraction)
    {
        // Kept before the update, because the loop below needs both ends of the stretch added by
        // this call.
        float previousLength = drawnLength;
        drawnLength = fraction * distancesFromStart[^1];
        foreach (Polyline stroke in strokes)
        {
            stroke.VisibleFraction = fraction;
        }

        for (int i = 0; i < linePoints.Length; i++)
        {
            // With a previous length of 90 and a new one of 110, a point at 100 is reached. The
            // margin of 1 allows for rounding at the end of the line. The line's number, at
            // distance 0, is never above the previous length and so has no hop.
            if (distancesFromStart[i] > previousLength && distancesFromStart[i] <= drawnLength + 1)
            {
                AnimateSymbolAt(linePoints[i]);
            }
        }
    }

    private void AnimateSymbolAt(Vector2 centre)
    {
        for (int cell = 0; cell < reels.Symbols.Count; cell++)
        {
            // Equality without tolerance: the line's points have to come from GetCellCentre
            // unchanged, or no symbol moves.
            if (reels.GetCellCentre(cell) == centre)
            {
                // Up in 0.1 seconds and back in the second loop, so the symbol ends where it
                // began.
                reels.FindWinningSymbol(cell)?.AnimateDrawOffset(new(0, HopHeight), 0.1).With(Ease.QuadOut, loops: 2, backAndForth: true);
            }
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        // The last raster is handed back in, together with the present scale, so that the pictures
        // can decide whether it still fits.
        raster = painter.Pictures.Get(raster, pearlDrawing, PearlSize, PearlSize, painter.Scale);
        int segment = 1;
        // The loop ends before distance 0, so no pearl is drawn on the starting point itself.
        for (float distance = drawnLength; distance > 0; distance -= PearlSpacing)
        {
            // Finds the segment of the first pearl, at the tip. The limit keeps segment on a valid
            // index even if the distance is slightly beyond the end.
            while (segment < linePoints.Length - 1 && distancesFromStart[segment] < distance)
            {
                segment++;
            }

            while (segment > 1 && distancesFromStart[segment - 1] > distance)
            {
                segment--;
            }

            float segmentStart = distancesFromStart[segment - 1];
            float segmentLength = distancesFromStart[segment] - segmentStart;
            // With a segment from 100 to 150, a pearl at 110 lies at 0.2 of the way between its
            // two points.
            Vector2 centre = Vector2.Lerp(linePoints[segment - 1], linePoints[segment], (distance - segmentStart) / segmentLength);
            SKRect pearlBox = new(centre.X - PearlSize / 2, centre.Y - PearlSize / 2, centre.X + PearlSize / 2, centre.Y + PearlSize / 2);
            painter.Draw(raster, pearlBox, alpha);
        }
    }
}
