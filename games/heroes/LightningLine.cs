/*
 * Builds the nodes for a winning line: a zigzag bolt and, separately, a row of dots. MakeNode
 * turns the points into one zigzag, gives it to five strokes of falling width, and puts them on a
 * node together with a LightningLine. Once enabled, that component reveals the shared strokes step
 * by step and then flickers the whole node through its alpha. MakeNonWinningPart returns a dotted
 * line without animation.
 */
using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Heroes;

/// <summary>Draws a winning line as a bolt of lightning, which grows from cell to cell and then flickers.</summary>
internal sealed class LightningLine : Component
{
    private const double SecondsPerCell = 0.06, FlickerSeconds = 0.28;
    private const float KinkSpacing = 96, KinkOffset = 13, KinkOverlap = 11;
    private const int FlashCount = 2;

    private readonly Polyline[] strokes;
    private readonly int segmentCount;

    private LightningLine(Polyline[] strokes, int segmentCount) => (this.strokes, this.segmentCount) = (strokes, segmentCount);

    public static Node MakeNode(Vector2[] linePoints, SKColor colour)
    {
        // Listed from widest to narrowest, because a wide stroke painted after a narrow one would
        // cover it.
        Polyline[] strokes =
        [
            new() { Thickness = 34, Colour = colour.Fade(0.2f) },
            new() { Thickness = 25, Colour = colour.Fade(0.3f) },
            new() { Thickness = 17, Colour = SKColor.Parse("#1A0A40"), HasSharpCorners = true },
            new() { Thickness = 10.5f, Colour = colour, HasSharpCorners = true },
            new() { Thickness = 4, Colour = SKColors.White, HasSharpCorners = true },
        ];
        Vector2[] bolt = MakeZigzag(linePoints);
        foreach (Polyline stroke in strokes)
        {
            stroke.SetPoints(bolt);
        }

        return new("lightning", FillParent, [.. strokes, new LightningLine(strokes, linePoints.Length - 1)]);
    }

    // The bolt has kinks at regular intervals: a point on one side of the line, then a point on the other side, a little further back.
    private static Vector2[] MakeZigzag(Vector2[] linePoints)
    {
        List<Vector2> points = [linePoints[0]];
        for (int i = 1; i < linePoints.Length; i++)
        {
            Vector2 start = linePoints[i - 1];
            // Two equal points make this NaN, but their length of 0 gives no kinks, so the value
            // never reaches the list.
            Vector2 direction = Vector2.Normalize(linePoints[i] - start);
            Vector2 sideways = new(-direction.Y, direction.X);
            float length = Vector2.Distance(start, linePoints[i]);
            // A length of 200 gives 2 kinks, centred at 50 and 150. Up to 48 rounds to 0, which
            // leaves the segment straight and skips the division by kinks.
            int kinks = (int)MathF.Round(length / KinkSpacing);
            for (int kink = 0; kink < kinks; kink++)
            {
                Vector2 kinkCentre = start + direction * length * (kink + 0.5f) / kinks;
                points.Add(kinkCentre + sideways * KinkOffset + direction * KinkOverlap);
                points.Add(kinkCentre - sideways * KinkOffset - direction * KinkOverlap);
            }

            points.Add(linePoints[i]);
        }

        return [.. points];
    }

    protected override void OnEnable() =>
        Node.Animate("strikes", 0, 1, SecondsPerCell * segmentCount, ExtendTo).With(Ease.Linear).Then(() =>
            Node.Animate("flickers", 0, 1, FlickerSeconds, progress =>
            {
                // Two flashes split the time into quarters: dim, bright, dim, bright. At progress
                // 1 the remainder is 0 again, so the second test is what leaves the line bright.
                bool isDim = progress * 2 * FlashCount % 2 < 1 && progress < 1;
                Node.Alpha = isDim ? 0.35f : 1;
            }).With(Ease.Linear));

    private void ExtendTo(float fraction)
    {
        foreach (Polyline stroke in strokes)
        {
            // Rounding up shows whole segments: with 4 segments, a fraction of 0.3 gives 2 / 4, so
            // a segment appears as soon as its share of the time begins.
            stroke.VisibleFraction = MathF.Ceiling(fraction * segmentCount) / segmentCount;
        }
    }

    /// <summary>Creates the dotted end of a winning line, which begins at its last winning cell.</summary>
    public static Node MakeNonWinningPart(Vector2[] linePoints) => new("rest", FillParent, new DottedLine(linePoints));

    private sealed class DottedLine(Vector2[] linePoints) : Component
    {
        private const float DotRadius = 4, DotSpacing = 16;
        private static readonly SKColor colour = SKColor.Parse("#5A48D0").Fade(0.7f);

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            Paint paint = painter.NewPaint;
            paint.Color = colour.Fade(alpha);
            for (int i = 1; i < linePoints.Length; i++)
            {
                float length = Vector2.Distance(linePoints[i - 1], linePoints[i]);
                // Starting one step in leaves the segment's first point bare. A length of 50 gets
                // dots at 16, 32 and 48, and a length of 0 gets none.
                for (float distance = DotSpacing; distance <= length; distance += DotSpacing)
                {
                    Vector2 dot = Vector2.Lerp(linePoints[i - 1], linePoints[i], distance / length);
                    painter.Canvas.DrawCircle(dot.X, dot.Y, DotRadius, paint);
                }
            }
        }
    }
}
