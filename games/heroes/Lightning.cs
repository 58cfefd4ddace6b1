/*
 * Draws a winning line as a jagged bolt, and the way beyond the win as dots. Make turns the cell
 * positions into one zigzag, gives it to five polylines and adds a component that animates them.
 * Whenever that component is enabled, the bolt grows jump by jump and then flickers. MakeRest is
 * independent of this and only places Dots.
 */
using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Heroes;

/// <summary>A winning line is a stroke of lightning: it jumps from cell to cell, then flickers.</summary>
internal sealed class Lightning : Component
{
    private const double EachCell = 0.06, Flickers = 0.28;
    private const float Kink = 96, Aside = 13, Back = 11;
    private const int Flashes = 2;

    private readonly Polyline[] strokes;
    private readonly int jumps;

    private Lightning(Polyline[] strokes, int jumps) => (this.strokes, this.jumps) = (strokes, jumps);

    public static Node Make(Vector2[] way, SKColor colour)
    {
        // Ordered from wide to thin, so that each stroke leaves the rim of the one before it
        // visible: two faint glows, a dark edge, the colour and a white core.
        Polyline[] strokes =
        [
            new() { Thickness = 34, Colour = colour.Fade(0.2f) },
            new() { Thickness = 25, Colour = colour.Fade(0.3f) },
            new() { Thickness = 17, Colour = SKColor.Parse("#1A0A40"), Sharp = true },
            new() { Thickness = 10.5f, Colour = colour, Sharp = true },
            new() { Thickness = 4, Colour = SKColors.White, Sharp = true },
        ];
        Vector2[] bolt = Bolt(way);
        foreach (Polyline stroke in strokes)
        {
            stroke.Show(bolt);
        }

        // The way needs at least two points, because Strike divides by the number of jumps.
        return new("lightning", All, [.. strokes, new Lightning(strokes, way.Length - 1)]);
    }

    // At even steps it darts to one side and back across itself.
    private static Vector2[] Bolt(Vector2[] way)
    {
        List<Vector2> points = [way[0]];
        for (int i = 1; i < way.Length; i++)
        {
            Vector2 from = way[i - 1], along = Vector2.Normalize(way[i] - from), aside = new(-along.Y, along.X);
            float length = Vector2.Distance(from, way[i]);
            // A distance of 196 gives 2 kinks, centred at 49 and 147. Below 48 there are none, and
            // the bolt runs straight to the next cell.
            int kinks = (int)MathF.Round(length / Kink);
            for (int kink = 0; kink < kinks; kink++)
            {
                Vector2 at = from + along * length * (kink + 0.5f) / kinks;
                // The first point lies 11 ahead and the second 11 behind, on opposite sides. For
                // the kink at 49 that is 60, then 38, which makes the bolt cut back.
                points.Add(at + aside * Aside + along * Back);
                points.Add(at - aside * Aside - along * Back);
            }

            points.Add(way[i]);
        }

        return [.. points];
    }

    /// <summary>
    /// Four jumps take 0.24 seconds. The flicker is dim in the first and third quarter; without the
    /// check for share &lt; 1 it would also end dim, since 4 % 2 is 0.
    /// </summary>
    protected override void OnEnable() =>
        Node.Animate("strikes", 0, 1, EachCell * jumps, Strike).With(Ease.Linear).Then(() =>
            Node.Animate("flickers", 0, 1, Flickers, share => Node.Alpha = share * 2 * Flashes % 2 < 1 && share < 1 ? 0.35f : 1).With(Ease.Linear));

    private void Strike(float share)
    {
        foreach (Polyline stroke in strokes)
        {
            // Rounds up to whole jumps: with four jumps, a share of 0.3 shows 0.5 of the bolt.
            stroke.Share = MathF.Ceiling(share * jumps) / jumps;
        }
    }

    /// <summary>Where a line leads on after its last winning cell.</summary>
    public static Node MakeRest(Vector2[] way) => new("rest", All, new Dots(way));

    private sealed class Dots(Vector2[] way) : Component
    {
        private const float Radius = 4, Step = 16;
        private static readonly SKColor colour = SKColor.Parse("#5A48D0").Fade(0.7f);

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            Paint paint = painter.Paint;
            paint.Color = colour.Fade(alpha);
            for (int i = 1; i < way.Length; i++)
            {
                float length = Vector2.Distance(way[i - 1], way[i]);
                // Starts one step after the cell, and the spacing begins anew on each section.
                for (float at = Step; at <= length; at += Step)
                {
                    Vector2 dot = Vector2.Lerp(way[i - 1], way[i], at / length);
                    painter.Canvas.DrawCircle(dot.X, dot.Y, Radius, paint);
                }
            }
        }
    }
}
