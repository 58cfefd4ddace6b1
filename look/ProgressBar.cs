/*
 * Draws a progress bar from a sunken track and a striped fill, whose drawings are shared by all
 * bars while each bar holds its own rasters. The track is drawn first, then the fill through a
 * rounded clip that ends at the value, or spans the whole bar while a segment sweeps across.
 */
using SkiaSharp;

namespace Korval.Look;

public sealed class ProgressBar : Component
{
    private static readonly Surface track = new(Palette.SunkenArea, 99) { IsSunken = true };
    private static readonly ProgressFill fill = new();
    private Raster? trackRaster, fillRaster;

    /// <summary>
    /// The progress from 0 to 1. A negative value means that the progress is unknown: the bar then shows a segment that moves from left
    /// to right in a loop.
    /// </summary>
    public float Value { get; set; }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        trackRaster = painter.Pictures.Get(trackRaster, track, box.Width, box.Height, painter.Scale);
        painter.Draw(trackRaster, box, alpha);
        SKRect bar = box.Inset(3);
        int savedState = painter.Canvas.Save();
        SKRect filledBox = bar;
        // Values above 1 are capped so that the clip ends with the bar. In a 200-unit bar, 0.25
        // shows 50 units.
        filledBox.Right = Value < 0 ? bar.Right : bar.Left + bar.Width * Math.Min(1, Value);
        painter.Canvas.ClipRoundRect(filledBox, bar.Height / 2);
        if (Value < 0)
        {
            float segmentWidth = Math.Min(180, bar.Width * 0.8f);
            // A pass takes 1.2 seconds and starts and ends with the segment hidden: in a 200-unit
            // bar it is 160 wide, and x runs from -160 to 200 relative to the bar's left.
            float x = bar.Left - segmentWidth + (float)(Host.Now / 1.2 % 1) * (bar.Width + segmentWidth);
            fillRaster = painter.Pictures.Get(fillRaster, fill, segmentWidth, bar.Height, painter.Scale);
            painter.Draw(fillRaster, new(x, bar.Top, x + segmentWidth, bar.Bottom), alpha);
        }
        else if (Value > 0)
        {
            // The raster has the full bar width and only the clip follows the value, so the
            // stripes don't stretch.
            fillRaster = painter.Pictures.Get(fillRaster, fill, bar.Width, bar.Height, painter.Scale);
            painter.Draw(fillRaster, bar, alpha);
        }

        painter.Canvas.RestoreToCount(savedState);
    }
}

/// <summary>The filled part of a progress bar: jade with slanted stripes.</summary>
internal sealed record ProgressFill : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.FillRoundRect(box, height / 2, "#5FE3B4 #2CC48F@45 #0F8C6C");
        int savedState = canvas.Save();
        using (SKRoundRect round = new(box, height / 2))
        {
            canvas.ClipRoundRect(round, antialias: true);
        }

        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White.WithAlpha(34) };
        // Starts left of the box because the stripes lean right, which would leave the top left
        // corner bare.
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

        canvas.RestoreToCount(savedState);
        // The inset is half the stroke width, which keeps the outline inside the box.
        canvas.StrokeRoundRect(box.Inset(1), height / 2 - 1, "#80FFFFFF #00FFFFFF@60 #00FFFFFF", 2);
    }
}
