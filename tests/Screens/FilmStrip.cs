using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using SkiaSharp;

namespace Korval.Screens;

/// <summary>Draws an animation as a sheet of pictures, one every 50 ms.</summary>
/// <param name="DurationSeconds">Duration of the animation to draw, beginning after the entry has been prepared.</param>
/// <param name="Area">The part of the canvas to draw, or null for all of it.</param>
internal sealed record FilmStrip(double DurationSeconds, Box? Area = null)
{
    private const double FrameIntervalSeconds = 0.05;
    private const int ColumnCount = 4, FrameWidth = 426, FrameGap = 6;

    public SKBitmap DrawFrames(TestHost host)
    {
        Box area = Area ?? Box.OnCanvas(0, 0, Host.CanvasWidth, Host.CanvasHeight);
        float scale = FrameWidth / area.Width;
        int frameHeight = (int)(area.Height * scale), frameCount = (int)Math.Round(DurationSeconds / FrameIntervalSeconds) + 1;
        SKBitmap sheet = new(ColumnCount * (FrameWidth + FrameGap) - FrameGap, (frameCount + ColumnCount - 1) / ColumnCount * (frameHeight + FrameGap) - FrameGap);
        using SKCanvas canvas = new(sheet);
        canvas.Clear(Palette.Ink);
        using SKFont font = new(host.Engine.Pictures.Fonts[FontWeight.Bold], 16);
        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White };
        for (int i = 0; i < frameCount; i++)
        {
            using SKBitmap picture = host.Draw(scale);
            SKRect source = SKRect.Create(area.X * scale, area.Y * scale, FrameWidth, frameHeight);
            SKRect target = SKRect.Create(i % ColumnCount * (FrameWidth + FrameGap), i / ColumnCount * (frameHeight + FrameGap), FrameWidth, frameHeight);
            canvas.DrawBitmap(picture, source, target, SKSamplingOptions.Default);
            canvas.DrawText($"{i * FrameIntervalSeconds * 1000:0} ms", target.Left + 8, target.Bottom - 8, SKTextAlign.Left, font, paint);
            host.Advance(FrameIntervalSeconds);
        }

        return sheet;
    }
}
