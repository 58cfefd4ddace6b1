/*
 * Animates a winning line from its first point to its last. Make creates three polylines over the
 * same points and one component that drives them. When enabled, the component runs a share from 0
 * to 1 through Reach, which lengthens the polylines and makes the symbols hop at the points it
 * passes. Draw then sets beads along the reached length, so Reach and Draw share the reached field
 * and the table of lengths.
 */
using System.Numerics;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>A winning line: pearls run out of its mark, one after the other, and every winning symbol hops as they reach it.</summary>
internal sealed class PearlString : Component
{
    private const float Apart = 25, Size = 30, Hops = 8;
    private const double Runs = 0.5;
    private static readonly ArtDrawing bead = new("pearls/bead");

    private readonly ReelSet reels;
    private readonly Vector2[] way;
    private readonly float[] lengths;
    private readonly Polyline[] threads;
    private float reached;
    private Raster? raster;

    private PearlString(ReelSet reels, Vector2[] way, Polyline[] threads)
    {
        (this.reels, this.way, this.threads) = (reels, way, threads);
        // Distance along the line from its start to each point. The points (0,0), (30,0), (30,40)
        // give 0, 30, 70.
        lengths = new float[way.Length];
        for (int i = 1; i < way.Length; i++)
        {
            lengths[i] = lengths[i - 1] + Vector2.Distance(way[i - 1], way[i]);
        }
    }

    /// <param name="reels">Their winning symbols hop.</param>
    /// <param name="way">From the mark through the middles of the cells.</param>
    /// <param name="colour">Of the line.</param>
    public static Node Make(ReelSet reels, Vector2[] way, SKColor colour)
    {
        Polyline[] threads =
        [
            new() { Thickness = 40, Colour = colour.Fade(0.16f) },
            new() { Thickness = 26, Colour = colour.Fade(0.3f) },
            new() { Thickness = 4, Colour = colour, EdgeThickness = 2, EdgeColour = Palette.Outline },
        ];
        foreach (Polyline thread in threads)
        {
            thread.Show(way);
        }

        return new("pearls", All, [.. threads, new PearlString(reels, way, threads)]);
    }

    protected override void OnEnable() => Node.Animate("runs", 0, 1, Runs, Reach);

    private void Reach(float share)
    {
        float before = reached;
        reached = share * lengths[^1];
        foreach (Polyline thread in threads)
        {
            thread.Share = share;
        }

        // Picks the points passed since the last call. The extra 1 still catches the last point if
        // rounding leaves the end a little short. The first point has length 0, which is not above
        // before, so the mark starts no hop.
        for (int i = 0; i < way.Length; i++)
        {
            if (lengths[i] > before && lengths[i] <= reached + 1)
            {
                Hop(way[i]);
            }
        }
    }

    private void Hop(Vector2 at)
    {
        for (int cell = 0; cell < reels.Symbols.Count; cell++)
        {
            // The comparison is exact, so the points in way must be the very values that Middle
            // returns.
            if (reels.Middle(cell) == at)
            {
                // Two loops back and forth lift the symbol by 8 and bring it back. A cell without
                // a winner is skipped by the null check.
                reels.Winner(cell)?.LiftTo(new(0, Hops), 0.1).With(Ease.QuadOut, loops: 2, backAndForth: true);
            }
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        raster = painter.Pictures.Get(raster, bead, Size, Size, painter.Scale);
        int piece = 1;
        // Beads are placed from the tip backwards, so they move along with it. A reached length of
        // 60 gives beads at 60, 35 and 10.
        for (float at = reached; at > 0; at -= Apart)
        {
            while (piece < way.Length - 1 && lengths[piece] < at)
            {
                piece++;
            }

            // Later beads lie nearer the start, so piece only has to step back from where the last
            // bead left it.
            while (piece > 1 && lengths[piece - 1] > at)
            {
                piece--;
            }

            Vector2 middle = Vector2.Lerp(way[piece - 1], way[piece], (at - lengths[piece - 1]) / (lengths[piece] - lengths[piece - 1]));
            painter.Draw(raster, new(middle.X - Size / 2, middle.Y - Size / 2, middle.X + Size / 2, middle.Y + Size / 2), alpha);
        }
    }
}
