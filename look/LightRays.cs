using SkiaSharp;

namespace Korval.Look;

/// <summary>Light rays that shine from the centre of the node to its edge and rotate slowly.</summary>
public sealed class LightRays(SKColor colour, int rayCount = 16) : Component
{
    private Drawing light = new SoftLight(colour);
    private Drawing? centreLight;
    private Raster? lightRaster, centreLightRaster;
    private SKPath? rayPath;
    private float rayLength;

    /// <summary>
    /// Creates golden rays with a white centre, for special moments. Wide and narrow rays alternate. The rays rotate only if their node
    /// rotates.
    /// </summary>
    public static LightRays CreateGolden() => new(Palette.Gold2)
    {
        light = new GoldenLight(),
        centreLight = new SoftLight(SKColor.Parse("#F2FFF6CE")),
        RotationSeconds = 0,
    };

    /// <summary>Duration of a full rotation. 0 means that the rays do not rotate.</summary>
    public double RotationSeconds { get; init; } = 20;

    public SKColor Colour
    {
        get => colour;
        set
        {
            if (colour != value)
            {
                colour = value;
                light = new SoftLight(value);
            }
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (rayPath == null || rayLength != box.Width / 2)
        {
            rayPath?.Dispose();
            rayLength = box.Width / 2;
            rayPath = CreateRayPath();
        }

        Canvas canvas = painter.Canvas;
        canvas.Translate(box.MidX, box.MidY);
        int savedState = canvas.Save();
        canvas.RotateDegrees(RotationSeconds > 0 ? (float)(Host.Now / RotationSeconds * 360 % 360) : 0);
        canvas.ClipPath(rayPath);
        SoftLight.DrawLight(painter, light, ref lightRaster, 0, 0, rayLength, alpha);
        canvas.RestoreToCount(savedState);
        if (centreLight != null)
        {
            SoftLight.DrawLight(painter, centreLight, ref centreLightRaster, 0, 0, 0.46f * rayLength, alpha);
        }
    }

    private SKPath CreateRayPath()
    {
        using SKPathBuilder path = new();
        float angleStep = MathF.Tau / rayCount;
        for (int i = 0; i < rayCount; i++)
        {
            float centreAngle = i * angleStep;
            float halfAngle = (i % 2 == 0 ? 0.178f : 0.311f) * angleStep;
            if (centreLight == null)
            {
                centreAngle = (i + 0.25f) * angleStep;
                halfAngle = angleStep / 4;
            }

            (float sin, float cos) = MathF.SinCos(centreAngle - halfAngle);
            (float nextSin, float nextCos) = MathF.SinCos(centreAngle + halfAngle);
            path.MoveTo(0, 0);
            path.LineTo(rayLength * sin, rayLength * cos);
            path.LineTo(rayLength * nextSin, rayLength * nextCos);
            path.Close();
        }

        return path.Detach();
    }

    protected override void OnDestroyed() => rayPath?.Dispose();

    private sealed record GoldenLight : Drawing
    {
        private static readonly SKColor[] colours =
            [SKColors.White, SKColor.Parse("#F2FFF0B8"), SKColor.Parse("#B2FFC63D"), SKColor.Parse("#00FFC63D")];

        public override bool HasOnlySoftEdges => true;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools) =>
            SoftLight.PaintGradient(canvas, width, colours, [0, 0.3f, 0.6f, 0.98f]);
    }
}
