using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using SkiaSharp;

namespace Korval.Screens;

/// <summary>A movement as a strip: a picture every 50 ms, one beside the other.</summary>
/// <param name="Seconds">How long it is watched after the entry has begun it.</param>
/// <param name="Area">The part of the canvas in which it happens; none shows the whole.</param>
internal sealed record Film(double Seconds, Box? Area = null)
{
    private const double Between = 0.05;
    private const int Across = 4, Width = 426, Gap = 6;

    public SKBitmap Take(TestHost host)
    {
        Box area = Area ?? Box.On(0, 0, Host.CanvasWidth, Host.CanvasHeight);
        float scale = Width / area.Width;
        int height = (int)(area.Height * scale), count = (int)Math.Round(Seconds / Between) + 1;
        SKBitmap sheet = new(Across * (Width + Gap) - Gap, (count + Across - 1) / Across * (height + Gap) - Gap);
        using SKCanvas canvas = new(sheet);
        canvas.Clear(Palette.Ink);
        using SKFont font = host.Engine.Pictures.Fonts.Make(FontWeight.Bold, 16);
        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White };
        for (int i = 0; i < count; i++)
        {
            using SKBitmap picture = host.Draw(scale);
            SKRect part = SKRect.Create(area.X * scale, area.Y * scale, Width, height);
            SKRect place = SKRect.Create(i % Across * (Width + Gap), i / Across * (height + Gap), Width, height);
            canvas.DrawBitmap(picture, part, place, SKSamplingOptions.Default);
            canvas.DrawText($"{i * Between * 1000:0} ms", place.Left + 8, place.Bottom - 8, SKTextAlign.Left, font, paint);
            host.Advance(Between);
        }

        return sheet;
    }
}
