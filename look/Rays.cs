using SkiaSharp;

namespace Korval.Look;

/// <summary>
/// Rays of light from the middle of the node to its edge, which turn slowly. The light itself stands still; only the
/// wedges through which it is seen turn.
/// </summary>
public sealed class Rays(SKColor colour, int count = 16) : Component
{
    private Drawing light = new SoftLight(colour);
    private Drawing? core;
    private Raster? lightMade, coreMade;
    private SKPath? wedges;
    private float reach;

    /// <summary>Golden and white round their middle, each second one narrower: for great moments. They turn with their node.</summary>
    public static Rays Bright() => new(Palette.Gold2) { light = new GoldenLight(), core = new SoftLight(SKColor.Parse("#F2FFF6CE")), Turn = 0 };

    /// <summary>Seconds for one turn; 0 lets them stand.</summary>
    public double Turn { get; init; } = 20;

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
        if (wedges == null || reach != box.Width / 2)
        {
            wedges?.Dispose();
            reach = box.Width / 2;
            wedges = Make();
        }

        Canvas canvas = painter.Canvas;
        canvas.Translate(box.MidX, box.MidY);
        int saved = canvas.Save();
        canvas.RotateDegrees(Turn > 0 ? (float)(Host.Now / Turn * 360 % 360) : 0);
        canvas.ClipPath(wedges);
        SoftLight.Shine(painter, light, ref lightMade, 0, 0, reach, alpha);
        canvas.RestoreToCount(saved);
        if (core != null)
        {
            SoftLight.Shine(painter, core, ref coreMade, 0, 0, 0.46f * reach, alpha);
        }
    }

    private SKPath Make()
    {
        using SKPathBuilder path = new();
        float step = MathF.Tau / count;
        for (int i = 0; i < count; i++)
        {
            (float middle, float half) = core == null ? ((i + 0.25f) * step, step / 4) : (i * step, (i % 2 == 0 ? 0.178f : 0.311f) * step);
            (float sin, float cos) = MathF.SinCos(middle - half);
            (float nextSin, float nextCos) = MathF.SinCos(middle + half);
            path.MoveTo(0, 0);
            path.LineTo(reach * sin, reach * cos);
            path.LineTo(reach * nextSin, reach * nextCos);
            path.Close();
        }

        return path.Detach();
    }

    protected override void OnDestroyed() => wedges?.Dispose();

    private sealed record GoldenLight : Drawing
    {
        private static readonly SKColor[] colours = [SKColors.White, SKColor.Parse("#F2FFF0B8"), SKColor.Parse("#B2FFC63D"), SKColor.Parse("#00FFC63D")];

        public override bool IsSoft => true;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools) =>
            SoftLight.Fill(canvas, width, colours, [0, 0.3f, 0.6f, 0.98f]);
    }
}
