using SkiaSharp;

namespace Korval.Reels;

/// <summary>Draws a reel: blurred while it runs; at rest without those of its symbols that have won, which stand in front.</summary>
internal sealed class ReelView(ReelPlan plan, Reel reel, Strip strip) : Component
{
    private const float Reach = 13;
    private readonly Drawing[] sharp = [.. Enumerable.Range(0, plan.Symbols).Select(plan.Face)];
    private readonly Drawing[] blurred = [.. Enumerable.Range(0, plan.Symbols).Select(symbol => new Blurred(plan.Face(symbol), Reach))];
    private static readonly SKColor paper = SKColor.Parse("#FFF8E6");
    private readonly Raster?[] sharpRasters = new Raster?[plan.Symbols], blurredRasters = new Raster?[plan.Symbols];

    private SKColorFilter? pale;
    private float paleFor;

    public Strip Strip => strip;
    public Reel Reel => reel;

    /// <summary>The rows that have won.</summary>
    public HashSet<int> Won { get; } = [];

    /// <summary>The rows that a line runs through: they do not step back.</summary>
    public HashSet<int> Crossed { get; } = [];

    /// <summary>From 0 to 1: so far the others have stepped back.</summary>
    public float Back { get; set; }

    protected override void OnCreated()
    {
        foreach (Drawing face in sharp.Concat(blurred))
        {
            Host.Pictures.Prepare(face, reel.Size, reel.Size * plan.Tall);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        double at = strip.At;
        float back = strip.HasLanded ? Back * (1 - plan.Others) : 0;
        for (long number = (long)Math.Ceiling(at); number > at - reel.Rows; number--)
        {
            float row = (float)(at - number);
            if (!strip.IsAtRest || !Won.Contains((int)row))
            {
                float middle = box.MidY + (row - (reel.Rows - 1) / 2f) * reel.Step;
                DrawSymbol(painter, strip[number], new(box.MidX - reel.Size / 2, middle - reel.Size * plan.Tall / 2, box.MidX + reel.Size / 2, middle + reel.Size * plan.Tall / 2), alpha, Crossed.Contains((int)row) ? 0 : back);
            }
        }
    }

    private void DrawSymbol(Painter painter, int symbol, SKRect box, float alpha, float back)
    {
        if (strip.Blurs)
        {
            Raster blur = Get(blurred, blurredRasters);
            if (blur.Ready)
            {
                painter.Draw(blur, box, alpha);
                return;
            }
        }

        painter.Draw(Get(sharp, sharpRasters), box, plan.LinesBehind ? alpha : alpha * (1 - back), plan.LinesBehind && back > 0 ? Pale(back) : null);

        Raster Get(Drawing[] faces, Raster?[] rasters) =>
            rasters[symbol] = painter.Pictures.Get(rasters[symbol], faces[symbol], box.Width, box.Height, painter.Scale);
    }

    // A line behind them must not shine through.
    private SKColorFilter Pale(float back)
    {
        if (pale == null || paleFor != back)
        {
            pale?.Dispose();
            pale = SKColorFilter.CreateBlendMode(paper.Fade(paleFor = back), SKBlendMode.SrcATop);
        }

        return pale;
    }

    protected override void OnDestroyed() => pale?.Dispose();

    /// <summary>A symbol as the eye sees it while it runs past.</summary>
    private sealed record Blurred(Drawing Face, float Reach) : Drawing
    {
        public override bool IsSlow => true;
        public override float Margin => Face.Margin + 3 * Reach;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKImageFilter along = SKImageFilter.CreateBlur(0, Reach);
            using SKPaint paint = new() { ImageFilter = along };
            int saved = canvas.SaveLayer(paint);
            Face.Paint(canvas, width, height, tools);
            canvas.RestoreToCount(saved);
        }
    }
}
