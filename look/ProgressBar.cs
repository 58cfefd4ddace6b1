using SkiaSharp;

namespace Korval.Look;

public sealed class ProgressBar : Component
{
    private static readonly Surface track = new(Palette.SunkenArea, 99) { IsSunken = true };
    private static readonly ProgressFill fill = new();
    private Raster? trackRaster, fillRaster;

    /// <summary>From 0 to 1; below 0 the length is not known and a stretch runs through.</summary>
    public float Value { get; set; }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        trackRaster = painter.Pictures.Get(trackRaster, track, box.Width, box.Height, painter.Scale);
        painter.Draw(trackRaster, box, alpha);
        SKRect bar = box.Inset(3);
        int saved = painter.Canvas.Save();
        SKRect done = bar;
        done.Right = Value < 0 ? bar.Right : bar.Left + bar.Width * Math.Min(1, Value);
        painter.Canvas.ClipRoundRect(done, bar.Height / 2);
        if (Value < 0)
        {
            float stretch = Math.Min(180, bar.Width * 0.8f);
            float x = bar.Left - stretch + (float)(Host.Now / 1.2 % 1) * (bar.Width + stretch);
            fillRaster = painter.Pictures.Get(fillRaster, fill, stretch, bar.Height, painter.Scale);
            painter.Draw(fillRaster, new(x, bar.Top, x + stretch, bar.Bottom), alpha);
        }
        else if (Value > 0)
        {
            fillRaster = painter.Pictures.Get(fillRaster, fill, bar.Width, bar.Height, painter.Scale);
            painter.Draw(fillRaster, bar, alpha);
        }

        painter.Canvas.RestoreToCount(saved);
    }
}

/// <summary>The bar of a progress: jade, with slanted light.</summary>
internal sealed record ProgressFill : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.FillRoundRect(box, height / 2, "#5FE3B4 #2CC48F@45 #0F8C6C");
        int saved = canvas.Save();
        using (SKRoundRect round = new(box, height / 2))
        {
            canvas.ClipRoundRect(round, antialias: true);
        }

        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White.WithAlpha(34) };
        for (float x = -height; x < width; x += 26)
        {
            using SKPathBuilder stripe = new();
            stripe.MoveTo(x, height);
            stripe.LineTo(x + 12, height);
            stripe.LineTo(x + 12 + height * 0.7f, 0);
            stripe.LineTo(x + height * 0.7f, 0);
            stripe.Close();
            using SKPath shape = stripe.Detach();
            canvas.DrawPath(shape, paint);
        }

        canvas.RestoreToCount(saved);
        canvas.StrokeRoundRect(box.Inset(1), height / 2 - 1, "#80FFFFFF #00FFFFFF@60 #00FFFFFF", 2);
    }
}
