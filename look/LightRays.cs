using SkiaSharp;

namespace Korval.Look;

/// <summary>Light rays that shine from the centre of the node to its edge.</summary>
public sealed class LightRays : Component
{
    /// <summary>How wide the rays are. All values are fractions of the angle between the centres of two rays.</summary>
    private sealed record RayPattern(float FirstCentre, float EvenHalfWidth, float OddHalfWidth);

    private static readonly RayPattern equalRays = new(FirstCentre: 0.25f, EvenHalfWidth: 0.25f, OddHalfWidth: 0.25f);
    private static readonly RayPattern alternatingRays = new(FirstCentre: 0, EvenHalfWidth: 0.178f, OddHalfWidth: 0.311f);
    private readonly int rayCount;
    private readonly RayPattern pattern;

    // The light that is visible through the rays, and an optional smaller light in front of them.
    private readonly Drawing? centreLight;
    private Drawing light;
    private Raster? lightRaster, centreLightRaster;

    private SKPath? rayPath;
    private float rayLength;

    private LightRays(Drawing light, int rayCount, RayPattern pattern, Drawing? centreLight = null)
    {
        this.light = light;
        this.rayCount = rayCount;
        this.pattern = pattern;
        this.centreLight = centreLight;
    }

    public LightRays(SKColor colour, int rayCount = 16) : this(new SoftLight(colour), rayCount, equalRays) { }

    /// <summary>
    /// Creates golden rays with a white centre, for special moments. Wide and narrow rays alternate. The rays rotate only if their node
    /// rotates.
    /// </summary>
    public static LightRays CreateGolden() =>
        new(new GoldenLight(), 16, alternatingRays, new SoftLight(SKColor.Parse("#F2FFF6CE"))) { RotationSeconds = null };

    /// <summary>Duration of a full rotation; null if the rays do not rotate.</summary>
    public double? RotationSeconds { get; init; } = 20;

    public void SetColour(SKColor colour) => light = new SoftLight(colour);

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
        canvas.RotateDegrees(RotationSeconds is { } seconds ? (float)(Host.Now / seconds * 360 % 360) : 0);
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
            float centreAngle = (i + pattern.FirstCentre) * angleStep;
            float halfAngle = (i % 2 == 0 ? pattern.EvenHalfWidth : pattern.OddHalfWidth) * angleStep;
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

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures) =>
            SoftLight.PaintGradient(canvas, width, colours, [0, 0.3f, 0.6f, 0.98f]);
    }
}
