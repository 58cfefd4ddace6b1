using SkiaSharp;

namespace Korval.Games.TaiXiu;

/// <summary>Draws light and shadow on the two halves of the window, behind their texts.</summary>
internal sealed class BettingSideLighting : Component
{
    private const float CentreX = 550, CentreY = 238, LightRadius = 430;
    private const int RayCount = 18;
    private static readonly SKColor darkColour = SKColor.Parse("#08030C");
    private static readonly SoftLight[] lights = [new(SKColor.Parse("#FFB04A")), new(SKColor.Parse("#A8C4FF"))];

    private readonly SKPath[] windowHalfPaths = [MakeWindowHalfPath(TaiXiuRound.TaiSide), MakeWindowHalfPath(TaiXiuRound.XiuSide)];
    private readonly SKPath rayPath = MakeRayPath();
    private readonly Raster?[] lightRasters = new Raster?[2];
    private Raster? outlineRaster;

    /// <summary>How dark each side is, from 0 to 1.</summary>
    private readonly float[] darkness = [0, 0];

    /// <summary>The strength of the light that shines from the centre, and of its rotating rays, from 0 to 1.</summary>
    private float light, rayStrength;

    /// <summary>The side for which the player is entering a bet. It gets a gold outline.</summary>
    public int? SelectedSide { get; set; }

    /// <summary>Lights both sides from the bowl in the centre. The light pulses once a second.</summary>
    /// <param name="strength">The strength of the light, from 0 to 1.</param>
    /// <param name="openFraction">How far the bowl is open. The more it is open, the stronger the rays and the darker the sides.</param>
    public void ShineFromBowl(float strength, float openFraction)
    {
        darkness[0] = darkness[1] = strength * (0.42f + 0.13f * openFraction);
        light = strength * (0.5f + 0.1f * MathF.Cos((float)(Host.Now % 1) * MathF.Tau));
        rayStrength = 0.5f * openFraction;
    }

    /// <summary>Fades out the light, so that the winning side looks normal and the losing side dark.</summary>
    public void DarkenLoser(int losingSide, double seconds)
    {
        float startLight = light;
        float startRayStrength = rayStrength;
        float startDarkness = darkness[losingSide];
        Node.Animate("winner", 0, 1, seconds, fraction =>
        {
            light = startLight * (1 - fraction);
            rayStrength = startRayStrength * (1 - fraction);
            darkness[1 - losingSide] = startDarkness * (1 - fraction);
            darkness[losingSide] = startDarkness + (0.56f - startDarkness) * fraction;
        });
    }

    public void Clear()
    {
        Array.Clear(darkness);
        light = rayStrength = 0;
    }

    private static SKPath MakeWindowHalfPath(int side)
    {
        using SKPathBuilder path = new();
        path.MoveTo(44, 64);
        path.LineTo(496.63f, 64);
        path.ArcTo(182, 182, 0, SKPathArcSize.Small, SKPathDirection.CounterClockwise, 496.63f, 412);
        path.LineTo(44, 412);
        path.ArcTo(18, 18, 0, SKPathArcSize.Small, SKPathDirection.Clockwise, 26, 394);
        path.LineTo(26, 82);
        path.ArcTo(18, 18, 0, SKPathArcSize.Small, SKPathDirection.Clockwise, 44, 64);
        path.Close();
        SKPath half = path.Detach();
        if (side == TaiXiuRound.XiuSide)
        {
            half.Transform(new SKMatrix(-1, 0, 2 * CentreX, 0, 1, 0, 0, 0, 1));
        }

        return half;
    }

    private static SKPath MakeRayPath()
    {
        using SKPathBuilder path = new();
        for (int i = 0; i < RayCount; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / RayCount);
            (float nextSin, float nextCos) = MathF.SinCos((i + 0.5f) * MathF.Tau / RayCount);
            path.MoveTo(CentreX, CentreY);
            path.LineTo(CentreX + 900 * sin, CentreY + 900 * cos);
            path.LineTo(CentreX + 900 * nextSin, CentreY + 900 * nextCos);
            path.Close();
        }

        return path.Detach();
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        for (int side = 0; side < windowHalfPaths.Length; side++)
        {
            if (darkness[side] <= 0 && light <= 0)
            {
                continue;
            }

            int saved = canvas.Save();
            canvas.ClipPath(windowHalfPaths[side], antialias: true);
            Paint paint = painter.NewPaint;
            paint.Color = darkColour.Fade(darkness[side] * alpha);
            canvas.DrawRect(box, paint);
            if (light > 0)
            {
                SoftLight.DrawLight(painter, lights[side], ref lightRasters[side], CentreX, CentreY, LightRadius, light * alpha);
                if (rayStrength > 0)
                {
                    canvas.RotateDegrees((float)(Host.Now * 18 % 360), CentreX, CentreY); // one rotation takes 20 seconds
                    canvas.ClipPath(rayPath);
                    SoftLight.DrawLight(painter, lights[side], ref lightRasters[side], CentreX, CentreY, LightRadius, rayStrength * alpha);
                }
            }

            canvas.RestoreToCount(saved);
        }

        if (SelectedSide is { } selectedSide)
        {
            outlineRaster = painter.Pictures.Get(outlineRaster, new WindowHalfOutline(selectedSide), box.Width, box.Height, painter.Scale);
            painter.Draw(outlineRaster, box, alpha);
        }
    }

    protected override void OnDestroyed()
    {
        rayPath.Dispose();
        Array.ForEach(windowHalfPaths, static half => half.Dispose());
    }

    /// <summary>The gold outline of the selected half, with its glow.</summary>
    private sealed record WindowHalfOutline(int Side) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKPath half = MakeWindowHalfPath(Side);
            using SKMaskFilter blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7);
            using SKPaint glow = new()
            {
                IsAntialias = true,
                Style = SKPaintStyle.Stroke,
                StrokeWidth = 8,
                MaskFilter = blur,
                Color = Palette.Gold2.Fade(0.8f),
            };
            canvas.DrawPath(half, glow);
            canvas.DrawShape(half, Palette.GoldFace, 64, 412, lineWidth: 5);
        }
    }
}
