using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Heroes;

/// <summary>A winning line is a stroke of lightning: it jumps from cell to cell, then flickers.</summary>
internal sealed class LightningLine : Component
{
    private const double SecondsPerCell = 0.06, FlickerSeconds = 0.28;
    private const float KinkDistance = 96, KinkOffset = 13, Back = 11;
    private const int FlashCount = 2;

    private readonly Polyline[] strokes;
    private readonly int segmentCount;

    private LightningLine(Polyline[] strokes, int segmentCount) => (this.strokes, this.segmentCount) = (strokes, segmentCount);

    public static Node Make(Vector2[] linePoints, SKColor colour)
    {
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
            stroke.Show(bolt);
        }

        return new("lightning", FillParent, [.. strokes, new LightningLine(strokes, linePoints.Length - 1)]);
    }

    // At even steps it darts to one side and back across itself.
    private static Vector2[] MakeZigzag(Vector2[] linePoints)
    {
        List<Vector2> points = [linePoints[0]];
        for (int i = 1; i < linePoints.Length; i++)
        {
            Vector2 from = linePoints[i - 1], along = Vector2.Normalize(linePoints[i] - from), aside = new(-along.Y, along.X);
            float length = Vector2.Distance(from, linePoints[i]);
            int kinks = (int)MathF.Round(length / KinkDistance);
            for (int kink = 0; kink < kinks; kink++)
            {
                Vector2 at = from + along * length * (kink + 0.5f) / kinks;
                points.Add(at + aside * KinkOffset + along * Back);
                points.Add(at - aside * KinkOffset - along * Back);
            }

            points.Add(linePoints[i]);
        }

        return [.. points];
    }

    protected override void OnEnable() =>
        Node.Animate("strikes", 0, 1, SecondsPerCell * segmentCount, ShowFraction).With(Ease.Linear).Then(() =>
            Node.Animate("flickers", 0, 1, FlickerSeconds, share => Node.Alpha = share * 2 * FlashCount % 2 < 1 && share < 1 ? 0.35f : 1).With(Ease.Linear));

    private void ShowFraction(float fraction)
    {
        foreach (Polyline stroke in strokes)
        {
            stroke.VisibleFraction = MathF.Ceiling(fraction * segmentCount) / segmentCount;
        }
    }

    /// <summary>Where a line leads on after its last winning cell.</summary>
    public static Node MakeRemainder(Vector2[] linePoints) => new("rest", FillParent, new DottedLine(linePoints));

    private sealed class DottedLine(Vector2[] linePoints) : Component
    {
        private const float DotRadius = 4, DotSpacing = 16;
        private static readonly SKColor colour = SKColor.Parse("#5A48D0").Fade(0.7f);

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            Paint paint = painter.Paint;
            paint.Color = colour.Fade(alpha);
            for (int i = 1; i < linePoints.Length; i++)
            {
                float length = Vector2.Distance(linePoints[i - 1], linePoints[i]);
                for (float at = DotSpacing; at <= length; at += DotSpacing)
                {
                    Vector2 dot = Vector2.Lerp(linePoints[i - 1], linePoints[i], at / length);
                    painter.Canvas.DrawCircle(dot.X, dot.Y, DotRadius, paint);
                }
            }
        }
    }
}
