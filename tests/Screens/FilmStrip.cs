using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using SkiaSharp;

namespace Korval.Screens;

/// <summary>A movement as a strip: a picture every 50 ms, one beside the other.</summary>
/// <param name="Seconds">How long it is watched after the entry has begun it.</param>
/// <param name="Area">The part of the canvas in which it happens; none shows the whole.</param>
internal sealed record FilmStrip(double Seconds, Box? Area = null)
{
    private const double FrameIntervalSeconds = 0.05;
    private const int Columns = 4, FrameWidth = 426, Gap = 6;

    public SKBitmap DrawFrames(TestHost host)
    {
        Box area = Area ?? Box.On(0, 0, Host.CanvasWidth, Host.CanvasHeight);
        float scale = FrameWidth / area.Width;
        int frameHeight = (int)(area.Height * scale), frameCount = (int)Math.Round(Seconds / FrameIntervalSeconds) + 1;
        SKBitmap sheet = new(Columns * (FrameWidth + Gap) - Gap, (frameCount + Columns - 1) / Columns * (frameHeight + Gap) - Gap);
        using SKCanvas canvas = new(sheet);
        canvas.Clear(Palette.Ink);
        using SKFont font = host.Engine.Pictures.Fonts.Make(FontWeight.Bold, 16);
        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White };
        for (int i = 0; i < frameCount; i++)
        {
            using SKBitmap picture = host.Draw(scale);
            SKRect source = SKRect.Create(area.X * scale, area.Y * scale, FrameWidth, frameHeight);
            SKRect target = SKRect.Create(i % Columns * (FrameWidth + Gap), i / Columns * (frameHeight + Gap), FrameWidth, frameHeight);
            canvas.DrawBitmap(picture, source, target, SKSamplingOptions.Default);
            canvas.DrawText($"{i * FrameIntervalSeconds * 1000:0} ms", target.Left + 8, target.Bottom - 8, SKTextAlign.Left, font, paint);
            host.Advance(FrameIntervalSeconds);
        }

        return sheet;
    }
}
