/*
 * Darkens and lights the left and right halves of the window and draws a gold outline round the
 * chosen one. Outside code sets Chosen, Shade, Light and Rays, and Draw turns their current values
 * into the picture; only the turning of the rays comes from the host's clock. The paths are built
 * once, in the window's fixed coordinates. Paths, lights, shades and cached rasters are all
 * indexed by side, 0 for Tai on the left and 1 for Xiu on the right, so their order must stay the
 * same.
 */
using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>Light and shadow on the two halves of the window, under their texts.</summary>
internal sealed class Halves : Component
{
    private const float MiddleX = 550, MiddleY = 238, Reach = 430;
    private const int RayCount = 18;
    private static readonly SKColor dark = SKColor.Parse("#08030C");
    private static readonly SoftLight[] lights = [new(SKColor.Parse("#FFB04A")), new(SKColor.Parse("#A8C4FF"))];

    private readonly SKPath[] halves = [Half(Round.Tai), Half(Round.Xiu)];
    private readonly SKPath rays = MakeRays();
    private readonly Raster?[] made = new Raster?[2];
    private Raster? line;

    /// <summary>The side on which the player is about to bet.</summary>
    public int? Chosen { get; set; }

    /// <summary>How dark each half is.</summary>
    public float[] Shade { get; } = [0, 0];

    /// <summary>The light that comes from the middle, from 0 to 1, and rays in it.</summary>
    public float Light { get; set; }
    /// <summary>
    /// Has an effect only while Light is above 0.
    /// </summary>
    public float Rays { get; set; }

    /// <summary>
    /// Builds the left outline and mirrors it for Xiu. The caller owns the path and must dispose
    /// it.
    /// </summary>
    internal static SKPath Half(int side)
    {
        using SKPathBuilder path = new();
        path.MoveTo(44, 64);
        path.LineTo(496.63f, 64);
        // This edge follows a circle of radius 182 round the middle: the ends lie 174 above and
        // below 238, and 53.37 left of 550, and 53.37² + 174² ≈ 182².
        path.ArcTo(182, 182, 0, SKPathArcSize.Small, SKPathDirection.CounterClockwise, 496.63f, 412);
        path.LineTo(44, 412);
        path.ArcTo(18, 18, 0, SKPathArcSize.Small, SKPathDirection.Clockwise, 26, 394);
        path.LineTo(26, 82);
        path.ArcTo(18, 18, 0, SKPathArcSize.Small, SKPathDirection.Clockwise, 44, 64);
        path.Close();
        SKPath half = path.Detach();
        if (side == Round.Xiu)
        {
            // Maps x to 1100 - x, so the outer edge at 26 lands on 1074.
            half.Transform(new SKMatrix(-1, 0, 2 * MiddleX, 0, 1, 0, 0, 0, 1));
        }

        return half;
    }

    /// <summary>
    /// Makes 18 wedges of 10 degrees with equal gaps between them. Their length of 900 exceeds the
    /// distance of about 552 to the farthest corner of a half, so their ends stay out of sight.
    /// </summary>
    private static SKPath MakeRays()
    {
        using SKPathBuilder path = new();
        for (int i = 0; i < RayCount; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / RayCount);
            (float nextSin, float nextCos) = MathF.SinCos((i + 0.5f) * MathF.Tau / RayCount);
            path.MoveTo(MiddleX, MiddleY);
            path.LineTo(MiddleX + 900 * sin, MiddleY + 900 * cos);
            path.LineTo(MiddleX + 900 * nextSin, MiddleY + 900 * nextCos);
            path.Close();
        }

        return path.Detach();
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        for (int side = 0; side < halves.Length; side++)
        {
            if (Shade[side] <= 0 && Light <= 0)
            {
                continue;
            }

            int saved = canvas.Save();
            canvas.ClipPath(halves[side], antialias: true);
            Paint paint = painter.Paint;
            paint.Color = dark.Fade(Shade[side] * alpha);
            canvas.DrawRect(box, paint);
            if (Light > 0)
            {
                SoftLight.Shine(painter, lights[side], ref made[side], MiddleX, MiddleY, Reach, Light * alpha);
                if (Rays > 0)
                {
                    // The clip to the half is already set and does not turn; only what follows
                    // does. The remainder is taken before the cast, so a large clock value costs
                    // the angle no precision.
                    canvas.RotateDegrees((float)(Host.Now * 18 % 360), MiddleX, MiddleY); // a turn takes 20 s
                    canvas.ClipPath(rays);
                    SoftLight.Shine(painter, lights[side], ref made[side], MiddleX, MiddleY, Reach, Rays * alpha);
                }
            }

            // Drops both clips and the rotation. Otherwise the second half would be clipped to the
            // first and vanish.
            canvas.RestoreToCount(saved);
        }

        if (Chosen is { } chosen)
        {
            line = painter.Pictures.Get(line, new HalfLine(chosen), box.Width, box.Height, painter.Scale);
            painter.Draw(line, box, alpha);
        }
    }

    protected override void OnDestroyed()
    {
        rays.Dispose();
        Array.ForEach(halves, static half => half.Dispose());
    }

    /// <summary>The gold line round the chosen half, with its glow.</summary>
    private sealed record HalfLine(int Side) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPath half = Half(Side);
            using SKMaskFilter blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7);
            using SKPaint glow = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 8, MaskFilter = blur, Color = Palette.Gold2.Fade(0.8f) };
            // The glow comes first, so that the gold line lies on top of it.
            canvas.DrawPath(half, glow);
            canvas.Shape(half, Palette.GoldFace, 64, 412, line: 5);
        }
    }
}
